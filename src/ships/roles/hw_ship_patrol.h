// hw_ship_patrol.h: police, both navies, raiders and pirates. All patrol from body to body, answer who shoots
// at them and hunt their prey; a table tells in what they differ.
#pragma once
#include "ships/hw_ship.h"

void hwshpt_hunter(HWSHT_ship& ship);  // the handler of all their purposes
// It attacks somebody, or has no target from now on. Nothing for a purpose that doesn't hunt.
void hwshpt_choose_target(HWSHT_ship& ship);
void hwshpt_patrol(HWSHT_ship& ship);  // a tick of the modes from HWSH_PATROLLING to HWSH_PATROL_WAITING
