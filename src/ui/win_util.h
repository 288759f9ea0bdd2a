// win_util.h: positions of windows, views of 3D models inside them, and the pictures of their controls.
#pragma once
#include <cstdint>

#include "ui/win.h"

void wnut_centre_window(WNT_win& win);
// Opens a window. If it would cover the window `other`, it goes to the lower edge of the screen, unless it
// would cover `other` there, too.
void wnut_show_beside(WNT_win& win, const WNT_win& other);
// These two functions look for windows at this point of the screen, in the linked list that begins with
// `first`.
bool wnut_det_mouse_over_windows(WNT_win& first, int x, int y);  // whether there is one
WNT_win* wnut_det_top_window(WNT_win& first, int x, int y);      // the foremost one, or null

// ---- views of 3D models. A model of radius r fills the view at a distance of r ÷ WN_VIEW_TANGENT.
constexpr float WN_VIEW_TANGENT = 0.46206f;  // half the view's height ÷ focal length
struct WNT_view {
    D3DT_view_port port;  // the visible part of the view on the screen; width 0 if nothing is visible
    float tangent;        // half the view's height ÷ focal length: always WN_VIEW_TANGENT
    float focal_length;   // in pixels
};
constexpr int wnut_det_view_height(int width) {
    return width * 24'800 / 30'000;
}
// Sets view port and projection for drawing models into a view. x, y is the corner of the view on the
// screen, and `width` its width, from which its height follows (wnut_det_view_height). Only the part inside
// the clip rectangle is drawn.
WNT_view wnut_set_d3d_clipped_view_port(int x, int y, int width);
// Sets view port and projection for a square view, `size` pixels wide and high.
WNT_view wn_set_view_port(int x, int y, int size);

// Before a pane is drawn, the toolkit saves the clip rectangle and narrows it to the pane. A drawing function
// that wants to draw outside its pane first calls "restore". At present no drawing function does this.
void wnut_save_clip_rect();
void wnut_restore_clip_rect();

// Fills a box with a colour of op_window_options. A colour whose top byte is 0xFE tints and darkens what lies
// below, and `no_colour` changes nothing.
void wnut_fill_box(int x, int y, int width, int height, uint32_t colour);
void wnut_darken_area(int x, int y, int width, int height);

// Reads the pictures of the controls from their file again. At present nothing calls this.
void wnut_load_win_texture();
void wnut_set_sprite_colours();  // tints the controls' pictures; call it after a change of the window colours
