// texture_template.h: what a painted picture is made of, exactly as a ".tmp" file holds it.
//
// texture/ paints the pictures of planets, suns, airs and nebulae. Begin here, then texture_utility.h.
//
// A template has four layers, each painted from noise, Voronoi cells or bands through its own colours, and
// three steps that put the layers together. Solid planets take their ground from layer 1 too. Sizes in pixels
// are those of the picture that the template was designed at; painting scales them. Flags are 0 or 1.
#pragma once
#include <cstdint>

constexpr int TX_LAYERS = 4, TX_STEPS = 3;
constexpr int TX_MAX_BANDS = 40;

struct TXT_colour_band {     // a colour at its place between 0 and 1; between two of them colours blend
    float position;          // 0 to 1
    float red, blue, green;  // 0 to 255; blue stands before green, in files too
};

enum TXT_layer_type : uint32_t {
    TX_NOISE = 0,
    TX_VORONOI = 1,
    TX_BANDS = 2,    // gas giants
    TX_TERRAIN = 3,  // noise whose values are also the heights of the ground
};

// How a layer is painted. The part that a template shares with the generator that paints it.
struct TXT_settings {
    float frequency;  // lattice cells a pixel
    float amplitude;  // of the first octave
    uint32_t seed;    // stored only: whoever paints gives one
    uint32_t octaves;
    float persistence;  // amplitude of an octave, as a share of the one before
    uint32_t smooth_noise;
    float low_step, high_step;  // 0 to 1
    uint32_t tileable;          // flat pictures match at their edges
    uint32_t sphere;            // longitude across, latitude down
    uint32_t linear, cosine;    // how the lattice is interpolated; only the second is read
    uint32_t line_count;        // latitude lines added to the noise
    uint32_t band_count;        // 2 to TX_MAX_BANDS
    // what becomes of values outside 0 to 1; the first that is set holds
    uint32_t clamp;           // cut off
    uint32_t abs_clamp;       // mirrored at 0, cut off at 1
    uint32_t norm_clamp;      // -1 to 1 is spread over 0 to 1
    uint32_t step;            // channels below the low step become 0, above the high one full
    uint32_t smooth_step;     // the same with a soft slope between the two
    float voronoi_frequency;  // cells a pixel
    float voronoi_amplitude;  // how much cells differ in brightness
    uint32_t manhattan, chebyshev, dual_distance;
    uint32_t thin;  // thinner lines
    uint32_t polar_lines;
    uint32_t large_vortex, small_vortex, large_lens, small_lens, light_waves;
    uint32_t vortex_size, lens_size;       // pixels
    uint32_t ripple_width, ripple_height;  // pixels; ripples from 11 by 5 on
    uint32_t band_jitter;                  // 0 to 255: how much the rows of bands differ in colour
    uint32_t centred;                      // bright in the middle, dark at the edges
    uint32_t fade;                         // poles or rim fade to the first colour
    float streak_blend;                    // 0 to 1; this and what follows shapes bands
    uint32_t unused1;
    float streak_length, streak_power;
    float spot_size;  // as a share of the picture's width
    float spot_red, spot_green, spot_blue;
    uint32_t reflect;      // the lower half mirrors the upper one
    float voronoi_jitter;  // how far cells are pushed out of their places
    float lacunarity;      // frequency of an octave, as a multiple of the one before
    uint32_t unused2;
    float start_beach, start_grass, start_tundra, start_rock, start_snow;  // terrain heights, 0 to 1
};
static_assert(sizeof(TXT_settings) == 220);

struct TXT_layer {
    uint32_t width, height;                // pixels of the design; the low 16 bits count
    uint32_t type;                         // TXT_layer_type; any other counts as noise
    float less_frequency, more_frequency;  // above 0 they only move the random numbers on
    float vary_amplitude;
    uint32_t vary_palette;
    uint32_t more_lines;  // up to this and one more latitude line, by chance
    TXT_settings settings;
    uint32_t reserved[64];
    TXT_colour_band bands[TX_MAX_BANDS];
};
static_assert(sizeof(TXT_layer) == 1'148);

struct TXT_blend {  // one step: its layers become one picture, which then goes into the result
    uint32_t uses_layer[TX_LAYERS];
    uint32_t mix, multiply;  // the step's last two layers with each other
    uint32_t copy_into, mix_into, multiply_into;
    uint32_t reserved[100];
};
static_assert(sizeof(TXT_blend) == 436);

struct TXT_template {
    uint32_t reserved;
    char name[32];  // that of its file, without "temp_" and ".tmp"
    TXT_layer layers[TX_LAYERS];
    TXT_blend steps[TX_STEPS];
};
static_assert(sizeof(TXT_template) == 5'936);

// Whether painting it is safe: counts, sizes and numbers in their ranges, colour bands rising from 0 to 1.
bool txut_check_template(const TXT_template& t);
void txut_limit_settings(TXT_settings& s);  // to those ranges
// Whether its name is one word: the files of star systems name templates, and are read word by word.
bool txut_is_one_word(const TXT_template& t);
// A plain template: layer 1 paints cloudy noise on a sphere, from the first colour (0xRRGGBB) to the second.
// It stands in where files are missing; the content program makes its templates from it.
void txut_make_plain_template(TXT_template& t, const char* name, uint32_t dark, uint32_t bright);
