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
    constexpr int GAP = 3;  // number of empty pixels that must be before and after the text
    const std::vector<uint32_t> pixels = picture_part(left, top, right, bottom);
    const int width = right - left, columns = int(text.size()) * wn_char_width;
    // Returns whether the text covers this pixel. (0, 0) is the upper left corner of its first letter.
    const auto is_lit = [&](int x, int y) {
        return x >= 0 && x < columns &&
               rndd_glyph_has_pixel(text[size_t(x / wn_char_width)], x % wn_char_width, y);
    };
    // Returns whether the text begins at this pixel of the picture: all pixels of its letters have the same
    // colour, and no pixel between or around them has this colour.
    const auto stands_at = [&](const uint32_t* corner) {
        const uint32_t* colour = nullptr;  // the first pixel that the text covers
        for (int y = 0; y < wn_char_height; ++y)
            for (int x = 0; x < columns; ++x)
                if (is_lit(x, y)) {
                    if (!colour) colour = corner + y * width + x;
                    if (corner[y * width + x] != *colour) return false;
                }
        for (int y = 0; y < wn_char_height; ++y)
            for (int x = -GAP; x < columns + GAP; ++x)
                if (!is_lit(x, y) && corner[y * width + x] == *colour) return false;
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
    constexpr uint32_t HEADERS = 54, BITMAP_HEADER = 40;  // sizes in bytes
    const uint32_t head[] = {
        // file header, after "BM": size of the file, unused, where the pixels begin
        HEADERS + size, 0, HEADERS,
        // bitmap header; a negative height means that the top row comes first
        BITMAP_HEADER, width, 0 - height,
        1 | 32u << 16,  // one plane, 32 bits for each pixel
        0, size,        // not compressed
        0, 0, 0, 0      // resolution and palette: not given
    };
    FILE* file = fopen(path.c_str(), "wb");
    ASSERT_TRUE(file) << path;
    fwrite("BM", 1, 2, file);
    fwrite(head, 1, sizeof head, file);
    fwrite(pixels.data(), 1, size, file);
    fclose(file);
}
