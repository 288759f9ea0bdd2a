// solar_map_win.h: the windows over the solar-system map: the system's bodies in a row, the chosen one with
// all that is known of it, the map's options, messages, contracts and menus.
#pragma once
#include "ui/win.h"

extern WNT_win *slmpwn_system_win, *slmpwn_planet_win, *slmpwn_option_win, *slmpwn_error_win,
    *slmpwn_ship_win, *slmpwn_msg_win, *slmpwn_mission_win, *slmpwn_menubar_win;

void slmpwn_window_init();                    // start-up
void slmpwn_draw_solar_win();                 // each frame, after the map
bool slmp_win_get_user_input();               // whether one of them took the mouse
bool slmpwn_det_mouse_over_win();             // whether the pointer lies on one
void slmpwn_show_error(const char* message);  // in English

void slmpwn_show_system();        // the current system is another one, or seen anew; no body is shown
void slmpwn_show_body(int body);  // its page of the body window, from its details on
