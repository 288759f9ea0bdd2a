#include "screens/screen_win.h"

#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "screens/flight/flight_local.h"
#include "screens/flight/marks.h"
#include "screens/flight/radar.h"
#include "screens/message_win.h"
#include "screens/mission_win.h"
#include "screens/scanner/scanner.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

WNT_win *scwn_rem_view_win, *scwn_target_win, *scwn_radar_win, *scwn_status_win, *scwn_cmd_win,
    *scwn_salvage_win, *scwn_weapons_win, *scwn_ship_win, *scwn_msg_win, *scwn_mission_win;

static void create_error_win() {
    wn_set_error_window(*scwn_error_win);
}

static void create_ship_win() {
    lr_create_scanner_page(*scwn_ship_win);
}

static void create_msg_win() {
    mg_create_msg_win(*scwn_msg_win, [](int pane, int slot) { mg_msg_win_cb(*scwn_msg_win, pane, slot); });
    scwn_msg_win->close_box = scwn_msg_win->hidden = 1;
}

static void create_mission_win() {
    miwn_create_contracts_win(*scwn_mission_win, [](int pane, int slot) {
        miwn_win_get_user_input(*scwn_mission_win, pane, slot);
    });
    scwn_mission_win->close_box = scwn_mission_win->hidden = 1;
}

// clang-format off
static const struct {
    WNT_win*& win;
    const char* label;
    void (*create)();
} WINDOWS[] = {
    {scwn_rem_view_win, "scwn_rem_view_win", scwn_create_rem_view_win},
    {scwn_target_win,   "scwn_target_win",   scwn_create_target_win},
    {scwn_radar_win,    "scwn_radar_win",    rd_create_radar_win},
    {scwn_status_win,   "scwn_status_win",   scwn_create_status_win},
    {scwn_cmd_win,      "scwn_cmd_win",      scwn_create_cmd_win},
    {scwn_error_win,    "scwn_error_win",    create_error_win},
    {scwn_salvage_win,  "scwn_salvage_win",  scwn_create_salvage_win},
    {scwn_ship_win,     "scwn_ship_win",     create_ship_win},
    {scwn_msg_win,      "scwn_msg_win",      create_msg_win},
    {scwn_mission_win,  "scwn_mission_win",  create_mission_win},
    {scwn_weapons_win,  "scwn_weapons_win",  scwn_create_weapons_win},
};
// clang-format on
static constexpr int WINDOW_COUNT = int(std::size(WINDOWS));
// The windows of the flight screen, in the order in which they are drawn: from back to front
static WNT_win* scwn_window_table[WINDOW_COUNT];

void scwn_window_init() {
    for (int i = 0; i < WINDOW_COUNT; ++i) {
        scwn_window_table[i] = WINDOWS[i].win = wn_new_window(WINDOWS[i].label);
        WINDOWS[i].create();
    }
    wn_link_windows(scwn_window_table, WINDOW_COUNT);
}

// The places of the other windows don't depend on the size of the picture.
void scwn_lay_out_windows() {
    scwn_create_rem_view_win();
    scwn_create_target_win();
    rd_create_radar_win();
    scwn_create_status_win();
    scwn_create_weapons_win();
}

void scwn_draw_screen_win() {
    if (op_options_active) return;
    UT_TRACE("Start drawing screen window");
    scwn_draw_marks();

    const bool docked = sc_screen_mode == SC_DOCKED || sc_screen_mode == SC_LANDED_AT_CITY;
    TGT_place unused;
    scwn_target_win->hidden = !tg_check_target(unused) || docked;
    scwn_status_win->hidden = scwn_radar_win->hidden = scwn_weapons_win->hidden = docked;
    if (docked) scwn_salvage_win->hidden = 1;  // stays closed when the ship flies again
    for (WNT_win* win : scwn_window_table)
        if (docked && !win->hidden) wn_keep_below_bar(*win);  // below the menu bar of the dock's screen
    scwn_cmd_win->hidden = sc_screen_mode != SC_TACTICAL;
    if (!scwn_cmd_win->hidden) tccmwn_update_win();
    scwn_update_rem_view_win();
    scwn_update_status_win();
    scwn_update_weapons_win();
    rd_create_aggressor_list();

    wn_draw_window_table(scwn_window_table, WINDOW_COUNT);
    UT_TRACE("Finished Drawing windows");
    lr_select_object(*scwn_ship_win);  // brings the scanner's list and its selection up to date
    UT_TRACE("Finished selecting LR object");
    UT_TRACE("End drawing screen window");
}

bool scwn_win_get_user_input() {
    if (op_options_active || !ct_mouse_steer_off) return false;
    // The right button switches between steering and pointing, also over a window. A window that took this
    // press would ignore the left button until the right button is released. But a window that the player is
    // already using (wn_busy_win) still gets its input.
    if (di_button_pressed(DI_RIGHT) && !wn_busy_win) return false;
    if (wn_table_get_user_input(scwn_window_table, WINDOW_COUNT)) return true;
    if (di_button_held(DI_LEFT)) scwn_select_target();
    return false;
}

bool scwn_det_mouse_over_win() {
    // The windows are linked to each other, so the first leads to all of them.
    return wnut_det_mouse_over_windows(*WINDOWS[0].win, ct_cursor_x, ct_cursor_y);
}

void scwn_draw_reading(const char* word, const char* value, uint32_t colour, int x, int y, int right) {
    rndd_draw_text(ln_text(word), colour, x, y);
    rndd_draw_text(value, colour, std::min(x + 60, right - int(strlen(value)) * wn_char_width), y);
}
