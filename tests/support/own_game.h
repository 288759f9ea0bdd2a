// own_game.h: the whole game at 800 x 600, in a game folder of its own, for as long as this lives.
#pragma once
#include "frame/init.h"
#include "galaxy/star_system.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "support/own_folder.h"

struct Own_game {
    Own_folder folder;
    Own_game() {
        std::filesystem::current_path(folder.before);  // where the data lies
        if (!scene_enter_game_folder(folder.path)) abort();
        scene_start_game(800, 600);
    }
    ~Own_game() { in_shut_down(); }
};

// Beside Earth, with the sun out of sight: its corona moves even while the world stands still.
inline void fly_to_a_still_view() {
    scene_fly_beside();
    pl_planets[0].object->position = {20 * pl_planets[0].radius, 0, 20 * pl_planets[0].radius};
}
