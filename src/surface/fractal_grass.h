// fractal_grass.h: tufts of grass on the near faces (fractal_near.h), if the player's settings ask for grass.
//
// All tufts together are called the field. While one field is drawn, the next one is built.
#pragma once

void frgr_clear_grass();    // after loading: removes all tufts
void frgr_release_grass();  // releases the vertex and index buffers; frgr_begin_grass creates them again
void frgr_restore_grass();  // builds the whole field again after a release, immediately

void frgr_begin_grass();   // begins a new field on the near faces that have just been collected
bool frgr_create_grass();  // adds the tufts of the next faces; returns true when the field is complete
void frgr_show_grass();    // from now on, the new field is drawn

int frgr_count_tufts();  // returns the number of tufts in the field that is drawn; only tests call this
void frgr_render_grass();
