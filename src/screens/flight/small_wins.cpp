// small_wins.cpp: three small windows of the flight screen: the remote view, the instruments, and the salvage
// statement (what a station has paid for a wreck).
#include <algorithm>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "player/command_results.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "render/ship_status.h"
#include "screens/flight/flight_local.h"
#include "screens/screen_win.h"
#include "screens/ship_view.h"
#include "ships/roles/hw_ship_salvage.h"
#include "surface/fractal.h"

// ---- the remote view: shows the world a second time, in a small picture

static constexpr int REAR_VIEW = 10, VIEW_ANGLE = 15;  // slots of the check box and the slider

static void scwn_rem_view_da_cb(WNT_pane& pane, int x, int y) {
    constexpr int MARGIN = 5;
    constexpr float FOCAL_LENGTH = 260;  // pixels
    if (!scwn_rem_view_on) return;
    constexpr bool INSIDE_WINDOW = true;
    const SCT_keep_camera keep;  // restores the camera and sc_view_mode at the end
    sc_view_mode = scwn_rem_view_mode;
    sc_set_view_camera(sc_view_mode, *scwn_rem_view_object, scwn_rem_view_ticks++, scwn_rem_view_size);
    rn_render_scene({x + MARGIN, x + pane.width - MARGIN, y + MARGIN, y + pane.height - MARGIN, FOCAL_LENGTH,
                     INSIDE_WINDOW});
}

void scwn_create_rem_view_win() {
    constexpr WNT_size SIZE = {299, 269};  // the player can't change the size of this window
    // The window stands below the frame rate and the box PAUSED. On a screen with few rows it moves up, so
    // that it doesn't cover the window WEAPON MANAGEMENT, which begins WEAPONS_TOP pixels above the lower
    // edge.
    constexpr int WEAPONS_TOP = 270, HIGHEST = 22, BELOW_PAUSED = 64;
    const int y = std::clamp(d3d_screen_height - (WEAPONS_TOP + SIZE.height), HIGHEST, BELOW_PAUSED);
    WNT_win& win = *scwn_rem_view_win;
    wn_set_window(win, "Remote View", {d3d_screen_width - 312, y, SIZE.width, SIZE.height}, SIZE);
    win.hidden = 1;
    win.rolled_up_x = 10, win.rolled_up_y = 120;
    WNT_pane& controls = wn_add_components(win, 0, {15, 18, 270, 24}, WN_BARE, nullptr);
    wn_add_check_box(controls, REAR_VIEW, "Rear View", 10, 5, &scwn_rear_view);
    constexpr double ONE_DEGREE = 1'000;  // a click on an arrow of the slider turns the camera by this step
    wn_add_slider(controls, VIEW_ANGLE, "", 115, 5, 130, &scwn_rem_view_angle, 0, MT_TURN, ONE_DEGREE);
    wn_add_draw_area(win, 1, {2, 42, 295, 225}, WN_BARE, scwn_rem_view_da_cb, nullptr);
}

void scwn_update_rem_view_win() {
    WNT_win& win = *scwn_rem_view_win;
    win.hidden = !scwn_rem_view_on || hwsh_player().equipment[HWSH_OBSERVATION_CAMERA] <= 0;
    if (scwn_rem_view_mode == SC_VIEW_REMOTE)
        scwn_rem_view_size = hwsh_player().ship.size;  // the player may have bought another ship
    ut_copy_text(win.caption, sizeof win.caption, scwn_rem_view_caption);
    win.panes[0].components[VIEW_ANGLE].kind = scwn_rear_view ? WN_FREE : WN_SLIDER;
}

// ---- the instruments

static constexpr int VELOCITY = 10, ALTITUDE = 16;  // slots of the two gauges
static float velocity, altitude;                    // the values that the gauges show

static void scwn_status_win_text_cb(WNT_pane&, int x, int y) {
    constexpr int BAR_WIDTH = 60;  // pixels
    rnsh_draw_ship_status(hwsh_player(), op_window_options.text, x + 20, y + 20, BAR_WIDTH);
}

void scwn_create_status_win() {
    constexpr uint32_t GAUGE = 0x00a48e;
    WNT_win& win = *scwn_status_win;
    wn_set_window(win, "INSTRUMENTS", {20, 20, 155, 220}, {100, 100}, {155, 300});
    win.rolled_up_x = 10, win.rolled_up_y = 20;
    WNT_pane& gauges = wn_add_components(win, 0, {10, 24, 125, 150}, WN_BARE, nullptr);
    wn_add_bar(gauges, VELOCITY, "Velocity", 10, 80, 100, &velocity, 1).colour = GAUGE;
    wn_add_bar(gauges, ALTITUDE, "Altitude", 10, 125, 100, &altitude, HWSH_ATMOSPHERE).colour = GAUGE;
    wn_add_draw_area(win, 1, {0, 14, 153, 206}, WN_BARE, nullptr, scwn_status_win_text_cb);
}

void scwn_update_status_win() {
    const HWSHT_ship& player = hwsh_player();
    // The setting makes all ships faster, but the speeds that the player sees stay the same.
    velocity = player.speed / op_user_options.speed_multiplier;
    altitude = fr_surface_active && player.altitude <= HWSH_ATMOSPHERE ? player.altitude : 0;
    scwn_status_win->panes[0].components[VELOCITY].maximum = player.max_speed;
}

// ---- the salvage statement: what a station has paid for a wreck, and the wreck itself

static char scwn_salvage_text[10'000];
static int scwn_salvage_ship = -1;  // slot of the wreck, -1 none
static DCT_ship_view salvage_view;

static void scwn_salvage_win_da_cb(WNT_pane& pane, int x, int y) {
    if (scwn_salvage_ship < 0 || !hwsh_ships[scwn_salvage_ship].object) {
        scwn_salvage_win->hidden = 1;
        return;
    }
    int32_t gear_angle = 0;  // the landing gear is retracted
    // Pixels between the pane's upper edge and the picture of the wreck, which stands in the pane's middle.
    const int above = std::max(pane.height - wnut_det_view_height(pane.width), 0) / 2;
    dc_draw_ship_view(pane, x, y + above, hwsh_ships[scwn_salvage_ship].ship, salvage_view, gear_angle);
}

static void scwn_salvage_view_cb(int pane, int component) {
    dc_use_view_control(scwn_salvage_win->panes[pane], component, salvage_view);
}

void scwn_create_salvage_win() {
    WNT_win& win = *scwn_salvage_win;
    wn_set_window(win, "SALVAGE STATEMENT", {100, 150, 750, 500});
    win.close_box = win.hidden = 1;
    wn_add_draw_area(win, 1, {330, 20, 400, 462}, WN_FRAMED, scwn_salvage_win_da_cb, nullptr);
    dc_create_ship_view_pane(win, 2, salvage_view, DC_WITHOUT_LANDING_GEAR, 20, 300, scwn_salvage_view_cb);
    wn_add_text(win, 3, {20, 20, 290, 260}, WN_FRAMED, scwn_salvage_text);
    hwshsv_show_statement = scwn_show_salvage_statement;
}

void scwn_show_salvage_statement(int wreck, const char* text) {
    constexpr int32_t LEAST_SECONDS = 15;  // the window has much text
    if (op_window_options.message_seconds <= 0) return;
    WNT_win& win = *scwn_salvage_win;
    scwn_salvage_ship = wreck;
    ut_copy_text(scwn_salvage_text, sizeof scwn_salvage_text, text);
    wnut_centre_window(win);
    win.time_out = std::max(op_window_options.message_seconds, LEAST_SECONDS);
    win.time_out_start = main_seconds;
    wn_show_window(win);
    scwn_error_win->hidden = 1;  // "Salvage Release" would cover the sum
}
