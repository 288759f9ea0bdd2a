// The bitmaps in textures/, which tools/make_content makes. The game's code relies on their sizes and
// colours, and on the positions of the pictures in them.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace {

// A bitmap file with 24 bits for each pixel.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
    uint32_t first = 0;  // where the pixels begin in the file
    // Returns a pixel as 0xRRGGBB. Row 0 is at the top.
    int at(int x, int y) const {
        // The file begins with the lowest row. Rows are filled up to a multiple of four bytes.
        const uint8_t* texel =
            &bytes[first + size_t(height - 1 - y) * ((width * 3 + 3) / 4 * 4) + size_t(x) * 3];
        return texel[2] << 16 | texel[1] << 8 | texel[0];
    }
    bool black(int x, int y) const { return at(x, y) == 0; }
};

// Reads a bitmap from the folder textures/.
Bitmap read(const std::string& name) {
    std::ifstream file("textures/" + name, std::ios::binary);
    Bitmap bitmap;
    bitmap.bytes.assign(std::istreambuf_iterator<char>(file), {});
    constexpr size_t HEADER = 54;
    if (bitmap.bytes.size() < HEADER) {
        ADD_FAILURE() << "can't read " << name;
        return bitmap;
    }
    auto number = [&](int offset) {  // reads a number of four bytes from the file's header, lowest byte first
        uint32_t value = 0;
        for (int i = 3; i >= 0; --i) value = value << 8 | bitmap.bytes[offset + i];
        return value;
    };
    bitmap.first = number(10);  // where the pixels begin
    bitmap.width = int(number(18));
    bitmap.height = int(number(22));
    return bitmap;
}

// Returns true if the font has a character with this code that isn't larger than this size. A font is a table
// of 16 x 16 cells, each 16 pixels wide and high; a character is in the upper left corner of its cell.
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

TEST(pictures, fonts_have_every_character) {
    for (const char* name : {"text7x11b.bmp", "text7x11s.bmp"}) {
        const Bitmap font = read(name);
        ASSERT_EQ(font.width, 256);
        ASSERT_EQ(font.height, 256);
        // The pound sign, and three characters from which the lines of tables are drawn: - | and +
        std::vector<int> codes = {0xA3, 7, 8, 12};
        for (int code = 33; code < 127; ++code) codes.push_back(code);
        for (int code : codes) EXPECT_TRUE(good_glyph(font, code, 7, 11)) << name << " " << code;
        for (int code : {154, 155})  // symbols, which are broader than letters
            EXPECT_TRUE(good_glyph(font, code, 9, 9)) << name << " " << code;
    }
}

// Checks which half of each character has more pixels. If the characters were upside down or in the wrong
// order, players would read wrong numbers.
TEST(pictures, characters_are_upright_and_in_the_right_order) {
    enum { ABOVE, BELOW, LEFT, RIGHT };
    const std::pair<char, int> cases[] = {{'6', BELOW}, {'9', ABOVE}, {'7', ABOVE}, {'L', BELOW},
                                          {'P', ABOVE}, {'b', LEFT},  {'d', RIGHT}};
    for (const char* name : {"text7x11b.bmp", "text7x11s.bmp"}) {
        const Bitmap font = read(name);
        for (const auto& [code, place] : cases) {
            // Returns how many pixels the character has in a part of its cell.
            const auto ink = [&font, code = code](int left, int top, int right, int bottom) {
                int count = 0;
                for (int y = top; y < bottom; ++y)
                    for (int x = left; x < right; ++x)
                        count += !font.black(code % 16 * 16 + x, code / 16 * 16 + y);
                return count;
            };
            const int more_below = ink(0, 5, 7, 9) - ink(0, 1, 7, 5),
                      more_right = ink(3, 1, 7, 9) - ink(0, 1, 3, 9);
            const bool good = place == ABOVE   ? more_below < 0
                              : place == BELOW ? more_below > 0
                              : place == LEFT  ? more_right < 0
                                               : more_right > 0;
            EXPECT_TRUE(good) << name << " " << code;
        }
    }
}

// The symbols of windows are cells of 16 x 16 pixels in a row.
TEST(pictures, check_boxes_and_arrows_are_in_their_places) {
    const Bitmap sheet = read("text_win_new.bmp");
    // Returns the number of bright pixels in a part of a cell.
    const auto light = [&sheet](int cell, int left, int top, int right, int bottom) {
        int count = 0;
        for (int y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x) count += (sheet.at(16 * cell + x, y) & 255) > 200;
        return count;
    };
    // Cell 4 of the sheet shows an empty check box, and cell 6 an empty radio button. The next cell shows the
    // same control with its mark.
    for (const int empty : {4, 6}) {
        EXPECT_EQ(light(empty, 4, 4, 12, 12), 0) << empty;
        EXPECT_GT(light(empty + 1, 4, 4, 12, 12), 10) << empty;
    }
    // The numbers of the cells that show arrows. An arrow is widest at the end opposite to its point.
    enum { LEFT = 8, RIGHT, UP, DOWN };
    EXPECT_GT(light(LEFT, 8, 4, 12, 12), light(LEFT, 4, 4, 8, 12));
    EXPECT_LT(light(RIGHT, 8, 4, 12, 12), light(RIGHT, 4, 4, 8, 12));
    EXPECT_GT(light(UP, 4, 8, 12, 12), light(UP, 4, 4, 12, 8));
    EXPECT_LT(light(DOWN, 4, 8, 12, 12), light(DOWN, 4, 4, 12, 8));
}

struct Cell {  // a part of a texture, from column `left` to column `right` and from row `top` to row `bottom`
    int left, top, right, bottom;
};

// Returns the files of a folder whose names begin with `start`.
std::vector<std::string> files_like(const std::string& folder, const std::string& start) {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator("textures/" + folder))
        if (entry.path().filename().string().rfind(start, 0) == 0)
            names.push_back(folder + "/" + entry.path().filename().string());
    return names;
}

// The game relies on the sizes of these textures. Black pixels are transparent, or they are windows that
// light up at night. So parts that show a surface without holes and windows must not contain any black pixel.
TEST(pictures, textures_have_their_size_and_no_holes) {
    struct Sheet {
        std::vector<std::string> names;
        int width, height;
        std::vector<Cell> solid;  // parts of the picture that must have no holes: no black pixels
    };
    const Cell all = {0, 0, 255, 255};
    const Sheet sheets[] = {
        {files_like("ships", "ship_"), 256, 256, {all}},
        {{"police.bmp", "alien_navy.bmp", "royal_navy.bmp"}, 256, 256, {all}},
        {{"train.bmp"}, 256, 256, {{140, 0, 255, 255}, {0, 151, 139, 255}}},
        {files_like("stations", ""), 1024, 1024, {{0, 0, 1023, 1023}}},
        {{"station_gen.bmp", "build_gen.bmp", "advert1.bmp", "colours.bmp", "letters.bmp"}, 256, 256, {all}},
        {files_like("building", "build"), 256, 256, {{142, 150, 198, 249}, {141, 0, 199, 149}}},
        {files_like("animals", ""), 512, 512, {{0, 0, 239, 249}, {256, 256, 265, 265}}},
        // veg.bmp shows plants. It must be black, and so transparent, around its leaves, but not in these
        // parts: the barks, and the stalks of two twigs.
        {{"veg.bmp"}, 512, 512, {{0, 0, 449, 198}, {39, 222, 40, 330}, {375, 374, 376, 482}}},
        {{"grass.bmp", "rock.bmp", "asteroid.bmp", "exp1b.bmp", "liquid1.bmp", "waveb.bmp"}, 256, 256, {all}},
        {{"grass_blade.bmp"}, 256, 256, {}},
        {{"ship_part.bmp"}, 256, 256, {{0, 0, 255, 127}}},
        {{"gun.bmp"}, 256, 256, {{0, 128, 199, 255}, {200, 0, 255, 239}}},
        {{"missile.bmp"}, 256, 256, {all}},
        {{"cargo_debris.bmp"}, 256, 256, {{0, 0, 199, 199}, {200, 0, 239, 99}}},
        {{"landing_pad.bmp"}, 512, 512, {{0, 0, 511, 511}}},
        {{"planets/planet_detail1bw.bmp"}, 512, 512, {{0, 0, 507, 337}}},
        {{"planets/planet_detail2bw.bmp"}, 256, 256, {all}},
        {{"planets/height.bmp"}, 16, 16, {}},
        {{"weapon4.bmp"}, 512, 512, {}},
        {{"star.bmp", "sun.bmp", "sun_mask.bmp", "particles.bmp", "vapour.bmp"}, 256, 256, {}},
        {{"cloud1.bmp", "cloud2.bmp", "text_win_new.bmp"}, 256, 256, {}},
        {{"sun_stencil.bmp", "blu_beam.bmp"}, 64, 64, {}},
        {{"sight.bmp", "t_i_rng.bmp", "t_o_rng.bmp"}, 48, 48, {}},
        {{"traj_sights2.bmp"}, 17, 17, {}},
        {{"radar.bmp"}, 228, 124, {}},
    };
    for (const Sheet& sheet : sheets) {
        EXPECT_FALSE(sheet.names.empty());
        for (const std::string& name : sheet.names) {
            const Bitmap bitmap = read(name);
            ASSERT_EQ(bitmap.width, sheet.width) << name;
            ASSERT_EQ(bitmap.height, sheet.height) << name;
            int holes = 0, almost_black = 0;
            for (const Cell& cell : sheet.solid)
                for (int y = cell.top; y <= cell.bottom; ++y)
                    for (int x = cell.left; x <= cell.right; ++x) holes += bitmap.black(x, y);
            // Pixels that are almost black would be transparent, too, because the game can't tell them from
            // black ones. So every pixel must be either black or clearly lighter.
            for (int y = 0; y < bitmap.height; ++y)
                for (int x = 0; x < bitmap.width; ++x)
                    almost_black += !bitmap.black(x, y) && !(bitmap.at(x, y) & 0xF8F8F8);
            EXPECT_EQ(holes, 0) << name;
            EXPECT_EQ(almost_black, 0) << name;
        }
    }
    // Two pixels of the radar: one on its middle ring, and one between this ring and the next.
    const Bitmap radar = read("radar.bmp");
    EXPECT_GT(radar.at(74, 77) & 255, (radar.at(82, 74) & 255) + 30);
}

// Clouds are as bright as the sights, which would vanish in front of them without a dark edge.
TEST(pictures, sights_have_a_dark_edge) {
    for (const char* name : {"sight.bmp", "t_i_rng.bmp", "t_o_rng.bmp", "traj_sights2.bmp"}) {
        const Bitmap sight = read(name);
        for (int y = 0; y < sight.height; ++y) {
            int x = 0;  // the first pixel of the row that isn't transparent
            while (x < sight.width && sight.black(x, y)) ++x;
            // The ring of traj_sights2.bmp has no edge where it touches the picture's border.
            if (x > 0 && x < sight.width) {
                EXPECT_LT(sight.at(x, y) >> 8 & 255, 32) << name << " " << y;
            }
        }
    }
}

// Police ships are white, the Royal Navy is grey and aliens are green, so that players can tell them apart
// from afar.
TEST(pictures, police_navy_and_aliens_have_their_own_colours) {
    // Returns the mean red, green and blue of the part of a skin that shows the hull.
    const auto det_hull_colour = [](const char* name) {
        const Bitmap skin = read(name);
        std::array<int, 3> sum{};  // sums of red, green and blue
        for (int y = 10; y < 140; ++y)
            for (int x = 0; x < 40; ++x)
                for (int i = 0; i < 3; ++i) sum[size_t(i)] += skin.at(x, y) >> (16 - 8 * i) & 255;
        for (int& channel : sum) channel /= 130 * 40;
        return sum;
    };
    const auto police = det_hull_colour("police.bmp"), navy = det_hull_colour("royal_navy.bmp"),
               aliens = det_hull_colour("alien_navy.bmp");
    EXPECT_GT(*std::ranges::min_element(police), 180);
    EXPECT_LT(*std::ranges::max_element(navy), 150);
    EXPECT_GT(navy[2], navy[1]) << "the grey is a little blue";
    EXPECT_GT(aliens[1], aliens[2]) << "there is more green than blue";
}

TEST(pictures, folders_have_enough_textures_to_choose_from) {
    EXPECT_GE(files_like("ships", "ship_").size(), 14u);
    EXPECT_GE(files_like("building", "build").size(), 4u);
    EXPECT_GE(files_like("stations", "").size(), 6u);
    EXPECT_GE(files_like("animals", "").size(), 6u);
}

// Textures that are repeated must not show a seam: the difference between the last and the first row or
// column may be no larger than the differences inside.
TEST(pictures, repeated_textures_show_no_seam) {
    for (const char* name : {"grass.bmp", "rock.bmp", "asteroid.bmp", "liquid1.bmp",
                             "planets/planet_detail1bw.bmp", "planets/planet_detail2bw.bmp"}) {
        const Bitmap bitmap = read(name);
        const int size = bitmap.width;
        // Returns the mean difference between two columns (`across`) or two rows.
        auto step = [&](int i, int k, bool across) {
            int sum = 0;
            for (int n = 0; n < size; ++n) {
                const int a = across ? bitmap.at(i, n) : bitmap.at(n, i),
                          b = across ? bitmap.at(k, n) : bitmap.at(n, k);
                sum += std::abs((a >> 8 & 255) - (b >> 8 & 255));
            }
            return double(sum) / size;
        };
        for (bool across : {true, false}) {
            double inside = 0;
            for (int i = 0; i < size - 1; ++i) inside = std::max(inside, step(i, i + 1, across));
            EXPECT_LE(step(size - 1, 0, across), inside) << name;
        }
    }
}

// Black pixels in the textures of buildings are windows, which light up at night. Each of the four kinds of
// walls needs some.
TEST(pictures, every_kind_of_wall_has_windows) {
    for (const std::string& name : files_like("building", "build")) {
        const Bitmap bitmap = read(name);
        for (int top : {0, 64, 128, 192}) {  // first rows of the walls, which are 140 x 63 pixels large
            int windows = 0;                 // number of black pixels: windows are black
            for (int y = top; y < top + 63; ++y)
                for (int x = 0; x < 140; ++x) windows += bitmap.black(x, y);
            EXPECT_GT(windows, 300) << name << " " << top;
        }
    }
}

// The game draws a light by adding the colours of its texture to the picture behind it. Black adds nothing.
// So the light must be bright in the texture, and everything around it black: otherwise players would see the
// edges of the texture.
TEST(pictures, lights_are_bright_with_black_edges) {
    enum { DARK, BRIGHT, BLUE, RED };
    const struct {
        const char* name;
        int x, y, look;  // position of the pixel; DARK, BRIGHT, BLUE or RED
    } texels[] = {
        {"weapon4.bmp", 5, 230, BLUE},      // the blue light of a police ship
        {"weapon4.bmp", 130, 230, RED},     // the red light of a police ship
        {"weapon4.bmp", 120, 40, BRIGHT},   // a tractor beam
        {"weapon4.bmp", 185, 200, DARK},    // the left edge of a flash of lightning
        {"weapon4.bmp", 233, 200, DARK},    // the right edge of the flash
        {"weapon4.bmp", 209, 200, BRIGHT},  // the middle of the flash
        {"weapon4.bmp", 418, 400, DARK},    // the tip of the flash
        {"gun.bmp", 14, 120, BRIGHT},       // the middle of a laser beam
        {"gun.bmp", 0, 120, DARK},          // the left edge of the beam
        {"gun.bmp", 29, 120, DARK},         // the right edge of the beam
        {"star.bmp", 24, 24, BRIGHT},
        {"star.bmp", 124, 24, BRIGHT},
        {"star.bmp", 132, 24, BLUE},
        {"star.bmp", 132, 124, RED},
        {"star.bmp", 46, 24, DARK},
        {"sun.bmp", 202, 95, BRIGHT},
        {"sun.bmp", 232, 0, DARK},
        {"sun_mask.bmp", 128, 128, BRIGHT},
        {"sun_mask.bmp", 0, 128, DARK},
        {"sun_mask.bmp", 255, 255, DARK},
        {"particles.bmp", 0, 30, BRIGHT},
        {"particles.bmp", 64, 30, DARK},
        {"particles.bmp", 192, 64, BRIGHT},  // a ball of fire: its middle
        {"particles.bmp", 156, 52, RED},     // near the edge of the fire
        {"particles.bmp", 128, 64, DARK},    // outside the fire
        {"vapour.bmp", 155, 100, BRIGHT},
        {"vapour.bmp", 57, 100, DARK},
        {"vapour.bmp", 253, 100, DARK},
        {"animals/animal2.bmp", 6, 216, BRIGHT},  // the gleam in the eyes of an animal
        {"animals/animal2.bmp", 26, 216, BRIGHT},
        {"cloud1.bmp", 64, 64, BRIGHT},
        {"cloud1.bmp", 127, 64, DARK},
        {"ship_part.bmp", 60, 130, BRIGHT},  // the flame of an engine, at the nozzle
        {"ship_part.bmp", 60, 255, DARK},    // the tip of the flame
    };
    for (const auto& texel : texels) {
        const int colour = read(texel.name).at(texel.x, texel.y);
        const int red = colour >> 16, green = colour >> 8 & 255, blue = colour & 255;
        const bool good = texel.look == DARK     ? std::max({red, green, blue}) <= 8
                          : texel.look == BRIGHT ? std::max({red, green, blue}) >= 150
                          : texel.look == BLUE   ? blue >= 100 && blue > red * 5 / 4
                                                 : red >= 100 && red > blue * 5 / 4;
        EXPECT_TRUE(good) << texel.name << " " << texel.x << "," << texel.y << ": " << std::hex << colour;
    }
}

}  // namespace
