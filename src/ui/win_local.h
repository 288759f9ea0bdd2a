// win_local.h: what the files of the window toolkit share: where everything lies, the controls' pictures, and
// who holds the mouse.
#pragma once
#include <string>

#include "ui/win.h"

// ---- where everything lies (win_layout.cpp). Drawing and mouse both ask here, so they always agree.
constexpr int WN_CAPTION_BAR = 14;  // height of a window's caption bar
constexpr int WN_MENU_BAR = 17;     // and of a menu bar
constexpr int WN_CELL = 16;         // edge of a control's picture, and thickness of scroll bars

struct WNT_area {
    int x, y, width, height;
    bool has(int px, int py) const { return px >= x && px < x + width && py >= y && py < y + height; }
};
const char* wn_window_caption(const WNT_win& win);  // in the player's language
WNT_area wn_window_area(const WNT_win& win);        // its caption bar alone while it is rolled up
WNT_area wn_close_area(const WNT_win& win);         // width 0 when there is none, like the next ones
WNT_area wn_roll_area(const WNT_win& win);
WNT_area wn_size_area(const WNT_win& win);

struct WNT_scroll_bar {
    WNT_area area;            // on the screen; width 0 when everything fits
    bool across;              // left to right
    int shown, total, place;  // rows or pixels; place is the first one shown
    int step;                 // of an arrow
};
void wn_draw_scroll_bar(const WNT_scroll_bar& bar);
int wn_scroll_arrow(const WNT_scroll_bar& bar, int x, int y);  // which one lies there: -1 or 1; 0 none
int wn_scroll_step(const WNT_scroll_bar& bar, int arrow);      // the place that a step leads to
int wn_scroll_drag(const WNT_scroll_bar& bar, int x, int y);   // and the one of a knob dragged there

inline bool wn_pane_in_use(const WNT_pane& pane) {
    return pane.kind != 0 && pane.kind != WN_NO_PANE;
}
bool wn_pane_shows(const WNT_win& win, const WNT_pane& pane);     // in use, and the window is large enough
void wn_lay_out_pane(const WNT_win& win, WNT_pane& pane);         // sizes, content, scroll within its range
WNT_area wn_pane_area(const WNT_win& win, const WNT_pane& pane);  // what shows of it, on the screen
WNT_scroll_bar wn_pane_bar(const WNT_win& win, const WNT_pane& pane, bool across);

// In the pane's content. The caption above sliders and fields is not part of it.
WNT_area wn_component_area(const WNT_pane& pane, const WNT_component& c);
WNT_area wn_component_on_screen(const WNT_win& win, const WNT_pane& pane, const WNT_component& c);
WNT_scroll_bar wn_list_bar(const WNT_component& list, const WNT_area& area);         // area: on the screen
WNT_area wn_choice_list_area(const WNT_component& choice, const WNT_area& area);     // the open list
int wn_choice_row(const WNT_component& choice, const WNT_area& list, int x, int y);  // -1: none lies there
int wn_spin_zone(const WNT_area& spin);  // width of each of its six steps

// ---- windows that are too large for the picture (win_fit.cpp)
void wn_keep_fitted(WNT_win& win);            // before it is drawn
WNT_area wn_inner_area(const WNT_win& win);   // what its panes are laid out in: its own, unless it scrolls
WNT_area wn_inside_area(const WNT_win& win);  // where they can be seen
WNT_scroll_bar wn_window_bar(const WNT_win& win, bool across);
void wn_scroll_window(WNT_win& win, int right, int down);  // by so many pixels, as far as it goes

// ---- looks (win_controls.cpp)
enum WNT_sprite {
    WN_CLOSE_SPRITE,
    WN_ROLL_UP_SPRITE,
    WN_ROLL_DOWN_SPRITE,
    WN_SIZE_SPRITE,
    WN_BOX_CLEAR_SPRITE,
    WN_BOX_SET_SPRITE,
    WN_OPTION_CLEAR_SPRITE,
    WN_OPTION_SET_SPRITE,
    WN_LEFT_SPRITE,
    WN_RIGHT_SPRITE,
    WN_UP_SPRITE,
    WN_DOWN_SPRITE,
    WN_SLIDER_KNOB_SPRITE,
    WN_SCROLL_KNOB_SPRITE,
    WN_CHOICE_CLOSED_SPRITE,
    WN_CHOICE_OPEN_SPRITE,
};
void wn_draw_control_sprite(WNT_sprite sprite, int x, int y);
// What the player does with a control just now.
enum WNT_touch { WN_UNTOUCHED, WN_HOVERED, WN_HELD, WN_EDITED };
// x and y: where the pane's content begins on the screen.
void wn_draw_component(WNT_win& win, WNT_pane& pane, int component, int x, int y, WNT_touch touch);
void wn_draw_open_choice(const WNT_component& c, const WNT_area& area);
const char* wn_component_text(const char* window, WNT_component& c);  // its caption in the player's language
uint32_t wn_mix(uint32_t a, uint32_t b, int percent);                 // b's share

// ---- who holds the mouse or the keys (win_input.cpp)
struct WNT_grip {
    int pane, component;
    int part;      // of the control: which arrow, or its track; of a scrolled pane: whether across
    int arrow;     // of a scroll bar, -1 or 1; 0 its knob
    int dx, dy;    // from the pointer to what it drags
    int frames;    // how long it has been held
    int caret;     // in an edited text
    bool offered;  // whether its window was asked in this frame
};
extern WNT_grip wn_grip;  // of wn_busy_win
struct WNT_hover {
    const WNT_win* win;
    int pane, component;
};
extern WNT_hover wn_hover;  // the control below the pointer
// From now on this window holds the mouse, or the keys while it edits, and everybody else has to wait.
void wn_hold(WNT_win& win, WNT_input_state state, int pane = -1, int component = -1, int part = 0);
void wn_release();
bool wn_takes_mouse(const WNT_component& c);
void wn_run_callback(WNT_win& win, int pane, int component);

// ---- edited texts (win_edit.cpp)
void wn_start_editing(WNT_win& win, int pane, int component, int x, int y);  // pointer on the screen
void wn_draw_edited_pane(const WNT_win& win, const WNT_pane& pane, const WNT_area& area, bool editing);

// ---- menu bars (win_menu.cpp)
void wn_draw_menu_bar(WNT_win& bar);
bool wn_menu_get_user_input(WNT_win& bar);
int wn_count_menus(const WNT_win& bar);
int wn_count_menu_items(const WNT_win& bar, int group);
WNT_area wn_menu_area(const WNT_win& bar, int group, int item);     // item -1: its caption in the bar
std::string wn_menu_text(const WNT_win& bar, int group, int item);  // as the player reads it

extern void (*wn_watch_drawing)(const WNT_win& win);  // for tools: told of each window that is drawn
