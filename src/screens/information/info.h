// info.h: the information screen: one ship turning before the stars, and windows with all that is known of
// it. It is the player's own in SC_SHIP_INFORMATION, his target in SC_TARGET_INFORMATION.
//
// What another ship carries and who owns it is known only with a "Signal Interpreter".
#pragma once
#include <cstdint>

#include "screens/ship_view.h"

extern WNT_win *in_option_win, *in_comp_win, *in_mag_win, *in_owner_win, *in_cargo_win, *in_error_win,
    *in_ship_win, *in_msg_win, *in_mission_win, *in_menubar;

void in_window_init();              // start-up
void in_show_ship(int slot);        // makes all lists and texts anew: on entering, and after loading a game
void in_draw_ship_stats(int slot);  // the 3D pass; another ship than the last is shown first
void in_draw_info_win();            // the 2D pass
bool in_get_user_input();           // whether a window took the mouse
void in_show_error(const char* message);  // in English

extern DCT_ship_view in_view_state;
void in_save_win_state(DCT_ship_view& state);
void in_load_win_state(const DCT_ship_view& state);  // the buttons follow
