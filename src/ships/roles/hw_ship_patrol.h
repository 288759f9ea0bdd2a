// hw_ship_patrol.h: hunters, which are the police, the human and the alien navy, alien raiders and pirates.
// They patrol between planets and stations, fight back when they are attacked, and hunt other ships.
#pragma once
#include "ships/hw_ship.h"

void hwshpt_hunter(HWSHT_ship& ship);  // moves a hunter by one tick, and chooses its next mode
// Looks for a ship to attack. If there is one, the hunter attacks it; otherwise the hunter has no target any
// more. Does nothing for ships whose purpose isn't hunting.
void hwshpt_choose_target(HWSHT_ship& ship);
void hwshpt_patrol(HWSHT_ship& ship);  // flies one tick of the modes HWSH_PATROLLING to HWSH_PATROL_WAITING
