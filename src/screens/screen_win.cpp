#include "screens/screen_win.h"

#include "base/options.h"
#include "player/command_results.h"
#include "player/steering.h"
#include "screens/message_win.h"
#include "ui/win_build.h"

WNT_win* scwn_msg_win;

static WNT_win* scwn_window_table[2];  // drawn in the order of their depths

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
