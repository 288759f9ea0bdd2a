// controls.h: the player's input of a frame: the pointer, the keys that work on every screen, and which
// handler the rest goes to.
#pragma once
#include <cstdint>

// Pointer in pixels of the picture, and the wheel's running position, 120 a notch; of this and the last
// frame.
extern int32_t ct_cursor_x, ct_cursor_y, ct_wheel;
extern int32_t ct_prev_cursor_x, ct_prev_cursor_y, ct_prev_wheel;
int32_t ct_det_wheel_step();  // how far the wheel turned in this frame, by the player's settings

extern int32_t ct_paused;        // the world stands still
extern uint8_t ct_command_lock;  // set to 1 by a key that must not repeat: no such key works for 4 frames

// Reads the devices and passes them to the handler of the screen mode. Returns whether that one took the
// input, so that nobody else acts on it.
bool get_user_input();
