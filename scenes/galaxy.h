// galaxy.h: the galaxy alone, without the rest of the game.
#pragma once
#include <cstdint>

// The game folder's stars, names and system files. Does nothing while there are stars.
void scene_start_galaxy();

int scene_find_star(long hip);  // its index; -1 when there is none, and nothing is logged

// Bodies, nebulae and stations alone, where a jump would take too long or bring too much. Their builders must
// have been started. The time is that of the orbits, in seconds.
void scene_enter_system(int hip, uint32_t time = 0);  // in place of the last one
void scene_leave_system();
