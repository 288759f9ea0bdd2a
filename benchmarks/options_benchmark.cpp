// The options menu at 1280 x 1024: the report, a frame that shows it, a change of the display mode.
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
    measure("the report with its lists", [] { op_det_diagnostics(OP_WITH_LISTS); });
    scene_open_options("menu");
    measure("the menu alone, without sending it", op_draw_options);
    scene_open_options("diagnostics");
    measure("the same with the report", op_draw_options);
    op_video_options.width = 1'280;
    op_video_options.bits = 32;
    measure("a change of the display mode", op_change_video_mode,
            [] { op_video_options.height = d3d_screen_height == 1'024 ? 800 : 1'024; });
    in_shut_down();
}
