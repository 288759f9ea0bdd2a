// Older functions that the game doesn't use: they compute noise, and paint textures of planets.
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "planets/older/gradient_painters.h"
#include "planets/older/plain_noise.h"
#include "planets/texture/texture_sphere.h"
#include "scenes/patience.h"
#include "support/bodies.h"

// Each test has a generator with two octaves of noise.
struct older_painters : testing::Test {
    static void SetUpTestSuite() { start_bodies(); }
    TXT_generator g{};
    void SetUp() override {
        g.seed = 7;
        g.octaves = 2;
        g.working_frequency = 0.25f;
        g.amplitude = 1;
        g.persistence = 0.5f;
        g.lacunarity = 2;
    }
};

TEST_F(older_painters, plain_noise_has_its_known_values) {
    constexpr double CLOSE = 1e-5;
    EXPECT_NEAR(txgn_noise_2d(1, 2, 1, g), 0.78136, CLOSE);
    EXPECT_NEAR(txgn_noise_3d(1, 2, 3, g), -0.70887, CLOSE);
    EXPECT_NEAR(txgn_smooth_noise_2d(1, 2, 1, g), 0.08317, CLOSE);
    EXPECT_NEAR(txgn_smooth_noise_3d(1, 2, 3, g), -0.20153, CLOSE);
    EXPECT_NEAR(txgn_octave_noise_2d(5, 10, g), 0.74888, CLOSE);
}

// Paints the picture of a planet twice. The fast painter computes whole rows, and here paints all of them in
// one call. The slow painter computes each pixel separately, and here paints two rows in each call.
TEST_F(older_painters, the_slow_painter_gives_the_same_pixels_even_in_small_slices) {
    constexpr int EDGE = 64;
    static TXT_noise_table table;
    txpe_fill_noise_table(table, g.seed);
    txgn_init_bands(g, 10, 30, 90, 255, 240, 200);  // from dark blue to a pale yellow
    txgn_make_palette(g);
    g.working_frequency = 4;
    g.norm_clamp = 1;
    TXT_sphere_map map;
    map.turn_about_y = 30'000;  // thousandths of a degree
    map.turn_about_z = 70'000;
    // Paints the picture with this painter and returns its pixels. Each call of the painter paints
    // `pixels_per_call` pixels, rounded up to whole rows.
    const auto paint = [&](decltype(txpe_sphere_perlin_noise_ts) painter, uint32_t pixels_per_call) {
        std::vector<uint32_t> pixels(EDGE * EDGE);
        BMT_texture image = {EDGE, EDGE, 0, pixels.data(), "", nullptr};
        g.image = &image;
        uint32_t row = 0;
        scene_repeat_until([&] { return painter(g, table, row, pixels_per_call, map); });  // true: finished
        g.image = nullptr;
        return pixels;
    };
    const std::vector<uint32_t> fast = paint(txpe_sphere_perlin_noise_ts, EDGE * EDGE);
    EXPECT_NE(std::ranges::min(fast), std::ranges::max(fast)) << "the picture has a single colour";
    EXPECT_TRUE(paint(txpe_sphere_perlin_pixels_ts, 2 * EDGE) == fast);
}

// Paints gradients and random pixels that reach beyond the edges of the buffer. The buffer is the middle
// third of the memory; the other two thirds must stay as they were.
TEST_F(older_painters, gradients_stay_inside_their_buffer) {
    constexpr int SIZE = PLTX_EDGE * PLTX_EDGE;
    constexpr uint32_t GUARD = 0xdeadbeef;
    std::vector<uint32_t> memory(3 * SIZE, GUARD);
    const PLTXT_buffer buffer(&memory[SIZE], SIZE);
    for (int32_t seed = 0; seed < 1'000; ++seed) {
        // Paints a whole gas planet, which consists of many gradients.
        if (seed % 20 == 0) pltx_paint_gas_planet(buffer, seed);
        const int x = mt_random() % 400 - 50, y = mt_random() % 400 - 50, height = mt_random() % 800 - 400;
        constexpr int WIDTH = 9, COLOUR = 1, REACH = 60, COUNT = 20;
        pltx_paint_block_gradient(buffer, PLTX_NO_COLOUR, PLTX_NO_COLOUR, x, y, WIDTH, height);
        pltx_scatter_pixels(buffer, COLOUR, x, y, REACH, COUNT);
    }
    EXPECT_EQ(std::ranges::count(memory, GUARD), 2 * SIZE);
}

TEST_F(older_painters, colours_can_be_converted_to_16_bits) {
    constexpr int SIZE = PLTX_EDGE * PLTX_EDGE;
    std::vector<uint32_t> pixels(SIZE, 0x00ff00);
    std::vector<uint16_t> small(SIZE);
    pltx_convert_to_16_bits(PLTXT_buffer(pixels.data(), SIZE), small.data());
    EXPECT_EQ(small[0], 0x07c0) << "pure green: all five bits of green are set";
}
