// exploration.h: which worlds the player knows. Saved with the game.
#pragma once
#include <cstdint>

// By Hipparcos number: bit 0 the system was entered, bit n its body n was explored.
extern uint32_t* gl_explore_db;  // GL_MAX_STARS of them

// Forgets everything, for a new game. Human systems are known from the start.
void gldb_init_explore_db();
bool gldb_det_planet_explored(int star, int body);
// The player has come near a body of the current system. The Royal Society writes to him when it is new.
void gldb_set_planet_explored(int star, int body);
