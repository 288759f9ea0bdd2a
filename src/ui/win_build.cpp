#include "ui/win_build.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "ui/win_local.h"
#include "ui/win_util.h"

// ---- windows
static std::vector<WNT_win*> all_windows;

WNT_win* wn_new_window(const char* label) {
    // All controls are allocated with the window. The memory is filled with zeros, which mean "not in use",
    // and nothing is written to a control before its first use. Until then the operating system provides no
    // memory for it, so controls that are never used cost nothing.
    struct Block {
        WNT_win win;
        WNT_component components[WN_PANES][WN_MAX_COMPONENTS];
    };
    Block* block = static_cast<Block*>(in_malloc(sizeof(Block), label));
    for (int i = 0; i < WN_PANES; ++i) block->win.panes[i].components = block->components[i];
    wn_init_window(block->win);
    all_windows.push_back(&block->win);
    return &block->win;
}

void wn_restart_time_outs() {
    for (WNT_win* win : all_windows) win->time_out_start = 0;
}

// Keeps only the window's memory (for controls, menu and error text) and its place among the windows of its
// screen (the links and the depth).
void wn_init_window(WNT_win& win) {
    WNT_win fresh;
    for (int i = 0; i < WN_PANES; ++i) {
        wn_clear_components(win.panes[i]);
        fresh.panes[i].components = win.panes[i].components;
    }
    fresh.menu = win.menu;
    fresh.error_text = win.error_text;
    fresh.next = win.next;
    fresh.previous = win.previous;
    fresh.depth = win.depth;
    const OPT_window_options& o = op_window_options;
    fresh.frame = &o.frame;
    fresh.fill = &o.fill;
    fresh.title = &o.title;
    if (wn_busy_win == &win) wn_busy_win = nullptr;  // ends the player's click or typing in it
    win = fresh;
}

void wn_set_window(WNT_win& win, const char* caption, const WNT_box& place, WNT_size smallest,
                   WNT_size largest) {
    wn_init_window(win);
    ut_copy_text(win.name, sizeof win.name, caption);
    win.x = place.x;
    win.y = place.y;
    win.width = place.width;
    win.height = place.height;
    win.max_width = largest.width ? largest.width : place.width;
    win.max_height = largest.height ? largest.height : place.height;
    win.min_width = std::min(smallest.width, win.max_width);
    win.min_height = std::min(smallest.height, win.max_height);
}

void wn_set_closable(std::initializer_list<WNT_win*> windows) {
    // Pixels: where the caption bars of rolled-up windows stand
    constexpr int X = 20, FIRST_Y = 40, STEP = 20;
    int y = FIRST_Y;
    for (WNT_win* win : windows) {
        win->close_box = win->hidden = 1;
        win->rolled_up_x = X;
        win->rolled_up_y = y;
        y += STEP;
    }
}

void wn_link_windows(WNT_win** windows, int count) {
    for (int i = 0; i < count; ++i) {
        windows[i]->previous = i > 0 ? windows[i - 1] : nullptr;
        windows[i]->next = i + 1 < count ? windows[i + 1] : nullptr;
    }
    if (count > 0) wn_set_window_depths(*windows[0]);
}

// ---- panes
static WNT_pane& set_pane(WNT_win& win, int index, WNT_pane_kind kind, const WNT_box& place, WNT_look look) {
    WNT_pane& pane = win.panes[index];
    WNT_component* components = pane.components;
    wn_clear_components(pane);
    pane = {};
    pane.components = components;
    pane.kind = kind;
    pane.border = look == WN_FRAMED;
    pane.fill = look == WN_FRAMED ? &op_window_options.fill : nullptr;
    pane.x = place.x;
    pane.y = place.y;
    pane.width = pane.max_width = place.width;
    pane.height = pane.max_height = place.height;
    // The player can shrink the pane with its window, but not below 50 x 30 pixels.
    pane.min_width = std::min(place.width, 50);
    pane.min_height = std::min(place.height, 30);
    return pane;
}

WNT_pane& wn_add_components(WNT_win& win, int pane, const WNT_box& place, WNT_look look,
                            WNT_callback callback) {
    WNT_pane& p = set_pane(win, pane, WN_COMPONENTS, place, look);
    p.callback = callback;
    return p;
}

WNT_pane& wn_add_text(WNT_win& win, int pane, const WNT_box& place, WNT_look look, const char* text) {
    WNT_pane& p = set_pane(win, pane, WN_TEXT, place, look);
    p.text = text;
    p.text_colour = &op_window_options.text;
    return p;
}

WNT_pane& wn_add_editable_text(WNT_win& win, int pane, const WNT_box& place, char* text, int length) {
    WNT_pane& p = set_pane(win, pane, WN_EDITABLE_TEXT, place, WN_FRAMED);
    p.edited_text = text;
    p.edited_length = length;
    p.text_colour = &op_window_options.text;
    return p;
}

WNT_pane& wn_add_draw_area(WNT_win& win, int pane, const WNT_box& place, WNT_look look, WNT_draw draw_3d,
                           WNT_draw draw_2d) {
    WNT_pane& p = set_pane(win, pane, WN_DRAW_AREA, place, look);
    p.draw_3d = draw_3d;
    p.draw_2d = draw_2d;
    return p;
}

void wn_clear_components(WNT_pane& pane) {
    if (!pane.components) return;
    // Nothing is written to controls that were never used: they have no memory yet (see wn_new_window).
    for (int i = 0; i < WN_MAX_COMPONENTS; ++i)
        if (wn_in_use(pane.components[i])) pane.components[i].kind = WN_FREE;
}

// ---- controls
void wn_init_component(WNT_component& component) {
    component = {};
}

void wn_init_component_19(WNT_component& component) {
    component = {};
    component.kind = WN_CHOICE;
}

void wn_set_caption(WNT_component& component, const char* english) {
    if (!strcmp(component.caption, english)) return;
    ut_copy_text(component.caption, sizeof component.caption, english);
    component.translation = nullptr;
    component.language_version = 0;
}

static WNT_component& add_control(WNT_pane& pane, int slot, WNT_kind kind, const char* caption, int x, int y,
                                  int width) {
    if (slot == WN_NEXT) {
        slot = 0;
        while (slot < WN_MAX_COMPONENTS && wn_in_use(pane.components[slot])) ++slot;
    }
    if (slot < 0 || slot >= WN_MAX_COMPONENTS) {
        UT_ERROR("Component overflow %d %s", slot, caption);
        slot = WN_MAX_COMPONENTS - 1;
    }
    WNT_component& c = pane.components[slot];
    c = {};
    c.kind = kind;
    c.x = x;
    c.y = y;
    c.width = width;
    ut_copy_text(c.caption, sizeof c.caption, caption);
    return c;
}

WNT_component& wn_add_label(WNT_pane& pane, int slot, const char* caption, int x, int y) {
    return add_control(pane, slot, WN_LABEL, caption, x, y, WN_FIT_CAPTION);
}

WNT_component& wn_add_swatch(WNT_pane& pane, int slot, int x, int y, int width, int height,
                             uint32_t* colour) {
    WNT_component& c = add_control(pane, slot, WN_LABEL, "", x, y, width);
    c.height = height;
    c.value = colour;
    return c;
}

WNT_component& wn_add_button(WNT_pane& pane, int slot, const char* caption, int x, int y, int width) {
    return add_control(pane, slot, WN_BUTTON, caption, x, y, width);
}

WNT_component& wn_add_push_button(WNT_pane& pane, int slot, const char* caption, int x, int y, int width) {
    return add_control(pane, slot, WN_PUSH_BUTTON, caption, x, y, width);
}

WNT_component& wn_add_check_box(WNT_pane& pane, int slot, const char* caption, int x, int y,
                                WNT_value value) {
    WNT_component& c = add_control(pane, slot, WN_CHECK_BOX, caption, x, y, WN_FIT_CAPTION);
    c.value = value;
    return c;
}

WNT_component& wn_add_option(WNT_pane& pane, int slot, const char* caption, int x, int y, bool chosen) {
    return add_control(pane, slot, chosen ? WN_OPTION_ON : WN_OPTION_OFF, caption, x, y, WN_FIT_CAPTION);
}

void wn_choose_option(WNT_pane& pane, int first, int last, int chosen) {
    for (int i = first; i <= last; ++i) {
        WNT_component& c = pane.components[i];
        if (c.kind == WN_OPTION_ON || c.kind == WN_OPTION_OFF)
            c.kind = i == chosen ? WN_OPTION_ON : WN_OPTION_OFF;
    }
}

static WNT_component& add_number(WNT_pane& pane, int slot, WNT_kind integer_kind, WNT_kind real_kind,
                                 const char* caption, int x, int y, int width, const WNT_value& value,
                                 double minimum, double maximum, double step) {
    const bool is_real = value.type == WNT_value::REAL;
    WNT_component& c = add_control(pane, slot, is_real ? real_kind : integer_kind, caption, x, y, width);
    c.value = value;
    c.minimum = minimum;
    c.maximum = maximum;
    c.step = step;
    return c;
}

WNT_component& wn_add_slider(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                             WNT_value value, double minimum, double maximum, double step) {
    return add_number(pane, slot, WN_SLIDER, WN_REAL_SLIDER, caption, x, y, width, value, minimum, maximum,
                      step);
}

WNT_component& wn_add_spin(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                           WNT_value value, double minimum, double maximum, double step) {
    return add_number(pane, slot, WN_SPIN, WN_REAL_SPIN, caption, x, y, width, value, minimum, maximum, step);
}

WNT_component& wn_add_bar(WNT_pane& pane, int slot, const char* caption, int x, int y, int width,
                          WNT_value value, double maximum) {
    return add_number(pane, slot, WN_BAR, WN_REAL_BAR, caption, x, y, width, value, 0, maximum, 0);
}

WNT_component& wn_add_text_field(WNT_pane& pane, int slot, const char* caption, int x, int y, char* text,
                                 int length) {
    WNT_component& c = add_control(pane, slot, WN_TEXT_FIELD, caption, x, y, WN_FIT_CAPTION);
    c.text = text;
    c.length = length;
    return c;
}

WNT_component& wn_add_list(WNT_pane& pane, int slot, int x, int y, int characters, int rows_shown,
                           const WNT_row* rows, int count, int selected) {
    const WNT_component before =
        slot >= 0 && slot < WN_MAX_COMPONENTS ? pane.components[slot] : WNT_component{};
    const bool same_list = before.rows == rows;
    WNT_component& c = add_control(pane, slot, WN_LIST, "", x, y, WN_FIT_CAPTION);
    c.length = characters;
    c.rows_shown = rows_shown;
    c.rows = rows;
    c.row_count = count;
    c.selected = selected;
    if (same_list) c.scroll = before.scroll;
    if (selected >= 0 && (!same_list || selected != before.selected)) wn_show_list_selection(c);
    wn_clamp_list_scroll(c);
    return c;
}

WNT_component& wn_add_choice(WNT_pane& pane, int slot, const char* caption, int x, int y, const WNT_row* rows,
                             int count, WNT_value value) {
    WNT_component& c = add_control(pane, slot, WN_CHOICE, caption, x, y, WN_FIT_CAPTION);
    c.rows = rows;
    c.row_count = count;
    c.value = value;
    wn_set_list_selection(c, int(wn_get_value(value)));
    return c;
}

WNT_component& wn_add_key_field(WNT_pane& pane, int slot, int x, int y, int32_t* key) {
    WNT_component& c = add_control(pane, slot, WN_KEY_FIELD, "", x, y, WN_FIT_CAPTION);
    c.value = key;
    return c;
}

WNT_component& wn_add_drawn_row(WNT_pane& pane, int slot, const WNT_box& place, int item, WNT_draw_row draw) {
    WNT_component& c = add_control(pane, slot, WN_DRAWN_ROW, "", place.x, place.y, place.width);
    c.height = place.height;
    c.item = item;
    c.draw = draw;
    return c;
}

WNT_component& wn_add_frame(WNT_pane& pane, int slot, const char* caption, int first, int last) {
    // Position and size of a frame follow from the controls inside.
    WNT_component& c = add_control(pane, slot, WN_FRAME, caption, 0, 0, WN_FIT_CAPTION);
    c.first = first;
    c.last = last;
    return c;
}

// ---- error windows
constexpr int ERROR_TEXT = 1'000;  // size of the message's buffer, in bytes
static WNT_win* last_error;        // the error window that was shown last; null: none

void wn_set_error_window(WNT_win& win) {
    if (!win.error_text) win.error_text = static_cast<char*>(in_malloc(ERROR_TEXT, "Error Statement"));
    wn_set_window(win, "ERROR STATEMENT", {10, 10, 380, 110}, {350, 110});
    win.fill = &op_window_options.error_fill;
    win.close_box = win.hidden = win.always_on_top = 1;
    WNT_pane& pane = wn_add_text(win, 0, {20, 20, 320, 140}, WN_BARE, win.error_text);
    pane.min_width = 80;
}

void wn_show_error(WNT_win& win, const char* message) {
    if (op_window_options.error_seconds <= 0) return;
    ut_copy_text(win.error_text, ERROR_TEXT, message);
    wnut_centre_window(win);
    win.time_out = op_window_options.error_seconds;
    win.time_out_start = main_seconds;
    win.hidden = win.rolled_up = 0;
    last_error = &win;
}

void wn_hide_error() {
    // time_out is 0 if the error's time is up.
    if (last_error && last_error->time_out) last_error->hidden = 1;
}
