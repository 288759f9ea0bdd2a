// options.h: the options menu of a running game, opened as the player opens it.
#pragma once
#include <string>

#include "ui/win.h"

constexpr const char* SCENE_OPTIONS_WINDOWS[] = {"menu",  "video",       "windows", "diagnostics",
                                                 "music", "sound",       "input",   "keyboard",
                                                 "skin",  "preferences", "load",    "recycle"};

// Raises the menu, unless it is up, and presses the entry of that window. Null for any other name.
WNT_win* scene_open_options(const std::string& name);
void scene_leave_title();  // by the menu's BEGIN GAME; nothing happens on other screens
