// pointer.h: the mouse pointer and the wheel, as screens and windows ask for them.
#pragma once
#include <cstdint>

// Position of the pointer in pixels of the picture, and of the wheel, which grows by 120 with each notch.
// ct_prev_* are the values of the last frame.
extern int32_t ct_cursor_x, ct_cursor_y, ct_wheel;
extern int32_t ct_prev_cursor_x, ct_prev_cursor_y, ct_prev_wheel;
// Returns how far the wheel has turned in this frame, changed by the player's settings: sensitivity,
// direction.
int32_t ct_det_wheel_step();

void ct_read_pointer();  // updates pointer and wheel; call it in each frame after di_read_devices
