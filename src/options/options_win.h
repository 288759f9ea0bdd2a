// options_win.h: the options menu, a set of windows that can be raised over every screen. While
// op_options_active is set the world stands still and no other window takes input.
//
// options/ holds the menu and its windows, a file for each; the records that they edit are in base/options.h.
// They edit them in place, so that the game follows at once; only a window's SAVE writes its file. Begin
// here.
#pragma once
#include "ui/win.h"

void op_init();                           // start-up, once the language packs are listed: builds all windows
void op_toggle_options();                 // what Escape does
void op_draw_options();                   // each frame in which they are up
void op_get_user_input();                 // the same
void op_show_error(const char* message);  // in English
extern void (*op_restart_game)();         // what begins a new game; start-up hands it down

extern WNT_win *op_main_win, *op_video_win, *op_diag_win, *op_wind_win, *op_music_win, *op_sound_win,
    *op_input_win, *op_keyboard_win, *op_load_win, *op_recycle_win, *op_ship_win, *op_error_win, *op_pref_win;

enum OPT_menu_entry {  // the buttons of op_main_win
    OP_MENU_VIDEO,
    OP_MENU_WINDOWS,
    OP_MENU_DIAGNOSTICS,
    OP_MENU_MUSIC,
    OP_MENU_SOUND,
    OP_MENU_INPUT,
    OP_MENU_KEYBOARD,
    OP_MENU_SKIN,
    OP_MENU_PREFERENCES,
    OP_MENU_LOAD_GAME,
    OP_MENU_RECYCLE_BIN,
    OP_MENU_RESTART,
    OP_MENU_QUIT,
    OP_MENU_RESUME,
};

enum {  // controls of op_load_win and op_recycle_win
    OP_SAVES_LIST = 10,
    OP_SAVES_LOAD = 50,
    OP_SAVES_DELETE,
    OP_SAVES_ASSETS,
    OP_SAVES_JUMP,
    OP_BIN_RESTORE = 50,
    OP_BIN_PURGE,
};

// Fills in the control methods and the joysticks of INPUT OPTIONS, in the player's language: after that is
// known or has changed.
void op_init_control_methods();

// Changes to the display mode of op_video_options, with all that was worked out from the old size.
void op_change_video_mode();
