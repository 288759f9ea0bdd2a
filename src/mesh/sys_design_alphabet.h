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

// The model of each character: its row in the Poly Table, the table of all models, or INT_NO_MODEL. The index
// is the character's code. Only small letters have models, which look like capitals: look for 'a' to draw an
// A. Each model is centred on x = 0. Its field `radius` isn't a radius, but how much room the character takes
// up in a word, from left to right.
constexpr int SDAL_CHARACTERS = 256;
extern uint16_t sdal_letter_table[SDAL_CHARACTERS];
void sdal_init_alphabet();  // builds the models at start-up
