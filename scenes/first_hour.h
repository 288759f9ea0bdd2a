// first_hour.h: plays the first hour of a new player, step by step as docs/playing.md describes it. If you
// change this file or that text, change the other, too.
#pragma once
#include <cstdint>

// Starts a new game and plays it with keys and mouse (pilot.h), reading only what the screen shows. The date
// decides at which station the player begins; `loads` is how many loads of ore to sell. If a step doesn't
// have the result that docs/playing.md promises, throws Pilot_stuck with the name of the step.
void scene_play_first_hour(int64_t date, int loads);
