// rings_benchmark.cpp: how long the game takes for a planet's ring with many asteroids: to draw a frame of
// 1280 x 1024 pixels (compared with a frame that shows Earth), and to list and create the asteroids.
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "player/screen_camera.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/rings.h"
#include "surface/ring/ring_render.h"

void benchmark_rings() {
    constexpr int SOL = 0, EARTH = 3;
    constexpr Ground_place SEA = {.latitude = -3, .longitude = 140};
    d3d_no_window = false;
    scene_start_game();
    const PLT_planet& earth = *scene_enter_ground(SOL, EARTH);
    scene_hold_ship(SEA, earth.radius, 90);  // looks straight down (90 degrees) from a height of one radius
    scene_set_sun(SEA, 60);                  // degrees above the horizon
    measure("to compare: a frame that shows all of Earth", scene_finish_world);

    constexpr int HIP = 4, GIANT = 7;  // a gas giant with a ring of many asteroids
    scene_enter_ring(HIP, GIANT, {.across = 0.5, .longitude = 30, .height = 0});
    scene_set_sun_behind();
    measure("a frame in the middle of a ring", scene_finish_world);
    printf("%9zu     asteroids, %zu in sight\n", frrg_act_asteroids.size(), frrg_visible_asteroids.size());
    measure("finding the visible asteroids", frrg_cull_asteroid);
    measure("listing the asteroids for the scanner", [] { frrg_list_asteroids(sc_camera_pos); });
    measure_surface_steps();  // in a ring, these are the steps that create asteroids
}
