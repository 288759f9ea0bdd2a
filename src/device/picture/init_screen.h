// init_screen.h: chooses and sets the display mode, and keeps the numbers that depend on the picture's size.
#pragma once
#include <cstdint>

#include "device/picture/d3d_lib.h"

constexpr float IN_TAN30 = 0.57735f;  // tan 30 degrees: half of the picture's width ÷ in_focal_length

// Numbers that depend on the picture's size, in pixels. in_set_screen_layout sets them.
extern uint16_t in_half_width, in_half_height;
extern uint16_t in_centre_x, in_centre_y;  // where things straight ahead of the camera appear
extern uint16_t in_focal_length;  // distance from the centre = coordinate ÷ depth × in_focal_length
// Half of the picture's height ÷ focal length. A model of radius r fills the picture at the distance r ÷
// in_view_tangent.
extern float in_view_tangent;

// Computes all numbers that depend on the picture's size, such as in_half_width and the camera's field of
// view (d3d_half_fov_x and _y). Called at start-up and after each change of the display mode.
void in_set_screen_layout();

// Returns the display mode to start with: the saved mode if the desktop supports it, otherwise a common mode,
// otherwise the largest.
D3DT_mode in_det_display_mode();

enum : bool { IN_FULL_SCREEN, IN_WINDOW };  // values for the parameter `windowed`
// Opens the window, or changes it to another display mode, and computes the numbers above. Ends the
// program if that isn't possible, for example without a display. During the game, call op_change_video_mode
// instead, which also adapts windows and buffers.
void in_screen_init(const D3DT_mode& mode, bool windowed);
extern bool in_windowed;                  // true: the game runs in a window, false: in full screen
extern char in_video_description[2'000];  // text for the player: graphics driver and display modes
