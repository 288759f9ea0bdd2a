// first_hour.h: the first hour of a new player, step by step as docs/playing.md tells it: change both
// together.
#pragma once
#include <cstdint>

// A new game from start-up on. The date picks the station where he begins; nothing else is set. He reads the
// screen and uses his hands (pilot.h), and Pilot_stuck tells which step didn't do what the text says.
void scene_play_first_hour(int64_t date, int loads);
