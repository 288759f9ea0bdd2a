// hw_ship_trade.cpp: what a trader does, again and again.
// 1. It flies to one end of its route (HWSH_FLYING_TO).
// 2. It docks there, or lands if that end is a city, and stays for mode_limit ticks (HWSH_DOCKED,
//    HWSH_LANDED_AT_CITY).
// 3. It launches or takes off, and flies to the other end. Its trade is only settled at this moment, not
//    while it was docked: it sells its cargo to the market that it has just left, and buys goods there for
//    the other end.
// If somebody attacks the ship, it fights back and then flies on.
#include "ships/roles/hw_ship_trade.h"

#include <algorithm>

#include "galaxy/star_system.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/roles_local.h"

// ---- attackers

static bool is_sheltered(const HWSHT_ship& ship) {
    return hwsh_mode_within(ship.mode, HWSH_DOCK_ENTERING, HWSH_LAUNCHING) ||
           hwsh_mode_within(ship.mode, HWSH_LANDED, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(ship.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

static bool is_hit_by_target(const HWSHT_ship& ship) {
    return ship.target && ship.target->object &&
           std::ranges::count(ship.hit_list, int32_t(ship.target->index), &HWSHT_hit::attacker);
}

void hwshtr_choose_target(HWSHT_ship& ship) {
    hwshdm_prune_hit_list(ship);  // forgets ships that haven't hit this one for a while
    if (is_sheltered(ship)) {
        ship.target = nullptr;
        return;
    }
    if (ship.mode == HWSH_FIGHTING_BACK) {
        if (is_hit_by_target(ship)) return;  // the opponent still fires, so the fight goes on
        ship.mode = HWSH_ENDED;              // the fight is over, and the ship needs a new mode
        ship.attack_phase = HWSHCB_AT_PEACE;
        ship.second_target = nullptr;
    }
    ship.target = hwshcb_choose_attacker(ship).ship;
    if (!ship.target) return;
    ship.second_target = ship.target;  // lets the turrets fire at attackers
    if (hwsh_det_design_formats(ship) & HWSH_LARGE_FREIGHTER) {
        ship.attack_phase = HWSHCB_TURRETS_ONLY;
        return;
    }
    ship.attack_phase = HWSHCB_APPROACH;
    ship.mode = HWSH_FIGHTING_BACK;
    ship.mode_ticks = 0;
    // The ship may have been landing, so its landing legs are folded up immediately.
    ship.ship.front_legs.angle = ship.ship.rear_legs.angle = 0;
}

bool hwshtr_move_trader(HWSHT_ship& ship) {
    constexpr int32_t SEARCH_INTERVAL = 80;  // ticks between two searches for attackers
    const int32_t purpose = ship.purpose;
    hwshmv_move_ship_mode(ship);
    if (!ship.object || ship.purpose != purpose) return false;  // the ship is deleted, or a wreck
    ship.trade_ticks += int32_t(ship.elapsed_ticks);
    if (ship.trade_ticks > SEARCH_INTERVAL) {
        ship.trade_ticks = mt_random() % 20;  // random, so that not all traders search in the same tick
        hwshtr_choose_target(ship);
    }
    // In the mode HWSH_DOCKING the ship has no docking bay yet, so it mustn't fly into the station.
    if (ship.mode == HWSH_DOCKING && hwsh_is_too_near_station(ship)) ship.mode = HWSH_AVOIDING_STATION;
    return ship.mode == HWSH_ENDED;
}

// ---- routes

// Values of `leg`, which says to which end of its route a trader flies: order A or order B. Order A is a
// station. Order B is a city for a local trader (HWSH_LOCAL_TRADE), and a station for all others.
enum : int32_t { TO_ORDER_A, TO_ORDER_B, TO_STATION = TO_ORDER_A, TO_CITY = TO_ORDER_B };

// Returns one end of the ship's route. For a station this is the station's slot. For a city it is a number
// that holds the planet in its lower 16 bits, and the city's index on this planet in its upper bits.
static int32_t det_end(const HWSHT_ship& ship, int32_t leg) {
    return leg ? ship.order_b_id : ship.order_a_id;
}

static bool ends_in_city(const HWSHT_ship& ship, int32_t leg) {
    return leg && ship.purpose == HWSH_LOCAL_TRADE;
}

static void fly_to_end(HWSHT_ship& ship, int32_t leg) {
    ship.leg = leg;
    ship.mode = HWSH_FLYING_TO;
    const int32_t end = det_end(ship, leg);
    if (ends_in_city(ship, leg))
        hwshnv_set_city_destination(ship, end & 0xffff, end >> 16);
    else
        hwshnv_set_station_destination(ship, end);
}

static ECT_market& find_market(const HWSHT_ship& ship, int32_t leg) {
    const int32_t end = det_end(ship, leg);
    return ends_in_city(ship, leg) ? pl_planets[end & 0xffff].cities[end >> 16].market
                                   : hwst_stations[end].market;
}

static void trade_and_fly_to(HWSHT_ship& ship, int32_t leg) {
    ECT_market& here = find_market(ship, !leg);
    fly_to_end(ship, leg);  // must come first: it sets ship.leg, which hwsh_load_cargo uses
    hwsh_unload_cargo(ship, here, HWSH_CHANGE_STOCK);
    hwsh_load_cargo(ship, &here, &find_market(ship, leg), HWSH_CHANGE_STOCK);
}

static void fight_or_fly_to(HWSHT_ship& ship, int32_t leg) {
    hwshtr_choose_target(ship);
    if (ship.mode == HWSH_ENDED) fly_to_end(ship, leg);
}

// ---- choosing the next mode

static bool has_taken_off(uint8_t previous_mode) {
    return hwsh_mode_within(previous_mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

// Returns the mode that always follows this mode of a trader or miner, or HWSH_ENDED if the next mode must be
// chosen.
static uint8_t det_following_mode(uint8_t mode) {
    const auto within = [mode](uint8_t first, uint8_t last) { return hwsh_mode_within(mode, first, last); };
    // A distant ship reaches its port within one move, and its stay may end in the same move. The ship then
    // gets another stay. If it repeated its arrival instead, a ship whose stay is shorter than a move would
    // never get any further.
    if (within(HWSH_DOCK_TURNING, HWSH_DOCK_ENTERING)) return HWSH_DOCKED;
    if (within(HWSH_LANDING, HWSH_LAND_SETTLING)) return HWSH_LANDED;
    if (within(HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD)) return HWSH_LANDED_AT_CITY;
    // The numbers of these modes follow each other: docked, launching, departing, departing fast.
    if (within(HWSH_DOCKED, HWSH_DEPARTING)) return mode + 1;
    constexpr uint8_t FIRST_ARRIVAL_MODE = 2;  // 2 to HWSH_COASTING: the ship arrives from light speed
    // Traders and miners don't normally end these modes, or their handler has already chosen the next one. If
    // such a mode ends all the same, it begins again.
    const bool stays_in_mode = within(FIRST_ARRIVAL_MODE, HWSH_COASTING) || mode == HWSH_DESTROYED ||
                               mode == HWSH_ATTACKING || within(HWSH_LANDED, HWSH_LANDED_AT_CITY) ||
                               has_taken_off(mode);
    if (stays_in_mode) return mode;
    return HWSH_ENDED;
}

bool hwshtr_continue_manoeuvre(HWSHT_ship& ship, uint8_t previous_mode) {
    const uint8_t next_mode = det_following_mode(previous_mode);
    if (next_mode == HWSH_ENDED) return false;
    ship.mode = next_mode;
    if (ship.mode == HWSH_DOCKED || (ship.mode == HWSH_LANDED_AT_CITY && ship.purpose == HWSH_LOCAL_TRADE))
        hwshdm_repair_ship(ship);
    return true;
}

void hwshtr_system_trade(HWSHT_ship& ship) {
    const uint8_t previous_mode = ship.mode;
    if (!hwshtr_move_trader(ship) || hwshtr_continue_manoeuvre(ship, previous_mode)) return;
    if (previous_mode == HWSH_FLYING_TO) {
        ship.mode = HWSH_DOCKING;
    } else if (hwsh_mode_within(previous_mode, HWSH_CLIMBING, HWSH_EVADING)) {
        // The ship had to avoid something. Now it fights if it is attacked, and otherwise flies on.
        fight_or_fly_to(ship, ship.leg);
    } else if (hwshtr_has_left_station(previous_mode)) {
        trade_and_fly_to(ship, !ship.leg);  // flies to the other end of its route
    } else {
        if (previous_mode != HWSH_FIGHTING_BACK && previous_mode != HWSH_JUMPING_IN)
            HWSH_UNKNOWN_MODE(__func__, ship, previous_mode);
        fly_to_end(ship, ship.leg);
    }
}

void hwshtr_local_trade(HWSHT_ship& ship) {
    const uint8_t previous_mode = ship.mode;
    const bool mode_has_ended = hwshtr_move_trader(ship);
    if (!mode_has_ended) return;
    if (previous_mode == HWSH_FLYING_TO) {
        ship.mode = ends_in_city(ship, ship.leg) ? HWSH_CITY_FLYING_TO : HWSH_DOCKING;
    } else if (hwsh_mode_within(previous_mode, HWSH_LANDED, HWSH_CITY_WAITING)) {  // was in the city
        ship.mode = HWSH_TAKING_OFF;
    } else if (previous_mode == HWSH_FIGHTING_BACK || previous_mode == HWSH_CLIMBING) {
        fly_to_end(ship, ship.leg);
    } else if (previous_mode == HWSH_AVOIDING_STATION || previous_mode == HWSH_EVADING ||
               previous_mode == HWSH_JUMPING_IN) {
        fight_or_fly_to(ship, TO_STATION);  // even if the ship was heading for the city
    } else if (hwshtr_has_left_station(previous_mode)) {
        trade_and_fly_to(ship, TO_CITY);
    } else if (has_taken_off(previous_mode) || previous_mode == HWSH_CITY_FLYING_TO) {  // has left the city
        trade_and_fly_to(ship, TO_STATION);
    } else if (!hwshtr_continue_manoeuvre(ship, previous_mode)) {  // not a step of docking or landing
        HWSH_UNKNOWN_MODE(__func__, ship, previous_mode);
        fly_to_end(ship, TO_STATION);
    }
}

void hwshtr_for_sale(HWSHT_ship& ship) {
    const uint8_t previous_mode = ship.mode;
    hwshmv_move_ship_mode(ship);
    if (!ship.object || ship.purpose != HWSH_FOR_SALE || ship.mode != HWSH_ENDED) return;
    ship.mode = previous_mode;  // the next stay begins: the ship never leaves its station
    ship.mode_limit = 100;
}
