// texture_effects_local.h: what is done to a layer's image after its noise, cells or bands are painted.
//
// Effects that move pixels read one image and write another; both have the same size. The tables that they
// work out first are as large as the image asks for. Random numbers come from mt_random, in the order
// written.
#pragma once
#include "planets/texture/texture_generator.h"

void txgn_add_ripples(const BMT_texture& source, BMT_texture& target, uint32_t width, uint32_t height);
void txgn_add_vortices(const BMT_texture& source, BMT_texture& target, uint32_t seed, uint32_t size);
void txgn_add_lens_spots(const BMT_texture& source, BMT_texture& target, uint32_t size, double exponent,
                         int count);

struct TXT_spots {
    int count = 0;
    bool middle_third = false;  // only there, from top to bottom
    float size = 0;             // radius, as a share of the width
    bool twist = false;
    bool tint = false;
    float red = 0, green = 0, blue = 0;  // of the tint, 0 to 1
};
void txgn_add_spots(BMT_texture& source, BMT_texture& target, uint32_t seed, const TXT_spots& spots);
void txgn_add_streaks(BMT_texture& image, BMT_texture& scratch, float blend, float length, float power);
void txgn_add_light_waves(BMT_texture& image);

// Fades run from the outer share of half the height (or width) to the inner one, where only the colour is
// left.
void txgn_fade_poles(BMT_texture& image, double outer, double inner, uint32_t colour);
void txgn_fade_rim(BMT_texture& image, double outer, double inner, uint32_t colour);
void txgn_join_edges(BMT_texture& image);  // the first and last pixel of a row become alike

// Each channel by the share of the way from one colour to another.
inline uint32_t txgn_mix_colours(uint32_t from, uint32_t to, double share) {
    uint32_t mixed = 0;
    for (int shift = 0; shift <= 16; shift += 8) {
        const int a = int(from >> shift & 255), b = int(to >> shift & 255);
        mixed |= uint32_t(a + share * (b - a)) << shift;
    }
    return mixed;
}
