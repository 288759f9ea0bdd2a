// saves.h: creates games that are worth saving, and loads damaged saved games. The game must have been
// started, in a folder of its own (game_folder.h).
#pragma once
#include <cstdint>
#include <string>

// Begins a new game, jumps to the star and accepts the first three offers that lead to other stars, whatever
// the player's rank is. With `docked`, the player's ship is in a station: returns false if there is none.
bool scene_begin_career(int star, bool docked);
// Begins a new game in the middle of a battle: a contract to drive pirates out of a system, with a squadron,
// attacking pirates, flying missiles and debris with cargo. The player's ship is repaired all the time, so it
// can't be destroyed.
void scene_begin_battle();

// Returns a line that describes the game, to compare it after loading: Hipparcos number, screen mode, the
// player's mode, ship and cash, mass of the cargo, numbers of ships, messages, contracts and offers, and the
// checksum of the world. The values are separated by tabs.
std::string scene_list_state();

// How many damaged files were accepted, how many were refused, and how many of the refused ones have changed
// the world although they must not.
struct Scene_mangling {
    int accepted = 0, refused = 0;
    int harmed = 0;
};
// Damages a copy of a saved game `count` times in different ways, and loads it each time. If it is accepted,
// the game must survive 20 frames. Before each try, user/mangled.txt says what was damaged: so it is known
// after a crash.
Scene_mangling scene_mangle_save(const std::string& path, int count, uint32_t seed);
