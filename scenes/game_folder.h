// game_folder.h: a game folder for one run of a test or tool, with the usual data but its own user/, snaps/
// and logs.
#pragma once
#include <string>
#include <vector>

// Makes it the working folder. What it lacks of the data in the present working folder is linked into it,
// file by file: so new files, and those that ut_save_file replaces, stay its own. False, after a line on
// standard error, when that fails.
bool scene_enter_game_folder(const std::string& path);
// The same, but all that the folder held is gone first.
bool scene_enter_new_game_folder(const std::string& path);

// The entries of the error log, but for the settings files that a new player lacks and the line of QUIT.
std::vector<std::string> scene_list_errors();
