// surface_benchmark.cpp: how long the game takes for the surface of Earth: to draw it at 1280 x 1024 pixels,
// to build it, and to compute the altitude of a ship.
#include <algorithm>
#include <cstdio>

#include "base/options.h"
#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "ships/hw_ship.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

// Runs through all steps five times and, like `measure`, keeps the shortest time of each.
void measure_surface_steps() {
    constexpr double LONG = 1e9;  // milliseconds; longer than any step
    std::vector<double> best;     // shortest time of each step
    constexpr auto run_next_step = frsd_cull_sd_fractal_poly_faces;
    for (int cycle = 0; cycle < 5; ++cycle) {
        size_t step = 0;
        do {
            if (step == best.size()) best.push_back(LONG);  // the first cycle adds the steps to the list
            best[step] = std::min(best[step], scene_time(run_next_step));
            ++step;
        } while (fr_fractal_state != FR_PHASE_CYCLE_START);  // until the next cycle would begin
    }
    const auto slowest = std::max_element(best.begin(), best.end());
    printf("%9.3f ms  the slowest step of a cycle, number %td of %zu\n", *slowest, slowest - best.begin() + 1,
           best.size());
}

void benchmark_surface() {
    constexpr Ground_place PLACE = {-3, 140};  // latitude and longitude, far from cities
    d3d_no_window = false;
    scene_start_game();
    // Leave out plants and animals, which have benchmarks of their own.
    op_user_options.min_vegetation_size = op_user_options.min_animal_size = 1e6;
    constexpr int SOL = 0, EARTH = 3;
    PLT_planet& earth = *scene_enter_ground(SOL, EARTH);
    scene_hold_ship(PLACE, earth.radius, 90);  // looks straight down (90 degrees) from a height of one radius
    scene_set_sun(PLACE, 60);                  // degrees above the horizon
    measure("a frame that shows all of Earth", scene_finish_world);
    measure("loading the surface", [&] { fr_load_fractal(earth); });
    // The numbers are the height above the ground, how many degrees the ship looks down, and how many degrees
    // the sun stands above the horizon.
    scene_view_ground(PLACE, 40'000, 50, 60);
    measure("a frame above the clouds", scene_finish_world);
    scene_view_ground(PLACE, 6'000, 12, 60);
    measure("a frame among the clouds", scene_finish_world);
    scene_view_ground(PLACE, 300, 12, 60);
    measure("a frame near the ground", scene_finish_world);
    measure_surface_steps();
    measure("computing 1,000 altitudes", [] {
        float altitude;
        for (int i = 0; i < 1'000; ++i) fr_det_pos_altitude(hwsh_player().object->position, altitude);
    });
}
