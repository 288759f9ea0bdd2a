// sys_design_alphabet_words.h: draws words of solid letters, for the title and for "game over".
//
// `depth` is the distance of a word from the camera: the greater, the smaller the word appears. At this
// distance, the picture is 2 x depth x in_view_tangent units high.
#pragma once
#include "mesh/sys_design_alphabet.h"

constexpr int SDAL_LONGEST_WORD = 100;
// Computes the position of each letter of a word whose middle lies at (x, y). Unknown characters take no
// room. Returns the number of characters, or 0 after logging an error if the word is too long.
int sdal_layout_word(const char* text, MTT_vector positions[SDAL_LONGEST_WORD], double x, double y);

// Prepares the view port, the camera, the material and a white light at this position. The camera stands at
// the origin and looks along the z axis.
void sdal_prepare_scene(const MTT_vector& light);
void sdal_draw_word(const char* text, double x, double y, float depth);  // (x, y): middle of the word
enum SDALT_title {
    SDAL_TITLE,         // in two rows; the only title that the game uses
    SDAL_SHADER_TITLE,  // in two rows, drawn by a vertex and a pixel shader
    SDAL_LINE_TITLE,    // in one row
};
// Draws the whole picture that is shown while the game loads, in spite of the function's name: the title, the
// version and the acknowledgements.
void sdal_draw_letter(SDALT_title title = SDAL_TITLE);
// Draws "game over". `half_view` is half the height of the screen, in units of the letters' models: the
// greater it is, the smaller the words appear. Call sdal_prepare_scene first.
void sdal_draw_game_over(float half_view);
