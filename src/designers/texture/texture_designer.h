// texture_designer.h: the texture designer. Its windows edit four layers and the steps that blend them (the
// state is in planets/texture/texture_utility.h). A sphere behind the windows shows the finished texture.
#pragma once
#include "screens/ship_view.h"
#include "ui/win.h"

constexpr int TXWN_WINDOWS = 8;
extern WNT_win* txwn_windows[TXWN_WINDOWS];  // all windows; drawing sorts them from back to front
extern DCT_ship_view txwn_view;

void txwn_window_init();  // at start-up: creates the windows, and the sphere that shows the finished texture

// ---- called in each frame
void txwn_draw_design();
void txwn_draw_design_win();
bool txwn_get_user_input();
