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
// The next mode after one that has nothing to do with its route. False after any other.
bool hwshtr_carry_on(HWSHT_ship& ship, uint8_t ended);
constexpr bool hwshtr_has_left_station(uint8_t ended) {  // a distant ship's whole visit may be one move
    return ended == HWSH_DOCKING || ended == HWSH_DEPARTING_FAST || ended == HWSH_DOCK_WAITING;
}
