#include "planets/texture/texture_generator.h"

#include <algorithm>
#include <cmath>

#include "base/maths.h"
#include "planets/texture/texture_effects_local.h"
#include "planets/texture/texture_noise_local.h"
#include "planets/texture/texture_sphere.h"
#include "planets/texture/texture_utility.h"

// ---- noise and cells

// Returns the height of a pyramid that stands on the picture, from 0 at the edges to 1 in the middle. The
// picture is square, so `row` and `width` may be compared.
static float det_pyramid(int row, int column, int width, int height) {
    const int half_width = width / 2, half_height = height / 2;
    return float(double((half_width - abs(row - half_width)) * (half_height - abs(column - half_height))) /
                 (double(half_width) * half_height));
}

static void fill_flat_noise(TXT_generator& g, double line_step) {
    txpe_fill_noise_tables_2d(g.seed);
    const int width = g.image->width, height = g.image->height;
    uint32_t* pixel = g.image->pixels;
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            // `start` is added to the noise: it brightens the middle of a centred picture, and makes the wavy
            // lines of all others.
            const float start = g.centred ? det_pyramid(row, column, width, height) : float(row * line_step);
            *pixel++ = txgn_det_colour(g, txpe_det_fractal_noise_2d(float(row), float(column), start, g));
        }
}

static void txpe_fill_noise(TXT_generator& g) {
    const double line_step = txgn_det_line_step(g);  // 0 for a layer without lines
    if (!g.sphere) return fill_flat_noise(g, line_step);
    static TXT_noise_table table;
    txpe_fill_noise_table(table, g.seed);
    const float radius = g.image->width;  // of the sphere, in pixels: it decides how fine the noise looks
    txpe_fill_sphere(g, table, {.radius = radius, .line_step = line_step});
}

// Unlike noise, cells obey all of these flags that are set, not only the first.
static float limit_cell_value(float v, const TXT_generator& g) {
    if (g.clamp) v = std::clamp(v, 0.0f, 1.0f);
    if (g.abs_clamp) v = std::min(fabsf(v), 1.0f);
    if (g.norm_clamp) v = 0.5f * std::clamp(v, -1.0f, 1.0f) + 0.5f;
    return v;
}

static void txgn_fill_voronoi(TXT_generator& g) {
    const int width = g.image->width, height = g.image->height;
    double across_cos[TX_LARGEST_EDGE], across_sin[TX_LARGEST_EDGE];  // for the longitude of each column
    for (int column = 0; column < width; ++column) {
        across_cos[column] = cos(2 * MT_PI * column / width);
        across_sin[column] = sin(2 * MT_PI * column / width);
    }
    uint32_t* pixel = g.image->pixels;
    for (int row = 0; row < height; ++row) {
        // The row's latitude in radians, and the radius of its circle of latitude
        const double latitude = (double(row) / height - 0.5) * MT_PI, circle = cos(latitude);
        const uint32_t y = uint32_t(width * (sin(latitude) + 1));
        for (int column = 0; column < width; ++column) {
            // The sphere's radius is the width of the picture, in pixels. Adding 1 keeps coordinates from
            // being negative.
            const float v = g.sphere ? txgn_voronoi_3d(uint32_t(width * (circle * across_cos[column] + 1)), y,
                                                       uint32_t(width * (circle * across_sin[column] + 1)), g)
                                     : txgn_voronoi_2d(uint32_t(row), uint32_t(column), g);
            *pixel++ = txgn_det_colour(g, limit_cell_value(v, g));
        }
    }
}

// ---- effects for layers of all types. Effects that move pixels read them from a copy in tx_temp_texture.

static void add_contrast_and_ripples(TXT_generator& g) {
    if (g.smooth_step) txut_smooth_step_image(g);
    if (g.step) txut_threshold_image(g);
    if (g.ripple_width > 10 && g.ripple_height > 4) {
        txut_copy_image(tx_temp_texture, *g.image);
        txgn_add_ripples(tx_temp_texture, *g.image, g.ripple_width, g.ripple_height);
    }
}

static void add_lenses_and_vortices(TXT_generator& g) {
    constexpr int LENSES = 6;
    constexpr double LENS_EXPONENT = 0.5;
    auto add_lenses = [&](uint32_t size) {
        txut_copy_image(tx_temp_texture, *g.image);
        txgn_add_lens_spots(tx_temp_texture, *g.image, size, LENS_EXPONENT, LENSES);
    };
    auto add_vortices = [&](uint32_t size) {
        txut_copy_image(tx_temp_texture, *g.image);
        txgn_add_vortices(tx_temp_texture, *g.image, g.seed, size);
    };
    if (g.large_lens) add_lenses(g.lens_size);
    if (g.large_vortex) add_vortices(g.vortex_size);
    if (g.small_lens) add_lenses(g.lens_size / 3);
    if (g.small_vortex) add_vortices(g.vortex_size / 4);
}

// ---- bands

// Each channel loses up to `most` / 255 of its brightness.
static uint32_t darken_randomly(uint32_t colour, int most) {
    uint32_t result = 0;
    for (int shift = 16; shift >= 0; shift -= 8) {  // red, green, blue: the order of the random draws
        const int brightness = 255 - most + mt_random() % most;
        result |= (colour >> shift & 255) * uint32_t(brightness) / 255 << shift;
    }
    return result;
}

static void txgn_fill_bands(TXT_generator& g) {
    const int width = g.image->width, height = g.image->height;
    const int rows = g.reflect ? height / 2 : height;
    const int jitter = int(g.band_jitter);
    for (int row = 0; row < rows; ++row) {
        uint32_t colour = txgn_det_colour(g, float(double(row) / rows));
        if (jitter > 0) colour = darken_randomly(colour, jitter);
        std::fill_n(g.image->pixels + row * width, width, colour);
        if (g.reflect) std::fill_n(g.image->pixels + (height - 1 - row) * width, width, colour);
    }
}

static void add_storms(BMT_texture& image, uint32_t seed, const TXT_spots& storms) {
    txut_copy_image(tx_temp_texture, image);
    txgn_add_spots(tx_temp_texture, image, seed, storms);
}

static void add_coloured_storms(const TXT_generator& g) {
    constexpr uint32_t SEED_STEP = 436;  // so that the two storms lie in different places
    mt_seed_random(int32_t(g.seed + 2));
    const uint32_t count = uint32_t(mt_random()) % 2 + 1;
    for (uint32_t i = 0; i < count; ++i)
        add_storms(*g.image, g.seed + SEED_STEP * i,
                   {.count = 1,
                    .middle_third = true,
                    .size = g.spot_size,
                    .twist = true,
                    .tint = true,
                    .red = g.spot_red,
                    .green = g.spot_green,
                    .blue = g.spot_blue});
}

static void txgn_generate_bands(TXT_generator& g) {
    BMT_texture& image = *g.image;
    txgn_fill_bands(g);
    add_contrast_and_ripples(g);
    txgn_add_streaks(image, tx_temp_texture, g.streak_blend, g.streak_length, g.streak_power);
    add_storms(image, g.seed + 1, {.count = 2, .middle_third = true, .size = g.spot_size});
    add_lenses_and_vortices(g);
    add_coloured_storms(g);
    add_storms(image, g.seed, {.count = 30, .size = g.spot_size / 3, .twist = true});
    if (g.light_waves) txgn_add_light_waves(image);
    if (g.sphere) txgn_join_edges(image);
}

// ---- a whole layer

static void fade_edges(TXT_generator& g) {
    // Distances from the poles or the rim, as shares of half the picture's size: the fade begins at START,
    // and is complete at POLE_END or RIM_END.
    constexpr double START = 0.35, POLE_END = 0.2, RIM_END = 0.1;
    if (g.sphere && g.fade) txgn_fade_poles(*g.image, START, POLE_END, g.palette[0]);
    if (g.centred && g.fade) txgn_fade_rim(*g.image, START, RIM_END, g.palette[0]);
}

void txgn_generate_layer(TXT_generator& g) {
    txgn_set_working_frequency(g);
    if (g.type == TX_BANDS) return txgn_generate_bands(g);  // has effects of its own
    if (g.type == TX_VORONOI)
        txgn_fill_voronoi(g);
    else
        txpe_fill_noise(g);
    add_contrast_and_ripples(g);
    add_lenses_and_vortices(g);
    if (g.light_waves) txgn_add_light_waves(*g.image);
    fade_edges(g);
    if (g.sphere) txgn_join_edges(*g.image);
}

// ---- blending

// Mixes one colour channel of two pictures. The brighter `a` is, the more it covers `b`.
static uint32_t mix(uint32_t a, uint32_t b) {
    return ((255 - a) * b + a * a) / 255;
}
static uint32_t multiply(uint32_t a, uint32_t b) {
    return a * b / 255;
}

static void combine(BMT_texture& target, const BMT_texture& first, const BMT_texture& second,
                    uint32_t (*operation)(uint32_t, uint32_t)) {
    const size_t pixels = size_t(target.width) * target.height;
    for (size_t i = 0; i < pixels; ++i) {
        const uint32_t a = first.pixels[i], b = second.pixels[i];
        target.pixels[i] = operation(a >> 16 & 255, b >> 16 & 255) << 16 |
                           operation(a >> 8 & 255, b >> 8 & 255) << 8 | operation(a & 255, b & 255);
    }
}

// Returns false if the step uses no layer.
static bool combine_layers(const TXT_blend& step, const TXT_generator generators[TX_LAYERS],
                           BMT_texture& picture) {
    const BMT_texture *last = nullptr, *before = nullptr;
    for (int layer = 0; layer < TX_LAYERS; ++layer)
        if (step.uses_layer[layer]) {
            before = last;
            last = generators[layer].image;
        }
    if (!last) return false;
    if (!before)
        txut_copy_image(picture, *last);
    else if (step.multiply)
        combine(picture, *before, *last, multiply);
    else if (step.mix)
        combine(picture, *before, *last, mix);
    else
        txut_fill_image(picture, 0);  // the step doesn't say how to combine the layers
    return true;
}

TXT_generator* txgn_blend_layers(const TXT_blend steps[TX_STEPS], TXT_generator generators[TX_LAYERS],
                                 BMT_texture& result) {
    int uses = 0, last_used = 0;
    for (int s = 0; s < TX_STEPS; ++s)
        for (int layer = 0; layer < TX_LAYERS; ++layer)
            if (steps[s].uses_layer[layer]) {
                ++uses;
                last_used = layer;
            }
    if (uses <= 1) return &generators[last_used];

    txut_fill_image(result, 0);
    BMT_texture& scratch = tx_temp_texture;
    for (int s = 0; s < TX_STEPS; ++s) {
        const TXT_blend& step = steps[s];
        if (!combine_layers(step, generators, scratch)) continue;
        if (step.copy_into) txut_copy_image(result, scratch);
        if (step.mix_into) combine(result, scratch, result, mix);
        if (step.multiply_into) combine(result, scratch, result, multiply);
    }
    return nullptr;
}
