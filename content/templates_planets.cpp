// Life-bearing worlds, deserts and rocks. The noise is also the height of the ground: the sea ends at 0.5,
// and below 0.47 all is one flat floor.
#include "templates.h"

struct Ground {
    const char* name;
    float frequency, amplitude, persistence, lacunarity;
    bool both_ways;  // land rises out of the sea on both sides of 0: scattered continents
    Colours colours;
};

static const Ground LIFE[] = {
    {"life01", 0.0036f, 1, 0.52f, 2.03f, false, {{0, 0x030c26},      {0.30f, 0x051a44},  {0.42f, 0x0a2c62},
                                                 {0.47f, 0x12447e},  {0.49f, 0x2a76a0},  {0.50f, 0x57a9b0},
                                                 {0.503f, 0xcdbf8e}, {0.512f, 0xa89c62}, {0.53f, 0x5d7a35},
                                                 {0.56f, 0x3a6428},  {0.60f, 0x2c5524},  {0.64f, 0x41602b},
                                                 {0.67f, 0x2a4c26},  {0.70f, 0x596239},  {0.74f, 0x7d6d4b},
                                                 {0.78f, 0x6c5b45},  {0.82f, 0x8d8172},  {0.86f, 0xb9b4ac},
                                                 {0.90f, 0xeef2f5},  {1, 0xffffff}}},
};

static void add(std::vector<Job>& jobs, const char* folder, const Ground& ground) {
    TXT_template t = make_template(ground.name, ground.colours);
    TXT_settings& s = t.layers[0].settings;
    s.frequency = ground.frequency;
    s.amplitude = ground.amplitude;
    s.octaves = 7;
    s.persistence = ground.persistence;
    s.lacunarity = ground.lacunarity;
    s.norm_clamp = !ground.both_ways;
    s.abs_clamp = ground.both_ways;
    add_template(jobs, folder, t);
}

void add_planet_templates(std::vector<Job>& jobs) {
    for (const Ground& ground : LIFE) add(jobs, "planets/life_templates", ground);
}
