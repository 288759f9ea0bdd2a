// info.h: the information screen. It shows one ship, turning in front of the stars, and windows with all that
// is known of the ship. The screen mode SC_SHIP_INFORMATION shows the player's own ship,
// SC_TARGET_INFORMATION the ship that the player has targeted.
//
// The components, cargo, missiles and owner of another ship are only known if the player's ship has a "Signal
// Interpreter".
#pragma once
#include <cstdint>

#include "screens/ship_view.h"

extern WNT_win *in_option_win, *in_comp_win, *in_mag_win, *in_owner_win, *in_cargo_win, *in_error_win,
    *in_ship_win, *in_msg_win, *in_mission_win, *in_menubar;

void in_window_init();  // start-up
// Fills the windows with the data of the ship in this slot. Call it when the screen is opened, and after a
// game has been loaded.
void in_show_ship(int slot);
// Draws the 3D scene of the screen: the ship in this slot. If the windows still show another ship, first
// fills them with the data of this ship.
void in_draw_ship_stats(int slot);
void in_draw_info_win();
// Passes the mouse to the windows. Returns true if a window has used the mouse. Otherwise reads the keys that
// open and close the windows.
bool in_get_user_input();
// `message` is in English.
void in_show_error(const char* message);

extern DCT_ship_view in_view_state;            // from which side the ship is shown; saved games hold this
void in_save_win_state(DCT_ship_view& state);  // copies in_view_state to a saved game
void in_load_win_state(const DCT_ship_view& state);  // sets in_view_state, and marks the button of this view
