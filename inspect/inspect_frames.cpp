// inspect_frames.cpp: a command that runs the game without any input.
#include <cstdio>
#include <cstdlib>

#include "frame/init.h"
#include "inspect.h"
#include "scenes/game.h"

// frames N FILE.png: starts a game, and draws the picture that it shows after this number of frames.
int inspect_frames(const Arguments& arguments) {
    const int count = atoi(arguments[0].c_str());
    if (count < 1) {
        fprintf(stderr, "inspect: the number of frames is at least 1\n");
        return 2;
    }
    scene_start_game();
    scene_run_frames(count);
    save_picture(arguments[1]);
    in_shut_down();
    return 0;
}
