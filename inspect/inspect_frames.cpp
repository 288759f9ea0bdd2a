// frames N FILE.png: the picture that the game shows after so many frames, without anybody's input.
#include <cstdio>
#include <cstdlib>

#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "inspect.h"
#include "scenes/game.h"

int inspect_frames(const Words& arguments) {
    const int count = atoi(arguments[0].c_str());
    if (count < 1) {
        fprintf(stderr, "inspect: the number of frames is at least 1\n");
        return 2;
    }
    scene_start_game();
    scene_run_frames(count);
    std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    write_png(arguments[1], pixels.data(), d3d_screen_width, d3d_screen_height);
    in_shut_down();
    return 0;
}
