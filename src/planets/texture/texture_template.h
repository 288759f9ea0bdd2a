// texture_template.h: the templates from which the game paints textures. A ".tmp" file holds exactly this
// record.
//
// The folder texture/ paints the textures of planets, suns, air and nebulae. Begin here, then read
// texture_utility.h.
//
// A template has four layers. Each layer is a picture made of noise (smooth random values), Voronoi cells or
// bands, with its own colours. Three blending steps then combine the layers. On solid planets, the noise of
// layer 1 is also the height of the ground. Sizes in pixels refer to the size at which the template was
// designed, and are scaled when a texture of another size is painted. Flags are 0 or 1.
#pragma once
#include <cstdint>

constexpr int TX_LAYERS = 4, TX_STEPS = 3;  // layers of a texture template, and steps that combine them
constexpr int TX_MAX_BANDS = 40;            // colour bands of a layer

// One colour of a layer's gradient. A layer first gives each pixel a value from 0 to 1. The pixel then gets
// the colour at this position of the gradient.
struct TXT_colour_band {
    float position;          // 0 to 1
    float red, blue, green;  // 0 to 255. Blue comes before green, as in the template files
};

enum TXT_layer_type : uint32_t {
    TX_NOISE = 0,
    TX_VORONOI = 1,
    TX_BANDS = 2,    // horizontal stripes, for gas giants
    TX_TERRAIN = 3,  // noise whose values are also the heights of the ground
};

// How a layer is painted. Templates store these settings, and generators use them.
//
// Noise blends the random values of a lattice of points. It is the sum of several octaves. Each octave has
// smaller lattice cells than the octave before, and is weaker.
struct TXT_settings {
    float frequency;  // of the first octave: number of lattice cells for each pixel
    float amplitude;  // strength of the first octave
    uint32_t seed;    // only the texture designer uses it; the game sets a seed of its own for each texture
    uint32_t octaves;
    float persistence;      // amplitude of each octave, as a share of the amplitude of the octave before
    uint32_t smooth_noise;  // only older/plain_noise.h reads it: averages neighbouring points of the lattice
    float low_step, high_step;  // brightness limits that `step` and `smooth_step` (below) use, 0 to 1
    uint32_t tileable;          // copies of a flat picture fit side by side without a seam
    uint32_t sphere;            // the picture is the map of a sphere: longitude across, latitude down
    uint32_t linear;            // a check box of the texture designer without effect: only `cosine` counts
    uint32_t cosine;      // values change smoothly between the points of the lattice, not in straight lines
    uint32_t line_count;  // number of lines along the latitudes, which the noise bends; 0: none
    uint32_t band_count;  // number of colours in the gradient, 2 to TX_MAX_BANDS
    // Three ways to bring values into the range from 0 to 1. If several of these flags are set, noise uses
    // the first of them.
    uint32_t clamp;           // cuts values off at 0 and 1
    uint32_t abs_clamp;       // makes negative values positive, then cuts off at 1
    uint32_t norm_clamp;      // -1 becomes 0, 0 becomes 0.5, and 1 stays 1
    uint32_t step;            // sets colour channels below low_step to 0, and those above high_step to 255
    uint32_t smooth_step;     // as `step`, but colours between the two limits change smoothly from 0 to 255
    float voronoi_frequency;  // number of Voronoi cells for each pixel
    float voronoi_amplitude;  // how much the cells differ in brightness
    // How Voronoi cells measure the distance between two points: `manhattan` adds the distances along x, y
    // and z, and `chebyshev` takes only the longest of them. If both flags are 0, the distance is a straight
    // line.
    uint32_t manhattan, chebyshev;
    // Shows the borders between Voronoi cells as lines: a pixel's value is the difference between its
    // distances to the two nearest points, which is 0 on a border.
    uint32_t dual_distance;
    uint32_t thin;  // makes the lines along the latitudes thinner; without abs_clamp, nearly doubles them
    uint32_t polar_lines;  // only older/plain_noise.h reads it: makes the lines near the poles darker
    uint32_t large_vortex, small_vortex, large_lens, small_lens, light_waves;  // flags: effects to add
    uint32_t vortex_size, lens_size;                                           // pixels
    uint32_t ripple_width, ripple_height;  // pixels; smaller than 11 x 5: no ripples
    uint32_t band_jitter;                  // 0 to 255: how much the rows of a gas giant differ in colour
    uint32_t centred;                      // makes the middle of a flat picture brighter than its edges
    uint32_t fade;  // the poles, or the rim of a centred picture, fade to the first colour
    // ---- streaks and storms of gas giants, in layers of the type TX_BANDS. `spot` means storm.
    float streak_blend;  // how visible streaks are, 0 to 1
    uint32_t unused1;
    // How far streaks carry colours up or down, as shares of the picture's height: streak_length is the
    // greatest distance, and streak_power is how much the distance changes from one column to the next.
    float streak_length, streak_power;
    float spot_size;                        // radius, as a share of the picture's width
    float spot_red, spot_green, spot_blue;  // 0 to 1
    uint32_t reflect;                       // the lower half of the picture mirrors the upper half
    float voronoi_jitter;  // how far points of Voronoi cells are moved at random, in cells; not on spheres
    float lacunarity;      // frequency of each octave, as a multiple of the frequency of the octave before
    uint32_t unused2;
    float start_beach, start_grass, start_tundra, start_rock, start_snow;  // terrain heights, 0 to 1
};
static_assert(sizeof(TXT_settings) == 220);

struct TXT_layer {
    uint32_t width, height;  // size at which the layer was designed, in pixels; only the low 16 bits are used
    uint32_t type;           // TXT_layer_type; unknown types are painted as noise
    // These four fields ask for random changes that the game never makes. But less_frequency and
    // more_frequency cost random draws if they are above 0, and so change the rest of the picture.
    float less_frequency, more_frequency;
    float vary_amplitude;
    uint32_t vary_palette;
    uint32_t more_lines;  // if not 0, line_count grows by a random number from 0 to more_lines + 1
    TXT_settings settings;
    uint32_t reserved[64];
    TXT_colour_band bands[TX_MAX_BANDS];
};
static_assert(sizeof(TXT_layer) == 1'148);

// A blending step. It first combines two layers into one picture, and then combines this picture with the
// result of the earlier steps. If more than two layers are chosen, only the last two are used. All fields are
// flags.
struct TXT_blend {
    uint32_t uses_layer[TX_LAYERS];
    uint32_t mix, multiply;  // how two of these layers are combined; if neither is set, they become black
    // How the step's picture is combined with the result of the earlier steps
    uint32_t copy_into, mix_into, multiply_into;
    uint32_t reserved[100];
};
static_assert(sizeof(TXT_blend) == 436);

struct TXT_template {
    uint32_t reserved;
    char name[32];  // name of the template's file, without "temp_" and ".tmp"
    TXT_layer layers[TX_LAYERS];
    TXT_blend steps[TX_STEPS];
};
static_assert(sizeof(TXT_template) == 5'936);

// Only templates that pass this check can be painted safely: all numbers are within their limits, and the
// positions of the colours rise from 0 to 1.
bool txut_check_template(const TXT_template& t);
void txut_limit_settings(TXT_settings& s);  // brings all settings into the limits of txut_check_template
// The files of star systems are read word by word, so they can only name templates whose name is one word.
bool txut_is_one_word(const TXT_template& t);
// Makes a simple template: cloudy noise on a sphere, with colours (0xRRGGBB) from `dark` to `bright`. The
// game uses it in place of files that it can't load. The program that makes the game's data files (content/)
// uses it as a start for its own templates.
void txut_make_plain_template(TXT_template& t, const char* name, uint32_t dark, uint32_t bright);
