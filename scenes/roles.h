// roles.h: ships with a purpose, wrecks and a squadron, wherever the player is (stage.h, traffic.h).
#pragma once
#include <string>

#include "ships/hw_ship.h"

// As scene_add_ship, at rest and armed. One that fights is about to choose its patrol. Null as there.
HWSHT_ship* scene_add_role(const std::string& design, int32_t purpose, const MTT_vector& position);
void scene_disable_ship(HWSHT_ship& ship);  // its cockpit is shot away

// So many fighters join the player's squadron, each at its place.
void scene_lend_squadron(int count, int32_t purpose = HWSH_POLICE_SQUADRON);
