// clock.h: the game's clocks. The main loop sets them at the start of each frame. All other code uses these
// variables, so that a recorded game runs again in the same way; only measurements of speed and the progress
// bar call sy_counter.
#pragma once
#include <cstdint>

extern uint32_t main_seconds;      // seconds since the last jump into a star system; the logs show them
extern uint32_t main_frame_count;  // frames since the main loop started
extern uint16_t main_fps;          // frames that were drawn in the last full second
extern uint32_t main_frame_ms;     // milliseconds from the start of the main loop to the start of this frame
extern int64_t main_date;          // date and time at the start of this frame, in seconds since 1970 (UTC)
