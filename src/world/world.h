// world.h: the world as a whole. Whatever is added to it may have to join these four, which stand one below
// the other in world.cpp: the tick, the shift of the origin, the clearing of a jump, and the checksum.
//
// world/ calls what the other folders of its floor offer for their own things. Begin with sc_move_objects.
#pragma once
#include <cstdint>

#include "base/maths.h"

void sc_move_objects();        // one tick
extern uint32_t sc_tick_seed;  // counts them since the program started

// Moves all that has a place. When that is due: player/navigation.h.
void nv_shift_world(const MTT_vector& offset);

// A jump is about to build another system. The caller keeps what comes along.
void sl_empty_world();
void sl_clear_weapon_fire();  // no more than all that weapons fire and leave behind

// A sum over all that moves in the world and all that decides how it goes on: equal runs give equal sums.
uint64_t rec_det_world_sum();
