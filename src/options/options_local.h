// options_local.h: the functions that the options menu and its windows call in each other.
#pragma once
#include "options/options_win.h"
#include "ui/win_build.h"

// Every SAVE button calls this with the result of writing its file: shows an error if `failed` isn't 0.
void op_check_save(int failed);

// Each of these functions lays out one window. op_init then hides the window and gives it a close button.
void op_create_video_window();
void op_create_diag_window();
void op_create_windows_window();
void op_create_music_window();
void opsx_create_sound_window();
void opus_create_ship_window();
void op_create_pref_window();
void op_create_input_window();
void op_create_keyboard_window();
void opld_create_load_window();
void opld_create_recycle_window();

// These three functions fill the lists of their windows. Call them before the window is opened.
void opus_create_skin_list();
void opld_update_load_list();
void opld_update_recycle_list();

// ---- called in each frame in which the options menu is open
void op_update_music_playing();
void op_update_input_devices();  // lists the joysticks again after one was plugged in or pulled out
void op_pack_window_colours();   // sets the colours in op_window_options to those of the sliders

// Index in ln_pack_names of the player's language; 0 if this language isn't installed.
extern int32_t op_lang_selected;
