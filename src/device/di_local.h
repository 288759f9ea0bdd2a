// di_local.h: what the input files share among themselves.
#pragma once
struct _SDL_Joystick;
extern _SDL_Joystick* di_open_joystick;  // null: none in use
