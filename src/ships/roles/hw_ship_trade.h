// hw_ship_trade.h: traders. They fly to and fro between the two ends of a route, and trade at both of them.
//
// Order A and order B name the ends. A system trader flies between two stations, a local trader between a
// station (order A) and a city (order B).
#pragma once
#include "ships/hw_ship.h"

// ---- handlers of purposes
void hwshtr_system_trade(HWSHT_ship& ship);  // the handler of HWSH_SYSTEM_TRADE
void hwshtr_local_trade(HWSHT_ship& ship);   // the handler of HWSH_LOCAL_TRADE
void hwshtr_for_sale(HWSHT_ship& ship);      // the handler of HWSH_FOR_SALE

// ---- steps of these handlers, which miners use, too

// Flies one tick of the ship's mode, and lets it look for attackers from time to time. Returns true if the
// mode has ended, so that the handler must choose the next one.
bool hwshtr_move_trader(HWSHT_ship& ship);
// Makes the ship fight back if it is under attack. A large freighter keeps to its route, and only its turrets
// fire. If the ship fights somebody who doesn't fire at it any more, ends the fight.
void hwshtr_choose_target(HWSHT_ship& ship);
// Sets the next step if the ship is docking, launching, landing or taking off, and returns true. Returns
// false after any other mode: then the handler must choose the next one.
bool hwshtr_continue_manoeuvre(HWSHT_ship& ship, uint8_t previous_mode);
// Returns whether the ship has been at a station and has left it. A distant ship can dock, stay and leave
// within one move: its previous mode is then that of the arrival.
constexpr bool hwshtr_has_left_station(uint8_t previous_mode) {
    return previous_mode == HWSH_DOCKING || previous_mode == HWSH_DEPARTING_FAST ||
           previous_mode == HWSH_DOCK_WAITING;
}
