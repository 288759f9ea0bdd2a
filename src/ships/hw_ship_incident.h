// hw_ship_incident.h: ships that come into a system while the player is there.
#pragma once
#include "ships/hw_ship.h"

// Where one drops out of light speed: 7,000 to 10,000 from the point, on its level and clear of the ground.
// Without a point, between two planets.
MTT_vector hwshin_det_spawn_position(const MTT_vector* reference);
void hwshin_start_arrival(HWSHT_ship& ship);  // it does so now, where it stands
