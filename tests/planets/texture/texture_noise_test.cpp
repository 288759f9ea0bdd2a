// The noise from which textures and ground are made, compared with a simple version in this file.
#include "planets/texture/texture_noise.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "base/maths.h"
#include "planets/texture/texture_utility.h"

// ---- simple version of the noise: computes each point on its own, without tables

// Returns a number from -1 to 1 that follows from `n` and the seed.
static float plain_hash(uint32_t n, uint32_t seed) {
    n += seed;
    n = (n << 13) ^ n;
    n = n * (n * n * 15731u + 789221u) + 1376312589u;
    return float(1 - (n & 2147483647) / 1073741824.0);
}

// Interpolates between random values at the corners of the cube in which (x, y, z) lies. Each cube has a
// width of 1. `cosine` makes the transitions smooth.
static float plain_noise(float x, float y, float z, bool cosine, uint32_t seed) {
    const int ix = int(x), iy = int(y), iz = int(z);
    float share[3] = {x - ix, y - iy, z - iz};  // position within the cube, 0 to 1
    for (float& s : share)
        // Rounds the angle to thousandths of a degree, as the game's table of cosines does.
        if (cosine) s = float((1 - cos(MT_PI * int(s * 180000) / 180000)) / 2);
    // Returns the random value at a corner of the cube (dx, dy and dz are 0 or 1). The value follows from the
    // corner's number, x + 32 y + 1,024 z. The numbers end at 32,767 and begin again at 0.
    auto corner = [&](int dx, int dy, int dz) {
        return plain_hash(uint32_t((ix + 32 * iy + 1024 * iz) % 32768 + dx + 32 * dy + 1024 * dz) % 32768,
                          seed);
    };
    float along_x[2][2], along_y[2];
    for (int dz = 0; dz < 2; ++dz) {
        for (int dy = 0; dy < 2; ++dy) {
            const float a = corner(0, dy, dz), b = corner(1, dy, dz);
            along_x[dz][dy] = a + share[0] * (b - a);
        }
        along_y[dz] = along_x[dz][0] + share[1] * (along_x[dz][1] - along_x[dz][0]);
    }
    return along_y[0] + share[2] * (along_y[1] - along_y[0]);
}

// Adds octaves of noise, each finer and weaker than the previous one, and moves the sum into 0 to 1.
static float plain_sum(float x, float y, float z, const TXT_generator& g) {
    float sum = 0, f = g.working_frequency, a = g.amplitude;
    for (uint32_t i = 0; i < g.octaves; ++i) {
        sum = sum + a * plain_noise(x * f, y * f, z * f, g.cosine, g.seed);
        f = f * g.lacunarity;
        a = a * g.persistence;
    }
    return sum < -1 ? 0 : sum > 1 ? 1 : 0.5f * sum + 0.5f;
}

// The game computes noise for a whole row of points at a time, which is faster, but must not change a
// single bit.
TEST(texture_noise, a_row_of_noise_equals_the_simple_version_bit_for_bit) {
    mt_init_tables();
    txpe_init();
    static TXT_generator g;
    static TXT_noise_table table;
    g.working_frequency = 2.048f;
    g.amplitude = 1;
    g.octaves = 7;
    g.persistence = 0.52f;
    g.lacunarity = 2.17f;
    g.norm_clamp = 1;
    constexpr int COUNT = 333;  // the game computes rows in blocks; the last block isn't full
    constexpr float START = 0;  // the noise is added to this value
    std::vector<float> x(COUNT), y(COUNT), z(COUNT), values(COUNT);
    for (uint32_t cosine : {0u, 1u})         // 1: with smooth transitions
        for (bool same_y : {false, true}) {  // true: all points have the same y
            g.cosine = cosine;
            g.seed = 77 + cosine;
            txpe_fill_noise_table(table, g.seed);
            for (int i = 0; i < COUNT; ++i) {  // points around a cylinder
                x[i] = in_cos_table[i * 1'080] + 1;
                y[i] = same_y ? 1.3f : in_sin_table[i * 777] + 1;
                z[i] = in_sin_table[i * 1'080] + 1;
            }
            txgn_det_fractal_noise_row(COUNT, x.data(), y.data(), z.data(), START, g, table, values.data());
            for (int i = 0; i < COUNT; ++i) {
                EXPECT_EQ(values[i], plain_sum(x[i], y[i], z[i], g)) << i;
                EXPECT_EQ(values[i], txgn_det_fractal_noise(x[i], y[i], z[i], START, g, table)) << i;
            }
        }
}

TEST(texture_noise, the_voronoi_hash_has_its_known_value) {
    EXPECT_NEAR(txgn_voronoi_hash(0, 0), -0.28179, 0.00001);
}

// Three flags bring the noise into the range from 0 to 1. CLAMP turns negative values into 0, MIRROR makes
// them positive, and SPREAD turns -1 into 0 and 0 into 0.5. All three turn values above 1 into 1, unless RAW
// is set. LINES is applied before these flags: it takes the sine of the noise, which makes lines in the
// picture. THIN makes these lines thinner.
TEST(texture_noise, flags_change_the_range_of_the_noise) {
    mt_init_tables();
    enum { NONE, CLAMP = 1, MIRROR = 2, SPREAD = 4, LINES = 8, THIN = 16, RAW = 32 };
    const struct {
        int flags;
        float sum, value;  // the noise before and after the flags have changed it
    } cases[] = {
        {NONE, -3, -3},
        {CLAMP, -0.2f, 0},
        {CLAMP, 1.5f, 1},
        {CLAMP | RAW, 1.5f, 1.5f},
        {MIRROR, -0.2f, 0.2f},
        {MIRROR, -3, 1},
        {MIRROR | RAW, -3, 3},
        {SPREAD, -1, 0},
        {SPREAD, 0, 0.5f},
        {SPREAD, 1, 1},
        {SPREAD, 3, 1},
        {SPREAD | RAW, 3, 2},
        {SPREAD | RAW, -3, 0},
        {LINES, -0.25f, -0.7071f},
        {LINES | CLAMP, -0.25f, 0},
        {LINES | THIN, -0.25f, 0.5f},
        {CLAMP | SPREAD, -1, 0},
        {CLAMP | SPREAD, 0.5f, 0.5f},
    };
    static TXT_generator g;
    static TXT_noise_table table;
    for (const auto& c : cases) {
        g.octaves = 0;  // no noise is added to c.sum, so only the flags change it
        g.clamp = !!(c.flags & CLAMP);
        g.abs_clamp = !!(c.flags & MIRROR);
        g.norm_clamp = !!(c.flags & SPREAD);
        g.line_count = !!(c.flags & LINES);
        g.thin = !!(c.flags & THIN);
        g.raw_output = !!(c.flags & RAW);
        EXPECT_NEAR(txgn_det_fractal_noise(1, 1, 1, c.sum, g, table), c.value, 0.0001)
            << c.flags << " " << c.sum;
    }
}

// A picture can be repeated without a seam if its noise is the same at position 0 and at its width.
TEST(texture_noise, a_tileable_picture_matches_at_opposite_edges) {
    txpe_init();
    static TXT_generator g;
    constexpr uint32_t EDGE = 64;
    static BMT_texture image;
    image.width = image.height = EDGE;
    g.image = &image;
    g.tileable = g.cosine = 1;
    g.octaves = 3;
    g.amplitude = 1;
    g.persistence = 0.5f;
    g.lacunarity = 2;
    g.working_frequency = 5.0f / EDGE;
    g.voronoi_amplitude = g.voronoi_jitter = 0.3f;
    g.seed = 5;
    mt_seed_random(5);
    txpe_fill_noise_tables_2d(g.seed);
    for (uint32_t i = 0; i < EDGE; ++i) {
        EXPECT_NEAR(txpe_det_fractal_noise_2d(0, float(i), 0, g),
                    txpe_det_fractal_noise_2d(EDGE, float(i), 0, g), 1e-5);
        EXPECT_NEAR(txpe_det_fractal_noise_2d(float(i), 0, 0, g),
                    txpe_det_fractal_noise_2d(float(i), EDGE, 0, g), 1e-5);
        EXPECT_NEAR(txgn_voronoi_2d(0, i, g), txgn_voronoi_2d(EDGE, i, g), 1e-5) << i;
        EXPECT_NEAR(txgn_voronoi_2d(i, 0, g), txgn_voronoi_2d(i, EDGE, g), 1e-5) << i;
    }
}

// Even infinite coordinates, or ones that aren't numbers, must give a value from 0 to 1.
TEST(texture_noise, coordinates_out_of_range_are_safe) {
    mt_init_tables();
    txpe_init();
    static TXT_generator g;
    static TXT_noise_table table;
    txpe_fill_noise_table(table, 1);
    g.octaves = 8;
    g.amplitude = g.cosine = g.clamp = 1;
    g.persistence = 0.5f;
    g.lacunarity = 10;
    g.working_frequency = 100;
    for (float x : {-1e-7f, -5.0f, 1e30f, INFINITY, NAN}) {
        const float v = txgn_det_fractal_noise(x, 1, x, 0, g, table);
        EXPECT_TRUE(v >= 0 && v <= 1) << x;
        float row;
        txgn_det_fractal_noise_row(1, &x, &x, &x, 0, g, table, &row);
        EXPECT_TRUE(row >= 0 && row <= 1) << x;
    }
}
