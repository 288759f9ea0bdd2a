// galaxy_win.h: the windows over the galactic map: the chosen system with its row of bodies, one of them in
// detail, the map's options, scanner, messages, contracts and menus.
#pragma once
#include "ui/win.h"

extern WNT_win *glwn_system_win, *glwn_planet_win, *glwn_option_win, *glwn_error_win;
// Scanner and contracts pages build themselves into these two. Until then nothing opens them.
extern WNT_win *glwn_ship_win, *glwn_mission_win;
extern WNT_win *glwn_msg_win, *glwn_menubar_win;

void glwn_window_init();                    // start-up
void gl_create_map_models();                // start-up, after the pictures of planets
void glwn_draw_galaxy_win();                // each frame, after the map
bool glwn_win_get_user_input();             // whether one of them took the mouse
bool glwn_det_mouse_over_win();             // whether the pointer lies on one
void glwn_show_error(const char* message);  // in English

// Makes the star's system into gl_planets and shows it: a preview that leaves the current system alone.
void glwn_load_planet_system(int star);
