// The bitmaps that the content program made: what the game's code takes for granted about them.
#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace {

struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
    uint32_t first = 0;
    // 0xRRGGBB, row 0 at the top
    int at(int x, int y) const {
        const uint8_t* texel =
            &bytes[first + size_t(height - 1 - y) * ((width * 3 + 3) / 4 * 4) + size_t(x) * 3];
        return texel[2] << 16 | texel[1] << 8 | texel[0];
    }
    bool black(int x, int y) const { return at(x, y) == 0; }
};

Bitmap read(const std::string& name) {
    std::ifstream file("textures/" + name, std::ios::binary);
    Bitmap bitmap;
    bitmap.bytes.assign(std::istreambuf_iterator<char>(file), {});
    if (bitmap.bytes.size() < 54) {
        ADD_FAILURE() << "can't read " << name;
        return bitmap;
    }
    auto number = [&](int place) {
        uint32_t value = 0;
        for (int i = 3; i >= 0; --i) value = value << 8 | bitmap.bytes[place + i];
        return value;
    };
    bitmap.first = number(10);
    bitmap.width = int(number(18));
    bitmap.height = int(number(22));
    return bitmap;
}

// Whether the glyph has ink, and has it only where text is drawn.
bool good_glyph(const Bitmap& font, int code, int width, int height) {
    bool ink = false;
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
            if (!font.black(code % 16 * 16 + x, code / 16 * 16 + y)) {
                ink = true;
                if (x >= width || y >= height) return false;
            }
    return ink;
}

TEST(pictures, fonts_have_every_glyph) {
    for (const char* name : {"text7x11b.bmp", "text7x11s.bmp"}) {
        const Bitmap font = read(name);
        ASSERT_EQ(font.width, 256);
        ASSERT_EQ(font.height, 256);
        std::vector<int> codes = {7, 8, 12, 0xA3};
        for (int code = 33; code < 127; ++code) codes.push_back(code);
        for (int code : codes) EXPECT_TRUE(good_glyph(font, code, 7, 11)) << name << " " << code;
        for (int code : {154, 155}) EXPECT_TRUE(good_glyph(font, code, 9, 9)) << name << " " << code;
    }
}

}  // namespace
