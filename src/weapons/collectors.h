// collectors.h: debris collectors, which pull loose debris into the hold of their ship. They reach only what
// lies in a cone ahead of the ship and below it.
//
// A collector considers only the four pieces in near_debris of its ship.
#pragma once
#include "ships/hw_ship.h"
#include "weapons/debris.h"

// A kind of order or destination, like HWSH_TO_SHIP. The id beside it is the slot of a piece of debris.
constexpr int32_t HWSH_TO_DEBRIS = 2'048;

// Returns whether a collector of this row is large enough for debris of this type.
bool hwex_det_collector_can_take(int collector_row, uint32_t debris_type);
void hwex_operate_debris_beams(HWSHT_ship& ship);  // lets all collectors of the ship grab what they can reach
void hwex_operate_debris_beam(HWSHT_ship& ship, int mount);  // the collector on this mount only
// Pulls the piece of debris closer to the collector that holds it, by one tick. On arrival its cargo goes
// into the hold, and the piece is deleted. Returns false if the collector has let go of it.
bool hwex_pull_debris(HWEXT_debris& debris);

// ---- pirates and raiders, which fetch debris
// Looks for debris that the ship can collect. If there is some, makes it order B of the ship and returns
// true.
bool hwex_det_debris_target(HWSHT_ship& ship);
void hwex_attack_debris(HWSHT_ship& ship);  // one tick of the mode HWSH_COLLECTING
