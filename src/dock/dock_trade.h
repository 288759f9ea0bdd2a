// dock_trade.h: buying and selling.
//
// A shop's control changes the number of units in the player's hold directly. dc_trade_units then compares
// that number with the one after the last trade, and pays for the difference. Shops let the player overload
// the ship; undocking doesn't.
#pragma once
#include <cstdint>

#include "career/economy.h"

// What the hold contained after the last trade: units of each market item.
extern int32_t dc_held_counts[EC_MARKET_ITEMS];

// Buys or sells units until the player has `held` of them instead of `settled`, or as many as stock and cash
// allow. Afterwards `held` and `settled` are both the number that the player has. `cash_per_unit` is added to
// the cash for each unit bought: it is the negative price.
void dc_trade_units(int32_t& held, int32_t& settled, int32_t& stock, int32_t cash_per_unit, int32_t& cash);
