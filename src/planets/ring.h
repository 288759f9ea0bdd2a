// ring.h: the rings of gas giants: a flat model, and the rows of the ring texture that it shows.
//
// All rings share one texture. A gas giant has 20 rows of it; from left to right they run from the ring's
// inner edge to the outer one.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

void plrg_init_ring_text();
// Builds the model and paints the body's rows; body.model_slot names the row that it goes into, if it has one
// already. 0, or 1 when a pool is full.
int plrg_create_planet_ring(PLT_planet& body);
void plrg_copy_ring_text();  // sends the painted rows to the texture

// The ring as a working model, the broader the more faces: one to three quads from edge to edge, 90 around.
void plrg_create_ring_model(const PLT_planet& body, SDT_work_poly& work);

// The point of the ring's edges that is nearest to a place in the world. A point that has been reached gives
// way to the next one. With a spread, in thousandths of a degree, it is turned about the body by a random
// angle of up to half of that.
MTT_vector pl_det_surface_point(const MTT_vector& from, const PLT_planet& body, int32_t spread);

// ---- the game uses neither of these
void plrg_paint_ring_colours_even(PLT_planet& body);  // its rows again, with evenly spaced bands
void plrg_recolour_rings();  // all rings of the system, and all later ones, in the colours of the windows
