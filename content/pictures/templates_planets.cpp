// Texture templates of planets with life, of deserts and of rocky planets. The same noise, from 0 to 1, gives
// each point of a planet its colour and the height of its ground. So colours are listed by height, from 0
// (lowest) to 1. The sea ends at 0.5, and its floor is flat below 0.47.
#include "templates.h"

namespace {
// The shape of continents and mountains: settings of the noise from which the game computes the height of
// the ground. With larger amplitudes, mountains could be higher than the atmosphere.
struct Relief {
    float frequency;    // how fine the noise is: larger for smaller continents
    float amplitude;    // height of the mountains
    float persistence;  // how strong the finer parts of the noise are: larger for rougher ground
    float lacunarity;   // how much finer each part of the noise is than the part before
};
}  // namespace
static constexpr Relief CONTINENTS = {0.0040f, 0.85f, 0.58f, 2.07f};
static constexpr Relief BROAD = {0.0034f, 0.85f, 0.60f, 2.11f};
static constexpr Relief SMOOTH = {0.0044f, 0.95f, 0.50f, 2.03f};
static constexpr Relief BROKEN = {0.0042f, 0.80f, 0.65f, 2.17f};
static constexpr Relief ISLANDS = {0.0062f, 0.85f, 0.60f, 2.13f};
static constexpr Relief SWEPT = {0.0048f, 1.00f, 0.40f, 2.19f};
static constexpr Relief PITTED = {0.0150f, 1.00f, 0.27f, 2.83f};
static constexpr Relief FINELY_PITTED = {0.0270f, 1.00f, 0.30f, 2.57f};

static Colours operator+(Colours below, const Colours& above) {
    below.insert(below.end(), above.begin(), above.end());
    return below;
}

// Layers of rock or ripples of sand.
static Colours make_stripes(float from, float to, int count, uint32_t light, uint32_t dark) {
    Colours all;
    for (int i = 0; i < count; ++i)
        all.push_back({from + (to - from) * float(i) / float(count), i % 2 ? dark : light});
    return all;
}

// ---- seas of planets with life, from the deep sea to the beach
static const Colours BLUE_SEA = {{0, 0x020a24},     {0.25f, 0x04143a},  {0.40f, 0x082656},
                                 {0.46f, 0x0f3c72}, {0.485f, 0x1f6290}, {0.498f, 0x4a94a4}};
static const Colours TROPICAL_SEA = {{0, 0x01122e},     {0.25f, 0x032a54}, {0.38f, 0x064a78},
                                     {0.45f, 0x0c7496}, {0.48f, 0x2ca6ae}, {0.498f, 0x7fd0c0}};
static const Colours PACK_ICE = {{0, 0x050d1a},     {0.25f, 0x0b1d30}, {0.40f, 0x16364e},
                                 {0.44f, 0x29546c}, {0.45f, 0xa8c2d0}, {0.46f, 0x6f95aa},
                                 {0.47f, 0xc6d9e2}, {0.48f, 0x9bb9c8}, {0.498f, 0xdde8ee}};
static const Colours GREEN_SEA = {{0, 0x031c1a},     {0.25f, 0x093a34},  {0.40f, 0x16604f},
                                  {0.46f, 0x348a70}, {0.485f, 0x6aae8a}, {0.498f, 0xaecf9e}};
static const Colours VIOLET_SEA = {{0, 0x0a0620},     {0.25f, 0x160e3c},  {0.40f, 0x261c5e},
                                   {0.46f, 0x3a3280}, {0.485f, 0x5c5ca2}, {0.498f, 0x9090c0}};
static const Colours MILKY_SEA = {{0, 0x0e5a74},     {0.25f, 0x1f8496}, {0.38f, 0x40a8ae},
                                  {0.45f, 0x74c6c0}, {0.48f, 0xa2dccc}, {0.498f, 0xd6eedc}};
static const Colours STEEL_SEA = {{0, 0x10151c},     {0.25f, 0x1e2832},  {0.40f, 0x31404c},
                                  {0.46f, 0x495c66}, {0.485f, 0x6a7d82}, {0.498f, 0x98a4a2}};
static const Colours REEF_SEA = {{0, 0x02102c},      {0.25f, 0x05285a}, {0.37f, 0x0a4886},
                                 {0.405f, 0x1272a2}, {0.41f, 0xc8807c}, {0.42f, 0xe8b49c},
                                 {0.43f, 0x3cb0b4},  {0.47f, 0x58c6bc}, {0.498f, 0xb4e4cc}};

// Land of planets with life: colours and the heights at which they begin, from the beach to the peaks. The
// game takes the ground for grass from a height of 0.56 on, for tundra from 0.67, rock from 0.76 and snow
// from 0.86.
static const Colours GREEN_LAND = {
    {0.502f, 0xb0a678}, {0.515f, 0x7c8450}, {0.53f, 0x647e36}, {0.56f, 0x4e7832}, {0.59f, 0x41682c},
    {0.62f, 0x587636},  {0.65f, 0x435f2e},  {0.68f, 0x626a40}, {0.72f, 0x77694a}, {0.76f, 0x695845},
    {0.80f, 0x857764},  {0.85f, 0x9c948a},  {0.88f, 0xe4e8ec}, {1, 0xffffff}};
static const Colours JUNGLE = {{0.502f, 0xc0b684}, {0.512f, 0x5f7a3c}, {0.53f, 0x27561f}, {0.56f, 0x1a4a1c},
                               {0.60f, 0x123c18},  {0.64f, 0x1f4c1e},  {0.68f, 0x16401c}, {0.72f, 0x375628},
                               {0.77f, 0x54603a},  {0.82f, 0x6a6650},  {0.88f, 0x8b887c}, {0.94f, 0xd8dad8},
                               {1, 0xf4f6f6}};
static const Colours SAVANNAH = {{0.502f, 0xc4b688}, {0.515f, 0x8c8c4e}, {0.53f, 0x6c7a38}, {0.56f, 0x84843e},
                                 {0.59f, 0xa3924a},  {0.62f, 0x877a3a},  {0.65f, 0xa88a4c}, {0.69f, 0x94703c},
                                 {0.74f, 0xa37a4c},  {0.79f, 0x845e40},  {0.84f, 0x9c7c60}, {0.90f, 0xc8b8a4},
                                 {1, 0xf2ece4}};
static const Colours COLD_LAND = {{0.502f, 0x8e8f84}, {0.515f, 0x66705c}, {0.54f, 0x43563f},
                                  {0.58f, 0x34483a},  {0.62f, 0x4e5e4c},  {0.66f, 0x6f7768},
                                  {0.70f, 0x8c9088},  {0.74f, 0xb6bcbc},  {0.78f, 0xdde4e8},
                                  {0.84f, 0xeef4f8},  {0.90f, 0xdce8f2},  {1, 0xffffff}};
static const Colours AUTUMN = {{0.502f, 0xa8967c}, {0.515f, 0x7c6448}, {0.54f, 0x6a3c28}, {0.57f, 0x7e4428},
                               {0.60f, 0x5a3020},  {0.64f, 0x8a5a30},  {0.68f, 0x6c4a30}, {0.73f, 0x6e5846},
                               {0.79f, 0x80705f},  {0.85f, 0xa09890},  {0.89f, 0xe6e4e4}, {1, 0xffffff}};
static const Colours VIOLET_LAND = {{0.502f, 0xc4b6a4}, {0.515f, 0x8c7690}, {0.54f, 0x5e3f74},
                                    {0.57f, 0x4c2f66},  {0.61f, 0x6a3f78},  {0.65f, 0x46305a},
                                    {0.69f, 0x6c5470},  {0.74f, 0x7d6f78},  {0.80f, 0x968c8e},
                                    {0.86f, 0xb8b4b6},  {0.90f, 0xeeeaf2},  {1, 0xffffff}};
static const Colours EMERALD = {{0.502f, 0xf0e6c4}, {0.512f, 0xd8cc9c}, {0.53f, 0x7ca04e}, {0.56f, 0x4f873c},
                                {0.60f, 0x3f7836},  {0.64f, 0x609244},  {0.68f, 0x487a3e}, {0.73f, 0x6c8c60},
                                {0.78f, 0xa49c84},  {0.84f, 0xc4bca8},  {0.90f, 0xece8dc}, {1, 0xffffff}};
static const Colours CRIMSON = {{0.502f, 0xa89c8c}, {0.515f, 0x8c6a5c}, {0.53f, 0x7c3434}, {0.56f, 0x6a1f2a},
                                {0.59f, 0x842c34},  {0.62f, 0x5a1a28},  {0.65f, 0x782c38}, {0.69f, 0x5c3038},
                                {0.73f, 0x58444a},  {0.78f, 0x6c6064},  {0.84f, 0x8c8688}, {0.89f, 0xd8d6d8},
                                {1, 0xf8f8fa}};
static const Colours CORAL_LAND = {{0.502f, 0xf2dcc0}, {0.52f, 0xe4c0a0}, {0.54f, 0xa8a05c},
                                   {0.57f, 0x7c9048},  {0.61f, 0x647c3c}, {0.65f, 0x90904c},
                                   {0.69f, 0xc09c78},  {0.74f, 0xd4ac90}, {0.80f, 0xc4988c},
                                   {0.87f, 0xe0c4b8},  {1, 0xfcf4ec}};

namespace {
struct Planet {
    const char* name;
    Relief relief;
    Colours colours;
};
}  // namespace

// Never add or remove a row in these tables, only change colours. Each planet chooses a row at random, so
// with another number of rows most planets would get other coasts and cities, also those where saved games
// take place. docs/house.md ("A texture for planets") tells how to add a texture safely.
static const Planet LIFE_PLANETS[] = {
    {"life01_temperate", CONTINENTS, BLUE_SEA + GREEN_LAND},
    {"life02_islands", ISLANDS, TROPICAL_SEA + JUNGLE},
    {"life03_savannah", BROKEN, BLUE_SEA + SAVANNAH},
    {"life04_cold", CONTINENTS, PACK_ICE + COLD_LAND},
    {"life05_jungle", BROAD, GREEN_SEA + JUNGLE},
    {"life06_autumn", SMOOTH, BLUE_SEA + AUTUMN},
    {"life07_violet", BROKEN, VIOLET_SEA + VIOLET_LAND},
    {"life08_lagoons", BROKEN, MILKY_SEA + EMERALD},
    {"life09_plains", BROAD, STEEL_SEA + CRIMSON},  // plains of red grass
    {"life10_reefs", ISLANDS, REEF_SEA + CORAL_LAND},
};

// ---- deserts, for red and for brown planets. Where planets with life have their sea (heights below 0.5),
// deserts have dry ground, and "desert06_ash" has streams of lava.
static const Colours DUNES_HIGH = {{0.50f, 0x8a5c38}, {0.54f, 0xb4885a}, {0.60f, 0x9c6c44}, {0.68f, 0x7c5034},
                                   {0.76f, 0x5e3e2e}, {0.86f, 0x7c604c}, {1, 0xb8a088}};
static const Colours RIFTS = {{0, 0x74482f},      {0.25f, 0x86583a},  {0.36f, 0x9a6a46}, {0.39f, 0xac7c54},
                              {0.40f, 0x7a4c34},  {0.41f, 0x4c2c1e},  {0.42f, 0x6a4028}, {0.44f, 0xa2704a},
                              {0.50f, 0xb08058},  {0.57f, 0xb88a60},  {0.59f, 0xc0946a}, {0.60f, 0x84563a},
                              {0.612f, 0x4e2e20}, {0.624f, 0x744830}, {0.64f, 0xa87850}, {0.70f, 0x9a6a4a},
                              {0.80f, 0x7c5540},  {0.90f, 0xa08068},  {1, 0xd0bca8}};
static const Colours RUST = {{0, 0x4a2c20},     {0.28f, 0x5c3626}, {0.40f, 0x78442c}, {0.47f, 0x8e5232},
                             {0.50f, 0xa0623c}, {0.56f, 0xb0724a}, {0.62f, 0x9c5e3a}, {0.68f, 0xb87e56},
                             {0.76f, 0x8a5a40}, {0.86f, 0xa88468}, {0.94f, 0xd8c8b8}, {1, 0xefe6dc}};
static const Colours SALT = {{0, 0xd8d0c0},     {0.25f, 0xcabfa8}, {0.38f, 0xd4c8b0}, {0.44f, 0xb8a888},
                             {0.49f, 0x9c8866}, {0.53f, 0x8c7450}, {0.60f, 0xa08458}, {0.67f, 0x846844},
                             {0.76f, 0x6e5640}, {0.86f, 0x8a7460}, {1, 0xb0a08c}};
static const Colours MESAS = {{0, 0x9c7850},     {0.25f, 0xb48c5c}, {0.44f, 0xc49c68},  {0.50f, 0xb88c5c},
                              {0.54f, 0xa87850}, {0.56f, 0x6a3826}, {0.575f, 0x9c4c30}, {0.60f, 0xb86a44},
                              {0.62f, 0x7c3c2a}, {0.64f, 0xa85838}, {0.67f, 0xc8805a},  {0.69f, 0x843f2c},
                              {0.72f, 0xb46844}, {0.76f, 0x8c4830}, {0.80f, 0xc08460},  {0.86f, 0xa46c4c},
                              {1, 0xd8b494}};
static const Colours ASH = {{0, 0x1e1a18},      {0.30f, 0x2a2421},  {0.42f, 0x3a312b},  {0.445f, 0x453a32},
                            {0.455f, 0xa84a1c}, {0.465f, 0xe09a44}, {0.475f, 0xa4481c}, {0.485f, 0x4a3c34},
                            {0.53f, 0x5c4c40},  {0.60f, 0x4c3f36},  {0.68f, 0x6a584a},  {0.76f, 0x4a3e36},
                            {0.86f, 0x6e6058},  {1, 0x9c9088}};
static const Colours OCHRE_HIGH = {{0.38f, 0xb49858}, {0.48f, 0xc0a468}, {0.52f, 0xa88848},
                                   {0.58f, 0x94703c}, {0.64f, 0xb0904e}, {0.70f, 0x8a6438},
                                   {0.76f, 0x745434}, {0.86f, 0x947658}, {1, 0xd0bc98}};
static const Colours BADLANDS = {{0, 0x7c5c54},     {0.30f, 0x946c5c}, {0.40f, 0xb08c74},  {0.44f, 0x8c6468},
                                 {0.47f, 0xc0a08c}, {0.50f, 0xd0b49c}, {0.53f, 0xa8786c},  {0.555f, 0xc89c80},
                                 {0.58f, 0x8c5c5c}, {0.61f, 0xb88c74}, {0.635f, 0xdcc4ac}, {0.66f, 0x9c6c60},
                                 {0.69f, 0x745058}, {0.73f, 0xb09080}, {0.76f, 0x8c6c64},  {0.86f, 0xa89080},
                                 {1, 0xd0bcac}};

static const Planet DESERT_PLANETS[] = {
    {"desert01_dunes", SWEPT, make_stripes(0, 0.50f, 14, 0xc89c62, 0x946638) + DUNES_HIGH},
    {"desert02_rifts", SWEPT, RIFTS},
    {"desert03_rust", BROAD, RUST},
    {"desert04_salt", BROKEN, SALT},
    {"desert05_mesas", SWEPT, MESAS},
    {"desert06_ash", BROKEN, ASH},
    {"desert07_ochre", CONTINENTS, make_stripes(0, 0.36f, 8, 0xa88a50, 0x9a7a44) + OCHRE_HIGH},
    {"desert08_badlands", SWEPT, BADLANDS},
};

// ---- rocky planets: red, brown and grey ones
static const Colours CRATERS = {{0, 0x2e2b28},     {0.14f, 0x3a3632}, {0.18f, 0x4a4641}, {0.195f, 0x6a655e},
                                {0.20f, 0xd0c8bc}, {0.22f, 0xb0a89c}, {0.26f, 0x8c867c}, {0.33f, 0x767068},
                                {0.42f, 0x6a655e}, {0.48f, 0x7c766d}, {0.55f, 0x8e877d}, {0.60f, 0x78726a},
                                {0.67f, 0x8a847b}, {0.74f, 0xa29b90}, {0.79f, 0xbcb4a8}, {0.80f, 0x5e5952},
                                {0.85f, 0x4a4641}, {1, 0x3c3834}};
static const Colours MARIA = {{0, 0x34322f},     {0.40f, 0x45423f}, {0.47f, 0x54514c}, {0.50f, 0x75716b},
                              {0.56f, 0x7f7b74}, {0.6f, 0x8c877f},  {0.66f, 0x79756e}, {0.74f, 0x958f87},
                              {0.86f, 0xa7a199}, {1, 0xc2bdb4}};
static const Colours POCKED = {{0, 0x241c18},     {0.15f, 0x3a2a20}, {0.19f, 0x5c3a24}, {0.20f, 0xa4502c},
                               {0.23f, 0xb87a3c}, {0.28f, 0xc4a058}, {0.40f, 0xb49a5c}, {0.50f, 0xc8b474},
                               {0.58f, 0xa8945a}, {0.66f, 0xc4b484}, {0.74f, 0xa88858}, {0.80f, 0xd4c8a4},
                               {0.81f, 0x8c7044}, {0.86f, 0x6c5638}, {1, 0x54442e}};
static const Colours CRACKS = {{0, 0x8ea2ac},      {0.25f, 0xa8b8be},  {0.33f, 0xb8c6c8},  {0.345f, 0xa87c68},
                               {0.355f, 0x74463a}, {0.365f, 0xa07462}, {0.38f, 0xbcc8c8},  {0.43f, 0xccd4d0},
                               {0.445f, 0xc0b8ac}, {0.45f, 0xa4806c},  {0.455f, 0xbcb8ae}, {0.485f, 0xd0d8d4},
                               {0.50f, 0xa4786a},  {0.51f, 0x643a2e},  {0.522f, 0x9c7264}, {0.54f, 0xc4ccc8},
                               {0.58f, 0xd0d6d2},  {0.592f, 0xbcb0a4}, {0.597f, 0x9c7866}, {0.602f, 0xb8b4ac},
                               {0.63f, 0xbcc8c8},  {0.65f, 0x9c7464},  {0.662f, 0x70463a}, {0.674f, 0xa48474},
                               {0.69f, 0xb0bec4},  {0.82f, 0x98acb8},  {1, 0xdce6ea}};
static const Colours HIGHLANDS = {{0, 0x2c2420},     {0.40f, 0x453630}, {0.47f, 0x5e483c}, {0.495f, 0x4c6658},
                                  {0.52f, 0x6e8672}, {0.54f, 0x84705a}, {0.62f, 0x9c7854}, {0.68f, 0x866048},
                                  {0.76f, 0xa88c70}, {0.86f, 0xc0ae98}, {1, 0xdcd2c4}};
static const Colours IRON = {{0, 0x3a241c},     {0.19f, 0x4c2e22}, {0.21f, 0x6a3c28}, {0.22f, 0xb88058},
                             {0.25f, 0xa06844}, {0.33f, 0x8c5436}, {0.50f, 0x96583a}, {0.60f, 0x84492f},
                             {0.66f, 0xa0643f}, {0.80f, 0x8a5a40}, {0.90f, 0xb08c70}, {1, 0xd8c4b0}};
static const Colours LAYERS = {{0, 0x2e2a2c},     {0.22f, 0x4c4244}, {0.30f, 0x70564a}, {0.34f, 0xa89078},
                               {0.36f, 0xbca890}, {0.38f, 0x8a6a58}, {0.42f, 0x5c4038}, {0.45f, 0x7c5c4e},
                               {0.47f, 0xb09c88}, {0.50f, 0xc4b4a0}, {0.52f, 0x988070}, {0.54f, 0x6c4c42},
                               {0.58f, 0x8c6c5c}, {0.60f, 0xb8a48e}, {0.63f, 0x7c6662}, {0.66f, 0x4c4446},
                               {0.70f, 0x787074}, {0.73f, 0xaca29c}, {0.76f, 0x8a7468}, {0.82f, 0x5e4a46},
                               {0.90f, 0xa89890}, {1, 0xdcd4cc}};
static const Colours SLATE = {{0, 0x1e2530},     {0.35f, 0x2c3744}, {0.46f, 0x3f4d5c}, {0.5f, 0x66788a},
                              {0.56f, 0x4f5e6e}, {0.64f, 0x7c8c9a}, {0.76f, 0x5e6c7a}, {0.80f, 0xa8b6c2},
                              {0.86f, 0xd0dae2}, {1, 0xeef4f8}};

static const Planet ROCK_PLANETS[] = {
    {"rock01_craters", PITTED, CRATERS},
    {"rock02_maria", CONTINENTS, MARIA},
    {"rock03_pocked", FINELY_PITTED, POCKED},  // sulphur around volcanic vents
    {"rock04_cracks", SWEPT, CRACKS},          // cracks in ice
    {"rock05_highlands", BROKEN, HIGHLANDS},   // copper, which turns green in the weather
    {"rock06_iron", PITTED, IRON},
    {"rock07_layers", SWEPT, LAYERS},
    {"rock08_slate", ISLANDS, SLATE},  // slate covered with frost
};

static void add_planet(std::vector<Job>& jobs, const char* folder, const Planet& world) {
    TXT_template t = make_template(world.name, world.colours);
    TXT_settings& s = t.layers[0].settings;
    s.frequency = world.relief.frequency;
    s.amplitude = world.relief.amplitude;
    s.octaves = 7;
    s.persistence = world.relief.persistence;
    s.lacunarity = world.relief.lacunarity;
    add_template(jobs, folder, t);
}

void add_planet_templates(std::vector<Job>& jobs) {
    for (const Planet& world : LIFE_PLANETS) add_planet(jobs, "planets/life_templates", world);
    for (const Planet& world : DESERT_PLANETS) add_planet(jobs, "planets/desert_templates", world);
    for (const Planet& world : ROCK_PLANETS) add_planet(jobs, "planets/rock_templates", world);
}
