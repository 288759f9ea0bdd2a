// Gas giants: bands from the pole to the equator and mirrored below it, torn into streaks, with storms.
#include "templates.h"

struct Giant {
    const char* name;
    uint32_t jitter;  // how much the rows of a band differ
    float streaks, storms;
    uint32_t storm_colour;
    Colours colours;  // from the pole to the equator
};

static const Giant GIANTS[] = {
    {"giant01_amber", 10, 0.7f, 0.045f, 0xb85a38,
     {{0, 0x6e5a4c}, {0.18f, 0x8c7058}, {0.30f, 0xc8a880}, {0.40f, 0x9a6a48}, {0.52f, 0xe0c8a0}, {0.62f, 0xd8b890}, {0.70f, 0x8e5638}, {0.82f, 0xb07a50}, {0.90f, 0xeadcc0}, {1, 0xf4ead4}}},
    {"giant02_blue", 8, 0.7f, 0.04f, 0x2a4a9c,
     {{0, 0x26407a}, {0.25f, 0x35589c}, {0.45f, 0x5a86c4}, {0.6f, 0x3f6cb4}, {0.8f, 0x7aa6d8}, {1, 0x5c8ccc}}},
};

void add_gas_giant_templates(std::vector<Job>& jobs) {
    for (const Giant& giant : GIANTS) {
        TXT_template t = make_template(giant.name, giant.colours);
        t.layers[0].type = TX_BANDS;
        TXT_settings& s = t.layers[0].settings;
        s.octaves = 1;
        s.reflect = 1;
        s.band_jitter = giant.jitter;
        s.streak_blend = giant.streaks;
        s.streak_length = 0.03f;
        s.streak_power = 0.003f;
        s.spot_size = giant.storms;
        s.spot_red = float(giant.storm_colour >> 16 & 255) / 255;
        s.spot_green = float(giant.storm_colour >> 8 & 255) / 255;
        s.spot_blue = float(giant.storm_colour & 255) / 255;
        add_template(jobs, "planets/gas_giant_templates", t);
    }
}
