// di_local.h: what the input files share among themselves. The functions that fill an SDL_HapticEffect need
// no joystick, so tests call them too.
#pragma once
#include <SDL.h>

#include <string>

#include "base/maths.h"

extern SDL_Haptic* ff_device;          // null: no force-feedback joystick is in use
void ff_open(SDL_Joystick* joystick);  // sets op_input_options.force_feedback
void ff_close();
void ff_restart_lost_conditions();

// The strength is in per cent.
SDL_HapticEffect ff_det_condition(Uint16 type, int strength);
SDL_HapticEffect ix_det_recoil(int effect);
SDL_HapticEffect ix_det_const_force(const MTT_vector& direction, float magnitude, float seconds);

// The key's name with that layout, which tells what a key of that code gives without Shift, as Unicode.
using DIT_layout = int (*)(int code);
std::string di_det_key_name(int code, DIT_layout layout);
