#include "options/options.h"

OPT_video_options op_video_options;
OPT_input_options op_input_options;
OPT_window_options op_window_options;
OPT_user_options op_user_options;

uint8_t op_options_active;
int32_t op_quit_request, op_mode_index = -1;
