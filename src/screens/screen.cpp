#include "screens/screen.h"

uint32_t sc_screen_mode;
MTT_vector sc_camera_pos;
int32_t sc_camera_angles[3];
MTT_vector sc_camera_view_dir = {0, 0, 1};
float sc_camera_speed;
