// main_loop.h: the frames of the game, one after the other.
//
// frame/ is the roof: start-up, main loop, who gets the input, recordings, the crash handler. Begin here,
// then init.cpp.
//
// A frame is a tick: the world moves once in each, so its speed hangs on their pace of 30 ms.
#pragma once
#include <cstdint>

constexpr int MAIN_FRAME_MS = 30;
// Of tests and tools: noon of 1 January 2026. Any date will do, as long as it is always the same.
constexpr int64_t MAIN_FIRST_DATE = 1'767'268'800;

void main_run();   // frames of at least 30 ms each, asleep in between, until the player quits
void main_step();  // one frame at once that counts as 30 ms, for tests and tools
// One frame at this time: the clock is all that a frame gets besides the input. Both of the above call it.
void main_frame(uint32_t milliseconds, int64_t date);
