// options_benchmark.cpp: the options menu at 1280 x 1024 pixels: the diagnostics report, frames that show it,
// and a change of the display mode.
#include "base/options.h"
#include "benchmark.h"
#include "device/picture/d3d_lib_screen.h"
#include "frame/init.h"
#include "options/diagnostics.h"
#include "options/options_win.h"
#include "scenes/game.h"
#include "scenes/options.h"

// Measures writing the diagnostics report, drawing the options menu without and with this report, and a
// change of the display mode.
void benchmark_options() {
    d3d_no_window = false;
    scene_start_game();
    measure("writing the diagnostics report with all lists", [] { op_det_diagnostics(OP_WITH_LISTS); });
    scene_open_options("menu");
    measure("drawing the options menu, without sending it to the graphics card", op_draw_options);
    scene_open_options("diagnostics");
    measure("drawing the menu with the diagnostics report", op_draw_options);
    // Changes the height of the picture before each run, because choosing the present mode again would change
    // nothing.
    op_video_options.width = 1'280;
    op_video_options.bits = 32;
    measure("a change of the display mode", op_change_video_mode,
            [] { op_video_options.height = d3d_screen_height == 1'024 ? 800 : 1'024; });
    in_shut_down();
}
