// Paints the buildings of cities, textures/building/build*.bmp (a star system uses one of these files), the
// roads and platforms below them, and the tops of landing pads.
//
// Walls are painted upright and turned upside down at the end, because the game counts the rows from a
// building's foot to its roof. Each side of a building shows the whole picture of a wall, with its 24 columns
// of windows; the game mirrors the picture on every second side. It lights up black windows at night.
#include <algorithm>

#include "content.h"
#include "metalwork.h"

namespace {
struct Town {  // the colours of the buildings in one texture file
    const char* name;
    uint32_t seed;
    Colour wall, second_wall, trim, roof, glass;  // trim: ledges, pillars and rings
    float dirt;                                   // 0 to 1
};
}  // namespace

constexpr int WALL_WIDTH = 140, WALL_HEIGHT = 63;
// The roof lies above row 6, the foot from row 56 on.
constexpr int ROOF_END = 6, FOOT_START = 56;

// The width isn't a multiple of the 24 columns of windows, so some columns are a texel wider than others.
static float column_start(int i) {
    return float(i) * WALL_WIDTH / 24;
}

static void add_pane(Surface& wall, int left, int top, int width, int height, bool is_lit_at_night,
                     Colour glass) {
    left = std::max(left, 0);  // windows at the edges of the wall are cut off
    const int right = std::min(left + width, wall.width);
    emboss(wall, box(float(left) - 1.5f, float(top) - 1.5f, float(right) + 0.5f, float(top + height) + 0.5f),
           -0.6f);
    for (int y = top; y < top + height; ++y)
        for (int x = left; x < right; ++x) {
            const size_t i = wall.index(x, y);
            wall.marked[i] = is_lit_at_night;
            wall.colour[i] = glass * (1.25f - 0.5f * float(y - top) / float(height));
        }
}

// The first rows of a wall's picture show on the building's roof, the last rows on its underside.
static void add_roof_and_foot(Surface& wall, const Town& town) {
    const float right = float(wall.width) + 2;
    tint(wall, box(-3, -3, right, ROOF_END + 0.5f), town.roof);
    tint(wall, box(-3, FOOT_START - 0.5f, right, float(wall.height) + 2), town.roof * 0.8f);
    for (const Shape& ledge : {box(-3, ROOF_END - 0.5f, right, ROOF_END + 2.5f),
                               box(-3, FOOT_START - 3.5f, right, FOOT_START - 0.5f)}) {
        tint(wall, ledge, town.trim);
        emboss(wall, ledge, 1.2f);
    }
}

static Surface paint_offices(const Town& town) {
    Surface wall(WALL_WIDTH, WALL_HEIGHT, town.wall);
    Dice dice = {town.seed + 1};
    add_wear(wall, {.seed = town.seed, .chips = 0, .dirt = town.dirt, .streaks = town.dirt});
    add_roof_and_foot(wall, town);
    for (int i = 0; i <= 24; i += 2) {
        const Shape pillar =
            box(column_start(i) - 1.5f, ROOF_END + 2, column_start(i) + 0.5f, FOOT_START - 3);
        tint(wall, pillar, town.trim, 0.7f);
        emboss(wall, pillar, 0.9f);
    }
    // In even columns there is a pillar on the left, so the window begins a texel further right.
    for (int y = 12; y < 50; y += 8)
        for (int i = 0; i < 24; ++i)
            add_pane(wall, int(column_start(i)) + 1 + (i % 2 == 0), y, 3, 4, dice.hits(0.7f), town.glass);
    return wall;
}

// Long rows of glass.
static Surface paint_bands(const Town& town) {
    Surface wall(WALL_WIDTH, WALL_HEIGHT, town.second_wall);
    Dice dice = {town.seed + 2};
    add_wear(wall, {.seed = town.seed + 3, .chips = 0, .dirt = town.dirt, .streaks = town.dirt});
    add_roof_and_foot(wall, town);
    for (int y = 11; y < 50; y += 7) {
        for (int i = 0; i < 24; ++i)
            add_pane(wall, int(column_start(i)), y, int(column_start(i + 1)) - int(column_start(i)) - 1, 4,
                     dice.hits(0.45f), town.glass);
        emboss(wall, box(-3, float(y) + 3.5f, WALL_WIDTH + 2, float(y) + 4.5f), 0.8f);
    }
    return wall;
}

// Narrow windows in groups of three floors and three columns.
static Surface paint_round_tower(const Town& town) {
    Surface wall(WALL_WIDTH, WALL_HEIGHT, mix(town.wall, town.second_wall, 0.5f));
    Dice dice = {town.seed + 4};
    add_plates(
        wall, {0, ROOF_END + 3, WALL_WIDTH - 1, FOOT_START - 4},
        {.seed = town.seed + 5, .smallest = 11, .largest = 24, .tones = 0.05f, .seam = 0.4f, .fittings = 0});
    add_wear(wall, {.seed = town.seed + 6, .chips = 0, .dirt = town.dirt, .streaks = town.dirt});
    add_roof_and_foot(wall, town);
    for (int y : {11, 26, 41}) {
        for (int i = 0; i < 24; ++i)
            if (i % 4 != 3)
                for (int floor = 0; floor < 3; ++floor)
                    add_pane(wall, int(column_start(i)) + 2, y + 4 * floor, 2, 3, dice.hits(0.6f),
                             town.glass);
        // A ledge around the tower. Below the lowest windows, the wall's foot already has one.
        const Shape ledge = box(-3, float(y) + 11.5f, WALL_WIDTH + 2, float(y) + 13.5f);
        if (y < 41) tint(wall, ledge, town.trim), emboss(wall, ledge, 1);
    }
    return wall;
}

static Surface paint_factory(const Town& town) {
    Surface wall(WALL_WIDTH, WALL_HEIGHT, mix(town.second_wall, town.roof, 0.35f));
    Dice dice = {town.seed + 7};
    add_plates(wall, {0, ROOF_END + 3, WALL_WIDTH - 1, FOOT_START - 4},
               {.seed = town.seed + 8, .smallest = 9, .largest = 28, .fittings = 0.5f});
    add_stripe(wall, box(-3, 39.5f, WALL_WIDTH + 2, 42.5f), town.trim);
    add_wear(wall,
             {.seed = town.seed + 9, .chips = 0.4f, .dirt = town.dirt + 0.2f, .streaks = town.dirt + 0.3f});
    add_roof_and_foot(wall, town);
    for (int y : {13, 30}) {
        // Each row of windows lies on a smooth panel, with a gap at every sixth column.
        add_panel(wall, {0, y - 2, WALL_WIDTH - 1, y + 5}, town.second_wall);
        for (int i = 0; i < 24; ++i)
            if (i % 6 != 0) add_pane(wall, int(column_start(i)) + 1, y, 4, 4, dice.hits(0.6f), town.glass);
    }
    return wall;
}

static Surface paint_spire(const Town& town) {
    Surface spire(54, 109, mix(town.wall, town.trim, 0.35f));
    Dice dice = {town.seed + 10};
    add_wear(spire, {.seed = town.seed + 11, .chips = 0.2f, .dirt = town.dirt, .streaks = town.dirt + 0.2f});
    for (int x = 4; x < 54; x += 9) {
        const Shape upright_line = box(float(x) - 1.5f, 8, float(x) + 2.5f, 102, 1);
        emboss(spire, upright_line, 1.3f, 1.5f);
        for (int y = 16; y < 94; y += 6) {  // windows to the right of the upright line, at random
            if (!dice.hits(0.55f)) continue;
            const bool is_lit_at_night = dice.hits(0.7f);
            add_pane(spire, x + 4, y, 2, 3, is_lit_at_night, town.glass);
        }
    }
    for (float y : {10.0f, 36.0f, 62.0f, 88.0f, 98.0f}) {
        const Shape ring = box(-3, y - 0.5f, 56, y + 2.5f);
        tint(spire, ring, town.trim);
        emboss(spire, ring, 1.3f);
    }
    return spire;
}

// Several round parts of buildings share this picture, such as landing pads and the disks of aliens. Each
// side of a part shows the whole picture. From top to bottom, that is the part's upper side, its wall with
// three rows of windows, and its underside.
static Surface paint_disk(const Town& town) {
    Surface disk(54, 104, town.second_wall);
    const auto tint_rows = [&disk](float top, float bottom, Colour colour) {
        tint(disk, box(-3, top, 56, bottom), colour);
    };
    Dice dice = {town.seed + 12};
    add_plates(disk, {0, 12, 53, 92},
               {.seed = town.seed + 13, .smallest = 9, .largest = 24, .fittings = 0.3f});
    add_wear(disk, {.seed = town.seed + 14, .chips = 0.3f, .dirt = town.dirt, .streaks = town.dirt});
    for (int y : {26, 50, 74}) {
        add_panel(disk, {0, y - 2, 53, y + 5}, town.wall);
        for (int x = 1; x < 52; x += 6) add_pane(disk, x, y, 4, 4, dice.hits(0.65f), town.glass);
    }
    // The disk's upper side, from middle to edge: a yellow mark, asphalt, a white ring, and a warning stripe.
    constexpr Colour PAINT = {0.93f, 0.72f, 0.12f};
    tint_rows(-3, 10.5f, grey(0.3f));
    tint_rows(-3, 1.5f, PAINT);
    tint_rows(6.5f, 7.5f, grey(0.85f));
    add_hazard_band(disk, {0, 9, 53, 10});
    tint_rows(93.5f, 106, town.roof);
    return disk;
}

// The flat slabs of buildings, such as floors and ceilings, and the landing pads on roofs.
static Surface paint_slab(const Town& town, int width, int height) {
    Surface slab(width, height, town.trim);
    add_plates(slab, {0, 0, width - 1, height - 1},
               {.seed = town.seed + 15 + uint32_t(width),
                .smallest = 12,
                .largest = 30,
                .tones = 0.06f,
                .seam = 0.6f,
                .fittings = 0.15f});
    add_wear(slab, {.seed = town.seed + 16, .chips = 0.2f, .dirt = town.dirt, .streaks = town.dirt});
    return slab;
}

// The foot of a spire in alien cities, a flat slab that leans against the spire. It looks like a sail: light
// cloth with rods across it.
static Surface paint_sail(const Town& town) {
    Surface sail(59, 109, mix(town.wall, grey(1), 0.5f));
    shade(sail, [](float x, float y) { return 0.86f + 0.14f * noise(x / 14, y / 30, 77) + 0.0008f * y; });
    for (int y = 12; y < 109; y += 14) {
        tint(sail, box(-3, float(y), 62, float(y) + 1.5f), town.trim);
        emboss(sail, box(-3, float(y) - 1, 62, float(y) + 2), 1);
    }
    add_stripe(sail, box(-3, 40, 62, 51), mix(town.trim, town.glass, 0.4f));
    return sail;
}

static void make_building(const std::string& path, const Town& town) {
    Picture picture(256, 256);
    const std::pair<Cell, Surface> parts[] = {
        {{0, 0, 139, 62}, paint_offices(town)},
        {{0, 64, 139, 126}, paint_bands(town)},
        {{0, 128, 139, 190}, paint_round_tower(town)},
        {{0, 192, 139, 254}, paint_factory(town)},
        {{202, 0, 255, 108}, paint_spire(town)},
        {{202, 152, 255, 255}, paint_disk(town)},
        {{142, 150, 198, 249}, paint_slab(town, 57, 100)},
        {{141, 111, 255, 149}, paint_slab(town, 115, 39)},
        {{141, 0, 199, 108}, paint_sail(town)},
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
    {"build1", 2100, rgb(0xBDB5A6), rgb(0xA8ADB3), rgb(0x857D73), rgb(0x666361), rgb(0x334D66), 0.4f},
    {"build2", 2200, rgb(0xB88F6B), rgb(0xCCB38C), rgb(0x80543D), rgb(0x735747), rgb(0x2E4247), 0.55f},
    {"build3", 2300, rgb(0xCCD1D6), rgb(0x99B3C7), rgb(0x526B85), rgb(0x5C6673), rgb(0x295C85), 0.25f},
    {"build4", 2400, rgb(0x949E8A), rgb(0xB3B89E), rgb(0x576657), rgb(0x52594F), rgb(0x295752), 0.5f},
    {"build5", 2500, rgb(0x757080), rgb(0x8F8599), rgb(0xC29E61), rgb(0x4D4A57), rgb(0x574266), 0.35f},
};
// clang-format on

// ---- build_gen.bmp: the platforms and roads of cities

static Surface paint_podium() {
    Surface stone(256, 128, {0.60f, 0.57f, 0.52f});
    constexpr int BLOCK_HEIGHT = 16, BLOCK_WIDTH = 32;
    for (int y = 0; y < 128; ++y)
        for (int x = 0; x < 256; ++x) {
            const int row = y / BLOCK_HEIGHT, shift = row % 2 * BLOCK_WIDTH / 2;
            const bool joint = y % BLOCK_HEIGHT == 0 || (x + shift) % BLOCK_WIDTH == 0;
            // Each of the 8 blocks in a row has a brightness of its own. In shifted rows, the two half blocks
            // at the left and the right edge have the same brightness, because they meet when the game
            // repeats the picture.
            const float tone = 0.86f + 0.28f * random_at((x + shift) / BLOCK_WIDTH % 8, row, 2602);
            const float grain = fractal_noise(float(x) / 5, float(y) / 5, 3, 2603);
            const size_t i = stone.index(x, y);
            stone.colour[i] = stone.colour[i] * (tone * (0.8f + 0.4f * grain));
            stone.relief[i] = joint ? -1.2f : grain * 0.8f;
        }
    add_wear(stone, {.seed = 2604, .chips = 0, .dirt = 0.7f, .streaks = 0.5f});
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
