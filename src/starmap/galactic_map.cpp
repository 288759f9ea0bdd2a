#include "starmap/galactic_map.h"

#include <algorithm>
#include <cmath>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/pointer.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "ships/hw_ship.h"
#include "starmap/galactic_map_local.h"
#include "starmap/galaxy_edit_win.h"
#include "starmap/galaxy_win.h"
#include "ui/win_util.h"

int gl_sel_star = -1, gl_hover_star = -1;
MTT_vector gl_cam_pos;
int32_t gl_cam_pitch, gl_cam_yaw;
float gl_cam_dist = GL_START_DISTANCE;

// ---- the view

int32_t gl_lock_system, gl_v_offset, gl_snap_to_star, gl_show_labels;
float gl_scan_radius;
static float reserved;  // has no effect; saved again as it was loaded

void gl_reset_map_view() {
    gl_load_map_view({.lock_system = 1,
                      .v_offset = 0,
                      .scan_radius = 5,
                      .reserved = 1,
                      .snap_to_star = 0,
                      .show_labels = 0});
}

void gl_save_map_view(GLT_map_view& view) {
    view = {gl_lock_system, gl_v_offset, gl_scan_radius, reserved, gl_snap_to_star, gl_show_labels};
}

void gl_load_map_view(const GLT_map_view& view) {
    gl_lock_system = view.lock_system != 0;
    gl_v_offset = std::clamp(view.v_offset, -400, 400);
    gl_scan_radius = view.scan_radius >= 1 ? std::min(view.scan_radius, 8.0f) : 1;  // 1 also replaces NaN
    reserved = view.reserved;
    gl_snap_to_star = view.snap_to_star != 0;
    gl_show_labels = view.show_labels != 0;
}

void gl_create_map() {
    gl_reset_map_view();
    gl_create_scan_display();
    glwn_window_init();
    gledwn_window_init();
}

// The map and the system editor each have a window that shows a star's system.
static WNT_win& system_win() {
    return sc_screen_mode == SC_SYSTEM_EDITOR ? *gledwn_system_win : *glwn_system_win;
}

static void load_system(int star) {
    (sc_screen_mode == SC_SYSTEM_EDITOR ? gledwn_load_planet_system : glwn_load_planet_system)(star);
}

bool gl_det_mouse_over_win() {
    // system_win is the first in the list of all windows of the open screen.
    return wnut_det_mouse_over_windows(system_win(), ct_cursor_x, ct_cursor_y);
}

void gl_look_at_star(int star) {
    const GLT_galaxy_db& s = gl_galaxy_db[star];
    gl_cam_dist = GL_START_DISTANCE;
    gl_cam_pos = {s.x, s.y - 6, s.z - 12};  // above and behind the star: y points down
    gl_cam_pitch = 30'000;                  // looks down, so that the star is near the middle of the picture
    gl_cam_yaw = 0;
}

static int found_star = -1;  // the star that the player has searched for, -1 none

void gl_init_galactic_map() {
    UT_TRACE("Initiating Galactic Map");
    gl_sel_star = found_star = -1;
    gl_look_at_star(sl_cur_star_id);
    load_system(sl_cur_star_id);
}

void gl_select_star(int star) {
    gl_sel_star = star;
    if (star != found_star) found_star = -1;
    gl_cam_dist = GL_START_DISTANCE;
    if (star != -1) return load_system(star);
    // Without a chosen star, the map shows the current system. But in the system editor, the system that the
    // player is changing stays.
    if (sc_screen_mode != SC_SYSTEM_EDITOR) load_system(sl_cur_star_id);
    system_win().hidden = 1;  // load_system may have opened it
}

void gl_show_found_star(int star) {
    found_star = star;
    gl_select_star(star);
    gl_look_at_star(star);
}

void gl_open_system_editor() {
    const int changed = gledwn_det_changed_star();
    if (changed == -1 || changed == sl_cur_star_id) return gl_init_galactic_map();
    gl_show_found_star(changed);
}

int gl_det_circled_star() {
    return gl_sel_star != -1 && (gl_snap_to_star || gl_sel_star == found_star) ? gl_sel_star : sl_cur_star_id;
}

// ---- the jump

constexpr float GL_JUMP_RANGE = 8;  // parsecs

// Tons of Deuterium: larger ships need more.
static double fuel_for_a_parsec() {
    return sqrt(std::max(hwsh_player().ship.cargo_capacity, 0) / 10.0);
}

int gl_det_jump_fuel(int star) {
    if (op_user_options.free_jumps) return 0;
    return int(ceil(fuel_for_a_parsec() * double(gldb_det_star_distance(sl_cur_star_id, star))));
}

float gl_det_fuel_range() {
    const double needed = fuel_for_a_parsec();
    if (needed <= 0) return 0;
    return float(std::min(hwsh_player().commodities[EC_DEUTERIUM] / needed, double(GL_JUMP_RANGE)));
}

int gl_request_jump() {
    HWSHT_ship& ship = hwsh_player();
    if (ship.mode == HWSH_LANDED || ship.mode == HWSH_LANDED_AT_CITY) return SC_WORMHOLE_WHILE_LANDED;
    if (ship.mode == HWSH_DOCKED) return SC_WORMHOLE_WHILE_DOCKED;
    // A ship that is jumping already must not pay for the fuel again, and a destroyed ship can't jump.
    // Nothing happens then, but the player needs no error message.
    if (ship.mode == HWSH_JUMPING_OUT || ship.mode == HWSH_DESTROYED) return SC_SUCCESS;
    if (gl_sel_star == -1) return SC_NO_TARGET;

    const int fuel = gl_det_jump_fuel(gl_sel_star);
    constexpr int NO_LIMIT = 1;  // with this value of free_jumps, the ship can jump over any distance
    if (gldb_det_star_distance(sl_cur_star_id, gl_sel_star) > GL_JUMP_RANGE &&
        op_user_options.free_jumps != NO_LIMIT)
        return SC_OUT_OF_RANGE;
    if (ship.commodities[EC_DEUTERIUM] < fuel) return SC_NO_FUEL;
    ship.commodities[EC_DEUTERIUM] -= fuel;
    sl_jump_fuel_paid = fuel;
    sl_dest_star_id = gl_sel_star;
    ship.mode = HWSH_JUMPING_OUT;           // hwshmv_jump_out carries out the jump, tick by tick
    ship.mode_ticks = ship.mode_limit = 0;  // clears the times of the previous mode
    ship.attack_phase = 0;                  // the ship attacks nobody any more
    return SC_SUCCESS;
}
