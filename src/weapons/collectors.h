// collectors.h: debris collectors pull loose pieces into the hold, out of a cone ahead of and below the ship.
//
// A collector looks only at its ship's four near_debris.
#pragma once
#include "ships/hw_ship.h"
#include "weapons/debris.h"

constexpr int32_t HWSH_TO_DEBRIS = 2'048;  // kind of order; its id is the piece's slot

bool hwex_det_collector_can_take(int collector_row, uint32_t debris_type);
void hwex_operate_debris_beams(HWSHT_ship& ship);            // a tick of all its collectors
void hwex_operate_debris_beam(HWSHT_ship& ship, int mount);  // of one
// A tick of a piece that is held. False when it is let go; on arrival it is freed.
bool hwex_pull_debris(HWEXT_debris& debris);

// ---- pirates and raiders
bool hwex_det_debris_target(HWSHT_ship& ship);  // whether a piece worth fetching has become its order B
void hwex_attack_debris(HWSHT_ship& ship);      // a tick of HWSH_COLLECTING
