// inspect_stage.cpp: a command that plays a script, which places ships and debris in empty space.
#include <fstream>
#include <sstream>

#include "frame/init.h"
#include "inspect.h"
#include "scenes/stage.h"

// stage FILE: follows the lines of this file, which place ships in empty space and let things happen to them.
// scenes/stage.h explains the lines, and inspect/stages/ has examples.
int inspect_stage(const Arguments& arguments) {
    const std::ifstream file(caller_path(arguments[0]));
    if (!file) {
        fprintf(stderr, "%s can't be read\n", arguments[0].c_str());
        return 1;
    }
    std::ostringstream lines;
    lines << file.rdbuf();
    scene_save_picture = save_picture;
    const bool good = scene_play(lines.str());
    in_shut_down();
    return !good;
}
