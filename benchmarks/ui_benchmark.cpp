// ui_benchmark.cpp: drawing windows, which happens in each frame.
#include "benchmark.h"
#include "device/picture/bmp.h"
#include "ui/language.h"
#include "ui/win_build.h"

void benchmark_ui() {
    constexpr int COUNT = 8;
    d3d_open({1280, 1024, 32}, true);
    bm_load_bmp_files();
    ln_init();
    wn_init();
    // Every second window shows this text (rows of 50 characters), the others twelve sliders.
    static char text[500];
    for (size_t i = 0; i + 1 < sizeof text; ++i) text[i] = i % 50 == 49 ? '\n' : char('A' + i % 26);
    static int32_t value = 5;
    WNT_win* windows[COUNT];
    for (int i = 0; i < COUNT; ++i) {
        windows[i] = wn_new_window("benchmark");
        wn_set_window(*windows[i], "WINDOW", {20 + i * 100, 20 + i * 60, 500, 350});
        if (i % 2) {
            wn_add_text(*windows[i], 0, {20, 20, 440, 300}, WN_FRAMED, text);
            continue;
        }
        WNT_pane& pane = wn_add_components(*windows[i], 0, {20, 20, 440, 300}, WN_FRAMED, nullptr);
        for (int k = 0; k < 12; ++k)
            // Slot, caption, x, y, width, value, least and greatest value, step
            wn_add_slider(pane, k, "Velocity", 10 + k % 2 * 200, 30 + k / 2 * 40, 170, &value, 0, 10, 1);
    }
    wn_link_windows(windows, COUNT);
    measure("drawing eight windows, without sending them to the graphics card",
            [&] { wn_draw_window_table(windows, COUNT); });
}
