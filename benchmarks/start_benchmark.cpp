// start_benchmark.cpp: how long the player waits for the start of the game and for jumps, until the first
// picture is shown, at 1280 x 1024 pixels.
#include <algorithm>
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "scenes/game.h"
#include "scenes/options.h"
#include "ships/hw_station.h"

// Runs the work only once, as the game does: a second run would be faster.
static double time_until_drawn(const std::function<void()>& work) {
    return scene_time([&work] {
        work();
        main_step();
        scene_wait_for_drawing();
    });
}

void benchmark_start() {
    d3d_no_window = false;
    const D3DT_mode mode = {1280, 1024, 32};
    printf("%9.3f ms  from the start to the title\n", time_until_drawn([&] { in_start(&mode); }));

    scene_leave_title();
    scene_fly_beside();  // leaves the dock
    std::vector<double> times;
    constexpr size_t JUMPS = 11;
    constexpr float NEAR = 15;  // parsecs from Sol
    for (int star = gl_sol_index + 1; star < gl_star_count && times.size() < JUMPS; ++star) {
        if (gldb_det_star_distance(gl_sol_index, star) > NEAR) continue;
        const double time = time_until_drawn([star] { sl_jump_to_solar_system(star, SL_VISIT, 0); });
        // Jumps into systems with a station take longest.
        if (hwst_stations[0].in_use) times.push_back(time);
    }
    std::ranges::sort(times);
    printf("%9.3f ms  a jump into a peopled system, the median of %zu\n", times[times.size() / 2],
           times.size());
    printf("%9.3f ms  the slowest of these jumps\n", times.back());
    in_shut_down();
}
