// controls.h: uses and lists the controls of a window by their numbers, for tests and tools.
#pragma once
#include <string>

#include "ui/win.h"

// ---- using a control. These functions do what the mouse would do, call the control's callback and run one
// frame of the game. They return false and do nothing if the window has no such control, if the control
// doesn't react to the mouse, or if the value isn't possible.

// Presses a button, or changes a check box.
bool scene_press_control(WNT_win& win, int pane, int component);
// Sets a control to a value: for lists and choices a row, for key fields a key code. Sliders and spin buttons
// take the nearest possible value.
bool scene_set_control(WNT_win& win, int pane, int component, double value);
// Presses or sets a control as a text says: "PANE:COMPONENT" presses it, "PANE:COMPONENT=VALUE" sets it. For
// a text field, VALUE is the new text. A failure is reported on standard error.
bool scene_use_control(WNT_win& win, const std::string& word);

// Scrolls the control into sight and returns the position of its middle in x and y, for a Hand (hand.h) to
// click on. Returns false if the control can't be seen.
bool scene_reach_control(WNT_win& win, int pane, int component, int& x, int& y);

// Returns a line for each control in use: pane, component, kind, caption and value, separated by tabs. The
// value of a list or choice is its selected row. Below its line, there is a line for each of its rows: "row"
// and the row's text.
std::string scene_list_controls(const WNT_win& win);
// Returns a line with "error" and the text of this error window, or an empty text if the window is hidden.
std::string scene_list_error(const WNT_win& error_win);
