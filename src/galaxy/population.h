// population.h: fills a star system with ships when the player enters it.
#pragma once
#include <cstdint>

#include "ships/hw_ship.h"

// How many ships of each role (traders, miners, pirates…) the system had when the player arrived. When
// traders are lost, new traders come until the system has this number again.
extern uint32_t sl_sys_ship_counts[HWSH_ROLES];

// Sets sl_system_levels (how strong pirates, police, navy and raiders are) for the current star.
void sl_set_system_levels();
// Sets sl_system_levels (see above) and makes all ships of the current system. There are fewer ships if the
// pool is full.
void sl_create_sys_ships();
// Returns the formats (lists of ship designs) to which the ships for sale in the current system belong, one
// bit for each format.
uint32_t sl_det_sale_formats();
// Adds up to three ships for sale at each city, standing on its landing pads. Only tests call this: the game
// sells ships only at stations.
void sl_create_city_sale_ships();
int sl_det_system_city_count();

// ---- how many armed ships of each kind the current system should have. This depends on the system's levels
// of crime, raiders, police and navy.
uint32_t sl_det_pirate_count();
uint32_t sl_det_alien_raider_count();
uint32_t sl_det_navy_count();
uint32_t sl_det_alien_navy_count();
uint32_t sl_det_police_count();
