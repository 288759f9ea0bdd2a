// population.h: fills a star system with ships when the player enters it.
#pragma once
#include <cstdint>

#include "ships/hw_ship.h"

// How many ships of each role (traders, miners, pirates…) the system had when the player arrived. When
// traders are lost, new traders come until the system has this number again.
extern uint32_t sl_sys_ship_counts[HWSH_ROLES];

void sl_set_system_levels();  // sets the four levels in sl_system_levels for the current star
// Calls sl_set_system_levels, and makes all ships of the current system. There are fewer ships if the pool is
// full.
void sl_create_sys_ships();
// Returns the formats to which the ships for sale in the current system belong.
uint32_t sl_det_sale_formats();
// Adds up to three ships for sale to each city. They get no position and no landing pad. Only tests call
// this: the game sells ships only at stations.
void sl_create_city_sale_ships();
int sl_det_system_city_count();

// ---- how many armed ships of each kind the current system should have. This depends on the system's levels
// of crime, raiders, police and navy.
uint32_t sl_det_pirate_count();
uint32_t sl_det_alien_raider_count();
uint32_t sl_det_navy_count();
uint32_t sl_det_alien_navy_count();
uint32_t sl_det_police_count();
