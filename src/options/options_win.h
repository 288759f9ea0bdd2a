// options_win.h: the options menu, a set of windows that can be raised over every screen. While
// op_options_active is set the world stands still and no other window takes input.
//
// options/ holds the menu and its windows; the records that they edit are in base/options.h. Begin here.
#pragma once
#include "ui/win.h"

void op_init();                           // start-up: builds all windows
void op_toggle_options();                 // what Escape does
void op_draw_options();                   // each frame in which they are up
void op_get_user_input();                 // the same
void op_show_error(const char* message);  // in English
extern void (*op_restart_game)();         // what begins a new game; start-up hands it down

// ---- INPUT OPTIONS
void op_create_input_window(WNT_win& win);
// Fills in the control methods and the joysticks, in the player's language: after that is known or has
// changed.
void op_init_control_methods();
