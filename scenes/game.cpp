#include "scenes/game.h"

#include "frame/init.h"
#include "frame/main_loop.h"

void scene_start_game(int width, int height) {
    const D3DT_mode mode = {width, height, 32};
    in_start(&mode);
}

void scene_run_frames(int count) {
    for (int i = 0; i < count; ++i) main_step();
}
