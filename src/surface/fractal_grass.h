// fractal_grass.h: tufts of grass on the faces near the camera, where the player's settings ask for it.
//
// One field is drawn while the cycle of fractal_near.h makes the next.
#pragma once

void frgr_clear_grass();    // with each load
void frgr_release_grass();  // its buffers; they are made again when needed
void frgr_restore_grass();  // after that: a whole field over the same near faces, at once

void frgr_begin_grass();   // over the near faces that have just been collected
bool frgr_create_grass();  // a slice; true when the field is whole
void frgr_show_grass();

// Returns the number of tufts in the field that is shown. Only tests call this.
int frgr_count_tufts();
void frgr_render_grass();
