// options_win.h: the options menu with its windows, which can be opened over every screen. While it is open
// (op_options_active is set), the game is paused, and of all other windows only the help gets input.
//
// Begin here to read the folder options/. Most windows have a file of their own. The windows change the
// settings in base/options.h directly, so that the player sees the effect immediately. Only the button SAVE
// writes them to a file.
#pragma once
#include "ui/win.h"

void op_init();  // creates all windows; called at start-up, after the language packs are listed
// Opens or closes the menu, as the key Escape does. Also lists the saved games again.
void op_toggle_options();
void op_draw_options();  // called in each frame in which the menu is open, as is op_get_user_input
void op_get_user_input();
void op_show_error(const char* message);  // translates the English message and shows it
extern void (*op_restart_game)();  // begins a new game; set by frame/, which this folder may not include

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

// Fills the lists of control methods and joysticks in the window INPUT OPTIONS. Call it when the language is
// known or has changed.
void op_init_control_methods();

// Switches to the display mode in op_video_options, and updates everything that depends on the size of the
// picture. Call it only while no ground is being built (fr_fractal_state is FR_PHASE_CYCLE_START), because
// the ground that is shown gets new buffers.
void op_change_video_mode();
