#include "base/clock.h"

uint32_t main_seconds, main_frame_count, main_frame_ms;
uint16_t main_fps;
int64_t main_date;
