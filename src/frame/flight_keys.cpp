#include "frame/flight_keys.h"

#include <algorithm>

#include "base/clock.h"
#include "base/options.h"
#include "device/input/di_lib.h"
#include "dock/dock.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "screens/flight/tactical.h"
#include "screens/screen_win.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "surface/fractal.h"
#include "weapons/guns/guns.h"
#include "weapons/missiles.h"

static bool held(int key) {
    return di_key_held(kb_tactical_keys[key]);
}
static bool pressed(int key) {
    return di_key_pressed(kb_tactical_keys[key]);
}

// A throttle key that has just stopped the ship is blocked for a while, so that the ship doesn't begin to fly
// in the opposite direction. `way` is 1 for the key that accelerates, -1 for the key that brakes.
static bool pushes(int key, int way) {
    return held(key) && ct_push_throttle_by_key(way, pressed(key));
}

static void work_throttle(HWSHT_ship& ship) {
    constexpr float STEP = 0.1f;  // change of the acceleration in each frame
    // In other modes something else moves the ship, such as the autopilot or the dock.
    if (ship.mode != HWSH_BY_HAND) return;
    const int direction = pushes(KB_TACTICAL_ACCELERATE, 1) - pushes(KB_TACTICAL_DECELERATE, -1);
    if (direction) {
        ship.acceleration =
            std::clamp(ship.acceleration + direction * STEP, -ship.max_acceleration, ship.max_acceleration);
        return;
    }
    // No key pushes, or the key is blocked. ct_throttle_stop is the blocked key: 1 accelerates, -1 brakes.
    // Free it if the player needs this key to stop the ship.
    const bool would_stop_ship = ship.speed * float(ct_throttle_stop) < 0;
    if (would_stop_ship) ct_throttle_stop = 0;
}

// A mouse button that was pressed in a window must not fire, not even after the window has closed. So a held
// button only fires if it also fired in the previous frame.
static bool trigger_is_pulled() {
    static uint32_t fired_in;  // the last frame in which the mouse button fired
    const bool mouse =
        di_button_pressed(DI_LEFT) || (di_button_held(DI_LEFT) && fired_in == main_frame_count - 1);
    if (mouse) fired_in = main_frame_count;
    return mouse || di_joystick_state.buttons[DI_FIRE_BUTTON];
}

static void launch_missiles(HWSHT_ship& ship) {
    for (int rack = 0; rack < HWSH_MAX_RACKS; ++rack)
        if (pressed(KB_TACTICAL_MISSILE_1 + rack)) {
            scwn_show_result(hwms_create_missile(ship, uint32_t(rack)));
            ct_command_lock = 1;  // for some frames, blocks the keys that work on almost every screen
        }
}

// For testing. These keys only work if the settings file says so; no window has this setting.
static void damage_target_by_key() {
    if (!op_user_options.destroy_key || tg_target_type != TG_SHIP) return;
    HWSHT_ship& target = hwsh_ships[tg_target_ship];
    if (!target.object) return;
    if (di_key_pressed(DI_KEY_DELETE)) hwshdm_destroy_all_components(target, nullptr);
    if (di_key_pressed(DI_KEY_INSERT)) hwshdm_damage_random_components(target, nullptr);
}

static void work_tractor_beam(HWSHT_ship& ship) {
    const bool on = pressed(KB_TACTICAL_TRACTOR_BEAM_ON), off = pressed(KB_TACTICAL_TRACTOR_BEAM_OFF);
    if (on) scwn_show_result(hwshsv_engage_tractor_beam(ship));
    if (off) hwshsv_release_salvage(ship);
    if (on || off) ct_command_lock = 1;
}

static void dock_or_land(HWSHT_ship& ship) {
    const bool low = fr_surface_active && ship.altitude <= HWSH_ATMOSPHERE;
    int result = low ? hwshld_request_landing(ship) : hwshdk_request_docking(ship);
    // If no station is in range, but the ground isn't far below, the player probably wants to land. So say
    // that the ship is too high for that.
    const bool near_ground = fr_surface_active && ship.altitude < 2 * HWSH_ATMOSPHERE;
    if (result == SC_STATION_OUT_OF_RANGE && near_ground) result = SC_TOO_HIGH;
    scwn_show_result(result);
    ct_command_lock = 1;
}

void ct_get_docked_input() {
    // Away from cities there is no dock screen. So there the player takes off with the key of the flight
    // screen.
    const KBT_key_map& key =
        sc_screen_mode == SC_LANDED ? kb_tactical_keys[KB_TACTICAL_UNDOCK] : kb_dock_keys[KB_DOCK_UNDOCK];
    if (op_options_active) return;
    if (di_key_pressed(key)) dc_undock_ship();
    // A landed ship can't jump: the key only makes the game tell the player why.
    if (hwsh_player().mode == HWSH_LANDED && pressed(KB_TACTICAL_WORMHOLE))
        scwn_show_result(gl_request_jump());
}

void ct_get_flight_input() {
    if (op_options_active) return;
    HWSHT_ship& ship = hwsh_player();
    const bool tactical = sc_screen_mode == SC_TACTICAL;  // shows the player's ship from outside
    if (pressed(KB_TACTICAL_SCANNER)) wn_toggle_window(*scwn_ship_win);
    if (pressed(KB_TACTICAL_MESSAGES)) wn_toggle_window(*scwn_msg_win);
    if (pressed(KB_TACTICAL_CONTRACTS)) wn_toggle_window(*scwn_mission_win);
    if (tactical)
        scwn_get_tactical_input();
    else
        ct_read_steering();
    if (trigger_is_pulled() && !ct_paused && ship.mode == HWSH_BY_HAND) hwgn_fire_ship_guns(ship);
    if (!ct_paused && ship.mode != HWSH_DESTROYED) {
        launch_missiles(ship);
        damage_target_by_key();
        work_tractor_beam(ship);
        // A command returns SC_SUCCESS or why it failed, and scwn_show_result shows that to the player.
        if (pressed(KB_TACTICAL_AUTOPILOT)) scwn_show_result(hwshnv_auto_pilot_request(ship));
        if (!tactical && pressed(KB_TACTICAL_GAIN_ALTITUDE)) hwshnv_avoid_planet(ship);
        if (pressed(KB_TACTICAL_DOCK)) dock_or_land(ship);
        if (pressed(KB_TACTICAL_UNDOCK)) dc_undock_ship();
        if (pressed(KB_TACTICAL_WORMHOLE)) {
            scwn_show_result(gl_request_jump());
            ct_command_lock = 1;
        }
        work_throttle(ship);
    }
    tgls_select_next_target();  // if the player presses one of the keys for this
}
