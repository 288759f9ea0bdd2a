#include "screens/screen_win.h"

#include "base/options.h"
#include "player/steering.h"
#include "screens/message_win.h"
#include "ui/language.h"
#include "ui/win_build.h"

WNT_win* scwn_msg_win;
int32_t scwn_rear_view, scwn_rem_view_angle;

static WNT_win* scwn_error_win;
static WNT_win* scwn_window_table[2];  // drawn in the order of their depths

const char* const scwn_error_texts[SC_RESULTS] = {
    "SUCCESS",
    "Space Station is out of Range",
    "Too Close to Space Station infra structure",
    "No free docking ports available",
    "Unable to Request Docking",
    "Unable to Request Landing",
    "Velocity to high to Land",
    "Not within Planetary Atmosphere",
    "Altitude too high",
    "Unsuitable terrain",
    "Ground not level",
    "Polygons Exhausted",
    "Missiles Exhausted",
    "Illegal Missile Magazine",
    "Missile Magazine Empty",
    "Salvage field currently in use",
    "Nothing nearby to Salvage",
    "Salvage object is too large",
    "Missed Salvage",
    "No Target",
    "Landing Gear Damaged",
    "Insufficient Fuel to reach destination",
    "Destination out of range \n\nMax distance 8 Parsecs",
    "Cannot afford to remove & repair weapon",
    "You have not attained sufficient rank",
    "You must clear your criminal record",
    "Cannot afford to pay fines",
    "FAILED TO OPEN SYSTEM FILE",
    "FAILED TO CLOSE SYSTEM FILE",
    "Unable to Find Spacecraft",
    "FAILED TO SAVE GAME",
    "Cannot undock. Cargo capacity exceeded",
    "You have accepted too many Contracts",
    "Salvage Release",
    "Cannot open Wormhole whilst Landed",
    "Cannot open Wormhole whilst Docked",
};

static void scwn_msg_win_cb(int pane, int component) {
    mg_msg_win_cb(*scwn_msg_win, pane, component);
}

void scwn_window_init() {
    scwn_error_win = wn_new_window("scwn_error_win");
    scwn_msg_win = wn_new_window("scwn_msg_win");
    wn_set_error_window(*scwn_error_win);
    mg_create_msg_win(*scwn_msg_win, scwn_msg_win_cb);
    scwn_msg_win->close_box = scwn_msg_win->hidden = 1;
    scwn_window_table[0] = scwn_error_win;
    scwn_window_table[1] = scwn_msg_win;
    wn_link_windows(scwn_window_table, int(std::size(scwn_window_table)));
}

void scwn_draw_screen_win() {
    if (op_options_active) return;
    wn_draw_window_table(scwn_window_table, int(std::size(scwn_window_table)));
}

bool scwn_win_get_user_input() {
    if (op_options_active || !ct_mouse_steer_off) return false;
    return wn_table_get_user_input(scwn_window_table, int(std::size(scwn_window_table)));
}

void scwn_show_error(const char* message) {
    wn_show_error(*scwn_error_win, ln_text(message));
}

void scwn_show_result(int result) {
    if (result != SC_SUCCESS) scwn_show_error(scwn_error_texts[result]);
}
