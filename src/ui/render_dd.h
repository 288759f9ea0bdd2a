// render_dd.h: draws boxes, lines, pictures and text in 2D.
//
// Everything is drawn into one picture, the 2D layer, which lies over the 3D scene
// (device/picture/d3d_lib.h), and is cut to the clip rectangle. The functions can be called at any time while
// a frame is drawn; nothing has to be locked first. Positions and sizes are pixels of the screen. Colours are
// 0x00RRGGBB; the top byte is ignored.
#pragma once
#include <cstdint>

#include "device/picture/bmp.h"

// ---- the clip rectangle: nothing is drawn outside of it. The pixels on its edges still count as inside.
extern int32_t rndd_clip_left, rndd_clip_right, rndd_clip_top, rndd_clip_bottom;
// The centre of the 3D view on the screen, in pixels. rndd_focal_length is its focal length, but only in the
// designers: nothing else sets this variable, and nothing reads it.
extern int32_t rndd_centre_x, rndd_centre_y, rndd_focal_length;

struct RNDDT_clip {
    int32_t left, top, right, bottom, centre_x, centre_y;
};
RNDDT_clip rndd_get_clip();
void rndd_set_clip(const RNDDT_clip& clip);
// Sets the clip rectangle, and the centre of the 3D view to its middle.
void rndd_set_clip(int left, int top, int right, int bottom);
void rndd_clip_to_screen();
// Cuts the clip rectangle to this box, and moves the centre of the 3D view to the middle of what remains.
void rndd_narrow_clip(int x, int y, int width, int height);

// ---- text in the window font. Each byte is one character: ASCII, 0xA3 the pound sign, and three pieces of
// lines for tables: 7 horizontal, 8 vertical, 12 their crossing.
constexpr int wn_char_width = 7, wn_char_height = 11;
// These functions draw one line of text whose top left corner is x, y. The function with the parameter
// `length` draws only the first `length` characters.
void rndd_draw_text(const char* text, uint32_t colour, int x, int y);
void rndd_draw_text(const char* text, int length, uint32_t colour, int x, int y);
void rndd_draw_number(int number, uint32_t colour, int x, int y);
// Draws the marker that the maps put on a place: a filled ring, 9 pixels wide, around this point.
void rndd_draw_marker(int x, int y, uint32_t ring, uint32_t filling);
bool rndd_has_glyph(char c);
bool rndd_glyph_has_pixel(char c, int x, int y);  // for code that writes text into textures
void rndd_load_font();                            // call it after loading the bitmaps

// ---- boxes, lines and circles
void rndd_fill_box(int x, int y, int width, int height, uint32_t colour);
// Darkens or tints what lies in this box: `percent` per cent of the old colours remain, the rest is `tint`.
void rndd_darken_box(int x, int y, int width, int height, int percent, uint32_t tint);
void rndd_draw_clipped_box(int x, int y, int width, int height, uint32_t colour);  // draws only the outline
void rndd_draw_box_corners(int x, int y, int width, int height, uint32_t colour);
void rndd_draw_hline(int x1, int x2, int y, uint32_t colour);  // both ends are included
void rndd_draw_vline(int x, int y1, int y2, uint32_t colour);
void rndd_draw_line(int x1, int y1, int x2, int y2, uint32_t colour);
// Draws a line three pixels wide: `colour` in the middle, `side1` and `side2` at its sides.
void rndd_draw_line(int x1, int y1, int x2, int y2, uint32_t colour, uint32_t side1, uint32_t side2);
void rndd_draw_circle(int x, int y, int radius, uint32_t colour);  // only tests call this

// ---- pictures. They must have been loaded with BM_KEEP_PIXELS.
enum RNDDT_sprite_mode {
    RNDD_COLOUR_KEY = 0,  // black pixels are transparent
    RNDD_OPAQUE = 2,
};
void rndd_draw_sprite(int x, int y, const BMT_texture& picture, RNDDT_sprite_mode mode = RNDD_COLOUR_KEY);
// Draws a part of a picture. `pixels` is the part's top left pixel, `pitch` the width of the whole picture.
void rndd_draw_picture_part(int x, int y, const uint32_t* pixels, int pitch, int width, int height,
                            RNDDT_sprite_mode mode = RNDD_COLOUR_KEY);

// Gets access to the picture for 2D drawing once, only to measure for the diagnostics window how long this
// takes.
void rndd_start_dd();
