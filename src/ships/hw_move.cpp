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
#include "ships/roles/hw_ship_combat.h"
#include "surface/fractal.h"
#include "weapons/sparks.h"

static constexpr int32_t CLOSE = 2'000;         // for HWMV_ROUGHLY
static constexpr float LOW = 7'000;             // below this altitude ships stay level with the ground
static constexpr double NEAR_PLANET = 300'000;  // height below which a planet decides how ships in space roll

static void rotate(MTT_vector& v, const RNT_poly_object& o) {
    mt_rotate_point(v, o.x_angle, o.y_angle, o.z_angle);
}

void hwmv_calc_axes(RNT_poly_object& o) {
    o.world_z = {0, 0, 1};
    o.world_yz = {0, 1, 1};  // halfway between y and z: needn't be perpendicular to `world_z`
    o.heading = {0, 0, 1};
    mt_unrotate_point(o.world_z, o.x_angle, o.y_angle, o.z_angle);
    mt_unrotate_point(o.world_yz, o.x_angle, o.y_angle, o.z_angle);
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
    // Here ship.acceleration says how much the speed can change in a tick. So it is positive even while the
    // ship brakes.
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

static bool has_nearly_turned_to(const RNT_poly_object& o, int32_t x, int32_t y, int32_t z) {
    return abs(mt_det_shortest_turn(o.x_angle, x)) <= CLOSE &&
           abs(mt_det_shortest_turn(o.y_angle, y)) <= CLOSE &&
           abs(mt_det_shortest_turn(o.z_angle, z)) <= CLOSE;
}

// The nose is the ship's z axis, the belly its y axis.
static bool turn_to_attitude(HWSHT_ship& ship, const MTT_vector& nose, const MTT_vector& belly,
                             bool exactly) {
    RNT_poly_object& o = *ship.object;
    int32_t x, y, z;  // the wanted angles
    mt_det_vector_angles(nose, &belly, x, y, z);
    const bool close = !exactly && has_nearly_turned_to(o, x, y, z);
    // The player's ship always turns all the way. Otherwise it would lag behind a direction that changes, and
    // follow it in small jerks.
    if (close && !hwsh_is_player(ship)) return true;
    const int32_t longest_step = hwsh_det_turn_rate(ship);
    // In the last 2 degrees (`close`) the player's ship may take tiny steps, so that its turn ends gently.
    const int32_t shortest_step = close ? 0 : longest_step >> 2;
    o.x_angle = mt_turn_angle(o.x_angle, x, shortest_step, longest_step);
    o.y_angle = mt_turn_angle(o.y_angle, y, shortest_step, longest_step);
    o.z_angle = mt_turn_angle(o.z_angle, z, shortest_step, longest_step);
    hwmv_calc_axes(o);
    return close || (o.x_angle == x && o.y_angle == y && o.z_angle == z);
}

// Returns a unit vector, or 0, 0, 0 if v is parallel to n.
static MTT_vector det_perpendicular_part(const MTT_vector& v, const MTT_vector& n) {
    MTT_vector side, part;
    mt_cross_product(v, n, side);
    mt_cross_product(n, side, part);
    return mt_unit_vector(part);
}

bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction) {
    const MTT_vector& heading = ship.object->heading;
    const MTT_vector top = det_perpendicular_part(direction, heading);
    if (mt_vector_length(top) == 0) return true;  // the direction is straight ahead or behind: no roll helps
    return turn_to_attitude(ship, heading, {-top.x, -top.y, -top.z}, HWMV_ROUGHLY);
}

// Returns the ship's distance from the centre of the local planet. `up` becomes the unit vector from there to
// the ship.
static double det_planet_to_ship(const HWSHT_ship& ship, MTT_vector& up) {
    up = ship.object->position - pl_planets[nv_local_planet].object->position;
    const double distance = mt_vector_length(up);
    if (distance > 0) mt_divide_vector(up, distance);
    return distance;
}

// A ship can only be level if its heading is at least 17 degrees away from straight up and straight down. If
// it flew straight up, each small turn of its nose would ask for a completely different roll.
static bool can_be_level(const HWSHT_ship& ship, const MTT_vector& up) {
    constexpr float LEAST_SINE = 0.3f;
    MTT_vector side;
    mt_cross_product(up, ship.object->heading, side);
    return mt_vector_length(side) > LEAST_SINE;
}

bool hwmv_level_near_planet(HWSHT_ship& ship) {
    if (!fr_surface_active || ship.altitude > LOW) return true;
    MTT_vector up;
    det_planet_to_ship(ship, up);
    return !can_be_level(ship, up) || hwmv_turn_to_vector(ship, up);
}

static bool level_near_station(HWSHT_ship& ship) {
    const MTT_vector& down = hwst_stations[ship.near_station].up;
    return hwmv_turn_to_vector(ship, {-down.x, -down.y, -down.z});
}

// Lays the player's ship on its side, so that the player sees the planet on the left or on the right. `up`
// leads from the planet to the ship.
static bool show_planet_beside_ship(HWSHT_ship& ship, const MTT_vector& up) {
    MTT_vector side, top = {0, -1, 0};
    mt_cross_product(up, ship.object->heading, side);
    rotate(top, *ship.object);
    const bool other_side_is_nearer = mt_dot_product(side, top) < 0;
    if (other_side_is_nearer) side = {-side.x, -side.y, -side.z};
    return hwmv_turn_to_vector(ship, side);
}

static bool level_in_space(HWSHT_ship& ship) {
    const PLT_planet& planet = pl_planets[nv_local_planet];
    MTT_vector up;
    const bool near_planet = planet.object && det_planet_to_ship(ship, up) - planet.radius < NEAR_PLANET;
    if (!hwsh_is_player(ship))
        return near_planet && hwmv_turn_to_vector(ship, up);  // turns its belly to the planet
    if (near_planet && can_be_level(ship, up)) return show_planet_beside_ship(ship, up);
    return hwmv_turn_to_vector(ship, {0, -1, 0});  // -y is up in the world
}

bool hwmv_level_ship(HWSHT_ship& ship) {
    constexpr float NEAR_STATION = 25'000;
    if (fr_surface_active && ship.altitude < LOW) return hwmv_level_near_planet(ship);
    if (ship.near_station != -1 && ship.near_station_distance < NEAR_STATION) return level_near_station(ship);
    const bool player_steers = hwsh_is_player(ship) && ship.mode != HWSH_FLYING_TO;
    return player_steers || level_in_space(ship);
}

bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& direction, bool exactly) {
    // Nose and belly stay perpendicular. So the nose must turn, too, but no further than necessary.
    MTT_vector nose = det_perpendicular_part(ship.object->heading, direction);
    // If the nose now points exactly where the belly should point, the nose can turn to any side.
    if (mt_vector_length(nose) == 0) {
        MTT_vector aside = ship.object->heading;
        mt_rotate_point(aside, 10'000, 10'000, 0);
        nose = det_perpendicular_part(aside, direction);
    }
    return turn_to_attitude(ship, nose, direction, exactly);
}

bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& belly, const MTT_vector& nose, bool belly_first,
                        bool exactly, bool smoothly) {
    const MTT_vector ahead = belly_first ? det_perpendicular_part(nose, belly) : nose,
                     down = belly_first ? belly : det_perpendicular_part(belly, nose);
    if (smoothly) return turn_to_attitude(ship, ahead, down, exactly);
    RNT_poly_object& o = *ship.object;
    mt_det_vector_angles(ahead, &down, o.x_angle, o.y_angle, o.z_angle);
    hwmv_calc_axes(o);
    return true;
}

// ---- steering by hand

static void set_angles_from_axes(RNT_poly_object& o) {
    // These angles convert the world's coordinates to the object's. The object's own angles do the reverse.
    int32_t x, y, z;
    mt_det_vector_angles(o.world_z, &o.world_yz, x, y, z);
    // Converts the directions of nose and belly from the object's coordinates to the world's.
    MTT_vector nose = {0, 0, 1}, belly = {0, 1, 0};
    mt_unrotate_point(nose, x, y, z);
    mt_unrotate_point(belly, x, y, z);
    mt_det_vector_angles(nose, &belly, o.x_angle, o.y_angle, o.z_angle);
    o.heading = {0, 0, 1};
    rotate(o.heading, o);
}

static void turn_about_own_axes(RNT_poly_object& o, int32_t roll, int32_t pitch, int32_t yaw) {
    // Turns these two vectors and not the angles: the angles are whole numbers, and would lose very small
    // turns.
    for (MTT_vector* axis : {&o.world_z, &o.world_yz}) {
        mt_rotate_2d(*axis, in_cos_table[roll], in_sin_table[roll]);
        mt_rotate_about_x(*axis, in_cos_table[pitch], in_sin_table[pitch]);
        mt_rotate_about_y(*axis, in_cos_table[yaw], in_sin_table[yaw]);
    }
    set_angles_from_axes(o);
}

static bool stop_before_reversing(HWSHT_ship& ship, double next_speed) {
    const bool reverses = (ship.speed > 0 && next_speed <= 0) || (ship.speed < 0 && next_speed >= 0);
    if (!hwsh_is_player(ship) || !reverses) return false;
    ct_stop_throttle(ship.speed > 0 ? -1 : 1);  // blocks the throttle until the player lets go of it
    ship.speed = ship.acceleration = 0;
    return true;
}

// The throttle has set ship.acceleration.
static void fly_by_throttle(HWSHT_ship& ship) {
    const double next_speed = double(ship.speed) + ship.acceleration;
    if (stop_before_reversing(ship, next_speed)) return;
    const float top_speed = float(hwsh_det_top_speed(ship));
    float fastest = 2 * top_speed;  // the afterburner can at most double the speed
    if (!di_lever_sets_speed()) {   // otherwise the joystick's lever has already set ship.speed
        fastest = std::min(fastest, hwsh_det_afterburner_speed(ship));
        ship.speed = float(next_speed);
    }
    ship.speed = std::clamp(ship.speed, -top_speed, fastest);
    hwmv_move(ship, ship.speed);
}

void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw) {
    // A full turn (MT_TURN) doesn't become 0, because callers pass it to keep the ship from levelling itself.
    const auto wrap = [](int32_t angle) { return angle == MT_TURN ? MT_TURN : mt_wrap_angle(angle); };
    roll = wrap(roll);
    pitch = wrap(pitch);
    yaw = wrap(yaw);
    turn_about_own_axes(*ship.object, roll, pitch, yaw);
    if (!roll && !pitch && !yaw && op_input_options.atmosphere_auto_right) hwmv_level_ship(ship);
    fly_by_throttle(ship);
}

// ---- aiming

HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point) {
    HWMVT_aim aim;
    const MTT_vector way = point - object.position;
    int32_t roll;  // not used: aiming needs no roll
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
    constexpr double FAR_BEHIND_SHIP = 100'000;
    return hwmv_steer_to(
        ship, mt_add_vector(point, hwmv_det_direction(point, ship.object->position), FAR_BEHIND_SHIP));
}

bool hwmv_is_in_line(const HWMVT_aim& remaining) {
    constexpr int32_t CLOSE_ENOUGH = 3'000;
    return abs(remaining.x_angle) < CLOSE_ENOUGH && abs(remaining.y_angle) < CLOSE_ENOUGH;
}

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius) {
    return double(a_radius) + b_radius > mt_det_distance(a, b);
}

// ---- arrival and end

// Returns a random vertex of one of the ship's components, in the ship's own frame.
static MTT_vector draw_hull_point(const HWSHT_ship& ship) {
    const SDSHT_ship_comp& comp = ship.ship.comps[uint32_t(mt_random()) % ship.ship.comp_count];
    // Drawn even if there is no model: mt_rand and mt_random share one generator, so all later random numbers
    // depend on this call.
    const int number = mt_rand();
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
    if (!model || !model->vertex_count) return comp.position;
    const D3DT_vertex& vertex = model->vertices[number % model->vertex_count];
    return comp.position + MTT_vector{vertex.x, vertex.y, vertex.z};
}

int hwmv_emit_streak(HWSHT_ship& ship) {
    if (hwgn_find_free_gun_fire() == HWGN_MAX_SPARKS) return 1;
    // The first rows of the table of guns aren't guns, but kinds of sparks.
    const HWGNT_gun_def& spark = hwgn_gun_defs[mt_rand() % HWGN_SPARK_COUNT];
    const MTT_vector rear = hwsh_det_world_point(ship, draw_hull_point(ship)),
                     &heading = ship.object->heading;
    const MTT_vector front = mt_add_vector(rear, heading, spark.size);
    return hwgn_launch_spark(spark, front, rear, mt_scale_vector(heading, spark.speed), &ship);
}

void hwmv_arrive_from_light_speed(HWSHT_ship& ship) {
    constexpr int TICKS = 150;
    RNT_poly_object& o = *ship.object;
    o.heading = {0, 0, 1};
    rotate(o.heading, o);
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    ++ship.mode_ticks;  // HWSH_COASTING, the next mode of the player's ship, goes on counting from here
    if (hwsh_is_player(ship)) sc_set_view_mode(SC_VIEW_LIGHT_SPEED);
    hwmv_emit_streak(ship);
    if (++o.age <= TICKS) return;  // here `age` counts the ticks since the arrival
    o.age = 0;
    if (hwsh_is_player(ship)) {
        ship.mode = HWSH_COASTING;
        ship.attack_phase = HWSHCB_AT_PEACE;
    } else {
        ship.mode = HWSH_ATTACKING;         // without a target this mode ends in the next tick
        scwn_end_remote_view(ship.object);  // has no effect: the window only shows the player's ship
        ship.attack_phase = HWSHCB_APPROACH;
        ship.mode_ticks = ship.mode_limit = 0;
    }
}

void hwmv_coast_after_arrival(HWSHT_ship& ship) {
    constexpr uint32_t LAST_TICK = 200;  // counted from the start of the arrival, which took 150 ticks
    hwmv_move(ship, ship.speed);
    if (++ship.mode_ticks <= LAST_TICK) return;
    ship.mode = HWSH_BY_HAND;
    ship.attack_phase = HWSHCB_AT_PEACE;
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
    if (!hwsh_is_player(ship)) hw_delete_ship(ship);  // the end of the game still shows the player's ship
}
