// texture_effects_local.h: effects that are added to a layer's image after its noise, cells or bands are
// painted.
//
// Effects that move pixels read one image, `source`, and write another, `target`. Both must have the same
// size. Random numbers come from mt_random, and their order decides the picture: don't change it.
#pragma once
#include "planets/texture/texture_generator.h"

// Covers the image with tiles of this size, and shifts the columns of each tile up or down, so that a
// horizontal line becomes a sine wave. Does nothing if the tiles are smaller than 10 x 4 pixels.
void txgn_add_ripples(const BMT_texture& source, BMT_texture& target, uint32_t width, uint32_t height);
// Covers the image with overlapping square tiles of less than `size` pixels, and twists the middle of each
// tile. Does nothing if `size` is 5 or less.
void txgn_add_vortices(const BMT_texture& source, BMT_texture& target, uint32_t seed, uint32_t size);
// Distorts `count` round areas at random positions, as if lenses lay on the image. Each area is `size` pixels
// wide. The higher `exponent` is, the stronger is the distortion.
void txgn_add_lens_spots(const BMT_texture& source, BMT_texture& target, uint32_t size, double exponent,
                         int count);

// Round spots that spread the colours in their middle outwards: the storms of a gas giant.
struct TXT_spots {
    int count = 0;
    bool middle_third = false;           // true: only in the middle third of the image's height
    float size = 0;                      // radius, as a share of the image's width
    bool twist = false;                  // true: twists the colours around the middle of the spot
    bool tint = false;                   // true: mixes the colour (red, green, blue) into the spot
    float red = 0, green = 0, blue = 0;  // colour of the tint, 0 to 1
};
// Adds storms to `target`, at positions that follow from the seed. Restarts the random generator. `source`
// must be a copy of `target`; it is overwritten if the storms twist the colours.
void txgn_add_spots(BMT_texture& source, BMT_texture& target, uint32_t seed, const TXT_spots& storms);
// Draws streaks on a gas giant, as if wind carried its colours towards the poles. `blend` is how visible they
// are, 0 to 1. `length` is how far colours are carried at most, and `power` how much this distance changes
// from column to column, as shares of the image's height. Overwrites `scratch`.
void txgn_add_streaks(BMT_texture& image, BMT_texture& scratch, float blend, float length, float power);
void txgn_add_light_waves(BMT_texture& image);  // darkens the image in soft, irregular waves

// These two functions let the image fade to a colour: towards the poles (the upper and lower edge), or
// towards a round rim. The fade starts at the distance `start_share` from the edge or rim, and is complete at
// the smaller distance `end_share`. These distances are shares of half the image's size.
void txgn_fade_poles(BMT_texture& image, double start_share, double end_share, uint32_t colour);
void txgn_fade_rim(BMT_texture& image, double start_share, double end_share, uint32_t colour);
// Gives the first and last pixel of each row the same colour, so that no seam is visible on a sphere.
void txgn_join_edges(BMT_texture& image);

// Mixes two colours: a share of 0 returns `from`, 1 returns `to`.
inline uint32_t txgn_mix_colours(uint32_t from, uint32_t to, double share) {
    uint32_t mixed = 0;
    for (int shift = 0; shift <= 16; shift += 8) {
        const int a = int(from >> shift & 255), b = int(to >> shift & 255);
        mixed |= uint32_t(a + share * (b - a)) << shift;
    }
    return mixed;
}
