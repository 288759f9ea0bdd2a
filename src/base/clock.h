// clock.h: what time it is in the game. Set by the main loop once a frame; nobody else asks a clock.
#pragma once
#include <cstdint>

extern uint32_t main_seconds;      // since the last jump into a star system; every log line prints it
extern uint32_t main_frame_count;  // since the main loop started
extern uint16_t main_fps;          // frames of the last full second
extern uint32_t main_frame_ms;     // milliseconds from the start of the run to the start of this frame
extern int64_t main_date;          // the calendar clock at the start of this frame, seconds since 1970 (UTC)
