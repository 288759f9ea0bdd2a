// hw_ship_trade.h: traders. They fly to and fro between the two ends of a route, and trade at both ends.
//
// A trader remembers the ends of its route as order A and order B. A system trader flies between two
// stations, a local trader between a station (order A) and a city (order B).
#pragma once
#include "ships/hw_ship.h"

// ---- handlers. Each of them moves the ships of one purpose, and is called once a tick for each ship.
void hwshtr_system_trade(HWSHT_ship& ship);  // moves a ship that trades between two stations
void hwshtr_local_trade(HWSHT_ship& ship);   // moves a ship that trades between a station and a city
void hwshtr_for_sale(HWSHT_ship& ship);      // keeps a ship docked that is for sale

// ---- functions for traders that miners use, too

// Flies one tick of the ship's mode, and lets it look for attackers from time to time. Returns true if the
// mode has ended, so that the caller must choose the next one.
bool hwshtr_move_trader(HWSHT_ship& ship);
// Makes the ship fight back if somebody attacks it. A large freighter keeps to its route, and only its
// turrets fire. Ends the ship's present fight if the opponent doesn't fire any more.
void hwshtr_choose_target(HWSHT_ship& ship);
// Call this when a mode has ended. If this mode was a step of docking, launching, landing or taking off, sets
// the next step and returns true. After a few modes, such as HWSH_ATTACKING, sets the same mode again and
// returns true. Otherwise returns false, and the caller must choose the next mode.
bool hwshtr_continue_manoeuvre(HWSHT_ship& ship, uint8_t previous_mode);
// Returns whether the ship has just left a station. A distant ship can dock, stay and leave within one move:
// then its previous mode is still one of the modes in which ships arrive.
constexpr bool hwshtr_has_left_station(uint8_t previous_mode) {
    return previous_mode == HWSH_DOCKING || previous_mode == HWSH_DEPARTING_FAST ||
           previous_mode == HWSH_DOCK_WAITING;
}
