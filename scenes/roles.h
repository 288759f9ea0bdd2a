// roles.h: adds ships with a purpose (pirate, police and so on), wrecks and a squadron near the player.
#pragma once
#include <string>

#include "ships/hw_ship.h"

// Adds an armed ship of this design and purpose, at rest. Fighters begin to patrol. Returns null if there is
// no such design or no free slot.
HWSHT_ship* scene_add_role(const std::string& design, int32_t purpose, const MTT_vector& position);
void scene_disable_ship(HWSHT_ship& ship);  // destroys the ship's cockpit, which makes it a wreck

void scene_enlist(const HWSHT_ship& ship);  // adds the ship to the list of the player's squadron
// Adds this number of fighters to the player's squadron, in formation. `purpose` says whether the police or
// the navy (HWSH_NAVY_SQUADRON) lends them.
void scene_lend_squadron(int count, int32_t purpose = HWSH_POLICE_SQUADRON);
