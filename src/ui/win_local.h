// win_local.h: what the files of the window toolkit share: where the parts of a window lie, how controls are
// drawn, and which window uses the mouse.
#pragma once
#include <string>

#include "ui/win.h"

// ---- where the parts of a window lie (win_layout.cpp). Drawing and mouse input use the same functions, so a
// click always hits what the player sees. An area of width 0 means that there is no such part now.
constexpr int WN_CAPTION_BAR = 14;  // height of a window's caption bar, in pixels
constexpr int WN_MENU_BAR = 17;     // height of a menu bar
constexpr int WN_KNOB_WIDTH = 12;   // width of a slider's knob, in pixels
constexpr int WN_SPRITE_SIZE = 16;  // width and height of a control's picture, and thickness of scroll bars
// Distances of a pane's text from the edges of the pane, in pixels: WN_TEXT_LEFT at the left and right,
// WN_TEXT_TOP at the top and bottom.
constexpr int WN_TEXT_LEFT = 4, WN_TEXT_TOP = 3;

struct WNT_area {  // in pixels of the screen, unless a comment says otherwise
    int x, y, width, height;
    bool has(int px, int py) const { return px >= x && px < x + width && py >= y && py < y + height; }
};
const char* wn_window_caption(const WNT_win& win);  // in the player's language
WNT_area wn_window_area(const WNT_win& win);        // only the caption bar while the window is rolled up
WNT_area wn_close_button_area(const WNT_win& win);
WNT_area wn_roll_button_area(const WNT_win& win);
WNT_area wn_resize_corner_area(const WNT_win& win);

enum WNT_direction : bool { WN_VERTICAL, WN_HORIZONTAL };  // direction of a scroll bar
struct WNT_scroll_bar {
    WNT_area area;  // width 0: everything fits, so there is no scroll bar
    bool horizontal;
    // In pixels, or in rows if the bar scrolls a list: how much can be seen at a time, the length of the
    // whole content, and where the visible part begins.
    int visible, total, position;
    int step;  // how far a click on an arrow scrolls
};
void wn_draw_scroll_bar(const WNT_scroll_bar& bar);
// An arrow of a scroll bar is -1 (the left or upper one) or 1 (the right or lower one); 0 means none.
int wn_find_scroll_arrow(const WNT_scroll_bar& bar, int x, int y);  // at this point of the screen
// These two functions return the new scroll position: after a click on the arrow, or when the middle of the
// knob is dragged to this point of the screen.
int wn_det_stepped_position(const WNT_scroll_bar& bar, int arrow);
int wn_det_dragged_position(const WNT_scroll_bar& bar, int x, int y);

inline bool wn_pane_in_use(const WNT_pane& pane) {
    return pane.kind != 0 && pane.kind != WN_NO_PANE;
}
bool wn_pane_is_visible(const WNT_win& win, const WNT_pane& pane);  // false if the window is too small for it
// Computes the pane's size and the size of its content, and limits how far it is scrolled.
void wn_lay_out_pane(const WNT_win& win, WNT_pane& pane);
WNT_area wn_pane_area(const WNT_win& win, const WNT_pane& pane);
WNT_scroll_bar wn_pane_bar(const WNT_win& win, const WNT_pane& pane, bool horizontal);

// Returns the control's area in the pane's content, without the caption that stands above a slider or field.
WNT_area wn_component_area(const WNT_pane& pane, const WNT_component& c);
WNT_area wn_component_on_screen(const WNT_win& win, const WNT_pane& pane, const WNT_component& c);
// For these three functions, `area` is the control's area on the screen.
WNT_scroll_bar wn_list_bar(const WNT_component& list, const WNT_area& area);
WNT_area wn_choice_list_area(const WNT_component& choice, const WNT_area& area);  // the opened drop-down list
int wn_det_spin_button_width(const WNT_area& area);  // width of each button that changes the number
// Returns the row of an opened drop-down list at this point of the screen, or -1. `list` is its area.
int wn_choice_row(const WNT_component& choice, const WNT_area& list, int x, int y);

// ---- windows that are too large for the picture (win_fit.cpp)
// Fits the window into the picture if it has just been opened or if the picture has another size now. Must
// also be called for a hidden window, to note that the window has to be fitted when it opens.
void wn_fit_window_if_needed(WNT_win& win);
// Returns the area in which the panes are laid out. If the window scrolls, this area is larger than the
// window, and may begin left of the window or above it.
WNT_area wn_layout_area(const WNT_win& win);
// Returns the area in which panes can be seen: the window without its frame and, if it is scrolled down,
// without its caption bar.
WNT_area wn_inside_area(const WNT_win& win);
WNT_scroll_bar wn_window_bar(const WNT_win& win, bool horizontal);  // for windows too small for their panes
void wn_scroll_window(WNT_win& win, int right, int down);  // scrolls this many pixels or as far as possible

// ---- drawing controls (win_controls.cpp)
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
// What the player is doing with a control, which decides its colours.
enum WNT_interaction {
    WN_UNTOUCHED,
    WN_HOVERED,  // the pointer is over the control
    WN_HELD,     // a mouse button was pressed on the control and is still down
    WN_EDITED,   // the control takes the keys, or its drop-down list is open
};
// Draws a control of a pane whose content begins at x, y on the screen.
void wn_draw_component(WNT_win& win, WNT_pane& pane, int component, int x, int y,
                       WNT_interaction interaction);
void wn_draw_open_choice(const WNT_component& c, const WNT_area& area);
// Returns the control's caption in the player's language. `window` is the English name of its window.
const char* wn_component_text(const char* window, WNT_component& c);
constexpr uint32_t WN_BLACK = 0;
uint32_t wn_mix_colours(uint32_t a, uint32_t b, int percent_of_b);

// ---- which window uses the mouse or the keys (win_input.cpp)
constexpr int WN_WHOLE_PANE = -1;  // in place of a control's index: the player uses the pane itself
// The part of wn_busy_win that the player is using, such as a control, a scroll bar or a menu.
struct WNT_active_part {
    int pane;       // index; -1: the part doesn't belong to a pane
    int component;  // index of the control, or WN_WHOLE_PANE; in a menu bar, the index of the open menu
    int part;       // slider or spin: number of the pressed button; scroll bar: 1 horizontal, 0 vertical
    // The arrow of a scroll bar that the player holds; 0: the knob
    int arrow;
    // Added to the pointer's position, dx and dy give the new position of a window that is moved, or the new
    // size of a window that is sized. In pixels.
    int dx, dy;
    int frames;              // for how many frames the player has been using this part of the window
    int caret;               // index in the text that is being edited: the next character is inserted there
    bool was_offered_input;  // whether wn_win_get_user_input has been called for the window in this frame
};
extern WNT_active_part wn_active;
struct WNT_hover {
    const WNT_win* win;   // null: the pointer is over no window
    int pane, component;  // the control below the pointer; pane -1: there is none
};
extern WNT_hover wn_hover;  // what the pointer is over in this frame
// Reserves the mouse input for this window until wn_release_input is called. If `state` is WN_EDITING,
// reserves the keys instead. Sets wn_busy_win to the window.
void wn_capture_input(WNT_win& win, WNT_input_state state, int pane = -1, int component = -1, int part = 0);
void wn_release_input();
// Whether the window also takes the second press of a double click. Each click sets this to true; what a
// double click would undo, repeat or uncover sets it to false.
extern bool wn_second_press_counts;
// Set to true if a press has hit nothing, or has only closed a menu or list elsewhere. Then the next press is
// a first one, however soon it follows.
extern bool wn_press_missed;
// Returns true if the second press of a double click at the pointer could hit this area.
bool wn_is_near_pointer(const WNT_area& area);
// Returns false for unused slots and for controls that only show something.
bool wn_takes_mouse(const WNT_component& c);
void wn_run_callback(WNT_win& win, int pane, int component);  // calls the control's callback, or the pane's
// Hides the error window that was shown last.
void wn_hide_error();

// ---- editing texts (win_edit.cpp)
// Puts the caret at this point of the screen. For an editable pane, `component` is WN_WHOLE_PANE.
void wn_start_editing(WNT_win& win, int pane, int component, int x, int y);
void wn_draw_edited_pane(const WNT_win& win, const WNT_pane& pane, const WNT_area& area, bool editing);

// ---- menu bars (win_menu.cpp). `group` is the index of a menu in the bar, `item` the index of an entry in
// the menu. An item of WN_MENU_CAPTION stands for the menu's caption in the bar.
constexpr int WN_MENU_CAPTION = -1;
void wn_draw_menu_bar(WNT_win& bar);
bool wn_menu_get_user_input(WNT_win& bar);  // returns true if the bar used the mouse input
// The next three functions are for tests and for the programs in scenes/, which click on menus.
int wn_count_menus(const WNT_win& bar);
int wn_count_menu_items(const WNT_win& bar, int group);
WNT_area wn_menu_area(const WNT_win& bar, int group, int item);
// Returns the text of a menu's item, or of the menu's caption, in the player's language. If an item
// has a hot key, its text ends with the name of the key that the player has set.
std::string wn_menu_text(const WNT_win& bar, int group, int item);

// A test, or a program in scenes/, can set this function. It is then called with each window that is drawn.
extern void (*wn_watch_drawing)(const WNT_win& win);
