// sys_design_alphabet.h: solid letters, and the words made of them: the title and "game over".
//
// There are capitals from A to P, R to V, Y and Z, filed under the small letters, and an apostrophe. They lie
// in the plane z = 0 and stand out towards the viewer; a capital reaches from -10 to 10 in height. A word is
// drawn at the depth factor ÷ in_view_tangent: half the picture's height then shows that many units.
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

// ---- words
constexpr int SDAL_LONGEST_WORD = 100;
// Sets the letters in a row whose middle lies at (x, y). Characters without a letter take no room. Returns
// the number of characters, 0 and an entry when there are too many.
int sdal_layout_word(const char* text, MTT_vector positions[SDAL_LONGEST_WORD], double x, double y);

// View port, camera, material and one white light for words; the camera looks along z.
void sdal_prepare_scene(const MTT_vector& light);
void sdal_draw_word(const char* text, double x, double y, float depth);
void sdal_draw_letter();                 // the whole title: the picture behind the loading box
void sdal_draw_game_over(float factor);  // in a scene that sdal_prepare_scene has set up
