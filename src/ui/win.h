// win.h: the game's windows: their records, and what a screen does with them each frame.
//
// ui/ is the window toolkit, 2D drawing, languages and the help. Begin here, then win_build.h.
//
// A screen makes its windows at start-up (ui/win_build.h), keeps pointers to them in a table and, while it is
// shown, calls wn_draw_window_table and wn_table_get_user_input with it once a frame. Controls point at the
// values that they show: the player's change is written before the control's callback runs.
#pragma once
#include <cstdint>
#include <initializer_list>

#include "ui/render_dd.h"

struct WNT_win;
struct WNT_pane;
using WNT_callback = void (*)(int pane, int component);   // numbers of the control that was used
using WNT_draw = void (*)(WNT_pane& pane, int x, int y);  // x and y: the pane's corner on the screen
using WNT_draw_row = void (*)(int x, int y, int width, int height, int item);

// ---- a live value, bound by its type, so that no control writes past it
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
double wn_get_value(const WNT_value& value);               // 0 when nothing is bound
void wn_set_value(const WNT_value& value, double number);  // rounded and clamped to what the type holds

// ---- a control
enum WNT_kind : uint8_t {
    WN_PUSH_BUTTON = 1,  // in the push-button colours
    WN_LABEL = 2,        // text; without a caption a box in the colour that its value holds
    WN_HEADING = 3,      // a label in the title colour
    WN_BUTTON = 4,
    WN_OPTION_ON = 5,  // one of a group of choices: the chosen one, and the others
    WN_OPTION_OFF = 6,
    WN_REAL_SPIN = 7,  // three steps down and three up: 100, 10 and 1 times the step
    WN_SPIN = 8,
    WN_CHECK_BOX = 9,
    WN_REAL_SLIDER = 10,
    WN_SLIDER = 11,
    WN_TEXT_FIELD = 12,
    WN_REAL_BAR = 13,  // shows a value, changes nothing
    WN_BAR = 14,
    WN_BAR_2 = 15,  // the same
    WN_LIST = 16,
    WN_DRAWN_ROW = 17,     // the screen draws it
    WN_FRAME = 18,         // a titled frame around the controls first to last
    WN_CHOICE = 19,        // a list that drops down
    WN_TEXT_FIELD_2 = 20,  // the same as 12
    WN_KEY_FIELD = 21,     // takes the next key that is pressed
    WN_FREE = 255,         // 0 is free too
};
enum WNT_anchor : uint8_t { WN_LEFT, WN_CENTRE, WN_RIGHT };  // which point of the control x is

struct WNT_row {  // of a list or choice
    char text[80];
    int32_t value;
};
static_assert(sizeof(WNT_row) == 84);

constexpr int WN_CAPTION = 100;
struct WNT_component {
    uint8_t kind = WN_BUTTON;
    uint8_t anchor = WN_LEFT;
    uint8_t lit = 0;       // a button drawn as chosen: the tab or row that is shown
    uint8_t box_last = 0;  // a check box that stands behind its caption
    int32_t x = 0, y = 0;  // in the pane. Sliders, spins, bars, fields and lists have their caption above y
    int32_t width = -1, height = -1;    // -1: from the caption
    char caption[WN_CAPTION + 1] = "";  // English; change it with wn_set_caption
    const char* translation = nullptr;  // of the caption; null when there is none
    uint32_t resolved = 0;              // ln_version of that look-up; 0: to be done when drawn next
    WNT_callback callback = nullptr;    // null: the pane's
    int32_t item = 0;                   // the screen's own number for it
    WNT_value value;
    double minimum = 0, maximum = 0, step = 0;
    uint32_t colour = 0;  // of a label's text or a bar; 0: the usual one
    // text fields
    char* text = nullptr;
    int32_t length = 0;  // most characters, the ending zero not counted
    // lists and choices
    const WNT_row* rows = nullptr;
    int32_t row_count = 0, rows_shown = 0, selected = 0, scroll = 0;
    // frames
    int32_t first = 0, last = 0;
    // rows that the screen draws
    WNT_draw_row draw = nullptr;
};
inline bool wn_in_use(const WNT_component& c) {
    return c.kind != 0 && c.kind != WN_FREE;
}

// ---- a pane: a region of a window
enum WNT_pane_kind : uint8_t {
    WN_COMPONENTS = 1,
    WN_TEXT = 2,
    WN_DRAW_AREA = 3,
    WN_EDITABLE_TEXT = 5,
    WN_NO_PANE = 255,  // 0 as well
};
constexpr int WN_MAX_COMPONENTS = 320, WN_PANES = 5;

struct WNT_pane {
    uint8_t kind = WN_NO_PANE;
    uint8_t border = 0;
    const uint32_t* fill = nullptr;  // a colour of op_window_options; null or no_colour: none
    int32_t x = 0, y = 0;            // in the window
    int32_t scroll_x = 0, scroll_y = 0;
    int32_t min_width = 0, min_height = 0, max_width = 0, max_height = 0;
    // Worked out whenever it is drawn: what the window's size leaves of it, and how far its content reaches.
    int32_t width = 0, height = 0, content_width = 0, content_height = 0;
    WNT_callback callback = nullptr;  // of all controls that have none
    const char* text = nullptr;       // of a text pane
    const uint32_t* text_colour = nullptr;
    char* edited_text = nullptr;                    // of an editable one
    int32_t edited_length = 0;                      // most characters
    WNT_draw draw_3d = nullptr, draw_2d = nullptr;  // of a draw area; the second draws over the first
    void* data = nullptr;                           // for them
    WNT_component* components = nullptr;            // WN_MAX_COMPONENTS of them, always there
};

// ---- a window
enum WNT_input_state { WN_IDLE, WN_MOVING, WN_SIZING, WN_SCROLLING, WN_PRESSED, WN_EDITING, WN_CHOOSING };
struct WNT_menu;  // groups and items of a menu bar

struct WNT_fit {         // along one axis: what wn_fit_window did last
    int32_t screen = 0;  // size of the picture; 0: to be fitted when drawn next
    int32_t wanted_place = 0, wanted_size = 0;
    int32_t place = 0, size = 0;
    int32_t scroll = 0;  // of a window that has become too small for its panes
};

struct WNT_win {
    char name[80] = "";     // its English caption; saved games find the window by it
    char caption[80] = "";  // shown in place of the name when it is set
    uint8_t menu_bar = 0;
    const uint32_t *frame = nullptr, *fill = nullptr, *title = nullptr;  // colours of op_window_options
    int32_t x = 0, y = 0;
    int32_t tab_x = 0, tab_y = 20;  // where the caption bar stands while the window is rolled up
    int32_t width = 0, height = 0, min_width = 0, min_height = 0, max_width = 0, max_height = 0;
    int32_t depth = 0;  // 1 is farthest back
    WNT_win *next = nullptr, *previous = nullptr;
    uint8_t rolled_up = 0, close_box = 0, hidden = 0;
    uint8_t raise = 0;            // always above the others
    int32_t time_out = 0;         // seconds until it hides itself; 0: never
    uint32_t time_out_start = 0;  // main_seconds
    int32_t input_state = WN_IDLE;
    WNT_fit fit_x, fit_y;
    WNT_pane panes[WN_PANES];
    WNT_menu* menu = nullptr;    // of a menu bar
    char* error_text = nullptr;  // of an error window
};

void wn_init();  // after the bitmaps: font and pictures of the controls

// ---- a screen's windows, each frame
void wn_draw_window_table(WNT_win** windows, int count);  // sorts by depth, draws the hindmost first
// Sorts by depth and offers the mouse, foremost first, until one takes it. Returns whether one did.
bool wn_table_get_user_input(WNT_win** windows, int count);
// The window that is being moved or sized, or one of whose controls holds the mouse or the keys; null when
// none. Hot keys rest while there is one.
extern WNT_win* wn_busy_win;
bool wn_is_typing();  // whether a text or key field has the keys

void wn_draw_windows(WNT_win& win);                         // one window; hides it when its time is up
bool wn_win_get_user_input(WNT_win& win);                   // whether it took the mouse
bool wn_compare_depth(const WNT_win* a, const WNT_win* b);  // for std::sort, farthest back first
void wn_set_window_depths(WNT_win& first);                  // 1, 2, 3 and so on along the list
void wn_raise_windows(WNT_win& win);  // on top of its list, below those always raised and menu bars
void wn_show_window(WNT_win& win);    // not hidden, not rolled up, raised; opened within the screen
void wn_toggle_window(WNT_win& win);  // what a hot key does: hides it when it is open, else shows it
// Moves it inside the picture; one that is too large shrinks and scrolls, and grows again with the picture.
// Drawing does this by itself for a window that has just been opened, and after a change of the mode.
void wn_fit_window(WNT_win& win);
// For one that lies under the menu bar of another table. Drawing minds that of its own.
void wn_keep_below_bar(WNT_win& win);

// While a text or key field is edited it takes every key. Called once a frame, before anyone looks at keys:
// those that it takes are up in di_key_state until they are pressed anew.
void wn_take_keys();

// ---- lists
int wn_set_list_selection(WNT_component& list, int value);  // 1 when no row has that value
void wn_clamp_list_scroll(WNT_component& list);
void wn_show_list_selection(WNT_component& list);  // scrolls no farther than it takes

// ---- the loading box, presented at once. Music plays on.
enum WNT_status_place { WN_STATUS_TOP, WN_STATUS_MIDDLE, WN_STATUS_BOTTOM };
void wn_draw_status(const char* text, int percent, WNT_status_place place);  // above 100 per cent: no bar
void wn_prepare_status();                                                    // draws a whole frame behind it
extern void (*wn_draw_status_backdrop)();  // what does that; the screens hand it down

// ---- small things that screens draw
void wn_draw_bevel_box(int x, int y, int width, int height, uint32_t frame, uint32_t fill);
// A box around lines of text, the first of which begins there; null ones take no room. It is as wide as the
// longest, or as so many characters, and moves aside at the right and lower edge of the screen.
void wn_draw_label(std::initializer_list<const char*> lines, int x, int y, uint32_t fill, int characters = 0);
void wn_draw_mouse_pointer();
