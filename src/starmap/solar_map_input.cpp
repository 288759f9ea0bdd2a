#include <algorithm>

#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "planets/near_planet.h"
#include "player/target.h"
#include "ships/hw_ship_nav.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"
#include "starmap/solar_map_win.h"

static bool held(int key) {
    return di_key_held(kb_solar_map_keys[key]);
}
static bool pressed(int key) {
    return di_key_pressed(kb_solar_map_keys[key]);
}

// ---- turning

// The camera can't get below the plane of the orbits, nor look straight down on it.
static void turn(int32_t pitch, int32_t yaw) {
    constexpr int32_t HIGHEST = 89'500;  // thousandths of a degree
    slmp_cam_pitch = std::clamp(slmp_cam_pitch + pitch, 0, HIGHEST);
    slmp_cam_yaw = mt_wrap_angle(slmp_cam_yaw + yaw);
}

static void turn_view() {
    // Thousandths of a degree: STEP for each frame in which a key is held, PIXEL for each pixel that the
    // mouse moves.
    constexpr int32_t STEP = 3'000, PIXEL = 1'000;
    turn(STEP * (held(KB_SOLAR_ROTATE_DOWN) - held(KB_SOLAR_ROTATE_UP)),
         STEP * (held(KB_SOLAR_ROTATE_CLOCKWISE) - held(KB_SOLAR_ROTATE_ANTICLOCKWISE)));
    if (di_button_held(DI_MIDDLE))
        turn(PIXEL * (ct_cursor_y - ct_prev_cursor_y), PIXEL * (ct_cursor_x - ct_prev_cursor_x));
}

// ---- zooming. The camera moves so that the body in the middle of the map grows or shrinks by a number of
// pixels. In the middle is the chosen body or, if no body is chosen, the sun

// The smallest and largest radius that the body in the middle can have on the screen, in pixels. While no
// body is chosen, the sun is in the middle, and can shrink until the player sees the whole system.
static constexpr float SMALLEST = 10;
static float det_smallest() {
    return slmp_sel_body == -1 ? 0 : SMALLEST;
}
static float det_largest() {
    return float(d3d_screen_height / 3);
}

// Radius of the body in the middle, in units of the map and in pixels on the screen.
static float det_radius() {
    return slmp_det_radius(slmp_objects[std::max(slmp_sel_body, 0)]);
}
static float det_radius_in_pixels() {
    return det_radius() / slmp_view_dist * slmp_focal_length;
}

// Moves the camera so that the body in the middle has this radius on the screen. With 0, moves the camera as
// far away as possible.
static void zoom_to(float pixels) {
    const float distance = pixels > 0 ? det_radius() / pixels * slmp_focal_length : slmp_max_view_dist;
    slmp_view_dist = std::min(distance, slmp_max_view_dist);
}

// Makes the body in the middle larger by this number of pixels, or smaller if the number is negative. The
// body doesn't shrink below `smallest`. If it is smaller already, it keeps its size.
static void zoom(float by, float smallest) {
    if (by == 0 || det_radius() == 0) return;
    const float pixels = det_radius_in_pixels();
    if (by > 0)
        zoom_to(std::min(pixels + by, det_largest()));
    else
        zoom_to(std::max(pixels + by, std::min(smallest, pixels)));
}

// ---- choosing

void slmp_set_target_planet(int body) {
    tg_target_planet = body;
}

// Replaces the player's target if it is another body, or a settlement on another body. Other targets, such as
// ships, stay.
static void target_body(int body) {
    const bool on_body =
        tg_target_type == TG_PLANET || tg_target_type == TG_CITY || tg_target_type == TG_TOWN;
    if (on_body && tg_target_planet != body) tg_set_target(TG_PLANET, pl_planets[body].object);
    slmp_set_target_planet(body);
}

void slmp_request_picture(int body) {
    // The planets near the player's ship already have detailed textures.
    for (const PLNRT_near_planet& near : plnr_near_planets)
        if (near.body == body && !near.on_map) return;
    plnr_show_on_map(pl_planets[body]);
}

void slmp_select_body(int body) {
    const bool exists = body >= 0 && body < pl_planet_count;
    if (!exists || slmp_det_radius(slmp_objects[body]) == 0) return;  // radius 0: the body has no model
    target_body(body);
    slmp_dest_vertex = -1;
    slmp_sel_body = slmp_snap_to_planet ? body : -1;
    slmp_focus = slmp_snap_to_planet ? slmp_objects[body].object.position : MTT_vector{};
    // If the body in the middle would look too small or too large now, move the camera nearer or away.
    const float pixels = det_radius_in_pixels(), fitting = std::clamp(pixels, det_smallest(), det_largest());
    if (fitting != pixels) zoom_to(fitting);
    slmp_request_picture(body);
}

// A click on another body chooses this body. A click on the chosen body chooses the point for the autopilot.
// So a double click can do both.
static void pick() {
    // If the first click of a double click has chosen a body, it has also moved the camera, so another body
    // may be under the mouse pointer now. The second click must not choose this other body.
    static bool first_click_chose;
    const bool again = di_second_press || di_double_click;
    const SLMPT_object* const body = again && first_click_chose ? nullptr : slmp_find_object();
    first_click_chose = body || (again && first_click_chose);
    if (body && body->slot != slmp_sel_body)
        slmp_select_body(body->slot);
    else if (const int vertex = slmp_find_pointed_vertex(); vertex != -1)
        slmp_dest_vertex = vertex;
    // Without the option "Snap to Planet", only tg_target_planet says which body was clicked. A click on
    // empty space shows the details of the target planet, too.
    if (!slmp_dbl_click_details || di_double_click) slmpwn_show_body(tg_target_planet);
}

// ---- a frame

static void zoom_by_keys_and_wheel() {
    constexpr float STEP = 3;           // pixels in each frame in which a key is held
    constexpr float WHEEL_STEP = 0.1f;  // pixels for each unit of ct_det_wheel_step; a notch is about 60
    const int wheel = slmpwn_det_mouse_over_win() ? 0 : ct_det_wheel_step();  // 0: a window uses the wheel
    // The second argument of `zoom` is the least radius of the body in the middle, in pixels. The mouse wheel
    // always stops at SMALLEST. The keys zoom out farther while no body is chosen, until the whole system is
    // seen.
    zoom(STEP * float(held(KB_SOLAR_ZOOM_IN) - held(KB_SOLAR_ZOOM_OUT)), det_smallest());
    zoom(WHEEL_STEP * float(wheel), SMALLEST);
}

bool slmp_get_user_input() {
    UT_TRACE("Start Get Solar Map User Input");
    if (slmp_win_get_user_input()) return true;
    if (pressed(KB_SOLAR_SCANNER)) wn_toggle_window(*slmpwn_ship_win);
    if (pressed(KB_SOLAR_MESSAGES)) wn_toggle_window(*slmpwn_msg_win);
    if (pressed(KB_SOLAR_CONTRACTS)) wn_toggle_window(*slmpwn_mission_win);
    if (pressed(KB_SOLAR_OPTIONS)) wn_toggle_window(*slmpwn_option_win);
    if (pressed(KB_SOLAR_SYSTEM)) wn_toggle_window(*slmpwn_system_win);
    turn_view();
    if (held(KB_SOLAR_RESET) || di_button_held(DI_RIGHT)) {
        slmp_reset_view();
        slmpwn_planet_win->hidden = 1;
    }
    // The player clicks on the map by pressing the left button, or by releasing it at the end of a double
    // click. slmp_win_get_user_input has already dealt with presses over a window, but not with releases.
    if (di_button_pressed(DI_LEFT) || (di_double_click && !slmpwn_det_mouse_over_win())) pick();

    zoom_by_keys_and_wheel();
    if (pressed(KB_SOLAR_AUTOPILOT) && slmp_sel_body != -1 && slmp_dest_vertex != -1)
        slmpwn_show_result(hwshnv_fly_to_planet_point(hwsh_player(), slmp_sel_body, slmp_dest_vertex));
    UT_TRACE("End Get Solar Map User Input");
    return false;
}
