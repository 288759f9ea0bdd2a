// own_game_folder.h: gives a test a working folder in which the game can run, so that the saves and settings
// of the test don't get in the way of other tests. The folder is deleted at the end of the test.
#pragma once
#include "scenes/game_folder.h"
#include "support/own_folder.h"

struct Own_game_folder : Own_folder {
    bool has_data;  // whether the game's data files could be linked into the folder
    Own_game_folder() {
        std::filesystem::current_path(before);  // where the game's data files are
        has_data = scene_enter_game_folder(path);
    }
};
