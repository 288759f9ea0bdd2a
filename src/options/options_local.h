// options_local.h: what the options menu and its windows know of each other.
#pragma once
#include "options/options_win.h"
#include "ui/win_build.h"

// Every SAVE hands over what its writer gave back: a failure, not 0, is told in the error window.
void op_check_save(int failed);

// Each fills the window of its name. op_init then hides it and gives it its close box.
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

// Before their windows are raised.
void opus_create_skin_list();
void opld_update_load_list();
void opld_update_recycle_list();

// ---- each frame of the menu
void op_update_music_playing();
void op_update_input_devices();  // joysticks come and go
void op_pack_window_colours();   // from their sliders into op_window_options

extern int32_t op_lang_selected;  // in ln_pack_names: the pack that the player's settings name, else 0
