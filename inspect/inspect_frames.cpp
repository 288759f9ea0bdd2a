// frames N FILE.png: the picture that the game shows after so many frames, without anybody's input.
#include <cstdio>
#include <cstdlib>

#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "inspect.h"

int inspect_frames(const Words& arguments) {
    const int count = atoi(arguments[0].c_str());
    if (count < 1) {
        fprintf(stderr, "inspect: the number of frames is at least 1\n");
        return 2;
    }
    const D3DT_mode mode = {1280, 1024, 32};
    in_start(&mode);
    for (int i = 0; i < count; ++i) main_step();
    std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    write_png(arguments[1], pixels.data(), d3d_screen_width, d3d_screen_height);
    in_shut_down();
    return 0;
}
