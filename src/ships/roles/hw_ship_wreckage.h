// hw_ship_wreckage.h: wrecks, which are disabled ships that drift in space.
#pragma once
#include "ships/hw_ship.h"

// A mode that nothing sets. If a ship has it, it counts as a wreck.
constexpr uint8_t HWSH_SPARE_WRECK_MODE = 104;

void hwshwr_wreckage(HWSHT_ship& wreck);  // the handler of the purpose HWSH_WRECK
// Flies one tick of the modes HWSH_TUMBLING_PITCH to HWSH_DRIFTING, also of the player's ship. The wreck may
// be deleted afterwards.
void hwshwr_drift(HWSHT_ship& wreck);
// Destroys a ship that hits the ground, so that its pieces fly upwards. `down`: unit vector towards the
// planet.
void hwshwr_crash(HWSHT_ship& ship, const MTT_vector& down);
