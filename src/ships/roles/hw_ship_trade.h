// hw_ship_trade.h: traders. They fly to and fro between the two ends of a route, and trade at both ends.
//
// A trader remembers the ends of its route as order A and order B. A system trader flies between two
// stations, a local trader between a station (order A) and a city (order B).
#pragma once
#include "ships/hw_ship.h"

// ---- handlers. Each of them moves the ships of one purpose, and is called once a tick for each ship.
void hwshtr_system_trade(HWSHT_ship& ship);
void hwshtr_local_trade(HWSHT_ship& ship);
void hwshtr_for_sale(HWSHT_ship& ship);  // keeps a ship docked that is for sale

// ---- functions for traders that miners use, too

// Moves a ship by one tick. From time to time, the ship also looks for attackers. Returns true if the ship's
// mode has ended, and the caller must choose the next mode.
bool hwshtr_move_trader(HWSHT_ship& ship);
// Makes the ship fight back if somebody attacks it. A large freighter keeps to its route, and only its
// turrets fire. Ends the ship's present fight if the opponent doesn't fire any more.
void hwshtr_choose_target(HWSHT_ship& ship);
// Called when the mode of a ship has ended. If only one mode can follow, as between the steps of docking,
// sets this mode and returns true. Otherwise returns false, and the caller must choose the next mode. Also
// repairs a ship that has docked.
bool hwshtr_continue_manoeuvre(HWSHT_ship& ship, uint8_t previous_mode);
// Returns whether the ship has just left a station. A distant ship can dock and leave in a single move, so
// the modes before docking count, too.
constexpr bool hwshtr_has_left_station(uint8_t previous_mode) {
    return previous_mode == HWSH_DOCKING || previous_mode == HWSH_DEPARTING_FAST ||
           previous_mode == HWSH_DOCK_WAITING;
}
