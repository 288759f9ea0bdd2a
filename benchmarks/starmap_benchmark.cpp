// The star table, read at every start, and generating systems: every click on the galactic map makes one.
#include <cstdio>
#include <cstdlib>

#include "benchmark.h"
#include "planets/texture_utility.h"
#include "starmap/galaxy.h"
#include "starmap/galaxy_edit_load.h"
#include "starmap/name.h"
#include "starmap/system_text.h"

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

void benchmark_starmap() {
    measure("the bytes of the star table alone", read_star_bytes);
    measure("the star table, read, sorted and indexed", gl_init);
    nm_load_city_names();
    txut_load_templates();
    gledld_load_system_files();
    measure("every 100th star's system, without models (1,158)", [] { sl_sum_systems(100); });
}
