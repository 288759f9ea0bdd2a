// dock_trade.h: buying and selling.
//
// A shop's control changes the number of units in the player's hold directly. dc_trade_units then compares
// this number with the number after the last trade, and the player pays for the difference. In a shop the
// player can overload the ship, but then the ship can't undock.
#pragma once
#include <cstdint>

#include "career/economy.h"

// What the hold contained after the last trade: units of each market item.
extern int32_t dc_held_counts[EC_MARKET_ITEMS];
// Sets dc_held_counts to what the hold contains now. The player pays only for what changes afterwards.
void dc_settle_hold();

// Buys or sells a good. `held` is how many units the player wants to have, `settled` how many they had
// before. Sets both to the number after the trade, which also depends on stock and cash. `cash_per_unit` is
// the price with a minus sign: how each bought unit changes the cash.
void dc_trade_units(int32_t& held, int32_t& settled, int32_t& stock, int32_t cash_per_unit, int32_t& cash);
