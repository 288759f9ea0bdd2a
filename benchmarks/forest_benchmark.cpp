// Trees: their designs, their planting, and what a forest adds to the frame.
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
    d3d_no_window = false;
    scene_start_game();
    scene_hold_ship(SCENE_GRASSLAND, scene_enter_ground(0, 3)->radius, 90);
    scene_set_sun(SCENE_GRASSLAND, 60);
    fr_leave_fractal();
    measure("to compare: the frame of Earth's ball from 2 radii", scene_finish_world);
    scene_enter_ground(0, 3);
    measure("the 20 designs of Earth", [] { ve_create_planet_vegetation(0, 3, ve_planet_vegetation); });
    scene_view_ground(SCENE_GRASSLAND, 500, 10, 60);
    measure("its forest from 500", scene_finish_world);
    const int trees = std::exchange(frve_trees.count, 0);
    frve_plants.count = 0;
    measure("the same ground, bare", scene_finish_world);

    frve_trees.count = trees;
    measure("a step of the tree pass", frve_create_vegetation, frve_begin_vegetation);
    for (int i = trees; i < FRVE_MAX_TREES; ++i) frve_trees.records[i] = frve_trees.records[i - trees];
    frve_trees.count = FRVE_MAX_TREES;
    measure("the cull of 98,000 trees", frve_cull_vegetation);
    in_shut_down();
}
