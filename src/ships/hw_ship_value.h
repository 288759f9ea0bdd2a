// hw_ship_value.h: what a ship and its hold are worth at the prices of a market, in pounds.
#pragma once
#include "career/economy.h"
#include "ships/hw_ship.h"

// Fills component_costs, their sums in cost_totals, and weapons_value.
void hwsh_det_ship_cost(HWSHT_ship& ship, const ECT_market& market);
int32_t hwsh_det_cargo_value(const HWSHT_ship& ship, const ECT_market& market);  // with equipment and racks
