// Reading bitmap files into the texture table, and which damaged files end the program.
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "base/system.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"

using Bytes = std::vector<uint8_t>;

struct bitmaps : testing::Test {
    void SetUp() override {
        d3d_no_window = true;
        ASSERT_EQ(d3d_open({800, 600, 32}, true), 0);
    }
    void TearDown() override {
        remove("test.bmp");
        remove("test.col");
    }
};

// Where the fields of a bitmap file's header begin.
enum {
    PIXELS_START = 10,
    HEADER_SIZE = 14,
    WIDTH = 18,
    HEIGHT = 22,
    PLANES = 26,
    BITS = 28,
    COMPRESSION = 30
};

// Writes a number of `bytes` bytes into the file, the lowest byte first.
static void put(Bytes& file, size_t at, uint32_t value, int bytes = 4) {
    for (int i = 0; i < bytes; ++i) file[at + size_t(i)] = uint8_t(value >> (8 * i));
}

// Returns a bitmap file of 3 x 2 pixels with 8 or 24 bits each. In the file the bottom row comes first, and
// rows are filled up to a multiple of 4 bytes. With 8 bits, pixels are indices into a palette of 256 colours;
// the file uses the colours 7 to 12.
static Bytes make_file(int bits) {
    constexpr size_t HEADER = 54, PALETTE = 256 * 4;  // bytes
    const size_t start = bits == 8 ? HEADER + PALETTE : HEADER;
    const size_t pitch = bits == 8 ? 4 : 12;  // bytes of a row
    Bytes file(start + 2 * pitch);
    file[0] = 'B';
    file[1] = 'M';
    put(file, PIXELS_START, uint32_t(start));
    put(file, HEADER_SIZE, 40);
    put(file, WIDTH, 3);
    put(file, HEIGHT, 2);
    put(file, PLANES, 1, 2);
    put(file, BITS, uint32_t(bits), 2);
    for (uint32_t i = 0; i < 6; ++i) {  // each pixel
        const size_t at = start + i / 3 * pitch + i % 3 * size_t(bits / 8);
        const uint32_t colour = 0x102030 * i;
        if (bits == 8) put(file, HEADER + 4 * (7 + i), colour);
        put(file, at, bits == 8 ? 7 + i : colour, bits / 8);
    }
    return file;
}

static void save(const char* path, const Bytes& file) {
    FILE* f = fopen(path, "wb");
    ASSERT_TRUE(f);
    fwrite(file.data(), 1, file.size(), f);
    fclose(f);
}

// Reads test.bmp into the record and returns its pixels, the top row first.
static std::vector<uint32_t> read(BMT_texture& record) {
    bm_read_bmp_file("test.bmp", BM_KEEP_PIXELS, BM_MAKE_TEXTURE, record);
    EXPECT_EQ(record.width, 3);
    EXPECT_EQ(record.height, 2);
    EXPECT_STREQ(record.path, "test.bmp");
    EXPECT_TRUE(record.texture);
    return {record.pixels, record.pixels + 6};
}

TEST_F(bitmaps, files_of_8_and_24_bits_are_read) {
    const std::vector<uint32_t> top_first = {0x306090, 0x4080c0, 0x50a0f0, 0, 0x102030, 0x204060};
    BMT_texture& record = bm_textures[200];  // any texture slot
    for (const int bits : {8, 24}) {
        save("test.bmp", make_file(bits));
        EXPECT_EQ(read(record), top_first);
    }
    EXPECT_EQ(bm_find_texture("test.bmp"), 200);
    EXPECT_EQ(bm_find_texture("other.bmp"), -1);
    EXPECT_EQ(bm_texture_count, 201);

    Bytes turned = make_file(24);
    put(turned, HEIGHT, uint32_t(-2));  // a negative height: the top row comes first in the file
    save("test.bmp", turned);
    EXPECT_EQ(read(record), (std::vector<uint32_t>{0, 0x102030, 0x204060, 0x306090, 0x4080c0, 0x50a0f0}));

    // A file test.col beside the bitmap replaces colours.
    const std::string remaps = "# old, new\n102030 ffffff\n000000 102030\n";
    save("test.col", Bytes(remaps.begin(), remaps.end()));
    EXPECT_EQ(read(record),
              (std::vector<uint32_t>{0x102030, 0xffffff, 0x204060, 0x306090, 0x4080c0, 0x50a0f0}));
}

// Bitmaps of the game itself must be right, so a fault ends the program. Skins can come from players: a
// damaged skin is left out.
TEST_F(bitmaps, a_damaged_file_ends_the_program_with_its_name_unless_it_is_a_skin) {
    const struct {
        const char* message;
        std::function<void(Bytes&)> damage;
    } cases[] = {
        {"test.bmp is no bitmap", [](Bytes& f) { f.clear(); }},
        {"test.bmp is no bitmap", [](Bytes& f) { f[0] = 'X'; }},
        {"test.bmp has a wrong size", [](Bytes& f) { put(f, WIDTH, 0x7fffffff); }},
        {"test.bmp has a wrong size", [](Bytes& f) { put(f, WIDTH, uint32_t(-3)); }},
        {"test.bmp has a wrong size", [](Bytes& f) { put(f, HEIGHT, 0x80000000); }},
        {"test.bmp has a wrong size", [](Bytes& f) { put(f, HEIGHT, 0); }},
        {"test.bmp is cut short", [](Bytes& f) { put(f, WIDTH, 8000), put(f, HEIGHT, 8000); }},
        {"test.bmp is cut short", [](Bytes& f) { f.pop_back(); }},
        {"test.bmp is cut short", [](Bytes& f) { put(f, PIXELS_START, 0xfffffff0); }},
        {"test.bmp is cut short", [](Bytes& f) { put(f, BITS, 8, 2), put(f, HEADER_SIZE, 0xffffffff); }},
        {"test.bmp has neither 8 nor 24 bits", [](Bytes& f) { put(f, BITS, 32, 2); }},
        {"test.bmp has neither 8 nor 24 bits", [](Bytes& f) { put(f, BITS, 0, 2); }},
        {"test.bmp is compressed", [](Bytes& f) { put(f, COMPRESSION, 1); }},
    };
    BMT_texture record = {};
    for (const auto& c : cases) {
        Bytes file = make_file(24);
        c.damage(file);
        save("test.bmp", file);
        EXPECT_EXIT(bm_read_bmp_file("test.bmp", BM_KEEP_PIXELS, BM_NO_TEXTURE, record),
                    testing::ExitedWithCode(1), c.message);
        EXPECT_FALSE(bm_read_skin("test.bmp", BM_KEEP_PIXELS, BM_NO_TEXTURE, record)) << c.message;
        EXPECT_EQ(record.width, 0) << "the record stays as it was";
    }
    remove("test.bmp");
    EXPECT_EXIT(bm_read_bmp_file("test.bmp", BM_KEEP_PIXELS, BM_NO_TEXTURE, record),
                testing::ExitedWithCode(1), "test.bmp");
    save("test.bmp", make_file(24));
    save("test.col", {'r', 'e', 'd', '\n'});
    EXPECT_EXIT(bm_read_bmp_file("test.bmp", BM_KEEP_PIXELS, BM_NO_TEXTURE, record),
                testing::ExitedWithCode(1), "test.col");
}

// Sprites are drawn without the graphics card, so their pixels stay in memory. All other bitmaps get a
// texture.
TEST_F(bitmaps, start_up_loads_all_listed_bitmaps) {
    bm_load_bmp_files();
    for (const BMT_listed_file& f : BM_LISTED_FILES) {
        const BMT_texture& record = bm_textures[f.slot];
        EXPECT_EQ(record.path, std::string("textures/") + f.path);
        EXPECT_EQ(record.pixels != nullptr, f.use == BM_SPRITE) << f.path;
        EXPECT_EQ(record.texture != nullptr, f.use != BM_SPRITE) << f.path;
    }
    EXPECT_TRUE(bm_textures[BM_SHIP_SKIN_SLOT + BM_SHIP_SKINS - 1].texture);
}
