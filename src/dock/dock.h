// dock.h: the screen of a docked player: a menu bar, the shops, and how to leave.
//
// Begin here to read the folder dock/, then read dock_trade.h. dock_trade.cpp and dock_weapon.cpp have the
// shops that sell goods; each of the other shops has a file of its own. A shop's lists show the state at the
// time when they were built, so they are built again when something changes. Code in ships/ can't include
// this header; it calls the dock through the function pointers in ships/hw_ship_dock.h.
#pragma once
#include <cstdint>

#include "career/economy.h"
#include "screens/ship_view.h"

extern WNT_win *dc_main_win, *dc_error_win, *dc_msg_win;
extern WNT_win *dc_stock_win, *dc_eqp_win, *dc_ord_win, *dc_gun_win, *dc_beam_win;  // shops that sell goods
extern WNT_win *dc_yard_win, *dc_work_win, *dc_fit_win, *dc_load_win;               // shipyard, workshops
extern WNT_win *dc_pol_miss_win, *dc_navy_miss_win, *dc_mission_win;                // contracts
// The long-range scanner: lists ships, and with an analyser also debris or asteroids
extern WNT_win* dc_ship_win;

// ---- where the player is docked, or was docked last. Only the code in dock/ changes these variables.
extern ECT_market* dc_market;      // market of the station or city
extern int32_t dc_docked_station;  // slot of the station, -1 in a city
extern int32_t dc_docked_planet;   // number of the body that the station or city belongs to

void dc_window_init();  // creates the windows; called once, at start-up
// Call this when the player has docked or landed at a city. Resets all shops, and reports the arrival to the
// player's contracts.
void dc_init_dock_screen();
void dc_refresh_market();     // updates the lists of goods after the stock has changed; selections stay
void dc_refresh_workshops();  // updates the lists of the ship's parts after the player's ship was hit

// ---- each frame of SC_DOCKED and SC_LANDED_AT_CITY
bool dc_get_user_input();  // returns true if a window has used the input
void dc_draw_dock_win();

// Launches the player's ship from a station, or lets it take off from the ground. If the cargo is too heavy,
// shows an error and returns 1, otherwise returns 0. Where nobody buys cargo, the ship may leave with any
// load.
int dc_undock_ship();
void dc_show_error(const char* english);  // translates the text and shows it in the dock's error window
void dc_update_cash_text();               // updates cash and free cargo room in all shops that sell goods

// ---- saved games: how the player has turned the ship in each of the four shops that show it
void dc_save_win_state(DCT_ship_view& yard, DCT_ship_view& workshop, DCT_ship_view& fitters,
                       DCT_ship_view& loaders);
void dc_load_win_state(const DCT_ship_view& yard, const DCT_ship_view& workshop, const DCT_ship_view& fitters,
                       const DCT_ship_view& loaders);
