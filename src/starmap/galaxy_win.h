// galaxy_win.h: the windows over the galactic map: one with the system of the chosen star, one with the
// details of a body, the map's options, the scanner, messages, contracts and the menu bar.
#pragma once
#include "ui/win.h"

extern WNT_win *glwn_system_win, *glwn_planet_win, *glwn_option_win, *glwn_error_win, *glwn_ship_win,
    *glwn_msg_win, *glwn_mission_win, *glwn_menubar_win;

void glwn_window_init();         // start-up: creates the windows
void glwn_draw_galaxy_win();     // once a frame, after the map: draws the windows
bool glwn_win_get_user_input();  // passes the mouse to the windows; returns true if a window used it
void glwn_show_error(const char* message);  // translates the message, which is in English, and shows it

// Builds the window with the map's options. The system editor has such a window, too.
void glwn_create_option_win(WNT_win& win, int height);

// Makes the system of a star as a preview, and shows this preview in the window. The system in which the
// player's ship flies stays as it is.
void glwn_load_planet_system(int star);
