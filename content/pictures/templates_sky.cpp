// Texture templates of atmospheres, suns and nebulae.
#include "templates.h"

// All four layers are noise like clouds, and the first one gets the colours. `octaves` is how many noises are
// added up, each finer than the one before, and `persistence` how strong the finer ones are.
static TXT_template make_cloudy_template(const char* name, const Colours& colours, float frequency,
                                         uint32_t octaves, float persistence) {
    TXT_template t = make_template(name, colours);
    for (TXT_layer& layer : t.layers) {
        layer.type = TX_NOISE;
        layer.settings.frequency = frequency;
        layer.settings.octaves = octaves;
        layer.settings.persistence = persistence;
        layer.settings.lacunarity = 2.17f;  // how much finer each noise is than the one before
    }
    return t;
}

// The game adds the pictures of clouds to the ground below, so black is clear sky. The numbers in the names
// matter: the game sorts the files by name and expects thin, moderate and dense clouds in this order.
static void add_atmospheres(std::vector<Job>& jobs) {
    static constexpr struct {
        const char* name;
        // Where the noise is below `clear`, the sky is clear. Clouds are thin at `thin` and thick from 0.95
        // on.
        float clear, thin;
        bool swirling;
    } AIR[] = {
        {"air1_thin", 0.51f, 0.70f, false},     {"air2_thin_swirling", 0.51f, 0.70f, true},
        {"air3_moderate", 0.43f, 0.61f, false}, {"air4_moderate_swirling", 0.43f, 0.61f, true},
        {"air5_dense", 0.34f, 0.53f, false},    {"air6_dense_swirling", 0.34f, 0.53f, true},
    };
    for (const auto& air : AIR) {
        TXT_template t = make_cloudy_template(
            air.name, {{0, 0}, {air.clear, 0}, {air.thin, 0x5a5a5a}, {0.95f, 0xebebeb}, {1, 0xf0f0f0}},
            0.005f, 7, 0.62f);
        TXT_settings& s = t.layers[0].settings;
        if (air.swirling) {
            s.ripple_width = 128;  // in pixels, like the height
            s.ripple_height = 64;
            s.fade = 1;  // at the poles, the sky gets the first colour: it is clear
        }
        add_template(jobs, "planets/atmos_templates", t);
    }
}

// Suns are bright gas with dark spots, divided into cells by darker lanes. The first layer of a template is
// the gas, from the colour of the spots to white. The second layer has the cells, and darkens the gas where
// two cells meet.
static void add_suns(std::vector<Job>& jobs) {
    static constexpr struct {
        const char* name;
        uint32_t spot, dark, middle, bright, lanes;
    } SUNS[] = {
        {"white_star", 0x5c5c74, 0xbcbcd0, 0xe8e8f4, 0xffffff, 0xb4b4cc},
        {"yellow_star", 0x6a3c08, 0xe09a28, 0xffd456, 0xfffbe0, 0xd8a860},
        {"red_star", 0x3c0a06, 0x9c2410, 0xdc4c20, 0xffc088, 0xb87060},
        {"orange_star", 0x58240a, 0xc86014, 0xf29430, 0xffe6b0, 0xc89068},
        {"green_star", 0x1c4c28, 0x54b060, 0x8ce48c, 0xf0ffe8, 0x8cc498},
        {"blue_star", 0x1c3478, 0x4c84e0, 0x84b8ff, 0xf2f8ff, 0x90a8e0},
        {"indigo_star", 0x2c2070, 0x6450d0, 0x988cfc, 0xf4f0ff, 0xa094d8},
    };
    for (const auto& sun : SUNS) {
        TXT_template t = make_cloudy_template(sun.name,
                                              {{0, sun.spot},
                                               {0.06f, sun.spot},
                                               {0.12f, sun.dark},
                                               {0.35f, sun.dark},
                                               {0.55f, sun.middle},
                                               {0.85f, sun.bright},
                                               {1, 0xffffff}},
                                              0.014f, 5, 0.6f);
        TXT_layer& cells = t.layers[1];
        set_colours(cells, {{0, sun.lanes}, {0.35f, 0xffffff}, {1, 0xffffff}});
        cells.type = TX_VORONOI;
        cells.settings.voronoi_frequency = 0.05f;
        // The value of a point is the difference between its distances to the two nearest middles of cells: 0
        // on the border between two cells, and at most 1.
        cells.settings.dual_distance = cells.settings.clamp = 1;
        cells.settings.norm_clamp = 0;  // make_template has set it, but it would raise 0 to 0.5
        // The template's only step multiplies layer 0 by layer 1 and copies the result into the picture.
        // make_template has already set uses_layer[0].
        t.steps[0].uses_layer[1] = t.steps[0].multiply = t.steps[0].copy_into = 1;
        add_template(jobs, "planets/sun_templates", t);
    }
}

// A nebula has two clouds that shine through each other, dark enough for stars to stand out. Never add or
// remove a row: each star system chooses a nebula at random, so most would get another one.
static void add_nebulae(std::vector<Job>& jobs) {
    struct Cloud {  // colours, from the thin edge of the cloud to its thickest part
        uint32_t veil, body, core;
    };
    static constexpr struct {
        const char* name;
        float frequency;
        Cloud clouds[2];
    } NEBULAE[] = {
        {"nebula01_rose", 0.0035f, {{0x0e0e30, 0x461a54, 0x963c60}, {0x081a2c, 0x14405c, 0x3c7c8c}}},
        {"nebula02_teal", 0.0030f, {{0x04181e, 0x0c4450, 0x3c8c88}, {0x0c0c28, 0x242c64, 0x5460a0}}},
        {"nebula03_ember", 0.0040f, {{0x1c0a08, 0x5c2414, 0xa85c34}, {0x14081c, 0x40183c, 0x783c58}}},
        {"nebula04_deep", 0.0026f, {{0x060a1e, 0x14244c, 0x345c94}, {0x0c0618, 0x24143c, 0x4c3470}}},
        {"nebula05_moss", 0.0036f, {{0x08160c, 0x1c4424, 0x588454}, {0x041418, 0x103c44, 0x34747c}}},
        {"nebula06_dusk", 0.0032f, {{0x180a14, 0x4c1c34, 0x8c4454}, {0x0a0c20, 0x20285c, 0x48589c}}},
        {"nebula07_gold", 0.0044f, {{0x18100a, 0x4c3818, 0x947440}, {0x180808, 0x441818, 0x7c3c30}}},
        {"nebula08_faint", 0.0028f, {{0x04060e, 0x0c1428, 0x24344c}, {0x08060c, 0x181024, 0x342844}}},
    };
    for (const auto& nebula : NEBULAE) {
        // The colours of both layers follow below.
        TXT_template t = make_cloudy_template(nebula.name, {{0, 0}, {1, 0}}, nebula.frequency, 7, 0.6f);
        for (int i = 0; i < 2; ++i) {
            const Cloud& c = nebula.clouds[i];
            set_colours(t.layers[i],
                        {{0, 0}, {0.42f, 0x010103}, {0.57f, c.veil}, {0.72f, c.body}, {1, c.core}});
            t.layers[i].settings.amplitude = 0.75f;
        }
        // The first step copies the first cloud (layer 0) into the picture, and the second step mixes the
        // second cloud into it. make_template has already set steps[0].uses_layer[0].
        t.steps[0].copy_into = 1;
        t.steps[1].uses_layer[1] = t.steps[1].mix_into = 1;
        add_template(jobs, "nebula_templates", t);
    }
}

void add_sky_templates(std::vector<Job>& jobs) {
    add_atmospheres(jobs);
    add_suns(jobs);
    add_nebulae(jobs);
}
