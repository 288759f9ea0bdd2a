#include "frame/controls.h"

#include "base/options.h"
#include "base/utility.h"
#include "designers/designers.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "dock/dock.h"
#include "frame/flight_keys.h"
#include "frame/recording.h"
#include "options/options_win.h"
#include "options/saves/save.h"
#include "player/command_results.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "screens/information/info.h"
#include "screens/screen.h"
#include "screens/screen_win.h"
#include "screens/title.h"
#include "ships/hw_ship.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_win.h"
#include "ui/help.h"
#include "ui/win.h"

// Returns true if this input must not also trigger the keys that work on every screen.
static bool call_screen() {
    switch (sc_screen_mode) {
        case SC_FLIGHT:
        case SC_TACTICAL:
            if (scwn_win_get_user_input()) return true;  // a click in a window must not fire the guns
            ct_get_flight_input();
            return false;
        case SC_DOCKED:
        case SC_LANDED_AT_CITY:
            if (dc_get_user_input()) return true;
            [[fallthrough]];
        case SC_LANDED:
            if (scwn_win_get_user_input()) return true;
            ct_get_docked_input();
            return false;
        case SC_SHIP_INFORMATION:
        case SC_TARGET_INFORMATION: return in_get_user_input();
        case SC_TITLE:
            if (!op_options_active && di_key_pressed(DI_KEY_SPACE)) scin_start_game();
            return false;
        case SC_SOLAR_MAP: return !op_options_active && slmp_get_user_input();
        case SC_GALACTIC_MAP: return !op_options_active && gl_get_user_input();
        case SC_SYSTEM_EDITOR: return !op_options_active && gl_get_edit_user_input();
        default: return ds_get_user_input();  // the designers
    }
}

// If the screen `mode` is shown already, its key leads back to the screen of the player's ship (flight,
// docked or landed). Returns true if the screen was opened: the caller then has to set it up.
static bool open_or_close_screen(int key, uint32_t mode) {
    if (!di_key_pressed(kb_main_keys[key])) return false;
    const bool opens = sc_screen_mode != mode;
    sc_screen_mode = opens ? mode : sc_det_docked_screen_mode();
    ct_command_lock = 1;
    return opens;
}

// A lost game isn't saved, because loading it would only show GAME OVER.
static void save_game() {
    const bool lost = hwsh_player().mode == HWSH_DESTROYED;
    if (lost || sv_save_game(SV_BY_PLAYER) != 0)
        sc_show_error_everywhere(scwn_error_texts[SC_GAME_NOT_SAVED]);
}

static void ct_get_hot_keys() {
    constexpr int PLAYER_SLOT = 0;
    if (sc_screen_mode == SC_TITLE) return;
    if (open_or_close_screen(KB_MAIN_SOLAR_MAP, SC_SOLAR_MAP)) slmp_init_solar_system_map();
    if (open_or_close_screen(KB_MAIN_GALACTIC_MAP, SC_GALACTIC_MAP)) gl_init_galactic_map();
    if (open_or_close_screen(KB_MAIN_SYSTEM_EDITOR, SC_SYSTEM_EDITOR)) gl_open_system_editor();
    if (open_or_close_screen(KB_MAIN_SHIP_STATUS, SC_SHIP_INFORMATION)) in_show_ship(PLAYER_SLOT);
    if (hwsh_ships[tg_target_ship].object &&  // the targeted ship still exists
        open_or_close_screen(KB_MAIN_TARGET_STATUS, SC_TARGET_INFORMATION))
        in_show_ship(tg_target_ship);
    open_or_close_screen(KB_MAIN_TACTICAL, SC_TACTICAL);
    ds_get_hot_keys();  // handles the keys that open design screens, such as the ship designer
    if (di_key_pressed(kb_main_keys[KB_MAIN_SAVE_GAME])) save_game();
    if (di_key_pressed(kb_main_keys[KB_MAIN_PAUSE])) ct_paused = !ct_paused;
}

// In flight, holding the right mouse button switches between steering and moving the pointer. No window may
// use the press, or the window would ignore clicks with the left button until the right button is released.
static bool presses_right_button_in_flight() {
    return sc_screen_mode == SC_FLIGHT && di_button_pressed(DI_RIGHT) && !wn_busy_win;
}

static void handle_common_keys() {
    if (di_key_pressed(kb_tactical_keys[KB_TACTICAL_OBSERVATION_CAMERA])) {
        scwn_toggle_observation_camera();
        ct_command_lock = 1;
    }
    ct_get_hot_keys();
    if (di_key_pressed(kb_main_keys[KB_MAIN_HELP])) hl_help_shown = !hl_help_shown;
    if (di_key_pressed(DI_KEY_ESCAPE)) op_toggle_options();
}

// Some commands set ct_command_lock to 1, which blocks the keys that work on almost every screen for some
// frames.
static void age_command_lock() {
    constexpr int FRAMES = 4;  // the frame of the command, and the next 3
    if (ct_command_lock && ++ct_command_lock > FRAMES) ct_command_lock = 0;
}

bool get_user_input() {
    UT_PERF("get_user_input");
    di_read_devices();
    rec_write_frame();  // if the game is being recorded, writes this input to the file
    ct_read_pointer();
    wn_filter_double_click();
    wn_take_keys();       // while the player is typing into a text field, nothing else gets the keys
    ct_start_steering();  // sets the steering to 0, then reads the keys that turn the ship
    // A click in the help window must not fire a gun behind it. But in flight the help ignores presses of
    // the right button, as the windows there do.
    const bool used_by_help = hl_help_shown && !presses_right_button_in_flight() && hl_get_user_input();
    const bool used_by_screen = !used_by_help && call_screen();
    // The help uses only the mouse, so the common keys work beside it. They don't work in the first frames
    // after some commands (ct_command_lock), or while the player moves a window or types into it
    // (wn_busy_win).
    if (!used_by_screen && !ct_command_lock && !wn_busy_win) handle_common_keys();
    if (op_options_active && !used_by_help) op_get_user_input();  // help and menu can both be open
    age_command_lock();
    return used_by_screen;
}
