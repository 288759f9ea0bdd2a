// options_benchmark.cpp: how long the options menu takes at 1280 x 1024 pixels: to write the diagnostics
// report, to draw the menu with and without this report, and to change the display mode.
#include "base/options.h"
#include "benchmark.h"
#include "device/picture/d3d_lib_screen.h"
#include "frame/init.h"
#include "options/diagnostics.h"
#include "options/options_win.h"
#include "scenes/game.h"
#include "scenes/options.h"

void benchmark_options() {
    d3d_no_window = false;
    scene_start_game();
    measure("writing the diagnostics report with all lists", [] { op_det_diagnostics(OP_WITH_LISTS); });
    scene_open_options("menu");
    measure("drawing the options menu, without sending it to the graphics card", op_draw_options);
    scene_open_options("diagnostics");
    measure("drawing the menu with the diagnostics report", op_draw_options);
    // Each run must choose another height, because choosing the present mode again would change nothing.
    const auto choose_other_height = [] {
        op_video_options.height = d3d_screen_height == 1'024 ? 800 : 1'024;
    };
    op_video_options.width = 1'280;
    op_video_options.bits = 32;
    measure("a change of the display mode", op_change_video_mode, {.before_each_run = choose_other_height});
    in_shut_down();
}
