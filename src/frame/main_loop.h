// main_loop.h: runs the game frame by frame.
//
// The folder frame/ joins all other parts of the game: start-up, main loop, input, recordings and the crash
// handler. Begin here, then read init.cpp.
//
// The world moves one step (a tick) in each frame, so the game's speed depends on frames lasting 30 ms.
#pragma once
#include <cstdint>

constexpr int MAIN_FRAME_MS = 30;
// The date on which tests and tools start the game, in seconds since 1970: noon of 1 January 2026. Any date
// will do, as long as it is always the same.
constexpr int64_t MAIN_FIRST_DATE = 1'767'268'800;

// Runs frames until the player quits. Waits after each until 30 ms have passed.
void main_run();
// Runs one frame without waiting, as if 30 ms had passed since the last frame. For tests and tools.
void main_step();
// Runs one frame at this time: milliseconds since the game began, and the date in seconds since 1970.
// main_run and main_step call this. Apart from these two numbers and the player's input, nothing from
// outside affects a frame.
void main_frame(uint32_t milliseconds, int64_t date);
