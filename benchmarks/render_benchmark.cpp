// render_benchmark.cpp: drawing ships: what the game computes for them before the graphics card draws.
#include <cstdio>

#include "benchmark.h"
#include "device/picture/bmp.h"
#include "frame/init_designs.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_ship.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship.h"
#include "weapons/sys_weapon_design.h"

static void place_ships(int in_view) {
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        hwsh_ships[i].object->position = {float(i % 20) * 100 - 950, float(i / 20) * 100 - 500, 2'000};
        if (i >= in_view) hwsh_ships[i].object->position.z = -2'000;  // behind the camera
    }
}

static void draw_ships() {
    rnsh_render_ships();
    rnsh_render_flames();
}

void benchmark_render() {
    d3d_open({1280, 1024, 32}, true);
    in_create_poly_defs();
    rn_init();
    hwsh_create_pools();
    bm_load_bmp_files();
    sd_init_design_library();
    sdwd_init();

    sdshwn_ship_type = 27;  // a large freighter with wings and four engines
    sdsh_create_ship();
    SDSHT_ship& design = sdsh_ship_temp.ship;
    constexpr bool ALIEN = false;
    constexpr int WEAPON_GRADE = 3;
    sdshwp_fit_ship_weapons(design, WEAPON_GRADE, ALIEN);
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        hwsh_ships[i].object = rn_take_polygon();
        hwsh_ships[i].ship = design;
        hwsh_ships[i].radius = design.size;
        hwsh_ships[i].speed = 5;
    }
    rn_view = {.left = 0, .right = 1280, .top = 0, .bottom = 1024, .focal_length = 1100, .in_window = false};
    for (int in_view : {0, 1, 40}) {
        place_ships(in_view);
        char what[80];
        snprintf(what, sizeof what, "500 ships with the most parts, %d in view", in_view);
        measure(what, draw_ships);
    }
}
