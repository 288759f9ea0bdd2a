#include "device/input/pointer.h"

#include "base/options.h"
#include "device/input/di_lib.h"

int32_t ct_cursor_x, ct_cursor_y, ct_wheel;
int32_t ct_prev_cursor_x, ct_prev_cursor_y, ct_prev_wheel;

void ct_read_pointer() {
    ct_prev_cursor_x = ct_cursor_x;
    ct_prev_cursor_y = ct_cursor_y;
    ct_prev_wheel = ct_wheel;
    ct_cursor_x = di_mouse_state.x;
    ct_cursor_y = di_mouse_state.y;
    ct_wheel = di_mouse_state.wheel;
}

int32_t ct_det_wheel_step() {
    const int32_t step = (ct_wheel - ct_prev_wheel) * op_input_options.wheel_sensitivity / 100;
    return op_input_options.invert_wheel ? -step : step;
}
