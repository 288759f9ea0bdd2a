// trails.h: the vapour trails of engines and missiles.
//
// A trail is a chain of segments, two crossed ribbons each. All that begin in one period of three ticks lie
// in one block of a ring of twelve, so the oldest simply vanish. Whatever trails keeps two links, the first
// vertices of its segments in the previous and the current block, -1 for none: a ship for each flame, in
// trail_slots and trail_slots2.
#pragma once
#include "weapons/geometry_block.h"

constexpr int HWVP_BUFFERS = 12, HWVP_INDICES = 12;  // of each segment
extern HWT_trail_poly_def hwvp_trail_poly_defs[HWVP_BUFFERS];
extern int hwvp_current_buffer;  // the newest; the one before it is older
// The segments of the player's ship are the first of each block: so many indices.
extern int hwvp_player_indices[HWVP_BUFFERS];

void hwvp_init_poly_defs();  // makes the blocks at start-up, and ends all trails
void hwvp_release_buffers();
void nv_reposition_vapour(const MTT_vector& offset);
void hwvp_build_vapour_trails();  // a tick
int hwvp_count_segments();
