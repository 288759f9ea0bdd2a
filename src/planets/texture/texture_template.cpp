// texture_template.cpp: checks texture templates, and makes a simple one.
#include "planets/texture/texture_template.h"

#include <algorithm>
#include <cstring>
#include <initializer_list>

#include "base/utility.h"

// ---- checks of texture templates. Players can add template files with any numbers in them, but the code
// that paints textures relies on the limits below.

namespace {
struct Float_range {
    float TXT_settings::*field;
    float least, most;
};
}  // namespace
// Many sliders of the texture designer have narrower ranges.
static constexpr Float_range FLOAT_RANGES[] = {
    {&TXT_settings::frequency, 0, 1},
    {&TXT_settings::amplitude, -100, 100},
    {&TXT_settings::persistence, 0, 2},
    {&TXT_settings::low_step, 0, 1},
    {&TXT_settings::high_step, 0, 1},
    {&TXT_settings::voronoi_frequency, 0, 1},
    {&TXT_settings::voronoi_amplitude, -100, 100},
    {&TXT_settings::streak_blend, 0, 1},
    {&TXT_settings::streak_length, 0, 1},
    {&TXT_settings::streak_power, 0, 1},
    {&TXT_settings::spot_size, 0, 0.5f},
    {&TXT_settings::spot_red, 0, 1},
    {&TXT_settings::spot_green, 0, 1},
    {&TXT_settings::spot_blue, 0, 1},
    {&TXT_settings::voronoi_jitter, 0, 100},
    {&TXT_settings::lacunarity, 0, 10},
    {&TXT_settings::start_beach, 0, 1},
    {&TXT_settings::start_grass, 0, 1},
    {&TXT_settings::start_tundra, 0, 1},
    {&TXT_settings::start_rock, 0, 1},
    {&TXT_settings::start_snow, 0, 1},
};

namespace {
struct Count_range {
    uint32_t TXT_settings::*field;
    uint32_t most;
};
}  // namespace
constexpr uint32_t LARGEST_DESIGN = 4'096;  // pixels
static constexpr Count_range COUNT_RANGES[] = {
    {&TXT_settings::octaves, 16},
    {&TXT_settings::line_count, 1'000},
    {&TXT_settings::band_count, TX_MAX_BANDS},
    {&TXT_settings::vortex_size, LARGEST_DESIGN},
    {&TXT_settings::lens_size, LARGEST_DESIGN},
    {&TXT_settings::ripple_width, LARGEST_DESIGN},
    {&TXT_settings::ripple_height, LARGEST_DESIGN},
    {&TXT_settings::band_jitter, 255},
};

static bool lies_within(float value, float least, float most) {
    return value >= least && value <= most;  // also false if the value is NaN
}

static bool check_bands(const TXT_colour_band* bands, uint32_t count) {
    if (count < 2 || bands[0].position != 0 || bands[count - 1].position != 1) return false;
    for (uint32_t i = 0; i < count; ++i) {
        const TXT_colour_band& b = bands[i];
        if (!lies_within(b.position, i ? bands[i - 1].position : 0, 1)) return false;
        for (float channel : {b.red, b.blue, b.green})
            if (!lies_within(channel, 0, 255)) return false;
    }
    return true;
}

bool txut_check_template(const TXT_template& t) {
    if (strnlen(t.name, sizeof t.name) == sizeof t.name) return false;  // the name has no final 0
    for (const TXT_layer& layer : t.layers) {
        for (uint32_t edge : {layer.width & 0xffff, layer.height & 0xffff})  // only the low 16 bits are used
            if (edge < 1 || edge > LARGEST_DESIGN) return false;
        for (float variation : {layer.less_frequency, layer.more_frequency})
            if (!lies_within(variation, -1'000, 1'000)) return false;
        if (layer.more_lines > 1'000) return false;
        for (const Float_range& r : FLOAT_RANGES)
            if (!lies_within(layer.settings.*r.field, r.least, r.most)) return false;
        for (const Count_range& r : COUNT_RANGES)
            if (layer.settings.*r.field > r.most) return false;
        if (!check_bands(layer.bands, layer.settings.band_count)) return false;
    }
    return true;
}

bool txut_is_one_word(const TXT_template& t) {
    return !strpbrk(t.name, " \t\r\n");
}

void txut_limit_settings(TXT_settings& s) {
    for (const Float_range& r : FLOAT_RANGES) s.*r.field = std::clamp(s.*r.field, r.least, r.most);
    for (const Count_range& r : COUNT_RANGES) s.*r.field = std::min(s.*r.field, r.most);
}

// ---- a simple texture template

static TXT_colour_band make_band(float position, uint32_t colour) {
    return {.position = position,
            .red = float(colour >> 16 & 255),
            .blue = float(colour & 255),
            .green = float(colour >> 8 & 255)};
}

void txut_make_plain_template(TXT_template& t, const char* name, uint32_t dark, uint32_t bright) {
    t = {};
    ut_copy_text(t.name, sizeof t.name, name);
    for (TXT_layer& layer : t.layers) {
        layer.width = layer.height = 512;
        layer.type = TX_TERRAIN;
        TXT_settings& s = layer.settings;
        s.frequency = 0.004f;
        s.amplitude = 1;
        s.octaves = 6;
        s.persistence = 0.5f;
        s.lacunarity = 2;
        s.high_step = 1;
        s.sphere = s.cosine = s.norm_clamp = 1;
        s.start_beach = 0.53f;
        s.start_grass = 0.56f;
        s.start_tundra = 0.67f;
        s.start_rock = 0.76f;
        s.start_snow = 0.86f;
        s.band_count = 2;
        layer.bands[0] = make_band(0, dark);
        layer.bands[1] = make_band(1, bright);
    }
    t.steps[0].uses_layer[0] = 1;  // the first layer alone is the picture
}
