// The star table, read at every start, and generating systems: every click on the galactic map makes one.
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

// What the table costs at least: its bytes, read into new memory. Never freed, or the next run would get the
// same memory again.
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

// What a jump waits for behind the status box. Sol has 20 bodies.
static void measure_visit() {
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
    measure(
        "entering Sol, models and pictures included", [] { scene_enter_system(0); }, scene_leave_system);
}

void benchmark_starmap() {
    measure("the bytes of the star table alone", read_star_bytes);
    in_create_poly_defs();
    measure("the star table, read, sorted and indexed", gl_init, in_free_poly_defs);
    nm_load_city_names();
    txut_load_templates();
    gledld_load_system_files();
    measure("every 100th star's system, without models (1,158)", [] { sl_sum_systems(100); });
    measure_visit();
}
