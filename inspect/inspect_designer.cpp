// inspect_designer.cpp: a command that opens a designer, uses its controls, and lists them.
#include <cstdio>
#include <cstdlib>

#include "designers/designers.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "inspect.h"
#include "scenes/controls.h"
#include "scenes/designers.h"
#include "scenes/game.h"

// The arguments are those of inspect_designer. Returns the exit code.
static int take_picture(const Arguments& arguments) {
    WNT_win* win = nullptr;  // the window that was shown last
    constexpr size_t FIRST_STEP = 4;
    for (size_t i = FIRST_STEP; i < arguments.size(); ++i) {
        if (arguments[i].find(':') == std::string::npos)
            scene_show_only(*(win = &scene_find_designer_window(arguments[i].c_str())));
        else if (!win || !scene_use_control(*win, arguments[i]))
            return 2;
    }
    scene_run_frames(2);  // so that the picture shows what the controls have changed
    return save_picture(arguments[3]);
}

// designer MODE [WIDTH HEIGHT FILE.png [STEP]...]: opens a designer (a screen for designing ships, trees and
// so on) and prints a line for each of its controls. MODE is the number of the screen. With a file name, also
// writes a picture. Before that, each STEP either shows the window with this caption alone, or uses one of
// its controls: PANE:COMPONENT[=VALUE].
int inspect_designer(const Arguments& arguments) {
    const uint32_t mode = uint32_t(atoi(arguments[0].c_str()));
    const bool with_picture = arguments.size() >= 4;
    if (!ds_find_designer(mode) || (arguments.size() > 1 && !with_picture)) {
        fprintf(stderr, "inspect: designer MODE [WIDTH HEIGHT FILE.png [STEP]...]; the modes are");
        for (const DST_designer& designer : ds_designers()) fprintf(stderr, " %u", designer.mode);
        fprintf(stderr, "\n");
        return 2;
    }
    d3d_no_window = !with_picture;
    if (with_picture)
        scene_start_game(atoi(arguments[1].c_str()), atoi(arguments[2].c_str()));
    else
        scene_start_game();
    ds_enter(mode);
    const int result = with_picture ? take_picture(arguments) : 0;
    printf("%s", scene_list_designer_controls(mode).c_str());
    in_shut_down();
    return result;
}
