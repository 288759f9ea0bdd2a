// A frame of each designer, with its largest window open.
#include <algorithm>
#include <string>

#include "benchmark.h"
#include "designers/designers.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "scenes/designers.h"
#include "scenes/game.h"
#include "scenes/options.h"

void benchmark_designers() {
    d3d_no_window = false;
    scene_start_game();
    scene_leave_title();
    for (const DST_designer& designer : ds_designers()) {
        if (designer.windows.empty()) continue;
        ds_enter(designer.mode);
        WNT_win& largest = *std::ranges::max(designer.windows, {}, [](const WNT_win* win) {
            return win->menu_bar ? 0 : win->width * win->height;
        });
        scene_show_only(largest);
        const std::string what =
            "designer " + std::to_string(designer.mode) + " with " + largest.name + ", a frame";
        measure(what.c_str(), [] { scene_run_frames(1); });
    }
    in_shut_down();
}
