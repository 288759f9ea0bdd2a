// population.h: the ships that a star system has when the player enters it.
#pragma once
#include <cstdint>

#include "ships/hw_ship.h"

extern uint32_t sl_sys_ship_counts[HWSH_ROLES];  // made with the system; traffic keeps the traders up to it

void sl_set_system_levels();  // sl_system_levels, as the current star has them
// That, then it peoples the stations. With a full pool or station there are fewer ships.
void sl_create_sys_ships();
uint32_t sl_det_sale_formats();  // of the ships that the current system sells
// Adds up to three ships for sale at each city, landed there. The game sells ships at stations only.
void sl_create_city_sale_ships();
int sl_det_system_city_count();

// ---- how many armed ships of each kind the system should have, by its levels
uint32_t sl_det_pirate_count();
uint32_t sl_det_alien_raider_count();
uint32_t sl_det_navy_count();
uint32_t sl_det_alien_navy_count();
uint32_t sl_det_police_count();
