// galaxy.h: uses the galaxy alone, without starting the rest of the game.
#pragma once
#include <cstdint>

// Loads the stars, names and system files of the game folder. Does nothing if stars are already loaded.
void scene_start_galaxy();

// Returns -1 if no star has this Hipparcos number. Unlike gldb_find_hip_id, this function then logs no error.
int scene_find_star(long hip);

// Creates the bodies, nebulae and stations of a system, but no ships. Deletes the previous system first. The
// parts of the game that build planets and stations must have been started. `time` (in seconds) decides where
// the bodies are on their orbits.
void scene_enter_system(int hip, uint32_t time = 0);
void scene_leave_system();  // deletes the bodies, nebulae and stations of the system
