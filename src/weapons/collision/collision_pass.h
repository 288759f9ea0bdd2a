// collision_pass.h: moves apart all objects that have flown into each other. Only two kinds of collisions do
// damage: a wreck breaks up when it touches a building, and an asteroid fragment when it touches a station.
//
// At the same time each ship gets to know which ship, which station and which four pieces of debris are
// nearest to it.
#pragma once
#include "base/maths.h"

struct HWSHT_ship;

void co_det_collision();  // tests all objects for collisions and moves them apart; call this once a tick
// Only stores the nearest station in the record of every ship. Unlike co_det_collision, doesn't push ships
// out of stations. Call this when ships have just been loaded.
void co_det_near_stations();

// Lets the player's joystick feel a hit from this direction. Does nothing for ships that aren't the player's.
void cobd_create_collision_ifx(const HWSHT_ship& ship, float impulse, const MTT_vector& direction);
