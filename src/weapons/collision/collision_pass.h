// collision_pass.h: moves apart all objects that have flown into each other; once a tick. Only two collisions
// do damage: a wreck breaks up on a building, and an asteroid fragment on a station.
//
// The pass also notes for every ship which ship, which station and which four pieces of debris are nearest.
#pragma once
#include "base/maths.h"

struct HWSHT_ship;

void co_det_collision();  // the whole pass
// Notes the nearest station of every ship, and moves nothing. For ships that have just been loaded.
void co_det_near_stations();

// Lets the player's joystick feel a push in this direction. Does nothing for other ships.
void cobd_create_collision_ifx(const HWSHT_ship& ship, float impulse, const MTT_vector& direction);
