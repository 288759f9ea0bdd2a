#include "dock/dock.h"

#include "base/options.h"
#include "career/contracts/mission_events.h"
#include "device/input/di_lib.h"
#include "dock/dock_local.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "screens/message_win.h"
#include "screens/mission_win.h"
#include "screens/scanner/scanner.h"
#include "screens/screen.h"
#include "screens/screen_win.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ui/help.h"
#include "ui/language.h"

WNT_win *dc_main_win, *dc_error_win, *dc_msg_win;
WNT_win *dc_stock_win, *dc_eqp_win, *dc_ord_win, *dc_gun_win, *dc_beam_win;
WNT_win *dc_yard_win, *dc_work_win, *dc_fit_win, *dc_load_win;
WNT_win *dc_pol_miss_win, *dc_navy_miss_win, *dc_mission_win, *dc_ship_win;

ECT_market* dc_market;
int32_t dc_docked_station = -1, dc_docked_planet;

// ---- the windows

// clang-format off
static constexpr struct {
    WNT_win** win;
    const char* label;
    int key;  // key that shows and hides the window, -1 for none
} WINDOWS[] = {
    {&dc_main_win,      "dc_main_win",      -1},
    {&dc_stock_win,     "dc_stock_win",     KB_DOCK_STOCK},
    {&dc_ord_win,       "dc_ord_win",       KB_DOCK_ORDNANCE},
    {&dc_gun_win,       "dc_gun_win",       KB_DOCK_LIGHT_CANNONS},
    {&dc_beam_win,      "dc_beam_win",      KB_DOCK_HEAVY_CANNONS},
    {&dc_yard_win,      "dc_yard_win",      KB_DOCK_SHIPYARD},
    {&dc_work_win,      "dc_work_win",      KB_DOCK_WORKSHOP},
    {&dc_fit_win,       "dc_fit_win",       KB_DOCK_FITTERS},
    {&dc_load_win,      "dc_load_win",      KB_DOCK_LOADERS},
    {&dc_eqp_win,       "dc_eqp_win",       KB_DOCK_EQUIPMENT},
    {&dc_error_win,     "dc_error_win",     -1},
    {&dc_msg_win,       "dc_msg_win",       KB_DOCK_MESSAGES},
    {&dc_pol_miss_win,  "dc_pol_miss_win",  KB_DOCK_POLICE},
    {&dc_navy_miss_win, "dc_navy_miss_win", KB_DOCK_NAVY},
    {&dc_ship_win,      "dc_ship_win",      KB_DOCK_SCANNER},
    {&dc_mission_win,   "dc_mission_win",   KB_DOCK_CONTRACTS},
};
// clang-format on
static constexpr int WINDOW_COUNT = int(std::size(WINDOWS));
static WNT_win* dc_window_table[WINDOW_COUNT];  // sorted from back to front

static void dc_undock_menu_cb() {
    dc_undock_ship();
}

static void dc_help_menu_cb() {
    hl_help_shown = 1;
    hl_help_win->hidden = 0;
}

// Numbers are the positions of menus in pixels. The letters in brackets are the items' default keys.
static void dc_create_menu_bar() {
    WNT_win& bar = *dc_main_win;
    wn_set_menu_bar(bar, kb_dock_keys);
    wn_add_menu(bar, 20, "STOCK");
    wn_add_menu_item(bar, "STOCK EXCHANGE   <S>", dc_stock_win);
    wn_add_menu_item(bar, "EQUIPMENT        <E>", dc_eqp_win);
    wn_add_menu_item(bar, "ORDNANCE         <O>", dc_ord_win);
    wn_add_menu_item(bar, "LIGHT CANNONS    <G>", dc_gun_win);
    wn_add_menu_item(bar, "HEAVY CANNONS    <B>", dc_beam_win);
    wn_add_menu_item(bar, "SHIPYARD         <Y>", dc_yard_win);
    wn_add_menu(bar, 120, "FACILITIES");
    wn_add_menu_item(bar, "WORKSHOP         <W>", dc_work_win);
    wn_add_menu_item(bar, "WEAPON FITTERS   <F>", dc_fit_win);
    wn_add_menu_item(bar, "MISSILE LOADERS  <V>", dc_load_win);
    wn_add_menu_item(bar, "UNDOCK           <U>", dc_undock_menu_cb);
    wn_add_menu(bar, 240, "CONTACTS");
    wn_add_menu_item(bar, "LONG RANGE SCANNERS    <L>", dc_ship_win);
    wn_add_menu_item(bar, "MESSAGES               <M>", dc_msg_win);
    wn_add_menu_item(bar, "CONTRACTS              <C>", dc_mission_win);
    wn_add_menu_item(bar, "POLICE                 <P>", dc_pol_miss_win);
    wn_add_menu_item(bar, "ROYAL NAVY             <N>", dc_navy_miss_win);
    wn_add_menu_item(bar, "HELP                   <H>", dc_help_menu_cb);
}

static void dc_msg_win_cb(int pane, int component) {
    mg_msg_win_cb(*dc_msg_win, pane, component);
}

static void dc_mission_win_cb(int pane, int component) {
    miwn_win_get_user_input(*dc_mission_win, pane, component);
}

void dc_window_init() {
    for (int i = 0; i < WINDOW_COUNT; ++i)
        dc_window_table[i] = *WINDOWS[i].win = wn_new_window(WINDOWS[i].label);
    dc_create_menu_bar();
    dc_create_stock_win();
    dcwp_create_ord_win();
    dcwp_create_gun_win();
    dcwp_create_beam_win();
    dcyd_create_yard_win();
    dc_create_work_win();
    dc_create_fit_win();
    dc_create_load_win();
    dc_create_eqp_win();
    wn_set_error_window(*dc_error_win);
    mg_create_msg_win(*dc_msg_win, dc_msg_win_cb);
    dcmi_init_mission_wins();
    miwn_create_contracts_win(*dc_mission_win, dc_mission_win_cb);
    lr_create_scanner_page(*dc_ship_win);

    wn_set_closable({dc_stock_win, dc_eqp_win, dc_ord_win, dc_gun_win, dc_beam_win, dc_yard_win, dc_work_win,
                     dc_fit_win, dc_load_win, dc_ship_win, dc_msg_win, dc_mission_win, dc_pol_miss_win,
                     dc_navy_miss_win});
    wn_link_windows(dc_window_table, WINDOW_COUNT);
    hwsh_enter_dock = dc_init_dock_screen;
    hwsh_refresh_dock = dc_refresh_market;
    hwsh_refresh_shipyard = dcyd_create_ship_list;
    hwsh_refresh_workshops = dc_refresh_workshops;
}

// ---- arriving

// Returns false and changes nothing if the player is at no market.
static bool set_market() {
    const HWSHT_ship& player = hwsh_player();
    if (player.mode == HWSH_DOCKED && player.station >= 0) {
        dc_docked_station = player.station;
        dc_docked_planet = hwst_stations[player.station].planet;
        dc_market = &hwst_stations[player.station].market;
        return true;
    }
    if (player.mode == HWSH_LANDED_AT_CITY && player.land_settlement >= 0) {
        dc_docked_station = -1;
        dc_docked_planet = player.land_planet;
        dc_market = &pl_planets[player.land_planet].cities[player.land_settlement].market;
        return true;
    }
    return false;
}

static void create_goods_lists() {
    dc_create_stock_list();
    dcwp_create_ord_list();
    dcwp_create_gun_list();
    dcwp_create_beam_list();
    dc_create_eqp_list();
    dc_update_cash_text();
}

void dc_init_dock_screen() {
    // Hide the windows of the flight, but keep one in which the player is typing: otherwise the typed
    // letters would act as keys of the dock.
    for (WNT_win* win : {scwn_ship_win, scwn_msg_win, scwn_mission_win})
        if (win != wn_busy_win || !wn_is_typing()) win->hidden = 1;
    if (!set_market()) return;
    mi_ship_docked(dc_docked_planet);

    HWSHT_ship& player = hwsh_player();
    dc_settle_hold();
    for (WNT_win* shop : {dc_stock_win, dc_eqp_win, dc_ord_win, dc_gun_win, dc_beam_win})
        shop->panes[DC_GOODS_PANE].scroll_y = 0;
    create_goods_lists();
    dcmi_reset_mission_lists();

    for (auto& target : player.turret_targets) target = {-1, -1};  // no targets
    dcyd_reset_yard();
    dc_reset_ship_shop(dc_workshop);
    dc_create_work_list(DC_CLEAR_CHECK_MARKS);
    dc_reset_fitters();
    dc_reset_loaders();
}

void dc_refresh_market() {
    if (set_market()) create_goods_lists();
}

void dc_refresh_workshops() {
    if (!set_market()) return;
    dc_create_work_list(DC_KEEP_CHECK_MARKS);
    dc_create_fit_lists();
    dc_create_load_lists();
}

// ---- each frame

bool dc_get_user_input() {
    if (op_options_active) return false;
    const bool taken = wn_table_get_user_input(dc_window_table, WINDOW_COUNT);
    dcwp_create_waiting_lists();
    if (wn_busy_win) return taken;  // the player may be typing
    for (const auto& window : WINDOWS)
        if (window.key >= 0 && di_key_pressed(kb_dock_keys[window.key])) wn_toggle_window(**window.win);
    return taken;
}

void dc_draw_dock_win() {
    if (op_options_active) return;
    wn_draw_window_table(dc_window_table, WINDOW_COUNT);
    lr_select_object(*dc_ship_win);  // brings the scanner's list up to date
}

// ---- leaving

int dc_undock_ship() {
    HWSHT_ship& player = hwsh_player();
    const bool docked = player.mode == HWSH_DOCKED;
    // A ship in flight can't leave a dock.
    if (!docked && !hwsh_mode_within(player.mode, HWSH_LANDED, HWSH_LANDED_AT_CITY)) return 0;
    // In a place without a market nobody buys the cargo, and the ship would be stuck. So the ship may leave
    // such a place with too much cargo.
    const bool can_sell = player.mode != HWSH_LANDED;
    if (can_sell && hwsh_det_cargo_mass(player) > player.ship.cargo_capacity) {
        sc_show_error(scwn_error_texts[SC_CARGO_TOO_HEAVY]);
        return 1;
    }
    if (docked)
        hwshdk_launch_ship(player);
    else
        hwshld_start_take_off(player);
    return 0;
}

void dc_show_error(const char* english) {
    wn_show_error(*dc_error_win, ln_text(english));
}

// ---- saved games

void dc_save_win_state(DCT_ship_view& yard, DCT_ship_view& workshop, DCT_ship_view& fitters,
                       DCT_ship_view& loaders) {
    yard = dc_yard.view;
    workshop = dc_workshop.view;
    fitters = dc_fitters.view;
    loaders = dc_loaders.view;
}

void dc_load_win_state(const DCT_ship_view& yard, const DCT_ship_view& workshop, const DCT_ship_view& fitters,
                       const DCT_ship_view& loaders) {
    dc_reset_ship_shop(dc_yard, yard);
    dc_reset_ship_shop(dc_workshop, workshop);
    dc_reset_ship_shop(dc_fitters, fitters);
    dc_reset_ship_shop(dc_loaders, loaders);
}
