// texture_designer.h: the texture designer: its windows edit the generators and blend steps of
// planets/texture/texture_utility.h, and a sphere behind them wears the result.
#pragma once
#include "screens/ship_view.h"
#include "ui/win.h"

constexpr int TXWN_WINDOWS = 8;
extern WNT_win* txwn_windows[TXWN_WINDOWS];  // sorted by depth whenever they are used
extern DCT_ship_view txwn_view;

void txwn_window_init();  // start-up: the windows and the sphere

// ---- a frame
void txwn_draw_design();
void txwn_draw_design_win();
bool txwn_get_user_input();  // whether a window took the mouse
