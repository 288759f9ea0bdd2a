// sys_design_alphabet.h: solid letters. render/sys_design_alphabet_words.h makes words of them.
//
// There are capitals from A to P, R to V, Y and Z, filed under the small letters, and an apostrophe. They lie
// in the plane z = 0 and stand out towards the viewer; a capital reaches from -10 to 10 in height.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr float sdal_half_height = 10;
constexpr float sdal_half_width = 7;  // of most capitals; a space is that wide

// Row of the Poly Table by character, INT_NO_MODEL for those without a letter. Each model is centred on
// x = 0, and its radius holds the width that it takes up in a word.
constexpr int SDAL_CHARACTERS = 256;
extern uint16_t sdal_letter_table[SDAL_CHARACTERS];
void sdal_init_alphabet();  // start-up: builds the letters
