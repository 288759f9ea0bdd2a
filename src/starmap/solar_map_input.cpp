#include <algorithm>

#include "base/clock.h"
#include "base/options.h"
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

static void turn(int32_t pitch, int32_t yaw) {
    constexpr int32_t HIGHEST = 89'500;
    slmp_cam_pitch = std::clamp(slmp_cam_pitch + pitch, 0, HIGHEST);
    slmp_cam_yaw = mt_wrap_angle(slmp_cam_yaw + yaw);
}

static void turn_view() {
    constexpr int32_t STEP = 3'000, PIXEL = 1'000;
    turn(STEP * (held(KB_SOLAR_ROTATE_DOWN) - held(KB_SOLAR_ROTATE_UP)),
         STEP * (held(KB_SOLAR_ROTATE_CLOCKWISE) - held(KB_SOLAR_ROTATE_ANTICLOCKWISE)));
    if (di_button_held(DI_MIDDLE))
        turn(PIXEL * (ct_cursor_y - ct_prev_cursor_y), PIXEL * (ct_cursor_x - ct_prev_cursor_x));
}

// ---- zooming. What counts is how large the body in the middle looks: the chosen one, else the sun.

// Its smallest and largest radius, in pixels. The keys lead away from the sun until the whole system shows.
static constexpr float SMALLEST = 10;
static float det_smallest() {
    return slmp_sel_body == -1 ? 0 : SMALLEST;
}
static float det_largest() {
    return float(d3d_screen_height / 3);
}

static float det_radius() {
    return slmp_det_radius(slmp_objects[std::max(slmp_sel_body, 0)]);
}
static float det_pixels() {
    return det_radius() / slmp_view_dist * slmp_focal_length;
}

// Brings the camera to where the body has that radius, in pixels.
static void zoom_to(float pixels) {
    const float distance = pixels > 0 ? det_radius() / pixels * slmp_focal_length : slmp_max_view_dist;
    slmp_view_dist = std::min(distance, slmp_max_view_dist);
}

static void zoom(float by, float smallest) {
    if (by == 0 || det_radius() == 0) return;
    const float pixels = det_pixels();
    if (by > 0)
        zoom_to(std::min(pixels + by, det_largest()));
    else
        zoom_to(std::max(pixels + by, std::min(smallest, pixels)));
}

// ---- choosing

void slmp_set_target_planet(int body) {
    tg_target_planet = body;
}

// Whoever has a body or a place on it as his target gets the new one; other targets stay.
static void target_body(int body) {
    const bool on_body =
        tg_target_type == TG_PLANET || tg_target_type == TG_CITY || tg_target_type == TG_TOWN;
    if (on_body && tg_target_planet != body) tg_set_target(TG_PLANET, pl_planets[body].object);
    slmp_set_target_planet(body);
}

void slmp_request_picture(int body) {
    for (const PLNRT_near_planet& near : plnr_near_planets)
        if (near.body == body && !near.on_map) return;
    plnr_show_on_map(pl_planets[body]);
}

void slmp_select_body(int body) {
    if (body < 0 || body >= pl_planet_count || slmp_det_radius(slmp_objects[body]) == 0) return;
    target_body(body);
    slmp_dest_vertex = -1;
    slmp_sel_body = slmp_snap_to_planet ? body : -1;
    slmp_focus = slmp_snap_to_planet ? slmp_objects[body].object.position : MTT_vector{};
    const float pixels = det_pixels(), fitting = std::clamp(pixels, det_smallest(), det_largest());
    if (fitting != pixels) zoom_to(fitting);
    slmp_request_picture(body);
}

// The first half of a double click moves the view, and the second one may then lie on another body.
static bool completes_double_click() {
    static uint32_t last_press;
    static int32_t last_x, last_y;
    const bool again = main_frame_ms - last_press < uint32_t(op_input_options.double_click_time) &&
                       ct_cursor_x == last_x && ct_cursor_y == last_y;
    if (di_button_pressed(DI_LEFT)) {
        last_press = main_frame_ms;
        last_x = ct_cursor_x;
        last_y = ct_cursor_y;
    }
    return again || di_double_click;
}

static void pick() {
    const SLMPT_object* const body = completes_double_click() ? nullptr : slmp_find_object();
    if (body && body->slot != slmp_sel_body)
        slmp_select_body(body->slot);
    else if (const int place = slmp_find_place(); place != -1)
        slmp_dest_vertex = place;
    if (!slmp_dbl_click_details || di_double_click) slmpwn_show_body(tg_target_planet);
}

// ---- a frame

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
    if (di_button_pressed(DI_LEFT) || (di_double_click && !slmpwn_det_mouse_over_win())) pick();

    constexpr float STEP = 3;                                                 // pixels a frame
    const int wheel = slmpwn_det_mouse_over_win() ? 0 : ct_det_wheel_step();  // it scrolls windows
    zoom(STEP * float(held(KB_SOLAR_ZOOM_IN) - held(KB_SOLAR_ZOOM_OUT)), det_smallest());
    zoom(0.1f * float(wheel), SMALLEST);
    if (pressed(KB_SOLAR_AUTOPILOT) && slmp_sel_body != -1 && slmp_dest_vertex != -1)
        hwshnv_fly_to_planet_point(hwsh_player(), slmp_sel_body, slmp_dest_vertex);
    UT_TRACE("End Get Solar Map User Input");
    return false;
}
