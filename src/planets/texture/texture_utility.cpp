#include "planets/texture/texture_utility.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/maths.h"
#include "base/options.h"
#include "base/utility.h"
#include "planets/texture/texture_sphere.h"

TXT_generator tx_text_generators[1 + TX_LAYERS];
TXT_blend tx_blend_steps[TX_STEPS];
TXT_template tx_work_temp;
BMT_texture tx_temp_texture;

// ---- between templates and generators

void txut_store_temp_layers(TXT_template& t, const TXT_generator generators[TX_LAYERS]) {
    for (int i = 0; i < TX_LAYERS; ++i) {
        const TXT_generator& g = generators[i];
        TXT_layer& layer = t.layers[i];
        layer.width = g.image->width;
        layer.height = g.image->height;
        layer.type = g.type;
        layer.settings = g;  // a part of the generator
        std::copy_n(g.bands, TX_MAX_BANDS, layer.bands);
    }
}

void txut_load_temp_layers(const TXT_template& t, TXT_generator generators[TX_LAYERS]) {
    for (int i = 0; i < TX_LAYERS; ++i) {
        const TXT_layer& layer = t.layers[i];
        TXT_generator& g = generators[i];
        g.image->width = uint16_t(layer.width);
        g.image->height = uint16_t(layer.height);
        static_cast<TXT_settings&>(g) = layer.settings;
        g.working_frequency = g.frequency;
        g.raw_output = 0;
        g.type = layer.type <= TX_TERRAIN ? layer.type : TX_NOISE;
        for (uint32_t k = 0; k < 4; ++k) g.type_flags[k] = k == g.type;
        std::copy_n(layer.bands, TX_MAX_BANDS, g.bands);
        txgn_make_palette(g);
    }
}

// Leaves out the reserved fields, which stay as they were read from the file.
static void copy_step(TXT_blend& to, const TXT_blend& from) {
    std::copy_n(from.uses_layer, TX_LAYERS, to.uses_layer);
    to.mix = from.mix;
    to.multiply = from.multiply;
    to.copy_into = from.copy_into;
    to.mix_into = from.mix_into;
    to.multiply_into = from.multiply_into;
}

void txut_store_temp_blends(TXT_template& t, const TXT_blend steps[TX_STEPS]) {
    for (int i = 0; i < TX_STEPS; ++i) copy_step(t.steps[i], steps[i]);
}

void txut_load_temp_blends(const TXT_template& t, TXT_blend steps[TX_STEPS]) {
    for (int i = 0; i < TX_STEPS; ++i) copy_step(steps[i], t.steps[i]);
}

void txut_set_temp_generator(const TXT_template& t, int32_t seed, TXT_generator& g, TXT_noise_table& table) {
    // Templates are made for a sphere with a radius of 512. Here the radius is 1, so the frequency is 512
    // times as high.
    constexpr float DESIGN_RADIUS = 512;
    const TXT_layer& layer = t.layers[0];
    const TXT_settings& s = layer.settings;
    g.frequency = s.frequency;
    g.working_frequency = s.frequency * DESIGN_RADIUS;
    g.amplitude = s.amplitude;
    g.octaves = s.octaves;
    g.persistence = s.persistence;
    g.lacunarity = s.lacunarity;
    g.linear = s.linear;
    g.cosine = s.cosine;
    g.clamp = s.clamp;
    g.abs_clamp = s.abs_clamp;
    g.norm_clamp = s.norm_clamp;
    g.line_count = 0;
    g.seed = uint32_t(seed);
    g.band_count = s.band_count;
    std::copy_n(layer.bands, TX_MAX_BANDS, g.bands);
    txgn_make_palette(g);
    txpe_fill_noise_table(table, g.seed);
}

// ---- painting

void txut_rescale(TXT_generator& g, uint32_t edge) {
    const uint32_t design = g.image->width;
    g.frequency = float(double(g.frequency) * design / edge);
    g.voronoi_frequency = float(double(g.voronoi_frequency) * design / edge);
    for (uint32_t TXT_settings::*size : {&TXT_settings::vortex_size, &TXT_settings::lens_size,
                                         &TXT_settings::ripple_width, &TXT_settings::ripple_height})
        g.*size = g.*size * edge / design;
    g.image->width = g.image->height = uint16_t(edge);
}

// The game doesn't change a layer's frequency. But without the random draws for that, all later random
// numbers, and so the picture, would change.
static void draw_unused_random_numbers(const TXT_layer& layer) {
    for (const float change : {layer.less_frequency, layer.more_frequency})
        if (change > 0 && mt_random() % 2 == 0) {
            mt_random();
            return;
        }
}

// Images of the texture designer that txut_generate_temp has painted over
static bool overwritten[1 + TX_LAYERS];

static void mark_overwritten(const BMT_texture& image) {
    for (int i = 0; i <= TX_LAYERS; ++i) overwritten[i] |= tx_text_generators[i].image == &image;
}

void txut_clear_overwritten_images() {
    for (int i = 0; i <= TX_LAYERS; ++i)
        if (std::exchange(overwritten[i], false)) txut_fill_image(*tx_text_generators[i].image, 0);
}

// The image holds a picture of size x size pixels. Scales this picture to the image's own size.
static void scale_picture(BMT_texture& image, int size) {
    const int edge = image.width;
    const uint32_t* copy = tx_temp_texture.pixels;
    std::copy_n(image.pixels, size * size, tx_temp_texture.pixels);
    for (int y = 0; y < edge; ++y)
        for (int x = 0; x < edge; ++x)
            image.pixels[y * edge + x] = copy[y * size / edge * size + x * size / edge];
}

void txut_scale_overwritten_images(int size) {
    for (int i = 0; i <= TX_LAYERS; ++i) {
        BMT_texture& image = *tx_text_generators[i].image;
        const bool holds_new_picture = std::exchange(overwritten[i], false);
        if (holds_new_picture && size != image.width) scale_picture(image, size);
    }
}

// Bit i is set if a blending step uses layer i.
static uint32_t det_used_layers(const TXT_blend steps[TX_STEPS]) {
    uint32_t used = 0;
    for (int s = 0; s < TX_STEPS; ++s)
        for (int i = 0; i < TX_LAYERS; ++i) used |= uint32_t(steps[s].uses_layer[i] != 0) << i;
    return used ? used : 1;  // without steps, the first layer alone is the picture
}

static void paint_used_layers(const TXT_template& t, int32_t seed, TXT_generator generators[TX_LAYERS],
                              const TXT_blend steps[TX_STEPS]) {
    mt_seed_random(seed);
    const uint32_t used = det_used_layers(steps);
    uint32_t layers_painted = 0;
    for (int i = 0; i < TX_LAYERS; ++i) {
        if (!(used >> i & 1)) continue;
        const TXT_layer& layer = t.layers[i];
        TXT_generator& g = generators[i];
        draw_unused_random_numbers(layer);
        if (layer.more_lines > 0) g.line_count += uint32_t(mt_random()) % (layer.more_lines + 2);
        g.seed = uint32_t(seed) + layers_painted++;
        txgn_generate_layer(g);
        mark_overwritten(*g.image);
    }
}

static void scale_to(int size, TXT_generator generators[TX_LAYERS]) {
    for (int i = 0; i < TX_LAYERS; ++i) txut_rescale(generators[i], uint32_t(size));
    for (BMT_texture* image : {tx_text_generators[0].image, &tx_temp_texture})
        image->width = image->height = uint16_t(size);
}

static void restore_designer(TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]) {
    txut_load_temp_layers(tx_work_temp, generators);
    txut_load_temp_blends(tx_work_temp, steps);
    tx_temp_texture.width = tx_temp_texture.height = TX_LARGEST_EDGE;
    const int edge = op_video_options.designer_edge;
    for (TXT_generator& g : tx_text_generators) g.image->width = g.image->height = uint16_t(edge);
}

const uint32_t* txut_generate_temp(const TXT_template& t, int size, int32_t seed,
                                   TXT_generator generators[TX_LAYERS], TXT_blend steps[TX_STEPS]) {
    // Painting changes the settings of the texture designer, and restore_designer needs them.
    tx_work_temp.reserved = 0;
    txut_store_temp_layers(tx_work_temp, generators);
    txut_store_temp_blends(tx_work_temp, steps);
    txut_load_temp_layers(t, generators);
    txut_load_temp_blends(t, steps);

    scale_to(size, generators);
    paint_used_layers(t, seed, generators, steps);
    BMT_texture& result = *tx_text_generators[0].image;
    const TXT_generator* single = txgn_blend_layers(steps, generators, result);
    if (!single) mark_overwritten(result);
    const uint32_t* picture = single ? single->image->pixels : result.pixels;
    restore_designer(generators, steps);
    return picture;
}

void txut_send_picture(const uint32_t* picture, BMT_texture& texture) {
    constexpr uint32_t OPAQUE = 0xff00'0000;
    std::transform(picture, picture + size_t(texture.width) * texture.height, tx_temp_texture.pixels,
                   [](uint32_t p) { return p | OPAQUE; });
    bm_copy_text_image_to_surface(tx_temp_texture.pixels, texture);
}

void txut_create_text_map(const TXT_template& t, BMT_texture& texture, int32_t seed) {
    UT_TRACE("Creating Texture Map Size : %d", texture.width);
    const uint32_t* picture =
        txut_generate_temp(t, texture.width, seed, &tx_text_generators[1], tx_blend_steps);
    if (texture.pixels) std::copy_n(picture, size_t(texture.width) * texture.height, texture.pixels);
    txut_send_picture(picture, texture);
    UT_TRACE("Finished creating Texture Map");
}
