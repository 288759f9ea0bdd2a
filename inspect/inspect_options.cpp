// inspect_options.cpp: a command that uses the windows of the options menu.
#include <cstdio>

#include "frame/init.h"
#include "inspect.h"
#include "options/options_win.h"
#include "scenes/controls.h"
#include "scenes/game_folder.h"
#include "scenes/options.h"

// The arguments are those of inspect_options. Returns the exit code.
static int use_window(const Arguments& arguments) {
    WNT_win* win = scene_open_options(arguments[1]);
    if (!win) {
        fprintf(stderr, "inspect: the windows are");
        for (const char* name : SCENE_OPTIONS_WINDOWS) fprintf(stderr, " %s", name);
        fprintf(stderr, "\n");
        return 2;
    }
    constexpr size_t FIRST_CONTROL = 3;
    for (size_t i = FIRST_CONTROL; i < arguments.size(); ++i)
        if (!scene_use_control(*win, arguments[i])) return 2;
    printf("%s%s", scene_list_controls(*win).c_str(), scene_list_error(*op_error_win).c_str());
    return save_picture(arguments[2]);
}

// options FOLDER WINDOW FILE.png [PANE:COMPONENT[=VALUE]]...: starts the game with the settings in this
// folder, opens a window of the options menu, uses its controls, and prints a line for each control.
int inspect_options(const Arguments& arguments) {
    if (!scene_enter_game_folder(caller_path(arguments[0]))) return 1;
    in_start(nullptr);
    scene_leave_title();
    const int result = use_window(arguments);
    in_shut_down();
    return result;
}
