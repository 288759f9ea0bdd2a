// benchmark.cpp: the program behind tools/benchmark. `corvane_benchmarks FOLDER [PART]` measures all parts of
// the game, or only this part. FOLDER is the game folder.
#include "benchmark.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "base/maths.h"
#include "base/system.h"
#include "device/picture/d3d_lib.h"
#include "scenes/game.h"

// clang-format off
static const struct {
    const char* name;
    void (*run)();
} PARTS[] = {
    {"surface", benchmark_surface},
    {"dock", benchmark_dock},
    {"effects", benchmark_effects},
    {"flight", benchmark_flight},
    {"contracts", benchmark_contracts},
    {"mesh", benchmark_mesh},
    {"options", benchmark_options},
    {"saves", benchmark_saves},
    {"planets", benchmark_planets},
    {"render", benchmark_render},
    {"rings", benchmark_rings},
    {"ships", benchmark_ships},
    {"starmap", benchmark_starmap},
    {"traffic", benchmark_traffic},
    {"ui", benchmark_ui},
    {"editor", benchmark_editor},
    {"designers", benchmark_designers},
    {"scene", benchmark_scene},
    {"screens", benchmark_screens},
    {"forest", benchmark_forest},
    {"stations", benchmark_stations},
    {"animals", benchmark_animals},
    {"cities", benchmark_cities},
    {"city-frames", benchmark_city_frames},
    {"play", benchmark_play},
    {"start", benchmark_start},
};
// clang-format on

void measure(const char* what, const std::function<void()>& work, const Preparation& preparation) {
    constexpr double ENOUGH = 500;  // milliseconds for all runs together
    constexpr int FEWEST_RUNS = 3, MOST_RUNS = 1'000;
    double best = 1e9, sum = 0;
    for (int runs = 0; runs < FEWEST_RUNS || (sum < ENOUGH && runs < MOST_RUNS); ++runs) {
        if (preparation.before_each_run) preparation.before_each_run();
        const double time = scene_time(work);
        best = std::min(best, time);
        sum += time;
    }
    printf("%9.3f ms  %s\n", best, what);
}

int main(int argc, char** argv) {
    if (argc < 2 || !sy_enter_folder(argv[1])) {
        fprintf(stderr, "usage: corvane_benchmarks FOLDER [PART]\n");
        return 2;
    }
    d3d_no_window = true;
    mt_init_tables();
    int run = 0, broken = 0;  // benchmarks that were run, and those of them that have ended with an error
    for (const auto& part : PARTS) {
        if (argc > 2 && strcmp(argv[2], part.name)) continue;
        if (argc == 2) printf("%s\n", part.name);
        fflush(stdout);
        // Each benchmark runs in a process of its own, so that it starts with a fresh state of the game.
        if (const pid_t child = fork()) {
            int status = 1;
            waitpid(child, &status, 0);
            broken += status != 0;
        } else {
            part.run();
            fflush(stdout);
            _exit(0);
        }
        ++run;
    }
    return run == 0 || broken;  // `run` is 0 if no benchmark has the requested name
}
