// planets_benchmark.cpp: painting textures. The player waits for them when entering a system. Detailed
// textures are painted in slices, one in each frame.
#include "benchmark.h"
#include "planets/texture/texture_sphere.h"
#include "planets/texture/texture_utility.h"

static void measure_picture(const char* what, const TXT_template& t) {
    constexpr int EDGE = 512, SEED = 1;
    // The arguments are those with which the game paints (txut_create_text_map).
    measure(what, [&t] { txut_generate_temp(t, EDGE, SEED, &tx_text_generators[1], tx_blend_steps); });
}

// A slice has about this many pixels, in whole rows. `map` says which part of the planet the texture shows.
static void measure_slice(const char* what, uint32_t pixels, const TXT_sphere_map& map) {
    constexpr int SEED = 1;
    static TXT_generator g;
    static TXT_noise_table table;
    txut_set_temp_generator(tx_life_planet_temp.templates[0], SEED, g, table);
    g.image = tx_text_generators[0].image;  // paints into an image that the game has allocated
    g.image->width = g.image->height = TX_LARGEST_EDGE;
    measure(what, [&] {
        uint32_t row = 300;  // first row to paint; afterwards, the next row that isn't painted yet
        txpe_sphere_perlin_noise_ts(g, table, row, pixels, map);
    });
}

void benchmark_planets() {
    txut_init_painters();
    txut_load_templates();
    TXT_template plain;
    txut_make_plain_template(plain, "plain", 0, 0xffffff);  // noise from black to white
    measure_picture("a planet of 6 octaves, 512 x 512", plain);
    measure_picture("a life-bearing planet", tx_life_planet_temp.templates[0]);
    measure_picture("a gas giant", tx_gas_planet_temp.templates[0]);
    measure_picture("an atmosphere", tx_planet_atmos_temp.templates[1]);
    measure_picture("a nebula", tx_nebula_temp.templates[0]);
    measure_picture("a sun", tx_sun_temp[0]);
    measure_slice("a frame's slice of a near planet, 5,000 pixels", 5'000, {});  // {}: shows the whole planet
    // The part of the planet that is in sight from a ship near the ground: 30 degrees wide and high. Angles
    // are thousandths of a degree.
    measure_slice(
        "the largest slice of the ground in sight, 60,000 pixels", 60'000,
        {.turn_about_y = 40'000, .turn_about_z = 20'000, .longitudes = 30'000, .latitudes = 30'000});
}
