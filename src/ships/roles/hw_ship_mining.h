// hw_ship_mining.h: miners. They fill their holds with ore in the ring of a planet, and sell the ore at a
// station. A miner remembers the station as its order A and the planet as its order B.
//
// A ring has real asteroids only while the player is near it. Everywhere else chance decides how much ore a
// miner finds.
#pragma once
#include "ships/hw_ship.h"

// Moves a miner by one tick, and chooses its next mode. In spite of its name, the function isn't for traders.
void hwshmn_system_trade(HWSHT_ship& ship);

// ---- flying one tick of a mode
void hwshmn_approach_asteroid(HWSHT_ship& ship);  // HWSH_MINE_APPROACHING: flies to an asteroid
void hwshmn_mine_asteroid(HWSHT_ship& ship);      // HWSH_MINE_WORKING: fires at the asteroid and collects ore
void hwshmn_prospect(HWSHT_ship& ship);           // HWSH_MINE_PROSPECTING: stands still, finds ore by chance

// Returns whether the miner should fly home. A large hold counts as full with up to 40 tons of room left.
bool hwshmn_det_hold_full(const HWSHT_ship& ship);
