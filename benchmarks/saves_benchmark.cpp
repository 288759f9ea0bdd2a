// saves_benchmark.cpp: saving and loading a game in the middle of a battle, at 1280 x 1024 pixels.
#include <filesystem>

#include "base/options.h"
#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "options/options_win.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/saves.h"

namespace fs = std::filesystem;

// The "image" of a saved game is the content of its file, in memory.
void benchmark_saves() {
    const fs::path folder = fs::current_path() / ".saves_benchmark";
    if (!scene_enter_game_folder(folder)) return;
    d3d_no_window = false;
    scene_start_game();
    scene_begin_battle();
    measure("filling the image of a saved game, without its picture", [] { sv_fill_image(SV_EMERGENCY); });
    measure("filling the image with its picture", [] { sv_fill_image(SV_BY_PLAYER); });
    measure("a whole save", [] { sv_save_game(SV_BY_PLAYER); });
    std::string text;
    measure("reading and checking a file", [&text] { ld_check_file(sv_last_path, LD_LOAD, text); });
    measure("loading the game with LOAD", [&text] { ld_load_game(sv_last_path, text); });
    for (int i = 0; i < 200; ++i)
        fs::create_hard_link(sv_last_path, "user/saves/" + std::to_string(i) + ".sav");
    const auto close_menu = [] {
        if (op_options_active) op_toggle_options();
    };
    measure("opening the options menu when there are 200 saved games", op_toggle_options,
            {.before_each_run = close_menu});
    in_shut_down();
    fs::remove_all(folder);
}
