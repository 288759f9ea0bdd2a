// Space stations: the skins of stations/*.bmp, six of which a star system uses, and the parts in
// station_gen.bmp that all stations share. A hull runs round its part by u and along it by v; the first and
// last tenth of the rows are the part's flat ends.
#include <algorithm>

#include "content.h"
#include "metalwork.h"

namespace {
struct Station {
    const char* name;
    uint32_t seed;
    Colour hull, trim, mark;  // plates, ribs and frames, painted bands
    Colour lights;            // with a full channel
};
}  // namespace

// Ends of a part, then the ring that frames its side.
static void add_ends(Surface& part, Colour colour) {
    const int end = part.height / 10, last = part.height - 1;
    for (const Cell& area : {Cell{0, 0, part.width - 1, end}, Cell{0, last - end, part.width - 1, last}}) {
        const Shape rim = box(-3, float(area.top) - 0.5f, float(part.width) + 2, float(area.bottom) + 0.5f);
        tint(part, rim, colour, 0.8f);
        emboss(part, rim, 1, 1.5f);
        for (int x = 3; x < part.width; x += 8)
            emboss(part, disc(float(x), float(area.top + area.bottom) / 2, 1.3f), 0.8f);
    }
}

static void add_ribs(Surface& part, int pitch, Colour colour) {
    const float end = float(part.height / 10 + 1);
    for (int x = pitch / 2; x < part.width; x += pitch) {
        const Shape rib = box(float(x - 4), end, float(x + 4), float(part.height) - end);
        tint(part, rib, colour, 0.8f);
        emboss(part, rib, 2, 2);
    }
}

// A wall with rows of windows. Lit ones burn at full strength, and differ in warmth.
static void add_decks(Surface& part, const Station& s, Cell wall, Windows windows) {
    add_panel(part, wall, mix(s.hull, s.trim, 0.55f));
    const auto margin = [](int room, int size, int pitch) { return 2 + (room - 4 - size) % pitch / 2; };
    const int left = wall.left + margin(wall.width(), windows.width, windows.pitch_x);
    const int top = wall.top + margin(wall.height(), windows.height, windows.pitch_y);
    add_windows(part, {left, top, wall.right - 2, wall.bottom - 2}, windows);
    for (int y = wall.top; y <= wall.bottom; ++y)
        for (int x = wall.left; x <= wall.right; ++x)
            if (Colour& glow = part.glow[part.index(x, y)]; glow.r > 0) {
                const float warmth =
                    random_at((x - left) / windows.pitch_x, (y - top) / windows.pitch_y, windows.seed);
                glow = mix(s.lights, s.lights * s.lights, warmth);
            }
}

// The game takes each texel with a full channel for a lamp: bright edges must stay below that.
static void place_part(Picture& picture, Cell cell, const Surface& part) {
    constexpr float BRIGHTEST = 0.98f;
    draw_surface(picture, cell, part);
    paint_cell(picture, cell, [&](float x, float y) {
        const Colour c = picture.at(cell.left + int(x), cell.top + int(y));
        if (part.glow[part.index(int(x), int(y))].r > 0) return c;
        return Colour{std::min(c.r, BRIGHTEST), std::min(c.g, BRIGHTEST), std::min(c.b, BRIGHTEST)};
    });
}

// ---- the skins
//
// Their parts stretch them unequally, so windows that look square have sides of their own in each cell.

constexpr int WIDE = 512, LOW = 256;  // a cell is as wide and as high, or only half as high

// Plated between its ends.
static Surface make_hull(int height, Colour colour, const Plating& plating) {
    Surface part(WIDE, height, colour);
    add_plates(part, {0, height / 10, WIDE - 1, height - 1 - height / 10}, plating);
    return part;
}

static Surface paint_hub(const Station& s, uint32_t seed) {
    Surface part = make_hull(LOW, s.hull, {.seed = seed, .smallest = 14, .largest = 56, .fittings = 0.5f});
    add_stripe(part, box(-1, 38, WIDE, 52), s.mark);
    add_wear(part, {.seed = seed + 1, .chips = 0.3f, .dirt = 0.4f, .streaks = 0.3f});
    for (int x = 0; x < WIDE; x += 128)
        add_decks(part, s, {x + 14, 70, x + 113, 210},
                  {.seed = seed + 2 + uint32_t(x), .width = 12, .height = 6, .pitch_x = 20, .pitch_y = 14});
    add_ends(part, s.trim);
    return part;
}

// Of rings and modules. The first quarter faces the axis and the last one space; strips cover what lies
// between.
static Surface paint_ring(const Station& s, uint32_t seed) {
    Surface part = make_hull(LOW, s.hull, {.seed = seed, .smallest = 10, .largest = 40, .fittings = 0.45f});
    for (const auto& [left, right] : {std::pair{112, 130}, {398, 412}, {416, 418}})
        add_stripe(part, box(float(left), -1, float(right), LOW), s.mark);
    add_wear(part, {.seed = seed + 1, .chips = 0.3f, .dirt = 0.4f, .streaks = 0.25f});
    for (const int x : {10, 58, 426, 470})
        for (const int y : {38, 100, 162})
            add_decks(part, s, {x, y, x + 35, y + 55},
                      {.seed = seed + uint32_t(x + y), .width = 6, .height = 4, .pitch_x = 11, .pitch_y = 8});
    add_ends(part, s.trim);
    return part;
}

static Surface paint_spoke(const Station& s, uint32_t seed) {
    Surface part = make_hull(LOW, mix(s.hull, s.trim, 0.4f),
                             {.seed = seed, .smallest = 14, .largest = 50, .seam = 1, .fittings = 0.6f});
    add_wear(part, {.seed = seed + 1, .chips = 0.4f, .dirt = 0.5f, .streaks = 0.4f});
    for (const float x : {88.0f, 112.0f, 400.0f}) {  // pipes
        tint(part, line(x, 32, x, 222, 12), mix(s.trim, s.mark, 0.35f));
        emboss(part, line(x, 32, x, 222, 14), 5, 7);
    }
    add_decks(part, s, {212, 36, 299, 218},
              {.seed = seed + 2, .width = 22, .height = 4, .pitch_x = 44, .pitch_y = 8, .lit = 0.6f});
    add_ends(part, s.trim);
    return part;
}

static Surface paint_bottom(const Station& s, uint32_t seed) {
    Surface part = make_hull(LOW, mix(s.hull, s.trim, 0.6f),
                             {.seed = seed, .smallest = 10, .largest = 36, .seam = 1, .fittings = 0.7f});
    add_hazard_band(part, {0, 34, WIDE - 1, 41});
    add_wear(part, {.seed = seed + 1, .chips = 0.4f, .dirt = 0.8f, .streaks = 0.6f});
    add_ribs(part, 64, s.trim);
    for (int x = 40; x < WIDE - 48; x += 64)
        add_decks(part, s, {x, 84, x + 47, 96},
                  {.seed = seed + uint32_t(x), .width = 5, .height = 5, .pitch_x = 9, .pitch_y = 9});
    add_ends(part, s.trim * 0.8f);
    return part;
}

static Surface paint_dome(const Station& s, uint32_t seed) {
    Surface part = make_hull(WIDE, s.hull, {.seed = seed, .smallest = 10, .largest = 36, .fittings = 0.4f});
    add_stripe(part, box(-1, 282, WIDE, 304), s.mark);
    add_stripe(part, box(-1, 309, WIDE, 312), s.mark);
    add_wear(part, {.seed = seed + 1, .chips = 0.3f, .dirt = 0.4f, .streaks = 0.35f});
    add_ribs(part, 128, s.trim);
    for (int x = 0; x < WIDE; x += 64) {
        const int left = x + (x % 128 ? 9 : 3);  // clear of the ribs
        Windows windows = {.seed = seed + uint32_t(x), .width = 4, .height = 6, .pitch_x = 7, .pitch_y = 13};
        add_decks(part, s, {left, 328, left + 52, 440}, windows);
        windows.lit = 0.5f;
        add_decks(part, s, {left, 200, left + 52, 262}, windows);
    }
    add_ends(part, s.trim);
    return part;
}

// Panels that drink the sun, in a frame; the stalk and the rim are plain.
static Surface paint_dish(const Station& s, uint32_t seed) {
    Surface part = make_hull(WIDE, mix(s.hull, s.trim, 0.3f),
                             {.seed = seed, .smallest = 14, .largest = 50, .fittings = 0.5f});
    add_wear(part, {.seed = seed + 1, .chips = 0.3f, .dirt = 0.5f, .streaks = 0.3f});
    add_panel(part, {0, 228, WIDE - 1, 439}, s.trim);
    Dice dice = {seed + 2};
    for (float y = 238; y < 420; y += 24)
        for (float x = 2; x < WIDE; x += 32) {
            const Shape panel = box(x, y, x + 28, y + 20, 1);
            emboss(part, panel, -0.8f);
            tint(part, panel, Colour{0.1f, 0.17f, 0.36f} * dice.between(0.75f, 1.25f));
            for (float k = 7; k < 28; k += 7)
                tint(part, line(x + k, y + 1, x + k, y + 19, 0.8f), {0.42f, 0.5f, 0.66f}, 0.5f);
        }
    add_ends(part, s.trim);
    return part;
}

static void make_station(const std::string& path, const Station& s) {
    Picture picture(2 * WIDE, 2 * WIDE);
    const auto put = [&picture](int left, int top, const Surface& part) {
        place_part(picture, {left, top, left + part.width - 1, top + part.height - 1}, part);
    };
    put(0, 0, paint_hub(s, s.seed));
    put(0, LOW, paint_ring(s, s.seed + 10));
    put(0, 2 * LOW, paint_spoke(s, s.seed + 20));
    put(0, 3 * LOW, paint_bottom(s, s.seed + 30));
    put(WIDE, 0, paint_dome(s, s.seed + 40));
    put(WIDE, WIDE, paint_dish(s, s.seed + 50));
    write_bmp(path, picture);
}

// clang-format off
constexpr Station STATIONS[] = {
    {"azure",     1100, rgb(0xB3BAC4), rgb(0x5C6675), rgb(0x1F61A8), rgb(0xFFDE99)},
    {"bronze",    1200, rgb(0x9E8A70), rgb(0x574A40), rgb(0xB8571F), rgb(0xFFC76B)},
    {"harbour",   1300, rgb(0x788794), rgb(0x404A54), rgb(0xE09E1F), rgb(0xFFE0A3)},
    {"ivory",     1400, rgb(0xCCC7B8), rgb(0x807569), rgb(0x9E241F), rgb(0xFFD685)},
    {"verdant",   1500, rgb(0x809E91), rgb(0x4A5C59), rgb(0xDBD6BD), rgb(0xCCFFD6)},
    {"zinc",      1600, rgb(0x94969E), rgb(0x4D4D57), rgb(0x663375), rgb(0xBDE0FF)},
};
// clang-format on

// ---- station_gen.bmp

static void make_station_parts(const std::string& path) {
    const Station neutral = {
        "", 1000, {0.64f, 0.66f, 0.69f}, {0.36f, 0.38f, 0.42f}, {0.3f, 0.33f, 0.4f}, {1, 0.88f, 0.62f}};
    const Colour frame = {0.5f, 0.53f, 0.58f};
    Picture picture(256, 256);

    Surface disc_part(128, 128, neutral.hull);
    add_plates(disc_part, {0, 13, 127, 114}, {.seed = 1001, .smallest = 10, .largest = 34, .fittings = 0.5f});
    add_wear(disc_part, {.seed = 1002});
    for (int x : {3, 35, 67, 99})
        add_decks(disc_part, neutral, {x, 56, x + 25, 70}, {.seed = 1003 + uint32_t(x), .height = 3});
    add_ends(disc_part, neutral.trim);
    place_part(picture, {0, 0, 127, 127}, disc_part);

    Surface strip(128, 64, neutral.trim * 1.15f);
    add_plates(strip, {0, 7, 127, 56},
               {.seed = 1011, .smallest = 8, .largest = 20, .seam = 1, .fittings = 0.7f});
    add_wear(strip, {.seed = 1012});
    add_ends(strip, neutral.trim);
    place_part(picture, {0, 128, 127, 191}, strip);

    Surface pylon(128, 64, neutral.trim * 1.1f);
    add_plates(pylon, {0, 0, 127, 63}, {.seed = 1021, .smallest = 7, .largest = 20, .fittings = 0.3f});
    for (int x = 0; x < 128; x += 16) {  // lattice
        for (const Shape& bar :
             {line(float(x), 2, float(x) + 15, 61, 2.5f), line(float(x) + 15, 2, float(x), 61, 2.5f)}) {
            tint(pylon, bar, neutral.hull, 0.9f);
            emboss(pylon, bar, 1.2f);
        }
    }
    add_wear(pylon, {.seed = 1022});
    place_part(picture, {0, 192, 127, 255}, pylon);

    Surface ring(128, 128, neutral.hull);
    add_plates(ring, {0, 0, 127, 127}, {.seed = 1031, .smallest = 12, .largest = 36, .fittings = 0.5f});
    add_hazard_band(ring, {0, 60, 127, 65});
    add_wear(ring, {.seed = 1032});
    place_part(picture, {128, 128, 255, 255}, ring);

    Surface hinge(34, 57, neutral.trim);
    for (int y = 4; y < 57; y += 10) {
        tint(hinge, box(-2, float(y), 36, float(y) + 5), neutral.hull);
        emboss(hinge, box(-2, float(y), 36, float(y) + 5), 1.8f, 2);
    }
    add_wear(hinge, {.seed = 1042, .chips = 0.8f});
    place_part(picture, {210, 0, 243, 56}, hinge);

    paint_cell(picture, {247, 60, 255, 82}, [&](float, float) { return frame; });
    fill_gaps(picture);
    write_bmp(path, picture);
}

void add_station_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/station_gen.bmp", make_station_parts});
    for (const Station& station : STATIONS)
        jobs.push_back({std::string("textures/stations/") + station.name + ".bmp",
                        [&station](const std::string& path) { make_station(path, station); }});
}
