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

static void turn_pitch(int32_t by) {
    constexpr int32_t LARGEST_STEP = 89'500;  // the forbidden range is wider, so no step can jump over it
    turn(gl_cam_pitch, std::clamp(by, -LARGEST_STEP, LARGEST_STEP));
    if (gl_cam_pitch > FORBIDDEN_FROM && gl_cam_pitch < FORBIDDEN_TO)
        gl_cam_pitch = by > 0 ? FORBIDDEN_FROM : FORBIDDEN_TO;
}

namespace {
struct Steps {        // by how much the camera moves in this frame
    double by_wheel;  // parsecs that the mouse wheel moves the camera ahead; negative if it was turned back
    double by_key;    // parsecs that each held key moves the camera, ahead or back
    int32_t angle;    // thousandths of a degree by which each held key turns the camera
};
}  // namespace
static Steps det_steps() {
    const bool slow = di_key_held(kb_galaxy_keys[KB_GALAXY_SLOW]);
    // Over a window the wheel doesn't move the camera, because it scrolls the window.
    const double by_wheel = gl_det_mouse_over_win() ? 0 : ct_det_wheel_step() * 0.02;
    // A key that is held while the wheel turns moves the camera as fast as the wheel.
    const double by_key = by_wheel != 0 ? fabs(by_wheel) : slow ? 0.1 : 1.0;
    return {by_wheel, by_key, slow ? 300 : 3'000};
}

static void turn_by_mouse() {
    constexpr int DEGREE = 1'000;
    if (!di_button_held(DI_MIDDLE)) return;
    turn(gl_cam_yaw, (ct_cursor_x - ct_prev_cursor_x) * DEGREE);
    turn_pitch((ct_cursor_y - ct_prev_cursor_y) * DEGREE);
}

static double det_distance_ahead(const Steps& step, bool ahead_key, bool back_key) {
    return step.by_wheel + step.by_key * (ahead_key - back_key);
}

static void gl_move_orbit_camera() {
    const Steps step = det_steps();
    const auto held = [](int key) { return di_key_held(kb_galaxy_view_keys[key]); };
    // The keys move the camera itself: when it rises, it looks down.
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
        det_distance_ahead(step, held(KB_GALAXY_VIEW_ZOOM_IN), held(KB_GALAXY_VIEW_ZOOM_OUT));
    gl_cam_dist = float(std::max(double(gl_cam_dist) - nearer, NEAREST));
}

static void gl_move_free_camera() {
    const Steps step = det_steps();
    const auto held = [](int key) { return di_key_held(kb_galaxy_move_keys[key]); };
    if (held(KB_GALAXY_MOVE_ROTATE_UP)) turn_pitch(-step.angle);
    if (held(KB_GALAXY_MOVE_ROTATE_DOWN)) turn_pitch(step.angle);
    if (held(KB_GALAXY_MOVE_ROTATE_LEFT)) turn(gl_cam_yaw, -step.angle);
    if (held(KB_GALAXY_MOVE_ROTATE_RIGHT)) turn(gl_cam_yaw, step.angle);
    turn_by_mouse();

    MTT_vector ahead = {
        0, 0, float(det_distance_ahead(step, held(KB_GALAXY_MOVE_FORWARDS), held(KB_GALAXY_MOVE_BACKWARDS)))};
    mt_rotate_point(ahead, gl_cam_pitch, gl_cam_yaw, 0);
    gl_cam_pos = gl_cam_pos + ahead;
}

static bool pressed(int key) {
    return di_key_pressed(kb_galaxy_keys[key]);
}

static void move_view() {
    if (gl_lock_system)
        gl_move_orbit_camera();
    else
        gl_move_free_camera();
    if (di_button_pressed(DI_RIGHT)) gl_select_star(-1);
    // This key brings the map back to how it looked when it was opened. While the key is held, the camera
    // looks at the star that it circles.
    if (pressed(KB_GALAXY_RESET))
        (sc_screen_mode == SC_SYSTEM_EDITOR ? gl_open_system_editor : gl_init_galactic_map)();
    else if (di_key_held(kb_galaxy_keys[KB_GALAXY_RESET]))
        gl_look_at_star(gl_det_circled_star());
}

static void pick_star() {
    // If the first press of a double click has chosen a star, the camera may have moved, so another star may
    // be under the pointer now. The second press must not choose this other star.
    static bool first_press_chose;
    if (!di_button_pressed(DI_LEFT) || (di_second_press && first_press_chose)) return;
    gl_hover_star = gl_find_star_at_pointer();  // the pointer may have moved since the last picture
    first_press_chose = gl_hover_star != -1;
    if (first_press_chose) gl_select_star(gl_hover_star);
}

bool gl_get_user_input() {
    UT_TRACE("Start Get Galactic User Input");
    if (glwn_win_get_user_input()) return true;
    move_view();
    if (pressed(KB_GALAXY_SCANNER)) wn_toggle_window(*glwn_ship_win);
    if (pressed(KB_GALAXY_MESSAGES)) wn_toggle_window(*glwn_msg_win);
    if (pressed(KB_GALAXY_CONTRACTS)) wn_toggle_window(*glwn_mission_win);
    if (pressed(KB_GALAXY_OPTIONS)) wn_toggle_window(*glwn_option_win);
    if (pressed(KB_GALAXY_WORMHOLE) && !ct_paused)
        if (const int result = gl_request_jump()) glwn_show_error(scwn_error_texts[result]);
    pick_star();
    return false;
}

bool gl_get_edit_user_input() {
    UT_TRACE("Start Get Galactic User Input");
    if (gledwn_win_get_user_input()) return true;
    move_view();
    if (pressed(KB_GALAXY_OPTIONS)) wn_toggle_window(*gledwn_option_win);
    pick_star();
    return false;
}
