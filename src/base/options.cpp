#include "base/options.h"

OPT_video_options op_video_options;
OPT_input_options op_input_options;
OPT_window_options op_window_options;
OPT_user_options op_user_options;

uint8_t op_options_active;
int32_t op_quit_request, op_mode_index = -1;

bool op_uses_joystick() {
    return op_input_options.control_method >= OP_JOYSTICK_PITCH_ROLL;
}

bool op_joystick_sets_speed() {
    return op_uses_joystick() && op_input_options.joystick_throttle;
}
