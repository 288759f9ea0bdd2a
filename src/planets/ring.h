// ring.h: the rings of gas giants. All rings share one texture, in which each gas giant has 20 rows. From
// left to right, a row has the colours of the ring from its inner to its outer edge. The ring itself, a flat
// model, shows one of these rows. The ring's asteroids take their colours from all of these rows.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

void plrg_init_ring_text();  // creates the empty ring texture
// Builds the model of a planet's ring, in place of its old model, and paints the ring's colours. Sets
// body.model_slot to the model's row in the Poly Table. Returns 1 if there is no room for another model,
// otherwise 0.
int plrg_create_planet_ring(PLT_planet& body);
void plrg_copy_ring_text();  // sends the texture that all rings share to the graphics device

// Builds the ring as a working model (one that can't be drawn yet), on which asteroids are placed when the
// player is near. It has 90 segments. Each has one to three quads from the inner to the outer edge: the
// broader the ring, the more.
void plrg_create_ring_model(const PLT_planet& body, SDT_work_poly& work);

// Returns the point of a planet's ring to which a ship at `from` should fly, or the planet's position if it
// has no ring. The point lies on the inner or the outer edge of the ring. (In spite of the function's name,
// it is never on the planet's ground.) `spread` turns the point around the planet by a random angle of up to
// half of `spread` (thousandths of a degree), so that ships don't all fly to the same point.
MTT_vector pl_det_surface_point(const MTT_vector& from, const PLT_planet& body, int32_t spread);

// ---- for tests and tools only
// Paints the colours of a planet's ring again: evenly spaced bands in place of the random bands.
void plrg_paint_ring_colours_even(PLT_planet& body);
// Repaints all rings of the current system in the colours of the game's windows. Rings that are painted later
// get these colours, too.
void plrg_recolour_rings();
