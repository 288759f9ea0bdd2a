// Life-bearing worlds, deserts and rocks. The noise is also the height of the ground: the sea ends at 0.5,
// and below 0.47 all is one flat floor. So colours stand at heights, from the bottom up.
#include "templates.h"

// How land and sea are cut. Larger amplitudes would raise mountains out of the air.
struct Shape {
    float frequency, amplitude, persistence, lacunarity;
};
static constexpr Shape CONTINENTS = {0.0040f, 0.85f, 0.58f, 2.07f};
static constexpr Shape BROAD = {0.0034f, 0.85f, 0.60f, 2.11f};
static constexpr Shape SMOOTH = {0.0044f, 0.95f, 0.50f, 2.03f};
static constexpr Shape BROKEN = {0.0042f, 0.80f, 0.65f, 2.17f};
static constexpr Shape ISLANDS = {0.0062f, 0.85f, 0.60f, 2.13f};
static constexpr Shape SWEPT = {0.0048f, 1.00f, 0.40f, 2.19f};
static constexpr Shape PITTED = {0.0150f, 1.00f, 0.27f, 2.83f};
static constexpr Shape FINELY_PITTED = {0.0270f, 1.00f, 0.30f, 2.57f};

static Colours operator+(Colours below, const Colours& above) {
    below.insert(below.end(), above.begin(), above.end());
    return below;
}

// Lines of two colours in turn, as weather lays them bare or wind piles them up.
static Colours lines(float from, float to, int count, uint32_t light, uint32_t dark) {
    Colours all;
    for (int i = 0; i < count; ++i)
        all.push_back({from + (to - from) * float(i) / float(count), i % 2 ? dark : light});
    return all;
}

// ---- life: from the deep sea to the shallows
static const Colours BLUE_SEA = {{0, 0x020a24},     {0.25f, 0x04143a},  {0.40f, 0x082656},
                                 {0.46f, 0x0f3c72}, {0.485f, 0x1f6290}, {0.498f, 0x4a94a4}};
static const Colours TROPICAL_SEA = {{0, 0x01122e},     {0.25f, 0x032a54}, {0.38f, 0x064a78},
                                     {0.45f, 0x0c7496}, {0.48f, 0x2ca6ae}, {0.498f, 0x7fd0c0}};
static const Colours GREY_SEA = {{0, 0x080e18},     {0.25f, 0x101c2c},  {0.40f, 0x1b2f42},
                                 {0.46f, 0x2b4658}, {0.485f, 0x44636f}, {0.498f, 0x748c8c}};
static const Colours GREEN_SEA = {{0, 0x021412},     {0.25f, 0x062a26},  {0.40f, 0x0c443a},
                                  {0.46f, 0x196250}, {0.485f, 0x3b8a6a}, {0.498f, 0x7eb086}};
static const Colours VIOLET_SEA = {{0, 0x0a0620},     {0.25f, 0x160e3c},  {0.40f, 0x261c5e},
                                   {0.46f, 0x3a3280}, {0.485f, 0x5c5ca2}, {0.498f, 0x9090c0}};

// From the beach to the peaks: grass from 0.56, tundra 0.67, rock 0.76, snow 0.86.
static const Colours GREEN_LAND = {
    {0.502f, 0xb0a678}, {0.515f, 0x7c8450}, {0.53f, 0x55722f}, {0.56f, 0x35602a}, {0.59f, 0x2a5124},
    {0.62f, 0x3f5f2a},  {0.65f, 0x2c4b25},  {0.68f, 0x57603a}, {0.72f, 0x77694a}, {0.76f, 0x695845},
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

struct World {
    const char* name;
    Shape shape;
    Colours colours;
};

static const World LIFE[] = {
    {"life01_temperate", CONTINENTS, BLUE_SEA + GREEN_LAND},
    {"life02_islands", ISLANDS, TROPICAL_SEA + JUNGLE},
    {"life03_savannah", BROKEN, BLUE_SEA + SAVANNAH},
    {"life04_cold", CONTINENTS, GREY_SEA + COLD_LAND},
    {"life05_jungle", BROAD, GREEN_SEA + JUNGLE},
    {"life06_autumn", SMOOTH, BLUE_SEA + AUTUMN},
    {"life07_violet", BROKEN, VIOLET_SEA + VIOLET_LAND},
    {"life08_lagoons", BROKEN, TROPICAL_SEA + GREEN_LAND},
    {"life09_plains", BROAD, GREY_SEA + GREEN_LAND},
    {"life10_reefs", ISLANDS, TROPICAL_SEA + SAVANNAH},
};

// ---- deserts: red and brown ones share these, so they keep to middle tones. Their seas are dust.
static const Colours DUNES_HIGH = {{0.49f, 0x96704a}, {0.53f, 0xa87f54}, {0.60f, 0x8e6442}, {0.68f, 0xa67c58},
                                   {0.76f, 0x7d5a42}, {0.86f, 0x94765e}, {1, 0xc8b49c}};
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
static const Colours MESAS_LOW = {{0, 0x8c6a48}, {0.25f, 0xa07c54}, {0.45f, 0xac885e}, {0.52f, 0xa27c54}};
static const Colours MESAS_HIGH = {{0.90f, 0x9c7458}, {1, 0xc0a48c}};
static const Colours ASH = {{0, 0x38302a},     {0.30f, 0x463c34}, {0.42f, 0x584a3e}, {0.48f, 0x6c5848},
                            {0.53f, 0x7e6650}, {0.60f, 0x6a5442}, {0.68f, 0x8c7258}, {0.76f, 0x5e4c3e},
                            {0.86f, 0x7e6c5c}, {1, 0xa8988a}};
static const Colours OCHRE_HIGH = {{0.38f, 0xb49858}, {0.48f, 0xc0a468}, {0.52f, 0xa88848},
                                   {0.58f, 0x94703c}, {0.64f, 0xb0904e}, {0.70f, 0x8a6438},
                                   {0.76f, 0x745434}, {0.86f, 0x947658}, {1, 0xd0bc98}};
static const Colours BADLANDS_LOW = {{0, 0x6e4e3a}, {0.30f, 0x86624a}, {0.46f, 0x9c765a}};
static const Colours BADLANDS_HIGH = {{0.76f, 0x6a4a3a}, {0.86f, 0x907460}, {1, 0xbca690}};

static const World DESERT[] = {
    {"desert01_dunes", SWEPT, lines(0, 0.48f, 18, 0xb98f5e, 0xa0764a) + DUNES_HIGH},
    {"desert02_rifts", SWEPT, RIFTS},
    {"desert03_rust", BROAD, RUST},
    {"desert04_salt", BROKEN, SALT},
    {"desert05_mesas", SWEPT, MESAS_LOW + lines(0.54f, 0.90f, 24, 0xb4805a, 0x85523a) + MESAS_HIGH},
    {"desert06_ash", BROKEN, ASH},
    {"desert07_ochre", CONTINENTS, lines(0, 0.36f, 8, 0xa88a50, 0x9a7a44) + OCHRE_HIGH},
    {"desert08_badlands", SWEPT, BADLANDS_LOW + lines(0.50f, 0.74f, 12, 0xa88062, 0x74503c) + BADLANDS_HIGH},
};

// ---- rocks: red, brown and grey ones share these
static const Colours CRATERS = {{0, 0x504d49},     {0.14f, 0x5a5652}, {0.18f, 0x65615c}, {0.19f, 0x6c6863},
                                {0.20f, 0xb8b3ab}, {0.22f, 0xa29d95}, {0.28f, 0x8c8881}, {0.38f, 0x7c7872},
                                {0.55f, 0x77736e}, {0.70f, 0x807c76}, {0.79f, 0x8f8a83}, {0.805f, 0xb4afa7},
                                {0.82f, 0x77736d}, {0.86f, 0x625e59}, {1, 0x56524e}};
static const Colours MARIA = {{0, 0x34322f},     {0.40f, 0x45423f}, {0.47f, 0x54514c}, {0.50f, 0x75716b},
                              {0.56f, 0x7f7b74}, {0.6f, 0x8c877f},  {0.66f, 0x79756e}, {0.74f, 0x958f87},
                              {0.86f, 0xa7a199}, {1, 0xc2bdb4}};
static const Colours POCKED = {{0, 0x4c463f},     {0.15f, 0x57504a}, {0.19f, 0x645d55}, {0.20f, 0xaea598},
                               {0.23f, 0x958c80}, {0.30f, 0x7d756b}, {0.5f, 0x867e73},  {0.64f, 0x766e64},
                               {0.76f, 0x8d857a}, {0.79f, 0xb4aca0}, {0.80f, 0x655e55}, {0.86f, 0x544e46},
                               {1, 0x4a453e}};
static const Colours CRACKS = {{0, 0x8e877c},      {0.30f, 0xa49c90},  {0.40f, 0xb0a89c},  {0.435f, 0xb4aca0},
                               {0.44f, 0x6a5444},  {0.446f, 0xa89c8e}, {0.493f, 0xb8b0a4}, {0.50f, 0x5c4638},
                               {0.507f, 0xb0a698}, {0.553f, 0xbcb4a8}, {0.56f, 0x6c5646},  {0.566f, 0xb0a89c},
                               {0.66f, 0xa09888},  {0.80f, 0x8c8476},  {1, 0xc8c2b8}};
static const Colours HIGHLANDS = {{0, 0x4c433b},     {0.40f, 0x5d5248}, {0.47f, 0x6b5f54},
                                  {0.53f, 0x7d7064}, {0.60f, 0x6f6358}, {0.67f, 0x8a7d70},
                                  {0.76f, 0x786c60}, {0.86f, 0x9c9084}, {1, 0xbcb2a6}};
static const Colours IRON = {{0, 0x4e392f},     {0.19f, 0x5c4336}, {0.21f, 0x6a4d3d}, {0.22f, 0xa68870},
                             {0.25f, 0x8c6c56}, {0.33f, 0x775a4a}, {0.50f, 0x74584a}, {0.66f, 0x705446},
                             {0.80f, 0x7e6250}, {0.90f, 0x8c6e5a}, {1, 0xa88e7a}};
static const Colours LAYERS_LOW = {{0, 0x5a564f}, {0.40f, 0x6a655d}};
static const Colours LAYERS_HIGH = {{0.85f, 0x827c72}, {1, 0xb0aaa0}};
static const Colours SLATE = {{0, 0x33363a},     {0.35f, 0x43464a}, {0.46f, 0x54575a},
                              {0.5f, 0x686a6b},  {0.56f, 0x5a5c5e}, {0.64f, 0x767776},
                              {0.76f, 0x626362}, {0.86f, 0x868683}, {1, 0xaaa9a4}};

static const World ROCK[] = {
    {"rock01_craters", PITTED, CRATERS},
    {"rock02_maria", CONTINENTS, MARIA},
    {"rock03_pocked", FINELY_PITTED, POCKED},
    {"rock04_cracks", SWEPT, CRACKS},
    {"rock05_highlands", BROKEN, HIGHLANDS},
    {"rock06_iron", PITTED, IRON},
    {"rock07_layers", SWEPT, LAYERS_LOW + lines(0.44f, 0.84f, 20, 0x8c867c, 0x6e6860) + LAYERS_HIGH},
    {"rock08_slate", ISLANDS, SLATE},
};

static void add(std::vector<Job>& jobs, const char* folder, const World& world) {
    TXT_template t = make_template(world.name, world.colours);
    TXT_settings& s = t.layers[0].settings;
    s.frequency = world.shape.frequency;
    s.amplitude = world.shape.amplitude;
    s.octaves = 7;
    s.persistence = world.shape.persistence;
    s.lacunarity = world.shape.lacunarity;
    add_template(jobs, folder, t);
}

void add_planet_templates(std::vector<Job>& jobs) {
    for (const World& world : LIFE) add(jobs, "planets/life_templates", world);
    for (const World& world : DESERT) add(jobs, "planets/desert_templates", world);
    for (const World& world : ROCK) add(jobs, "planets/rock_templates", world);
}
