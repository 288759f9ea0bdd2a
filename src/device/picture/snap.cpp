#include "device/picture/snap.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "base/system.h"
#include "base/utility.h"

constexpr int THUMBNAIL_WIDTH = 256;
constexpr size_t HEADER_BYTES = 54;  // bytes before the pixels in a bitmap file

// Rows are filled up to a multiple of 4 bytes.
static size_t det_pitch(int width) {
    return (size_t(width) * 3 + 3) / 4 * 4;
}

// A bitmap file begins with a header of two parts. This is where the second part begins: in a normal file,
// and in the thumbnail of a saved game, whose format has two unused bytes between the parts.
constexpr size_t BITMAP_INFO_AT = 14, THUMBNAIL_INFO_AT = 16;

// If `pixels` is null, the picture is black.
static void write_bitmap(uint8_t* to, size_t info_at, const uint32_t* pixels, int width, int height) {
    const size_t pitch = det_pitch(width);
    memset(to, 0, HEADER_BYTES + pitch * size_t(height));
    to[0] = 'B';
    to[1] = 'M';
    ut_write_number(to + 2, uint32_t(HEADER_BYTES + pitch * size_t(height)), 4);  // size of the file
    ut_write_number(to + 10, HEADER_BYTES, 4);                                    // where the pixels begin
    ut_write_number(to + info_at, 40, 4);  // size of the header's second part
    ut_write_number(to + info_at + 4, uint32_t(width), 4);
    ut_write_number(to + info_at + 8, uint32_t(height), 4);  // a positive height: the bottom row comes first
    ut_write_number(to + info_at + 12, 1, 2);                // number of colour planes: always 1
    ut_write_number(to + info_at + 14, 24, 2);               // bits a pixel
    ut_write_number(to + info_at + 24, 3779, 4);             // pixels per metre, across and down
    ut_write_number(to + info_at + 28, 3779, 4);
    for (int y = 0; pixels && y < height; ++y) {
        uint8_t* row = to + HEADER_BYTES + pitch * size_t(height - 1 - y);
        for (int x = 0; x < width; ++x)
            ut_write_number(row + size_t(x) * 3, pixels[size_t(y) * size_t(width) + size_t(x)], 3);
    }
}

int sn_screen_snapshot() {
    static int number;  // where the search for a free number goes on at the next screenshot
    char path[40];
    for (;; ++number) {
        snprintf(path, sizeof path, "snaps/screen%d.bmp", number);
        if (!sy_file_exists(path)) break;
    }
    std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    std::vector<uint8_t> file(HEADER_BYTES + det_pitch(d3d_screen_width) * d3d_screen_height);
    write_bitmap(file.data(), BITMAP_INFO_AT, pixels.data(), d3d_screen_width, d3d_screen_height);
    ++number;
    return ut_save_file(path, file.data(), file.size());
}

// x1 and y1 are the first column and row outside the area.
static uint32_t det_mean(const std::vector<uint32_t>& pixels, int x0, int y0, int x1, int y1) {
    uint32_t red = 0, green = 0, blue = 0;
    for (int y = y0; y < y1; ++y)
        for (int x = x0; x < x1; ++x) {
            const uint32_t p = pixels[size_t(y) * d3d_screen_width + size_t(x)];
            red += p >> 16 & 255;
            green += p >> 8 & 255;
            blue += p & 255;
        }
    // Adding half of the divisor rounds to the nearest number.
    const uint32_t count = uint32_t((x1 - x0) * (y1 - y0)), half = count / 2;
    return (red + half) / count << 16 | (green + half) / count << 8 | (blue + half) / count;
}

static int det_thumbnail_height() {
    return std::clamp(THUMBNAIL_WIDTH * d3d_screen_height / d3d_screen_width, 1, THUMBNAIL_WIDTH);
}

void sn_create_black_thumbnail(uint8_t* to) {
    write_bitmap(to, THUMBNAIL_INFO_AT, nullptr, THUMBNAIL_WIDTH, det_thumbnail_height());
}

void sn_create_save_thumbnail(uint8_t* to) {
    const int width = THUMBNAIL_WIDTH, screen_width = d3d_screen_width, screen_height = d3d_screen_height;
    const int height = det_thumbnail_height();
    std::vector<uint32_t> pixels, small(size_t(width) * size_t(height));
    d3d_read_picture(pixels);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int x0 = x * screen_width / width, y0 = y * screen_height / height;
            const int x1 = (x + 1) * screen_width / width, y1 = (y + 1) * screen_height / height;
            // Take at least one pixel, even if the screen is smaller than the thumbnail.
            small[size_t(y) * size_t(width) + size_t(x)] =
                det_mean(pixels, x0, y0, std::max(x1, x0 + 1), std::max(y1, y0 + 1));
        }
    write_bitmap(to, THUMBNAIL_INFO_AT, small.data(), width, height);
}

int sn_read_save_thumbnail(const uint8_t* from, BMT_texture& record) {
    // Width and height are numbers of four bytes (write_bitmap), but thumbnails are so small that two bytes
    // are enough.
    const int width = int(ut_read_number(from + THUMBNAIL_INFO_AT + 4, 2));
    const int height = int(ut_read_number(from + THUMBNAIL_INFO_AT + 8, 2));
    if (from[0] != 'B' || from[1] != 'M' || width < 1 || height < 1 || width > THUMBNAIL_WIDTH ||
        height > THUMBNAIL_WIDTH) {  // no thumbnail is higher than wide
        UT_ERROR("The saved game has no picture");
        return 1;
    }
    bm_create_image(record, width, height, BM_KEEP_PIXELS, 0);
    const size_t pitch = det_pitch(width);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const uint8_t* p = from + HEADER_BYTES + pitch * size_t(height - 1 - y) + size_t(x) * 3;
            record.pixels[size_t(y) * size_t(width) + size_t(x)] = ut_read_number(p, 3);
        }
    return 0;
}
