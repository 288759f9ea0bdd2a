// Paints the buildings of cities, textures/building/build*.bmp (a star system uses one of these files), the
// roads and platforms below them, and the tops of landing pads.
//
// Walls are painted upright and turned upside down at the end, because the game counts the rows from a
// building's foot to its roof. Walls have 5 columns of windows, and the tops of towers have 6, all of the
// same width: only wide sides of a building show the whole picture, and narrow ones a few of these columns
// (src/structures/buildings/pieces.cpp). The game lights up black windows at night.
#include <algorithm>

#include "content.h"
#include "metalwork.h"

namespace {
struct Town {  // the colours of the buildings in one texture file
    const char* name;
    uint32_t seed;
    Colour wall, second_wall, trim, roof, glass;  // trim: ledges, slabs and pillars
    float dirt;                                   // 0 to 1
};
}  // namespace

constexpr int WALL_WIDTH = 140, WALL_HEIGHT = 63;
// The roof lies above row 6, the foot from row 56 on.
constexpr int ROOF_END = 6, FOOT_START = 56;

// Paints rows of the surface from its left to its right edge, and raises them if `height` isn't 0.
static void add_course(Surface& surface, int top, int bottom, Colour colour, float height = 0) {
    const Shape rows = level_band(surface, float(top), float(bottom));
    tint(surface, rows, colour);
    emboss(surface, rows, height);
}

static Colour det_paving(const Town& town) {
    return mix(town.wall, town.second_wall, 0.25f) * 0.88f;
}

static void add_pane(Surface& wall, int left, int top, int width, int height, bool is_lit_at_night,
                     Colour glass) {
    // Large black panes would look like holes by day. So their first row is dark glass.
    const int blind = is_lit_at_night && height > 3;
    for (int y = top; y < top + height; ++y)
        for (int x = left; x < left + width; ++x) {
            const size_t i = wall.index(x, y);
            wall.marked[i] = is_lit_at_night && y >= top + blind;
            wall.relief[i] = 0;
            wall.colour[i] =
                is_lit_at_night ? glass * 0.6f : glass * (1.3f - 0.4f * float(y - top) / float(height));
        }
}

namespace {
struct Window_grid {
    std::vector<int> tops;  // the first row of texels of each row of windows
    int height;             // of a window
    int count;              // windows from edge to edge
    int gap;                // between two windows
    int panes = 1;          // side by side in each window
};
}  // namespace

static void add_windows(Surface& wall, const Window_grid& grid, const Town& town, uint32_t seed) {
    Dice dice = {seed};
    for (int i = 0; i < grid.count; ++i) {
        const int start = i * wall.width / grid.count, end = (i + 1) * wall.width / grid.count;
        const int left = start + grid.gap / 2, width = end - start - grid.gap;
        for (int row = 0; row < int(grid.tops.size()); ++row) {
            const int top = grid.tops[size_t(row)];
            const auto window = [&](float frame) {  // with a frame of this width
                return box(float(left) - 0.5f - frame, float(top) - 0.5f - frame,
                           float(left + width) - 0.5f + frame, float(top + grid.height) - 0.5f + frame);
            };
            tint(wall, window(1), town.trim);
            emboss(wall, window(1), 0.5f);
            tint(wall, window(0), town.glass * 0.65f);  // the bars between the panes
            for (int k = 0; k < grid.panes; ++k) {
                const int from = k * (width + 1) / grid.panes, to = (k + 1) * (width + 1) / grid.panes - 1;
                add_pane(wall, left + from, top, to - from, grid.height, dice.hits(0.4f), town.glass);
            }
        }
    }
}

// Paints courses of tiles. Each has `course` rows of texels and becomes darker towards its lower edge.
static void add_tiles(Surface& roof, int top, int bottom, int course, Colour colour) {
    for (int y = top; y <= bottom; ++y)
        add_course(roof, y, y, colour * (1.12f - 0.28f * float((y - top) % course) / float(course)));
}

// The first rows of a wall's picture show on the building's roof, the last rows on its underside.
static void add_roof_and_foot(Surface& wall, const Town& town) {
    add_tiles(wall, 0, ROOF_END, 2, town.roof);
    add_course(wall, ROOF_END, ROOF_END + 2, town.trim, 1.2f);
    add_course(wall, FOOT_START - 3, FOOT_START - 1, town.trim, 1.2f);
    add_course(wall, FOOT_START, wall.height, town.trim * 0.8f);
}

static Surface paint_wall(const Town& town, Colour colour, uint32_t seed) {
    Surface wall(WALL_WIDTH, WALL_HEIGHT, colour);
    add_wear(wall, {.seed = seed, .chips = 0, .dirt = town.dirt, .streaks = 0});
    add_roof_and_foot(wall, town);
    return wall;
}

static Surface paint_offices(const Town& town) {
    Surface wall = paint_wall(town, town.wall, town.seed);
    add_windows(wall, {{13, 21, 29, 37}, 4, 5, 4, 3}, town, town.seed + 1);
    add_course(wall, 46, 47, town.roof);
    return wall;
}

// Long rows of glass.
static Surface paint_bands(const Town& town) {
    Surface wall = paint_wall(town, town.second_wall, town.seed + 3);
    add_windows(wall, {{12, 20, 28, 36, 44}, 4, 5, 1, 3}, town, town.seed + 2);
    return wall;
}

static Surface paint_round_tower(const Town& town) {
    Surface wall = paint_wall(town, town.wall, town.seed + 6);
    add_windows(wall, {{12, 20, 34, 42}, 5, 5, 4, 2}, town, town.seed + 4);
    add_course(wall, 28, 29, town.roof);
    return wall;
}

static Surface paint_factory(const Town& town) {
    Surface wall = paint_wall(town, mix(town.second_wall, town.wall, 0.5f), town.seed + 9);
    add_windows(wall, {{13, 21, 34, 42}, 4, 5, 8, 2}, town, town.seed + 7);
    return wall;
}

// The tops of towers. Some of them are domes, others have steps or a needle.
static Surface paint_spire(const Town& town) {
    Surface spire(54, 109, town.wall);
    add_wear(spire, {.seed = town.seed + 11, .chips = 0, .dirt = town.dirt, .streaks = 0});
    add_tiles(spire, 0, 42, 6, town.roof);
    add_tiles(spire, 63, 77, 5, town.roof);
    for (int y : {43, 60, 78, 97}) add_course(spire, y, y + 2, town.trim, 1.2f);
    add_windows(spire, {{47, 54, 83, 90}, 4, 6, 2}, town, town.seed + 10);
    return spire;
}

// The mast of a port is 20 times as high as this picture. So it has rings of glass in place of windows.
static Surface paint_mast(const Town& town) {
    Surface mast(5, 145, town.wall);
    for (int y = 11; y < 136; y += 9) {
        add_course(mast, y - 2, y + 2, town.trim);
        for (int x = 0; x < mast.width; ++x) add_pane(mast, x, y, 1, 1, (x + 2 * y) % 5 == 0, town.glass);
    }
    return mast;
}

// The disks of aliens, from top to bottom: roof, wall with three rows of windows, a lower wall, and the
// underside. The stem below a disk shows the last rows, drawn out. The shafts of alien spires show half of
// the wall.
static Surface paint_disk(const Town& town) {
    Surface disk(46, 104, town.wall);
    add_wear(disk, {.seed = town.seed + 14, .chips = 0, .dirt = town.dirt, .streaks = 0});
    add_course(disk, 0, 11, town.roof);
    add_course(disk, 7, 7, town.roof * 0.85f);
    for (int y : {12, 70, 86}) add_course(disk, y, y + 2, town.trim, 1);
    add_windows(disk, {{23, 37, 51, 77}, 5, 4, 4, 2}, town, town.seed + 12);
    add_course(disk, 89, 103, town.trim);
    add_course(disk, 97, 97, town.roof);
    return disk;
}

// The slabs between storeys, and other parts without windows. Many of them are drawn out, so the picture has
// level lines only.
static Surface paint_slab(const Town& town, int width, int height) {
    Surface slab(width, height, town.trim);
    const auto add = [&](float top, float bottom, Colour colour, float relief = 0) {
        add_course(slab, int(top * float(height)), int(bottom * float(height)), colour, relief);
    };
    add(0.36f, 0.64f, town.wall, -1);
    add(0.47f, 0.53f, town.roof);
    // The flat ends: a darker floor with a light border
    add(0, 0.08f, det_paving(town));
    add(0.92f, 1, det_paving(town));
    return slab;
}

static Surface paint_pillar(const Town& town) {
    Surface pillar(37, 106, town.wall);
    for (int y = 20; y < 90; y += 12) add_course(pillar, y, y, town.wall * 0.85f);
    add_course(pillar, 0, 20, town.trim, 1);
    add_course(pillar, 16, 18, town.roof);
    add_course(pillar, 86, 105, town.wall * 0.8f);
    return pillar;
}

// The roof of a terrace, with a low wall around it, and small lamps above the street
static Surface paint_terrace(const Town& town) {
    Surface terrace(24, 39, town.trim);
    add_course(terrace, 0, 8, det_paving(town));
    add_course(terrace, 13, 19, town.wall);
    add_course(terrace, 26, 27, town.roof * 0.3f);
    add_course(terrace, 28, 38, town.wall);
    add_course(terrace, 36, 36, town.wall * 0.8f);
    for (int x : {3, 11, 19}) add_pane(terrace, x, 26, 1, 2, true, town.glass);
    return terrace;
}

// The rings around towers, and the rims of landing pads
static Surface paint_ring(const Town& town) {
    Surface ring(21, 39, town.trim);
    for (int x : {1, 8, 15}) add_pane(ring, x, 26, 5, 6, x == 8, town.glass);
    return ring;
}

// Buttresses and other parts without windows
static Surface paint_stone(const Town& town) {
    Surface stone(37, 109, mix(town.trim, town.wall, 0.6f) * 0.94f);
    for (int y = 9; y < 109; y += 15) add_course(stone, y, y, town.wall * 0.8f);
    return stone;
}

// The foot of a spire in alien cities, a flat slab that leans against the spire. It looks like a sail: light
// cloth with rods across it.
static Surface paint_sail(const Town& town) {
    Surface sail(20, 109, mix(town.wall, grey(1), 0.5f));
    shade(sail, [](float, float y) { return 0.86f + 0.0008f * y; });
    for (int y = 12; y < 109; y += 14) add_course(sail, y, y + 1, town.trim, 1);
    add_course(sail, 41, 50, mix(town.trim, town.glass, 0.4f));
    return sail;
}

static void make_building(const std::string& path, const Town& town) {
    Picture picture(256, 256);
    const std::pair<Cell, Surface> parts[] = {
        {{0, 0, 139, 62}, paint_offices(town)},        {{0, 64, 139, 126}, paint_bands(town)},
        {{0, 128, 139, 190}, paint_round_tower(town)}, {{0, 192, 139, 254}, paint_factory(town)},
        {{202, 0, 255, 108}, paint_spire(town)},       {{251, 111, 255, 255}, paint_mast(town)},
        {{202, 152, 247, 255}, paint_disk(town)},      {{142, 150, 160, 249}, paint_slab(town, 19, 100)},
        {{163, 150, 199, 255}, paint_pillar(town)},    {{141, 111, 176, 149}, paint_slab(town, 36, 39)},
        {{225, 111, 248, 149}, paint_terrace(town)},   {{202, 111, 222, 149}, paint_ring(town)},
        {{141, 0, 160, 108}, paint_sail(town)},        {{163, 0, 199, 108}, paint_stone(town)},
    };
    for (const auto& [cell, part] : parts) {
        draw_surface(picture, cell, part);
        flip_vertically(picture, cell);  // because the game shows the last row of a cell at the top
    }
    fill_gaps(picture);
    write_bmp(path, picture);
}

// clang-format off
constexpr Town TOWNS[] = {
    // name    seed  wall           second wall    trim           roof           glass          dirt
    {"build1", 2100, rgb(0xE6D8B8), rgb(0xB4BFA4), rgb(0xDCD2BC), rgb(0x6F9E7C), rgb(0x6C9AB8), 0.2f},
    {"build2", 2200, rgb(0xE4BE94), rgb(0xCB8460), rgb(0xDFD0B4), rgb(0x559B9B), rgb(0x5C9EA8), 0.2f},
    {"build3", 2300, rgb(0xD4DEE8), rgb(0x93B4D4), rgb(0xDAE1E7), rgb(0x4674A8), rgb(0x5494C8), 0.1f},
    {"build4", 2400, rgb(0xE2D8C6), rgb(0xD9AC8E), rgb(0xDDD6C9), rgb(0xB06A54), rgb(0x58A0AC), 0.2f},
    {"build5", 2500, rgb(0xDCD0DC), rgb(0xA08CB4), rgb(0xD6CBCC), rgb(0xC9A560), rgb(0x8C7CB8), 0.2f},
};
// clang-format on

// ---- build_gen.bmp: the platforms and roads of cities

static Surface paint_podium() {
    Surface stone(256, 128, {0.75f, 0.71f, 0.65f});
    constexpr int BLOCK_HEIGHT = 16, BLOCK_WIDTH = 64;
    for (int y = 0; y < 128; ++y)
        for (int x = 0; x < 256; ++x) {
            const int row = y / BLOCK_HEIGHT, shift = row % 2 * BLOCK_WIDTH / 2;
            const bool joint = y % BLOCK_HEIGHT == 0 || (x + shift) % BLOCK_WIDTH == 0;
            // Each of the 4 blocks in a row has a brightness of its own. In shifted rows, the two half blocks
            // at the left and the right edge have the same brightness, because they meet when the game
            // repeats the picture.
            const float tone = 0.86f + 0.28f * random_at((x + shift) / BLOCK_WIDTH % 4, row, 2602);
            // The game shows texels two to four times as high as wide.
            const float grain = fractal_noise(float(x) / 6, float(y) / 2, 3, 2603);
            const size_t i = stone.index(x, y);
            stone.colour[i] = stone.colour[i] * (tone * (0.8f + 0.4f * grain));
            stone.relief[i] = joint ? -1.2f : grain * 0.8f;
        }
    add_wear(stone, {.seed = 2604, .chips = 0, .dirt = 0.5f, .streaks = 0});
    return stone;
}

static Surface paint_road() {
    Surface road(256, 128, {0.27f, 0.27f, 0.29f});
    shade(road, [](float x, float y) {
        return 0.75f + 0.5f * fractal_noise(x / 3, y / 3, 3, 2611) +
               0.25f * (noise(x / 40, y / 40, 2612) - 0.5f);
    });
    for (float x : {64.0f, 192.0f})  // broken white lines between the lanes
        for (float y : {0.0f, 32.0f, 64.0f, 96.0f})
            add_stripe(road, box(x - 1.5f, y + 7.5f, x + 1.5f, y + 23.5f), grey(0.8f));
    for (float x : {124.0f, 132.0f})  // a yellow double line in the middle
        add_stripe(road, box(x - 1.5f, -3, x + 1.5f, 131), {0.86f, 0.66f, 0.16f});
    for (float x : {4.5f, 251.5f}) {  // kerb stones on both sides, with dark joints
        const Shape kerb = box(x - 8, -3, x + 8, 131);
        tint(road, kerb, {0.60f, 0.58f, 0.55f});
        emboss(road, kerb, 1.5f);
        for (int y = 0; y < 128; y += 16)
            tint(road, box(x - 8, float(y) - 0.5f, x + 8, float(y) + 0.5f), grey(0.3f));
    }
    add_wear(road, {.seed = 2613, .chips = 0, .dirt = 0.4f, .streaks = 0.5f});
    return road;
}

static void make_ground(const std::string& path) {
    Picture picture(256, 256);
    draw_surface(picture, {0, 0, 255, 127}, paint_podium());
    draw_surface(picture, {0, 128, 255, 255}, paint_road());
    write_bmp(path, picture);
}

// A quarter of a landing pad's upper side. The middle of the pad is the first texel; the game lays four
// quarters around it.
static Surface paint_pad() {
    constexpr int SIZE = 512;
    // A dark ring has slanting yellow stripes, one for every 7.5 degrees. The cosine and sine of 7.5 degrees:
    constexpr float STRIPE_COS = 0.99144486f, STRIPE_SIN = 0.13052619f;
    constexpr Colour YELLOW = {0.88f, 0.66f, 0.1f}, WHITE = grey(0.8f), TAR = grey(0.13f);
    Surface pad(SIZE, SIZE, grey(0.36f));
    const auto ring = [](float radius, float width) { return outline(disc(0, 0, radius), width); };
    add_plates(pad, {0, 0, pad.width - 1, pad.height - 1},
               {.seed = 2620, .smallest = 42, .largest = 86, .tones = 0.07f, .seam = 0.6f, .fittings = 0});
    // Sunken joints: along the two sides where this quarter of the pad meets the others, and along two
    // circles.
    for (const Shape& joint : {box(-3, -3, 1, SIZE), box(-3, -3, SIZE, 1), ring(226, 2), ring(404, 2)})
        emboss(pad, joint, -1);

    add_stripe(pad, ring(460, 44), TAR);
    // The yellow stripes. (x, y) is the direction from the middle of the pad to the stripe: first to the
    // right, at the end downwards.
    for (float x = 1, y = 0; x > 0.05f;) {  // rounding keeps x from reaching exactly 0
        const float next_x = x * STRIPE_COS - y * STRIPE_SIN, next_y = x * STRIPE_SIN + y * STRIPE_COS;
        const float middle_x = (x + next_x) / 2, middle_y = (y + next_y) / 2;
        constexpr float INNER = 438, OUTER = 482;
        add_stripe(pad,
                   polygon({{x * INNER, y * INNER},
                            {middle_x * INNER, middle_y * INNER},
                            {next_x * OUTER, next_y * OUTER},
                            {middle_x * OUTER, middle_y * OUTER}}),
                   YELLOW);
        add_stripe(pad, disc(middle_x * 420, middle_y * 420, 3.5f), WHITE);
        x = next_x, y = next_y;
    }
    // Two rings, and short lines that point to the middle.
    add_stripe(pad, ring(360, 8), WHITE);
    add_stripe(pad, ring(120, 16), YELLOW);
    for (const Shape& mark : {box(-6, 150, 6, 214), box(150, -6, 214, 6)}) add_stripe(pad, mark, YELLOW);
    for (const Shape& mark : {box(-3, 300, 3, 356), box(300, -3, 356, 3)}) add_stripe(pad, mark, WHITE);
    add_wear(pad, {.seed = 2621, .chips = 0.4f, .dirt = 0.7f, .streaks = 0.15f});
    return pad;
}

static void make_pad(const std::string& path) {
    Picture picture(512, 512);
    draw_surface(picture, {0, 0, 511, 511}, paint_pad());
    write_bmp(path, picture);
}

// The game shows only the top left corner of this picture, as the colour of glass.
static void make_colours(const std::string& path) {
    Picture picture(256, 256);
    paint_cell(picture, {0, 0, 255, 255}, [](float, float) { return Colour{0.46f, 0.66f, 0.78f}; });
    write_bmp(path, picture);
}

void add_building_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/build_gen.bmp", make_ground});
    jobs.push_back({"textures/landing_pad.bmp", make_pad});
    jobs.push_back({"textures/colours.bmp", make_colours});
    for (const Town& town : TOWNS)
        jobs.push_back({std::string("textures/building/") + town.name + ".bmp",
                        [&town](const std::string& path) { make_building(path, town); }});
}
