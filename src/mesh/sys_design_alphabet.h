// sys_design_alphabet.h: models of letters. render/sys_design_alphabet_words.h draws words with them.
//
// There are models of the capitals A to P, R to V, Y and Z, and of the apostrophe. They lie in the plane z =
// 0, and the side that faces the viewer is raised. A capital reaches from y = -10 to y = 10.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr float sdal_half_height = 10;
// Half the width of most capital letters. This is also the whole width of the blank between words.
constexpr float sdal_half_width = 7;

constexpr int SDAL_CHARACTERS = 256;
// The models of the letters: rows of the Poly Table, INT_NO_MODEL for none. All look like capitals, but the
// index is the code of the small letter: 'a' for A. `radius` of these models is the width that the letter
// needs in a word.
extern uint16_t sdal_letter_table[SDAL_CHARACTERS];
void sdal_init_alphabet();  // builds the models at start-up
