// How a ship that nobody flies fetches a wreck and takes it to the nearest station.
#include "ships/roles/hw_ship_salvage.h"

#include <algorithm>
#include <cstdlib>

#include "base/options.h"
#include "career/contracts/mission_events.h"
#include "player/command_results.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "ships/roles/roles_local.h"

void hwshsv_start_salvage(HWSHT_ship& ship, const HWSHT_ship& wreck) {
    ship.mode = HWSH_SALVAGING;
    ship.mode_ticks = 0;
    ship.order_b_kind = HWSH_TO_SHIP;
    ship.order_b_id = int32_t(wreck.index);
}

// Null when it is gone, taken in, or in another's beam.
static HWSHT_ship* find_wreck(const HWSHT_ship& ship) {
    if (ship.order_b_kind == HWSH_NOWHERE || ship.order_b_id == -1) return nullptr;
    HWSHT_ship& wreck = hwsh_ships[ship.order_b_id];
    const bool in_tow =
        wreck.purpose == HWSH_WRECK && wreck.mode == HWSH_TOWED && wreck.order_a_id == int32_t(ship.index);
    return wreck.object && (in_tow || hwshsv_is_adrift(wreck)) ? &wreck : nullptr;
}

// ---- steering

// False when the ground has put an end to the errand.
static bool fly_on(HWSHT_ship& ship) {
    const uint8_t mode = ship.mode;
    hwshmv_check_low_altitude(ship);
    if (ship.purpose == HWSH_WRECK) return false;
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    return ship.mode == mode;
}

static bool fly_away_from(HWSHT_ship& ship, const MTT_vector& point) {
    if (hwmv_is_in_line(hwmv_steer_away(ship, point))) hwmv_level_ship(ship);
    return fly_on(ship);
}

// Whether it can turn so far before it has come that far.
static bool has_time_to_turn(const HWSHT_ship& ship, double distance, int32_t angle) {
    const double closing_time =
        distance / (double(ship.ship.max_acceleration) * op_user_options.speed_multiplier) / 2;
    return closing_time >= angle / hwsh_det_turn_rate(ship);
}

static bool has_room_to_turn_back(const HWSHT_ship& ship, const MTT_vector& point, double least) {
    const double distance = mt_det_distance(ship.object->position, point);
    return distance > least && has_time_to_turn(ship, distance, MT_TURN / 2);
}

static void change_to(HWSHT_ship& ship, HWSHT_ship& wreck, uint8_t mode);  // and take its first step

// ---- to the wreck

static void hwshsv_plan_approach(HWSHT_ship& ship, HWSHT_ship& wreck) {
    const RNT_poly_object& o = *ship.object;
    const HWMVT_aim aim = hwmv_det_aim_angles(o, wreck.object->position);
    const int32_t turn = std::max(abs(mt_det_shortest_turn(o.x_angle, aim.x_angle)),
                                  abs(mt_det_shortest_turn(o.y_angle, aim.y_angle)));
    change_to(ship, wreck,
              has_time_to_turn(ship, aim.distance, turn) ? HWSH_SALVAGE_APPROACHING : HWSH_SALVAGE_OPENING);
}

static void hwshsv_open_distance(HWSHT_ship& ship, HWSHT_ship& wreck) {
    if (has_room_to_turn_back(ship, wreck.object->position, 5'000))
        change_to(ship, wreck, HWSH_SALVAGE_APPROACHING);
    else
        fly_away_from(ship, wreck.object->position);
}

static HWMVT_aim steer_above(HWSHT_ship& ship, const HWSHT_ship& wreck) {
    return hwmv_steer_to(ship, wreck.object->position + MTT_vector{0, -(wreck.radius + ship.radius), 0});
}

static bool try_lock(HWSHT_ship& ship, const HWSHT_ship& wreck, const HWMVT_aim& aim) {
    const double reach = std::max(1.1 * (wreck.radius + ship.radius), 1.8 * wreck.radius);
    if (aim.distance >= reach || hwshsv_engage_tractor_beam(ship) != SC_SUCCESS) return false;
    ship.order_b_id = ship.tractor.wreck;  // another one may have been nearer
    ship.mode = HWSH_SALVAGE_TOWING;
    return true;
}

// Nothing brakes it, so it may circle for good what lies within its turning circle.
static bool has_missed(HWSHT_ship& ship, const HWMVT_aim& aim) {
    constexpr uint32_t ROUNDS = 3;  // that it gets to lock its beam in passing
    const uint32_t round = uint32_t(MT_TURN / hwsh_det_turn_rate(ship));  // ticks
    const bool close = aim.distance < ship.speed * round / MT_PI;         // the width of that circle
    ship.mode_ticks = close ? ship.mode_ticks + 1 : 0;
    if (ship.mode_ticks <= ROUNDS * round) return false;
    ship.mode_ticks = 0;
    return true;
}

static void hwshsv_approach_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    const HWMVT_aim aim = steer_above(ship, wreck);
    if (has_missed(ship, aim))
        change_to(ship, wreck, HWSH_SALVAGE_OPENING);
    else if (hwmv_is_in_line(aim) && hwmv_turn_to_vector(ship, {0, -1, 0}))
        change_to(ship, wreck, HWSH_SALVAGE_LOCKING);
    else if (!try_lock(ship, wreck, aim))
        fly_on(ship);
}

// Those who have no station to go to in this system.
static bool takes_prize_home(const HWSHT_ship& ship, const HWSHT_ship& wreck) {
    constexpr int32_t STRANGERS[] = {HWSH_RAIDER,  HWSH_NAVY_RAID,         HWSH_ALIEN_NAVY_RAID,
                                     HWSH_PIRATE2, HWSH_NAVY_WARSHIP_RAID, HWSH_ALIEN_NAVY_WARSHIP_RAID};
    return std::ranges::count(STRANGERS, ship.purpose) && ship.mission_id == -1 && wreck.index != 0 &&
           wreck.first_purpose != HWSH_NO_PURPOSE;
}

static void hwshsv_close_on_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    const HWMVT_aim aim = steer_above(ship, wreck);
    if (has_missed(ship, aim)) return change_to(ship, wreck, HWSH_SALVAGE_OPENING);
    if (!fly_on(ship) || !try_lock(ship, wreck, aim)) return;
    HWSHT_ship& prize = hwsh_ships[ship.tractor.wreck];
    if (!takes_prize_home(ship, prize)) return;
    hwsh_leave_system(ship);
    hwsh_leave_system(prize);
    prize.speed = 0;  // the beam moves it
    mi_ship_carried_off(prize, ship);
}

// ---- to the station

static const MTT_vector& station_of(const HWSHT_ship& ship) {
    return hwst_stations[ship.near_station].position;
}

static void hwshsv_tow_to_station(HWSHT_ship& ship, HWSHT_ship& wreck) {
    if (ship.near_station_distance > 30'000) {
        ship.nav_stage = HWSHNV_NEW;
        return change_to(ship, wreck, HWSH_SALVAGE_FLYING_TO);
    }
    const HWMVT_aim aim = hwmv_steer_to(ship, station_of(ship));
    if (!fly_on(ship)) return;
    if (!hwshsv_is_towing(ship)) {
        ship.mode = HWSH_ENDED;
    } else if (aim.distance < 4'000 && abs(aim.x_angle) < 10'000 && abs(aim.y_angle) < 10'000) {
        hwshsv_release_salvage(ship);
        wreck.wreck_timer = -500;  // time to drift in, before it calls anybody again
        ship.mode = HWSH_ENDED;
    } else if (aim.distance < 2'000) {
        change_to(ship, wreck, HWSH_SALVAGE_TURNING);
    }
}

static void hwshsv_fly_to_station(HWSHT_ship& ship) {
    if (ship.nav_stage == HWSHNV_NEW) hwshnv_set_station_destination(ship, ship.near_station);
    hwshnv_fly_to_destination(ship);
    if (hwsh_has_arrived(ship)) ship.mode = HWSH_SALVAGE_TOWING;
}

static void hwshsv_turn_for_station(HWSHT_ship& ship, HWSHT_ship& wreck) {
    if (has_room_to_turn_back(ship, station_of(ship), 6'000))
        change_to(ship, wreck, HWSH_SALVAGE_TOWING);
    else if (fly_away_from(ship, station_of(ship)) && !hwshsv_is_towing(ship))
        ship.mode = HWSH_ENDED;
}

static void hwshsv_deliver_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    ship.mode = HWSH_ENDED;
    if (hwsh_is_player(wreck))
        return hwshsv_release_salvage(ship);  // he would see it, and a full station would end him
    ship.tractor.state = HWSHSV_OFF;          // or it would drag the wreck out of its bay
    wreck.station = ship.near_station;
    hwshsv_hand_in_salvage(wreck);
    if (hwshdk_dock_at_station(wreck, ship.near_station) != SC_SUCCESS) hw_delete_ship(wreck);
}

// ---- a tick

static void change_to(HWSHT_ship& ship, HWSHT_ship& wreck, uint8_t mode) {
    switch (ship.mode = mode) {
        case HWSH_SALVAGING: return hwshsv_plan_approach(ship, wreck);
        case HWSH_SALVAGE_OPENING: return hwshsv_open_distance(ship, wreck);
        case HWSH_SALVAGE_APPROACHING: return hwshsv_approach_salvage(ship, wreck);
        case HWSH_SALVAGE_LOCKING: return hwshsv_close_on_salvage(ship, wreck);
        case HWSH_SALVAGE_TOWING: return hwshsv_tow_to_station(ship, wreck);
        case HWSH_SALVAGE_FLYING_TO: return hwshsv_fly_to_station(ship);
        case HWSH_SALVAGE_TURNING: return hwshsv_turn_for_station(ship, wreck);
    }
}

// Its wreck; null when that is lost or there is nowhere to take it, and then the mode has previous_mode.
static HWSHT_ship* check_errand(HWSHT_ship& ship) {
    HWSHT_ship* wreck = find_wreck(ship);
    if (wreck && (ship.mode < HWSH_SALVAGE_TOWING || ship.near_station != -1)) return wreck;
    hwshsv_release_salvage(ship);
    ship.mode = HWSH_ENDED;
    return nullptr;
}

void hwshsv_salvage_mode(HWSHT_ship& ship) {
    HWSHT_ship* wreck = check_errand(ship);
    if (!wreck) return;
    if (ship.mode >= HWSH_SALVAGE_TOWING || !hwsh_is_too_near_station(ship))
        return change_to(ship, *wreck, ship.mode);
    ship.mode = HWSH_AVOIDING_STATION;
    hwshsv_release_salvage(ship);
}

void hwshsv_skip_salvage_mode(HWSHT_ship& ship) {
    HWSHT_ship* wreck = check_errand(ship);
    if (!wreck) return;
    if (ship.mode < HWSH_SALVAGE_TOWING) {
        hwshsv_lock_beam(ship, *wreck, 1, 1);
        ship.mode = HWSH_SALVAGE_TOWING;
    } else if (ship.mode == HWSH_SALVAGE_TOWING) {
        hwshsv_tow_to_station(ship, *wreck);
        if (ship.mode == HWSH_SALVAGE_TOWING) hwshsv_deliver_salvage(ship, *wreck);
    } else if (ship.mode == HWSH_SALVAGE_FLYING_TO) {
        hwshsv_fly_to_station(ship);
    } else if (ship.mode == HWSH_SALVAGE_TURNING) {
        hwshsv_deliver_salvage(ship, *wreck);
    }
}
