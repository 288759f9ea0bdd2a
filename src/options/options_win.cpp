#include "options/options_win.h"

#include "base/options.h"
#include "base/utility.h"
#include "options/diagnostics.h"
#include "options/options_local.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "screens/title.h"
#include "ui/language.h"

WNT_win *op_main_win, *op_video_win, *op_diag_win, *op_wind_win, *op_music_win, *op_sound_win, *op_input_win,
    *op_keyboard_win, *op_load_win, *op_recycle_win, *op_ship_win, *op_error_win, *op_pref_win;

static void close_options() {
    op_options_active = 0;
    ct_key_turn = 0;  // if the player still holds a turn key, the turn begins slowly again
}

void op_toggle_options() {
    if (op_options_active) {
        close_options();
    } else {
        op_options_active = 1;
        wn_raise_windows(*op_main_win);  // in front of windows that were left open
    }
    // The windows with these lists may be open, and games may have been saved while the menu was closed.
    opld_update_load_list();
    opld_update_recycle_list();
}

// ---- the entries of the options menu
void (*op_restart_game)();

static void restart_game() {
    close_options();
    if (sc_screen_mode == SC_TITLE)
        scin_start_game();  // the world behind the title is that of a new game
    else
        op_restart_game();
}

static void quit() {
    UT_ERROR("SHUTTING DOWN >-----------------------------------------");  // only notes the time in the log
    op_quit_request = 1;
}

static void refresh_report() {
    op_det_diagnostics(OP_WITH_LISTS);
}

// The entries of the menu. Each calls `action`, then opens `window`; either may be null.
// clang-format off
namespace {
static const struct Entry {
    OPT_menu_entry number;
    const char* caption;
    int x, y;
    WNT_kind kind;
    void (*action)();
    WNT_win** window;
} ENTRIES[] = {
    {OP_MENU_VIDEO,       "VIDEO",              90,  40, WN_BUTTON,      nullptr,                  &op_video_win},
    {OP_MENU_WINDOWS,     "WINDOWS",            90,  60, WN_BUTTON,      nullptr,                  &op_wind_win},
    {OP_MENU_DIAGNOSTICS, "DIAGNOSTICS",        90,  80, WN_BUTTON,      refresh_report,           &op_diag_win},
    {OP_MENU_MUSIC,       "MUSIC",              90, 100, WN_BUTTON,      nullptr,                  &op_music_win},
    {OP_MENU_SOUND,       "SOUND EFFECTS",      90, 120, WN_BUTTON,      nullptr,                  &op_sound_win},
    {OP_MENU_INPUT,       "INPUT",              90, 140, WN_BUTTON,      nullptr,                  &op_input_win},
    {OP_MENU_KEYBOARD,    "KEYBOARD MAPPINGS",  90, 160, WN_BUTTON,      nullptr,                  &op_keyboard_win},
    {OP_MENU_SKIN,        "SPACECRAFT SKIN",    90, 180, WN_BUTTON,      opus_create_skin_list,    &op_ship_win},
    {OP_MENU_PREFERENCES, "PREFERENCES",        90, 200, WN_BUTTON,      nullptr,                  &op_pref_win},
    {OP_MENU_LOAD_GAME,   "LOAD GAME",         240,  40, WN_BUTTON,      opld_update_load_list,    &op_load_win},
    {OP_MENU_RECYCLE_BIN, "RECYCLE BIN",       240,  60, WN_BUTTON,      opld_update_recycle_list, &op_recycle_win},
    {OP_MENU_RESTART,     "RESTART GAME",      240, 180, WN_BUTTON,      restart_game,             nullptr},
    {OP_MENU_QUIT,        "QUIT",              240, 200, WN_PUSH_BUTTON, quit,                     nullptr},
    {OP_MENU_RESUME,      "RESUME",             90, 240, WN_PUSH_BUTTON, close_options,            nullptr},
};
}  // namespace
// clang-format on

static void raise_beside_menu(WNT_win& win) {
    win.x = op_main_win->x + 20;
    win.y = op_main_win->y + 20;
    wn_fit_window(win);
    wn_show_window(win);
}

static void op_main_win_cb(int, int component) {
    for (const Entry& entry : ENTRIES) {
        if (entry.number != component) continue;
        if (entry.action) entry.action();
        if (entry.window) raise_beside_menu(**entry.window);
    }
}

static void op_init_main_window() {
    wn_set_window(*op_main_win, "OPTIONS", {20, 20, 390, 330}, WN_LEAST_SIZE);
    WNT_pane& pane = wn_add_components(*op_main_win, 0, {20, 20, 330, 270}, WN_FRAMED, op_main_win_cb);
    for (const Entry& entry : ENTRIES) {
        WNT_component& c = wn_add_button(pane, entry.number, entry.caption, entry.x, entry.y, 140);
        c.kind = entry.kind;
        c.anchor = WN_CENTRE;
    }
}

static void op_create_error_window() {
    wn_set_error_window(*op_error_win);
}

void op_show_error(const char* message) {
    wn_show_error(*op_error_win, ln_text(message));
}

void op_check_save(int failed) {
    if (failed) op_show_error("The settings could not be saved.\nerror_fl.txt tells why.");
}

// ---- all windows
// clang-format off
static const struct {
    WNT_win*& win;
    const char* label;
    void (*create)();
} WINDOWS[] = {
    {op_main_win,     "op_main_win",     op_init_main_window},
    {op_video_win,    "op_video_win",    op_create_video_window},
    {op_diag_win,     "op_diag_win",     op_create_diag_window},
    {op_wind_win,     "op_wind_win",     op_create_windows_window},
    {op_music_win,    "op_music_win",    op_create_music_window},
    {op_sound_win,    "op_sound_win",    opsx_create_sound_window},
    {op_input_win,    "op_input_win",    op_create_input_window},
    {op_keyboard_win, "op_keyboard_win", op_create_keyboard_window},
    {op_load_win,     "op_load_win",     opld_create_load_window},
    {op_recycle_win,  "op_recycle_win",  opld_create_recycle_window},
    {op_ship_win,     "op_ship_win",     opus_create_ship_window},
    {op_error_win,    "op_error_win",    op_create_error_window},
    {op_pref_win,     "op_pref_win",     op_create_pref_window},
};
// clang-format on
static constexpr int WINDOW_COUNT = int(std::size(WINDOWS));
static WNT_win* op_options_windows[WINDOW_COUNT];  // all windows; drawing sorts them from back to front

static int32_t op_lang_applied;  // the value of op_lang_selected that apply_language has used last

void op_init() {
    for (int i = 0; i < WINDOW_COUNT; ++i) {
        WNT_win& win = *(op_options_windows[i] = WINDOWS[i].win = wn_new_window(WINDOWS[i].label));
        WINDOWS[i].create();
        if (&win != op_main_win) win.close_box = win.hidden = 1;  // hidden until the player opens it
        // Rolled-up windows stand in a column.
        win.rolled_up_x = 20;
        win.rolled_up_y = 20 + 20 * i;
    }
    wn_link_windows(op_options_windows, WINDOW_COUNT);
    op_lang_applied = 0;
}

void op_draw_options() {
    op_update_music_playing();
    op_update_input_devices();
    wn_set_caption(op_main_win->panes[0].components[OP_MENU_RESTART],
                   sc_screen_mode == SC_TITLE ? "BEGIN GAME" : "RESTART GAME");
    wn_draw_window_table(op_options_windows, WINDOW_COUNT);
    // If the player has changed a colour, the callback of the window WINDOWS OPTIONS has done this already.
    // So only the top bytes of the colours can still change, when the menu is first drawn.
    op_pack_window_colours();
}

// At present no control changes op_lang_selected. So this function runs at most once, when the menu first
// gets input, and only loads the pack again that ln_init has loaded at start-up.
static void apply_language() {
    char* name = op_user_options.language;
    ut_copy_text(name, sizeof op_user_options.language,
                 op_lang_selected == 0 ? "" : ln_pack_names[op_lang_selected]);
    lnld_load_language_pack(name);
    op_lang_applied = op_lang_selected;
}

void op_get_user_input() {
    wn_table_get_user_input(op_options_windows, WINDOW_COUNT);
    // wn_busy_win: the player is still using a control
    if (!wn_busy_win && op_lang_applied != op_lang_selected) apply_language();
}
