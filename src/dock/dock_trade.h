// dock_trade.h: buying and selling. The player gives no orders: he changes what his hold counts, and the
// trade step settles the difference at once. No shop asks whether it fits; undocking does.
#pragma once
#include <cstdint>

#include "career/economy.h"

// The hold as the last trade left it, by market item.
extern int32_t dc_held_counts[EC_MARKET_ITEMS];

// Buys or sells the difference between `held` and `settled`, as far as stock, hold and cash go. Afterwards
// both are what he has. Each unit bought changes the cash by `cash_per_unit`: minus its price.
void dc_trade_units(int32_t& held, int32_t& settled, int32_t& stock, int32_t cash_per_unit, int32_t& cash);
