// hw_ship_salvage.cpp: how a ship fetches a wreck and takes it to the nearest station.
// 1. It plans its route (HWSH_SALVAGING). If it is too close to turn towards the wreck in time, it flies away
//    first (HWSH_SALVAGE_OPENING).
// 2. It flies to a point above the wreck (HWSH_SALVAGE_APPROACHING). Once it flies level and straight towards
//    that point, it tries to catch the wreck with its beam (HWSH_SALVAGE_LOCKING).
// 3. It tows the wreck to the station (HWSH_SALVAGE_TOWING), over a long distance with the autopilot
//    (HWSH_SALVAGE_FLYING_TO). If it is too close to turn towards the station, it flies away first
//    (HWSH_SALVAGE_TURNING).
// 4. In front of the station it lets go, and the wreck drifts in.
// Raiders and others who come from outside take the wreck out of the system instead, as soon as they have
// caught it.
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

// Returns null if the wreck doesn't exist any more, is docked, or is towed by another ship.
static HWSHT_ship* find_wreck(const HWSHT_ship& ship) {
    if (ship.order_b_kind == HWSH_NOWHERE || ship.order_b_id == -1) return nullptr;
    HWSHT_ship& wreck = hwsh_ships[ship.order_b_id];
    const bool in_tow =
        wreck.purpose == HWSH_WRECK && wreck.mode == HWSH_TOWED && wreck.order_a_id == int32_t(ship.index);
    return wreck.object && (in_tow || hwshsv_is_adrift(wreck)) ? &wreck : nullptr;
}

// ---- steering

// Returns false if the ship has come too near the ground. Then its mode has changed: the ship climbs, or has
// become a wreck.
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

// The closing time is only a rough estimate of the ticks until the ship reaches the point.
static bool has_time_to_turn(const HWSHT_ship& ship, double distance, int32_t angle) {
    const double closing_time =
        distance / (double(ship.ship.max_acceleration) * op_user_options.speed_multiplier) / 2;
    return closing_time >= angle / hwsh_det_turn_rate(ship);
}

static bool has_room_to_turn_back(const HWSHT_ship& ship, const MTT_vector& point, double least) {
    const double distance = mt_det_distance(ship.object->position, point);
    return distance > least && has_time_to_turn(ship, distance, MT_TURN / 2);
}

// Sets the ship's mode and flies one tick of this mode. The functions below, one for each mode, call
// fly_in_mode to go on to the next mode, so several modes may follow each other in one tick.
static void fly_in_mode(HWSHT_ship& ship, HWSHT_ship& wreck, uint8_t mode);

// ---- flying to the wreck and catching it

static void hwshsv_plan_approach(HWSHT_ship& ship, HWSHT_ship& wreck) {
    const RNT_poly_object& o = *ship.object;
    const HWMVT_aim aim = hwmv_det_aim_angles(o, wreck.object->position);
    const int32_t turn = std::max(abs(mt_det_shortest_turn(o.x_angle, aim.x_angle)),
                                  abs(mt_det_shortest_turn(o.y_angle, aim.y_angle)));
    fly_in_mode(ship, wreck,
                has_time_to_turn(ship, aim.distance, turn) ? HWSH_SALVAGE_APPROACHING : HWSH_SALVAGE_OPENING);
}

static void hwshsv_open_distance(HWSHT_ship& ship, HWSHT_ship& wreck) {
    constexpr double LEAST_DISTANCE = 5'000;
    if (has_room_to_turn_back(ship, wreck.object->position, LEAST_DISTANCE))
        fly_in_mode(ship, wreck, HWSH_SALVAGE_APPROACHING);
    else
        fly_away_from(ship, wreck.object->position);
}

// The ship catches a wreck from above. In the world, -y is up.
static HWMVT_aim steer_above(HWSHT_ship& ship, const HWSHT_ship& wreck) {
    return hwmv_steer_to(ship, wreck.object->position + MTT_vector{0, -(wreck.radius + ship.radius), 0});
}

static bool try_lock(HWSHT_ship& ship, const HWSHT_ship& wreck, const HWMVT_aim& aim) {
    // The second distance is only greater for a wreck that is too large to be towed.
    const double reach = std::max(1.1 * (wreck.radius + ship.radius), 1.8 * wreck.radius);
    if (aim.distance >= reach || hwshsv_engage_tractor_beam(ship) != SC_SUCCESS) return false;
    ship.order_b_id = ship.tractor.wreck;  // the beam catches the nearest wreck, maybe not the planned one
    ship.mode = HWSH_SALVAGE_TOWING;
    return true;
}

// The ship doesn't brake, so it can't reach a wreck inside its turning circle, and would fly around it
// forever. After three rounds it must fly away and try again from farther off.
static bool has_missed(HWSHT_ship& ship, const HWMVT_aim& aim) {
    constexpr uint32_t ROUNDS = 3;
    const uint32_t round = uint32_t(MT_TURN / hwsh_det_turn_rate(ship));  // ticks that a full circle takes
    const double circle_width = ship.speed * round / MT_PI;               // of the turning circle
    const bool close = aim.distance < circle_width;
    ship.mode_ticks = close ? ship.mode_ticks + 1 : 0;
    if (ship.mode_ticks <= ROUNDS * round) return false;
    ship.mode_ticks = 0;
    return true;
}

static void hwshsv_approach_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    const HWMVT_aim aim = steer_above(ship, wreck);
    // hwmv_turn_to_vector rolls the ship until it is level, with its top pointing up (-y). A ship that
    // reaches the wreck before it is level tries to catch the wreck in this mode. It then tows the wreck to a
    // station, even if it is a raider.
    if (has_missed(ship, aim))
        fly_in_mode(ship, wreck, HWSH_SALVAGE_OPENING);
    else if (hwmv_is_in_line(aim) && hwmv_turn_to_vector(ship, {0, -1, 0}))
        fly_in_mode(ship, wreck, HWSH_SALVAGE_LOCKING);
    else if (!try_lock(ship, wreck, aim))
        fly_on(ship);
}

// Raiders and others who come from outside (STRANGERS) take wrecks out of the system, but not the player's
// ship (slot 0, HWSH_NO_PURPOSE). Strangers who belong to a contract of the player tow wrecks to a station,
// as all other ships do.
static bool takes_wreck_home(const HWSHT_ship& ship, const HWSHT_ship& wreck) {
    constexpr int32_t STRANGERS[] = {HWSH_RAIDER,  HWSH_NAVY_RAID,         HWSH_ALIEN_NAVY_RAID,
                                     HWSH_PIRATE2, HWSH_NAVY_WARSHIP_RAID, HWSH_ALIEN_NAVY_WARSHIP_RAID};
    return std::ranges::count(STRANGERS, ship.purpose) && ship.mission_id == -1 && wreck.index != 0 &&
           wreck.first_purpose != HWSH_NO_PURPOSE;
}

static void hwshsv_close_on_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    const HWMVT_aim aim = steer_above(ship, wreck);
    if (has_missed(ship, aim)) return fly_in_mode(ship, wreck, HWSH_SALVAGE_OPENING);
    if (!fly_on(ship)) return;
    if (!try_lock(ship, wreck, aim)) return;
    HWSHT_ship& caught = hwsh_ships[ship.tractor.wreck];  // the beam may have caught another wreck
    if (!takes_wreck_home(ship, caught)) return;
    hwsh_leave_system(ship);
    hwsh_leave_system(caught);
    caught.speed = 0;  // the wreck doesn't fly itself: the tractor beam carries it along
    mi_ship_carried_off(caught, ship);
}

// ---- towing the wreck to the station

static const MTT_vector& nearest_station_position(const HWSHT_ship& ship) {
    return hwst_stations[ship.near_station].position;
}

static void hwshsv_tow_to_station(HWSHT_ship& ship, HWSHT_ship& wreck) {
    constexpr double FAR_AWAY = 30'000, RELEASE = 4'000, TOO_CLOSE = 2'000;  // distances from the station
    constexpr int32_t IN_LINE = 10'000;                                      // thousandths of a degree
    if (ship.near_station_distance > FAR_AWAY) {
        ship.nav_stage = HWSHNV_NEW;  // makes the autopilot plan a new route
        return fly_in_mode(ship, wreck, HWSH_SALVAGE_FLYING_TO);
    }
    const HWMVT_aim aim = hwmv_steer_to(ship, nearest_station_position(ship));
    if (!fly_on(ship)) return;
    if (!hwshsv_is_towing(ship)) {
        ship.mode = HWSH_ENDED;  // the ship has lost the wreck
    } else if (aim.distance < RELEASE && abs(aim.x_angle) < IN_LINE && abs(aim.y_angle) < IN_LINE) {
        hwshsv_release_salvage(ship);
        wreck.wreck_timer = -500;  // the wreck calls no other tug while it drifts into the station
        ship.mode = HWSH_ENDED;
    } else if (aim.distance < TOO_CLOSE) {  // too close to line up: flies away from the station first
        fly_in_mode(ship, wreck, HWSH_SALVAGE_TURNING);
    }
}

static void hwshsv_fly_to_station(HWSHT_ship& ship) {
    if (ship.nav_stage == HWSHNV_NEW) hwshnv_set_station_destination(ship, ship.near_station);
    hwshnv_fly_to_destination(ship);
    if (hwsh_has_arrived(ship)) ship.mode = HWSH_SALVAGE_TOWING;
}

static void hwshsv_turn_for_station(HWSHT_ship& ship, HWSHT_ship& wreck) {
    constexpr double LEAST_DISTANCE = 6'000;
    if (has_room_to_turn_back(ship, nearest_station_position(ship), LEAST_DISTANCE))
        fly_in_mode(ship, wreck, HWSH_SALVAGE_TOWING);
    else if (fly_away_from(ship, nearest_station_position(ship)) && !hwshsv_is_towing(ship))
        ship.mode = HWSH_ENDED;
}

// Only for distant ships: docks the wreck without flying to the station.
static void hwshsv_deliver_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    ship.mode = HWSH_ENDED;
    // If the wreck is the player's ship, the tug only lets go of it. If the wreck were docked here, the
    // player would see their ship jump into the station, and without a free bay their ship would even be
    // deleted.
    if (hwsh_is_player(wreck)) return hwshsv_release_salvage(ship);
    ship.tractor.state = HWSHSV_OFF;  // otherwise the beam would drag the wreck out of its bay
    wreck.station = ship.near_station;
    hwshsv_hand_in_salvage(wreck);
    if (hwshdk_dock_at_station(wreck, ship.near_station) != SC_SUCCESS) hw_delete_ship(wreck);
}

// ---- one tick

static void fly_in_mode(HWSHT_ship& ship, HWSHT_ship& wreck, uint8_t mode) {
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

static HWSHT_ship* find_wreck_or_give_up(HWSHT_ship& ship) {
    HWSHT_ship* wreck = find_wreck(ship);
    // Without a station, there is no place to which the ship could tow the wreck.
    if (wreck && (ship.mode < HWSH_SALVAGE_TOWING || ship.near_station != -1)) return wreck;
    hwshsv_release_salvage(ship);
    ship.mode = HWSH_ENDED;
    return nullptr;
}

void hwshsv_salvage_mode(HWSHT_ship& ship) {
    HWSHT_ship* wreck = find_wreck_or_give_up(ship);
    if (!wreck) return;
    // A ship that tows its wreck to a station mustn't avoid this station.
    if (ship.mode >= HWSH_SALVAGE_TOWING || !hwsh_is_too_near_station(ship))
        return fly_in_mode(ship, *wreck, ship.mode);
    ship.mode = HWSH_AVOIDING_STATION;
    hwshsv_release_salvage(ship);
}

void hwshsv_skip_salvage_mode(HWSHT_ship& ship) {
    HWSHT_ship* wreck = find_wreck_or_give_up(ship);
    if (!wreck) return;
    if (ship.mode < HWSH_SALVAGE_TOWING) {     // the ship hasn't caught the wreck yet
        hwshsv_lock_beam(ship, *wreck, 1, 1);  // 1, 1: as if the ship were close to the wreck
        ship.mode = HWSH_SALVAGE_TOWING;
    } else if (ship.mode == HWSH_SALVAGE_TOWING) {
        hwshsv_tow_to_station(ship, *wreck);  // changes the mode if the station is still far away
        if (ship.mode == HWSH_SALVAGE_TOWING) hwshsv_deliver_salvage(ship, *wreck);
    } else if (ship.mode == HWSH_SALVAGE_FLYING_TO) {
        hwshsv_fly_to_station(ship);  // there the mode becomes HWSH_SALVAGE_TOWING again
    } else if (ship.mode == HWSH_SALVAGE_TURNING) {
        // This mode makes room for a straight approach to the station. A ship that is far from the player
        // doesn't need that, and delivers its wreck immediately.
        hwshsv_deliver_salvage(ship, *wreck);
    }
}
