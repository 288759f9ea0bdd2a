// saves.h: games worth saving, and saves that have come to harm. In the started game, in a folder of its own
// (game_folder.h).
#pragma once
#include <cstdint>
#include <string>

// A new game jumps to that star and accepts the first three offers that lead elsewhere, whatever the rank.
// False when he is to dock and there is no station.
bool scene_begin_career(int star, bool docked);
// He comes to a system that he is to purge: his squadron is with him, pirates attack, missiles fly and a hold
// has been spilled. Nothing can destroy him.
void scene_begin_battle();

// Hipparcos number, screen mode, the player's mode, design, cash, cargo, ships, messages, contracts, offers
// and the world's sum, between tabs.
std::string scene_list_state();

struct Scene_mangling {
    int accepted = 0, refused = 0;
    int harmed = 0;  // refusals that changed the world all the same
};
// So many times, a word in use of that save is changed or the file is cut, and it is loaded; 20 frames follow
// when it is accepted. What is tried stands in user/mangled.txt, for when the game dies of it.
Scene_mangling scene_mangle_save(const std::string& path, int count, uint32_t seed);
