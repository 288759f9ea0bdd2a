// di_local.h: declarations that only the files for input share. Tests also use the functions that return an
// SDL_HapticEffect (a description of a force for SDL), because these don't need a joystick.
#pragma once
#include <SDL.h>

#include <string>

#include "base/maths.h"

extern SDL_Haptic* ff_device;  // the joystick that can push back; null for none
// Sets op_input_options.force_feedback to 1 if the joystick can push back, otherwise to 0. If it can, also
// starts the stick's spring and friction.
void ff_open(SDL_Joystick* joystick);
void ff_close();
// Restarts the stick's spring and friction if the joystick has stopped these forces.
void ff_restart_lost_conditions();

SDL_HapticEffect ff_det_condition(Uint16 type, int strength);  // spring or friction; strength in per cent
SDL_HapticEffect ix_det_recoil(int effect);                    // effect: IX_RAIL_GUN or IX_PLASMA
// A push on the stick. The parameters are those of ix_create_const_force_ifx.
SDL_HapticEffect ix_det_const_force(const MTT_vector& direction, float magnitude, float seconds);

// A keyboard layout: a function that returns the Unicode character that a key types without Shift.
using DIT_layout = int (*)(int code);
// Returns what is printed on a key with this keyboard layout. If the game's font lacks this character, or
// another key is already named after it, returns the key's position, such as "Right of P".
std::string di_det_key_name(int code, DIT_layout layout);
