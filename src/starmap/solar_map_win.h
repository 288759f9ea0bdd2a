// solar_map_win.h: the windows over the solar-system map: one shows all bodies of the system in a row, one
// the details of a body. The others are the map's options, the scanner, messages, contracts and the menu bar.
#pragma once
#include "ui/win.h"

extern WNT_win *slmpwn_system_win, *slmpwn_planet_win, *slmpwn_option_win, *slmpwn_error_win,
    *slmpwn_ship_win, *slmpwn_msg_win, *slmpwn_mission_win, *slmpwn_menubar_win;

void slmpwn_window_init();       // start-up: creates the windows
void slmpwn_draw_solar_win();    // once a frame, after the map: draws the windows
bool slmp_win_get_user_input();  // passes the mouse to the windows; returns true if a window used it
bool slmpwn_det_mouse_over_win();
void slmpwn_show_error(const char* message);  // translates this English text and shows it
void slmpwn_show_result(int result);          // like scwn_show_result, but on the map

// Call this when the map is opened: writes the data of the current system's sun into the window CURRENT
// SYSTEM, and closes the window with a body's details.
void slmpwn_show_system();
void slmpwn_show_body(int body);  // opens the window with the details of this body
