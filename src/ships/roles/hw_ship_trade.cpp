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
    hwshdm_prune_hit_list(ship);
    if (is_sheltered(ship)) {
        ship.target = nullptr;
        return;
    }
    if (ship.mode == HWSH_FIGHTING_BACK) {
        if (is_hit_by_target(ship)) return;
        ship.mode = HWSH_ENDED;
        ship.attack_phase = HWSHCB_AT_PEACE;
        ship.second_target = nullptr;
    }
    ship.target = hwshcb_choose_attacker(ship).ship;
    if (!ship.target) return;
    ship.second_target = ship.target;
    if (hwsh_det_design_formats(ship) & HWSH_LARGE_FREIGHTER) {
        ship.attack_phase = HWSHCB_TURRETS_ONLY;
        return;
    }
    ship.attack_phase = HWSHCB_APPROACH;
    ship.mode = HWSH_FIGHTING_BACK;
    ship.mode_ticks = 0;
    ship.ship.front_legs.angle = ship.ship.rear_legs.angle = 0;
}

bool hwshtr_move_trader(HWSHT_ship& ship) {
    const int32_t purpose = ship.purpose;
    hwshmv_move_ship_mode(ship);
    if (!ship.object || ship.purpose != purpose) return false;
    ship.trade_ticks += int32_t(ship.elapsed_ticks);
    if (ship.trade_ticks > 80) {
        ship.trade_ticks = mt_random() % 20;  // so that they don't all look in the same tick
        hwshtr_choose_target(ship);
    }
    if (ship.mode == HWSH_DOCKING && hwsh_is_too_near_station(ship)) ship.mode = HWSH_AVOIDING_STATION;
    return ship.mode == HWSH_ENDED;
}

// ---- routes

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

// It has just left the other end.
static void trade_and_fly_to(HWSHT_ship& ship, int32_t leg) {
    ECT_market& here = find_market(ship, !leg);
    fly_to_end(ship, leg);  // first: what it buys depends on its leg
    hwsh_unload_cargo(ship, here, HWSH_CHANGE_STOCK);
    hwsh_load_cargo(ship, &here, &find_market(ship, leg), HWSH_CHANGE_STOCK);
}

static void fight_or_fly_to(HWSHT_ship& ship, int32_t leg) {
    hwshtr_choose_target(ship);
    if (ship.mode == HWSH_ENDED) fly_to_end(ship, leg);
}

// ---- what comes next

static bool has_taken_off(uint8_t ended) {
    return hwsh_mode_within(ended, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING);
}

bool hwshtr_carry_on(HWSHT_ship& ship, uint8_t ended) {
    const auto within = [ended](uint8_t first, uint8_t last) { return hwsh_mode_within(ended, first, last); };
    // A distant ship on its way in or down is there at once, and its stay may end in the same move. It stays
    // once more: sent back on its way, one whose stay is shorter than a move would never get any further.
    if (within(HWSH_DOCK_TURNING, HWSH_DOCK_ENTERING))
        ship.mode = HWSH_DOCKED;
    else if (within(HWSH_LANDING, HWSH_LAND_SETTLING))
        ship.mode = HWSH_LANDED;
    else if (within(HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD))
        ship.mode = HWSH_LANDED_AT_CITY;
    else if (within(HWSH_DOCKED, HWSH_DEPARTING))
        ship.mode = ended + 1;
    else if (within(2, HWSH_COASTING) || ended == HWSH_DESTROYED || ended == HWSH_ATTACKING ||
             within(HWSH_LANDED, HWSH_LANDED_AT_CITY) || has_taken_off(ended))
        ship.mode = ended;
    else
        return false;
    if (ship.mode == HWSH_DOCKED || (ship.mode == HWSH_LANDED_AT_CITY && ship.purpose == HWSH_LOCAL_TRADE))
        hwshdm_repair_ship(ship);
    return true;
}

void hwshtr_system_trade(HWSHT_ship& ship) {
    const uint8_t ended = ship.mode;
    if (!hwshtr_move_trader(ship) || hwshtr_carry_on(ship, ended)) return;
    if (ended == HWSH_FLYING_TO) {
        ship.mode = HWSH_DOCKING;
    } else if (hwsh_mode_within(ended, HWSH_CLIMBING, HWSH_EVADING)) {
        fight_or_fly_to(ship, ship.leg);
    } else if (hwshtr_has_left_station(ended)) {
        trade_and_fly_to(ship, !ship.leg);
    } else {
        if (ended != HWSH_FIGHTING_BACK && ended != HWSH_JUMPING_IN) HWSH_UNKNOWN_MODE(__func__, ship, ended);
        fly_to_end(ship, ship.leg);
    }
}

void hwshtr_local_trade(HWSHT_ship& ship) {
    const uint8_t ended = ship.mode;
    if (!hwshtr_move_trader(ship)) return;
    if (ended == HWSH_FLYING_TO) {
        ship.mode = ends_in_city(ship, ship.leg) ? HWSH_CITY_FLYING_TO : HWSH_DOCKING;
    } else if (hwsh_mode_within(ended, HWSH_LANDED,
                                HWSH_CITY_WAITING)) {  // wait and stay can end in one move
        ship.mode = HWSH_TAKING_OFF;
    } else if (ended == HWSH_FIGHTING_BACK || ended == HWSH_CLIMBING) {
        fly_to_end(ship, ship.leg);
    } else if (ended == HWSH_AVOIDING_STATION || ended == HWSH_EVADING || ended == HWSH_JUMPING_IN) {
        fight_or_fly_to(ship, 0);
    } else if (hwshtr_has_left_station(ended)) {
        trade_and_fly_to(ship, 1);
    } else if (ended == HWSH_CITY_FLYING_TO || has_taken_off(ended)) {
        trade_and_fly_to(ship, 0);
    } else if (!hwshtr_carry_on(ship, ended)) {
        HWSH_UNKNOWN_MODE(__func__, ship, ended);
        fly_to_end(ship, 0);
    }
}

void hwshtr_for_sale(HWSHT_ship& ship) {
    const uint8_t ended = ship.mode;
    hwshmv_move_ship_mode(ship);
    if (!ship.object || ship.purpose != HWSH_FOR_SALE || ship.mode != HWSH_ENDED) return;
    ship.mode = ended;
    ship.mode_limit = 100;
}
