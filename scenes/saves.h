// saves.h: begins games to save (a career, a battle), and loads damaged saved games. The game must have been
// started, in a folder of its own (game_folder.h).
#pragma once
#include <cstdint>
#include <string>

// Begins a new game, jumps to the star and accepts the first three offers that lead to other stars, whatever
// the player's rank is. With `docked`, the player's ship is in a station: returns false if there is none.
bool scene_begin_career(int star, bool docked);
// Begins a new game in the middle of a battle: a contract to rid a system of pirates or aliens, with a
// squadron, attacking pirates, flying missiles and debris with cargo. The player's ship is repaired in each
// frame.
void scene_begin_battle();

// Returns a line that describes the game, to compare it after loading: Hipparcos number, screen mode, the
// player's mode, ship and cash, mass of the cargo, numbers of ships, messages, contracts and offers, and the
// checksum of the world. The values are separated by tabs.
std::string scene_list_state();

struct Scene_mangling {             // what has happened to the damaged files
    int accepted = 0, refused = 0;  // number of files that could be loaded, and that couldn't
    int harmed = 0;                 // refused files that have changed the world, which must never happen
};
// Damages a copy of a saved game `count` times, and loads the copy each time. Each try changes a word of the
// file, or cuts off its end. If the game accepts a copy, it must then survive 20 frames. Before each try,
// writes to user/mangled.txt what was damaged, so that this is known after a crash.
Scene_mangling scene_mangle_save(const std::string& path, int count, uint32_t seed);
