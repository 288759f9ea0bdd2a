// hw_ship_value.h: what a ship and its cargo are worth at the prices of a market, in pounds.
#pragma once
#include "career/economy.h"
#include "ships/hw_ship.h"

// Computes value and repair cost of all components. Sets component_costs, cost_totals and weapons_value.
void hwsh_det_ship_cost(HWSHT_ship& ship, const ECT_market& market);
// Returns the value of the ship's cargo, equipment and missiles.
int32_t hwsh_det_cargo_value(const HWSHT_ship& ship, const ECT_market& market);
