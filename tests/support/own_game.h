// own_game.h: runs the whole game at 800 x 600, in a temporary game folder, as long as the Own_game exists.
#pragma once
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "render/poly_object.h"
#include "scenes/dock.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/patience.h"
#include "support/own_folder.h"
#include "surface/fractal.h"

struct Own_game {
    Own_folder folder;
    Own_game() {
        // scene_enter_game_folder fills the new folder with links to the game's data, which are in the folder
        // where the test program was started.
        std::filesystem::current_path(folder.before);
        if (!scene_enter_game_folder(folder.path)) abort();
        scene_start_game(800, 600);
    }
    ~Own_game() { in_shut_down(); }
};

// Docks the player at Luna and waits until the surface of this moon is loaded. It has no plants or animals
// for which the game would create models later. So if the pools have new models afterwards, these come from
// the test.
inline void settle_at_luna() {
    constexpr int LUNA = 10;
    if (!scene_enter_dock(gl_sol_index, LUNA)) abort();
    scene_repeat_until([] { return fr_surface_active && !fr_load_pending; }, main_step);
    scene_run_frames(100);
}

// Puts the player beside Earth with the sun out of sight, because the sun's corona moves even while the game
// is paused.
inline void fly_to_a_still_view() {
    scene_fly_beside();
    pl_planets[0].object->position = {20 * pl_planets[0].radius, 0, 20 * pl_planets[0].radius};
}
