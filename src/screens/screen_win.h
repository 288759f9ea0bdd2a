// screen_win.h: the windows over the flight view, and what the game tells the player there.
#pragma once
#include <cstdint>

#include "ui/win.h"

void scwn_window_init();         // start-up, by sc_init
void scwn_draw_screen_win();     // each frame of flight
bool scwn_win_get_user_input();  // whether one of them took the mouse
extern WNT_win* scwn_msg_win;    // a hot key shows and hides it
