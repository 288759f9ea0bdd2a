// The word speed: how long costly things take, a line each. Whoever builds one adds it here. Other work on
// the machine slows all of them: the best of several runs counts.
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "device/system.h"
#include "frame/maths.h"
#include "inspect.h"
#include "starmap/galaxy.h"
#include "starmap/galaxy_edit_load.h"
#include "starmap/name.h"
#include "starmap/system_text.h"

template <typename Work>
static double det_milliseconds(int runs, Work work) {
    double best = 1e9;
    while (runs--) {
        const int64_t start = sy_counter();
        work();
        best = std::min(best, 1e3 * double(sy_counter() - start) / double(sy_counter_frequency()));
    }
    return best;
}

// What the star table costs at least: its bytes, read into new memory. Never freed, or the next run would get
// the same memory again.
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

int inspect_speed(const Words&) {
    mt_init_tables();
    const double bytes = det_milliseconds(5, read_star_bytes);
    const double stars = det_milliseconds(5, gl_init);
    printf("star table, its bytes alone\t%.1f ms\n", bytes);
    printf("star table, read, sorted and indexed\t%.1f ms\t%.1f times the bytes\n", stars, stars / bytes);

    nm_load_city_names();
    gledld_load_system_files();
    SLT_galaxy_sum sum = {};
    const double systems = det_milliseconds(3, [&sum] { sum = sl_sum_systems(10); });
    printf("star systems without models\t%.0f a second\n", sum.systems * 1e3 / systems);
    return 0;
}
