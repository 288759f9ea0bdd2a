// stage FILE: plays the lines of that file on the empty stage (scenes/stage.h).
#include <fstream>
#include <sstream>

#include "frame/init.h"
#include "inspect.h"
#include "scenes/stage.h"

int inspect_stage(const Words& arguments) {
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
