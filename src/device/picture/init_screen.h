// init_screen.h: the picture's mode, and all numbers that follow from its size.
#pragma once
#include <cstdint>

#include "device/picture/d3d_lib.h"

constexpr float IN_TAN30 = 0.57735f;  // half the picture's width ÷ focal length

// Set by in_set_screen_layout. The projection's centre is the middle of the 2D clip rectangle that every view
// starts with: left 0, top 1, right width - 1, bottom height - 1.
extern uint16_t in_half_width, in_half_height;  // pixels
extern uint16_t in_centre_x, in_centre_y;
extern uint16_t in_focal_length;  // pixels: offset on the screen = coordinate ÷ depth × this
extern float in_view_tangent;  // half height ÷ focal length: a model of radius r fills the view at r ÷ this

// Works all of them out from d3d_screen_width and d3d_screen_height, the half fields of view too. Called at
// start-up and after each change of the mode.
void in_set_screen_layout();

// The mode to start in: the saved one when it is on offer, else a usual one, else the largest.
D3DT_mode in_det_display_mode();

// Opens the window, or changes window and picture to another mode, with all that depends on it, op_mode_index
// too. Ends the program when it can't, as without a display.
enum : bool { IN_FULL_SCREEN, IN_WINDOW };  // values for `windowed`
void in_screen_init(const D3DT_mode& mode, bool windowed);
extern bool in_windowed;                  // as it was asked for last
extern char in_video_description[2'000];  // the graphics driver and the modes, for the player to read
