// hw_ship_evade.cpp: keeps ships from hitting the ground and each other.
#include <algorithm>

#include "base/utility.h"
#include "galaxy/star_system.h"
#include "planets/planet.h"
#include "player/navigation.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

uint32_t hwshmv_altitude_cursor;

// ---- the ground

// Altitudes: a ship below CLIMB_FROM starts to climb, and stops at CLIMB_TO. A ship below CRASH_ALTITUDE
// crashes.
static constexpr float CRASH_ALTITUDE = 200, CLIMB_FROM = 2'000, CLIMB_TO = 4'000;

bool hwshmv_is_over_ground(const HWSHT_ship& ship) {
    return ship.altitude < HWSH_ATMOSPHERE && fr_surface_active && !frrg_ring_active;
}

// Decides whose altitude is measured. Wrecks and fighting ships can come too near the ground, but not large
// warships. Local traders only can while they fight back or evade a ship.
static bool may_fly_low(const HWSHT_ship& ship) {
    if (ship.purpose == HWSH_LOCAL_TRADE) return ship.mode == HWSH_FIGHTING_BACK || ship.mode == HWSH_EVADING;
    return ship.purpose >= HWSH_PIRATE && ship.purpose <= HWSH_PIRATE2 &&
           ship.purpose != HWSH_SQUADRON_RESCUE;
}

bool hwshmv_falls_when_low(const HWSHT_ship& ship) {
    return !ship.wings_ok && (hwsh_is_player(ship) || may_fly_low(ship));
}

static void measure_altitude(HWSHT_ship& ship) {
    const float before = ship.altitude;
    fr_det_pos_altitude(ship.object->position, ship.altitude, &ship.surface_face);
    // The ship has suddenly come close to the ground.
    if (ship.altitude < CRASH_ALTITUDE && (before > CLIMB_FROM || (before < 0 && ship.speed > 10))) {
        UT_WARNING("Ship ID %x Ship Mode %x Velocity %f", ship.index, ship.mode, double(ship.speed));
        UT_WARNING("Change in altitude from %f to %f ( Range %f : %d)", double(before), double(ship.altitude),
                   double(ship.player_distance), ship.far);
    }
    hwshmv_check_wings(ship);
}

void hwshmv_check_wings(HWSHT_ship& ship) {
    if (ship.altitude < HWSH_ATMOSPHERE && ship.purpose != HWSH_WRECK && !ship.wings_ok)
        hwshdm_process_damage(ship, nullptr);  // makes the ship a wreck
}

void hwshmv_det_ship_altitude() {
    constexpr int MOST = 4;  // ships measured in one tick
    UT_PERF("hwsh_det_ship_altitude");
    UT_TRACE("Start %d", hwshmv_ship_tick);
    for (int visited = 0, measured = 0; visited < HWSH_MAX_SHIPS && measured < MOST; ++visited) {
        hwshmv_altitude_cursor %= HWSH_MAX_SHIPS;
        HWSHT_ship& ship = hwsh_ships[hwshmv_altitude_cursor++];
        if (!ship.object || hwsh_is_player(ship)) continue;
        if (ship.player_distance >= HWSH_FAR || !may_fly_low(ship)) {
            ship.altitude = HWSH_NO_ALTITUDE;
            continue;
        }
        measure_altitude(ship);
        ++measured;
    }
    UT_TRACE("End %d", hwshmv_ship_tick);
}

void hwshmv_check_low_altitude(HWSHT_ship& ship) {
    if (!hwshmv_is_over_ground(ship)) return;
    ship.speed = std::max(ship.speed, 4.0f);
    if (ship.altitude < CRASH_ALTITUDE || !ship.wings_ok)
        hwshdm_make_wreck(ship);
    else if (ship.altitude < CLIMB_FROM)
        ship.mode = HWSH_CLIMBING;
}

void hwshmv_climb_out(HWSHT_ship& ship) {
    if (ship.altitude >= CLIMB_TO || !hwshmv_is_over_ground(ship)) {
        ship.mode = HWSH_ENDED;
        return;
    }
    if (ship.altitude < CRASH_ALTITUDE) return hwshdm_make_wreck(ship);
    const MTT_vector& position = ship.object->position;
    const MTT_vector up = hwmv_det_direction(pl_planets[nv_local_planet].object->position, position);
    // The call of hwmv_level_ship has no effect: a ship that flies straight up can't be level.
    if (hwmv_is_in_line(hwmv_steer_to(ship, mt_add_vector(position, up, CLIMB_TO)))) hwmv_level_ship(ship);
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
}

// ---- other ships

void hwshmv_evade_ship(HWSHT_ship& ship) {
    // The ship stops evading when one of these limits is exceeded.
    constexpr float FAR_RATIO = 10;
    constexpr float FAR_DISTANCE = 1'500;
    const bool is_other_ship = ship.near_ship > 0;  // -1 is none, 0 the player's ship, which nobody evades
    const HWSHT_ship* other = is_other_ship ? &hwsh_ships[ship.near_ship] : nullptr;
    if (other && other != ship.target && other->object) {
        if (hwmv_is_in_line(hwmv_steer_away(ship, other->object->position))) hwmv_level_ship(ship);
        hwshmv_check_low_altitude(ship);
        if (ship.purpose == HWSH_WRECK) return;  // the ship flew too low, and crashed
        hwmv_speed_up(ship);
        if (ship.near_ship_ratio > FAR_RATIO || ship.near_ship_distance > FAR_DISTANCE)
            ship.mode = HWSH_ENDED;
    } else {
        ship.mode = HWSH_ENDED;
    }
    hwmv_move(ship, ship.speed);
}

// ---- distant ships that the player comes near

static void move_out_of_body(MTT_vector& position) {
    const PLT_planet* body = pl_find_nearest_body(position);
    if (!body) return;
    const MTT_vector& centre = body->object->position;
    const double safe_distance = 1.2 * body->radius;
    // Moving the position by the whole safe distance is enough, wherever in the body it was.
    if (mt_det_distance(centre, position) < safe_distance)
        position = mt_add_vector(position, hwmv_det_direction(centre, position), safe_distance);
}

void hwshmv_place_on_reentry(HWSHT_ship& ship) {
    constexpr float NEAR = 40'000;
    MTT_vector& position = ship.object->position;
    if (ship.near_station != -1 && ship.near_station_distance < NEAR) {
        const MTT_vector& centre = hwst_stations[ship.near_station].position;
        position = mt_add_vector(centre, hwmv_det_direction(centre, position), 8'000 + mt_random() % 2'000);
        return;
    }
    MTT_vector aside = {float(1'000 + mt_random() % 2'000), 0, 0};
    const int32_t x_angle = mt_random() % MT_TURN;
    const int32_t y_angle = mt_random() % MT_TURN;
    mt_rotate_point(aside, x_angle, y_angle, 0);
    position = position + aside;
    move_out_of_body(position);
}
