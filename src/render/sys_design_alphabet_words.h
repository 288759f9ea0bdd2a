// sys_design_alphabet_words.h: words of solid letters, and the scenes that show them: title and "game over".
//
// A word is drawn at the depth factor ÷ in_view_tangent: half the picture's height then shows that many
// units.
#pragma once
#include "mesh/sys_design_alphabet.h"

constexpr int SDAL_LONGEST_WORD = 100;
// Sets the letters in a row whose middle lies at (x, y). Characters without a letter take no room. Returns
// the number of characters, 0 and an entry when there are too many.
int sdal_layout_word(const char* text, MTT_vector positions[SDAL_LONGEST_WORD], double x, double y);

// View port, camera, material and one white light for words; the camera looks along z.
void sdal_prepare_scene(const MTT_vector& light);
void sdal_draw_word(const char* text, double x, double y, float depth);
enum SDALT_title {
    SDAL_TITLE,         // in two rows; the game shows no other
    SDAL_SHADER_TITLE,  // the same, through a vertex and a pixel shader
    SDAL_LINE_TITLE,    // in one row
};
void sdal_draw_letter(SDALT_title title = SDAL_TITLE);  // its whole scene: the picture behind the loading box
void sdal_draw_game_over(float factor);                 // in a scene that sdal_prepare_scene has set up
