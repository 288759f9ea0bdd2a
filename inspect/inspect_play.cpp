// inspect_play.cpp: commands that play a recorded run of the game, and play at random.
#include <cinttypes>
#include <cstdio>
#include <cstdlib>

#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "frame/recording.h"
#include "inspect.h"
#include "scenes/game_folder.h"
#include "scenes/monkey.h"
#include "ships/hw_ship.h"
#include "world/world.h"

// play RUN [FRAME FILE.png]...: plays a recorded run (frame/recording.h) and writes pictures of these frames.
// Prints the number of frames and the checksum of the world at the end.
int inspect_play(const Arguments& arguments) {
    RECT_run run;
    if (rec_load_run(caller_path(arguments[0]).c_str(), run)) return 1;
    // If newcomer_cash is 0 or more, the recorded player began in a new game folder, with this much cash. The
    // recording must be played from the same beginning.
    if (run.newcomer_cash >= 0 && !scene_enter_new_game_folder("../played")) return 1;
    in_start(&run.mode);
    if (run.newcomer_cash >= 0) hwsh_player().cash = run.newcomer_cash;
    di_play_input(&run.frames);
    size_t frame = 0;
    while (di_next_input() && !op_quit_request) {
        main_step();
        ++frame;
        for (size_t i = 1; i + 1 < arguments.size(); i += 2) {
            if (strtoul(arguments[i].c_str(), nullptr, 10) == frame) save_picture(arguments[i + 1]);
        }
    }
    printf("%zu frames, world %016" PRIx64 "\n", frame, rec_det_world_sum());
    di_play_input(nullptr);
    in_shut_down();
    return 0;
}

// monkey SEED FRAMES: presses keys and buttons at random (scenes/monkey.h). Prints the frames in each screen
// mode, the number of jumps, loaded games and errors, and the checksum of the world. Draws pictures only if
// the seed is a multiple of 4. The run is recorded in monkey/SEED/user/run.txt, beside the game folder.
int inspect_monkey(const Arguments& arguments) {
    const uint32_t seed = uint32_t(atoll(arguments[0].c_str()));
    if (!scene_enter_new_game_folder("../monkey/" + std::to_string(seed))) return 1;
    constexpr uint32_t DRAWN_SEEDS = 4;
    d3d_no_window = seed % DRAWN_SEEDS != 0;
    const Monkey_report report = scene_run_monkey(seed, atoi(arguments[1].c_str()));
    for (const auto& [mode, frames] : report.frames) printf("%u\t%d\n", mode, frames);
    printf("jumps\t%d\nloads\t%d\nerrors\t%zu\nworld\t%016" PRIx64 "\n", report.jumps, report.loads,
           report.errors.size(), report.world);
    for (const std::string& entry : report.errors) fprintf(stderr, "%s", entry.c_str());
    return !report.errors.empty();
}
