// win.h: the game's windows: their records, and the functions that a screen calls for them in each frame.
//
// The folder ui/ holds the window toolkit, 2D drawing, languages and the help. Begin here, then read
// win_build.h.
//
// A screen builds its windows at start-up (ui/win_build.h) and keeps pointers to them in an array. While the
// screen is shown, it passes this array to wn_draw_window_table and wn_table_get_user_input once a frame. A
// window has panes, and a pane has controls (buttons, sliders, lists; `component` in the code). A control has
// a pointer to the variable that it shows. When the player changes it, the new value is written first, then
// the control's callback runs.
#pragma once
#include <cstdint>
#include <initializer_list>

#include "ui/render_dd.h"

struct WNT_win;
struct WNT_pane;
using WNT_callback = void (*)(int pane, int component);   // the indices of the control that was used
using WNT_draw = void (*)(WNT_pane& pane, int x, int y);  // x and y: the pane's top left corner on the screen
using WNT_draw_row = void (*)(int x, int y, int width, int height, int item);

// ---- a variable that a control shows and changes. Its type is kept with the pointer, so that no control
// writes more bytes than the variable has.
struct WNT_value {
    enum Type : uint8_t { NONE, FLAG, I8, U8, I16, U16, I32, U32, REAL } type = NONE;
    void* at = nullptr;
    WNT_value() = default;
    WNT_value(bool* v) : type(FLAG), at(v) {}
    WNT_value(int8_t* v) : type(I8), at(v) {}
    WNT_value(uint8_t* v) : type(U8), at(v) {}
    WNT_value(int16_t* v) : type(I16), at(v) {}
    WNT_value(uint16_t* v) : type(U16), at(v) {}
    WNT_value(int32_t* v) : type(I32), at(v) {}
    WNT_value(uint32_t* v) : type(U32), at(v) {}
    WNT_value(float* v) : type(REAL), at(v) {}
};
double wn_get_value(const WNT_value& value);  // 0 if the value has no variable
// Limits the number to the range of the variable's type, and rounds it for integers. Ignores NaN.
void wn_set_value(const WNT_value& value, double number);

// ---- a control
enum WNT_kind : uint8_t {
    WN_PUSH_BUTTON = 1,  // a button in the colours `button` and `button_edge` of op_window_options
    WN_LABEL = 2,        // a text; without a caption, a box in the colour that `value` points to
    WN_HEADING = 3,      // a label in the title colour
    WN_BUTTON = 4,
    WN_OPTION_ON = 5,   // an option button: the chosen one of its group
    WN_OPTION_OFF = 6,  // an option button that isn't chosen
    WN_REAL_SPIN = 7,   // a number between buttons that change it by 1, 10 and 100 steps
    WN_SPIN = 8,        // like WN_REAL_SPIN, for integers
    WN_CHECK_BOX = 9,
    WN_REAL_SLIDER = 10,
    WN_SLIDER = 11,  // a slider for integers
    WN_TEXT_FIELD = 12,
    WN_REAL_BAR = 13,      // a filled bar that shows a number; the player can't change it
    WN_BAR = 14,           // like WN_REAL_BAR, for integers
    WN_BAR_2 = 15,         // the same as WN_BAR; no window uses it
    WN_LIST = 16,          // runs its callback at the press of the mouse button, and again at the release
    WN_DRAWN_ROW = 17,     // a row that WNT_component::draw draws, for example with a picture
    WN_FRAME = 18,         // a titled frame around other controls of the pane
    WN_CHOICE = 19,        // a drop-down list
    WN_TEXT_FIELD_2 = 20,  // the same as WN_TEXT_FIELD; no window uses it
    WN_KEY_FIELD = 21,     // shows a key; after a click it takes the next key that is pressed
    WN_FREE = 255,         // an unused slot of the pane; 0 also means unused
};
enum WNT_anchor : uint8_t { WN_LEFT, WN_CENTRE, WN_RIGHT };  // which point of a control lies at its x

struct WNT_row {  // a row of a list or drop-down list
    char text[80];
    int32_t value;  // a number that tells the window's code which row the player has selected
};
static_assert(sizeof(WNT_row) == 84);

constexpr int WN_CAPTION = 100;     // longest caption of a control, in characters
constexpr int WN_FIT_CAPTION = -1;  // as a control's width: as wide as its caption needs
struct WNT_component {
    uint8_t kind = WN_BUTTON;
    uint8_t anchor = WN_LEFT;
    uint8_t lit = 0;       // 1: the button is drawn highlighted, for the tab or row that is being shown
    uint8_t box_last = 0;  // 1: a check box stands to the right of its caption instead of the left
    // 1: the second press of a double click counts, too. For buttons that people click fast on purpose, to go
    // on step by step. Sliders, spins and lists need no such mark.
    uint8_t each_press_counts = 0;
    // Pixels from the pane's corner. Sliders, spins, bars and fields have their captions above y.
    int32_t x = 0, y = 0;
    int32_t width = WN_FIT_CAPTION, height = -1;  // pixels; height -1: the usual height of this kind
    char caption[WN_CAPTION + 1] = "";            // in English; change it with wn_set_caption
    const char* translation = nullptr;            // the translated caption; null if there is none
    uint32_t language_version = 0;    // ln_version when the translation was looked up; 0: not looked up yet
    WNT_callback callback = nullptr;  // null: the pane's callback is called
    int32_t item = 0;  // for the window's own code, for example the index of the ship that a row shows
    WNT_value value;
    double minimum = 0, maximum = 0, step = 0;
    uint32_t colour = 0;  // colour of a label's text or a bar's filling; 0: the usual one
    // for text fields
    char* text = nullptr;
    // The greatest length of the text, in characters, without the zero at its end. For lists: the width of
    // the list in characters.
    int32_t length = 0;
    // for lists and drop-down lists
    const WNT_row* rows = nullptr;
    int32_t row_count = 0, rows_shown = 0;
    int32_t selected = 0;  // index of the selected row; -1: none
    int32_t scroll = 0;    // index of the first visible row
    // for frames: the first and last control that the frame surrounds
    int32_t first = 0, last = 0;
    // for WN_DRAWN_ROW: the function that draws the control
    WNT_draw_row draw = nullptr;
};
inline bool wn_in_use(const WNT_component& c) {
    return c.kind != 0 && c.kind != WN_FREE;
}

// ---- a pane: a rectangular part of a window with controls, a text or a picture
enum WNT_pane_kind : uint8_t {
    WN_COMPONENTS = 1,     // holds controls
    WN_TEXT = 2,           // shows a text
    WN_DRAW_AREA = 3,      // a picture, drawn by the pane's functions draw_3d and draw_2d
    WN_EDITABLE_TEXT = 5,  // shows a text that the player can edit
    WN_NO_PANE = 255,      // an unused pane; 0 also means unused
};
constexpr int WN_MAX_COMPONENTS = 320;  // controls in a pane
constexpr int WN_PANES = 5;             // panes in a window

struct WNT_pane {
    uint8_t kind = WN_NO_PANE;
    uint8_t border = 0;
    const uint32_t* fill = nullptr;      // points to a colour of op_window_options; null: transparent
    int32_t x = 0, y = 0;                // pixels from the window's corner
    int32_t scroll_x = 0, scroll_y = 0;  // pixels by which the content is scrolled
    // Limits of the pane's size, in pixels. Within these limits, the pane grows and shrinks with its window.
    int32_t min_width = 0, min_height = 0, max_width = 0, max_height = 0;
    // The pane's present size and the size of its content, in pixels. Both are computed again before each
    // drawing.
    int32_t width = 0, height = 0, content_width = 0, content_height = 0;
    WNT_callback callback = nullptr;  // called for all controls that have no callback of their own
    const char* text = nullptr;       // the text of a WN_TEXT pane
    const uint32_t* text_colour = nullptr;
    char* edited_text = nullptr;          // the text of a WN_EDITABLE_TEXT pane
    int32_t edited_length = 0;            // longest text that fits into edited_text, in characters
    WNT_draw draw_3d = nullptr;           // draws a WN_DRAW_AREA pane
    WNT_draw draw_2d = nullptr;           // also for a WN_DRAW_AREA pane: draws over the picture of draw_3d
    void* data = nullptr;                 // for draw_3d and draw_2d: what they have to draw
    WNT_component* components = nullptr;  // an array of WN_MAX_COMPONENTS, allocated with the window
};

// ---- a window
// What the player is doing with the window now. In all states but WN_IDLE, the window is wn_busy_win.
enum WNT_input_state {
    WN_IDLE,
    WN_MOVING,     // dragging the window by its caption bar
    WN_SIZING,     // dragging the window's lower right corner
    WN_SCROLLING,  // using a scroll bar
    WN_PRESSED,    // holding a mouse button down, on a control or elsewhere in the window
    WN_EDITING,    // typing into a text field, key field or editable pane
    WN_CHOOSING,   // a drop-down list or a menu is open
};
struct WNT_menu;  // the menus and items of a menu bar

// How wn_fit_window last moved and shrank a window along one axis, so that the whole window lies on the
// screen. All in pixels.
struct WNT_fit {
    // The screen's size along this axis when the window was fitted; 0: fit it again before it is drawn
    int32_t screen = 0;
    // Position and size that the window had before it was fitted. They return when the screen is large
    // enough.
    int32_t wanted_position = 0, wanted_size = 0;
    int32_t position = 0, size = 0;  // position and size that the window got
    int32_t scroll = 0;  // how far the window's panes are scrolled if it is too small to show them all
};

struct WNT_win {
    char name[80] = "";     // the English caption, by which saved games find the window
    char caption[80] = "";  // if set, shown instead of the name
    uint8_t menu_bar = 0;   // 1: this is a menu bar, not an ordinary window
    // These three pointers lead to colours of op_window_options.
    const uint32_t *frame = nullptr, *fill = nullptr, *title = nullptr;
    int32_t x = 0, y = 0;
    int32_t rolled_up_x = 0, rolled_up_y = 20;  // position of the caption bar while the window is rolled up
    int32_t width = 0, height = 0, min_width = 0, min_height = 0, max_width = 0, max_height = 0;
    int32_t depth = 0;  // place in the drawing order: 1 is drawn first and lies behind all others
    WNT_win *next = nullptr, *previous = nullptr;
    uint8_t rolled_up = 0;  // 1: only the caption bar is shown
    uint8_t close_box = 0;  // 1: the caption bar has a button that hides the window
    uint8_t hidden = 0;
    uint8_t always_on_top = 0;
    int32_t time_out = 0;         // seconds after which the window hides itself; 0: never
    uint32_t time_out_start = 0;  // main_seconds when the window was shown
    int32_t input_state = WN_IDLE;
    WNT_fit fit_x, fit_y;
    WNT_pane panes[WN_PANES];
    WNT_menu* menu = nullptr;    // the menus and items, if this window is a menu bar
    char* error_text = nullptr;  // the message, if this is an error window
};

void wn_init();  // prepares font, colours and pictures of the controls; call it after loading the bitmaps

// ---- a screen's windows, in each frame
// Sorts the array by depth and draws the windows back to front.
void wn_draw_window_table(WNT_win** windows, int count);
// Sorts the array by depth and passes the mouse input to the windows, front to back, until one uses it.
// Returns true if a window used it.
bool wn_table_get_user_input(WNT_win** windows, int count);
// The window that the player is using (see WNT_input_state); null if there is none. While there is one,
// screens ignore their hot keys.
extern WNT_win* wn_busy_win;
bool wn_is_typing();  // returns true while a text field, key field or editable pane takes the keys

void wn_draw_windows(WNT_win& win);                         // draws one window; hides it after its time-out
bool wn_win_get_user_input(WNT_win& win);                   // returns true if the window used the mouse input
bool wn_compare_depth(const WNT_win* a, const WNT_win* b);  // for std::sort: back to front
void wn_set_window_depths(WNT_win& first);  // numbers the depths from 1, in the order of the linked list
// Brings the window in front of the others in its linked list. Only menu bars and windows that are always on
// top still cover it.
void wn_raise_windows(WNT_win& win);
// Opens the window in front of the others. If only its caption bar was shown (rolled_up), shows the whole
// window. Unless the window was open already, moves it if a part would lie outside the screen.
void wn_show_window(WNT_win& win);
// Hides the window if it is open, otherwise opens it; for hot keys. A rolled-up window counts as closed.
void wn_toggle_window(WNT_win& win);
// Moves the window inside the picture. A window that is too large shrinks and gets scroll bars; it grows
// again when the picture does. wn_draw_windows calls this when a window has been opened or the display mode
// has changed.
void wn_fit_window(WNT_win& win);
// Moves the window below the menu bar, and shrinks it if it doesn't fit there. Only needed if the bar belongs
// to another linked list of windows; otherwise this happens automatically before the window is drawn.
void wn_keep_below_bar(WNT_win& win);

// Passes the keys to the field or pane that the player is editing, and clears di_key_state so that nothing
// else reacts to them; only the key that frees the pointer in flight stays held. An F key that saves the game
// still works, except in a key field, and ends the typing. Any key closes an open menu or drop-down list.
// Then the key does its usual work, except for Escape. Call this once a frame, before anything reads the
// keys.
void wn_take_keys();

// Many people double-click everything. This function keeps the second press of a double click from undoing or
// repeating what the first has done in a window, and from hitting what the first has uncovered. But if both
// presses hit the cross of a window, both windows close. Call this function once a frame, before anything
// reads the mouse buttons.
void wn_filter_double_click();

// ---- lists
// Selects the first row with this value. If there is none, returns 1 and changes nothing.
int wn_set_list_selection(WNT_component& list, int value);
void wn_clamp_list_scroll(WNT_component& list);
void wn_show_list_selection(WNT_component& list);  // scrolls just as far as needed to show the selected row

// ---- the box that shows the progress of loading. It appears on the screen immediately, but steps of its bar
// that follow too quickly are skipped.
enum WNT_status_place { WN_STATUS_TOP, WN_STATUS_MIDDLE, WN_STATUS_BOTTOM };
void wn_draw_status(const char* text, int percent, WNT_status_place place);  // above 100 per cent: no bar
void wn_prepare_status();                  // draws the picture behind the progress box
extern void (*wn_draw_status_backdrop)();  // what wn_prepare_status calls; screens/screen.cpp sets it

// ---- boxes and pointer, for screens
void wn_draw_bevel_box(int x, int y, int width, int height, uint32_t frame, uint32_t fill);
// Draws lines of text in a box, the first line at x, y. Null lines are skipped. The box is as wide as its
// longest line and at least `characters` wide. Near the right or lower edge of the screen, the box moves left
// or up, so that all of it is visible.
void wn_draw_label(std::initializer_list<const char*> lines, int x, int y, uint32_t fill, int characters = 0);
void wn_draw_mouse_pointer();
