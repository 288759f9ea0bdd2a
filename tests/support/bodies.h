// bodies.h: starts the parts of the game that tests need to enter star systems and draw planets.
#pragma once
#include "base/options.h"
#include "device/picture/bmp.h"
#include "life/plants/tree.h"
#include "mesh/poly_def.h"
#include "planets/planet.h"
#include "planets/planet_sphere.h"
#include "planets/ring.h"
#include "planets/texture/texture_utility.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"
#include "ui/win.h"

// Starts these parts of the game in the order in which they need each other. Does nothing when called again.
// The game runs without a window, unless the test has opened one with d3d_open.
inline void start_bodies() {
    if (pl_medium_planet_mesh) return;  // has been called before
    if (!d3d_screen_width) {            // the test hasn't called d3d_open
        d3d_no_window = true;
        d3d_open({640, 480, 32}, true);
    }
    scene_start_galaxy();
    op_video_options.surface_edge = 64;  // small textures for the ground, which take less time to paint
    in_create_poly_defs();
    rn_init();
    hwsh_create_pools();
    bm_load_bmp_files();
    wn_init();
    ve_init();
    txut_init_painters();
    txut_create_painted_maps();
    pl_init();
    plrg_init_ring_text();
    pl_create_planet_models();
}
