// win_util.h: where windows lie, 3D views inside them, and the look of their controls.
#pragma once
#include <cstdint>

#include "ui/win.h"

void wnut_centre_window(WNT_win& win);
// Shows a window that belongs to another one. Where it would open over that, it goes to the foot of the
// screen.
void wnut_show_beside(WNT_win& win, const WNT_win& other);
// Along the list from its first window: whether a shown one lies there, and the topmost; null when none.
bool wnut_det_mouse_over_windows(WNT_win& first, int x, int y);
WNT_win* wnut_det_top_window(WNT_win& first, int x, int y);

// ---- 3D views. A model of radius r fills a view at the distance r ÷ tangent.
constexpr float WN_VIEW_TANGENT = 0.46206f;  // half the view's height ÷ focal length
struct WNT_view {
    D3DT_view_port port;  // what is seen of it; a width of 0 when nothing is
    float tangent, focal_length;
};
constexpr int wnut_det_view_height(int width) {
    return width * 24'800 / 30'000;
}
// Sets view port and projection for a view with that corner and width, cut to the clip rectangle.
WNT_view wnut_set_d3d_clipped_view_port(int x, int y, int width);
WNT_view wn_set_view_port(int x, int y, int size);  // the same for a square

// The clip rectangle as it was before the pane's: a draw callback that wants to draw beyond its pane restores
// it first and saves it again afterwards.
void wnut_save_clip_rect();
void wnut_restore_clip_rect();

// Fills with a colour of op_window_options: those with the top byte 0xFE darken what lies below.
void wnut_fill_box(int x, int y, int width, int height, uint32_t colour);
void wnut_darken_area(int x, int y, int width, int height);

void wnut_load_win_texture();    // reads the controls' pictures anew
void wnut_set_sprite_colours();  // tints them; after the window colours have changed
