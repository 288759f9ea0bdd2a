#include "screens/flight/tactical.h"

#include <algorithm>
#include <cstdlib>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "galaxy/star_system.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "screens/screen_win.h"
#include "ships/hw_move.h"

float scwn_tactical_distance;
int32_t scwn_tactical_pitch, scwn_tactical_yaw, scwn_tactical_steering;

void scwn_init_view_angles() {
    // The camera stands above and behind the ship.
    scwn_tactical_pitch = 315'000;
    scwn_tactical_yaw = 180'000;
    scwn_tactical_distance = 400;
}

// ---- the camera

bool scwn_level_ship(HWSHT_ship& ship, const MTT_vector& down) {
    constexpr int32_t NEAR_ENOUGH = 3'000;  // thousandths of a degree
    RNT_poly_object& o = *ship.object;
    // Two horizontal directions: `ahead` is where the ship would fly if it neither climbed nor sank, `aside`
    // is at right angles to this direction.
    MTT_vector heading = o.heading, aside, ahead;
    mt_cross_product(heading, down, aside);
    if (mt_vector_length(aside) == 0) {
        // The ship flies straight down or up, so its heading doesn't say where the horizon ahead is. Use a
        // heading that is 10 degrees away instead.
        mt_rotate_point(heading, 10'000, 10'000, 0);
        mt_cross_product(heading, down, aside);
    }
    mt_cross_product(down, mt_unit_vector(aside), ahead);
    // Angles of level flight: the nose points ahead, and the ship's y axis, which leaves it through the
    // underside, points down.
    int32_t x, y, z;
    mt_det_vector_angles(mt_unit_vector(ahead), &down, x, y, z);
    if (std::max({abs(x - o.x_angle), abs(y - o.y_angle), abs(z - o.z_angle)}) < NEAR_ENOUGH) return true;
    const int32_t rate = hwsh_det_turn_rate(ship);
    // The last two arguments of mt_turn_angle are the least and the greatest step. Both are `rate`, so the
    // ship turns equally fast until the end.
    o.x_angle = mt_turn_angle(o.x_angle, x, rate, rate);
    o.y_angle = mt_turn_angle(o.y_angle, y, rate, rate);
    o.z_angle = mt_turn_angle(o.z_angle, z, rate, rate);
    hwmv_calc_axes(o);
    return o.x_angle == x && o.y_angle == y && o.z_angle == z;
}

static void level_low_ship(HWSHT_ship& ship) {
    const RNT_poly_object* planet = pl_planets[nv_local_planet].object;
    // The player or the autopilot may be steering.
    const bool steered = scwn_tactical_steering || ship.mode != HWSH_BY_HAND;
    if (steered || ct_paused || op_options_active || !planet) return;
    constexpr float ON_GROUND = 5, HIGH = 7'000;  // altitudes, world units
    if (ship.altitude > ON_GROUND && ship.altitude < HIGH)
        scwn_level_ship(ship, hwmv_det_direction(ship.object->position, planet->position));
}

void scwn_set_tactical_camera() {
    HWSHT_ship& ship = hwsh_player();
    const RNT_poly_object& o = *ship.object;
    level_low_ship(ship);  // may turn the ship, and the camera turns with it

    scwn_tactical_distance = std::clamp(scwn_tactical_distance, 2 * ship.ship.size, 50 * ship.ship.size);
    MTT_vector offset = {0, 0, scwn_tactical_distance}, down = {0, 1, 0};
    mt_rotate_point(offset, scwn_tactical_pitch, scwn_tactical_yaw, 0);
    for (MTT_vector* v : {&offset, &down}) mt_rotate_point(*v, o.x_angle, o.y_angle, o.z_angle);
    sc_camera_pos = o.position + offset;
    sc_look_along(mt_scale_vector(offset, -1), &down);
    sc_camera_speed = 0;  // sounds are heard as if the camera stood still
}

// ---- input

static int held(int key) {
    return di_key_held(kb_tactical_keys[key]);
}

static void turn_camera(int32_t pitch_step, int32_t yaw_step) {
    constexpr int32_t STEEPEST = 80'000;  // thousandths of a degree
    const int32_t pitch = mt_det_shortest_turn(0, scwn_tactical_pitch);
    scwn_tactical_pitch = mt_wrap_angle(std::clamp(pitch + pitch_step, -STEEPEST, STEEPEST));
    scwn_tactical_yaw = mt_wrap_angle(scwn_tactical_yaw + yaw_step);
}

// Without a key the steering stays 0, as ct_start_steering has set it in this frame. These keys don't turn
// the ship, because without a joystick this is only possible on the flight screen. But level_low_ship doesn't
// turn the ship either while the player holds one of them.
static void scwn_read_steer_keys() {
    constexpr int32_t STEP = 1'000;  // thousandths of a degree in a tick
    constexpr struct {
        int key;
        int32_t horizontal, vertical;  // above 0: to the right, and with the nose up
    } KEYS[] = {
        {DI_KEY_PAD_4, -STEP, 0}, {DI_KEY_PAD_6, STEP, 0}, {DI_KEY_PAD_2, 0, STEP}, {DI_KEY_PAD_8, 0, -STEP}};
    if (ct_paused || hwsh_player().mode != HWSH_BY_HAND) return;
    for (const auto& [key, horizontal, vertical] : KEYS) {
        if (!di_key_held(key)) continue;
        ct_steer_horizontal = horizontal;
        ct_steer_vertical = vertical;
    }
}

void scwn_get_tactical_input() {
    // Thousandths of a degree by which the camera turns:
    constexpr int32_t KEY_TURN = 3'000;    // in each frame while a key is held
    constexpr int32_t PIXEL_TURN = 1'000;  // for each pixel by which the mouse moves
    turn_camera(KEY_TURN * (held(KB_TACTICAL_ROTATE_DOWN) - held(KB_TACTICAL_ROTATE_UP)),
                KEY_TURN * (held(KB_TACTICAL_ROTATE_CLOCKWISE) - held(KB_TACTICAL_ROTATE_ANTICLOCKWISE)));
    if (di_button_held(DI_MIDDLE))
        turn_camera(PIXEL_TURN * (ct_cursor_y - ct_prev_cursor_y),
                    PIXEL_TURN * (ct_cursor_x - ct_prev_cursor_x));

    // World units by which the camera moves away from the ship in this frame; below 0 it comes nearer.
    const int zoom =
        (held(KB_TACTICAL_FAST_ZOOM) ? 25 : 5) * (held(KB_TACTICAL_ZOOM_OUT) - held(KB_TACTICAL_ZOOM_IN));
    // The mouse wheel zooms, too, except over a window, which it scrolls.
    scwn_tactical_distance += float(zoom + (scwn_det_mouse_over_win() ? 0 : ct_det_wheel_step()));

    if (di_stick_steers())
        ct_read_steering();
    else
        scwn_read_steer_keys();
    // Tells level_low_ship not to turn the ship while the player steers.
    scwn_tactical_steering = ct_steer_horizontal || ct_steer_vertical || ct_steer_twist;
}
