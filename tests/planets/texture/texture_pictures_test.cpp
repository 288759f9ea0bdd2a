// Painting whole textures from templates, the effects that change a painted picture, and the steps that
// combine the layers of a template.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <vector>

#include "base/maths.h"
#include "base/options.h"
#include "planets/texture/texture_sphere.h"
#include "planets/texture/texture_utility.h"
#include "scenes/patience.h"

using Picture = std::vector<uint32_t>;

// Paints a square texture of this template and returns its pixels.
static Picture paint(const TXT_template& t, int size, int32_t seed) {
    const uint32_t* pixels = txut_generate_temp(t, size, seed, &tx_text_generators[1], tx_blend_steps);
    return Picture(pixels, pixels + size * size);
}

struct texture_pictures : testing::Test {
    static void SetUpTestSuite() {
        mt_init_tables();
        txut_init_painters();
        txut_load_templates();
    }
    // Returns one template of each kind: planet with life, gas giant, atmosphere, nebula and sun.
    std::vector<const TXT_template*> samples() {
        return {tx_life_planet_temp.templates, tx_gas_planet_temp.templates, tx_planet_atmos_temp.templates,
                tx_nebula_temp.templates, tx_sun_temp};
    }
};

TEST_F(texture_pictures, a_seed_always_gives_the_same_texture) {
    for (const TXT_template* t : samples()) {
        const Picture first = paint(*t, 256, 99);
        paint(tx_gas_planet_temp.templates[tx_gas_planet_temp.count - 1], 128, 4);
        mt_random();
        EXPECT_EQ(paint(*t, 256, 99), first) << t->name;
        EXPECT_NE(paint(*t, 256, 100), first) << t->name;
    }
}

// Compares the green of the darkest and the brightest pixel.
TEST_F(texture_pictures, no_template_gives_a_plain_texture) {
    for (const TXT_template_list* list : {&tx_life_planet_temp, &tx_rock_planet_temp, &tx_desert_planet_temp,
                                          &tx_gas_planet_temp, &tx_planet_atmos_temp, &tx_nebula_temp})
        for (int i = 0; i < list->count; ++i) {
            const Picture p = paint(list->templates[i], 128, 1);
            const auto [dark, bright] =
                std::ranges::minmax(p, {}, [](uint32_t pixel) { return pixel >> 8 & 255; });
            EXPECT_GT(int(bright >> 8 & 255) - int(dark >> 8 & 255), 40) << list->templates[i].name;
        }
}

TEST_F(texture_pictures, if_no_step_uses_a_layer_the_first_layer_is_painted) {
    static TXT_template first, none;
    first = none = tx_life_planet_temp.templates[0];
    for (int s = 0; s < TX_STEPS; ++s) first.steps[s] = none.steps[s] = {};
    first.steps[0].uses_layer[0] = 1;
    const Picture expected = paint(first, 128, 5);
    paint(tx_gas_planet_temp.templates[0], 128, 4);
    EXPECT_EQ(paint(none, 128, 5), expected);
}

TEST_F(texture_pictures, small_and_large_textures_show_the_same_continents) {
    const TXT_template& t = tx_life_planet_temp.templates[0];
    const Picture small = paint(t, 256, 7), large = paint(t, 1'024, 7);
    // The outer columns are left out: there the left and the right edge are blended into each other.
    for (int y = 0; y < 256; ++y)
        for (int x = 1; x < 255; ++x)
            ASSERT_EQ(small[y * 256 + x], large[y * 4 * 1'024 + x * 4]) << x << " " << y;
}

TEST_F(texture_pictures, left_and_right_edge_meet_and_the_pole_has_one_colour) {
    constexpr int EDGE = 256;
    for (const TXT_template* t : samples()) {
        const Picture p = paint(*t, EDGE, 3);
        for (int y = 0; y < EDGE; ++y) EXPECT_EQ(p[y * EDGE], p[y * EDGE + EDGE - 1]) << t->name << " " << y;
    }
    const Picture p = paint(tx_life_planet_temp.templates[0], EDGE, 3);
    EXPECT_EQ(std::count(p.begin(), p.begin() + EDGE, p[0]), EDGE);
}

// The larger texture of a near planet is painted a few rows in each frame.
TEST_F(texture_pictures, a_texture_painted_in_slices_equals_one_painted_at_once) {
    constexpr int EDGE = 512;
    static TXT_generator g;
    static TXT_noise_table table;
    static Picture pixels(EDGE * EDGE);
    static BMT_texture image = {
        .width = EDGE, .height = EDGE, .flags = 0, .pixels = pixels.data(), .path = "", .texture = nullptr};
    g.image = &image;
    for (const TXT_template_list* list : {&tx_life_planet_temp, &tx_desert_planet_temp, &tx_rock_planet_temp})
        for (int i = 0; i < list->count; ++i) {
            const TXT_template& t = list->templates[i];
            const Picture whole = paint(t, EDGE, 1'234'567 + i);
            txut_set_temp_generator(t, 1'234'567 + i, g, table);
            uint32_t row = 0;
            int slices = 1;
            constexpr uint32_t PIXELS = 5'000;  // for each slice; the game rounds them up to 10 rows of 512
            while (slices < 100 && !txpe_sphere_perlin_noise_ts(g, table, row, PIXELS)) ++slices;
            EXPECT_EQ(slices, 52);  // the last slice has two rows
            // `whole` was painted in one go, and `pixels` in slices. The first and the last column are left
            // out, because in `whole` they are blended into each other.
            for (int y = 0; y < EDGE; ++y)
                ASSERT_TRUE(
                    std::equal(&whole[y * EDGE + 1], &whole[(y + 1) * EDGE - 1], &pixels[y * EDGE + 1]))
                    << t.name << " row " << y;
        }
}

TEST_F(texture_pictures, textures_can_be_larger_than_those_of_the_designer) {
    op_video_options.designer_edge = 512;
    for (const TXT_template* t : samples()) paint(*t, TX_LARGEST_EDGE, 1);  // must not crash
    EXPECT_EQ(tx_text_generators[1].image->width, 512);
}

// In the texture designer, players edit the layers of a template in tx_text_generators. The game uses the
// same records to paint other textures, and must restore them.
TEST_F(texture_pictures, painting_a_texture_leaves_the_texture_designers_work_alone) {
    TXT_generator& g = tx_text_generators[2];
    g.frequency = 0.033f;
    g.octaves = 5;
    tx_blend_steps[1].uses_layer[2] = 1;
    static TXT_generator before;
    before = g;
    paint(tx_gas_planet_temp.templates[0], 256, 8);
    EXPECT_EQ(g.frequency, before.frequency);
    EXPECT_EQ(g.octaves, before.octaves);
    EXPECT_TRUE(std::equal(g.palette, g.palette + TX_PALETTE, before.palette));
    EXPECT_EQ(tx_blend_steps[1].uses_layer[2], 1u);
    EXPECT_EQ(g.image->width, op_video_options.designer_edge);
}

// Overwrites three random fields in each of 600 good templates. Every template that still passes the check
// must be paintable, at three different sizes.
TEST_F(texture_pictures, damaged_templates_that_pass_the_check_can_be_painted) {
    mt_reseed(1);
    int painted = 0;
    for (int i = 0; i < 600; ++i) {
        TXT_template t = *samples()[size_t(i) % 5];
        uint32_t* words = reinterpret_cast<uint32_t*>(&t.layers[i % 2]);
        constexpr size_t SETTINGS = offsetof(TXT_layer, reserved) / sizeof(uint32_t);
        for (int k = 0; k < 3; ++k) {
            uint32_t& word = words[size_t(mt_random()) % SETTINGS];
            const float number = float(mt_random() % 1'000) / 500;
            switch (mt_random() % 3) {
                case 0: word = uint32_t(mt_random() % 600); break;   // a small whole number
                case 1: memcpy(&word, &number, sizeof word); break;  // a fraction from 0 to 2
                default: word = uint32_t(mt_random()) * 2;           // random bits
            }
        }
        if (!txut_check_template(t)) continue;
        ++painted;
        // Painting reseeds the random generator, which this test uses as well.
        const MTT_random_state random = mt_save_random_state();
        paint(t, 32 << i % 3, i);
        mt_restore_random_state(random);
    }
    EXPECT_GT(painted, 100);
}

// ---- colours, steps and effects

// A palette of 10,000 colours is computed from "bands": colours with a position from 0 to 1. Inserting a band
// returns its index, or -1 if there is no room or the position isn't between 0 and 1. Deleting returns 0, or
// -1 for the first and the last band, which must stay.
TEST_F(texture_pictures, colours_blend_between_neighbouring_colour_bands) {
    static TXT_generator g;
    txgn_init_bands(g, 0, 0, 0, 255, 255, 255);  // from black to white
    const struct {
        int entry;  // index in the palette
        uint32_t grey;
    } cases[] = {{0, 0}, {5'000, 127}, {9'999, 254}};  // the palette ends just before white
    for (const auto& c : cases) EXPECT_EQ(g.palette[c.entry], c.grey * 0x010101) << c.entry;

    EXPECT_EQ(txgn_insert_band(g, 0, 1, 2, 3), -1);
    EXPECT_EQ(txgn_insert_band(g, 1, 1, 2, 3), -1);
    EXPECT_EQ(txgn_insert_band(g, 0.5f, 10, 20, 30), 1);
    EXPECT_EQ(txgn_insert_band(g, 0.5f, 40, 50, 60), 2);  // after the band at the same position
    EXPECT_EQ(g.palette[5'000], 40u << 16 | 50 << 8 | 60);
    EXPECT_EQ(txgn_delete_band(g, 0), -1);
    EXPECT_EQ(txgn_delete_band(g, 3), -1);
    EXPECT_EQ(txgn_delete_band(g, 1), 0);
    EXPECT_EQ(g.bands[1].red, 40);
    scene_repeat_until([&] { return txgn_insert_band(g, 0.7f, 0, 0, 0) == -1; });
    EXPECT_EQ(g.band_count, 39u) << "the greatest number of bands";
}

// Each effect changes the red, green and blue of a pixel separately. Smoothing and threshold have a lower and
// an upper limit: values below the lower limit become 0, and values above the upper limit 255.
TEST_F(texture_pictures, smoothing_threshold_and_wrap_change_each_colour) {
    const struct {
        void (*change)(TXT_generator&);
        float low, high;         // lower and upper limit, as shares of 255
        uint32_t before, after;  // colour of the pixel before and after the effect
    } cases[] = {
        // Between the limits, smoothing lets the values rise from 0 to 255 in an S-shaped curve.
        {txut_smooth_step_image, 0.5f, 0.5f, 0x7f80ff, 0x00ffff},
        {txut_smooth_step_image, 0.2f, 0.8f, 0x3366cc, 0x0042ff},  // as bytes, 0.2 is 0x33 and 0.8 is 0xcc
        // The threshold leaves values between the limits as they are.
        {txut_threshold_image, 0.2f, 0.8f, 0x3332cc, 0x3300cc},  // red and blue are exactly at the limits
        {txut_threshold_image, 0.2f, 0.8f, 0x0080cd, 0x0080ff},
        // Wrapping turns 255 into 0, and leaves other values as they are.
        {txut_wrap_image_colours, 0, 0, 0xff80fe, 0x0080fe},
    };
    static TXT_generator g;
    static uint32_t pixel;
    static BMT_texture image = {
        .width = 1, .height = 1, .flags = 0, .pixels = &pixel, .path = "", .texture = nullptr};
    g.image = &image;
    for (const auto& c : cases) {
        pixel = c.before;
        g.low_step = c.low;
        g.high_step = c.high;
        c.change(g);
        EXPECT_EQ(pixel, c.after) << std::hex << pixel;
    }
}

// Two effects change only a part of the picture: its edges fade to another colour, and a vortex twists a
// small area. To see how far the fading reaches, the test paints a white picture whose edges fade to a colour
// without red, and looks at the red of single pixels.
TEST_F(texture_pictures, fading_and_vortices_cover_the_right_parts) {
    constexpr int EDGE = 128, HALF = EDGE / 2;
    TXT_template t;
    txut_make_plain_template(t, "plain", 0xffffff, 0xffffff);
    TXT_settings& s = t.layers[0].settings;
    t.layers[0].width = t.layers[0].height = EDGE;
    // The edges fade to the first colour of the gradient. In the rest of the picture, this colour must not
    // appear. So it has only a tiny part of the gradient.
    t.layers[0].bands[0].red = 0;
    t.layers[0].bands[1].position = 0.0001f;
    t.layers[0].bands[2] = {.position = 1, .red = 255, .blue = 255, .green = 255};
    s.band_count = 3;
    s.amplitude = 0.1f;
    s.fade = 1;
    // The picture is the map of a sphere, which fades towards the poles, its upper and lower edge. There are
    // 64 rows from an edge to the middle. The fade begins in row 22 (0.35 x 64), and towards the edge it is
    // complete in row 12 (0.2 x 64).
    Picture p = paint(t, EDGE, 1);
    const auto red = [&p](int row, int column) { return p[row * EDGE + column] >> 16; };
    EXPECT_EQ(red(0, HALF), 0u);
    EXPECT_EQ(red(12, HALF), 0u);
    EXPECT_EQ(red(17, HALF), 127u);
    EXPECT_EQ(red(22, HALF), 255u);
    EXPECT_EQ(red(EDGE - 22, HALF), 255u);
    EXPECT_EQ(red(EDGE - 17, HALF), 127u);

    s.sphere = 0;
    s.centred = 1;
    // With these settings, the picture is flat and fades towards a round rim, 64 pixels from its middle. The
    // fade begins 41 pixels from the middle (0.65 x 64) and is complete at 58 pixels (0.9 x 64).
    p = paint(t, EDGE, 1);
    EXPECT_EQ(red(HALF, HALF + 41), 255u);
    EXPECT_NEAR(red(HALF, HALF + 50), 128, 8);
    EXPECT_EQ(red(HALF, HALF + 58), 0u);
    EXPECT_EQ(red(0, 0), 0u);

    // Without streaks and storms, the south of a gas giant is a mirror image of the north.
    TXT_template giant = tx_gas_planet_temp.templates[0];
    TXT_settings& bands = giant.layers[0].settings;
    bands.streak_blend = bands.spot_size = 0;
    p = paint(giant, EDGE, 1);
    for (int row = 0; row < HALF; ++row) EXPECT_EQ(p[row * EDGE], p[(EDGE - 1 - row) * EDGE]);
    const Picture calm = p;
    bands.large_vortex = 1;
    for (uint32_t size : {5u, 40u}) {  // 5 pixels are too few for a vortex
        bands.vortex_size = size * 512 / EDGE;
        EXPECT_EQ(paint(giant, EDGE, 1) == calm, size == 5) << size;
    }
}

// A template has four layers, which are combined in up to three steps. A step first combines two layers (MIX
// or MULTIPLY). Then the new picture replaces the result of the previous steps (COPY_INTO), or is combined
// with it (MIX_INTO or MULTIPLY_INTO). Here the layers are plain grey.
TEST_F(texture_pictures, steps_blend_layers) {
    enum { MIX = 1, MULTIPLY = 2, COPY_INTO = 4, MIX_INTO = 8, MULTIPLY_INTO = 16 };
    struct Step {
        const char* layers;  // numbers of the layers that the step uses
        int flags;
    };
    constexpr uint32_t GREY_1 = 51, GREY_2 = 102, GREY_3 = 153, GREY_4 = 204;  // brightness of layers 1 to 4
    const struct {
        Step steps[TX_STEPS];
        uint32_t grey;  // expected brightness
    } cases[] = {
        {{{"2", 0}, {"", 0}, {"", 0}}, GREY_2},           // a single layer is painted as it is
        {{{"2", COPY_INTO}, {"2", 0}, {"", 0}}, GREY_2},  // a second step without flags changes nothing
        {{{"23", MULTIPLY | COPY_INTO}, {"", 0}, {"", 0}}, GREY_2 * GREY_3 / 255},
        // The step only uses the last two of the layers 1, 2 and 3.
        {{{"123", MULTIPLY | COPY_INTO}, {"", 0}, {"", 0}}, GREY_2 * GREY_3 / 255},
        {{{"4", COPY_INTO}, {"1", MULTIPLY_INTO}, {"", 0}}, GREY_4 * GREY_1 / 255},
        // Two layers without MIX or MULTIPLY give black.
        {{{"23", COPY_INTO}, {"", 0}, {"", 0}}, 0},
        // When pictures are mixed, the brighter the first one is, the more it covers: layer 2 covers 40 %.
        {{{"23", MIX | COPY_INTO}, {"", 0}, {"", 0}}, (40 * GREY_2 + 60 * GREY_3) / 100},
        // Layer 1 is darker, and covers only 20 %.
        {{{"4", COPY_INTO}, {"1", MIX_INTO}, {"", 0}}, (20 * GREY_1 + 80 * GREY_4) / 100},
    };
    TXT_template t;
    txut_make_plain_template(t, "grey", 0, 0);
    for (int i = 0; i < TX_LAYERS; ++i)
        for (TXT_colour_band& band : t.layers[i].bands)
            band.red = band.green = band.blue = 51.0f * float(i + 1);
    for (const auto& c : cases) {
        for (int i = 0; i < TX_STEPS; ++i) {
            TXT_blend& step = t.steps[i] = {};
            for (const char* l = c.steps[i].layers; *l; ++l) step.uses_layer[*l - '1'] = 1;
            step.mix = !!(c.steps[i].flags & MIX);
            step.multiply = !!(c.steps[i].flags & MULTIPLY);
            step.copy_into = !!(c.steps[i].flags & COPY_INTO);
            step.mix_into = !!(c.steps[i].flags & MIX_INTO);
            step.multiply_into = !!(c.steps[i].flags & MULTIPLY_INTO);
        }
        const Picture p = paint(t, 64, 1);
        EXPECT_EQ(p[1'000], c.grey * 0x010101) << c.steps[0].layers << " " << c.steps[0].flags;
    }
}

// A square picture, which is white at first, and the generator that paints triangles into it. The corners of
// a triangle have values from 0 (painted black) to 1 (painted red).
struct Triangle_picture {
    static constexpr int EDGE = 64;
    static constexpr uint32_t WHITE = 0xffffff;
    // Colour of a corner with the value 1: slightly darker than the generator's red, which is 250
    static constexpr uint32_t BRIGHTEST = 247 << 16;
    Picture pixels = Picture(EDGE * EDGE, WHITE);
    BMT_texture image = {
        .width = EDGE, .height = EDGE, .flags = 0, .pixels = pixels.data(), .path = "", .texture = nullptr};
    static inline TXT_generator generator;
    Triangle_picture() {
        generator.image = &image;
        txgn_init_bands(generator, 0, 0, 0, 250, 0, 0);  // colours from black to red (250, 0, 0)
    }
    uint32_t at(int x, int y) const { return pixels[y * EDGE + x]; }
};

// txgn_fill_triangle paints a pyramid as seen from above: the first point is its top, the other three are the
// corners of its base. A point consists of x, y and a value from 0 to 1, which becomes a colour.
TEST_F(texture_pictures, a_triangle_blends_the_values_of_its_corners) {
    Triangle_picture picture;
    const TXT_corner points[] = {{30, 20, 1}, {10, 40, 0.2f}, {50, 40, 0.2f}, {30, 5, 0.2f}};
    txgn_fill_triangle(picture.generator, points);
    EXPECT_EQ(picture.at(30, 20), picture.BRIGHTEST);
    EXPECT_EQ(picture.at(10, 40) >> 16, 49u);       // 0.2 x the gradient's red (250), less a rounding error
    EXPECT_NEAR(picture.at(30, 30) >> 16, 150, 5);  // halfway from the top to the base: 0.6 x 250
    EXPECT_EQ(picture.at(5, 39), picture.WHITE) << "outside the triangles";
    EXPECT_EQ(picture.at(30, 4), picture.WHITE) << "outside the triangles";
}

TEST_F(texture_pictures, a_triangle_is_cut_off_at_the_edge_of_the_picture) {
    Triangle_picture picture;
    const TXT_corner over_the_right_edge[] = {{60, 20, 1}, {50, 40, 1}, {70, 40, 1}, {60, 5, 1}};
    txgn_fill_triangle(picture.generator, over_the_right_edge);
    EXPECT_EQ(picture.at(63, 30), picture.BRIGHTEST);
    EXPECT_EQ(picture.at(0, 31), picture.WHITE) << "in memory, this pixel follows the end of row 30";
}

TEST_F(texture_pictures, a_triangle_with_all_corners_on_one_line_paints_nothing) {
    Triangle_picture picture;
    const TXT_corner flat[] = {{30, 20, 1}, {10, 20, 1}, {50, 20, 1}, {40, 20, 1}};
    txgn_fill_triangle(picture.generator, flat);
    EXPECT_EQ(std::ranges::count(picture.pixels, picture.WHITE), std::ssize(picture.pixels));
}
