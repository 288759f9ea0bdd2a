// options_local.h: the functions that the options menu and its windows call in each other.
//
// The windows are built with the functions of ui/win_build.h. Numbers in braces are x, y, width and height in
// pixels. The numbers of a control are its index in its pane, its position and its size, and then:
//
//     wn_add_slider(pane, index, caption, x, y, width, &variable, minimum, maximum, step);
//     wn_add_list(pane, index, x, y, characters in a row, visible rows, rows, row count, selected row);
//     wn_add_frame(pane, index, caption, first, last);  // around the controls with the indices first to last
//
// A click on a slider's arrow changes the value by a step. With a step of 0 the slider can only be dragged.
//
// When the player uses a control, first its variable changes. Then the pane's callback is called, with the
// indices of the pane and the control. Only controls that the code refers to have a name for their index.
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

// These three functions fill the lists of their windows with the files that exist now. Call them before the
// window is opened.
void opus_create_skin_list();
void opld_update_load_list();
void opld_update_recycle_list();

// ---- called in each frame in which the options menu is open
void op_update_music_playing();  // shows which track is playing, and for how long
void op_update_input_devices();  // lists the joysticks again after one was plugged in or pulled out
void op_pack_window_colours();   // sets the colours in op_window_options to those of the sliders

// Index in ln_pack_names of the player's language; 0 (English) if this language isn't installed.
extern int32_t op_lang_selected;
