// planet_local.h: functions that the builders of planets, air, rings and nebulae share.
#pragma once
#include "galaxy/star_system.h"
#include "planets/planet_sphere.h"

// Every drawable has a colour for the radar. This is the colour of bodies, although the radar never shows
// them.
constexpr uint32_t PL_OBJECT_COLOUR = 0xdf0000;

// ---- irregular bands of colour on a sphere. sdpg_grow_random_band chooses a colour for each vertex of a
// band: the number of a row in the texture. Two numbers have a meaning of their own:
constexpr uint8_t PL_NO_BAND = 1;
constexpr uint8_t PL_BAND_SEED = 255;  // a band will start to grow at this vertex

// Removes the faces whose three corners are all marked PL_NO_BAND. `marks` has a mark for each vertex.
void nb_remove_empty_faces(SDT_work_poly& mesh, const uint8_t* marks);
// Removes the vertices that no face uses. The other vertices keep their order.
void nb_compact_vertices(SDT_work_poly& mesh);
// Moves vertex number `first` and all after it by random amounts of up to 50 / divisor along each axis.
void nb_jitter_vertices(SDT_work_poly& mesh, int divisor, int first = 0);
// Scales a part of the model: vertex number `first` and all after it.
void nb_scale_vertices(SDT_work_poly& mesh, double factor, int first = 0);

// ---- air: a transparent shell around the body
constexpr double PLAT_HEIGHT = 1.07;  // radius of the shell, as a multiple of the body's radius
// Prepares the drawable for the body's shell of air: resets the old one, or takes a new one if there is none.
// Returns null if the pool is full.
RNT_poly_object* plat_start_shell(PLT_planet& body);
// Call this after building the model of the shell. If there was no room for the model, frees the drawable
// that plat_start_shell has prepared, and returns 1, otherwise 0.
int plat_finish_shell(PLT_planet& body);
void plat_set_colours(PLT_atmosphere& air, int set);  // `set` is a row of the table of air colours, 0 to 12

// ---- rings
// Appends the body's ring to a working model: a flat ring around the y axis, with 90 segments. Each segment
// is divided into `bands` quads between the inner and the outer edge.
void plrg_add_ring_faces(const PLT_planet& body, int bands, SDT_work_poly& work);
// Pass this value in place of a colour to continue the picture that is already in the texture: the centre
// then becomes a little brighter than it was, and the edge gets the colour of the texel after it.
constexpr uint32_t PLRG_FROM_TEXTURE = 0xffff'ffff;
// Paints half of a soft band of colour in the texture of a ring: `count` texels from `first`, the middle of
// the band, to its edge, where the band is transparent. `step` is the distance in memory from one texel to
// the next, and can be negative.
void plrg_paint_ring_gradient(uint32_t* first, uint32_t centre, uint32_t edge, int count, int step);
