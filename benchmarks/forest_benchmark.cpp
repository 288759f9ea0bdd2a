// forest_benchmark.cpp: creating the designs of trees, planting trees, and what a forest adds to a frame.
#include <algorithm>
#include <utility>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "life/plants/surface_vegetation.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "surface/fractal.h"

void benchmark_forest() {
    constexpr int SOL = 0, EARTH = 3;
    d3d_no_window = false;
    scene_start_game();
    // Looks straight down (90 degrees) from a height of one radius, with the sun 60 degrees above the
    // horizon. fr_leave_fractal unloads the detailed ground, so that the planet is drawn as from space.
    scene_hold_ship(SCENE_GRASSLAND, scene_enter_ground(SOL, EARTH)->radius, 90);
    scene_set_sun(SCENE_GRASSLAND, 60);
    fr_leave_fractal();
    measure("to compare: a frame that shows all of Earth", scene_finish_world);
    scene_enter_ground(SOL, EARTH);
    measure("creating the 20 designs of Earth's plants",
            [] { ve_create_planet_vegetation(SOL, EARTH, ve_planet_vegetation); });
    constexpr double HEIGHT = 500, PITCH = 10, SUN_HEIGHT = 60;  // the last two in degrees
    scene_view_ground(SCENE_GRASSLAND, HEIGHT, PITCH, SUN_HEIGHT);
    measure("a frame with a forest, from a height of 500", scene_finish_world);
    const int trees = std::exchange(frve_trees.count, 0);  // hides the trees for a moment
    frve_plants.count = 0;
    measure("the same frame without plants", scene_finish_world);

    frve_trees.count = trees;
    measure("a step of planting trees", frve_create_vegetation, {.before_each_run = frve_begin_vegetation});
    // Fills the rest of the pool with copies of the trees planted so far.
    for (int i = trees; i < FRVE_MAX_TREES; ++i) frve_trees.records[i] = frve_trees.records[i - trees];
    frve_trees.count = FRVE_MAX_TREES;
    measure("finding the visible ones of 98,000 trees", frve_cull_vegetation);
    in_shut_down();
}
