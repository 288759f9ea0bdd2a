// A dense ring: its picture at 1280 x 1024 beside that of Earth's ball, its lists and its machine.
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "player/screen_camera.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/rings.h"
#include "surface/ring/ring_render.h"

void benchmark_rings() {
    d3d_no_window = false;
    scene_start_game();
    const PLT_planet& earth = *scene_enter_ground(0, 3);
    scene_hold_ship({-3, 140}, earth.radius, 90);
    scene_set_sun({-3, 140}, 60);
    measure("Earth fills the picture from 2 radii", scene_finish_world);

    scene_enter_ring(4, 7, {0.5, 30, 0});
    scene_set_sun_behind();
    measure("in the middle of the ring", scene_finish_world);
    printf("%9zu     asteroids, %zu in sight\n", frrg_act_asteroids.size(), frrg_visible_asteroids.size());
    measure("their cull", frrg_cull_asteroid);
    measure("their lists", [] { frrg_list_asteroids(sc_camera_pos); });
    measure_surface_steps();
}
