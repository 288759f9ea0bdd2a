// trails.h: the vapour trails behind engines and missiles.
//
// A trail is a chain of segments, and each segment is two crossed ribbons. Every three ticks, all trails get
// a new segment. These segments are in the same geometry block, a model that a single call draws. There are
// twelve blocks, which are used in turn. So the oldest segments vanish when their block is used again.
//
// Ships and missiles store where the two newest segments of their trails are: the first vertex of each in its
// block, -1 for none. A ship has these numbers for each component: trail_slots2 for the newest segment, and
// trail_slots for the one before it.
#pragma once
#include "weapons/geometry_block.h"

constexpr int HWVP_BUFFERS = 12;  // number of geometry blocks with segments of trails
constexpr int HWVP_INDICES = 12;  // number of indices for each segment of a trail
extern HWT_trail_poly_def hwvp_trail_poly_defs[HWVP_BUFFERS];
// Index in hwvp_trail_poly_defs of the geometry block to which the newest segments of all trails are written.
extern int hwvp_current_buffer;
// How many indices at the start of each geometry block belong to the trails of the player's ship. The drawing
// code leaves out these trails when they would fill the player's view.
extern int hwvp_player_indices[HWVP_BUFFERS];

void hwvp_init_poly_defs();   // allocates the geometry blocks of all trails; later calls delete the trails
void hwvp_release_buffers();  // frees the buffers of the blocks on the graphics device
void nv_reposition_vapour(const MTT_vector& offset);  // moves all trails when the origin of the world moves
void hwvp_build_vapour_trails();  // lengthens the trails of all ships and missiles by one tick
int hwvp_count_segments();        // only tests and tools call this
