// win_fit.cpp: keeps windows inside the picture, whatever its size. Screens do nothing for it: a window is
// fitted before it is drawn, when it has just been opened or the picture has changed.
#include <algorithm>

#include "ui/win_local.h"

// Where windows begin: a menu bar lies over all of its screen, and takes the clicks on what is below it.
static int det_top(const WNT_win& win) {
    const WNT_win* other = &win;
    while (other->previous) other = other->previous;
    while (other && !other->menu_bar) other = other->next;
    return other ? WN_MENU_BAR : 0;
}

// Along one axis. What the last fit took away is given back first, unless somebody has set it since.
static void fit(int32_t& place, int32_t& size, WNT_fit& last, int first, int screen) {
    if (place != last.place) last.wanted_place = place;
    if (size != last.size) last.wanted_size = size;
    size = last.size = std::min(last.wanted_size, screen - first);
    place = last.place = std::clamp(last.wanted_place, first, screen - size);
    last.screen = screen;
    last.scroll = 0;
}

static void fit_below(WNT_win& win, int top) {
    fit(win.x, win.width, win.fit_x, 0, d3d_screen_width);
    fit(win.y, win.height, win.fit_y, top, d3d_screen_height);
    if (!win.rolled_up) return;
    win.tab_x = std::clamp(win.tab_x, 0, std::max(d3d_screen_width - wn_window_area(win).width, 0));
    win.tab_y = std::clamp(win.tab_y, top, d3d_screen_height - WN_CAPTION_BAR);
}

void wn_fit_window(WNT_win& win) {
    if (!win.menu_bar) fit_below(win, det_top(win));
}

void wn_keep_below_bar(WNT_win& win) {
    win.y = std::max(win.y, WN_MENU_BAR);
    win.tab_y = std::max(win.tab_y, WN_MENU_BAR);
    if (win.height > d3d_screen_height - WN_MENU_BAR) fit_below(win, WN_MENU_BAR);
}

void wn_keep_fitted(WNT_win& win) {
    if (win.menu_bar) return;
    if (win.hidden)
        win.fit_x.screen = 0;
    else if (win.fit_x.screen != d3d_screen_width || win.fit_y.screen != d3d_screen_height)
        wn_fit_window(win);
    else if (det_top(win) > 0)
        wn_keep_below_bar(win);  // it may have been dragged or loaded
}

// A window that was made smaller lets its panes shrink and scroll. Where that would leave too little of one,
// they all keep their size, and the window scrolls over them.
static int det_inner_size(const WNT_win& win, bool across) {
    constexpr int USEFUL = 100;  // pixels of a pane
    const WNT_fit& last = across ? win.fit_x : win.fit_y;
    const int size = across ? win.width : win.height;
    if (size != last.size || size == last.wanted_size) return size;
    for (const WNT_pane& pane : win.panes) {
        const int end =
            across ? pane.x + std::min(pane.max_width, USEFUL) : pane.y + std::min(pane.max_height, USEFUL);
        if (wn_pane_in_use(pane) && end + WN_CELL > size) return last.wanted_size;
    }
    return size;
}

WNT_area wn_inner_area(const WNT_win& win) {
    const int width = det_inner_size(win, true), height = det_inner_size(win, false);
    return {win.x - (width > win.width ? win.fit_x.scroll : 0),
            win.y - (height > win.height ? win.fit_y.scroll : 0), width, height};
}

WNT_area wn_inside_area(const WNT_win& win) {
    const int top = wn_inner_area(win).y < win.y ? WN_CAPTION_BAR : 1;  // scrolled panes pass below the bar
    return {win.x + 1, win.y + top, win.width - 2, win.height - top - 1};
}

WNT_scroll_bar wn_window_bar(const WNT_win& win, bool across) {
    constexpr int STEP = 20;
    const WNT_area inner = wn_inner_area(win);
    if (across && inner.width > win.width) {
        const WNT_area area = {win.x + 1, win.y + win.height - WN_CELL - 1, win.width - WN_CELL - 1, WN_CELL};
        return {area, true, win.width, inner.width, win.fit_x.scroll, STEP};
    }
    if (!across && inner.height > win.height) {
        const WNT_area area = {win.x + win.width - WN_CELL - 1, win.y + WN_CAPTION_BAR, WN_CELL,
                               win.height - WN_CAPTION_BAR - WN_CELL};
        return {area, false, win.height, inner.height, win.fit_y.scroll, STEP};
    }
    return {{0, 0, 0, 0}, across, 0, 0, 0, 0};
}

void wn_scroll_window(WNT_win& win, int right, int down) {
    const WNT_area inner = wn_inner_area(win);
    win.fit_x.scroll = std::clamp(win.fit_x.scroll + right, 0, inner.width - win.width);
    win.fit_y.scroll = std::clamp(win.fit_y.scroll + down, 0, inner.height - win.height);
}
