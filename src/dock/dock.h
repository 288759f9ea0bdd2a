// dock.h: what the player works with at a station or in a city: a menu bar, the shops, and the way out.
//
// dock/ has a file for each shop. Begin here, then dock_trade.h. The shops' lists are snapshots, built anew
// when something happens to them. The ships, a floor below, call in through the hooks of
// ships/hw_ship_dock.h.
#pragma once
#include <cstdint>

#include "career/economy.h"
#include "screens/ship_view.h"

extern WNT_win *dc_main_win, *dc_error_win, *dc_msg_win;
extern WNT_win *dc_stock_win, *dc_eqp_win, *dc_ord_win, *dc_gun_win, *dc_beam_win;  // sell goods
extern WNT_win *dc_yard_win, *dc_work_win, *dc_fit_win, *dc_load_win;               // work on the ship
extern WNT_win *dc_pol_miss_win, *dc_navy_miss_win, *dc_mission_win;                // contracts
extern WNT_win* dc_ship_win;                                                        // the scanner

// ---- where the player is, or was last; only the dock writes them
extern ECT_market* dc_market;
extern int32_t dc_docked_station;  // -1 in a city
extern int32_t dc_docked_planet;   // index in pl_planets

void dc_window_init();        // start-up
void dc_init_dock_screen();   // he has docked, or landed at a city: every shop starts afresh
void dc_refresh_market();     // others have changed the stock; selections and views stay
void dc_refresh_workshops();  // his ship has been hit

// ---- each frame of SC_DOCKED and SC_LANDED_AT_CITY
bool dc_get_user_input();  // whether a window took the mouse
void dc_draw_dock_win();

int dc_undock_ship();  // launches or takes off: 0, or 1 when the hold is too full
void dc_show_error(const char* english);
void dc_update_cash_text();  // after any change of cash or hold

// ---- saved games
void dc_save_win_state(DCT_ship_view& yard, DCT_ship_view& workshop, DCT_ship_view& fitters,
                       DCT_ship_view& loaders);
void dc_load_win_state(const DCT_ship_view& yard, const DCT_ship_view& workshop, const DCT_ship_view& fitters,
                       const DCT_ship_view& loaders);
