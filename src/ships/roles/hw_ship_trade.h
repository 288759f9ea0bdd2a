// hw_ship_trade.h: traders shuttle between the places of their two orders, and at each sell all and buy for
// the other. A system trader has two stations, a local one a station and a city.
#pragma once
#include "ships/hw_ship.h"

// ---- handlers of purposes
void hwshtr_system_trade(HWSHT_ship& ship);
void hwshtr_local_trade(HWSHT_ship& ship);
void hwshtr_for_sale(HWSHT_ship& ship);

// ---- their steps, also for miners
// The mode machine, and now and then the look at its attackers. True when it needs its next mode.
bool hwshtr_move_trader(HWSHT_ship& ship);
// It turns on the worst of them, or a large freighter its turrets; a fight with one that has left off ends.
void hwshtr_choose_target(HWSHT_ship& ship);
void hwshtr_fly_to_station(HWSHT_ship& ship, int32_t leg);  // of order A for 0, of order B for 1
