// win_build.h: functions that build windows. The code of a screen's window reads like a list of its controls:
//
//     WNT_win& win = *wn_new_window("gl_option_win");
//     wn_set_window(win, "OPTIONS", {20, 60, 360, 280});
//     WNT_pane& pane = wn_add_components(win, 0, {20, 20, 320, 220}, WN_FRAMED, gl_option_cb);
//     wn_add_check_box(pane, 10, "LOCK TO SELECTED SYSTEM", 10, 10, &gl_lock_system);
//     wn_add_slider(pane, 20, "STAR SCAN RADIUS", 10, 170, 250, &gl_scan_radius, 1, 8, 0.1);
//     wn_add_button(pane, 30, "FIND", 248, 90, WN_FIT_CAPTION);
//
// Functions that add a pane or a control return its record, so that the caller can set fields that are rarely
// needed:
//     wn_add_button(pane, 0, "VIDEO", 90, 40, 140).anchor = WN_CENTRE;
//
// Positions and sizes are in pixels, unless a name says otherwise, such as `characters`.
#pragma once
#include "ui/win.h"

struct KBT_key_map;

constexpr int WN_AUTO = WN_FIT_CAPTION;  // another name for WN_FIT_CAPTION

struct WNT_box {
    int32_t x, y, width, height;
};
struct WNT_size {
    int32_t width, height;
};
constexpr WNT_size WN_LEAST_SIZE = {80, 50};  // how small the player can make many windows

// Allocates a window, which exists until the game ends. The label names the memory in the diagnostics log.
WNT_win* wn_new_window(const char* label);
// Call this when main_seconds begins at 0 again. The time-outs of all windows then count from now.
void wn_restart_time_outs();
// Sets everything back to the defaults: a visible window without time-out and without panes.
void wn_init_window(WNT_win& win);
// Calls wn_init_window, then sets caption, position and size, and how far the player may shrink or enlarge
// the window. A largest size of {0, 0} means that the window can't become larger than `place`.
void wn_set_window(WNT_win& win, const char* caption, const WNT_box& place, WNT_size smallest = {50, 50},
                   WNT_size largest = {0, 0});
// Gives the windows close boxes and hides them until the player opens them. While they are rolled up, their
// caption bars stand below each other at the left edge of the screen.
void wn_set_closable(std::initializer_list<WNT_win*> windows);
// Links the windows of a screen into a list. At first the last window of the list lies in front.
void wn_link_windows(WNT_win** windows, int count);

// ---- panes. Each of these functions replaces the pane with the index `pane`.
enum WNT_look {
    WN_BARE,    // without border, transparent
    WN_FRAMED,  // with a border, filled with the window's colour
};
WNT_pane& wn_add_components(WNT_win& win, int pane, const WNT_box& place, WNT_look look,
                            WNT_callback callback);
// The text isn't copied: it has to exist as long as the pane.
WNT_pane& wn_add_text(WNT_win& win, int pane, const WNT_box& place, WNT_look look, const char* text);
// The player edits `text`, a buffer for `length` characters and the ending zero.
WNT_pane& wn_add_editable_text(WNT_win& win, int pane, const WNT_box& place, char* text, int length);
// The caller draws the content: first draw_3d is called, then draw_2d. Either may be null.
WNT_pane& wn_add_draw_area(WNT_win& win, int pane, const WNT_box& place, WNT_look look, WNT_draw draw_3d,
                           WNT_draw draw_2d);
void wn_clear_components(WNT_pane& pane);

// ---- controls. `slot` is the control's index in the pane, which callbacks receive. A control that has this
// slot already is replaced. If the pane is full, logs an error and replaces the last control. Captions are
// copied. Rows, values and edited texts aren't: they have to exist as long as the control.
constexpr int WN_NEXT = -1;  // as a slot: take the first free slot
// At present nothing calls these two functions. wn_init_component makes the control an ordinary button
// without caption, and wn_init_component_19 makes it an empty drop-down list (WN_CHOICE, which is kind 19).
void wn_init_component(WNT_component& component);
void wn_init_component_19(WNT_component& component);
void wn_set_caption(WNT_component& component, const char* english);
WNT_component& wn_add_label(WNT_pane& pane, int slot, const char* caption, int x, int y);
// Adds a box that always shows the present value of `*colour`.
WNT_component& wn_add_swatch(WNT_pane& pane, int slot, int x, int y, int width, int height, uint32_t* colour);
WNT_component& wn_add_button(WNT_pane& pane, int slot, const char* caption, int x, int y, int width);
WNT_component& wn_add_push_button(WNT_pane& pane, int slot, const char* caption, int x, int y, int width);
WNT_component& wn_add_check_box(WNT_pane& pane, int slot, const char* caption, int x, int y, WNT_value value);
WNT_component& wn_add_option(WNT_pane& pane, int slot, const char* caption, int x, int y, bool chosen);
// Marks option button `chosen` as chosen and the others from slot `first` to slot `last` as not chosen.
void wn_choose_option(WNT_pane& pane, int first, int last, int chosen);
// A click on one of the slider's arrows changes the value by `step`. With a step of 0 the slider can only be
// dragged.
WNT_component& wn_add_slider(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                             WNT_value value, double minimum, double maximum, double step);
// Adds a number between buttons that change it by 1, 10 and 100 steps.
WNT_component& wn_add_spin(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                           WNT_value value, double minimum, double maximum, double step);
// Adds a bar that shows a value between 0 and `maximum`.
WNT_component& wn_add_bar(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                          WNT_value value, double maximum);
// The player edits `text`, a buffer for `length` characters and the ending zero.
WNT_component& wn_add_text_field(WNT_pane& pane, int slot, const char* caption, int x, int y, char* text,
                                 int length);
// `characters` is the list's width. The list can be added again in every frame: if the slot already holds a
// list of the same rows, the list stays scrolled where it was, and scrolls only when another row is selected.
WNT_component& wn_add_list(WNT_pane& pane, int slot, int x, int y, int characters, int rows_shown,
                           const WNT_row* rows, int count, int selected);
// The drop-down list shows the row whose value equals the variable now. When the player chooses a row, the
// row's value is written into the variable.
WNT_component& wn_add_choice(WNT_pane& pane, int slot, const char* caption, int x, int y, const WNT_row* rows,
                             int count, WNT_value value);
// Adds a field that shows a key (a code of device/input/key_codes.h), which the player can change.
WNT_component& wn_add_key_field(WNT_pane& pane, int slot, int x, int y, int32_t* key);
// Adds a control that the function `draw` draws. `draw` receives `item`.
WNT_component& wn_add_drawn_row(WNT_pane& pane, int slot, const WNT_box& place, int item, WNT_draw_row draw);
// Adds a titled frame around the controls from slot `first` to slot `last`.
WNT_component& wn_add_frame(WNT_pane& pane, int slot, const char* caption, int first, int last);

// ---- menu bars, at the top of the screen. An item's caption can end with its default hot key on an American
// keyboard, for example "<O>". The player sees the key that they have set for this command instead: `keys` is
// the key table of the screen, null if it has none.
void wn_set_menu_bar(WNT_win& bar, const KBT_key_map* keys = nullptr);
void wn_add_menu(WNT_win& bar, int x, const char* caption);
// Each of these three functions adds an item to the menu that was added last. When the player chooses the
// item, the item opens `window`, calls `callback`, or calls `choose` with `number`.
void wn_add_menu_item(WNT_win& bar, const char* caption, WNT_win* window);
void wn_add_menu_item(WNT_win& bar, const char* caption, void (*callback)());
void wn_add_menu_item(WNT_win& bar, const char* caption, void (*choose)(uint32_t), uint32_t number);

// ---- the window "ERROR STATEMENT", which every screen has
void wn_set_error_window(WNT_win& win);
// Shows the message in the middle of the screen for op_window_options.error_seconds, or until the player uses
// a control. If error_seconds is 0, shows nothing.
void wn_show_error(WNT_win& win, const char* message);
