// hw_ship_loadout.h: what a ship carries, and its shield.
#pragma once
#include "ships/hw_ship.h"

constexpr int HWSH_DEUTERIUM = 0;  // the commodity that jumps burn

int32_t hwsh_det_cargo_mass(const HWSHT_ship& ship);  // tons
void hwsh_fill_with_fuel(HWSHT_ship& ship);           // all free room with Deuterium

// Area that the shield covers, never 0, and its full strength; either may be null.
void hwsh_det_shield_capacity(HWSHT_ship& ship, int32_t* area, uint32_t* full);
void hwsh_recharge_shields(HWSHT_ship& ship);  // by one tick
void hwsh_fit_shield_units(HWSHT_ship& ship);  // as many as its purpose asks for and the hold takes
