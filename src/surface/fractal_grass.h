// fractal_grass.h: tufts of grass on the ground near the camera, if the player's settings ask for grass.
//
// All tufts together are called the field of grass. While one field is drawn, the next one is built around
// the camera's new position.
#pragma once

void frgr_clear_grass();    // removes all tufts; called when a planet is loaded
void frgr_release_grass();  // releases the vertex and index buffers; frgr_begin_grass creates them again
void frgr_restore_grass();  // after a release: creates the buffers and all tufts again, immediately

void frgr_begin_grass();  // begins a new field of grass on the faces that were collected near the camera
// Adds the grass on the next faces. Returns true when there is no more to do: all faces are done, the buffer
// is full, or the player wants no grass.
bool frgr_create_grass();
void frgr_show_grass();  // from now on, the new grass is drawn

int frgr_count_tufts();  // returns the number of tufts of grass that are drawn; only tests call this
void frgr_render_grass();
