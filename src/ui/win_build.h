// win_build.h: building windows. A screen's window reads like a list of its controls:
//
//     WNT_win& win = *wn_new_window("gl_option_win");
//     wn_set_window(win, "OPTIONS", {20, 60, 360, 280});
//     WNT_pane& pane = wn_add_components(win, 0, {20, 20, 320, 220}, WN_FRAMED, gl_option_cb);
//     wn_add_check_box(pane, 10, "LOCK TO SELECTED SYSTEM", 10, 10, &gl_lock_system);
//     wn_add_slider(pane, 20, "STAR SCAN RADIUS", 10, 170, 250, &gl_scan_radius, 1, 8, 0.1);
//     wn_add_button(pane, 30, "FIND", 248, 90, -1);
//
// Every function returns the record that it filled, for what is rarely set:
//     wn_add_button(pane, 0, "VIDEO", 90, 40, 140).anchor = WN_CENTRE;
#pragma once
#include "ui/win.h"

struct KBT_key_map;
struct WNT_box {
    int32_t x, y, width, height;
};
struct WNT_size {
    int32_t width, height;
};

WNT_win* wn_new_window(const char* label);  // memory for one, until exit
void wn_init_window(WNT_win& win);          // all defaults: shown, no time-out, five empty panes
// The same, then caption, place and sizes. With a largest size of 0 it is as large as here.
void wn_set_window(WNT_win& win, const char* caption, const WNT_box& place, WNT_size smallest = {50, 50},
                   WNT_size largest = {0, 0});
// The player opens and closes these: they have close boxes and are hidden until then. Rolled up, they stand
// in a column.
void wn_set_closable(std::initializer_list<WNT_win*> windows);
void wn_link_windows(WNT_win** windows, int count);  // as a list in this order, depths numbered

// ---- panes. Framed ones have a border and the window fill, bare ones neither.
enum WNT_look { WN_BARE, WN_FRAMED };
WNT_pane& wn_add_components(WNT_win& win, int pane, const WNT_box& place, WNT_look look,
                            WNT_callback callback);
WNT_pane& wn_add_text(WNT_win& win, int pane, const WNT_box& place, WNT_look look, const char* text);
WNT_pane& wn_add_editable_text(WNT_win& win, int pane, const WNT_box& place, char* text, int length);
WNT_pane& wn_add_draw_area(WNT_win& win, int pane, const WNT_box& place, WNT_look look, WNT_draw draw_3d,
                           WNT_draw draw_2d);
void wn_clear_components(WNT_pane& pane);  // frees all

// ---- controls. The slot is the number that callbacks get; WN_NEXT takes the first free one. A width of -1
// comes from the caption.
constexpr int WN_NEXT = -1;
void wn_init_component(WNT_component& component);     // a default button
void wn_init_component_19(WNT_component& component);  // a default choice
void wn_set_caption(WNT_component& component, const char* english);
WNT_component& wn_add_label(WNT_pane& pane, int slot, const char* caption, int x, int y);
WNT_component& wn_add_swatch(WNT_pane& pane, int slot, int x, int y, int width, int height, uint32_t* colour);
WNT_component& wn_add_button(WNT_pane& pane, int slot, const char* caption, int x, int y, int width);
WNT_component& wn_add_push_button(WNT_pane& pane, int slot, const char* caption, int x, int y, int width);
WNT_component& wn_add_check_box(WNT_pane& pane, int slot, const char* caption, int x, int y, WNT_value value);
WNT_component& wn_add_option(WNT_pane& pane, int slot, const char* caption, int x, int y, bool chosen);
void wn_choose_option(WNT_pane& pane, int first, int last, int chosen);  // of the options in these slots
// Steps are those of one click on an arrow; 0 leaves only dragging.
WNT_component& wn_add_slider(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                             WNT_value value, double minimum, double maximum, double step);
WNT_component& wn_add_spin(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                           WNT_value value, double minimum, double maximum, double step);
WNT_component& wn_add_bar(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                          WNT_value value, double maximum);
WNT_component& wn_add_text_field(WNT_pane& pane, int slot, const char* caption, int x, int y, char* text,
                                 int length);
// In the place of a list of the same rows it keeps that one's scroll, so it may be added anew in every frame;
// only another selection is brought into sight.
WNT_component& wn_add_list(WNT_pane& pane, int slot, int x, int y, int characters, int rows_shown,
                           const WNT_row* rows, int count, int selected);
// The value becomes that of the chosen row; whoever sets the value chooses its row.
WNT_component& wn_add_choice(WNT_pane& pane, int slot, const char* caption, int x, int y, const WNT_row* rows,
                             int count, WNT_value value);
WNT_component& wn_add_key_field(WNT_pane& pane, int slot, int x, int y, int32_t* key);
WNT_component& wn_add_drawn_row(WNT_pane& pane, int slot, const WNT_box& place, int item, WNT_draw_row draw);
WNT_component& wn_add_frame(WNT_pane& pane, int slot, const char* caption, int first, int last);

// ---- menu bars, at the top of the screen. An item shows its window or calls its callback. "<O>" at the end
// of a caption is its default hot key, on an American keyboard; the player reads that key's present name.
void wn_set_menu_bar(WNT_win& bar, const KBT_key_map* keys = nullptr);  // where he may have changed them
void wn_add_menu(WNT_win& bar, int x, const char* caption);
void wn_add_menu_item(WNT_win& bar, const char* caption, WNT_win* window);  // of the menu added last
void wn_add_menu_item(WNT_win& bar, const char* caption, void (*callback)());
void wn_add_menu_item(WNT_win& bar, const char* caption, void (*choose)(uint32_t), uint32_t number);

// ---- the "ERROR STATEMENT" window that every screen has
void wn_set_error_window(WNT_win& win);
// In the middle of the screen, for as long as the settings say; a time-out of 0 seconds there drops it.
void wn_show_error(WNT_win& win, const char* message);
