#include "ui/win_util.h"

#include <algorithm>

#include "base/options.h"
#include "ui/win_local.h"

void wnut_centre_window(WNT_win& win) {
    win.x = (d3d_screen_width - win.width) / 2;
    win.y = (d3d_screen_height - win.height) / 2;
}

void wnut_show_beside(WNT_win& win, const WNT_win& other) {
    constexpr int GAP = 20;  // pixels between the window `win` and the lower edge of the screen
    const int lowest_y = d3d_screen_height - win.height - GAP;
    const bool covers = !other.hidden && !other.rolled_up && win.x < other.x + other.width &&
                        win.x + win.width > other.x && win.y < other.y + other.height &&
                        win.y + win.height > other.y;
    if (win.hidden && covers && lowest_y >= other.y + other.height) win.y = lowest_y;
    wn_show_window(win);
}

WNT_win* wnut_det_top_window(WNT_win& first, int x, int y) {
    WNT_win* top = nullptr;
    for (WNT_win* win = &first; win; win = win->next)
        if (!win->hidden && wn_window_area(*win).has(x, y) && (!top || win->depth > top->depth)) top = win;
    return top;
}

bool wnut_det_mouse_over_windows(WNT_win& first, int x, int y) {
    return wnut_det_top_window(first, x, y) != nullptr;
}

// ---- views of 3D models
// `port` is the visible part of the view. middle_x and middle_y are the middle of the whole view on the
// screen.
static D3DT_matrix det_projection(const D3DT_view_port& port, double focal_length, double middle_x,
                                  double middle_y) {
    // The matrix turns a point (x, y, z), as the camera sees it, into a position in the view port, which
    // reaches from -1 to 1 in both directions.
    const double half_width = port.width / 2.0, half_height = port.height / 2.0;
    D3DT_matrix m;
    m.m[0][0] = float(focal_length / half_width);
    m.m[1][1] = float(-focal_length / half_height);  // negative, as -y is up in the game's models
    // The camera looks at the middle of the whole view, not at the middle of its visible part.
    m.m[2][0] = float((middle_x - (port.x + half_width)) / half_width);
    m.m[2][1] = float(-(middle_y - (port.y + half_height)) / half_height);
    // Divide by z, so that distant things are small. The depth that results from this matrix isn't used:
    // each vertex shader computes the depth.
    m.m[2][3] = 1;
    m.m[3][3] = 0;
    return m;
}

// If the view is partly hidden, the view port becomes smaller, but the visible part of the model stays where
// it was.
static WNT_view set_view(int x, int y, int width, int height) {
    const double focal_length = height / 2.0 / double(WN_VIEW_TANGENT);
    const int left = std::max({x, rndd_clip_left, 0}), top = std::max({y, rndd_clip_top, 0});
    const int right = std::min({x + width, rndd_clip_right + 1, int(d3d_screen_width)});
    const int bottom = std::min({y + height, rndd_clip_bottom + 1, int(d3d_screen_height)});
    WNT_view view = {{left, top, std::max(right - left, 0), std::max(bottom - top, 0)},
                     WN_VIEW_TANGENT,
                     float(focal_length)};
    if (view.port.width == 0 || view.port.height == 0) view.port.width = view.port.height = 0;
    d3d_set_view_port(view.port);
    if (view.port.width == 0) return view;

    const D3DT_matrix m = det_projection(view.port, focal_length, x + width / 2.0, y + height / 2.0);
    d3d_set_transform(D3D_PROJECTION, m);
    return view;
}

WNT_view wnut_set_d3d_clipped_view_port(int x, int y, int width) {
    return set_view(x, y, width, wnut_det_view_height(width));
}

WNT_view wn_set_view_port(int x, int y, int size) {
    return set_view(x, y, size, size);
}

static RNDDT_clip saved_clip;

void wnut_save_clip_rect() {
    saved_clip = rndd_get_clip();
}

void wnut_restore_clip_rect() {
    rndd_set_clip(saved_clip);
}

// ---- boxes
void wnut_fill_box(int x, int y, int width, int height, uint32_t colour) {
    if (colour == op_window_options.no_colour) return;
    constexpr uint32_t DARKENS = 0xfe;
    if (colour >> 24 == DARKENS)
        rndd_darken_box(x, y, width, height, op_window_options.darkening, colour & 0xffffff);
    else
        rndd_fill_box(x, y, width, height, colour);
}

void wnut_darken_area(int x, int y, int width, int height) {
    rndd_darken_box(x, y, width, height, op_window_options.darkening, 0);
}
