// inspect_saves.cpp: commands that save and load games, and load damaged files.
#include <algorithm>
#include <cinttypes>
#include <csignal>
#include <cstdio>

#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "frame/init_options.h"
#include "inspect.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/saves.h"
#include "world/world.h"

static bool start_in(const std::string& folder) {
    if (!scene_enter_game_folder(caller_path(folder))) return false;
    scene_start_game();
    return true;
}

// scene_list_state (scenes/saves.h) explains the line. Returns `result`, the exit code of the command.
static int print_state(int result) {
    printf("%s\n", scene_list_state().c_str());
    fflush(stdout);
    return result;
}

// save FOLDER HIP TICKS [docked] [twice] [crash]: begins a game at this star, plays for a while and saves the
// game in this folder. With "twice", saves it two times, one directly after the other. With "crash", the
// program crashes, and the crash handler saves the game.
int inspect_save(const Arguments& arguments) {
    const auto has = [&arguments](const char* word) {
        return std::count(arguments.begin() + 3, arguments.end(), word);
    };
    if (has("docked") + has("twice") + has("crash") != std::ssize(arguments) - 3) {
        fprintf(stderr, "inspect: only \"docked\", \"twice\" and \"crash\" may follow the ticks\n");
        return 2;
    }
    if (!start_in(arguments[0])) return 1;
    if (!scene_begin_career(find_star(arguments[1]), has("docked"))) {
        fprintf(stderr, "inspect: there is no station to dock at\n");
        return 2;
    }
    scene_run_frames(atoi(arguments[2].c_str()));
    // sv_save_game returns 1 on failure, which becomes the exit code.
    if (!has("crash"))
        return print_state(sv_save_game(SV_BY_PLAYER) || (has("twice") && sv_save_game(SV_BY_PLAYER)));
    print_state(0);
    return raise(SIGSEGV);  // the crash; its handler ends the program
}

// load LOAD|JUMP TICKS FILE...: loads each file and plays for a while if it was accepted. LOAD loads the
// whole world, JUMP only the player, who then jumps into the saved star system. Prints for each file whether
// it was accepted, the reason if not, the checksum of the world before loading, and the state of the game
// afterwards.
int inspect_load(const Arguments& arguments) {
    const bool jump = arguments[0] == "JUMP";
    if (!jump && arguments[0] != "LOAD") {
        fprintf(stderr, "inspect: the loaders are LOAD and JUMP\n");
        return 2;
    }
    d3d_no_window = in_default_settings = true;
    scene_start_game();
    for (size_t i = 2; i < arguments.size(); ++i) {
        const uint64_t sum = rec_det_world_sum();
        std::string text = "-";
        const int refused =  // 1 if the file can't be loaded; then `text` says why
            (jump ? ld_load_game_jump : ld_load_game)(caller_path(arguments[i]).c_str(), text);
        printf("%s\t%s\t%016" PRIx64 "\t", refused ? "refused" : "accepted", text.c_str(), sum);
        print_state(refused);
        if (!refused) scene_run_frames(atoi(arguments[1].c_str()));
    }
    return 0;
}

// resave FOLDER FILE: loads a saved game and saves it again in this folder.
int inspect_resave(const Arguments& arguments) {
    if (!start_in(arguments[0])) return 1;
    if (std::string text; ld_load_game(caller_path(arguments[1]).c_str(), text)) {
        fprintf(stderr, "inspect: %s\n", text.c_str());
        return 1;
    }
    return print_state(sv_save_game(SV_BY_PLAYER));
}

// mangle FOLDER COUNT [SEED]: saves a game in the middle of a battle, and loads copies with random damage.
// Prints how many were accepted, how many refused, and how many of the refused files have changed the game.
// That must be none.
int inspect_mangle(const Arguments& arguments) {
    d3d_no_window = true;
    if (!start_in(arguments[0])) return 1;
    scene_begin_battle();
    if (sv_save_game(SV_BY_PLAYER)) return 1;
    const int seed = arguments.size() > 2 ? atoi(arguments[2].c_str()) : 1;
    const Scene_mangling result = scene_mangle_save(sv_last_path, atoi(arguments[1].c_str()), uint32_t(seed));
    printf("accepted\t%d\nrefused\t%d\nharmed\t%d\n", result.accepted, result.refused, result.harmed);
    return result.harmed != 0;
}
