#include "ships/hw_move.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "galaxy/star_system.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/steering.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "surface/fractal.h"
#include "weapons/sparks.h"

static constexpr int32_t CLOSE = 2'000;         // angles this near count as reached
static constexpr float LOW = 7'000;             // altitude below which the ground says what is level
static constexpr double NEAR_PLANET = 300'000;  // altitude below which the planet does

static void rotate(MTT_vector& v, const RNT_poly_object& o) {
    mt_rotate_point(v, o.x_angle, o.y_angle, o.z_angle);
}

void hwmv_calc_axes(RNT_poly_object& o) {
    o.forward = {0, 0, 1};
    o.up = {0, 1, 1};
    o.heading = {0, 0, 1};
    mt_unrotate_point(o.forward, o.x_angle, o.y_angle, o.z_angle);
    mt_unrotate_point(o.up, o.x_angle, o.y_angle, o.z_angle);
    rotate(o.heading, o);
}

void hwmv_move(HWSHT_ship& ship, double distance) {
    RNT_poly_object& o = *ship.object;
    o.position = mt_add_vector(o.position, o.heading, distance);
}

static void speed_up_to(HWSHT_ship& ship, double top_speed) {
    ship.acceleration = HWMV_SPEED_STEP;
    ship.speed = std::min(ship.speed + HWMV_SPEED_STEP, float(top_speed));
}

void hwmv_speed_up(HWSHT_ship& ship) {
    speed_up_to(ship, hwsh_det_top_speed(ship));
}

void hwmv_approach(HWSHT_ship& ship, double distance, double top_speed) {
    const auto ticks_to_stop = [&ship] { return double(ship.speed) / ship.acceleration; };
    if (ship.speed > 0 && ship.acceleration != 0 && ticks_to_stop() > distance / ship.speed) {
        ship.acceleration = HWMV_SPEED_STEP;
        ship.speed -= HWMV_SPEED_STEP;
    }
    if (ship.speed == 0 || ship.acceleration == 0 || 2 * ticks_to_stop() < distance / ship.speed)
        speed_up_to(ship, top_speed);
    hwmv_move(ship, ship.speed);
}

MTT_vector hwmv_det_direction(const MTT_vector& from, const MTT_vector& to) {
    return mt_unit_vector(to - from);
}

// ---- turning

// Towards the attitude whose model axes z and y lie along the two vectors.
static bool turn_to_attitude(HWSHT_ship& ship, const MTT_vector& z_axis, const MTT_vector& y_axis,
                             bool force) {
    RNT_poly_object& o = *ship.object;
    int32_t x, y, z;
    mt_det_vector_angles(z_axis, &y_axis, x, y, z);
    const bool close = !force && abs(mt_det_shortest_turn(o.x_angle, x)) <= CLOSE &&
                       abs(mt_det_shortest_turn(o.y_angle, y)) <= CLOSE &&
                       abs(mt_det_shortest_turn(o.z_angle, z)) <= CLOSE;
    if (close && !hwsh_is_player(ship)) return true;
    // Under the player's eyes the ship glides on, or the view would jerk whenever the target has moved off.
    const int32_t rate = hwsh_det_turn_rate(ship), least = close ? 0 : rate >> 2;
    o.x_angle = mt_turn_angle(o.x_angle, x, least, rate);
    o.y_angle = mt_turn_angle(o.y_angle, y, least, rate);
    o.z_angle = mt_turn_angle(o.z_angle, z, least, rate);
    hwmv_calc_axes(o);
    return close || (o.x_angle == x && o.y_angle == y && o.z_angle == z);
}

// The part of v square to the unit vector n, as a unit vector; 0, 0, 0 when there is none.
static MTT_vector square_part(const MTT_vector& v, const MTT_vector& n) {
    MTT_vector side, part;
    mt_cross_product(v, n, side);
    mt_cross_product(n, side, part);
    return mt_unit_vector(part);
}

bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction) {
    const MTT_vector& heading = ship.object->heading;
    const MTT_vector top = square_part(direction, heading);
    if (mt_vector_length(top) == 0) return true;  // ahead or behind: any roll will do
    return turn_to_attitude(ship, heading, {-top.x, -top.y, -top.z}, false);
}

// From the local planet's centre to the ship, and how far.
static double det_planet_to_ship(const HWSHT_ship& ship, MTT_vector& direction) {
    direction = ship.object->position - pl_planets[nv_local_planet].object->position;
    const double distance = mt_vector_length(direction);
    if (distance > 0) mt_divide_vector(direction, distance);
    return distance;
}

// Whether it flies neither straight along the direction nor against it. There no roll is level: each little
// turn of the nose would ask for quite another.
static bool flies_aside(const HWSHT_ship& ship, const MTT_vector& up) {
    constexpr float ASIDE = 0.3f;
    MTT_vector side;
    mt_cross_product(up, ship.object->heading, side);
    return mt_vector_length(side) > ASIDE;
}

bool hwmv_level_near_planet(HWSHT_ship& ship) {
    if (!fr_surface_active || ship.altitude > LOW) return true;
    MTT_vector up;
    det_planet_to_ship(ship, up);
    return !flies_aside(ship, up) || hwmv_turn_to_vector(ship, up);
}

bool hwmv_level_ship(HWSHT_ship& ship) {
    if (fr_surface_active && ship.altitude < LOW) return hwmv_level_near_planet(ship);
    constexpr float NEAR_STATION = 25'000;
    if (ship.near_station != -1 && ship.near_station_distance < NEAR_STATION) {
        const MTT_vector& foot = hwst_stations[ship.near_station].up;
        return hwmv_turn_to_vector(ship, {-foot.x, -foot.y, -foot.z});
    }
    const bool auto_pilot = hwsh_is_player(ship) && ship.mode == HWSH_FLYING_TO;
    if (hwsh_is_player(ship) && !auto_pilot) return true;
    const PLT_planet& planet = pl_planets[nv_local_planet];
    MTT_vector up;
    const bool near = planet.object && det_planet_to_ship(ship, up) - planet.radius < NEAR_PLANET;
    if (!auto_pilot) return near && hwmv_turn_to_vector(ship, up);
    if (!near) return hwmv_turn_to_vector(ship, {0, -1, 0});
    // The player sees the planet beside him, unless he flies straight there or away. On which side it is
    // doesn't matter, or he would fly half of his ways upside down.
    MTT_vector side, top = {0, -1, 0};
    if (!flies_aside(ship, up)) return hwmv_turn_to_vector(ship, top);
    mt_cross_product(up, ship.object->heading, side);
    rotate(top, *ship.object);
    if (mt_dot_product(side, top) < 0) side = {-side.x, -side.y, -side.z};
    return hwmv_turn_to_vector(ship, side);
}

bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& direction, bool force) {
    MTT_vector ahead = square_part(ship.object->heading, direction);
    if (mt_vector_length(ahead) == 0) {  // it flies straight there: any way out will do
        MTT_vector off = ship.object->heading;
        mt_rotate_point(off, 10'000, 10'000, 0);
        ahead = square_part(off, direction);
    }
    return turn_to_attitude(ship, ahead, direction, force);
}

bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& a, const MTT_vector& b, bool swap, bool force,
                        bool smooth) {
    const MTT_vector ahead = swap ? square_part(b, a) : b, belly = swap ? a : square_part(a, b);
    if (smooth) return turn_to_attitude(ship, ahead, belly, force);
    RNT_poly_object& o = *ship.object;
    mt_det_vector_angles(ahead, &belly, o.x_angle, o.y_angle, o.z_angle);
    hwmv_calc_axes(o);
    return true;
}

// ---- the player's hand

// The two reference vectors keep the turns of all ticks, so that the smallest steps add up; the angles, in
// thousandths of a degree, only follow them.
static void turn_about_own_axes(RNT_poly_object& o, int32_t roll, int32_t pitch, int32_t yaw) {
    for (MTT_vector* v : {&o.forward, &o.up}) {
        mt_rotate_2d(*v, in_cos_table[roll], in_sin_table[roll]);
        mt_rotate_about_x(*v, in_cos_table[pitch], in_sin_table[pitch]);
        mt_rotate_about_y(*v, in_cos_table[yaw], in_sin_table[yaw]);
    }
    int32_t x, y, z;  // of the world as the ship sees it; the ship's own are the inverse turn
    mt_det_vector_angles(o.forward, &o.up, x, y, z);
    MTT_vector ahead = {0, 0, 1}, down = {0, 1, 0};
    mt_unrotate_point(ahead, x, y, z);
    mt_unrotate_point(down, x, y, z);
    mt_det_vector_angles(ahead, &down, o.x_angle, o.y_angle, o.z_angle);
    o.heading = {0, 0, 1};
    rotate(o.heading, o);
}

void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw) {
    // A whole turn stays one: it turns nothing, but isn't the rest that levels the ship.
    const auto wrap = [](int32_t step) { return step == MT_TURN ? MT_TURN : mt_wrap_angle(step); };
    roll = wrap(roll);
    pitch = wrap(pitch);
    yaw = wrap(yaw);
    turn_about_own_axes(*ship.object, roll, pitch, yaw);
    if (!roll && !pitch && !yaw && op_input_options.atmosphere_auto_right) hwmv_level_ship(ship);

    const double faster = double(ship.speed) + ship.acceleration;
    if (hwsh_is_player(ship) && ((ship.speed > 0 && faster <= 0) || (ship.speed < 0 && faster >= 0))) {
        ct_stop_throttle(ship.speed > 0 ? -1 : 1);
        ship.speed = ship.acceleration = 0;
        return;
    }
    // He may come from a faster manoeuvre, or have lowered the speed multiplier.
    const float top = float(hwsh_det_top_speed(ship));
    float most = 2 * top;  // with the afterburner
    if (!di_lever_sets_speed()) {
        most = std::min(most, hwsh_det_afterburner_speed(ship));
        ship.speed = float(faster);
    }
    ship.speed = std::clamp(ship.speed, -top, most);
    hwmv_move(ship, ship.speed);
}

// ---- aiming

HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point) {
    HWMVT_aim aim;
    MTT_vector way;
    int32_t roll;
    way = point - object.position;
    aim.distance = mt_vector_length(way);
    mt_det_vector_angles(way, nullptr, aim.x_angle, aim.y_angle, roll);
    return aim;
}

void hwmv_step_aim_angles(int32_t rate, RNT_poly_object& object, HWMVT_aim& aim) {
    constexpr int32_t LEAST_STEP = 100;
    const auto step = [rate](int32_t& angle, int32_t& wanted) {
        angle = mt_turn_angle(angle, wanted, LEAST_STEP, rate);
        wanted = mt_det_shortest_turn(angle, wanted);
    };
    step(object.x_angle, aim.x_angle);
    step(object.y_angle, aim.y_angle);
}

HWMVT_aim hwmv_steer_to(HWSHT_ship& ship, const MTT_vector& point) {
    HWMVT_aim aim = hwmv_det_aim_angles(*ship.object, point);
    hwmv_step_aim_angles(hwsh_det_turn_rate(ship), *ship.object, aim);
    hwmv_calc_axes(*ship.object);
    return aim;
}

HWMVT_aim hwmv_steer_away(HWSHT_ship& ship, const MTT_vector& point) {
    return hwmv_steer_to(ship,
                         mt_add_vector(point, hwmv_det_direction(point, ship.object->position), 100'000));
}

bool hwmv_is_in_line(const HWMVT_aim& remaining) {
    return abs(remaining.x_angle) < 3'000 && abs(remaining.y_angle) < 3'000;
}

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius) {
    return double(a_radius) + b_radius > mt_det_distance(a, b);
}

// ---- arrival and end

int hwmv_emit_streak(HWSHT_ship& ship) {
    if (hwgn_find_free_gun_fire() == HWGN_MAX_SPARKS) return 1;
    const HWGNT_gun_def& row = hwgn_gun_defs[mt_rand() % HWGN_SPARK_COUNT];
    const SDSHT_ship_comp& comp = ship.ship.comps[uint32_t(mt_random()) % ship.ship.comp_count];
    const int draw = mt_rand();
    MTT_vector point = comp.position;
    if (const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh)); model && model->vertex_count) {
        const D3DT_vertex& vertex = model->vertices[draw % model->vertex_count];
        point = point + MTT_vector{vertex.x, vertex.y, vertex.z};
    }
    const MTT_vector rear = hwsh_det_world_point(ship, point), &heading = ship.object->heading;
    return hwgn_launch_spark(row, mt_add_vector(rear, heading, row.size), rear,
                             mt_scale_vector(heading, row.speed), &ship);
}

void hwmv_arrive_from_light_speed(HWSHT_ship& ship) {
    constexpr int TICKS = 150;
    RNT_poly_object& o = *ship.object;
    o.heading = {0, 0, 1};
    rotate(o.heading, o);
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    ++ship.mode_ticks;
    if (hwsh_is_player(ship)) sc_set_view_mode(SC_VIEW_LIGHT_SPEED);
    hwmv_emit_streak(ship);
    if (++o.age <= TICKS) return;
    o.age = 0;
    if (hwsh_is_player(ship)) {
        ship.mode = HWSH_COASTING;
        ship.attack_phase = 0;
    } else {
        ship.mode = HWSH_ATTACKING;  // which ends at once without a target
        scwn_end_remote_view(ship.object);
        ship.attack_phase = 1;
        ship.mode_ticks = ship.mode_limit = 0;
    }
}

void hwmv_coast_after_arrival(HWSHT_ship& ship) {
    constexpr uint32_t TICKS = 200;  // from the start of the arrival
    hwmv_move(ship, ship.speed);
    if (++ship.mode_ticks <= TICKS) return;
    ship.mode = HWSH_BY_HAND;
    ship.attack_phase = 0;
    ship.object->age = 0;
    ship.mode_ticks = ship.mode_limit = 0;
    sc_set_view_mode(SC_VIEW_COCKPIT);
}

void hwmv_destroyed(HWSHT_ship& ship) {
    if (ship.mode_ticks++ == 0) {
        hwshdm_explode_components(ship);
        ship.object->age = 0;
    }
    scwn_end_remote_view(ship.object);
    if (!hwsh_is_player(ship)) hw_delete_ship(ship);
}
