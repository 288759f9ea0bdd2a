#include "ships/hw_ship_land.h"

#include <algorithm>
#include <cmath>

#include "base/options.h"
#include "planets/planet_solid.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_land_city.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

// In these modes mode_ticks counts in steps: the engines take 18 ticks to get ready.
static constexpr uint32_t READY = 90'000, READY_STEP = 5'000;
static constexpr int32_t LEG_STEP = 1'000;

MTT_vector hwshld_det_down(const MTT_vector& position) {
    return hwmv_det_direction(position, pl_planets[nv_local_planet].object->position);
}

float hwshld_det_approach_height() {
    return sl_system_race == SL_ALIEN ? 1'200 : 1'000;
}

static void sink(HWSHT_ship& ship, double distance) {
    ship.object->position = mt_add_vector(ship.object->position, ship.land_normal, distance);
}

static void move_legs(HWSHT_ship& ship, int32_t step) {
    for (SDSHT_leg_state* legs : {&ship.ship.front_legs, &ship.ship.rear_legs})
        legs->angle = std::max(std::min(legs->angle + step, legs->angle_limit), 0);
}

void hwshld_draw_in_legs(HWSHT_ship& ship) {
    move_legs(ship, -LEG_STEP);
}

static void brake(HWSHT_ship& ship) {
    ship.speed = std::max(ship.speed - ship.max_acceleration, -ship.max_speed);
}

// ---- the request

// Not settlements, craters and volcanoes. Of the sea's kind are islands too, and the plains of rock worlds.
static bool bears_ships(int32_t face_type) {
    return face_type <= PL_SEA || (face_type >= PL_GRASS && face_type < PL_SETTLEMENT) ||
           (face_type >= PL_SHORE && face_type < PL_SHORE + 8);
}

static int judge_ground(const HWSHT_ship& ship) {
    constexpr float HIGHEST = 4'000, STEEPEST = 0.25f;
    if (ship.altitude > HIGHEST) return SC_TOO_HIGH;
    MTT_vector normal;
    int32_t type;
    if (fr_det_pos_normal(ship.object->position, normal, &type) || !bears_ships(type) ||
        fr_det_water_depth(ship.object->position) > 0)
        return SC_UNSUITABLE_TERRAIN;
    const MTT_vector lean = normal + hwshld_det_down(ship.object->position);
    return std::max({fabsf(lean.x), fabsf(lean.y), fabsf(lean.z)}) > STEEPEST ? SC_GROUND_NOT_LEVEL
                                                                              : SC_SUCCESS;
}

int hwshld_request_landing(HWSHT_ship& ship) {
    constexpr float FASTEST = 7;  // as his instruments show it
    if (ship.mode != HWSH_BY_HAND) {
        const bool landing = hwsh_mode_within(ship.mode, HWSH_LANDING, HWSH_LAND_SETTLING) ||
                             hwsh_mode_within(ship.mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD);
        return landing && hwsh_is_player(ship) ? SC_SUCCESS : SC_CANNOT_LAND;
    }
    if (ship.speed > FASTEST * op_user_options.speed_multiplier) return SC_TOO_FAST_TO_LAND;
    if (!fr_surface_active) return SC_NO_ATMOSPHERE;
    if (!ship.has_legs) return SC_LANDING_GEAR_DAMAGED;
    ship.land_settlement = hwshld_find_landing_city(ship);
    ship.land_planet = nv_local_planet;
    if (ship.land_settlement == -1)
        if (const int refusal = judge_ground(ship)) return refusal;

    if (hwsh_is_player(ship)) {
        nv_centre_origin();  // far from it, places come in steps that would show against the ground
        sc_screen_mode = SC_LANDED;
        sc_set_view_mode(SC_VIEW_LANDED);
    }
    ship.mode = HWSH_LANDING;
    ship.mode_ticks = 0;
    ship.land_normal = hwshld_det_down(ship.object->position);
    return SC_SUCCESS;
}

// ---- the way down

static void unfold(HWSHT_ship& ship) {
    move_legs(ship, LEG_STEP);
    ship.mode_ticks = std::min(ship.mode_ticks + READY_STEP, READY);
}

// Into land_height. False, and that stays, while the ground gives no answer.
static bool measure_height(HWSHT_ship& ship) {
    float altitude;
    if (fr_det_pos_altitude(ship.object->position, altitude)) return false;
    ship.land_height = altitude;
    return true;
}

// It counts twice the way that it makes, so it measures again well before it is down.
static void sink_slowly(HWSHT_ship& ship) {
    ship.land_height -= ship.max_speed;
    sink(ship, ship.max_speed / 2);
    ship.speed = -ship.max_speed / 2;
}

void hwshld_stop_and_level(HWSHT_ship& ship) {
    ship.speed -= std::clamp(ship.speed, -ship.max_acceleration, ship.max_acceleration);
    unfold(ship);
    if (hwmv_align_up(ship, hwshld_det_down(ship.object->position), HWMV_EXACTLY) && ship.speed == 0)
        ship.mode = HWSH_LAND_LOWERING_GEAR;
    hwmv_move(ship, ship.speed);
}

void hwshld_lower_gear(HWSHT_ship& ship) {
    brake(ship);
    unfold(ship);
    if (ship.ship.front_legs.angle < ship.ship.front_legs.angle_limit || ship.mode_ticks < READY) return;
    ship.mode_ticks = 0;
    ship.mode = HWSH_LAND_CHOOSING;
}

void hwshld_choose_descent(HWSHT_ship& ship) {
    if (hwsh_is_player(ship)) ++ship.mode_ticks;
    if (hwsh_is_player(ship) && !measure_height(ship)) return;
    ship.mode = ship.land_settlement == -1 ? HWSH_LAND_DESCENDING : HWSH_CITY_CLIMBING;
    // Before it stood still it may have slid from a beach to where the waves would close over it.
    if (hwsh_is_player(ship) && ship.mode == HWSH_LAND_DESCENDING &&
        fr_det_water_depth(ship.object->position) > ship.land_gear_reach) {
        scwn_show_result(SC_UNSUITABLE_TERRAIN);
        ship.mode = HWSH_TAKE_OFF_CLIMBING;
    }
}

void hwshld_descend(HWSHT_ship& ship) {
    if (ship.land_height > 200) {
        ship.land_height -= ship.max_speed;
        sink(ship, ship.max_speed);
        ship.speed = -ship.max_speed / 4;
    } else if (ship.land_height > 100) {
        sink_slowly(ship);
    } else if (measure_height(ship) && ship.land_height <= 150) {
        ship.mode = HWSH_LAND_TOUCHING_DOWN;
    }
}

void hwshld_touch_down(HWSHT_ship& ship) {
    constexpr float LAST_STEP = 5;
    if (ship.land_height - ship.land_gear_reach > LAST_STEP) return sink_slowly(ship);
    if (!measure_height(ship)) return;
    const float gap = ship.land_height - ship.land_gear_reach;
    if (gap > LAST_STEP) return;
    sink(ship, gap);
    ship.speed = 0;
    ship.mode = HWSH_LAND_SETTLING;
}

void hwshld_settle(HWSHT_ship& ship) {
    MTT_vector normal;
    if (fr_det_pos_normal(ship.object->position, normal)) return;
    if (!hwmv_align_up(ship, mt_scale_vector(normal, -1), HWMV_EXACTLY)) return;
    ship.mode = HWSH_LANDED;
    ship.mode_ticks = 0;
}

// Among high mountains the ground may become finer once more after the ship has come to stand on it.
static void follow_ground(HWSHT_ship& ship) {
    constexpr float NOTICED = 0.5f;
    if (!measure_height(ship)) return;
    const float gap = ship.land_height - ship.land_gear_reach;
    if (fabsf(gap) > NOTICED) sink(ship, gap);
}

void hwshld_landed(HWSHT_ship& ship) {
    if (hwsh_is_player(ship)) {
        if (ship.mode == HWSH_LANDED) follow_ground(ship);
        return;
    }
    ship.mode_ticks += ship.far ? ship.elapsed_ticks : 1;
    if (ship.mode_ticks <= ship.mode_limit) return;
    if (ship.mode == HWSH_LANDED_AT_CITY) hwshdm_repair_ship(ship);
    ship.mode = HWSH_ENDED;
    ship.mode_ticks = 0;
}

// ---- the way up

void hwshld_start_take_off(HWSHT_ship& ship) {
    if (hwsh_is_player(ship) && ship.mode != HWSH_TAKING_OFF) {
        sc_screen_mode = SC_LANDED;
        ship.purpose = HWSH_NO_PURPOSE;  // he may have been a wreck on the pad, and no building breaks him
    }
    ship.mode = HWSH_TAKING_OFF;
    ship.mode_ticks += READY_STEP;
    if (ship.mode_ticks < READY) return;
    ship.mode_ticks = 0;
    ship.mode = HWSH_TAKE_OFF_LIFTING;
}

void hwshld_lift_off(HWSHT_ship& ship) {
    ship.speed -= ship.max_acceleration;
    if (ship.speed >= -ship.max_speed / 2) return;
    ship.speed = -ship.max_speed / 2;
    if (!hwmv_align_up(ship, hwshld_det_down(ship.object->position), HWMV_EXACTLY)) return;
    ship.mode = HWSH_TAKE_OFF_CLIMBING;
    ship.land_height = 0;
}

void hwshld_climb_away(HWSHT_ship& ship) {
    brake(ship);
    if (ship.land_height < hwshld_det_approach_height()) {
        ship.land_height -= ship.speed / 2;
        return sink(ship, ship.speed / 2);
    }
    ship.mode = HWSH_TAKE_OFF_LEAVING;
    ship.mode_ticks = READY;
    ship.speed = 0;
}

void hwshld_fly_off(HWSHT_ship& ship) {
    ship.acceleration = ship.max_acceleration;
    ship.speed = std::min(ship.speed + ship.max_acceleration, ship.max_speed);
    hwmv_move(ship, ship.speed);
    hwshld_draw_in_legs(ship);
    ship.mode_ticks = std::max(ship.mode_ticks, 2 * READY_STEP) - READY_STEP;
    if (ship.ship.front_legs.angle > 0) return;
    ship.mode_ticks = 0;
    ship.mode = hwsh_is_player(ship) ? HWSH_BY_HAND : HWSH_ENDED;
    if (!hwsh_is_player(ship)) return;
    sc_follow_ship();
    sc_set_view_mode(SC_VIEW_COCKPIT);
}
