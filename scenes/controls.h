// controls.h: a window's controls, used and listed by their numbers, for tests and tools.
#pragma once
#include <string>

#include "ui/win.h"

// ---- What the mouse would do to it; then its callback runs, and a frame of the game. False, and nothing is
// done, when the window has no such control that takes the mouse, or the control can't take the value.
bool scene_press_control(WNT_win& win, int pane, int component);  // a button; a check box changes
// Lists and choices to that row, key fields to that code; sliders and spins stop at their ends.
bool scene_set_control(WNT_win& win, int pane, int component, double value);
// "PANE:COMPONENT" presses, "PANE:COMPONENT=VALUE" sets; a text field takes VALUE as its text. A failure is
// told on standard error.
bool scene_use_control(WNT_win& win, const std::string& word);

// Scrolls the control into sight and gives its middle, for a Hand to click. False when it can't be seen.
bool scene_reach_control(WNT_win& win, int pane, int component, int& x, int& y);

// A line for each control: pane, component, kind, caption and value, separated by tabs. The value of a list
// or choice is its selected row; its rows follow as "row" and their text.
std::string scene_list_controls(const WNT_win& win);
// "error" and its text as a line while that error window is shown, else empty.
std::string scene_list_error(const WNT_win& error_win);
