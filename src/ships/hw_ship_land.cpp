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

// Before a landing or take-off the retro engines need 18 ticks to get ready. During this time mode_ticks
// isn't a number of ticks: it grows from 0 to READY, by READY_STEP a tick.
static constexpr uint32_t READY = 90'000, READY_STEP = 5'000;
static constexpr int32_t LEG_STEP = 1'000;  // angle by which the landing legs move in a tick

MTT_vector hwshld_det_down(const MTT_vector& position) {
    return hwmv_det_direction(position, pl_planets[nv_local_planet].object->position);
}

float hwshld_det_approach_height() {
    return sl_system_race == SL_ALIEN ? 1'200 : 1'000;
}

// Moves the ship down by this distance, or up if the distance is negative.
static void sink(HWSHT_ship& ship, double distance) {
    ship.object->position = mt_add_vector(ship.object->position, ship.land_normal, distance);
}

// Lowers the landing legs by this step, or folds them up if the step is negative.
static void move_legs(HWSHT_ship& ship, int32_t step) {
    for (SDSHT_leg_state* legs : {&ship.ship.front_legs, &ship.ship.rear_legs})
        legs->angle = std::max(std::min(legs->angle + step, legs->angle_limit), 0);
}

void hwshld_draw_in_legs(HWSHT_ship& ship) {
    move_legs(ship, -LEG_STEP);
}

static void fire_retro_engines(HWSHT_ship& ship) {
    ship.speed = std::max(ship.speed - ship.max_acceleration, -ship.max_speed);
}

// ---- the request

// Allows land (PL_GRASS to PL_COAST) and all eight types of shore, but no cliffs, settlements, craters and
// volcanoes. PL_SEA is allowed, too, because islands and the plains of rock worlds also have this type.
// judge_ground checks for real water.
static bool allows_landing(int32_t face_type) {
    return face_type <= PL_SEA || (face_type >= PL_GRASS && face_type < PL_SETTLEMENT) ||
           (face_type >= PL_SHORE && face_type < PL_SHORE + 8);
}

// Returns SC_SUCCESS, or the reason why the ship can't land on the open ground below it.
static int judge_ground(const HWSHT_ship& ship) {
    constexpr float HIGHEST = 4'000;   // greatest altitude from which ships can land
    constexpr float STEEPEST = 0.25f;  // about the sine of the steepest slope
    if (ship.altitude > HIGHEST) return SC_TOO_HIGH;
    MTT_vector normal;
    int32_t ground_type;
    const bool no_ground = fr_det_pos_normal(ship.object->position, normal, &ground_type) != 0;
    if (no_ground || !allows_landing(ground_type) || fr_det_water_depth(ship.object->position) > 0)
        return SC_UNSUITABLE_TERRAIN;
    // The ground's normal points up and is added to a vector that points down. On level ground the sum is 0,
    // and it grows with the slope.
    const MTT_vector lean = normal + hwshld_det_down(ship.object->position);
    return std::max({fabsf(lean.x), fabsf(lean.y), fabsf(lean.z)}) > STEEPEST ? SC_GROUND_NOT_LEVEL
                                                                              : SC_SUCCESS;
}

int hwshld_request_landing(HWSHT_ship& ship) {
    constexpr float FASTEST = 7;  // units a tick, as shown to the player: divided by the speed multiplier
    if (ship.mode != HWSH_BY_HAND) {
        const bool landing = hwsh_mode_within(ship.mode, HWSH_LANDING, HWSH_LAND_SETTLING) ||
                             hwsh_mode_within(ship.mode, HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD);
        // The player has pressed the key again.
        return landing && hwsh_is_player(ship) ? SC_SUCCESS : SC_CANNOT_LAND;
    }
    if (ship.speed > FASTEST * op_user_options.speed_multiplier) return SC_TOO_FAST_TO_LAND;
    if (!fr_surface_active) return SC_NO_ATMOSPHERE;  // no surface is loaded: every planet is too far away
    // A ship whose legs are destroyed can still land: has_legs only says whether the design has legs.
    if (!ship.has_legs) return SC_LANDING_GEAR_DAMAGED;
    ship.land_settlement = hwshld_find_landing_city(ship);
    ship.land_planet = nv_local_planet;
    if (ship.land_settlement == -1)
        if (const int refusal = judge_ground(ship)) return refusal;

    if (hwsh_is_player(ship)) {
        // Far from the origin of the world, positions are so coarse that the ship would visibly jump against
        // the ground.
        nv_centre_origin();
        sc_screen_mode = SC_LANDED;
        sc_set_view_mode(SC_VIEW_LANDED);
    }
    ship.mode = HWSH_LANDING;
    ship.mode_ticks = 0;
    ship.land_normal = hwshld_det_down(ship.object->position);
    return SC_SUCCESS;
}

// ---- landing

static void unfold(HWSHT_ship& ship) {
    move_legs(ship, LEG_STEP);
    ship.mode_ticks = std::min(ship.mode_ticks + READY_STEP, READY);
}

static bool measure_height(HWSHT_ship& ship) {
    float altitude;
    if (fr_det_pos_altitude(ship.object->position, altitude)) return false;
    ship.land_height = altitude;
    return true;
}

// Moves the ship down at half its top speed, but subtracts the full top speed from land_height, which is only
// an estimate here. So the estimate reaches 0 before the ship reaches the ground, and the caller measures the
// real height in time.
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
    fire_retro_engines(ship);
    unfold(ship);
    if (ship.ship.front_legs.angle < ship.ship.front_legs.angle_limit || ship.mode_ticks < READY) return;
    ship.mode_ticks = 0;
    ship.mode = HWSH_LAND_CHOOSING;
}

void hwshld_choose_descent(HWSHT_ship& ship) {
    // This count has no purpose of its own. It stays because the world's checksum, with which tests compare
    // two runs of the game, contains mode_ticks.
    if (hwsh_is_player(ship)) ++ship.mode_ticks;
    // If there is no ground below yet, the player's ship tries again in the next tick. Other ships land only
    // in cities, where they measure their height above the landing pad.
    if (hwsh_is_player(ship) && !measure_height(ship)) return;
    ship.mode = ship.land_settlement == -1 ? HWSH_LAND_DESCENDING : HWSH_CITY_CLIMBING;
    // While the player's ship was stopping, it may have moved from the beach to deep water. Then it climbs
    // away again.
    if (hwsh_is_player(ship) && ship.mode == HWSH_LAND_DESCENDING &&
        fr_det_water_depth(ship.object->position) > ship.land_gear_reach) {
        scwn_show_result(SC_UNSUITABLE_TERRAIN);
        ship.mode = HWSH_TAKE_OFF_CLIMBING;
    }
}

// On the way down, land_height is only estimated. So near the ground the ship measures its real height, and
// descends further if it is still too high.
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
    constexpr float LAST_STEP = 5;  // units; a gap of this size below the legs is closed in one tick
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

// Among high mountains the ground may still get more detailed after the landing, and so a little higher or
// lower.
static void follow_ground(HWSHT_ship& ship) {
    constexpr float NOTICED = 0.5f;  // units; smaller gaps below the legs aren't corrected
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

// ---- taking off

void hwshld_start_take_off(HWSHT_ship& ship) {
    if (hwsh_is_player(ship) && ship.mode != HWSH_TAKING_OFF) {
        sc_screen_mode = SC_LANDED;  // the screen for landing and taking off, too
        // A wreck that has been repaired on the landing pad is no longer a wreck. If it still counted as one,
        // it would be destroyed by the first building that it touches.
        ship.purpose = HWSH_NO_PURPOSE;
    }
    ship.mode = HWSH_TAKING_OFF;
    ship.mode_ticks += READY_STEP;
    if (ship.mode_ticks < READY) return;
    ship.mode_ticks = 0;
    ship.mode = HWSH_TAKE_OFF_LIFTING;
}

void hwshld_lift_off(HWSHT_ship& ship) {
    ship.speed -= ship.max_acceleration;
    if (ship.speed >= -ship.max_speed / 2) return;  // the retro engines are still weak
    ship.speed = -ship.max_speed / 2;
    if (!hwmv_align_up(ship, hwshld_det_down(ship.object->position), HWMV_EXACTLY)) return;
    ship.mode = HWSH_TAKE_OFF_CLIMBING;
    ship.land_height = 0;
}

void hwshld_climb_away(HWSHT_ship& ship) {
    if (ship.land_height >= hwshld_det_approach_height()) {
        ship.mode = HWSH_TAKE_OFF_LEAVING;
        ship.mode_ticks = READY;  // full power of the retro engines
        ship.speed = 0;
        return;
    }
    fire_retro_engines(ship);
    const float climb = -ship.speed / 2;
    ship.land_height += climb;
    sink(ship, -climb);
}

// Here mode_ticks is the power that the retro engines still have. Nothing reads it, but the world's checksum
// contains it.
static void shut_down_retro_engines(HWSHT_ship& ship) {
    ship.mode_ticks = std::max(ship.mode_ticks, 2 * READY_STEP) - READY_STEP;
}

void hwshld_fly_off(HWSHT_ship& ship) {
    ship.acceleration = ship.max_acceleration;
    ship.speed = std::min(ship.speed + ship.max_acceleration, ship.max_speed);
    hwmv_move(ship, ship.speed);
    hwshld_draw_in_legs(ship);
    shut_down_retro_engines(ship);
    const bool legs_are_up = ship.ship.front_legs.angle <= 0;
    if (!legs_are_up) return;
    ship.mode_ticks = 0;
    ship.mode = hwsh_is_player(ship) ? HWSH_BY_HAND : HWSH_ENDED;
    if (!hwsh_is_player(ship)) return;
    sc_follow_ship();  // chooses the screen for a flying ship
    sc_set_view_mode(SC_VIEW_COCKPIT);
}
