// hw_ship_loadout.h: what a ship carries, and its shield.
#pragma once
#include "ships/hw_ship.h"

int32_t hwsh_det_cargo_mass(const HWSHT_ship& ship);  // tons
void hwsh_fill_with_fuel(HWSHT_ship& ship);           // all free room with Deuterium

// ---- the shield
int32_t hwsh_det_surface_area(const HWSHT_ship& ship);  // that it covers; never 0
uint32_t hwsh_det_full_shield(const HWSHT_ship& ship);  // by its shield units
void hwsh_recharge_shields(HWSHT_ship& ship);           // a tick; also renews the surface area
void hwsh_fit_shield_units(HWSHT_ship& ship);           // as its purpose wants and the hold allows
