// clock.h: the game's clocks. The main loop sets them at the start of each frame; nobody else asks the
// operating system for the time.
#pragma once
#include <cstdint>

extern uint32_t main_seconds;      // seconds since the last jump into a star system; printed in the error log
extern uint32_t main_frame_count;  // frames since the main loop started
extern uint16_t main_fps;          // frames that were drawn in the last full second
extern uint32_t main_frame_ms;     // milliseconds from the start of the program to the start of this frame
extern int64_t main_date;          // date and time at the start of this frame, in seconds since 1970 (UTC)
