// render_dd.h: drawing in 2D: boxes, lines, sprites and text, always cut to the clip rectangle.
//
// There is one surface, the 2D layer of device/picture/d3d_lib.h, and locking it is only asking for a
// pointer. So nobody passes a surface, a font or a lock: each call marks by itself what it touches, works
// inside and outside of draw callbacks alike, and has no twin for a locked surface. Colours are 0x00RRGGBB; a
// top byte is left out.
#pragma once
#include <cstdint>

#include "device/picture/bmp.h"

// ---- the clip rectangle, in pixels of the screen, edges included. Screens set it; a part of it that lies
// off the screen is never drawn on. Culls of 3D objects read it, with the projection of the current view:
// offset from the centre = coordinate ÷ depth × focal length.
extern int32_t rndd_clip_left, rndd_clip_right, rndd_clip_top, rndd_clip_bottom;
extern int32_t rndd_centre_x, rndd_centre_y, rndd_focal_length;

struct RNDDT_clip {
    int32_t left, top, right, bottom, centre_x, centre_y;
};
RNDDT_clip rndd_get_clip();
void rndd_set_clip(const RNDDT_clip& clip);
// Sets the rectangle and puts the centre into its middle.
void rndd_set_clip(int left, int top, int right, int bottom);
void rndd_clip_to_screen();
void rndd_narrow_clip(int x, int y, int width, int height);  // keeps only what also lies in this box

// ---- the window font. A byte is a glyph: ASCII, 0xA3 the pound sign, 7 a rule, 8 an upright bar, 12 their
// crossing.
constexpr int wn_char_width = 7, wn_char_height = 11;
void rndd_draw_text(const char* text, uint32_t colour, int x, int y);  // one line, from its top left corner
void rndd_draw_text(const char* text, int length, uint32_t colour, int x, int y);  // its first characters
void rndd_draw_number(int number, uint32_t colour, int x, int y);
// The maps' marker, 9 pixels wide around that point: a ring, and its filling.
void rndd_draw_marker(int x, int y, uint32_t ring, uint32_t filling);
bool rndd_has_glyph(char c);
bool rndd_glyph_has_pixel(char c, int x, int y);  // for those who write into textures
void rndd_load_font();                            // after the bitmaps

// ---- shapes. Widths and heights count pixels.
void rndd_fill_box(int x, int y, int width, int height, uint32_t colour);
// So many per cent of what lies there still show, the rest is the tint.
void rndd_darken_box(int x, int y, int width, int height, int percent, uint32_t tint);
void rndd_draw_clipped_box(int x, int y, int width, int height, uint32_t colour);  // its outline
void rndd_draw_box_corners(int x, int y, int width, int height, uint32_t colour);  // four brackets
void rndd_draw_hline(int x1, int x2, int y, uint32_t colour);                      // both ends included
void rndd_draw_vline(int x, int y1, int y2, uint32_t colour);
void rndd_draw_line(int x1, int y1, int x2, int y2, uint32_t colour);
// Three pixels wide: the colours of the middle and of either side.
void rndd_draw_line(int x1, int y1, int x2, int y2, uint32_t colour, uint32_t side1, uint32_t side2);
void rndd_draw_circle(int x, int y, int radius, uint32_t colour);

// ---- pictures that keep their pixels. Black is left out, unless the picture is opaque.
enum RNDDT_sprite_mode { RNDD_COLOUR_KEY = 0, RNDD_OPAQUE = 2 };
void rndd_draw_sprite(int x, int y, const BMT_texture& picture, RNDDT_sprite_mode mode = RNDD_COLOUR_KEY);
// A part of one, from its first pixel; rows lie pitch pixels apart.
void rndd_draw_picture_part(int x, int y, const uint32_t* pixels, int pitch, int width, int height,
                            RNDDT_sprite_mode mode = RNDD_COLOUR_KEY);

void rndd_start_dd();  // times one lock into a profiling slot
