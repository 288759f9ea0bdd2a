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
#include "ui/language.h"
#include "ui/win_build.h"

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

// Eight open windows that cover each other, with sliders and 2,000 characters of text.
static double det_window_time() {
    constexpr int count = 8;
    if (d3d_change_mode({1280, 1024, 32}, true)) exit(1);
    bm_load_bmp_files();
    ln_init();
    wn_init();
    static char text[500];
    for (size_t i = 0; i + 1 < sizeof text; ++i) text[i] = i % 50 == 49 ? '\n' : char('A' + i % 26);
    static int32_t value = 5;
    WNT_win* windows[count];
    for (int i = 0; i < count; ++i) {
        windows[i] = wn_new_window("speed");
        wn_set_window(*windows[i], "WINDOW", {20 + i * 100, 20 + i * 60, 500, 350});
        if (i % 2) {
            wn_add_text(*windows[i], 0, {20, 20, 440, 300}, WN_FRAMED, text);
            continue;
        }
        WNT_pane& pane = wn_add_components(*windows[i], 0, {20, 20, 440, 300}, WN_FRAMED, nullptr);
        for (int k = 0; k < 12; ++k)
            wn_add_slider(pane, k, "Velocity", 10 + k % 2 * 200, 30 + k / 2 * 40, 170, &value, 0, 10, 1);
    }
    wn_link_windows(windows, count);
    const double ms = det_milliseconds(100, [&] { wn_draw_window_table(windows, count); });
    d3d_close();
    return ms;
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
    printf("eight windows, without sending them\t%.2f ms\n", det_window_time());
    return 0;
}
