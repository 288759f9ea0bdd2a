// planet_local.h: steps that the builders of bodies, airs, rings and nebulae share.
#pragma once
#include "galaxy/star_system.h"
#include "planets/planet_sphere.h"

constexpr uint32_t PL_OBJECT_COLOUR = 0xdf0000;  // of the drawables of bodies and airs

// ---- bands that sdpg_grow_random_band spreads over a sphere: each vertex has a mark, its band value
constexpr uint8_t PL_NO_BAND = 1, PL_BAND_SEED = 255;  // no growth has reached it; one is about to start here
void nb_remove_empty_faces(SDT_work_poly& mesh, const uint8_t* marks);  // those without a band at any corner
void nb_compact_vertices(SDT_work_poly& mesh);  // drops those that no face uses; the rest keep their order
// From the first vertex on: each coordinate moves by up to 50 / divisor; all move outwards by the factor.
void nb_jitter_vertices(SDT_work_poly& mesh, int divisor, int first);
void nb_scale_vertices(SDT_work_poly& mesh, double factor, int first);

// ---- airs
constexpr double PLAT_HEIGHT = 1.07;                  // of the shell, in radii of the body
RNT_poly_object* plat_start_shell(PLT_planet& body);  // its drawable, old or new; null when none is free
int plat_finish_shell(PLT_planet& body);              // 0; or 1 without a model, and the drawable goes back
void plat_set_colours(PLT_atmosphere& air, int set);  // 0 to 12

// ---- rings
// Appends the body's ring: 90 steps around, `bands` quads side by side from the inner edge to the outer one.
void plrg_add_ring_faces(const PLT_planet& body, int bands, SDT_work_poly& work);
// So many texels from `first` on, `step` apart. Colour and alpha fade, slowly at first, from the centre's
// colour into the edge's. As it is: the centre is a little brighter than the first texel, the edge is the
// texel behind the last.
constexpr uint32_t PLRG_AS_IT_IS = 0xffff'ffff;
void plrg_paint_ring_gradient(uint32_t* first, uint32_t centre, uint32_t edge, int count, int step);
