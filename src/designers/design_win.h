// design_win.h: the design screen. It has the window of the cylinder designer, and a menu that opens those
// designers that have no key (for buildings, animals…).
#pragma once
#include "ui/win.h"

extern WNT_win *sdwn_cyl_comp_win, *sdwn_menubar_win;  // null until the player first opens the design screen
extern WNT_win* sdwn_windows[2];                       // both windows; drawing sorts them from back to front

void sdwn_window_init();  // creates the windows, with an empty design, whenever the player opens the screen
void sdwn_draw_design();  // draws a black picture, over which the windows stand
void sdwn_draw_design_win();
bool sdwn_win_get_user_input();
