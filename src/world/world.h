// world.h: the four functions that go over everything in the world: one makes a tick, one moves the origin,
// one empties the world for a jump, and one computes its checksum.
//
// The four functions stand one below the other in world.cpp, and call functions that other folders offer for
// their own objects. A new kind of object usually needs a line in all four. Exceptions: bodies don't move in
// a tick; animals and trains move when they are drawn; the clock that lets groups of ships arrive near the
// player goes on through a jump and isn't in the checksum.
#pragma once
#include <cstdint>

#include "base/maths.h"

void sc_move_objects();        // moves everything in the world by one tick
extern uint32_t sc_tick_seed;  // number of ticks since the program started

// Moves everything that has a position by this offset. player/navigation.h says when and why.
void nv_shift_world(const MTT_vector& offset);

// Removes everything from the world before a jump builds another system. The caller saves what the player
// takes along.
void sl_empty_world();
void sl_clear_weapon_fire();  // removes only shots, missiles, explosions and debris

// Returns a checksum of everything that moves or decides what happens next. Two runs with the same input have
// the same checksum in every frame. Only tests and tools call this.
uint64_t rec_det_world_sum();
