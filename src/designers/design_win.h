// design_win.h: the design screen: the cylinder designer, and a menu of the designers that have no key.
#pragma once
#include "ui/win.h"

extern WNT_win *sdwn_cyl_comp_win, *sdwn_menubar_win;  // null before the first entry
extern WNT_win* sdwn_windows[2];                       // sorted by depth whenever they are used

void sdwn_window_init();  // at each entry: all starts afresh
void sdwn_draw_design();  // an empty scene
void sdwn_draw_design_win();
bool sdwn_win_get_user_input();  // whether a window took the mouse
