// Paints plants: veg.bmp with the barks and leaves of all trees, grass.bmp with lawn, and grass_blade.bmp
// with tufts of grass.
#include <algorithm>
#include <cmath>

#include "content.h"
#include "picture.h"

// ---- leaves and blades of grass

// Leaves are painted this many times as large, then scaled down, so that they look smooth.
constexpr int SCALE = 3;

namespace {
struct Leaf {
    float x, y, tip_x, tip_y;  // where its stalk begins, and its tip, in texels
    float width;
    float widest = 0.4f;  // where the leaf is widest, from stalk (0) to tip (1)
    float bow = 0;        // how far its middle bends sideways, in texels
};
}  // namespace

// Returns the width at a point between stalk (0) and tip (1), as a share of the leaf's greatest width.
static float det_leaf_width(float along, float widest) {
    if (along < widest) {
        const float before = 1 - along / widest;  // 1 at the stalk, 0 where the leaf is widest
        return 1 - before * before;
    }
    const float behind = (along - widest) / (1 - widest);  // 0 where the leaf is widest, 1 at the tip
    return 1 - 0.4f * behind - 0.6f * behind * behind;
}

// paint(along, across, old colour) returns the colour of a texel. `along` runs from 0 at the stalk to 1 at
// the tip, `across` from -1 to 1. If the picture `repeats`, a leaf that crosses its edge continues at the
// opposite edge; otherwise it is cut off there.
static void draw_leaf(Picture& picture, const Leaf& leaf, auto paint, bool repeats = false) {
    const float dx = leaf.tip_x - leaf.x, dy = leaf.tip_y - leaf.y;
    const float length = std::sqrt(dx * dx + dy * dy);
    // The greatest distance between the leaf's edge and the straight line from its stalk to its tip.
    const float margin = leaf.width / 2 + std::abs(leaf.bow) + 1;
    const int left = int(std::floor(std::min(leaf.x, leaf.tip_x) - margin));
    const int right = int(std::ceil(std::max(leaf.x, leaf.tip_x) + margin));
    const int top = int(std::floor(std::min(leaf.y, leaf.tip_y) - margin));
    const int bottom = int(std::ceil(std::max(leaf.y, leaf.tip_y) + margin));
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x) {
            const float px = float(x) - leaf.x, py = float(y) - leaf.y;
            const float along = (px * dx + py * dy) / (length * length);
            if (along < 0 || along > 1) continue;
            // Distance from the middle line of the leaf, which is bent aside by `bow` texels.
            const float side = (px * dy - py * dx) / length - leaf.bow * 4 * along * (1 - along);
            const float half_width = leaf.width / 2 * det_leaf_width(along, leaf.widest);
            if (half_width <= 0 || std::abs(side) > half_width) continue;
            int texel_x = x, texel_y = y;
            if (repeats)
                texel_x = (x + picture.width) % picture.width,
                texel_y = (y + picture.height) % picture.height;
            else if (x < 0 || y < 0 || x >= picture.width || y >= picture.height)
                continue;
            Colour& texel = picture.at(texel_x, texel_y);
            texel = paint(along, side / half_width, texel);
        }
}

// Each texel of the cell replaces a block of texels of `enlarged`. It stays empty unless more than half of
// them are painted. So leaves keep clean edges.
static void draw_scaled_down(Picture& picture, Cell cell, const Picture& enlarged) {
    const int block_width = enlarged.width / cell.width(), block_height = enlarged.height / cell.height();
    for (int y = 0; y < cell.height(); ++y)
        for (int x = 0; x < cell.width(); ++x) {
            Colour sum;
            int filled = 0;
            for (int fy = y * block_height; fy < (y + 1) * block_height; ++fy)
                for (int fx = x * block_width; fx < (x + 1) * block_width; ++fx) {
                    const Colour texel = enlarged.texels[size_t(fy) * enlarged.width + fx];
                    sum = sum + texel;
                    filled += texel.g > 0;  // empty texels are black
                }
            if (2 * filled > block_width * block_height)
                picture.at(cell.left + x, cell.top + y) = sum * (1.0f / float(filled));
        }
}

namespace {
struct Foliage {  // the colours of a leaf
    uint32_t seed;
    Colour dark, light, vein;
    Colour other = light;  // some leaves on a twig are of this colour
};
}  // namespace

// Returns how strongly a side vein shows, from 0 between two veins to 0.5. Side veins run outwards and
// towards the tip, and become fainter on the way. `from_middle` is 0 in the middle of the leaf and 1 at its
// edge.
static float det_side_vein(float along, float from_middle, int veins) {
    const float place = along * float(veins) - from_middle * 1.3f;  // a whole number on each vein
    const float from_last_vein = place - std::floor(place);         // 0 on a vein, nearly 1 before the next
    const float nearness = std::abs(from_last_vein - 0.5f) * 2;     // 1 on a vein, 0 halfway between two
    return 0.5f * smoothstep(0.78f, 0.96f, nearness) * (1 - from_middle);
}

// `veins` is the number of side veins on each half of the leaf.
static void draw_veined_leaf(Picture& enlarged, const Leaf& leaf, const Foliage& foliage, float brightness,
                             int veins) {
    const float rib = std::min(9 / leaf.width, 0.25f);  // width of the middle vein, as a share of the leaf's
    draw_leaf(enlarged, leaf, [&](float along, float across, Colour) {
        const float from_middle = std::abs(across);
        const float tone = 0.45f + 0.3f * along + (across < 0 ? 0.14f : -0.08f) +
                           0.35f * (fractal_noise(along * 14, across * 4, 3, foliage.seed) - 0.5f);
        const float middle_vein = smoothstep(rib * 1.4f, rib * 0.6f, from_middle);
        const float vein = std::max(middle_vein, det_side_vein(along, from_middle, veins));
        return mix(mix(foliage.dark, foliage.light, clamp01(tone)), foliage.vein, vein) * brightness;
    });
}

// ---- twigs and crowns. Models and code call each of them a leaf. But if a tree has a hundred large leaves,
// it looks like a bunch of straps. So each model shows many small leaves.

// Sizes in veg.bmp, in texels. With wider twigs, the graphics card would choose coarser mipmaps, in which
// their leaves run together.
constexpr int TWIG_WIDTH = 80, CROWN_WIDTH = 160, LEAF_HEIGHT = 144;

// Some leaves are darker, lighter, or of the other colour.
static void draw_small_leaf(Picture& enlarged, const Leaf& leaf, Foliage foliage, float brightness,
                            Dice& dice) {
    constexpr int VEINS = 4;  // on each side
    if (dice.hits(0.25f)) foliage.light = mix(foliage.light, foliage.other, dice.between(0.2f, 0.8f));
    draw_veined_leaf(enlarged, leaf, foliage, brightness * dice.between(0.86f, 1.1f), VEINS);
}

// A twig's model is pointed at both ends. Returns how much of the picture's width it shows at this height,
// from 0 at the top to 1. objects_life.cpp chooses the two rows.
static float det_twig_width(float height) {
    constexpr float NARROWS = 74 / 143.0f, WIDENS = 103 / 143.0f;
    return std::min({height / NARROWS, 1.0f, (1 - height) / (1 - WIDENS)});
}

// Draws leaves along a side shoot. They grow to its left and right, and the last ones straight ahead. `shoot`
// is the place of the shoot; `length` and `width` are those of a leaf.
static void draw_shoot(Picture& enlarged, const Leaf& shoot, const Foliage& foliage, float length,
                       float width, Dice& dice) {
    const float dx = shoot.tip_x - shoot.x, dy = shoot.tip_y - shoot.y;
    const float reach = std::abs(dx);
    const int leaves = 3 + int(reach / 9);
    for (int i = 0; i < leaves; ++i) {
        const float along = (float(i) + 0.5f) / float(leaves), aside = (i % 2 ? 0.7f : -0.7f) * (1 - along);
        // Length of the leaf, as a share of the shoot's
        const float size = std::min(length / reach, 1.0f) * dice.between(0.64f, 0.88f) * (1 - 0.3f * along);
        const float x = shoot.x + dx * along * (1 - size), y = shoot.y + dy * along * (1 - size);
        const Leaf leaf = {.x = x,
                           .y = y,
                           .tip_x = x + (dx - dy * aside) * size,
                           .tip_y = y + (dy + dx * aside) * size,
                           .width = width,
                           .widest = 0.45f};
        draw_small_leaf(enlarged, leaf, foliage, 0.7f + 0.5f * along, dice);
    }
}

// A twig with pairs of side shoots. Its stalk begins at the bottom. `length` and `width` are those of a leaf.
static Picture paint_twig(const Foliage& foliage, int pairs, float length, float width) {
    // The game draws out a twig. So it is painted longer, and then pressed together.
    Picture enlarged(TWIG_WIDTH * 2 * SCALE, LEAF_HEIGHT * 3 * SCALE);
    const float middle = float(enlarged.width) / 2, foot = float(enlarged.height) - 1;
    const Leaf stalk = {.x = middle, .y = foot, .tip_x = middle, .tip_y = 0, .width = 40, .widest = 0.8f};
    draw_leaf(enlarged, stalk,
              [&](float along, float, Colour) { return mix(foliage.dark * 1.6f, foliage.vein, along); });
    Dice dice = {foliage.seed};
    for (int i = 0; i < pairs; ++i)
        for (const float side : {-1.0f, 1.0f}) {
            constexpr float SLANT = 0.8f;  // towards the tip, for each texel outwards
            const float y = foot * (1 - 0.97f * (float(i) + dice.between(0.2f, 0.4f)) / float(pairs));
            float reach = 12;  // outwards, nearly to the edge of the model
            while (reach < 0.97f * middle * det_twig_width((y - reach * SLANT) / foot)) reach += 4;
            reach *= dice.between(0.76f, 0.98f);
            const float behind = 0.12f * reach + 6;  // begins behind the stalk, so that no gap shows
            const Leaf shoot = {.x = middle - side * behind,
                                .y = y + behind * SLANT,
                                .tip_x = middle + side * reach,
                                .tip_y = y - reach * SLANT,
                                .width = 0};
            draw_shoot(enlarged, shoot, foliage, length, width, dice);
        }
    return enlarged;
}

// Returns a random direction as a vector of length 1.
static std::pair<float, float> pick_direction(Dice& dice) {
    for (;;) {
        const float x = dice.between(-1, 1), y = dice.between(-1, 1), size = std::sqrt(x * x + y * y);
        if (size > 0.1f && size <= 1) return {x / size, y / size};
    }
}

// A round crown, seen from above. Most of its leaves point outwards.
static Picture paint_crown(const Foliage& foliage) {
    Picture enlarged(CROWN_WIDTH * SCALE, LEAF_HEIGHT * SCALE);
    const float half_width = float(enlarged.width) / 2, half_height = float(enlarged.height) / 2;
    Dice dice = {foliage.seed};
    constexpr int LEAVES = 700;
    for (int i = 0; i < LEAVES; ++i) {
        const auto [dx, dy] = pick_direction(dice);
        const auto [random_dx, random_dy] = pick_direction(dice);
        // Leaves nearer to the middle are painted later, and lie on top. The edge has lobes.
        const float edge = 0.55f + 0.5f * noise(4 + 2.2f * dx, 4 + 2.2f * dy, foliage.seed + 1);
        const float from_middle = std::min(edge, 0.9f) * std::sqrt(1 - float(i) / LEAVES) - 0.1f;
        const float x = half_width * (1 + from_middle * dx), y = half_height * (1 + from_middle * dy);
        const float length = dice.between(44, 64);
        const float leaf_dx = dx + 1.4f * random_dx, leaf_dy = dy + 1.4f * random_dy;
        const float leaf_size = std::sqrt(leaf_dx * leaf_dx + leaf_dy * leaf_dy);
        const Leaf leaf = {.x = x,
                           .y = y,
                           .tip_x = x + length * leaf_dx / leaf_size,
                           .tip_y = y + length * leaf_dy / leaf_size,
                           .width = 32};
        const float density = fractal_noise(x / 60, y / 60, 2, foliage.seed + 2);
        constexpr float GAP = 0.34f;  // through gaps one sees the leaves behind, so crowns look deep
        if (density > GAP)
            draw_small_leaf(enlarged, leaf, foliage,
                            mix(0.6f, 1.2f, clamp01((density - GAP) / 0.3f)) * mix(1.2f, 0.7f, from_middle),
                            dice);
    }
    return enlarged;
}

// ---- barks: each bark has a strip of veg.bmp, 50 texels wide. The strip is filled with copies of one
// square, one below the other; opposite edges of the square match.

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

// Returns the height of a bark, from 0 to 1, at the position (u, v) in its tile. The periods, such as {3, 2},
// make the noise repeat at the tile's edges.
static float det_bark_height(Grain grain, float u, float v, uint32_t seed) {
    switch (grain) {
        case Grain::furrows: {  // long cracks from top to bottom, a little bent
            const float bend = 0.35f * (noise(u * 3, v * 2, seed + 1, {3, 2}) - 0.5f);
            return 1 - ridge_noise((u + bend) * 7, v * 2, 3, seed, {7, 2});
        }
        case Grain::plates: {  // areas around random points, with cracks between them
            const float bend = fractal_noise(u * 6, v * 6, 2, seed + 1, {6, 6}) - 0.5f;
            const Voronoi_point plate =
                voronoi_noise(u * 4 + bend * 0.9f, v * 2 + bend * 0.6f, seed, {4, 2}, 0.8f);
            return smoothstep(0.02f, 0.25f, plate.second - plate.nearest);
        }
        case Grain::birch:  // short dark marks across the trunk
            return smoothstep(0.73f, 0.63f, fractal_noise(u * 4, v * 13, 2, seed, {4, 13}));
        case Grain::rings: {  // rings around the trunk, five in each tile of the bark
            const float place = v * 5 + 0.35f * noise(u * 4, v * 5, seed, {4, 5});
            return 0.35f + 0.65f * (place - std::floor(place));
        }
    }
    return 0;
}

static Surface paint_bark(const Bark& bark, uint32_t seed) {
    constexpr int TILE = 50;         // width and height in texels
    Surface surface(TILE, 199, {});  // nearly four tiles high
    for (int y = 0; y < surface.height; ++y)
        for (int x = 0; x < TILE; ++x) {
            const float u = float(x) / TILE, v = float(y % TILE) / TILE;  // position in the tile, 0 to 1
            const float roughness = fractal_noise(u * 12, v * 6, 3, seed + 9, {12, 6});
            const float height = det_bark_height(bark.grain, u, v, seed);
            const size_t i = surface.index(x, y);
            surface.relief[i] = height * (bark.grain == Grain::birch ? 0.8f : 2.2f) + roughness * 0.7f;
            surface.colour[i] =
                mix(bark.dark, bark.light, clamp01(height * 0.85f + (roughness - 0.5f) * 0.7f));
        }
    return surface;
}

static void make_veg(const std::string& path) {
    Picture picture(512, 512);
    for (int i = 0; i < 9; ++i)
        draw_surface(picture, {50 * i, 0, 50 * i + 49, 198}, paint_bark(BARKS[i], 3000 + 20 * uint32_t(i)));

    constexpr Colour LIME = {0.60f, 0.74f, 0.24f}, GOLD = {0.80f, 0.62f, 0.16f}, RED = {0.86f, 0.48f, 0.13f};
    const Foliage beech = {3201, {0.10f, 0.24f, 0.05f}, {0.42f, 0.62f, 0.18f}, {0.54f, 0.72f, 0.30f}, LIME};
    const Foliage ash = {3202, {0.06f, 0.20f, 0.08f}, {0.30f, 0.53f, 0.20f}, {0.42f, 0.64f, 0.32f}, LIME};
    const Foliage maple = {3203, {0.22f, 0.22f, 0.05f}, {0.65f, 0.65f, 0.20f}, {0.73f, 0.72f, 0.34f}, RED};
    const Foliage bush = {3204, {0.13f, 0.27f, 0.07f}, {0.40f, 0.60f, 0.19f}, {0.44f, 0.62f, 0.24f}, LIME};
    const Foliage spruce = {3205, {0.07f, 0.20f, 0.13f}, {0.27f, 0.52f, 0.32f}, {0.40f, 0.62f, 0.42f}};
    const Foliage fern = {3206, {0.12f, 0.26f, 0.06f}, {0.48f, 0.66f, 0.20f}, {0.56f, 0.66f, 0.32f}, GOLD};
    const auto add = [&picture](int left, int top, int width, const Picture& leaf) {
        draw_scaled_down(picture, {left, top, left + width - 1, top + LEAF_HEIGHT - 1}, leaf);
    };
    add(0, 208, TWIG_WIDTH, paint_twig(beech, 9, 90, 46));
    add(168, 208, TWIG_WIDTH, paint_twig(ash, 11, 90, 32));
    add(336, 208, TWIG_WIDTH, paint_twig(maple, 10, 90, 50));
    add(0, 360, CROWN_WIDTH, paint_crown(bush));
    add(168, 360, TWIG_WIDTH, paint_twig(spruce, 11, 80, 24));
    add(336, 360, TWIG_WIDTH, paint_twig(fern, 17, 60, 22));
    write_bmp(path, picture);
}

// ---- grass

// A lawn, seen from above.
static void make_grass(const std::string& path) {
    constexpr int SIZE = 256;
    Picture enlarged(SIZE * SCALE, SIZE * SCALE);
    for (Colour& texel : enlarged.texels) texel = {0.16f, 0.22f, 0.07f};
    Dice dice = {3301};
    for (int i = 0; i < 16000; ++i) {
        const float x = dice.between(0, SIZE * SCALE), y = dice.between(0, SIZE * SCALE);
        // Large patches of the lawn are darker or lighter.
        const float patch = fractal_noise(x / (SIZE * SCALE) * 4, y / (SIZE * SCALE) * 4, 3, 3302, {4, 4});
        const Leaf blade = {x,
                            y,
                            x + dice.between(-16, 16),
                            y - dice.between(10, 30),
                            dice.between(3, 6),
                            0.2f,
                            dice.between(-3, 3)};
        const Colour colour = mix(Colour{0.22f, 0.36f, 0.09f}, Colour{0.47f, 0.56f, 0.2f},
                                  clamp01(patch * 1.6f - 0.4f + dice.between(-0.25f, 0.25f)));
        constexpr bool REPEATS = true;
        draw_leaf(
            enlarged, blade, [&](float along, float, Colour) { return colour * (0.72f + 0.42f * along); },
            REPEATS);
    }
    Picture picture(SIZE, SIZE);
    draw_scaled_down(picture, {0, 0, SIZE - 1, SIZE - 1}, enlarged);
    write_bmp(path, picture);
}

// The blades are very thin, because the game stretches the picture sideways.
static void paint_tuft(Picture& picture, Cell cell, const Foliage& foliage) {
    Picture enlarged(cell.width() * SCALE, cell.height() * SCALE);
    const float width = float(enlarged.width), height = float(enlarged.height);
    Dice dice = {foliage.seed};
    constexpr int BLADES = 26;
    for (int i = 0; i < BLADES; ++i) {
        const float aside = dice.between(-1, 1);  // -1 for a blade at the left edge, 1 at the right
        const float brightness = dice.between(0.8f, 1.15f);
        // The position of the tip, as shares of the picture's size. The higher a tip, the farther it may lie
        // to the side.
        const float from_top = dice.between(0.04f, 0.45f), from_middle = 0.42f * (1 - from_top) * aside;
        const Leaf blade = {.x = width * (0.5f + 0.07f * aside),
                            .y = height * 0.85f,
                            .tip_x = width * (0.5f + from_middle),
                            .tip_y = height * from_top,
                            .width = dice.between(9, 13),
                            .widest = 0.3f,
                            .bow = -8 * aside};
        draw_leaf(enlarged, blade, [&](float along, float, Colour) {
            return mix(foliage.dark, foliage.light, along) * brightness;
        });
    }
    draw_scaled_down(picture, cell, enlarged);
}

// A green and a dry tuft.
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
