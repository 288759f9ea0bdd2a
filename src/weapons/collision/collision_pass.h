// collision_pass.h: once a tick, moves apart all that has flown into each other. Only wrecks that
// meet a building and fragments that meet a station come to harm.
//
// On its way it writes into every ship which ship, which station and which four pieces of debris are nearest.
#pragma once
#include "base/maths.h"

struct HWSHT_ship;

void co_det_collision();
void co_det_near_stations();  // only that, and nothing is moved: for ships that have just been loaded

// The player's joystick feels that push; for other ships nothing happens.
void cobd_create_collision_ifx(const HWSHT_ship& ship, float impulse, const MTT_vector& direction);
