// pointer.h: the mouse pointer and the wheel, in this frame and in the previous frame.
#pragma once
#include <cstdint>

// The pointer's position, in pixels of the picture. ct_wheel grows by 120 with each notch of the wheel.
// ct_prev_* are the values of the last frame.
extern int32_t ct_cursor_x, ct_cursor_y, ct_wheel;
extern int32_t ct_prev_cursor_x, ct_prev_cursor_y, ct_prev_wheel;
// Returns how far the wheel has turned in this frame: 120 for each notch at the highest sensitivity. The sign
// is reversed if the player has inverted the wheel.
int32_t ct_det_wheel_step();

void ct_read_pointer();  // updates pointer and wheel; call it in each frame after di_read_devices
