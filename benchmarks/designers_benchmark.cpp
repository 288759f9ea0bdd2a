// designers_benchmark.cpp: a frame of each designer (the screens for designing ships, trees and so on) at
// 1280 x 1024 pixels, with its largest window open.
#include <algorithm>
#include <string>

#include "benchmark.h"
#include "designers/designers.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "scenes/designers.h"
#include "scenes/game.h"

void benchmark_designers() {
    d3d_no_window = false;
    scene_start_game();
    scene_run_frames(300);  // by then the ground of the nearest planet is built
    for (const DST_designer& designer : ds_designers()) {
        if (designer.windows.empty()) continue;
        ds_enter(designer.mode);
        WNT_win& win = **std::ranges::max_element(
            designer.windows, {}, [](const WNT_win* w) { return w->max_width * w->max_height; });
        win.width = win.max_width;
        win.height = win.max_height;
        scene_show_only(win);
        const std::string what = "screen mode " + std::to_string(designer.mode) + " with " + win.name;
        measure(what.c_str(), [] { scene_run_frames(1); });
    }
    in_shut_down();
}
