// win_input.cpp: passes the mouse input to windows. When the player presses a mouse button on a window, only
// this window gets the input until the button is released, wherever the pointer moves.
#include <algorithm>
#include <cmath>
#include <utility>

#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "ui/win_local.h"

WNT_win* wn_busy_win;
WNT_active_part wn_active;
WNT_hover wn_hover;
// True if the player began to use wn_busy_win with the left mouse button, not with the right or middle one.
static bool captured_with_left;

bool wn_is_typing() {
    return wn_busy_win && wn_busy_win->input_state == WN_EDITING;
}

void wn_release_input() {
    if (wn_busy_win) wn_busy_win->input_state = WN_IDLE;
    wn_busy_win = nullptr;
    wn_active = {};
}

void wn_capture_input(WNT_win& win, WNT_input_state state, int pane, int component, int part) {
    wn_release_input();
    wn_busy_win = &win;
    win.input_state = state;
    wn_active.pane = pane;
    wn_active.component = component;
    wn_active.part = part;
    wn_active.was_offered_input = true;
    captured_with_left = di_button_held(DI_LEFT);
}

void wn_run_callback(WNT_win& win, int pane, int component) {
    wn_hide_error();  // otherwise it would seem to answer what the player does now
    const WNT_pane& p = win.panes[pane];
    const WNT_callback control_callback = component >= 0 ? p.components[component].callback : nullptr;
    if (control_callback)
        control_callback(pane, component);
    else if (p.callback)
        p.callback(pane, component);
}

// If wn_busy_win was captured with the left button, the other buttons are ignored. The right button may be
// down for another reason: in flight, players hold it to move the pointer instead of steering.
static bool is_button_still_held() {
    return captured_with_left ? di_button_held(DI_LEFT)
                              : di_button_held(DI_RIGHT) || di_button_held(DI_MIDDLE);
}

enum Press : bool { STILL_HELD, JUST_PRESSED };

// Returns true in the frames in which a button or arrow that is held down acts again.
static bool is_repeat_due() {
    constexpr int delay = 13, interval = 2;  // frames
    return wn_active.frames > delay && wn_active.frames % interval == 0;
}

// ---- double clicks
namespace {
struct Hit {                        // what a press of the left button has hit
    const WNT_win* win = nullptr;   // null: no window
    int pane = -1, component = -1;  // -1: no control
    bool operator==(const Hit&) const = default;
};
}  // namespace
static Hit first_hit;  // by the first press of the last click or double click
bool wn_second_press_counts, wn_press_missed;
// The player closes windows one after another, whose crosses lie at the same place. So after a click on a
// cross, the second press still closes a window, but has no other effect.
static bool first_press_closed;  // the first press of the last click or double click was on a cross
static bool may_close;           // in this frame, the second press was ignored, but may close a window

void wn_filter_double_click() {
    may_close = false;
    if (!di_button_pressed(DI_LEFT)) return;
    if (di_second_press && wn_press_missed) di_count_as_first_press();
    if (!di_second_press) {
        first_hit = {};
        wn_second_press_counts = true;
        wn_press_missed = first_press_closed = false;
    } else if (!wn_second_press_counts) {
        may_close = first_press_closed;
        di_ignore_press();
    }
}

bool wn_is_near_pointer(const WNT_area& a) {
    return WNT_area{a.x - DI_SAME_PLACE, a.y - DI_SAME_PLACE, a.width + 2 * DI_SAME_PLACE,
                    a.height + 2 * DI_SAME_PLACE}
        .has(ct_cursor_x, ct_cursor_y);
}

static bool counts_each_press(const WNT_component& c) {
    return c.each_press_counts || c.kind == WN_REAL_SPIN || c.kind == WN_SPIN || c.kind == WN_REAL_SLIDER ||
           c.kind == WN_SLIDER || c.kind == WN_LIST;
}

// ---- controls
// The callback may rebuild the pane: don't use the control afterwards.
static void change_value(WNT_win& win, int pane, int component, double number) {
    const WNT_component& c = win.panes[pane].components[component];
    const double before = wn_get_value(c.value);
    wn_set_value(c.value, std::clamp(number, c.minimum, std::max(c.minimum, c.maximum)));
    if (wn_get_value(c.value) != before) wn_run_callback(win, pane, component);
}

// The values of wn_active.part for a slider: its left arrow (for smaller values), its track and its right
// arrow.
enum { SLIDER_DOWN, SLIDER_TRACK, SLIDER_UP };

static void use_slider(WNT_win& win, int pane, int component, Press pressed) {
    const WNT_component& c = win.panes[pane].components[component];
    const WNT_area a = wn_component_on_screen(win, win.panes[pane], c);
    if (wn_active.part == SLIDER_TRACK) {
        // The middle of the knob goes to the pointer.
        const double knob_range = std::max(a.width - 2 * WN_SPRITE_SIZE - WN_KNOB_WIDTH, 1);
        const double position =  // 0 at the left end, 1 at the right end
            std::clamp((ct_cursor_x - (a.x + WN_SPRITE_SIZE + WN_KNOB_WIDTH / 2)) / knob_range, 0.0, 1.0);
        if (pressed || ct_cursor_x != ct_prev_cursor_x)
            change_value(win, pane, component, c.minimum + position * (c.maximum - c.minimum));
    } else if (pressed || is_repeat_due()) {  // an arrow
        change_value(win, pane, component,
                     wn_get_value(c.value) + (wn_active.part == SLIDER_UP ? c.step : -c.step));
    }
}

static void use_spin(WNT_win& win, int pane, int component, Press pressed) {
    constexpr int STEPS[6] = {-100, -10, -1, 1, 10, 100};  // of a spin's six buttons, from left to right
    const WNT_component& c = win.panes[pane].components[component];
    // The number between the buttons (-1) doesn't react.
    if (wn_active.part < 0 || !(pressed || is_repeat_due())) return;
    change_value(win, pane, component, wn_get_value(c.value) + STEPS[wn_active.part] * c.step);
}

// Returns a button's index, counted from the left, or -1 for the number in the middle.
static int find_spin_button(const WNT_area& a, int x) {
    const int width = wn_det_spin_button_width(a), from_left = (x - a.x) / width,
              from_right = (a.x + a.width - 1 - x) / width;
    return from_left < 3 ? from_left : from_right < 3 ? 5 - from_right : -1;
}

// Returns the new position of the scroll bar that the player holds. At the press, also notes which arrow the
// player holds.
static int work_scroll_bar(const WNT_scroll_bar& bar, Press pressed) {
    if (pressed) wn_active.arrow = wn_find_scroll_arrow(bar, ct_cursor_x, ct_cursor_y);
    if (wn_active.arrow)
        return pressed || is_repeat_due() ? wn_det_stepped_position(bar, wn_active.arrow) : bar.position;
    const bool moved = ct_cursor_x != ct_prev_cursor_x || ct_cursor_y != ct_prev_cursor_y;
    return pressed || moved ? wn_det_dragged_position(bar, ct_cursor_x, ct_cursor_y) : bar.position;
}

static void press_list(WNT_win& win, int pane, int component, const WNT_area& a) {
    WNT_component& list = win.panes[pane].components[component];
    const WNT_scroll_bar bar = wn_list_bar(list, a);
    if (bar.area.has(ct_cursor_x, ct_cursor_y)) {
        wn_capture_input(win, WN_SCROLLING, pane, component);
        list.scroll = work_scroll_bar(bar, JUST_PRESSED);
        return;
    }
    wn_capture_input(win, WN_PRESSED, pane, component);
    if (list.row_count <= 0) return;
    const int row = list.scroll + std::max(ct_cursor_y - a.y - 1, 0) / wn_char_height;
    list.selected = std::clamp(row, 0, list.row_count - 1);
    wn_run_callback(win, pane, component);
}

static void open_choice(WNT_win& win, int pane, int component) {
    constexpr int MOST_ROWS = 15;  // longer lists get a scroll bar
    WNT_component& c = win.panes[pane].components[component];
    wn_capture_input(win, WN_CHOOSING, pane, component);
    c.rows_shown = std::min(c.row_count, MOST_ROWS);
    c.scroll = c.selected - c.rows_shown / 2;
    wn_clamp_list_scroll(c);
}

static void press_component(WNT_win& win, int pane, int component) {
    WNT_component& c = win.panes[pane].components[component];
    const WNT_area a = wn_component_on_screen(win, win.panes[pane], c);
    const int from_left = ct_cursor_x - a.x;
    wn_second_press_counts = counts_each_press(c);
    switch (c.kind) {
        case WN_REAL_SPIN:
        case WN_SPIN:
            wn_capture_input(win, WN_PRESSED, pane, component, find_spin_button(a, ct_cursor_x));
            use_spin(win, pane, component, JUST_PRESSED);
            break;
        case WN_REAL_SLIDER:
        case WN_SLIDER:
            wn_capture_input(win, WN_PRESSED, pane, component,
                             from_left < WN_SPRITE_SIZE              ? SLIDER_DOWN
                             : from_left >= a.width - WN_SPRITE_SIZE ? SLIDER_UP
                                                                     : SLIDER_TRACK);
            use_slider(win, pane, component, JUST_PRESSED);
            break;
        case WN_CHECK_BOX:
            wn_capture_input(win, WN_PRESSED, pane, component);
            wn_set_value(c.value, wn_get_value(c.value) == 0);
            wn_run_callback(win, pane, component);
            break;
        case WN_LIST: press_list(win, pane, component, a); break;
        case WN_TEXT_FIELD:
        case WN_TEXT_FIELD_2:
        case WN_KEY_FIELD:
            wn_capture_input(win, WN_EDITING, pane, component);
            wn_start_editing(win, pane, component, ct_cursor_x, ct_cursor_y);
            break;
        case WN_CHOICE: open_choice(win, pane, component); break;
        default:  // a button, option, bar or drawn row: its callback does all the work
            wn_capture_input(win, WN_PRESSED, pane, component);
            wn_run_callback(win, pane, component);
            break;
    }
}

bool wn_takes_mouse(const WNT_component& c) {
    switch (c.kind) {
        case WN_LABEL:
        case WN_HEADING:
        case WN_FRAME: return false;
        case WN_REAL_BAR:
        case WN_BAR:
        case WN_BAR_2: return c.callback;  // bars can be clicked if they have a callback of their own
        default: return wn_in_use(c);
    }
}

// If several controls overlap, takes the last, which is drawn on top.
static bool find_component(const WNT_win& win, int& pane, int& component) {
    for (pane = WN_PANES - 1; pane >= 0; --pane) {
        const WNT_pane& p = win.panes[pane];
        if (p.kind != WN_COMPONENTS) continue;
        WNT_area visible = wn_pane_area(win, p);
        const int margin = p.border ? 0 : 3;  // controls may reach a little beyond a pane without border
        visible = {visible.x - margin, visible.y - margin, visible.width + 2 * margin,
                   visible.height + 2 * margin};
        if (!visible.has(ct_cursor_x, ct_cursor_y)) continue;
        for (component = WN_MAX_COMPONENTS - 1; component >= 0; --component) {
            const WNT_component& c = p.components[component];
            if (wn_takes_mouse(c) && wn_component_on_screen(win, p, c).has(ct_cursor_x, ct_cursor_y))
                return true;
        }
    }
    return false;
}

// ---- windows
// If a scroll bar of the window or of a pane lies below the pointer, scrolls and returns true.
static bool press_scroll_bar(WNT_win& win) {
    for (bool horizontal : {WN_VERTICAL, WN_HORIZONTAL}) {
        const WNT_scroll_bar bar = wn_window_bar(win, horizontal);
        if (!bar.area.has(ct_cursor_x, ct_cursor_y)) continue;
        wn_capture_input(win, WN_SCROLLING, -1, -1, horizontal);  // -1: the bar belongs to no pane or control
        (horizontal ? win.fit_x : win.fit_y).scroll = work_scroll_bar(bar, JUST_PRESSED);
        return true;
    }
    for (int i = WN_PANES - 1; i >= 0; --i) {
        WNT_pane& pane = win.panes[i];
        if (!wn_pane_is_visible(win, pane) || pane.kind == WN_DRAW_AREA) continue;  // has no scroll bars
        for (bool horizontal : {WN_VERTICAL, WN_HORIZONTAL}) {
            const WNT_scroll_bar bar = wn_pane_bar(win, pane, horizontal);
            if (!bar.area.has(ct_cursor_x, ct_cursor_y)) continue;
            wn_capture_input(win, WN_SCROLLING, i, -1, horizontal);
            (horizontal ? pane.scroll_x : pane.scroll_y) = work_scroll_bar(bar, JUST_PRESSED);
            return true;
        }
    }
    return false;
}

static void press(WNT_win& win) {
    const int x = ct_cursor_x, y = ct_cursor_y;
    if (di_second_press && first_hit.win != &win) return di_ignore_press();  // the first press has opened it
    wn_raise_windows(win);
    wn_capture_input(win, WN_PRESSED);
    // A window only reacts to the left mouse button. But it also keeps a press of the other buttons from what
    // lies behind the window.
    if (!di_button_pressed(DI_LEFT)) return;
    first_hit.win = &win;
    const WNT_area w = wn_window_area(win);
    if (wn_close_button_area(win).has(x, y)) {
        win.hidden = 1;
        wn_second_press_counts = false;
        first_press_closed = true;
    } else if (wn_roll_button_area(win).has(x, y)) {
        win.rolled_up = !win.rolled_up;
        wn_second_press_counts = false;
    } else if (y < w.y + WN_CAPTION_BAR) {
        wn_capture_input(win, WN_MOVING);
        wn_active.dx = w.x - x;
        wn_active.dy = w.y - y;
    } else if (wn_resize_corner_area(win).has(x, y)) {
        wn_capture_input(win, WN_SIZING);
        wn_active.dx = win.width - x;
        wn_active.dy = win.height - y;
    } else if (!press_scroll_bar(win)) {
        Hit hit = {&win};
        if (find_component(win, hit.pane, hit.component)) {
            // The first press may have put this control in the place of another one.
            if (di_second_press && hit != first_hit) return;
            first_hit = hit;
            press_component(win, hit.pane, hit.component);
            return;
        }
        int top = WN_PANES - 1;  // the pane below the pointer; -1: none
        while (top >= 0 && !wn_pane_area(win, win.panes[top]).has(x, y)) --top;
        // In a picture, the screen's own code finds out what was clicked.
        wn_press_missed = top < 0 || win.panes[top].kind != WN_DRAW_AREA;
        for (int i = WN_PANES - 1; i >= 0; --i)
            if (win.panes[i].kind == WN_EDITABLE_TEXT && wn_pane_area(win, win.panes[i]).has(x, y)) {
                wn_capture_input(win, WN_EDITING, i);
                wn_start_editing(win, i, WN_WHOLE_PANE, x, y);
                return;
            }
    }
}

static void click_open_choice(WNT_win& win) {
    const int pane = wn_active.pane, component = wn_active.component;
    WNT_component& c = win.panes[pane].components[component];
    const WNT_area a = wn_choice_list_area(c, wn_component_on_screen(win, win.panes[pane], c));
    const WNT_scroll_bar bar = wn_list_bar(c, a);
    if (bar.area.has(ct_cursor_x, ct_cursor_y)) {
        c.scroll = work_scroll_bar(bar, JUST_PRESSED);
        return;
    }
    wn_second_press_counts = false;
    wn_capture_input(win, WN_PRESSED);  // closes the drop-down list: it is only open in the state WN_CHOOSING
    const int row = wn_choice_row(c, a, ct_cursor_x, ct_cursor_y);
    wn_press_missed =
        !wn_is_near_pointer(a) && !wn_is_near_pointer(wn_component_on_screen(win, win.panes[pane], c));
    if (row < 0) return;
    c.selected = row;
    wn_set_value(c.value, c.rows[row].value);
    wn_run_callback(win, pane, component);
}

// `list` is the list to which the scroll bar belongs, or null for a bar of a pane or of the window.
static void use_scroll_bar(WNT_win& win, WNT_component* list) {
    const bool horizontal = wn_active.part == 1;
    if (wn_active.pane < 0) {  // a scroll bar of the window
        int& position = (horizontal ? win.fit_x : win.fit_y).scroll;
        position = work_scroll_bar(wn_window_bar(win, horizontal), STILL_HELD);
        return;
    }
    WNT_pane& pane = win.panes[wn_active.pane];
    const WNT_scroll_bar bar = list ? wn_list_bar(*list, wn_component_on_screen(win, pane, *list))
                                    : wn_pane_bar(win, pane, horizontal);
    if (bar.area.width == 0) return;  // by now everything fits, and the bar has disappeared
    int& position = list ? list->scroll : horizontal ? pane.scroll_x : pane.scroll_y;
    position = work_scroll_bar(bar, STILL_HELD);
}

// Returns false if the player has ended the typing with a click, which the caller still has to handle.
static bool continue_input(WNT_win& win) {
    const bool held = is_button_still_held();
    const int pane = wn_active.pane, component = wn_active.component;
    WNT_component* c = component >= 0 ? &win.panes[pane].components[component] : nullptr;
    ++wn_active.frames;
    if (c && !wn_takes_mouse(*c)) {  // the screen has removed the control: wait for the release of the button
        c = nullptr;
        wn_active.component = -1;
        win.input_state = WN_PRESSED;
    }
    switch (win.input_state) {
        case WN_MOVING:
            (win.rolled_up ? win.rolled_up_x : win.x) = ct_cursor_x + wn_active.dx;
            (win.rolled_up ? win.rolled_up_y : win.y) = ct_cursor_y + wn_active.dy;
            break;
        case WN_SIZING:
            win.width = std::clamp(ct_cursor_x + wn_active.dx, win.min_width, win.max_width);
            win.height = std::clamp(ct_cursor_y + wn_active.dy, win.min_height, win.max_height);
            break;
        case WN_SCROLLING: use_scroll_bar(win, c); break;
        case WN_PRESSED:
            if (c && held) {
                if (c->kind == WN_SLIDER || c->kind == WN_REAL_SLIDER)
                    use_slider(win, pane, component, STILL_HELD);
                if (c->kind == WN_SPIN || c->kind == WN_REAL_SPIN) use_spin(win, pane, component, STILL_HELD);
            }
            break;
        case WN_EDITING: {
            if (!di_button_pressed(DI_LEFT) && !di_button_pressed(DI_RIGHT)) return true;
            wn_release_input();  // every click ends the typing; a click into the same field begins it again
            return false;
        }
        case WN_CHOOSING:
            if (di_button_pressed(DI_LEFT)) click_open_choice(win);
            return true;
    }
    if (!held) {
        // A list runs its callback again at the release.
        const bool is_list = c && c->kind == WN_LIST && win.input_state == WN_PRESSED;
        wn_release_input();
        if (is_list) wn_run_callback(win, pane, component);
    }
    return true;
}

static void turn_wheel(WNT_win& win, int notches) {
    constexpr int LINES_A_NOTCH = 3;
    int pane, component;
    if (find_component(win, pane, component) && win.panes[pane].components[component].kind == WN_LIST) {
        WNT_component& list = win.panes[pane].components[component];
        list.scroll -= notches * LINES_A_NOTCH;
        wn_clamp_list_scroll(list);
        return;
    }
    for (int i = WN_PANES - 1; i >= 0; --i) {
        WNT_pane& p = win.panes[i];
        if (!wn_pane_is_visible(win, p) || p.kind == WN_DRAW_AREA || p.content_height <= p.height) continue;
        if (!wn_pane_area(win, p).has(ct_cursor_x, ct_cursor_y)) continue;
        p.scroll_y =
            std::clamp(p.scroll_y - notches * LINES_A_NOTCH * wn_char_height, 0, p.content_height - p.height);
        return;
    }
    wn_scroll_window(win, 0, -notches * LINES_A_NOTCH * wn_char_height);
}

// Only the first call in each frame counts, because the foremost window comes first.
static void note_hover(WNT_win& win) {
    if (wn_hover.win) return;
    wn_hover.win = &win;
    if (win.rolled_up || !find_component(win, wn_hover.pane, wn_hover.component)) wn_hover.pane = -1;
}

// Returns false if the player has finished using this window, and for menu bars, which handle their input
// elsewhere.
static bool continue_busy_window(WNT_win& win) {
    wn_active.was_offered_input = true;
    // A window that was hidden meanwhile no longer needs the mouse. But if a click on its close button has
    // hidden the window (WN_PRESSED), the window keeps the mouse until the player releases the mouse button.
    // Otherwise the same click would also hit what lies behind the window.
    if (win.hidden && win.input_state != WN_PRESSED) {
        wn_release_input();
        return false;
    }
    return !win.menu_bar && continue_input(win);
}

bool wn_win_get_user_input(WNT_win& win) {
    if (wn_busy_win == &win) {
        if (continue_busy_window(win)) return true;
    } else if (wn_busy_win) {
        // While the player types into another window, the mouse is free for this window.
        const bool is_mouse_free = wn_busy_win->input_state == WN_EDITING;
        if (!is_mouse_free) return false;
    }
    if (win.hidden) return false;
    if (win.menu_bar) return wn_menu_get_user_input(win);
    if (!wn_window_area(win).has(ct_cursor_x, ct_cursor_y)) return false;

    note_hover(win);
    if (std::exchange(may_close, false) && wn_close_button_area(win).has(ct_cursor_x, ct_cursor_y))
        di_count_as_first_press();
    if (di_button_pressed(DI_LEFT) || di_button_pressed(DI_RIGHT) || di_button_pressed(DI_MIDDLE)) {
        press(win);
        return true;
    }
    constexpr int NOTCH = 120;  // by how much a notch changes ct_wheel
    const int notches = (ct_wheel - ct_prev_wheel) / NOTCH;
    if (notches == 0) return false;
    if (!win.rolled_up) turn_wheel(win, notches);
    return true;
}

bool wn_table_get_user_input(WNT_win** windows, int count) {
    std::sort(windows, windows + count, wn_compare_depth);
    for (int i = count - 1; i >= 0; --i)
        if (wn_win_get_user_input(*windows[i])) return true;
    return false;
}
