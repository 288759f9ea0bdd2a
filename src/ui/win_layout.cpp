// win_layout.cpp: computes where every part of a window lies, for drawing and for mouse input.
#include <algorithm>
#include <cstring>

#include "ui/language.h"
#include "ui/win_local.h"

// ---- windows
const char* wn_window_caption(const WNT_win& win) {
    return ln_window_text(win.name, win.caption[0] ? win.caption : win.name);
}

WNT_area wn_window_area(const WNT_win& win) {
    if (!win.rolled_up) return {win.x, win.y, win.width, win.height};
    // Rolled up, the window is just wide enough for its caption and two buttons.
    const int width = int(strlen(wn_window_caption(win))) * wn_char_width + 48;
    return {win.rolled_up_x, win.rolled_up_y, std::min(width, std::max(win.width, 80)), WN_CAPTION_BAR};
}

static WNT_area caption_button(const WNT_win& win, int number_from_right) {
    constexpr int SIZE = 12, GAP = 2;  // pixels
    const WNT_area w = wn_window_area(win);
    return {w.x + w.width - (SIZE + GAP) * number_from_right - 1, w.y + 1, SIZE, SIZE};
}

WNT_area wn_close_button_area(const WNT_win& win) {
    return win.close_box ? caption_button(win, 1) : WNT_area{0, 0, 0, 0};
}

WNT_area wn_roll_button_area(const WNT_win& win) {
    return caption_button(win, win.close_box ? 2 : 1);
}

WNT_area wn_resize_corner_area(const WNT_win& win) {
    const bool can_size = win.min_width < win.max_width || win.min_height < win.max_height;
    if (win.rolled_up || !can_size) return {0, 0, 0, 0};
    return {win.x + win.width - WN_SPRITE_SIZE, win.y + win.height - WN_SPRITE_SIZE, WN_SPRITE_SIZE,
            WN_SPRITE_SIZE};
}

// ---- panes
// Returns a pane's width or height. `window` and `window_max` are the window's present and greatest size, and
// `offset` is the pane's distance from the window's corner. `smallest` and `largest` are the limits of the
// pane's size, and `least_gap` is the least distance between its end and the window's edge.
static int det_pane_size(const WNT_pane& pane, int window, int window_max, int offset, int smallest,
                         int largest, int least_gap) {
    // A pane with a border keeps the gap from the window's edge that it has in the largest window, within
    // these limits.
    const int gap =
        pane.border ? std::clamp(window_max - offset - largest, least_gap, WN_SPRITE_SIZE + 4) : 0;
    return std::max(std::min(largest, window - offset - gap), std::min(smallest, largest));
}

static void measure_text(const char* text, int& columns, int& rows) {
    columns = 0;
    rows = 1;
    const char* line = text;
    while (const char* end = strchr(line, '\n')) {
        columns = std::max(columns, int(end - line));
        ++rows;
        line = end + 1;
    }
    columns = std::max(columns, int(strlen(line)));
}

static void measure_controls(const WNT_win& win, WNT_pane& pane) {
    const int margin = pane.border ? 8 : 0;  // pixels
    pane.content_width = pane.content_height = 0;
    for (int i = 0; i < WN_MAX_COMPONENTS; ++i) {
        WNT_component& c = pane.components[i];
        if (!wn_in_use(c) || c.kind == WN_FRAME) continue;  // a frame has no size of its own
        // The width depends on the translated caption, so translate it now if the language has changed.
        wn_component_text(win.name, c);
        const WNT_area a = wn_component_area(pane, c);
        pane.content_width = std::max(pane.content_width, a.x + a.width + margin);
        pane.content_height = std::max(pane.content_height, a.y + a.height + margin);
    }
}

static void measure_text_pane(const char* text, WNT_pane& pane) {
    int columns, rows;
    measure_text(text, columns, rows);
    // In a text that can be edited, the caret needs one more column behind the longest line.
    pane.content_width = (columns + (pane.kind == WN_EDITABLE_TEXT)) * wn_char_width + 2 * WN_TEXT_LEFT;
    pane.content_height = rows * wn_char_height + 2 * WN_TEXT_TOP;
}

void wn_lay_out_pane(const WNT_win& win, WNT_pane& pane) {
    const WNT_area inner = wn_layout_area(win);
    // The least gaps between the pane and the window's edge. The gap below has room for a scroll bar.
    constexpr int GAP_RIGHT = 4, GAP_BELOW = WN_SPRITE_SIZE + 2;
    pane.width =
        det_pane_size(pane, inner.width, win.max_width, pane.x, pane.min_width, pane.max_width, GAP_RIGHT);
    pane.height = det_pane_size(pane, inner.height, win.max_height, pane.y, pane.min_height, pane.max_height,
                                GAP_BELOW);
    const char* text = pane.kind == WN_TEXT            ? pane.text
                       : pane.kind == WN_EDITABLE_TEXT ? pane.edited_text
                                                       : nullptr;
    pane.content_width = pane.content_height = 0;
    if (text) {
        measure_text_pane(text, pane);
    } else if (pane.kind == WN_COMPONENTS) {
        // If the pane has no border, the player can't see where it ends. So its controls may use the rest of
        // the window.
        if (!pane.border) pane.width = std::max(pane.width, inner.width - pane.x - GAP_RIGHT);
        measure_controls(win, pane);
    }
    pane.scroll_x = std::clamp(pane.scroll_x, 0, std::max(pane.content_width - pane.width, 0));
    pane.scroll_y = std::clamp(pane.scroll_y, 0, std::max(pane.content_height - pane.height, 0));
}

bool wn_pane_is_visible(const WNT_win& win, const WNT_pane& pane) {
    const WNT_area inner = wn_layout_area(win);
    return wn_pane_in_use(pane) && pane.x < inner.width && pane.y < inner.height;
}

WNT_area wn_pane_area(const WNT_win& win, const WNT_pane& pane) {
    const WNT_area inner = wn_layout_area(win);
    return {inner.x + pane.x, inner.y + pane.y, pane.width, pane.height};
}

WNT_scroll_bar wn_pane_bar(const WNT_win& win, const WNT_pane& pane, bool horizontal) {
    const WNT_area p = wn_pane_area(win, pane), inner = wn_layout_area(win);
    // The scroll bar lies just outside of the pane, but always inside the window.
    if (horizontal) {
        if (pane.content_width <= pane.width) return {{0, 0, 0, 0}, WN_HORIZONTAL, 0, 0, 0, 0};
        const int y = std::min(p.y + p.height + 1, inner.y + inner.height - WN_SPRITE_SIZE - 1);
        return {{p.x, y, p.width, WN_SPRITE_SIZE},
                WN_HORIZONTAL,
                pane.width,
                pane.content_width,
                pane.scroll_x,
                wn_char_width};
    }
    if (pane.content_height <= pane.height) return {{0, 0, 0, 0}, WN_VERTICAL, 0, 0, 0, 0};
    const int x = std::min(p.x + p.width + 1, inner.x + inner.width - WN_SPRITE_SIZE - 1);
    return {{x, p.y, WN_SPRITE_SIZE, p.height},
            WN_VERTICAL,
            pane.height,
            pane.content_height,
            pane.scroll_y,
            wn_char_height};
}

// ---- scroll bars: an arrow at either end, and a knob between them when there is room for it
static int bar_length(const WNT_scroll_bar& bar) {
    return bar.horizontal ? bar.area.width : bar.area.height;
}

// The knob can move along the bar, except for the length of the two arrows and of the knob itself.
static int knob_range(const WNT_scroll_bar& bar) {
    return bar_length(bar) - 3 * WN_SPRITE_SIZE;
}

// In a bar without room for a knob, the arrows reach to its middle.
int wn_find_scroll_arrow(const WNT_scroll_bar& bar, int x, int y) {
    const int from_start = bar.horizontal ? x - bar.area.x : y - bar.area.y, length = bar_length(bar);
    if (from_start >= WN_SPRITE_SIZE && from_start < length - WN_SPRITE_SIZE && knob_range(bar) > 0) return 0;
    return from_start < length / 2 ? -1 : 1;
}

int wn_det_stepped_position(const WNT_scroll_bar& bar, int arrow) {
    return std::clamp(bar.position + arrow * bar.step, 0, std::max(bar.total - bar.visible, 0));
}

int wn_det_dragged_position(const WNT_scroll_bar& bar, int x, int y) {
    const int from_start = bar.horizontal ? x - bar.area.x : y - bar.area.y, range = knob_range(bar);
    if (range <= 0) return bar.position;
    const int knob = std::clamp(from_start - WN_SPRITE_SIZE - WN_SPRITE_SIZE / 2, 0, range);
    return (knob * std::max(bar.total - bar.visible, 0) + range / 2) / range;  // rounded
}

// ---- controls
static int text_width(const WNT_component& c) {
    // After a change of the language, the old translation doesn't exist any more. Until the control is drawn
    // next, its English caption is measured instead.
    const bool translated = c.translation && c.language_version == ln_version;
    return int(strlen(translated ? c.translation : c.caption)) * wn_char_width;
}

constexpr int CHOICE_GAP = 5;  // pixels between a drop-down list and its caption

static int det_longest_row(const WNT_component& c) {
    size_t longest = 0;
    for (int i = 0; i < c.row_count; ++i)
        longest = std::max(longest, strnlen(c.rows[i].text, sizeof c.rows[i].text));
    return int(longest);
}

// Returns the width of a control that is as wide as its content: text, picture and margins.
static int det_natural_width(const WNT_component& c) {
    constexpr int LEAST_SPIN = 150, LEAST_SLIDER_OR_BAR = 100;
    switch (c.kind) {
        case WN_PUSH_BUTTON:
        case WN_BUTTON: return text_width(c) + 12;
        case WN_OPTION_ON:
        case WN_OPTION_OFF:
        case WN_CHECK_BOX: return text_width(c) + WN_SPRITE_SIZE + 5;
        case WN_REAL_SPIN:
        case WN_SPIN: return std::max(text_width(c), LEAST_SPIN);
        case WN_REAL_SLIDER:
        case WN_SLIDER:
        case WN_REAL_BAR:
        case WN_BAR:
        case WN_BAR_2: return std::max(text_width(c), LEAST_SLIDER_OR_BAR);
        case WN_TEXT_FIELD:
        case WN_TEXT_FIELD_2: return c.length * wn_char_width + 8;
        case WN_CHOICE: {
            const int caption = text_width(c);
            return (caption ? caption + CHOICE_GAP : 0) + det_longest_row(c) * wn_char_width + 6 +
                   WN_SPRITE_SIZE;
        }
        case WN_KEY_FIELD: {
            constexpr int KEY_CHARACTERS = 13;  // room for the name of a key
            return std::max(text_width(c), KEY_CHARACTERS * wn_char_width) + 8;
        }
        default: return text_width(c);
    }
}

WNT_area wn_component_area(const WNT_pane& pane, const WNT_component& c) {
    WNT_area a = {c.x, c.y, c.width >= 0 ? c.width : det_natural_width(c), 0};
    if (c.kind == WN_LIST) {
        a.width = c.length * wn_char_width + 4 + WN_SPRITE_SIZE;
        a.height = std::max(c.rows_shown, 1) * wn_char_height + 2;
    } else if (c.height >= 0) {
        a.height = c.height;
    } else if (c.kind == WN_LABEL || c.kind == WN_HEADING) {
        a.height = wn_char_height;
    } else {
        // The control's text begins at c.y, so that it is level with a label at the same y. The control
        // itself begins 2 pixels higher.
        a.y -= 2;
        a.height = WN_SPRITE_SIZE;
    }
    // The arrow at the right end of a drop-down list must be visible.
    if (c.kind == WN_CHOICE) a.width = std::min(a.width, pane.width - a.x);
    if (c.anchor == WN_CENTRE) a.x -= a.width / 2;
    if (c.anchor == WN_RIGHT) a.x -= a.width;
    return a;
}

WNT_area wn_component_on_screen(const WNT_win& win, const WNT_pane& pane, const WNT_component& c) {
    WNT_area a = wn_component_area(pane, c);
    const WNT_area p = wn_pane_area(win, pane);
    a.x += p.x - pane.scroll_x;
    a.y += p.y - pane.scroll_y;
    return a;
}

WNT_scroll_bar wn_list_bar(const WNT_component& list, const WNT_area& area) {
    if (list.row_count <= list.rows_shown) return {{0, 0, 0, 0}, WN_VERTICAL, 0, 0, 0, 0};
    return {{area.x + area.width - WN_SPRITE_SIZE, area.y, WN_SPRITE_SIZE, area.height},
            WN_VERTICAL,
            list.rows_shown,
            list.row_count,
            list.scroll,
            1};
}

WNT_area wn_choice_list_area(const WNT_component& choice, const WNT_area& area) {
    const int left = choice.caption[0] ? text_width(choice) + CHOICE_GAP : 0;
    const int height = std::max(choice.rows_shown, 1) * wn_char_height + 4;
    WNT_area a = {area.x + left, area.y + area.height, area.width - left, height};
    // Near the lower edge of the screen, the list opens upwards.
    if (a.y + a.height > d3d_screen_height && area.y >= height) a.y = area.y - height;
    return a;
}

int wn_choice_row(const WNT_component& choice, const WNT_area& list, int x, int y) {
    if (!list.has(x, y) || y < list.y + 2 || wn_list_bar(choice, list).area.has(x, y)) return -1;
    const int row = choice.scroll + (y - list.y - 2) / wn_char_height;
    return row < choice.row_count ? row : -1;
}

int wn_det_spin_button_width(const WNT_area& spin) {
    constexpr int number_width = 6 * wn_char_width;  // room for the number between the buttons
    return std::clamp((spin.width - number_width) / 6, 11, 14);
}
