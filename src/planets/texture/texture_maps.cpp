// texture_maps.cpp: sets the sizes of painted textures, and copies images or changes all their colours.
#include <algorithm>
#include <cmath>

#include "base/maths.h"
#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "planets/texture/texture_utility.h"

// ---- sizes of texture slots

static void set_size(int slot, int edge) {
    bm_textures[slot].width = bm_textures[slot].height = uint16_t(edge);
}
static void set_size(const BMT_slots& slots, int edge) {
    for (int slot = slots.first; slot <= slots.last; ++slot) set_size(slot, edge);
}

void txut_set_design_text_size(int edge) {
    set_size(BM_DESIGNER_IMAGES, edge);
}
void txut_set_planet_text_size(int edge) {
    set_size(BM_GAS_GIANTS, edge);
}
void txut_set_sys_planet_text_size(int edge) {
    set_size(BM_SOLID_BODIES, edge);
}
void txut_set_near_planet_text_size(int edge) {
    set_size(BM_NEAR_PLANETS, edge);
}
void txut_set_nebula_text_size(int edge) {
    set_size(BM_NEBULA, edge);
}
void txut_set_atmos_text_size(int edge) {
    set_size(BM_ATMOSPHERES, edge);
}
void txut_set_sun_text_size(int edge) {
    set_size(BM_SUN, edge);
}
void txut_set_surface_text_size(int edge) {
    set_size(BM_GROUND, edge);
    set_size(BM_GROUND_CLOSE_UPS, edge);
}
void txut_set_preview_text_size(int edge) {
    set_size(BM_CHOSEN_BODY, edge);
    set_size(BM_PREVIEW_BODIES, edge);
}

void txut_create_texture_map(int width, int height, bool keep_pixels, bool make_texture,
                             BMT_texture& texture) {
    UT_TRACE("Creating Texture Map : %d %d", width, height);
    const int flags = int(texture.flags);
    // txut_generate_temp paints textures of all sizes in the images of the texture designer, so these images
    // need room for the largest texture.
    const bool designer_image = &texture >= &bm_textures[BM_DESIGNER_IMAGES.first] &&
                                &texture <= &bm_textures[BM_DESIGNER_IMAGES.last];
    const int least_edge = designer_image ? TX_LARGEST_EDGE : 0;
    bm_create_image(texture, std::max(width, least_edge), std::max(height, least_edge), keep_pixels, flags);
    texture.width = uint16_t(width);
    texture.height = uint16_t(height);
    if (make_texture) texture.texture = d3d_create_texture(width, height, flags);
}

// ---- whole images

static size_t count_pixels(const BMT_texture& image) {
    return size_t(image.width) * image.height;
}

void txut_fill_image(BMT_texture& image, uint32_t colour) {
    std::fill_n(image.pixels, count_pixels(image), colour);
}

void txut_copy_image(BMT_texture& target, const BMT_texture& source) {
    const BMT_texture& smaller = target.width < source.width ? target : source;
    std::copy_n(source.pixels, count_pixels(smaller), target.pixels);
}

double txut_smooth_step(double low, double high, double x) {
    return x < low ? 0 : x >= high ? 1 : mt_smooth_step(low, high, x);
}

// `change` takes and returns the value of a colour channel, from 0 to 1.
template <class Change>
static void change_channels(BMT_texture& image, Change change) {
    uint32_t changed[256];
    // The values are rounded to floats, because `change` compares them with settings that are floats.
    for (int i = 0; i < 256; ++i) changed[i] = uint32_t(change(float(i / 255.0)) * 255);
    for (uint32_t* p = image.pixels; p < image.pixels + count_pixels(image); ++p)
        *p = changed[*p >> 16 & 255] << 16 | changed[*p >> 8 & 255] << 8 | changed[*p & 255];
}

void txut_smooth_step_image(TXT_generator& g) {
    change_channels(*g.image, [&g](double x) { return txut_smooth_step(g.low_step, g.high_step, x); });
}

void txut_threshold_image(TXT_generator& g) {
    change_channels(*g.image, [&g](double x) { return x < g.low_step ? 0 : x > g.high_step ? 1 : x; });
}

void txut_clamp_image(BMT_texture& image, double low, double high) {
    change_channels(image, [=](double x) { return std::min(std::max(x, low), high); });
}

double txut_wrap_unit(double a, double b) {
    const double rest = fmod(a, b);
    return rest < 0 ? rest + b : rest;
}

void txut_wrap_image_colours(TXT_generator& g) {
    change_channels(*g.image, [](double x) { return txut_wrap_unit(x, 1); });
}
