// collectors.h: debris collectors, weapons that pull loose debris into the hold of their ship. A collector
// only reaches debris in a cone ahead of the ship and below it.
//
// A collector considers only the four pieces of debris that are nearest to its ship. The ship's record lists
// them in near_debris, the nearest first.
#pragma once
#include "ships/hw_ship.h"
#include "weapons/debris.h"

// A kind of order for a ship, like HWSH_TO_SHIP: to fly to a piece of debris. The id of such an order is the
// slot of the piece.
constexpr int32_t HWSH_TO_DEBRIS = 2'048;

// Collectors and debris have size classes, and a collector takes debris up to its own class. `collector_row`
// is the collector's row in hwgnbm_beam_defs. Returns false for a weapon that isn't a collector, and for the
// type HWEX_FREE.
bool hwex_det_collector_can_take(int collector_row, uint32_t debris_type);
void hwex_operate_debris_beams(HWSHT_ship& ship);  // all collectors of the ship; call this in each tick
// Lets the debris collector on this weapon mount begin to pull in all debris that it can reach. Does nothing
// if the mount has no working collector.
void hwex_operate_debris_beam(HWSHT_ship& ship, int mount);
// Pulls a piece of debris closer to the collector that holds it, by one tick. When the piece arrives, its
// cargo goes into the ship's hold, and the piece is deleted. Returns false if the collector has let go of the
// piece, for example because the hold is full.
bool hwex_pull_debris(HWEXT_debris& debris);

// Looks for drifting debris that the ship can collect. If there is any, stores the nearest piece in
// order_b_id and returns true. In the mode HWSH_COLLECTING the ship then flies there.
bool hwex_det_debris_target(HWSHT_ship& ship);
// Flies the ship one tick towards the debris that hwex_det_debris_target has chosen (mode HWSH_COLLECTING).
// The mode ends when the ship has caught the piece, or can't collect it any more.
void hwex_attack_debris(HWSHT_ship& ship);
