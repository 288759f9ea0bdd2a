// Plants: veg.bmp with the barks and leaves of all trees, the lawn of grass.bmp and the tufts of
// grass_blade.bmp.
#include <algorithm>

#include "content.h"
#include "picture.h"

// ---- leaves and blades: painted three times as large, then made smaller, for smooth insides and clean rims

constexpr int FINE = 3;

namespace {
struct Leaf {
    float x, y, tip_x, tip_y;
    float width;
    float belly = 0.4f;  // where it is widest, from foot (0) to tip (1)
    float bow = 0;       // how far its midrib bends sideways
};
}  // namespace

static float outline_at(float along, float belly) {
    if (along < belly) {
        const float rest = 1 - along / belly;
        return 1 - rest * rest;
    }
    const float out = (along - belly) / (1 - belly);
    return 1 - 0.4f * out - 0.6f * out * out;
}

// Calls paint(along, across, colour) for each texel of the leaf: along 0 to 1, across -1 to 1. The picture's
// edges match when it wraps.
template <class Paint>
static void draw_leaf(Picture& picture, const Leaf& leaf, bool wraps, Paint paint) {
    const float dx = leaf.tip_x - leaf.x, dy = leaf.tip_y - leaf.y;
    const float length = std::sqrt(dx * dx + dy * dy), reach = leaf.width / 2 + std::abs(leaf.bow) + 1;
    const int left = int(std::floor(std::min(leaf.x, leaf.tip_x) - reach));
    const int right = int(std::ceil(std::max(leaf.x, leaf.tip_x) + reach));
    const int top = int(std::floor(std::min(leaf.y, leaf.tip_y) - reach));
    const int bottom = int(std::ceil(std::max(leaf.y, leaf.tip_y) + reach));
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x) {
            const float px = float(x) - leaf.x, py = float(y) - leaf.y;
            const float along = (px * dx + py * dy) / (length * length);
            if (along < 0 || along > 1) continue;
            const float side = (px * dy - py * dx) / length - leaf.bow * 4 * along * (1 - along);
            const float half = leaf.width / 2 * outline_at(along, leaf.belly);
            if (half <= 0 || std::abs(side) > half) continue;
            int tx = x, ty = y;
            if (wraps)
                tx = (x + picture.width) % picture.width, ty = (y + picture.height) % picture.height;
            else if (x < 0 || y < 0 || x >= picture.width || y >= picture.height)
                continue;
            Colour& texel = picture.at(tx, ty);
            texel = paint(along, side / half, texel);
        }
}

// A texel is filled when half of what it stands for is; then it takes the colour of that half alone.
static void put_smaller(Picture& picture, Cell cell, const Picture& fine) {
    for (int y = 0; y < cell.height(); ++y)
        for (int x = 0; x < cell.width(); ++x) {
            Colour sum;
            int filled = 0;
            for (int fy = y * FINE; fy < (y + 1) * FINE; ++fy)
                for (int fx = x * FINE; fx < (x + 1) * FINE; ++fx) {
                    const Colour texel = fine.texels[size_t(fy) * fine.width + fx];
                    sum = sum + texel;
                    filled += texel.g > 0;
                }
            if (2 * filled > FINE * FINE)
                picture.at(cell.left + x, cell.top + y) = sum * (1.0f / float(filled));
        }
}

namespace {
struct Foliage {
    uint32_t seed;
    Colour dark, light, vein;
};
}  // namespace

// A whole leaf with midrib and side veins, a little lighter on the half that the sun meets.
static void draw_veined_leaf(Picture& fine, const Leaf& leaf, const Foliage& f, float shade, int veins) {
    const float rib = std::min(9 / leaf.width, 0.25f);
    draw_leaf(fine, leaf, false, [&](float along, float across, Colour) {
        const float out = std::abs(across);
        const float tone = 0.45f + 0.3f * along + (across < 0 ? 0.14f : -0.08f) +
                           0.35f * (fractal_noise(along * 14, across * 4, 3, f.seed) - 0.5f);
        const float place = along * float(veins) - out * 1.3f;
        const float to_vein = std::abs(place - std::floor(place) - 0.5f) * 2;  // 1 on a vein
        const float vein = std::max(smoothstep(rib * 1.4f, rib * 0.6f, out),
                                    0.5f * smoothstep(0.78f, 0.96f, to_vein) * (1 - out));
        return mix(mix(f.dark, f.light, clamp01(tone)), f.vein, vein) * shade;
    });
}

constexpr int LEAF_WIDTH = 160, LEAF_HEIGHT = 144;

static Picture blank_leaf() {
    return Picture(LEAF_WIDTH * FINE, LEAF_HEIGHT * FINE);
}

constexpr float MIDDLE = LEAF_WIDTH * FINE / 2.0f, FOOT = LEAF_HEIGHT * FINE - 1.0f, CENTRE = FOOT / 2;

static Picture paint_broad_leaf(const Foliage& f) {
    Picture fine = blank_leaf();
    draw_veined_leaf(fine, {MIDDLE, FOOT, MIDDLE, 0, 400, 0.5f}, f, 1, 9);
    return fine;
}

// Leaflets in pairs along a stalk.
static Picture paint_feathered_leaf(const Foliage& f, int pairs, float width) {
    Picture fine = blank_leaf();
    Dice dice = {f.seed};
    for (int i = 0; i < pairs; ++i) {
        const float along = (float(i) + 1.2f) / float(pairs);
        const float y = FOOT * (1 - along * 0.8f);
        const float reach = 235 * smoothstep(-0.25f, 0.45f, along) * (1 - 0.72f * along * along);
        for (int side : {-1, 1})
            draw_veined_leaf(fine,
                             {MIDDLE, y, MIDDLE + float(side) * reach, y - reach * 0.42f - 12, width, 0.45f,
                              float(side) * -8},
                             f, dice.between(0.85f, 1.08f), 7);
    }
    draw_veined_leaf(fine, {MIDDLE, FOOT * 0.2f, MIDDLE, 0, width * 1.2f}, f, 1, 7);
    draw_leaf(fine, {MIDDLE, FOOT, MIDDLE, 30, 11, 0.1f}, false,
              [&](float along, float, Colour) { return f.vein * (0.7f + 0.3f * along); });
    return fine;
}

// Five fingers from one point.
static Picture paint_hand_leaf(const Foliage& f) {
    Picture fine = blank_leaf();
    const float y = FOOT * 0.74f;
    const float tips[][3] = {
        {-215, -25, 110}, {215, -25, 110}, {-195, -195, 140}, {195, -195, 140}, {0, -316, 170}};
    for (const auto& [dx, dy, width] : tips)
        draw_veined_leaf(fine, {MIDDLE, y + 20, MIDDLE + dx, y + dy, width, 0.5f}, f, dx < 0 ? 1.05f : 0.95f,
                         8);
    draw_leaf(fine, {MIDDLE, FOOT, MIDDLE, y - 20, 14, 0.1f}, false,
              [&](float, float, Colour) { return f.vein; });
    return fine;
}

// Foliage: hundreds of small leaves around the middle of the cell, dark ones below.
static Picture paint_clump(const Foliage& f, int leaves, float length, float width, Colour blossom) {
    Picture fine = blank_leaf();
    Dice dice = {f.seed};
    for (int i = 0; i < leaves; ++i) {
        const float front = float(i) / float(leaves);
        float x, y;
        do x = dice.between(-1, 1), y = dice.between(-1, 1);
        while (std::abs(y) + 0.67f * std::abs(x) > 1);  // the leaf's mesh has six corners
        const float ragged = 0.86f + 0.14f * noise(x * 4 + 8, y * 4 + 8, f.seed + 1);
        x *= 205 * ragged, y *= 180 * ragged;
        const float turn_x = x / 200 + dice.between(-0.9f, 0.9f),
                    turn_y = y / 200 + dice.between(-0.9f, 0.6f);
        const float size = length / std::max(std::sqrt(turn_x * turn_x + turn_y * turn_y), 0.3f);
        const Leaf leaf = {MIDDLE + x, CENTRE + y, MIDDLE + x + turn_x * size, CENTRE + y + turn_y * size,
                           width};
        const float light = (0.42f + 0.58f * front) * dice.between(0.85f, 1.1f) * (1.05f - y / 900);
        if (front > 0.8f && dice.hits(0.22f) && blossom.r > 0) {
            for (int k = 0; k < 5; ++k) {
                constexpr float STAR[5][2] = {
                    {0, -1}, {0.95f, -0.31f}, {0.59f, 0.81f}, {-0.59f, 0.81f}, {-0.95f, -0.31f}};
                draw_leaf(fine,
                          {leaf.x, leaf.y, leaf.x + 15 * STAR[k][0], leaf.y + 15 * STAR[k][1], 12, 0.6f},
                          false, [&](float along, float, Colour) {
                              return mix(Colour{1, 0.85f, 0.4f}, blossom, smoothstep(0, 0.5f, along));
                          });
            }
        } else {
            draw_veined_leaf(fine, leaf, f, light, 3);
        }
    }
    return fine;
}

// ---- barks: 50 x 50 texels that match at all edges, one above the other

namespace {
enum class Grain { furrows, plates, birch, rings };

struct Bark {
    Grain grain;
    Colour dark, light;
};
}  // namespace

constexpr Bark BARKS[9] = {
    {Grain::furrows, {0.20f, 0.14f, 0.09f}, {0.52f, 0.41f, 0.30f}},  // oak
    {Grain::plates, {0.26f, 0.12f, 0.07f}, {0.64f, 0.40f, 0.26f}},   // pine
    {Grain::birch, {0.18f, 0.16f, 0.15f}, {0.88f, 0.86f, 0.80f}},
    {Grain::rings, {0.30f, 0.22f, 0.13f}, {0.66f, 0.54f, 0.36f}},    // palm
    {Grain::furrows, {0.20f, 0.22f, 0.20f}, {0.56f, 0.58f, 0.54f}},  // ash
    {Grain::plates, {0.16f, 0.17f, 0.09f}, {0.44f, 0.47f, 0.25f}},   // mossy
    {Grain::rings, {0.12f, 0.26f, 0.10f}, {0.42f, 0.62f, 0.26f}},    // green stem
    {Grain::furrows, {0.23f, 0.11f, 0.16f}, {0.58f, 0.36f, 0.42f}},  // plum
    {Grain::birch, {0.30f, 0.17f, 0.08f}, {0.74f, 0.55f, 0.32f}},    // cherry
};

static Surface paint_bark(const Bark& bark, uint32_t seed) {
    constexpr int TILE = 50;
    Surface surface(TILE, 199, {});
    for (int y = 0; y < surface.height; ++y)
        for (int x = 0; x < TILE; ++x) {
            const float u = float(x) / TILE, v = float(y % TILE) / TILE;
            const float fine = fractal_noise(u * 12, v * 6, 3, seed + 9, {12, 6});
            float height = 0;
            switch (bark.grain) {
                case Grain::furrows: {
                    const float bend = 0.35f * (noise(u * 3, v * 2, seed + 1, {3, 2}) - 0.5f);
                    height = 1 - ridge_noise((u + bend) * 7, v * 2, 3, seed, {7, 2});
                    break;
                }
                case Grain::plates: {
                    const float bend = fractal_noise(u * 6, v * 6, 2, seed + 1, {6, 6}) - 0.5f;
                    const Voronoi_point stone =
                        voronoi_noise(u * 4 + bend * 0.9f, v * 2 + bend * 0.6f, seed, {4, 2}, 0.8f);
                    height = smoothstep(0.02f, 0.25f, stone.second - stone.nearest);
                    break;
                }
                case Grain::birch:
                    height = smoothstep(0.73f, 0.63f, fractal_noise(u * 4, v * 13, 2, seed, {4, 13}));
                    break;
                case Grain::rings: {
                    const float place = v * 5 + 0.35f * noise(u * 4, v * 5, seed, {4, 5});
                    height = 0.35f + 0.65f * (place - std::floor(place));
                    break;
                }
            }
            const size_t i = surface.index(x, y);
            surface.relief[i] = height * (bark.grain == Grain::birch ? 0.8f : 2.2f) + fine * 0.7f;
            surface.colour[i] = mix(bark.dark, bark.light, clamp01(height * 0.85f + (fine - 0.5f) * 0.7f));
        }
    return surface;
}

static void make_veg(const std::string& path) {
    Picture picture(512, 512);
    for (int i = 0; i < 9; ++i)
        draw_surface(picture, {50 * i, 0, 50 * i + 49, 198}, paint_bark(BARKS[i], 3000 + 20 * uint32_t(i)));

    const Foliage beech = {3201, {0.10f, 0.26f, 0.05f}, {0.42f, 0.64f, 0.16f}, {0.68f, 0.80f, 0.40f}};
    const Foliage ash = {3202, {0.08f, 0.25f, 0.10f}, {0.32f, 0.58f, 0.24f}, {0.58f, 0.74f, 0.42f}};
    const Foliage maple = {3203, {0.34f, 0.16f, 0.04f}, {0.86f, 0.52f, 0.14f}, {0.95f, 0.78f, 0.42f}};
    const Foliage bush = {3204, {0.09f, 0.22f, 0.05f}, {0.40f, 0.62f, 0.18f}, {0.56f, 0.74f, 0.30f}};
    const Foliage spruce = {3205, {0.07f, 0.20f, 0.13f}, {0.26f, 0.50f, 0.32f}, {0.40f, 0.62f, 0.42f}};
    const Foliage fern = {3206, {0.12f, 0.28f, 0.07f}, {0.46f, 0.68f, 0.22f}, {0.44f, 0.36f, 0.18f}};
    const std::pair<std::pair<int, int>, Picture> leaves[] = {
        {{0, 208}, paint_broad_leaf(beech)},
        {{168, 208}, paint_feathered_leaf(ash, 6, 76)},
        {{336, 208}, paint_hand_leaf(maple)},
        {{0, 360}, paint_clump(bush, 620, 52, 30, {})},
        {{168, 360}, paint_clump(spruce, 700, 62, 15, {0.95f, 0.62f, 0.74f})},
        {{336, 360}, paint_feathered_leaf(fern, 13, 34)},
    };
    for (const auto& [corner, leaf] : leaves) {
        const Cell cell = {corner.first, corner.second, corner.first + LEAF_WIDTH - 1,
                           corner.second + LEAF_HEIGHT - 1};
        put_smaller(picture, cell, leaf);
    }
    write_bmp(path, picture);
}

// ---- grass

static void make_grass(const std::string& path) {
    constexpr int SIZE = 256;
    Picture fine(SIZE * FINE, SIZE * FINE);
    for (Colour& texel : fine.texels) texel = {0.16f, 0.22f, 0.07f};
    Dice dice = {3301};
    for (int i = 0; i < 16000; ++i) {
        const float x = dice.between(0, SIZE * FINE), y = dice.between(0, SIZE * FINE);
        const float patch = fractal_noise(x / (SIZE * FINE) * 4, y / (SIZE * FINE) * 4, 3, 3302, {4, 4});
        const Leaf blade = {x,
                            y,
                            x + dice.between(-16, 16),
                            y - dice.between(10, 30),
                            dice.between(3, 6),
                            0.2f,
                            dice.between(-3, 3)};
        const Colour colour = mix(Colour{0.22f, 0.36f, 0.09f}, Colour{0.47f, 0.56f, 0.2f},
                                  clamp01(patch * 1.6f - 0.4f + dice.between(-0.25f, 0.25f)));
        draw_leaf(fine, blade, true,
                  [&](float along, float, Colour) { return colour * (0.72f + 0.42f * along); });
    }
    Picture picture(SIZE, SIZE);
    put_smaller(picture, {0, 0, SIZE - 1, SIZE - 1}, fine);
    write_bmp(path, picture);
}

// A tuft is drawn on a triangle that stands on its point, with the ground at five sevenths of the way down
// and four times as wide as high. So blades are thin, and those at its sides short.
static void paint_tuft(Picture& picture, Cell cell, const Foliage& f) {
    Picture fine(cell.width() * FINE, cell.height() * FINE);
    const float width = float(fine.width), height = float(fine.height);
    Dice dice = {f.seed};
    constexpr int BLADES = 34;
    for (int i = 0; i < BLADES; ++i) {
        const float aside = dice.between(-1, 1), tone = dice.between(0.8f, 1.15f);
        const float top = dice.between(0.04f, 0.45f), reach = 0.42f * (1 - top) * aside;
        const Leaf blade = {width * (0.5f + 0.07f * aside),
                            height * 0.85f,
                            width * (0.5f + reach),
                            height * top,
                            dice.between(4, 6.5f),
                            0.3f,
                            -8 * aside};
        draw_leaf(fine, blade, false,
                  [&](float along, float, Colour) { return mix(f.dark, f.light, along) * tone; });
    }
    put_smaller(picture, cell, fine);
}

static void make_grass_blade(const std::string& path) {
    Picture picture(256, 256);
    paint_tuft(picture, {0, 10, 98, 92}, {3401, {0.2f, 0.36f, 0.08f}, {0.56f, 0.74f, 0.26f}, {}});
    paint_tuft(picture, {100, 10, 200, 92}, {3402, {0.24f, 0.34f, 0.1f}, {0.72f, 0.70f, 0.34f}, {}});
    write_bmp(path, picture);
}

void add_plant_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/veg.bmp", make_veg});
    jobs.push_back({"textures/grass.bmp", make_grass});
    jobs.push_back({"textures/grass_blade.bmp", make_grass_blade});
}
