#include "starmap/solar_map_win.h"

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "player/command_results.h"
#include "screens/message_win.h"
#include "screens/mission_win.h"
#include "screens/scanner/scanner.h"
#include "starmap/body_view.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"
#include "starmap/star_labels.h"
#include "starmap/star_panels.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

WNT_win *slmpwn_system_win, *slmpwn_planet_win, *slmpwn_option_win, *slmpwn_error_win, *slmpwn_ship_win,
    *slmpwn_msg_win, *slmpwn_mission_win, *slmpwn_menubar_win;
static WNT_win* slmpwn_windows[8];  // these eight windows; drawing sorts them from back to front

bool slmpwn_clicked;

// ---- the window CURRENT SYSTEM

static char slmpwn_system_text[GLIN_BLOCK];
static int hovered_body = -1;  // the body whose small picture is under the mouse pointer, -1 none

static void slmpwn_system_win_da_cb(WNT_pane&, int x, int y) {
    constexpr MTT_vector LIGHT = {};  // at the camera
    const int body = gl_draw_body_strip(pl_planets, pl_planet_count, sl_suns->colour, LIGHT, x, y);
    // Another window may cover the row of bodies.
    if (body == -1 || wnut_det_top_window(*slmpwn_system_win, ct_cursor_x, ct_cursor_y) != slmpwn_system_win)
        return;
    hovered_body = body;
    if (!slmpwn_clicked) return;
    if (body != slmp_sel_body) slmp_select_body(body);
    // If the window already shows this body, it keeps the page that is open.
    const bool shown = !slmpwn_planet_win->hidden && slmpwn_shown_body == body;
    if (!shown && (!slmp_dbl_click_details || di_double_click)) slmpwn_show_body(body);
}

static void build_system() {
    wn_set_window(*slmpwn_system_win, "CURRENT SYSTEM", {20, 40, 760, 225});
    wn_add_text(*slmpwn_system_win, 0, {20, 16, 750, 62}, WN_BARE, slmpwn_system_text);
    wn_add_draw_area(*slmpwn_system_win, 1, {20, 65, 750, 150}, WN_BARE, slmpwn_system_win_da_cb, nullptr);
}

void slmpwn_show_system() {
    glin_draw_star_summary(sl_cur_star_id, slmpwn_system_text);
    slmpwn_planet_win->hidden = 1;
}

// ---- the map's options and the menu bar

static void build_options() {
    wn_set_window(*slmpwn_option_win, "OPTIONS", {20, 60, 360, 220}, {50, 50}, {360, 300});
    WNT_pane& p = wn_add_components(*slmpwn_option_win, 0, {20, 20, 320, 280}, WN_FRAMED, nullptr);
    // Each control: its index in the pane, caption, x, y, and the variable that the player changes.
    wn_add_label(p, 10, "Snap to Planet", 20, 10);
    wn_add_check_box(p, 11, "", 240, 10, &slmp_snap_to_planet);
    wn_add_label(p, 12, "Double Click to show details", 20, 30);
    wn_add_check_box(p, 13, "", 240, 30, &slmp_dbl_click_details);
    wn_add_spin(p, 14, "Vertical Offset", 20, 70, 245, &slmp_vertical_offset, -400, 400, 1);
}

static void slmpwn_msg_win_cb(int pane, int component) {
    mg_msg_win_cb(*slmpwn_msg_win, pane, component);
}

static void slmpwn_mission_win_cb(int pane, int component) {
    miwn_win_get_user_input(*slmpwn_mission_win, pane, component);
}

// The letter in angle brackets is a key that also opens the window. The numbers are the x of each menu, in
// pixels.
static void build_menu_bar() {
    WNT_win& bar = *slmpwn_menubar_win;
    wn_set_menu_bar(bar, kb_solar_map_keys);
    wn_add_menu(bar, 20, "MAIN");
    wn_add_menu_item(bar, "OPTIONS     <O>", slmpwn_option_win);
    wn_add_menu_item(bar, "SYSTEM      <S>", slmpwn_system_win);
    wn_add_menu(bar, 120, "CONTACTS");
    wn_add_menu_item(bar, "LONG RANGE SCANNERS    <L>", slmpwn_ship_win);
    wn_add_menu_item(bar, "MESSAGES               <M>", slmpwn_msg_win);
    wn_add_menu_item(bar, "CONTRACTS              <C>", slmpwn_mission_win);
}

void slmpwn_window_init() {
    const struct {
        WNT_win*& win;
        const char* log_name;
    } made[] = {{slmpwn_system_win, "slmpwn_system_win"},   {slmpwn_planet_win, "slmpwn_planet_win"},
                {slmpwn_option_win, "slmpwn_option_win"},   {slmpwn_error_win, "slmpwn_error_win"},
                {slmpwn_ship_win, "slmpwn_ship_win"},       {slmpwn_msg_win, "slmpwn_msg_win"},
                {slmpwn_mission_win, "slmpwn_mission_win"}, {slmpwn_menubar_win, "slmpwn_menubar_win"}};
    int count = 0;
    for (const auto& m : made) slmpwn_windows[count++] = m.win = wn_new_window(m.log_name);
    build_system();
    slmpwn_create_planet_win();
    build_options();
    wn_set_error_window(*slmpwn_error_win);
    lr_create_scanner_page(*slmpwn_ship_win);
    mg_create_msg_win(*slmpwn_msg_win, slmpwn_msg_win_cb);
    miwn_create_contracts_win(*slmpwn_mission_win, slmpwn_mission_win_cb);
    wn_set_closable({slmpwn_system_win, slmpwn_planet_win, slmpwn_option_win, slmpwn_ship_win, slmpwn_msg_win,
                     slmpwn_mission_win});
    slmpwn_system_win->hidden = 0;  // open from the start, though wn_set_closable has just hidden it
    build_menu_bar();
    wn_link_windows(slmpwn_windows, count);
}

void slmpwn_draw_solar_win() {
    if (op_options_active) return;  // the options menu of the game is open
    hovered_body = -1;
    wn_draw_window_table(slmpwn_windows, int(std::size(slmpwn_windows)));
    lr_select_object(*slmpwn_ship_win);  // brings the scanner up to date
    if (hovered_body > 0)                // body 0, the sun, gets no label
        gl_draw_planet_label(pl_planets[hovered_body], ct_cursor_x, ct_cursor_y);
    slmpwn_clicked = false;
}

bool slmp_win_get_user_input() {
    UT_TRACE("Start Get Solar Map User Input");
    const bool taken = wn_table_get_user_input(slmpwn_windows, int(std::size(slmpwn_windows)));
    slmpwn_clicked = taken && (di_button_pressed(DI_LEFT) || di_double_click);
    return taken;
}

bool slmpwn_det_mouse_over_win() {
    return wnut_det_mouse_over_windows(*slmpwn_system_win, ct_cursor_x, ct_cursor_y);
}

void slmpwn_show_error(const char* message) {
    wn_show_error(*slmpwn_error_win, ln_text(message));
}

void slmpwn_show_result(int result) {
    if (result != SC_SUCCESS) slmpwn_show_error(scwn_error_texts[result]);
}
