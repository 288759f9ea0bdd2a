#include "options/options_win.h"

#include "base/options.h"
#include "base/utility.h"
#include "player/steering.h"
#include "ui/language.h"
#include "ui/win_build.h"

static WNT_win *op_main_win, *op_input_win, *op_error_win;
static WNT_win* op_options_windows[3];  // drawn in the order of their depths

static void close_options() {
    op_options_active = 0;
    ct_key_turn = 0;  // a turn that began before must not go on
}

void op_toggle_options() {
    if (op_options_active)
        close_options();
    else
        op_options_active = 1;
}

// ---- the main menu
void (*op_restart_game)();

static void restart_game() {
    close_options();
    op_restart_game();
}

static void quit() {
    UT_ERROR("SHUTTING DOWN >-----------------------------------------");
    op_quit_request = 1;
}

// An entry shows its window or does something. Each keeps its number for good: it is that of its control.
static const struct Entry {
    int number;
    const char* caption;
    int x, y;
    WNT_kind kind;
    WNT_win** window;
    void (*action)();
} ENTRIES[] = {
    {5, "INPUT", 90, 140, WN_BUTTON, &op_input_win, nullptr},
    {11, "RESTART GAME", 240, 180, WN_BUTTON, nullptr, restart_game},
    {12, "QUIT", 240, 200, WN_PUSH_BUTTON, nullptr, quit},
    {13, "RESUME", 90, 240, WN_PUSH_BUTTON, nullptr, close_options},
};

static void op_main_win_cb(int, int component) {
    for (const Entry& entry : ENTRIES) {
        if (entry.number != component) continue;
        if (entry.action) return entry.action();
        WNT_win& win = **entry.window;
        win.x = op_main_win->x + 20;
        win.y = op_main_win->y + 20;
        wn_show_window(win);
    }
}

static void op_init_main_window(WNT_win& win) {
    wn_set_window(win, "OPTIONS", {20, 20, 390, 330}, {80, 50});
    WNT_pane& pane = wn_add_components(win, 0, {20, 20, 330, 270}, WN_FRAMED, op_main_win_cb);
    for (const Entry& entry : ENTRIES) {
        WNT_component& c = wn_add_button(pane, entry.number, entry.caption, entry.x, entry.y, 140);
        c.kind = entry.kind;
        c.anchor = WN_CENTRE;
    }
}

// ---- all windows
void op_init() {
    op_main_win = wn_new_window("op_main_win");
    op_input_win = wn_new_window("op_input_win");
    op_error_win = wn_new_window("op_error_win");
    op_init_main_window(*op_main_win);
    op_create_input_window(*op_input_win);
    wn_set_error_window(*op_error_win);
    op_options_windows[0] = op_main_win;
    op_options_windows[1] = op_input_win;
    op_options_windows[2] = op_error_win;
    wn_link_windows(op_options_windows, int(std::size(op_options_windows)));
}

void op_draw_options() {
    wn_draw_window_table(op_options_windows, int(std::size(op_options_windows)));
}

void op_get_user_input() {
    wn_table_get_user_input(op_options_windows, int(std::size(op_options_windows)));
}

void op_show_error(const char* message) {
    wn_show_error(*op_error_win, ln_text(message));
}
