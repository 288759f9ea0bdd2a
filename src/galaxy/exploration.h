// exploration.h: which planets and moons the player has explored. Saved with the game.
#pragma once
#include <cstdint>

// An array of GL_MAX_STARS words, one for each star, by Hipparcos number. Bit 0 is set once the player has
// entered the system, and bit n once the player has explored its body n.
extern uint32_t* gl_explore_db;

// Resets gl_explore_db to its state at the start of the game: humans know their own systems, and nothing
// else.
void gldb_init_explore_db();
bool gldb_det_planet_explored(int star, int body);
// Marks a body of the current system as explored, and tells the contracts that the player is there. If the
// body is new to the player, counts it in the player's service history, and the Royal Society sends a
// message. It sends another one when the whole system has been explored.
void gldb_set_planet_explored(int star, int body);
