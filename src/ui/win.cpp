// win.cpp: reads and writes the variables whose values the controls show, keeps the order of the windows, and
// draws a window with its panes.
#include "ui/win.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "base/clock.h"
#include "base/options.h"
#include "ui/language.h"
#include "ui/win_local.h"
#include "ui/win_util.h"

// ---- variables whose values are shown by controls
double wn_get_value(const WNT_value& value) {
    switch (value.type) {
        case WNT_value::NONE: break;
        case WNT_value::FLAG: return *static_cast<bool*>(value.at);
        case WNT_value::I8: return *static_cast<int8_t*>(value.at);
        case WNT_value::U8: return *static_cast<uint8_t*>(value.at);
        case WNT_value::I16: return *static_cast<int16_t*>(value.at);
        case WNT_value::U16: return *static_cast<uint16_t*>(value.at);
        case WNT_value::I32: return *static_cast<int32_t*>(value.at);
        case WNT_value::U32: return *static_cast<uint32_t*>(value.at);
        case WNT_value::REAL: return double(*static_cast<float*>(value.at));
    }
    return 0;
}

template <typename T>
static void store_integer(void* variable, double number) {
    const double low = std::numeric_limits<T>::min(), high = std::numeric_limits<T>::max();
    *static_cast<T*>(variable) = T(std::clamp(std::round(number), low, high));
}

void wn_set_value(const WNT_value& value, double number) {
    if (std::isnan(number)) return;  // NaN can't be converted to an integer
    switch (value.type) {
        case WNT_value::NONE: break;
        case WNT_value::FLAG: *static_cast<bool*>(value.at) = number != 0; break;
        case WNT_value::I8: store_integer<int8_t>(value.at, number); break;
        case WNT_value::U8: store_integer<uint8_t>(value.at, number); break;
        case WNT_value::I16: store_integer<int16_t>(value.at, number); break;
        case WNT_value::U16: store_integer<uint16_t>(value.at, number); break;
        case WNT_value::I32: store_integer<int32_t>(value.at, number); break;
        case WNT_value::U32: store_integer<uint32_t>(value.at, number); break;
        case WNT_value::REAL: *static_cast<float*>(value.at) = float(number); break;
    }
}

// ---- the order of windows
bool wn_compare_depth(const WNT_win* a, const WNT_win* b) {
    return a->depth < b->depth;
}

void wn_set_window_depths(WNT_win& first) {
    int depth = 0;
    for (WNT_win* win = &first; win; win = win->next) win->depth = ++depth;
}

void wn_raise_windows(WNT_win& win) {
    WNT_win* first = &win;
    while (first->previous) first = first->previous;
    // Windows of a higher level lie in front. Within a level the order stays as it was.
    const auto level = [&win](const WNT_win* w) {
        return w->menu_bar ? 3 : w->always_on_top ? 2 : w == &win ? 1 : 0;
    };
    constexpr int MAX_WINDOWS = 256;
    WNT_win* order[MAX_WINDOWS];
    int count = 0;
    for (WNT_win* w = first; w && count < MAX_WINDOWS; w = w->next) order[count++] = w;
    std::stable_sort(order, order + count, [&](const WNT_win* a, const WNT_win* b) {
        const int level_a = level(a), level_b = level(b);
        return level_a != level_b ? level_a < level_b : a->depth < b->depth;
    });
    for (int i = 0; i < count; ++i) order[i]->depth = i + 1;
}

void wn_show_window(WNT_win& win) {
    // A window that is open already stays where the player has put it.
    if (win.hidden || win.rolled_up) wn_fit_window(win);
    win.hidden = win.rolled_up = 0;
    wn_raise_windows(win);
}

void wn_toggle_window(WNT_win& win) {
    const bool hide = !win.hidden && !win.rolled_up;
    wn_show_window(win);
    win.hidden = hide;
}

// ---- lists
int wn_set_list_selection(WNT_component& list, int value) {
    for (int i = 0; i < list.row_count; ++i)
        if (list.rows[i].value == value) {
            list.selected = i;
            return 0;
        }
    return 1;
}

void wn_clamp_list_scroll(WNT_component& list) {
    list.scroll = std::clamp(list.scroll, 0, std::max(list.row_count - list.rows_shown, 0));
}

void wn_show_list_selection(WNT_component& list) {
    list.scroll = std::max(std::min(list.scroll, list.selected), list.selected - list.rows_shown + 1);
    wn_clamp_list_scroll(list);
}

// ---- drawing
static const WNT_win* foremost;  // the foremost window of the screen; its caption bar is drawn brighter

void wn_draw_bevel_box(int x, int y, int width, int height, uint32_t frame, uint32_t fill) {
    wnut_fill_box(x + 1, y + 1, width - 2, height - 2, fill);
    const uint32_t shade = wn_mix_colours(WN_BLACK, frame, 55);
    rndd_draw_hline(x, x + width - 1, y, frame);
    rndd_draw_vline(x, y, y + height - 1, frame);
    rndd_draw_hline(x + 1, x + width - 1, y + height - 1, shade);
    rndd_draw_vline(x + width - 1, y + 1, y + height - 1, shade);
}

void wn_draw_label(std::initializer_list<const char*> lines, int x, int y, uint32_t fill, int characters) {
    int rows = 0;
    for (const char* line : lines) {
        if (!line) continue;
        characters = std::max(characters, int(strlen(line)));
        ++rows;
    }
    // The text begins 2 pixels right of the box's left edge and 4 pixels below its upper edge.
    const int width = characters * wn_char_width + 4, height = rows * wn_char_height + 5;
    // If the box would reach beyond the right or lower edge of the screen, move it back. But if x or y lies
    // beyond the edge, the labelled point isn't visible, and its label stays invisible, too.
    if (x < d3d_screen_width) x = std::min(x, d3d_screen_width - width + 2);
    if (y < d3d_screen_height) y = std::min(y, d3d_screen_height - height + 4);
    wn_draw_bevel_box(x - 2, y - 4, width, height, op_window_options.frame, fill);
    for (const char* line : lines) {
        if (!line) continue;
        rndd_draw_text(line, op_window_options.text, x, y);
        y += wn_char_height;
    }
}

static void draw_caption_bar(const WNT_win& win) {
    const OPT_window_options& o = op_window_options;
    const WNT_area w = wn_window_area(win);
    const uint32_t top = wn_mix_colours(o.secondary, o.primary, &win == foremost ? 85 : 25);
    for (int row = 1; row < WN_CAPTION_BAR - 1; ++row)
        rndd_draw_hline(w.x + 1, w.x + w.width - 2, w.y + row,
                        wn_mix_colours(top, o.secondary, row * 100 / WN_CAPTION_BAR));
    rndd_draw_hline(w.x + 1, w.x + w.width - 2, w.y + WN_CAPTION_BAR - 1,
                    wn_mix_colours(WN_BLACK, *win.frame, 55));

    const WNT_area roll = wn_roll_button_area(win), close = wn_close_button_area(win);
    const char* caption = wn_window_caption(win);
    const int most_characters = std::max((roll.x - w.x - 8) / wn_char_width, 0);
    rndd_draw_text(caption, std::min(int(strlen(caption)), most_characters), *win.title, w.x + 6, w.y + 2);
    // The buttons are smaller than their pictures, which have an empty margin of 2 pixels.
    wn_draw_control_sprite(win.rolled_up ? WN_ROLL_DOWN_SPRITE : WN_ROLL_UP_SPRITE, roll.x - 2, roll.y - 2);
    if (close.width) wn_draw_control_sprite(WN_CLOSE_SPRITE, close.x - 2, close.y - 2);
}

static void draw_text_pane(const WNT_pane& pane, const WNT_area& a) {
    const uint32_t colour = pane.text_colour ? *pane.text_colour : op_window_options.text;
    const char* line = pane.text;
    for (int y = a.y + WN_TEXT_TOP - pane.scroll_y; line && y <= rndd_clip_bottom; y += wn_char_height) {
        const char* end = strchrnul(line, '\n');
        if (y + wn_char_height > rndd_clip_top)
            rndd_draw_text(line, int(end - line), colour, a.x + WN_TEXT_LEFT - pane.scroll_x, y);
        line = *end ? end + 1 : nullptr;
    }
}

// `component` is WN_WHOLE_PANE for the text of an editable pane.
static WNT_interaction det_interaction(const WNT_win& win, int pane, int component) {
    if (wn_busy_win == &win && wn_active.pane == pane && wn_active.component == component)
        return win.input_state == WN_EDITING || win.input_state == WN_CHOOSING ? WN_EDITED : WN_HELD;
    // While the player uses one control, no other is highlighted.
    if (!wn_busy_win && wn_hover.win == &win && wn_hover.pane == pane && wn_hover.component == component)
        return WN_HOVERED;
    return WN_UNTOUCHED;
}

static void draw_content(WNT_win& win, int index, const WNT_area& a) {
    WNT_pane& pane = win.panes[index];
    switch (pane.kind) {
        case WN_COMPONENTS:
            for (int i = 0; i < WN_MAX_COMPONENTS; ++i)
                if (wn_in_use(pane.components[i]))
                    wn_draw_component(win, pane, i, a.x - pane.scroll_x, a.y - pane.scroll_y,
                                      det_interaction(win, index, i));
            break;
        case WN_TEXT: draw_text_pane(pane, a); break;
        case WN_EDITABLE_TEXT:
            wn_draw_edited_pane(win, pane, a, det_interaction(win, index, WN_WHOLE_PANE) == WN_EDITED);
            break;
        case WN_DRAW_AREA: {
            const RNDDT_clip clip = rndd_get_clip();
            if (pane.draw_3d) pane.draw_3d(pane, a.x, a.y);
            rndd_set_clip(clip);  // draw_3d may have changed it
            if (pane.draw_2d) pane.draw_2d(pane, a.x, a.y);
            break;
        }
    }
}

static void draw_pane(WNT_win& win, int index) {
    WNT_pane& pane = win.panes[index];
    const WNT_area a = wn_pane_area(win, pane);
    const RNDDT_clip window_clip = rndd_get_clip();
    // The window is already filled with its own colour. Filling the pane with the same colour would darken
    // the background twice.
    if (pane.fill && *pane.fill != *win.fill) wnut_fill_box(a.x, a.y, a.width, a.height, *pane.fill);
    if (pane.border) {
        const uint32_t colour = wn_mix_colours(op_window_options.secondary, op_window_options.primary, 70);
        rndd_draw_clipped_box(a.x - 1, a.y - 1, a.width + 2, a.height + 2, colour);
    }
    // Controls at the edge of a pane without border may reach a little beyond it.
    const int margin = pane.kind == WN_COMPONENTS && !pane.border ? 3 : 0;
    // Functions that draw the pane's content can get the window's clip rectangle back with
    // wnut_restore_clip_rect.
    wnut_save_clip_rect();
    rndd_narrow_clip(a.x - margin, a.y - margin, a.width + 2 * margin, a.height + 2 * margin);
    const bool is_visible = rndd_clip_left <= rndd_clip_right && rndd_clip_top <= rndd_clip_bottom;
    if (is_visible) draw_content(win, index, a);
    rndd_set_clip(window_clip);
    if (pane.kind != WN_DRAW_AREA) {
        wn_draw_scroll_bar(wn_pane_bar(win, pane, WN_VERTICAL));
        wn_draw_scroll_bar(wn_pane_bar(win, pane, WN_HORIZONTAL));
    }
}

// An open drop-down list covers everything else in the window, and may reach beyond the window's edge.
static void draw_open_choice(const WNT_win& win) {
    if (wn_busy_win != &win || win.input_state != WN_CHOOSING) return;
    const WNT_pane& pane = win.panes[wn_active.pane];
    const WNT_component& c = pane.components[wn_active.component];
    if (c.kind != WN_CHOICE) return;  // the screen has replaced the control since
    wn_draw_open_choice(c, wn_component_on_screen(win, pane, c));
}

static void check_time_out(WNT_win& win) {
    if (win.time_out <= 0) return;
    // The window may have been opened at the end of a second, so its first second is ignored.
    if (main_seconds - win.time_out_start <= uint32_t(win.time_out)) return;
    win.hidden = 1;
    win.time_out = 0;
}

// Windows are a little transparent, and text that shines through from behind would make their own text hard
// to read.
static void darken_windows_behind(const WNT_win& win) {
    const WNT_area w = wn_window_area(win);
    const WNT_win* other = &win;
    while (other->previous) other = other->previous;
    for (; other; other = other->next) {
        if (other->hidden || other->menu_bar || other->depth >= win.depth) continue;
        const WNT_area o = wn_window_area(*other);
        // The corner of the windows' common area. If there is none, its size is negative, and nothing is
        // darkened.
        const int x = std::max(w.x, o.x), y = std::max(w.y, o.y);
        wnut_darken_area(x, y, std::min(w.x + w.width, o.x + o.width) - x,
                         std::min(w.y + w.height, o.y + o.height) - y);
    }
}

static void draw_inside(WNT_win& win) {
    const WNT_area w = wn_window_area(win), inside = wn_inside_area(win);
    wnut_fill_box(w.x + 1, w.y + WN_CAPTION_BAR, w.width - 2, w.height - WN_CAPTION_BAR - 1, *win.fill);
    rndd_narrow_clip(inside.x, inside.y, inside.width, inside.height);
    for (int i = 0; i < WN_PANES; ++i) {
        if (!wn_pane_is_visible(win, win.panes[i])) continue;
        wn_lay_out_pane(win, win.panes[i]);
        draw_pane(win, i);
    }
    rndd_clip_to_screen();
    for (bool horizontal : {WN_VERTICAL, WN_HORIZONTAL}) wn_draw_scroll_bar(wn_window_bar(win, horizontal));
    const WNT_area corner = wn_resize_corner_area(win);
    if (corner.width) wn_draw_control_sprite(WN_SIZE_SPRITE, corner.x, corner.y);
    draw_open_choice(win);
}

void (*wn_watch_drawing)(const WNT_win& win);

void wn_draw_windows(WNT_win& win) {
    wn_fit_window_if_needed(win);
    if (win.hidden) return;
    check_time_out(win);
    if (win.hidden) return;
    if (wn_watch_drawing) wn_watch_drawing(win);
    const RNDDT_clip before = rndd_get_clip();
    rndd_clip_to_screen();
    if (win.menu_bar) {
        wn_draw_menu_bar(win);
    } else {
        const WNT_area w = wn_window_area(win);
        darken_windows_behind(win);
        wn_draw_bevel_box(w.x, w.y, w.width, w.height, *win.frame, op_window_options.no_colour);
        draw_caption_bar(win);
        if (!win.rolled_up) draw_inside(win);
    }
    rndd_set_clip(before);
}

void wn_draw_window_table(WNT_win** windows, int count) {
    std::sort(windows, windows + count, wn_compare_depth);
    foremost = nullptr;
    for (int i = 0; i < count; ++i)
        if (!windows[i]->hidden && !windows[i]->menu_bar) foremost = windows[i];
    for (int i = 0; i < count; ++i) wn_draw_windows(*windows[i]);
}
