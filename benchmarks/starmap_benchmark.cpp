// starmap_benchmark.cpp: how long it takes to read the table of stars, as at each start of the game, and to
// generate star systems, as at each click on the galactic map.
#include <cstdio>
#include <cstdlib>

#include "benchmark.h"
#include "device/picture/bmp.h"
#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/name.h"
#include "galaxy/system_text.h"
#include "life/plants/tree.h"
#include "planets/planet_sphere.h"
#include "planets/ring.h"
#include "planets/texture/texture_utility.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"
#include "ui/win.h"

// Reads the file with the table of stars into memory and does nothing with it. Loading the table can't be
// faster than that. The memory is never freed, or later runs would get it again and be faster than the first.
static void read_star_bytes() {
    FILE* file = fopen("galaxy/gal_db.txt", "rb");
    if (!file) exit(1);
    fseek(file, 0, SEEK_END);
    const size_t size = size_t(ftell(file));
    rewind(file);
    static char* bytes;
    bytes = static_cast<char*>(malloc(size));
    if (fread(bytes, 1, size, file) != size) exit(1);
    fclose(file);
}

static void measure_visit() {
    // Starts the parts of the game that the bodies and stations of a system need.
    d3d_open({1280, 1024, 32}, true);
    rn_init();
    hwsh_create_pools();
    bm_load_bmp_files();
    wn_init();
    ve_init();
    txut_init();
    pl_init();
    plrg_init_ring_text();
    pl_create_planet_models();
    constexpr int SOL = 0;  // Hipparcos number
    measure("entering Sol, with all models and textures", [] { scene_enter_system(SOL); },
            {.before_each_run = scene_leave_system});
}

void benchmark_starmap() {
    measure("reading the file of the star table", read_star_bytes);
    in_create_poly_defs();
    // gl_init also creates the models of the sky. They are freed before each run.
    measure("reading, sorting and indexing the star table", gl_init, {.before_each_run = in_free_poly_defs});
    nm_load_city_names();
    txut_load_templates();
    gledld_load_system_files();
    measure("generating the systems of every 100th star (1,158), without models",
            [] { sl_sum_systems(100); });
    measure_visit();
}
