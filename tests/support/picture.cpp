#include "support/picture.h"

#include <cstdlib>

#include "ui/render_dd.h"

uint32_t picture_pixel(int x, int y) {
    return picture_part(x, y, x + 1, y + 1)[0];
}

std::vector<uint32_t> picture_part(int left, int top, int right, int bottom) {
    std::vector<uint32_t> pixels, part;
    d3d_read_picture(pixels);
    for (int y = top; y < bottom; ++y) {
        const uint32_t* row = &pixels[size_t(y) * d3d_screen_width];
        part.insert(part.end(), row + left, row + right);
    }
    return part;
}

bool picture_near(uint32_t a, uint32_t b, int difference) {
    for (int shift = 0; shift < 24; shift += 8)
        if (abs(int(a >> shift & 255) - int(b >> shift & 255)) > difference) return false;
    return true;
}

bool picture_pixel_is(int x, int y, uint32_t rgb) {
    return picture_near(picture_pixel(x, y), rgb);
}

bool picture_shows(const std::string& text, int left, int top, int right, int bottom) {
    constexpr int GAP = 3;  // empty pixels before and after the word: no other character may follow directly
    const std::vector<uint32_t> pixels = picture_part(left, top, right, bottom);
    const int width = right - left, columns = int(text.size()) * wn_char_width;
    const auto is_lit = [&](int x, int y) {
        return x >= 0 && x < columns &&
               rndd_glyph_has_pixel(text[size_t(x / wn_char_width)], x % wn_char_width, y);
    };
    // Returns whether the text stands at this pixel: all pixels of its letters have the same colour, and no
    // other pixel has it.
    const auto stands_at = [&](const uint32_t* at) {
        const uint32_t* lit = nullptr;
        for (int y = 0; y < wn_char_height; ++y)
            for (int x = 0; x < columns; ++x)
                if (is_lit(x, y)) {
                    if (!lit) lit = at + y * width + x;
                    if (at[y * width + x] != *lit) return false;
                }
        for (int y = 0; y < wn_char_height; ++y)
            for (int x = -GAP; x < columns + GAP; ++x)
                if (!is_lit(x, y) && at[y * width + x] == *lit) return false;
        return true;
    };
    for (int y = 0; y + wn_char_height <= bottom - top; ++y)
        for (int x = GAP; x + columns + GAP <= width; ++x)
            if (stands_at(&pixels[size_t(y * width + x)])) return true;
    return false;
}

void picture_save_bmp(const std::string& path) {
    std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    const uint32_t width = d3d_screen_width, height = d3d_screen_height, size = width * height * 4;
    // The file header after "BM", and the bitmap header; a negative height means that the top row comes
    // first.
    const uint32_t head[] = {54 + size, 0, 54, 40, width, 0 - height, 1 | 32u << 16, 0, size, 0, 0, 0, 0};
    FILE* file = fopen(path.c_str(), "wb");
    ASSERT_TRUE(file) << path;
    fwrite("BM", 1, 2, file);
    fwrite(head, 1, 52, file);
    fwrite(pixels.data(), 1, size, file);
    fclose(file);
}
