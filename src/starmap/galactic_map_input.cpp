#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "starmap/galactic_map.h"
#include "starmap/galactic_map_local.h"
#include "starmap/galaxy_edit_win.h"
#include "starmap/galaxy_win.h"

// The camera's pitch is an angle from 0 to 359,999 (thousandths of a degree). Angles between FORBIDDEN_FROM
// and FORBIDDEN_TO are forbidden: the camera would look straight up or down, or stand on its head.
constexpr int32_t FORBIDDEN_FROM = 89'500, FORBIDDEN_TO = 270'500;

static void turn(int32_t& angle, int64_t by) {  // keeps the angle between 0 and 359,999
    angle = mt_wrap_angle(angle + by);
}

// Turns the camera up or down, but stops it before it looks straight up or down.
static void turn_pitch(int32_t by) {
    constexpr int32_t LARGEST_STEP = 89'500;  // too small to jump over the forbidden angles
    turn(gl_cam_pitch, std::clamp(by, -LARGEST_STEP, LARGEST_STEP));
    if (gl_cam_pitch > FORBIDDEN_FROM && gl_cam_pitch < FORBIDDEN_TO)
        gl_cam_pitch = by > 0 ? FORBIDDEN_FROM : FORBIDDEN_TO;
}

namespace {
struct Steps {  // by how much the camera moves in this frame
    int wheel;  // movement of the mouse wheel: ct_det_wheel_step(), or 0 over a window
    // How far the mouse wheel, and each held key, moves the camera in this frame, in parsecs. If the player
    // has turned the wheel, only the wheel decides this distance, also for the keys. The distance is negative
    // if the wheel was turned back.
    double distance;
    int32_t angle;  // thousandths of a degree by which each held key turns the camera in this frame
};
}  // namespace
// Returns by how much a key or the mouse wheel moves the camera in this frame. While the key for slow
// movement (KB_GALAXY_SLOW) is held, the other keys move and turn the camera only a tenth as much.
static Steps det_steps() {
    const bool slow = di_key_held(kb_galaxy_keys[KB_GALAXY_SLOW]);
    // Over a window the wheel doesn't move the camera, because it scrolls the window.
    const int wheel = gl_det_mouse_over_win() ? 0 : ct_det_wheel_step();
    return {wheel, wheel ? wheel * 0.02 : slow ? 0.1 : 1.0, slow ? 300 : 3'000};
}

// While the middle button is held, the mouse turns the view by one degree for each pixel.
static void turn_by_mouse() {
    constexpr int DEGREE = 1'000;
    if (!di_button_held(DI_MIDDLE)) return;
    turn(gl_cam_yaw, (ct_cursor_x - ct_prev_cursor_x) * DEGREE);
    turn_pitch((ct_cursor_y - ct_prev_cursor_y) * DEGREE);
}

// Returns how many steps the camera moves ahead in this frame: 1 for the mouse wheel, 1 for the key
// `ahead_key`, and -1 for the key `back_key`. The length of a step is step.distance, which is negative if the
// wheel was turned back.
static int count_steps_ahead(const Steps& step, bool ahead_key, bool back_key) {
    return (step.wheel != 0) - back_key + ahead_key;
}

// Moves the camera in the mode in which it circles a star: keys and mouse turn it around the star, or bring
// it nearer.
static void gl_move_orbit_camera() {
    const Steps step = det_steps();
    const auto held = [](int key) { return di_key_held(kb_galaxy_view_keys[key]); };
    if (held(KB_GALAXY_VIEW_ROTATE_DOWN)) turn_pitch(-step.angle);
    if (held(KB_GALAXY_VIEW_ROTATE_UP)) turn_pitch(step.angle);
    if (held(KB_GALAXY_VIEW_ROTATE_ANTICLOCKWISE)) turn(gl_cam_yaw, -step.angle);
    if (held(KB_GALAXY_VIEW_ROTATE_CLOCKWISE)) turn(gl_cam_yaw, step.angle);
    turn_by_mouse();

    // Place the camera. A new distance, computed below, takes effect in the next frame.
    const GLT_galaxy_db& star = gl_galaxy_db[gl_det_circled_star()];
    MTT_vector back = {0, 0, -gl_cam_dist};
    mt_rotate_point(back, gl_cam_pitch, gl_cam_yaw, 0);
    gl_cam_pos = {star.x + back.x, star.y + back.y, star.z + back.z};

    constexpr double NEAREST = 1;  // parsecs
    const double nearer =
        step.distance * count_steps_ahead(step, held(KB_GALAXY_VIEW_ZOOM_IN), held(KB_GALAXY_VIEW_ZOOM_OUT));
    gl_cam_dist = float(std::max(double(gl_cam_dist) - nearer, NEAREST));
}

// Moves the camera in the mode in which it flies freely: it turns, and moves ahead or back.
static void gl_move_free_camera() {
    const Steps step = det_steps();
    const auto held = [](int key) { return di_key_held(kb_galaxy_move_keys[key]); };
    if (held(KB_GALAXY_MOVE_ROTATE_UP)) turn_pitch(-step.angle);
    if (held(KB_GALAXY_MOVE_ROTATE_DOWN)) turn_pitch(step.angle);
    if (held(KB_GALAXY_MOVE_ROTATE_LEFT)) turn(gl_cam_yaw, -step.angle);
    if (held(KB_GALAXY_MOVE_ROTATE_RIGHT)) turn(gl_cam_yaw, step.angle);
    turn_by_mouse();

    const int steps_ahead =
        count_steps_ahead(step, held(KB_GALAXY_MOVE_FORWARDS), held(KB_GALAXY_MOVE_BACKWARDS));
    MTT_vector ahead = {0, 0, float(step.distance)};
    mt_rotate_point(ahead, gl_cam_pitch, gl_cam_yaw, 0);
    gl_cam_pos.x += ahead.x * float(steps_ahead);
    gl_cam_pos.y += ahead.y * float(steps_ahead);
    gl_cam_pos.z += ahead.z * float(steps_ahead);
}

static bool pressed(int key) {
    return di_key_pressed(kb_galaxy_keys[key]);
}

// Moves the camera. A click with the right mouse button undoes the choice of a star, and the key
// KB_GALAXY_RESET brings the map back to how it looked when it was opened.
static void move_view() {
    if (gl_lock_system)  // the player's option LOCK TO SELECTED SYSTEM: the camera circles a star
        gl_move_orbit_camera();
    else
        gl_move_free_camera();
    if (di_button_pressed(DI_RIGHT)) gl_select_star(-1);
    if (pressed(KB_GALAXY_RESET))
        (sc_screen_mode == SC_SYSTEM_EDITOR ? gl_open_system_editor : gl_init_galactic_map)();
    else if (di_key_held(kb_galaxy_keys[KB_GALAXY_RESET]))
        gl_look_at_star(gl_det_circled_star());  // the camera looks at this star while the key is held
}

// Chooses the star on which the player has clicked.
static void pick_star() {
    if (!di_button_pressed(DI_LEFT)) return;
    gl_hover_star = gl_find_star_at_pointer();  // the pointer may have moved since the last picture
    if (gl_hover_star != -1) gl_select_star(gl_hover_star);
}

// Handles mouse and keys on the galactic map. Returns true if a window used the mouse; then the map does
// nothing.
bool gl_get_user_input() {
    UT_TRACE("Start Get Galactic User Input");
    if (glwn_win_get_user_input()) return true;
    move_view();
    if (pressed(KB_GALAXY_SCANNER)) wn_toggle_window(*glwn_ship_win);
    if (pressed(KB_GALAXY_MESSAGES)) wn_toggle_window(*glwn_msg_win);
    if (pressed(KB_GALAXY_CONTRACTS)) wn_toggle_window(*glwn_mission_win);
    if (pressed(KB_GALAXY_OPTIONS)) wn_toggle_window(*glwn_option_win);
    // gl_request_jump returns 0 (SC_SUCCESS), or the reason why the ship can't jump.
    if (pressed(KB_GALAXY_WORMHOLE) && !ct_paused)
        if (const int result = gl_request_jump()) glwn_show_error(scwn_error_texts[result]);
    pick_star();
    return false;
}

// Handles mouse and keys in the system editor. Returns true if a window used the mouse; then the map does
// nothing.
bool gl_get_edit_user_input() {
    UT_TRACE("Start Get Galactic User Input");
    if (gledwn_win_get_user_input()) return true;
    move_view();
    if (pressed(KB_GALAXY_OPTIONS)) wn_toggle_window(*gledwn_option_win);
    pick_star();
    return false;
}
