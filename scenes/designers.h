// designers.h: finds and lists the windows of the designers (the screens for designing ships, trees and so
// on), for tests and tools. To use their controls, call the functions of controls.h, or move a simulated
// mouse (hand.h).
#pragma once
#include <cstdint>
#include <string>

#include "ui/win.h"

// Returns the window with this caption in the designer that is open, such as the ship designer. Ends the
// program if there is none.
WNT_win& scene_find_designer_window(const char* caption);
void scene_show_only(WNT_win& win);  // hides the designer's other windows, except its menu bar

// Returns a line for each control of a designer, also in hidden windows: window caption, pane, slot, kind,
// caption, minimum, maximum and step, separated by tabs. `mode` is the designer's screen mode
// (SC_SHIP_DESIGNER and so on).
std::string scene_list_designer_controls(uint32_t mode);
