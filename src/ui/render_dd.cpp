#include "ui/render_dd.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "base/utility.h"
#include "device/picture/bmp_list.h"

int32_t rndd_clip_left, rndd_clip_right, rndd_clip_top, rndd_clip_bottom;
int32_t rndd_centre_x, rndd_centre_y, rndd_focal_length;

// ---- the clip rectangle
RNDDT_clip rndd_get_clip() {
    return {rndd_clip_left, rndd_clip_top, rndd_clip_right, rndd_clip_bottom, rndd_centre_x, rndd_centre_y};
}

void rndd_set_clip(const RNDDT_clip& clip) {
    rndd_clip_left = clip.left;
    rndd_clip_top = clip.top;
    rndd_clip_right = clip.right;
    rndd_clip_bottom = clip.bottom;
    rndd_centre_x = clip.centre_x;
    rndd_centre_y = clip.centre_y;
}

void rndd_set_clip(int left, int top, int right, int bottom) {
    rndd_set_clip({left, top, right, bottom, (left + right) / 2, (top + bottom) / 2});
}

void rndd_clip_to_screen() {
    rndd_set_clip(0, 0, d3d_screen_width - 1, d3d_screen_height - 1);
}

void rndd_narrow_clip(int x, int y, int width, int height) {
    rndd_set_clip(std::max(rndd_clip_left, x), std::max(rndd_clip_top, y),
                  std::min(rndd_clip_right, x + width - 1), std::min(rndd_clip_bottom, y + height - 1));
}

// ---- access to the pixels of the 2D layer. All drawing functions below call lock_area first, so that
// nothing is ever drawn outside the clip rectangle or the screen. A pixel's top byte is its transparency, so
// `colour & 0xffffff` is opaque.
namespace {
struct Area {  // pixels of the screen; right and bottom are the first pixels outside
    int left, top, right, bottom;
    uint32_t* pixels;  // the top left pixel of the 2D layer
    uint32_t* at(int x, int y) const { return pixels + ptrdiff_t(y) * d3d_back_buffer_pitch + x; }
    bool has(int x, int y) const { return x >= left && x < right && y >= top && y < bottom; }
};
}  // namespace

// Cuts a box to the clip rectangle and the screen, and gives access to its pixels. Returns false if nothing
// of the box can be seen. The parameters have 64 bits because the ends of a line can lie so far apart that 32
// bits don't hold its length.
static bool lock_area(int64_t x, int64_t y, int64_t width, int64_t height, Area& a) {
    a.left = int(std::max({x, int64_t(rndd_clip_left), int64_t(0)}));
    a.top = int(std::max({y, int64_t(rndd_clip_top), int64_t(0)}));
    a.right = int(std::min({x + width, int64_t(rndd_clip_right) + 1, int64_t(d3d_screen_width)}));
    a.bottom = int(std::min({y + height, int64_t(rndd_clip_bottom) + 1, int64_t(d3d_screen_height)}));
    if (a.left >= a.right || a.top >= a.bottom) return false;
    const D3DT_rect rect = {a.left, a.top, a.right, a.bottom};
    a.pixels = d3d_lock_surface(&rect);
    return a.pixels != nullptr;
}

void rndd_start_dd() {
    UT_PERF("Lock Surface");
    const D3DT_rect nothing = {0, 0, 0, 0};
    d3d_lock_surface(&nothing);
}

// ---- text
// Glyph of the ring that marks places on the maps. The next glyph is the disc inside the ring.
constexpr int MARKER = 154;
constexpr int MARKER_SIZE = 9;  // pixels: the marker is wider than a character
// Each number is a row of pixels of a glyph. The lowest bit is the leftmost pixel.
static uint16_t glyphs[256][wn_char_height];

void rndd_load_font() {
    // In the font's picture, each glyph has a square of 16 x 16 pixels, and 16 glyphs stand in a row. Every
    // pixel that isn't black belongs to the glyph.
    constexpr int cell = 16;
    const BMT_texture& font = bm_textures[BM_FONT_SLOT];
    memset(glyphs, 0, sizeof glyphs);
    if (!font.pixels || font.width < 16 * cell || font.height < 16 * cell) {
        UT_ERROR("No font in %s", font.path);
        return;
    }
    for (int c = 0; c < 256; ++c)
        for (int y = 0; y < wn_char_height; ++y)
            for (int x = 0; x < MARKER_SIZE; ++x)  // the widest glyph is the marker of the maps
                if (font.pixels[(c / 16 * cell + y) * font.width + c % 16 * cell + x])
                    glyphs[c][y] |= uint16_t(1 << x);
}

static void draw_glyph(const Area& a, const uint16_t* rows, int x, int y, uint32_t colour) {
    const int first = std::max(a.top - y, 0), last = std::min(a.bottom - y, wn_char_height);
    uint32_t* p = a.at(x, y + first);
    if (x >= a.left && x + wn_char_width <= a.right) {  // all columns are visible, so none has to be checked
        for (int row = first; row < last; ++row, p += d3d_back_buffer_pitch) {
            const uint16_t bits = rows[row];
            if (bits & 1) p[0] = colour;
            if (bits & 2) p[1] = colour;
            if (bits & 4) p[2] = colour;
            if (bits & 8) p[3] = colour;
            if (bits & 16) p[4] = colour;
            if (bits & 32) p[5] = colour;
            if (bits & 64) p[6] = colour;
        }
        return;
    }
    for (int row = first; row < last; ++row, p += d3d_back_buffer_pitch)
        for (int i = std::max(a.left - x, 0); i < wn_char_width && x + i < a.right; ++i)
            if (rows[row] >> i & 1) p[i] = colour;
}

bool rndd_glyph_has_pixel(char c, int x, int y) {
    return glyphs[uint8_t(c)][y] >> x & 1;
}

bool rndd_has_glyph(char c) {
    return c == ' ' || std::any_of(glyphs[uint8_t(c)], glyphs[uint8_t(c)] + wn_char_height,
                                   [](uint16_t row) { return row != 0; });
}

void rndd_draw_text(const char* text, int length, uint32_t colour, int x, int y) {
    Area a;
    if (!text || !lock_area(x, y, int64_t(length) * wn_char_width, wn_char_height, a)) return;
    // Start at the first visible character and stop after the last, so that long texts cost no more than
    // short ones.
    int i = int((int64_t(a.left) - x) / wn_char_width);
    for (int left = x + i * wn_char_width; i < length && left < a.right; ++i, left += wn_char_width)
        draw_glyph(a, glyphs[uint8_t(text[i])], left, y, colour & 0xffffff);
}

void rndd_draw_text(const char* text, uint32_t colour, int x, int y) {
    if (text) rndd_draw_text(text, int(strlen(text)), colour, x, y);
}

void rndd_draw_number(int number, uint32_t colour, int x, int y) {
    char text[16];
    snprintf(text, sizeof text, "%d", number);
    rndd_draw_text(text, colour, x, y);
}

void rndd_draw_marker(int x, int y, uint32_t ring, uint32_t filling) {
    const int left = x - MARKER_SIZE / 2, top = y - MARKER_SIZE / 2;
    Area a;
    if (!lock_area(left, top, MARKER_SIZE, MARKER_SIZE, a)) return;
    for (int row = a.top; row < a.bottom; ++row)
        for (int column = a.left; column < a.right; ++column) {
            const int bit = 1 << (column - left);
            if (glyphs[MARKER][row - top] & bit)
                *a.at(column, row) = ring & 0xffffff;
            else if (glyphs[MARKER + 1][row - top] & bit)
                *a.at(column, row) = filling & 0xffffff;
        }
}

// ---- boxes
static void fill(int64_t x, int64_t y, int64_t width, int64_t height, uint32_t colour) {
    Area a;
    if (!lock_area(x, y, width, height, a)) return;
    for (int row = a.top; row < a.bottom; ++row)
        std::fill(a.at(a.left, row), a.at(a.right, row), colour & 0xffffff);
}

void rndd_fill_box(int x, int y, int width, int height, uint32_t colour) {
    fill(x, y, width, height, colour);
}

// Multiplies the bytes by keep / 256. The sanitizers don't check this function: with their checks, the
// function would take half of the time of a frame.
[[gnu::no_sanitize("address", "undefined")]] static void scale_bytes(uint8_t* bytes, int count,
                                                                     unsigned keep) {
    for (int i = 0; i < count; ++i) bytes[i] = uint8_t(bytes[i] * keep >> 8);
}

void rndd_darken_box(int x, int y, int width, int height, int percent, uint32_t tint) {
    Area a;
    if (!lock_area(x, y, width, height, a)) return;
    // How much of the old colours remains: 0 is nothing, 256 is all.
    const unsigned keep = unsigned(std::clamp(percent, 0, 100)) * 256 / 100;
    uint32_t add = 0;  // the tint's part of each pixel
    for (int shift = 0; shift < 24; shift += 8) add |= ((tint >> shift & 255) * (256 - keep) >> 8) << shift;
    for (int row = a.top; row < a.bottom; ++row) {
        // A pixel has a byte for each colour. Its top byte says how brightly the 3D scene is seen through it.
        // Scaling all four bytes darkens the 3D scene as much as the colours.
        scale_bytes(reinterpret_cast<uint8_t*>(a.at(a.left, row)), (a.right - a.left) * 4, keep);
        if (add)
            for (uint32_t* p = a.at(a.left, row); p < a.at(a.right, row); ++p) *p += add;
    }
}

void rndd_draw_clipped_box(int x, int y, int width, int height, uint32_t colour) {
    if (width <= 0 || height <= 0) return;
    rndd_draw_hline(x, x + width - 1, y, colour);
    rndd_draw_hline(x, x + width - 1, y + height - 1, colour);
    rndd_draw_vline(x, y, y + height - 1, colour);
    rndd_draw_vline(x + width - 1, y, y + height - 1, colour);
}

void rndd_draw_box_corners(int x, int y, int width, int height, uint32_t colour) {
    if (width <= 0 || height <= 0) return;
    const int right = x + width - 1, bottom = y + height - 1;
    const int across = width / 4, down = height / 4;
    for (int row : {y, bottom}) {
        rndd_draw_hline(x, x + across, row, colour);
        rndd_draw_hline(right - across, right, row, colour);
    }
    for (int column : {x, right}) {
        rndd_draw_vline(column, y, y + down, colour);
        rndd_draw_vline(column, bottom - down, bottom, colour);
    }
}

// ---- lines
void rndd_draw_hline(int x1, int x2, int y, uint32_t colour) {
    fill(std::min(x1, x2), y, std::abs(int64_t(x2) - x1) + 1, 1, colour);
}

void rndd_draw_vline(int x, int y1, int y2, uint32_t colour) {
    fill(x, std::min(y1, y2), 1, std::abs(int64_t(y2) - y1) + 1, colour);
}

// If `count` is 3, the line is three pixels wide: colours[0] is its middle, the other colours are its sides.
static void draw_line(int x1, int y1, int x2, int y2, const uint32_t* colours, int count) {
    const int64_t dx = int64_t(x2) - x1, dy = int64_t(y2) - y1;
    const int side = count > 1 ? 1 : 0;  // pixels on either side of the middle
    Area a;
    if (!lock_area(int64_t(std::min(x1, x2)) - side, int64_t(std::min(y1, y2)) - side,
                   std::abs(dx) + 1 + 2 * side, std::abs(dy) + 1 + 2 * side, a))
        return;
    // Go along the axis on which the line is longer, pixel by pixel, and compute the position on the other
    // axis. Begin and end at the edges of the visible area, as the line's ends may lie far outside.
    const bool flat = std::abs(dx) >= std::abs(dy);  // longer along x than along y
    const double slope = flat ? (dx ? double(dy) / double(dx) : 0) : double(dx) / double(dy);
    const int from = flat ? std::max(std::min(x1, x2), a.left) : std::max(std::min(y1, y2), a.top);
    const int to = flat ? std::min(std::max(x1, x2), a.right - 1) : std::min(std::max(y1, y2), a.bottom - 1);
    // The visible area's upper and lower edge for a flat line, its left and right edge for a steep line
    const int low = flat ? a.top : a.left, high = flat ? a.bottom : a.right;
    for (int i = from; i <= to; ++i) {
        // The y of a flat line where x is `i`, or the x of a steep line where y is `i`
        const double exact = flat ? y1 + (double(i) - x1) * slope : x1 + (double(i) - y1) * slope;
        if (exact < low - 2 || exact > high + 2) continue;  // not visible here, not even a wide line
        const int middle = int(lrint(exact));
        for (int k = 0; k < count; ++k) {
            const int j = middle + (k == 0 ? 0 : k == 1 ? -1 : 1);
            if (j < low || j >= high) continue;
            *(flat ? a.at(i, j) : a.at(j, i)) = colours[k] & 0xffffff;
        }
    }
}

void rndd_draw_line(int x1, int y1, int x2, int y2, uint32_t colour) {
    draw_line(x1, y1, x2, y2, &colour, 1);
}

void rndd_draw_line(int x1, int y1, int x2, int y2, uint32_t colour, uint32_t side1, uint32_t side2) {
    const uint32_t colours[3] = {colour, side1, side2};
    draw_line(x1, y1, x2, y2, colours, 3);
}

void rndd_draw_circle(int x, int y, int radius, uint32_t colour) {
    constexpr int largest = 20'000;
    Area a;
    if (radius < 0 || radius > largest) return;
    if (!lock_area(int64_t(x) - radius, int64_t(y) - radius, 2 * radius + 1, 2 * radius + 1, a)) return;
    const auto dot = [&](int px, int py) {
        if (a.has(px, py)) *a.at(px, py) = colour & 0xffffff;
    };
    // Compute an eighth of the circle, and mirror it to get the other seven.
    for (int i = 0; i <= radius; ++i) {
        const int j = int(lrint(sqrt(double(radius) * radius - double(i) * i)));
        if (i > j) break;
        for (int sign_x : {-1, 1})
            for (int sign_y : {-1, 1}) {
                dot(x + sign_x * i, y + sign_y * j);
                dot(x + sign_x * j, y + sign_y * i);
            }
    }
}

// ---- pictures
void rndd_draw_picture_part(int x, int y, const uint32_t* pixels, int pitch, int width, int height,
                            RNDDT_sprite_mode mode) {
    Area a;
    if (!pixels || !lock_area(x, y, width, height, a)) return;
    for (int row = a.top; row < a.bottom; ++row) {
        const uint32_t* from = pixels + ptrdiff_t(row - y) * pitch + (a.left - x);
        uint32_t* to = a.at(a.left, row);
        for (int i = a.right - a.left; i > 0; --i, ++from, ++to) {
            const uint32_t colour = *from & 0xffffff;
            if (colour || mode == RNDD_OPAQUE) *to = colour;
        }
    }
}

void rndd_draw_sprite(int x, int y, const BMT_texture& picture, RNDDT_sprite_mode mode) {
    rndd_draw_picture_part(x, y, picture.pixels, picture.width, picture.width, picture.height, mode);
}
