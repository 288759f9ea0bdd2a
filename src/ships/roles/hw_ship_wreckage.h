// hw_ship_wreckage.h: a disabled ship tumbles and drifts until it stops, falls, is fetched, or comes near a
// station. That takes it in and gives it a new life.
#pragma once
#include "ships/hw_ship.h"

constexpr uint8_t HWSH_SPARE_WRECK_MODE = 104;  // free for one more step; it counts as a wreck's

void hwshwr_wreckage(HWSHT_ship& wreck);  // the handler of its purpose
// A tick of the modes from HWSH_TUMBLING_PITCH to HWSH_DRIFTING, also the player's. It may be gone
// afterwards.
void hwshwr_drift(HWSHT_ship& wreck);
void hwshwr_crash(HWSHT_ship& ship, const MTT_vector& down);  // into the ground: the pieces fly upwards
