// Saved games at 1280 x 1024, amid a battle.
#include <filesystem>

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

void benchmark_saves() {
    const fs::path folder = fs::current_path() / ".saves_benchmark";
    if (!scene_enter_game_folder(folder)) return;
    d3d_no_window = false;
    scene_start_game();
    scene_begin_battle();
    measure("filling the image, without its picture", [] { sv_fill_image(SV_EMERGENCY); });
    measure("the same with it", [] { sv_fill_image(SV_BY_PLAYER); });
    measure("a whole save", [] { sv_save_game(SV_BY_PLAYER); });
    std::string text;
    measure("checking a file", [&text] { ld_check_file(sv_last_path, LD_LOAD, text); });
    measure("LOAD in space", [&text] { ld_load_game(sv_last_path, text); });
    for (int i = 0; i < 200; ++i)
        fs::create_hard_link(sv_last_path, "user/saves/" + std::to_string(i) + ".sav");
    measure("Escape with 200 saves", op_toggle_options);
    in_shut_down();
    fs::remove_all(folder);
}
