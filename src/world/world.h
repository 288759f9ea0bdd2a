// world.h: the world as a whole: its tick, the shift of its origin, its clearing in a jump, and its checksum.
// They stand one below the other in world.cpp.
//
// What joins one of them mostly joins all. But bodies stand still, animals and trains move as they are drawn,
// and the clock of incidents runs on through a jump and shows in the checksum only by the ships that it
// brings.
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
