// play RUN [FRAME FILE.png]...: plays a recorded run (frame/recording.h) without a window, writes the
// pictures of those frames, and prints the sum of the world at the end.
#include <cinttypes>
#include <cstdio>
#include <cstdlib>

#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "frame/recording.h"
#include "inspect.h"

int inspect_play(const Words& arguments) {
    RECT_run run;
    if (rec_load_run(caller_path(arguments[0]).c_str(), run)) return 1;
    in_start(&run.mode);
    di_play_input(&run.frames);
    size_t frame = 0;
    while (di_next_input() && !op_quit_request) {
        main_step();
        ++frame;
        for (size_t i = 1; i + 1 < arguments.size(); i += 2) {
            if (strtoul(arguments[i].c_str(), nullptr, 10) == frame) save_picture(arguments[i + 1]);
        }
    }
    printf("%zu frames, world %016" PRIx64 "\n", frame, rec_det_world_sum());
    di_play_input(nullptr);
    in_shut_down();
    return 0;
}
