// designers.h: the designers of a running game, for tests and tools. Their controls are worked with
// scenes/controls.h, or by a Hand.
#pragma once
#include <cstdint>
#include <string>

#include "ui/win.h"

// Of the designer that is shown; ends the program when it has none with that caption.
WNT_win& scene_find_designer_window(const char* caption);
void scene_show_only(WNT_win& win);  // hides that designer's other windows, but for the menu bar

// A line for each control of that designer, of hidden windows too: window caption, pane, slot, kind, caption,
// minimum, maximum and step, separated by tabs.
std::string scene_list_designer_controls(uint32_t mode);
