// Texture templates of gas giants: coloured bands from the pole to the equator, mirrored on the other half,
// with streaks and storms.
#include "templates.h"

namespace {
struct Giant {
    const char* name;
    uint32_t jitter;     // how much neighbouring rows of texels differ in colour, 0 to 255
    float streak_blend;  // how clearly streaks can be seen, 0 to 1
    float storm_size;    // radius, as a share of the picture's width
    uint32_t storm_colour;
    Colours colours;
};
}  // namespace

// The colours of gas giants, from the pole (0) to the equator (1).
static const Colours AMBER = {{0, 0x6e5a4c},     {0.18f, 0x8c7058}, {0.24f, 0x7c5e48}, {0.30f, 0xc8a880},
                              {0.36f, 0xb08c64}, {0.40f, 0x9a6a48}, {0.45f, 0xc49a70}, {0.52f, 0xe0c8a0},
                              {0.62f, 0xd8b890}, {0.66f, 0xa8704c}, {0.70f, 0x8e5638}, {0.76f, 0x9c6444},
                              {0.82f, 0xb07a50}, {0.86f, 0xdcc09a}, {0.90f, 0xeadcc0}, {1, 0xf4ead4}};
static const Colours AZURE = {{0, 0x22386e},     {0.15f, 0x2c4a88}, {0.28f, 0x3f6aae}, {0.36f, 0x35589c},
                              {0.48f, 0x5a86c4}, {0.54f, 0x76a4d8}, {0.60f, 0x4a78ba}, {0.70f, 0x3f6cb4},
                              {0.80f, 0x6a98d0}, {0.86f, 0x8cb8e2}, {0.92f, 0x5c8ccc}, {1, 0x6c9cd4}};
static const Colours STRAW = {{0, 0x8c8468},     {0.12f, 0x9c9070}, {0.22f, 0xb8a880}, {0.30f, 0xa89870},
                              {0.40f, 0xccbc90}, {0.50f, 0xd8c89c}, {0.56f, 0xc4b084}, {0.66f, 0xe0d0a4},
                              {0.74f, 0xd0bc90}, {0.82f, 0xe8dab4}, {0.90f, 0xdccca0}, {1, 0xf0e4c4}};
static const Colours JADE = {{0, 0x24483c},     {0.16f, 0x30604e}, {0.26f, 0x4a8066}, {0.34f, 0x3a6c58},
                             {0.44f, 0x70a482}, {0.52f, 0x94bc94}, {0.60f, 0x588c70}, {0.70f, 0x447a64},
                             {0.78f, 0x80b08c}, {0.88f, 0xb4d0a8}, {0.94f, 0x8cb898}, {1, 0xa4c8a4}};
static const Colours EMBER = {{0, 0x381814},     {0.14f, 0x4c201a}, {0.24f, 0x6e3024}, {0.32f, 0x54241c},
                              {0.42f, 0x8c4430}, {0.50f, 0xa85c3c}, {0.56f, 0x743426}, {0.66f, 0x5c281e},
                              {0.74f, 0x985038}, {0.82f, 0xc07c50}, {0.90f, 0x8c4430}, {1, 0xa45c40}};
static const Colours VIOLET = {{0, 0x342a52},     {0.16f, 0x443868}, {0.26f, 0x60508a}, {0.34f, 0x504278},
                               {0.44f, 0x8472a8}, {0.52f, 0xa08cbc}, {0.60f, 0x6c5a94}, {0.70f, 0x5a4a82},
                               {0.78f, 0x9480b0}, {0.88f, 0xbca8cc}, {0.94f, 0x9c88b4}, {1, 0xac98c0}};
static const Colours ICE = {{0, 0x7ca4b0},     {0.20f, 0x88b4be}, {0.40f, 0x9cc8d0}, {0.55f, 0x94c0ca},
                            {0.70f, 0xa8d2d8}, {0.85f, 0xa0cad2}, {1, 0xb4dce0}};
static const Colours CHESTNUT = {{0, 0x40342c},     {0.12f, 0x54443a}, {0.20f, 0x7a6250}, {0.27f, 0x5c483a},
                                 {0.36f, 0x947860}, {0.42f, 0xb4987c}, {0.48f, 0x6c5040}, {0.56f, 0x523a2e},
                                 {0.64f, 0x8a6850}, {0.70f, 0xc4a888}, {0.76f, 0xa88868}, {0.82f, 0x6a4a38},
                                 {0.90f, 0x543828}, {0.95f, 0x9c7c60}, {1, 0xc8b090}};
static const Colours ROSE = {{0, 0x705058},     {0.16f, 0x84606a}, {0.28f, 0xb48c90}, {0.36f, 0x9c7078},
                             {0.46f, 0xccaaa8}, {0.56f, 0xe0c4bc}, {0.64f, 0xb08488}, {0.72f, 0x945c68},
                             {0.80f, 0xb88c8c}, {0.88f, 0xe8d0c8}, {1, 0xf0e0d8}};

// Never add an entry to this table or remove one: the game chooses an entry at random, so most gas giants of
// the galaxy would change their appearance.
static const Giant GIANTS[] = {
    // name, jitter, streak_blend, storm_size, storm_colour, colours
    {"giant01_amber", 10, 0.7f, 0.045f, 0xb85a38, AMBER},
    {"giant02_azure", 6, 0.75f, 0.050f, 0x1c3680, AZURE},
    {"giant03_straw", 8, 0.6f, 0.030f, 0xe8d8b0, STRAW},
    {"giant04_jade", 9, 0.7f, 0.042f, 0xd8e8b0, JADE},
    {"giant05_ember", 12, 0.8f, 0.048f, 0xf0b070, EMBER},
    {"giant06_violet", 8, 0.7f, 0.040f, 0xe0c0e8, VIOLET},
    {"giant07_ice", 4, 0.5f, 0.024f, 0xffffff, ICE},
    {"giant08_chestnut", 12, 0.8f, 0.050f, 0xe8d0b0, CHESTNUT},
    {"giant09_rose", 8, 0.7f, 0.044f, 0x8c3c48, ROSE},
};

void add_gas_giant_templates(std::vector<Job>& jobs) {
    for (const Giant& giant : GIANTS) {
        TXT_template t = make_template(giant.name, giant.colours);
        t.layers[0].type = TX_BANDS;
        TXT_settings& s = t.layers[0].settings;
        s.reflect = 1;  // the southern half of the planet mirrors the northern half
        s.band_jitter = giant.jitter;
        // Streaks carry colours up or down by at most streak_length. This distance changes by streak_power
        // from one column of texels to the next. Both are shares of the picture's height.
        s.streak_blend = giant.streak_blend;
        s.streak_length = 0.03f;
        s.streak_power = 0.003f;
        s.spot_size = giant.storm_size;
        s.spot_red = float(giant.storm_colour >> 16 & 255) / 255;
        s.spot_green = float(giant.storm_colour >> 8 & 255) / 255;
        s.spot_blue = float(giant.storm_colour & 255) / 255;
        add_template(jobs, "planets/gas_giant_templates", t);
    }
}
