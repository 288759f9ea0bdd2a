// hw_ship_mining.h: miners fill their holds in the ring of order B, and sell the ore at the station of order
// A.
//
// While the player has that ring loaded they shoot at its asteroids and gather the pieces. Elsewhere they
// prospect: ore comes by chance.
#pragma once
#include "ships/hw_ship.h"

void hwshmn_system_trade(HWSHT_ship& ship);  // the handler of HWSH_MINING

// ---- one tick of a mode
void hwshmn_approach_asteroid(HWSHT_ship& ship);  // HWSH_MINE_APPROACHING
void hwshmn_mine_asteroid(HWSHT_ship& ship);      // HWSH_MINE_WORKING
void hwshmn_prospect(HWSHT_ship& ship);           // HWSH_MINE_PROSPECTING

bool hwshmn_det_hold_full(const HWSHT_ship& ship);  // a large hold is so with some tons to spare
