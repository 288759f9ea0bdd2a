// ship_designer.h: the ship designer: its windows edit sdsh_ship_temp, which turns behind them.
//
// Every control writes straight into the design. The model follows at the next REGENERATE.
#pragma once
#include "screens/ship_view.h"
#include "ui/win.h"

constexpr int SDSHWN_WINDOWS = 23;
extern WNT_win* sdshwn_windows[SDSHWN_WINDOWS];  // sorted by depth whenever they are used
extern WNT_win *sdshwn_main_win, *sdshwn_ship_win, *sdshwn_view_win;

extern DCT_ship_view sdshwn_view;
extern int32_t sdshwn_animate_rotors;

void sdshwn_window_init();  // start-up
void sdshwn_enter();        // the first time with a new ship, then with the one that he left

// ---- a frame
void sdsh_draw_ship();
void sdshwn_draw_design_win();
bool sdshwn_win_get_user_input();  // whether a window took the mouse
