// Life-bearing worlds, deserts and rocks. The noise is also the height of the ground: the sea ends at 0.5, and
// below 0.47 all is one flat floor. So colours stand at heights, from the bottom up.
#include "templates.h"

struct Shape {
    float frequency, persistence, lacunarity;
    bool both_ways;  // land rises out of the sea wherever the noise goes far from 0: more and smaller pieces
};
static constexpr Shape CONTINENTS = {0.0028f, 0.61f, 2.07f, false};
static constexpr Shape SUPERCONTINENT = {0.0021f, 0.62f, 2.11f, false};
static constexpr Shape LOWLANDS = {0.0036f, 0.55f, 2.03f, false};
static constexpr Shape ISLANDS = {0.0034f, 0.58f, 2.13f, true};
static constexpr Shape BROKEN_COASTS = {0.0026f, 0.67f, 2.17f, false};
static constexpr Shape CHAINS = {0.0024f, 0.64f, 1.93f, true};

// From the deep sea to the shallows.
static const Colours BLUE_SEA = {{0, 0x020a24}, {0.25f, 0x04143a}, {0.40f, 0x082656}, {0.46f, 0x0f3c72},
                                 {0.485f, 0x1f6290}, {0.498f, 0x4a9aa8}};
static const Colours TROPICAL_SEA = {{0, 0x01122e}, {0.25f, 0x032a54}, {0.38f, 0x064a78}, {0.45f, 0x0c7496},
                                     {0.48f, 0x2ca6ae}, {0.498f, 0x7fd6c4}};
static const Colours GREY_SEA = {{0, 0x080e18}, {0.25f, 0x101c2c}, {0.40f, 0x1b2f42}, {0.46f, 0x2b4658},
                                 {0.485f, 0x44636f}, {0.498f, 0x7c9494}};
static const Colours GREEN_SEA = {{0, 0x021412}, {0.25f, 0x062a26}, {0.40f, 0x0c443a}, {0.46f, 0x196250},
                                  {0.485f, 0x3b8a6a}, {0.498f, 0x86b98c}};
static const Colours VIOLET_SEA = {{0, 0x0a0620}, {0.25f, 0x160e3c}, {0.40f, 0x261c5e}, {0.46f, 0x3a3280},
                                   {0.485f, 0x5c5ca2}, {0.498f, 0x9a9cc8}};

// From the beach to the peaks: beach 0.50, grass 0.56, tundra 0.67, rock 0.76, snow 0.86.
static const Colours GREEN_LAND = {{0.502f, 0xb0a678}, {0.515f, 0x7c8450}, {0.53f, 0x55722f}, {0.56f, 0x35602a},
                                   {0.59f, 0x2a5124}, {0.62f, 0x3f5f2a}, {0.65f, 0x2c4b25}, {0.68f, 0x57603a},
                                   {0.72f, 0x77694a}, {0.76f, 0x695845}, {0.80f, 0x857764}, {0.85f, 0x9c948a},
                                   {0.88f, 0xe4e8ec}, {1, 0xffffff}};
static const Colours JUNGLE = {{0.502f, 0xc0b684}, {0.512f, 0x5f7a3c}, {0.53f, 0x27561f}, {0.56f, 0x1a4a1c},
                               {0.60f, 0x123c18}, {0.64f, 0x1f4c1e}, {0.68f, 0x16401c}, {0.72f, 0x375628},
                               {0.77f, 0x54603a}, {0.82f, 0x6a6650}, {0.88f, 0x8b887c}, {0.94f, 0xd8dad8}, {1, 0xf4f6f6}};
static const Colours SAVANNAH = {{0.502f, 0xcfc08c}, {0.515f, 0xa89c58}, {0.54f, 0x8d8a42}, {0.57f, 0xa3924a},
                                 {0.61f, 0x877a3a}, {0.65f, 0xa88a4c}, {0.69f, 0x94703c}, {0.74f, 0xa37a4c},
                                 {0.79f, 0x845e40}, {0.84f, 0x9c7c60}, {0.90f, 0xc8b8a4}, {1, 0xf2ece4}};
static const Colours COLD_LAND = {{0.502f, 0x8e8f84}, {0.515f, 0x66705c}, {0.54f, 0x43563f}, {0.58f, 0x34483a},
                                  {0.62f, 0x4e5e4c}, {0.66f, 0x6f7768}, {0.70f, 0x8c9088}, {0.74f, 0xb6bcbc},
                                  {0.78f, 0xdde4e8}, {0.84f, 0xeef4f8}, {0.90f, 0xdce8f2}, {1, 0xffffff}};
static const Colours RED_LEAVES = {{0.502f, 0xb09a80}, {0.515f, 0x8a6448}, {0.54f, 0x7a3a24}, {0.57f, 0x8e3f20},
                                   {0.60f, 0x6a2a1c}, {0.64f, 0x9a5426}, {0.68f, 0x7c4a2c}, {0.73f, 0x6e5846},
                                   {0.79f, 0x80705f}, {0.85f, 0xa09890}, {0.89f, 0xe6e4e4}, {1, 0xffffff}};
static const Colours VIOLET_LEAVES = {{0.502f, 0xc4b6a4}, {0.515f, 0x8c7690}, {0.54f, 0x5e3f74}, {0.57f, 0x4c2f66},
                                      {0.61f, 0x6a3f78}, {0.65f, 0x46305a}, {0.69f, 0x6c5470}, {0.74f, 0x7d6f78},
                                      {0.80f, 0x968c8e}, {0.86f, 0xb8b4b6}, {0.90f, 0xeeeaf2}, {1, 0xffffff}};

// Lines of a lighter and a darker colour in turn, as weather lays them bare or wind piles them up.
static Colours layers(float from, float to, int count, uint32_t light, uint32_t dark) {
    Colours lines;
    for (int i = 0; i < count; ++i)
        lines.push_back({from + (to - from) * float(i) / float(count), i % 2 ? dark : light});
    return lines;
}

static Colours operator+(Colours below, const Colours& above) {
    below.insert(below.end(), above.begin(), above.end());
    return below;
}

struct World {
    const char* name;
    Shape shape;
    Colours colours;
};

static const World LIFE[] = {
    {"life01_temperate", CONTINENTS, BLUE_SEA + GREEN_LAND},
    {"life02_islands", ISLANDS, TROPICAL_SEA + JUNGLE},
    {"life03_savannah", BROKEN_COASTS, BLUE_SEA + SAVANNAH},
    {"life04_cold", CONTINENTS, GREY_SEA + COLD_LAND},
    {"life05_jungle", SUPERCONTINENT, GREEN_SEA + JUNGLE},
    {"life06_autumn", LOWLANDS, BLUE_SEA + RED_LEAVES},
    {"life07_violet", CHAINS, VIOLET_SEA + VIOLET_LEAVES},
    {"life08_lagoons", BROKEN_COASTS, TROPICAL_SEA + GREEN_LAND},
    {"life09_plains", SUPERCONTINENT, GREY_SEA + GREEN_LAND},
    {"life10_reefs", CHAINS, TROPICAL_SEA + SAVANNAH},
};

static const World DESERT[] = {
    {"desert01_dunes", LOWLANDS,
     layers(0, 0.48f, 18, 0xb98f5e, 0xa0764a) +
         Colours{{0.49f, 0x96704a}, {0.53f, 0xa87f54}, {0.60f, 0x8e6442}, {0.68f, 0xa67c58}, {0.76f, 0x7d5a42}, {0.86f, 0x94765e}, {1, 0xc8b49c}}},
    {"desert02_rifts", CONTINENTS,
     {{0, 0x6e4630}, {0.30f, 0x8a5c3e}, {0.38f, 0x9a6c48}, {0.40f, 0x3c2018}, {0.408f, 0x2c1612}, {0.415f, 0xb08058}, {0.47f, 0xa27450},
      {0.53f, 0xb4875e}, {0.592f, 0xa87850}, {0.596f, 0x4a2a1e}, {0.604f, 0x3a1e16}, {0.608f, 0xc49a70}, {0.70f, 0x9a6a4a}, {0.80f, 0x7c5540}, {0.90f, 0xa08068}, {1, 0xd0bca8}}},
};

static const World ROCK[] = {
    {"rock01_craters", {0.010f, 0.42f, 2.1f, false},
     {{0, 0x3a3836}, {0.24f, 0x4a4846}, {0.27f, 0x55524f}, {0.29f, 0xa8a49e}, {0.31f, 0x8a8782}, {0.40f, 0x73706c}, {0.5f, 0x7c7974}, {0.6f, 0x6a6763}, {0.70f, 0x85817b}, {0.8f, 0x96928b}, {1, 0xb4b0a8}}},
    {"rock02_maria", CONTINENTS,
     {{0, 0x34322f}, {0.40f, 0x45423f}, {0.47f, 0x54514c}, {0.50f, 0x75716b}, {0.56f, 0x7f7b74}, {0.6f, 0x8c877f}, {0.66f, 0x79756e}, {0.74f, 0x958f87}, {0.86f, 0xa7a199}, {1, 0xc2bdb4}}},
};

static void add(std::vector<Job>& jobs, const char* folder, const World& world) {
    TXT_template t = make_template(world.name, world.colours);
    TXT_settings& s = t.layers[0].settings;
    s.frequency = world.shape.frequency;
    s.amplitude = 0.9f;
    s.octaves = 7;
    s.persistence = world.shape.persistence;
    s.lacunarity = world.shape.lacunarity;
    s.norm_clamp = !world.shape.both_ways;
    s.abs_clamp = world.shape.both_ways;
    add_template(jobs, folder, t);
}

void add_planet_templates(std::vector<Job>& jobs) {
    for (const World& world : LIFE) add(jobs, "planets/life_templates", world);
    for (const World& world : DESERT) add(jobs, "planets/desert_templates", world);
    for (const World& world : ROCK) add(jobs, "planets/rock_templates", world);
}
