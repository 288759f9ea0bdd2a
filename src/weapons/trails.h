// trails.h: the vapour trails behind engines and missiles.
//
// A trail is a chain of segments; each is two crossed ribbons. Every three ticks a new period begins, and
// with it a new segment of every trail. All segments of one period lie in one geometry block. There are
// twelve blocks, which are used in turn, so the oldest segments vanish when their block is used again.
//
// Whatever leaves a trail remembers its segments in the previous and in the current block, by their first
// vertex, -1 for none. A ship does so for each component, in trail_slots (previous) and trail_slots2
// (current).
#pragma once
#include "weapons/geometry_block.h"

constexpr int HWVP_BUFFERS = 12;  // geometry blocks
constexpr int HWVP_INDICES = 12;  // indices of each segment
extern HWT_trail_poly_def hwvp_trail_poly_defs[HWVP_BUFFERS];
extern int hwvp_current_buffer;  // index of the block of this period; the block before it is one period older
// How many indices at the start of each block belong to the player's ship.
extern int hwvp_player_indices[HWVP_BUFFERS];

void hwvp_init_poly_defs();   // allocates the blocks at start-up; later calls delete all trails
void hwvp_release_buffers();  // frees the buffers of the blocks on the graphics device
void nv_reposition_vapour(const MTT_vector& offset);  // moves all trails when the origin of the world moves
void hwvp_build_vapour_trails();  // lengthens the trails of all ships and missiles by one tick
int hwvp_count_segments();        // only tests and tools call this
