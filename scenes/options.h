// options.h: opens the options menu of a running game in the way that the player opens it.
#pragma once
#include <string>

#include "ui/win.h"

constexpr const char* SCENE_OPTIONS_WINDOWS[] = {"menu",  "video",       "windows", "diagnostics",
                                                 "music", "sound",       "input",   "keyboard",
                                                 "skin",  "preferences", "load",    "recycle"};

// Opens the options window of this name, through the menu. Returns null if SCENE_OPTIONS_WINDOWS doesn't
// contain the name.
WNT_win* scene_open_options(const std::string& name);
void scene_leave_title();  // presses BEGIN GAME in the menu, if the title screen is shown
