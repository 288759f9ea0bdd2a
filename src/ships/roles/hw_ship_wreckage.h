// hw_ship_wreckage.h: wrecks, which are disabled ships that drift in space.
#pragma once
#include "ships/hw_ship.h"

// A mode of wrecks that isn't used: the game never sets it. The flight console and the code that spills cargo
// still treat it like the other modes of wrecks.
constexpr uint8_t HWSH_SPARE_WRECK_MODE = 104;

// Moves a wreck by one tick, in any mode. Repairs the wreck when its stay at a station is over.
void hwshwr_wreckage(HWSHT_ship& wreck);
// Moves a drifting wreck by one tick (modes HWSH_TUMBLING_PITCH to HWSH_DRIFTING). The wreck can be the
// player's ship. Any other wreck is deleted if it is far from the player and no contract needs it.
void hwshwr_drift(HWSHT_ship& wreck);
// Destroys a ship that hits the ground. Its pieces fly upwards. `down` is the unit vector towards the planet.
void hwshwr_crash(HWSHT_ship& ship, const MTT_vector& down);
