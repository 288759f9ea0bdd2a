// pointer.h: the mouse pointer and the wheel, as screens and windows ask for them.
#pragma once
#include <cstdint>

// Pointer in pixels of the picture, and the wheel's running position, 120 a notch; of this and the last
// frame.
extern int32_t ct_cursor_x, ct_cursor_y, ct_wheel;
extern int32_t ct_prev_cursor_x, ct_prev_cursor_y, ct_prev_wheel;
int32_t ct_det_wheel_step();  // how far the wheel turned in this frame, by the player's settings

void ct_read_pointer();  // once a frame, after the devices are read
