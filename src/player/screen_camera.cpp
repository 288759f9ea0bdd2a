#include "player/screen_camera.h"

#include <algorithm>
#include <cmath>

#include "base/options.h"
#include "player/steering.h"
#include "player/target.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_move.h"

int32_t scwn_rear_view, scwn_rem_view_angle;
uint8_t scwn_rem_view_on, scwn_rem_view_mode;
const RNT_poly_object* scwn_rem_view_object;
uint32_t scwn_rem_view_ticks;
float scwn_rem_view_size;
const char* scwn_rem_view_caption = "";

void scwn_end_remote_view(const RNT_poly_object* object) {
    if (!scwn_rem_view_on || scwn_rem_view_object != object) return;
    scwn_rem_view_on = scwn_rem_view_mode = 0;
    scwn_rem_view_object = nullptr;
    scwn_rem_view_ticks = 0;
    scwn_rem_view_size = 0;
}

static void start_remote_view(uint8_t view_mode, float size, const char* caption) {
    scwn_rem_view_on = 1;
    scwn_rem_view_mode = view_mode;
    scwn_rem_view_object = hwsh_player().object;
    scwn_rem_view_size = size;
    scwn_rem_view_caption = caption;
}

void scwn_toggle_observation_camera() {
    if (scwn_rem_view_on) return scwn_end_remote_view(scwn_rem_view_object);
    start_remote_view(SC_VIEW_REMOTE, hwsh_player().ship.size, "Observation Camera");
}

static int32_t destroyed_ticks_left;  // ticks until the view "Target Destroyed" closes

// The camera shows the player's ship, because the destroyed object no longer exists in the next tick.
void scwn_show_target_destroyed(float radius) {
    constexpr int32_t EXPLOSION_TICKS = 150;  // until the smoke has gone
    if (scwn_rem_view_on) return;
    start_remote_view(SC_VIEW_CHASE, radius, "Target Destroyed");
    destroyed_ticks_left = EXPLOSION_TICKS;
}

void scwn_age_remote_view() {
    if (scwn_rem_view_mode == SC_VIEW_CHASE && --destroyed_ticks_left < 0)
        scwn_end_remote_view(scwn_rem_view_object);
}

MTT_vector sc_camera_pos;
int32_t sc_camera_angles[3];
MTT_vector sc_camera_view_dir = {0, 0, 1};
float sc_camera_speed;
uint8_t sc_view_mode;

SCT_keep_camera::~SCT_keep_camera() {
    sc_camera_pos = position;
    sc_camera_view_dir = view_dir;
    std::copy_n(angles, 3, sc_camera_angles);
    sc_camera_speed = speed;
    sc_view_mode = view_mode;
}

static constexpr int FLY_BY_HALF = 75;  // ticks until the ship that flies past is level with the camera

// In this game the y axis points down: {0, 1, 0} is below an object, and {0, -1, 0} above it.

// Turns a vector from the object's own axes to those of the world.
static MTT_vector turned(MTT_vector v, const RNT_poly_object& object) {
    mt_rotate_point(v, object.x_angle, object.y_angle, object.z_angle);
    return v;
}

void sc_look_along(const MTT_vector& direction, const MTT_vector* down) {
    mt_det_vector_angles(direction, down, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    sc_camera_view_dir = {0, 0, 1};
    mt_rotate_point(sc_camera_view_dir, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
}

static void look_at(const RNT_poly_object& object, const MTT_vector* down) {
    sc_look_along(object.position - sc_camera_pos, down);
}

static void set_roll(int32_t z_angle) {
    sc_camera_angles[2] = mt_wrap_angle(z_angle);
}

static void set_object_view(const RNT_poly_object& object) {
    sc_camera_pos = object.position;
    sc_camera_angles[0] = object.x_angle;
    sc_camera_angles[1] = object.y_angle;
    sc_camera_angles[2] = object.z_angle;
    sc_camera_view_dir = object.heading;
}

static void set_cockpit_view(const RNT_poly_object& object) {
    set_object_view(object);
    if (ct_look_pitch || ct_look_yaw)
        mt_combine_rotations(mt_wrap_angle(ct_look_pitch), mt_wrap_angle(ct_look_yaw), 0, sc_camera_angles[0],
                             sc_camera_angles[1], sc_camera_angles[2]);
}

// Returns the distance from the camera to the target of the player's ship, or a usual distance if there is no
// target. The camera is at the distance `back` behind the ship.
static double det_target_range(double back) {
    constexpr double NO_TARGET_RANGE = 2'000, LEAST_RANGE = 50;
    const bool has_target =
        tg_target_type == TG_SHIP && tg_target_ship > 0 && tg_target_ship < HWSH_MAX_SHIPS;
    const RNT_poly_object* target = has_target ? hwsh_ships[tg_target_ship].object : nullptr;
    if (!target || !target->in_use) return NO_TARGET_RANGE;
    return std::max(mt_det_distance(hwsh_player().object->position, target->position) + back, LEAST_RANGE);
}

// Shows the player's ship from behind and above. If the target is straight ahead, it is in the picture, too.
static void set_arcade_view(const RNT_poly_object& object, float size) {
    const double back = size * op_user_options.arcade_distance / 16.0;
    const double height = size * op_user_options.arcade_height / 125.0 + size * 0.25;
    // The angle by which the camera looks down. It brings a target ahead close to the middle of the picture.
    const int32_t pitch = int32_t(lround(atan2(height, det_target_range(back)) * MT_TURN / (2 * MT_PI)));

    // The player can turn the view, which moves the camera around the ship.
    MTT_vector offset = {0, 0, float(-back)};  // from the ship to the camera
    mt_rotate_point(offset, pitch, 0, 0);
    mt_rotate_point(offset, mt_wrap_angle(ct_look_pitch), mt_wrap_angle(ct_look_yaw), 0);
    sc_camera_pos = object.position + turned(offset, object);
    const MTT_vector down = turned({0, 1, 0}, object);
    look_at(object, &down);
    // Raises the camera without turning it: the ship appears lower and doesn't hide what is ahead.
    sc_camera_pos = mt_add_vector(sc_camera_pos, down, -height);
}

// Returns the position of a camera that the ship flies past. The camera begins `sizes_ahead` ship sizes ahead
// of the ship and ends as far behind it. `aside` is the direction from the ship to the camera at the moment
// when the ship passes the camera.
static MTT_vector det_fly_by_position(const RNT_poly_object& object, uint32_t ticks, float size,
                                      const MTT_vector& aside, int sizes_ahead) {
    const double along = -sizes_ahead * size * (double(ticks) - FLY_BY_HALF) / FLY_BY_HALF;
    const MTT_vector offset = mt_add_vector({}, turned(aside, object), 2 * size);
    return object.position + mt_add_vector(offset, turned({0, 0, 1}, object), along);
}

// Returns how far the camera has rolled while the ship flies past it: from 0 to half a turn (MT_PI), slowly
// at the beginning and at the end. In the middle of the roll, at the tick FLY_BY_HALF, the ship is right
// below the camera.
static double det_fly_by_roll(uint32_t ticks) {
    constexpr double HALF_ROLL = 25;  // ticks from the middle of the roll to its end
    const double progress = std::clamp((double(ticks) - FLY_BY_HALF) / HALF_ROLL, -1.0, 1.0);
    return (1 + sin(progress * MT_PI / 2)) * MT_PI / 2;
}

// Turns the camera towards a ship that passes below it. Without a roll, the ship would be upside down in the
// picture after it has passed. So the camera rolls by half a turn meanwhile.
static void look_level_at(const RNT_poly_object& ship, uint32_t ticks) {
    const MTT_vector direction = ship.position - sc_camera_pos, left = turned({-1, 0, 0}, ship);
    MTT_vector first_down;  // the direction that is down in the picture before the camera rolls
    mt_cross_product(direction, left, first_down);
    mt_divide_vector(first_down, std::max(mt_vector_length(first_down), 1e-6f));
    // `first_down` and `left` are at right angles to the view, so the camera rolls from one to the other.
    const double roll = det_fly_by_roll(ticks);
    const MTT_vector down = mt_add_vector(mt_add_vector({}, first_down, cos(roll)), left, sin(roll));
    sc_look_along(direction, &down);
}

// In the rear view, the camera looks back from the object itself.
static void set_remote_view(const RNT_poly_object& object, float size) {
    constexpr int32_t FROM_ABOVE = MT_TURN - 20'000;
    MTT_vector offset = {0, 0, 7 * size};  // from the object to the camera
    if (!scwn_rear_view) mt_rotate_point(offset, FROM_ABOVE, scwn_rem_view_angle, 0);
    sc_camera_pos = object.position + turned(offset, object);
    const MTT_vector down = turned({0, 1, 0}, object);
    look_at(object, &down);
    if (scwn_rear_view) sc_camera_pos = object.position;
}

void sc_set_view_mode(uint8_t view_mode) {
    sc_view_mode = view_mode;
}

void sc_set_view_camera(uint8_t view_mode, const RNT_poly_object& object, uint32_t ticks, float size) {
    if (view_mode == SC_VIEW_STILL) return;
    sc_camera_speed = view_mode == SC_VIEW_COCKPIT ? hwsh_player().speed : 0;
    switch (view_mode) {
        case SC_VIEW_COCKPIT:
            if (op_user_options.arcade_mode)
                set_arcade_view(object, size);
            else
                set_cockpit_view(object);
            break;
        case SC_VIEW_TO_LIGHT_SPEED:
            sc_camera_pos = det_fly_by_position(object, ticks, size, {0, -1, 0}, 12);  // above
            look_at(object, nullptr);
            break;
        case SC_VIEW_LIGHT_SPEED:
            sc_camera_pos = det_fly_by_position(object, ticks, size, {0, -1, 0}, 12);  // above
            look_level_at(object, ticks);
            break;
        case SC_VIEW_FLY_BY:
            sc_camera_pos = det_fly_by_position(object, ticks, size, {-1, -1, 0}, 8);  // above left
            look_at(object, nullptr);
            set_roll(MT_TURN - object.z_angle);  // as far as the ship rolls, but in the opposite direction
            break;
        case SC_VIEW_REMOTE: set_remote_view(object, size); break;
        case SC_VIEW_CIRCLING: hwshmv_set_orbit_view(); break;
        case SC_VIEW_DOCKED: hwshdk_set_docked_view(); break;
        case SC_VIEW_LANDED: hwshld_set_landed_view(); break;
        case SC_VIEW_CHASE: hwex_set_chase_camera(); break;
        default: set_object_view(object);
    }
}

void sc_set_player_camera() {
    const HWSHT_ship& player = hwsh_player();
    if (player.object) sc_set_view_camera(sc_view_mode, *player.object, player.mode_ticks, player.ship.size);
}
