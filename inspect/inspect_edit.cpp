// inspect_edit.cpp: a command that changes a star system with the game's system editor.
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "galaxy/galaxy_db.h"
#include "inspect.h"
#include "scenes/editor.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"

// Prints the bodies of the changed system, or the reason if the editor refuses a step. Returns the exit code.
static int edit(const Arguments& arguments) {
    const int star = gldb_find_hip_id(atoi(arguments[0].c_str()));
    if (star == -1) {
        fprintf(stderr, "inspect: no star has the number %s\n", arguments[0].c_str());
        return 2;
    }
    scene_open_editor(star);
    for (size_t i = 1; i < arguments.size(); ++i) {
        const std::string refusal = scene_edit(arguments[i]);
        if (refusal.empty()) continue;  // the step was done
        puts(refusal.c_str());
        return 1;
    }
    fputs(scene_list_edited_system().c_str(), stdout);
    return 0;
}

// edit HIP [STEP]...: changes a star system in the game's editor, by steps such as "delete:3"
// (scenes/editor.h lists them), and prints its bodies. The changes are saved in a temporary game folder,
// which is deleted at the end.
int inspect_edit(const Arguments& arguments) {
    std::string folder = std::filesystem::temp_directory_path() / "corvane_XXXXXX";
    if (!mkdtemp(folder.data()) || !scene_enter_game_folder(folder)) return 2;
    d3d_no_window = true;
    scene_start_game();
    const int result = edit(arguments);
    in_shut_down();
    std::filesystem::remove_all(folder);
    return result;
}
