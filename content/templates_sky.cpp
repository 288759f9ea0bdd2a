// Atmospheres, suns and nebulae.
#include "templates.h"

static void add_atmospheres(std::vector<Job>& jobs) {
    // Clear sky up to the first value, thick cloud from 0.95.
    static constexpr struct {
        const char* name;
        float clear, thin;
        bool swirling;
    } AIR[] = {
        {"air1_thin", 0.51f, 0.70f, false},          {"air2_thin_swirling", 0.51f, 0.70f, true},
        {"air3_moderate", 0.43f, 0.61f, false},      {"air4_moderate_swirling", 0.43f, 0.61f, true},
        {"air5_dense", 0.34f, 0.53f, false},         {"air6_dense_swirling", 0.34f, 0.53f, true},
    };
    for (const auto& air : AIR) {
        TXT_template t = make_template(
            air.name, {{0, 0}, {air.clear, 0}, {air.thin, 0x5a5a5a}, {0.95f, 0xebebeb}, {1, 0xf0f0f0}});
        t.layers[0].type = TX_NOISE;
        TXT_settings& s = t.layers[0].settings;
        s.frequency = 0.005f;
        s.octaves = 7;
        s.persistence = 0.62f;
        s.lacunarity = 2.17f;
        if (air.swirling) {
            s.ripple_width = 128;
            s.ripple_height = 32;
            s.fade = 1;
        }
        add_template(jobs, "planets/atmos_templates", t);
    }
}

static void add_suns(std::vector<Job>& jobs) {
    static const struct {
        const char* name;
        Colours colours;
    } SUNS[] = {
        {"white_star", {{0, 0x9a9ab0}, {0.5f, 0xe6e6f2}, {1, 0xffffff}}},
        {"yellow_star", {{0, 0xb06a10}, {0.5f, 0xffd050}, {1, 0xfffbe0}}},
        {"red_star", {{0, 0x6a1208}, {0.5f, 0xd8481c}, {1, 0xffc088}}},
        {"orange_star", {{0, 0x8e3c06}, {0.5f, 0xf0902c}, {1, 0xffe6b0}}},
        {"green_star", {{0, 0x2c7034}, {0.5f, 0x8ae088}, {1, 0xf0ffe8}}},
        {"blue_star", {{0, 0x2450a8}, {0.5f, 0x80b4ff}, {1, 0xf2f8ff}}},
        {"indigo_star", {{0, 0x3a2c9c}, {0.5f, 0x9488fa}, {1, 0xf4f0ff}}},
    };
    for (const auto& sun : SUNS) {
        TXT_template t = make_template(sun.name, sun.colours);
        t.layers[0].type = TX_NOISE;
        TXT_settings& s = t.layers[0].settings;
        s.frequency = 0.02f;
        s.octaves = 5;
        s.persistence = 0.6f;
        TXT_layer& cells = t.layers[1];
        cells.type = TX_VORONOI;
        cells.settings.sphere = cells.settings.clamp = cells.settings.dual_distance = 1;
        cells.settings.norm_clamp = 0;
        cells.settings.voronoi_frequency = 0.05f;
        cells.settings.voronoi_amplitude = 0;
        set_colours(cells, {{0, 0x606060}, {0.15f, 0xd0d0d0}, {0.5f, 0xffffff}, {1, 0xffffff}});
        t.steps[0].uses_layer[1] = t.steps[0].multiply = t.steps[0].copy_into = 1;
        add_template(jobs, "planets/sun_templates", t);
    }
}

static void add_nebulae(std::vector<Job>& jobs) {
    static const struct {
        const char* name;
        Colours colours;
    } NEBULAE[] = {
        {"nebula01_rose", {{0, 0}, {0.42f, 0x020206}, {0.58f, 0x0e0e30}, {0.72f, 0x461a54}, {0.86f, 0x963c60}, {1, 0xe69678}}},
    };
    for (const auto& nebula : NEBULAE) {
        TXT_template t = make_template(nebula.name, nebula.colours);
        t.layers[0].type = TX_NOISE;
        TXT_settings& s = t.layers[0].settings;
        s.frequency = 0.0035f;
        s.amplitude = 0.75f;
        s.octaves = 7;
        s.persistence = 0.6f;
        s.lacunarity = 2.17f;
        add_template(jobs, "nebula_templates", t);
    }
}

void add_sky_templates(std::vector<Job>& jobs) {
    add_atmospheres(jobs);
    add_suns(jobs);
    add_nebulae(jobs);
}
