// ship_designer.h: the ship designer: its windows change the parameters of a ship (sdsh_ship_temp). The ship
// is shown behind the windows. When the player clicks REGENERATE, the ship is built again from the changed
// parameters.
#pragma once
#include "screens/ship_view.h"
#include "ui/win.h"

constexpr int SDSHWN_WINDOWS = 23;
extern WNT_win* sdshwn_windows[SDSHWN_WINDOWS];  // all windows; drawing sorts them from back to front
extern WNT_win *sdshwn_main_win, *sdshwn_ship_win, *sdshwn_view_win;

extern DCT_ship_view sdshwn_view;
extern int32_t sdshwn_animate_rotors;

void sdshwn_window_init();  // creates the windows at start-up
// Called when the player opens the ship designer. Creates a ship the first time; later the last ship is still
// there.
void sdshwn_enter();

// ---- called in each frame
void sdsh_draw_ship();
void sdshwn_draw_design_win();
bool sdshwn_win_get_user_input();
