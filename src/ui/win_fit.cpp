// win_fit.cpp: keeps windows inside the picture, whatever its size. This happens automatically before a
// window is drawn, if the window has just been opened or the picture has changed its size.
#include <algorithm>

#include "ui/win_local.h"

// Under a menu bar, the player couldn't click the window's caption bar.
static int det_least_y(const WNT_win& win) {
    const WNT_win* other = &win;
    while (other->previous) other = other->previous;
    while (other && !other->menu_bar) other = other->next;
    return other ? WN_MENU_BAR : 0;
}

// Fits a window along one axis between the pixel `first` and the picture's edge at `screen`. Starts from the
// position and size that the window had before the last fit, unless the player or the game has changed them
// since.
static void fit(int32_t& position, int32_t& size, WNT_fit& last, int first, int screen) {
    if (position != last.position) last.wanted_position = position;
    if (size != last.size) last.wanted_size = size;
    size = last.size = std::min(last.wanted_size, screen - first);
    position = last.position = std::clamp(last.wanted_position, first, screen - size);
    last.screen = screen;
    last.scroll = 0;
}

static void fit_below(WNT_win& win, int top) {
    fit(win.x, win.width, win.fit_x, 0, d3d_screen_width);
    fit(win.y, win.height, win.fit_y, top, d3d_screen_height);
    if (!win.rolled_up) return;  // otherwise the caption bar has no position of its own
    win.rolled_up_x =
        std::clamp(win.rolled_up_x, 0, std::max(d3d_screen_width - wn_window_area(win).width, 0));
    win.rolled_up_y = std::clamp(win.rolled_up_y, top, d3d_screen_height - WN_CAPTION_BAR);
}

void wn_fit_window(WNT_win& win) {
    if (!win.menu_bar) fit_below(win, det_least_y(win));
}

void wn_keep_below_bar(WNT_win& win) {
    win.y = std::max(win.y, WN_MENU_BAR);
    win.rolled_up_y = std::max(win.rolled_up_y, WN_MENU_BAR);
    if (win.height > d3d_screen_height - WN_MENU_BAR) fit_below(win, WN_MENU_BAR);
}

void wn_fit_window_if_needed(WNT_win& win) {
    if (win.menu_bar) return;
    if (win.hidden)
        win.fit_x.screen = 0;  // fit the window again when it is opened
    else if (win.fit_x.screen != d3d_screen_width || win.fit_y.screen != d3d_screen_height)
        wn_fit_window(win);
    else if (det_least_y(win) > 0)
        // The player may have dragged the window under the menu bar, or a saved game may have put it there.
        wn_keep_below_bar(win);
}

static bool is_too_small_for(const WNT_pane& pane, int window_size, bool horizontal) {
    constexpr int USEFUL = 100;  // the fewest pixels in which a pane is useful
    const int end =
        horizontal ? pane.x + std::min(pane.max_width, USEFUL) : pane.y + std::min(pane.max_height, USEFUL);
    constexpr int SCROLL_BAR = WN_SPRITE_SIZE;  // stands beside the pane
    return wn_pane_in_use(pane) && end + SCROLL_BAR > window_size;
}

// Returns the width or height in which the window's panes are laid out. This is the size of the window,
// unless a small screen has made the window so small that a pane would be useless. Then the panes keep their
// old size, and the window gets a scroll bar.
static int det_layout_size(const WNT_win& win, bool horizontal) {
    const WNT_fit& last = horizontal ? win.fit_x : win.fit_y;
    const int size = horizontal ? win.width : win.height;
    const bool has_shrunk_to_fit = size == last.size && size != last.wanted_size;
    if (!has_shrunk_to_fit) return size;
    for (const WNT_pane& pane : win.panes)
        if (is_too_small_for(pane, size, horizontal)) return last.wanted_size;  // the size before it shrank
    return size;
}

WNT_area wn_layout_area(const WNT_win& win) {
    const int width = det_layout_size(win, WN_HORIZONTAL), height = det_layout_size(win, WN_VERTICAL);
    return {win.x - (width > win.width ? win.fit_x.scroll : 0),
            win.y - (height > win.height ? win.fit_y.scroll : 0), width, height};
}

WNT_area wn_inside_area(const WNT_win& win) {
    // Panes may cover a part of the caption bar, but not while the window is scrolled down.
    const int top = wn_layout_area(win).y < win.y ? WN_CAPTION_BAR : 1;
    return {win.x + 1, win.y + top, win.width - 2, win.height - top - 1};
}

WNT_scroll_bar wn_window_bar(const WNT_win& win, bool horizontal) {
    constexpr int STEP = 20;  // pixels
    const WNT_area content = wn_layout_area(win);
    // The bars lie along the lower and the right edge. The corner between them stays free for changing the
    // window's size.
    if (horizontal && content.width > win.width) {
        const WNT_area area = {win.x + 1, win.y + win.height - WN_SPRITE_SIZE - 1,
                               win.width - WN_SPRITE_SIZE - 1, WN_SPRITE_SIZE};
        return {area, WN_HORIZONTAL, win.width, content.width, win.fit_x.scroll, STEP};
    }
    if (!horizontal && content.height > win.height) {
        const WNT_area area = {win.x + win.width - WN_SPRITE_SIZE - 1, win.y + WN_CAPTION_BAR, WN_SPRITE_SIZE,
                               win.height - WN_CAPTION_BAR - WN_SPRITE_SIZE};
        return {area, WN_VERTICAL, win.height, content.height, win.fit_y.scroll, STEP};
    }
    return {{0, 0, 0, 0}, horizontal, 0, 0, 0, 0};
}

void wn_scroll_window(WNT_win& win, int right, int down) {
    const WNT_area content = wn_layout_area(win);
    win.fit_x.scroll = std::clamp(win.fit_x.scroll + right, 0, content.width - win.width);
    win.fit_y.scroll = std::clamp(win.fit_y.scroll + down, 0, content.height - win.height);
}
