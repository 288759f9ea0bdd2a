// game_folder.h: makes a game folder for one run of a test or tool. It has the usual data, but its own user/,
// snaps/ and logs.
#pragma once
#include <string>
#include <vector>

// Creates the folder if necessary and makes it the working folder. Links all data files of the previous
// working folder into it, except files that it already has. What the game writes from now on goes into this
// folder, and the previous one stays as it is. On failure, prints a line to standard error and returns false.
bool scene_enter_game_folder(const std::string& path);
// Like scene_enter_game_folder, but first deletes everything that is already in the folder.
bool scene_enter_new_game_folder(const std::string& path);

// Returns the errors in the error log. Leaves out two things that are normal: the missing settings files of a
// new player, and the line that the end of the game writes.
std::vector<std::string> scene_list_errors();
