// galaxy_win.h: the windows over the galactic map: the star system that it shows, one of its bodies in
// detail, the map's options, messages, contracts and menus.
#pragma once
#include "ui/win.h"

extern WNT_win *glwn_system_win, *glwn_planet_win, *glwn_option_win, *glwn_error_win, *glwn_ship_win,
    *glwn_msg_win, *glwn_mission_win, *glwn_menubar_win;

void glwn_window_init();                    // start-up
void glwn_draw_galaxy_win();                // each frame, after the map
bool glwn_win_get_user_input();             // whether one of them took the mouse
void glwn_show_error(const char* message);  // in English

void glwn_create_option_win(WNT_win& win, int height);  // the editor has one too

// Makes the star's system and shows it. The current system stays as it is.
void glwn_load_planet_system(int star);
