// Solid 3D letters, and the words that are made of them: the game's title and GAME OVER.
#include <algorithm>
#include <cstring>

#include "device/picture/bmp.h"
#include "device/picture/init_screen.h"
#include "device/picture/shader_lib.h"
#include "mesh/poly_def.h"
#include "mesh/sys_design_alphabet.h"
#include "render/sys_design_alphabet_words.h"
#include "screens/screen_introduction.h"
#include "support/picture.h"
#include "ui/win.h"

struct alphabet : Picture {
    static void SetUpTestSuite() {
        open(1280, 1024);
        mt_init_tables();
        in_create_poly_defs();
        bm_load_bmp_files();
        wn_init();
    }
    void SetUp() override {
        resize(1280, 1024);
        in_free_poly_defs();
        sdal_init_alphabet();
    }
    static void resize(int width, int height) {
        open(width, height);
        in_set_screen_layout();
    }
    static const INT_d3d_poly_def* model(char character) {
        return sp_find_model(sdal_letter_table[uint8_t(character)]);
    }
};

// Compares each letter's model with known numbers. There are no models for q, w and x.
TEST_F(alphabet, every_letter_has_its_known_shape) {
    const struct {
        char letter;
        int vertices, indices;
        double width;
    } letters[] = {
        {'a', 99, 345, 19.38},   {'b', 162, 597, 20.043},  {'c', 94, 354, 14.9329},  {'d', 100, 366, 20.043},
        {'e', 162, 570, 19.074}, {'f', 124, 435, 19.074},  {'g', 132, 489, 18.3559}, {'h', 129, 450, 23.664},
        {'i', 43, 150, 8.16},    {'j', 94, 342, 16.5033},  {'k', 119, 420, 20.604},  {'l', 81, 285, 19.074},
        {'m', 157, 555, 26.52},  {'n', 119, 420, 23.664},  {'o', 111, 432, 17.136},  {'p', 105, 381, 18.717},
        {'r', 143, 516, 22.389}, {'s', 163, 618, 16.8494}, {'t', 81, 285, 17.34},    {'u', 133, 486, 21.624},
        {'v', 81, 285, 20.4},    {'y', 119, 420, 20.4},    {'z', 119, 420, 17.952},  {'\'', 5, 15, 3.06},
    };
    for (const auto& l : letters) {
        const INT_d3d_poly_def* m = model(l.letter);
        ASSERT_TRUE(m) << l.letter;
        EXPECT_EQ(m->vertex_count, l.vertices) << l.letter;
        EXPECT_EQ(m->index_count, l.indices) << l.letter;
        EXPECT_NEAR(m->radius, l.width, 1e-4) << l.letter;  // models of letters store their width in `radius`
        const auto [left, right] =
            std::minmax_element(m->vertices, m->vertices + m->vertex_count,
                                [](const D3DT_vertex& a, const D3DT_vertex& b) { return a.x < b.x; });
        EXPECT_LE(std::max(-left->x, right->x), m->radius / 2) << l.letter;
    }
    EXPECT_EQ(std::count_if(sdal_letter_table, sdal_letter_table + SDAL_CHARACTERS,
                            [](uint16_t row) { return row != INT_NO_MODEL; }),
              int(std::size(letters)));
}

// The rows of the Poly Table up to 50 are never used for letters.
TEST_F(alphabet, if_the_poly_table_has_two_free_rows_only_two_letters_are_drawn) {
    static INT_d3d_poly_def other;
    in_free_poly_defs();
    for (int row = 53; row < INT_POLY_TABLE_ROWS; ++row) in_poly_table[row].poly_def = &other;
    sdal_init_alphabet();
    EXPECT_TRUE(model('a') && model('b'));
    EXPECT_FALSE(model('c'));
    sdal_draw_word("abc", 0, 0, 80);  // must not crash
}

// Fills the pool of the smallest models, to which the letter a belongs. Larger models have other pools.
TEST_F(alphabet, if_the_pool_of_small_models_is_full_only_letters_with_small_models_are_missing) {
    in_free_poly_defs();
    for (int i = 0; i < in_poly_classes[1].records; ++i) in_poly_defs[1][i].vertex_count = 1;
    sdal_init_alphabet();
    EXPECT_TRUE(model('b')) << "a larger model";
    EXPECT_FALSE(model('a'));

    // The letter a has no model now. When another model enters the Poly Table, the letter must not show it.
    static INT_d3d_poly_def other;
    const uint16_t next_row = sp_find_free_poly_def_table();
    in_poly_table[next_row].poly_def = &other;
    EXPECT_FALSE(model('a'));
}

// sdal_layout_word computes the position of each letter's middle and returns the number of characters. The
// `radius` of a letter's model is the width of the letter.
TEST_F(alphabet, words_are_centred_and_their_letters_touch) {
    constexpr double X = 3, Y = -12;  // the middle of the word
    MTT_vector positions[SDAL_LONGEST_WORD];
    for (const char* word : {"game", "over"}) {
        ASSERT_EQ(sdal_layout_word(word, positions, X, Y), 4);
        double left = positions[0].x - model(word[0])->radius / 2;  // the left edge of each letter in turn
        const double right = positions[3].x + model(word[3])->radius / 2;
        EXPECT_NEAR((left + right) / 2, X, 1e-5) << word;
        for (int i = 0; i < 4; ++i) {
            EXPECT_NEAR(positions[i].x, left + model(word[i])->radius / 2, 1e-5) << word << i;
            EXPECT_EQ(positions[i].y, Y) << word;
            left += model(word[i])->radius;
        }
    }
    // There is no model for Q. An i is 8.16 wide, a space 7.
    ASSERT_EQ(sdal_layout_word("iQ i", positions, 0, 0), 4);
    EXPECT_NEAR(positions[3].x - positions[0].x, 8.16 + 7, 1e-5)
        << "a space takes up room, a character without a model doesn't";

    const std::string longest(SDAL_LONGEST_WORD, 'i'), too_long(SDAL_LONGEST_WORD + 1, 'i');
    EXPECT_EQ(sdal_layout_word(longest.c_str(), positions, 0, 0), SDAL_LONGEST_WORD);
    EXPECT_EQ(sdal_layout_word(too_long.c_str(), positions, 0, 0), 0);
}

namespace {
// The size of the words in the picture, and where their middle is from left to right. All in pixels.
struct Extent {
    double width, height, middle;
};
}  // namespace
// Returns the extent of the large words in the picture: the smallest rectangle with all pixels that aren't
// (nearly) black. Leaves out the top and bottom of the picture, where the game writes small text.
static Extent det_extent() {
    // A pixel has at least one of these bits if its red, green or blue is 32 or more.
    constexpr uint32_t BRIGHT = 0xe0e0e0;
    std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
    int left = d3d_screen_width, right = 0, top = d3d_screen_height, bottom = 0;
    const int first_row = 40, end_row = d3d_screen_height * 78 / 100;  // the part without small text
    for (int y = first_row; y < end_row; ++y)
        for (int x = 0; x < d3d_screen_width; ++x) {
            if (!(pixels[size_t(y * d3d_screen_width + x)] & BRIGHT)) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        }
    return {double(right - left), double(bottom - top), double(left + right) / 2};
}

// The words "game over" come closer. At first the picture shows 1,280 world units from top to bottom, at the
// end only 80. So the words must become 16 times as large.
TEST_F(alphabet, game_over_grows_to_sixteen_times_its_size) {
    const auto draw = [](float units_in_half_height) {
        d3d_clear_picture(0);
        constexpr MTT_vector LIGHT = {0, 0, -30};
        sdal_prepare_scene(LIGHT);
        sdal_draw_game_over(units_in_half_height);
        return det_extent();
    };
    const Extent far = draw(1'280 / 2), near = draw(80 / 2);
    EXPECT_NEAR(near.width / 16, far.width, 2);
    EXPECT_NEAR(near.height / 16, far.height, 2);
    EXPECT_NEAR(far.middle, 1280 / 2, 1);
}

// Draws the title in pictures of three sizes. Its height must always be 0.58 times that of the picture, and
// its width 1.026 times the picture's height. The drawing must leave the view port as it was.
TEST_F(alphabet, the_title_fills_the_same_share_of_every_picture_size) {
    for (const auto& [width, height] : {std::pair{1280, 1024}, {800, 600}, {1920, 1080}}) {
        resize(width, height);
        const D3DT_states before = d3d_states();
        sc_draw_initial_view();
        EXPECT_EQ(memcmp(&d3d_states().view_port, &before.view_port, sizeof before.view_port), 0);
        const Extent title = det_extent();
        EXPECT_NEAR(title.height / height, 0.58, 0.01) << width;
        EXPECT_NEAR(title.width / height, 1.026, 0.005) << width;
        EXPECT_NEAR(title.middle, width / 2, 3) << width;
    }
}

// Despite its name, sdal_draw_letter draws the game's title. Besides the usual title there are two that no
// screen uses: one is drawn by shaders and must look the same, the other stands in a single row.
TEST_F(alphabet, the_unused_titles_can_still_be_drawn) {
    sh_load_shaders();
    std::vector<uint32_t> plain, shaded;
    sdal_draw_letter();
    d3d_read_picture(plain);
    sdal_draw_letter(SDAL_SHADER_TITLE);
    d3d_read_picture(shaded);
    EXPECT_FALSE(d3d_states().vertex_shader || d3d_states().pixel_shader) << "no shader stays set";
    double difference = 0;  // sum of the differences in red, green and blue
    for (size_t i = 0; i < plain.size(); ++i)
        for (const int shift : {0, 8, 16})
            difference += abs(int(plain[i] >> shift & 255) - int(shaded[i] >> shift & 255));
    EXPECT_LT(difference / double(3 * plain.size()), 0.2);

    sdal_draw_letter(SDAL_LINE_TITLE);
    const Extent line = det_extent();
    EXPECT_NEAR(line.width, 1'166, 20);  // nearly as wide as the picture, which has 1,280 pixels
    EXPECT_LT(line.height, 240);         // two rows would be about 590 high
    sh_release_shaders();
}

// The strokes of a letter are shaped like a roof: their two sides slope down from a ridge in the middle.
// Looks at the ridge and the sides of an i.
TEST_F(alphabet, letters_are_bright_on_their_ridge_and_darker_on_their_sides) {
    d3d_clear_picture(0);
    sdal_prepare_scene({0, 0, -30});  // the position of the light
    // Draw the letter at a distance at which the picture, which has 1,024 rows, is 32 units high.
    constexpr float HALF_HEIGHT = 16;  // units of the model
    constexpr int UNIT = 32;           // pixels for each unit
    sdal_draw_word("i", 0, 0, HALF_HEIGHT / in_view_tangent);
    // Returns how bright the letter is at this distance from its middle: the sum of red, green and blue.
    const auto light = [](double x) {
        const uint32_t p = picture_pixel(640 + int(x * UNIT), 512);
        return int(p >> 16 & 255) + int(p >> 8 & 255) + int(p & 255);
    };
    EXPECT_GT(light(0), 600);  // the ridge along the middle of the letter
    for (const int side : {-1, 1}) {
        EXPECT_LT(light(side * 1.3), light(0) / 2) << side;
        EXPECT_GT(light(side * 1.3), 60) << side;
        EXPECT_EQ(light(side * 1.7), 0) << side << ": beside the letter";
    }
}
