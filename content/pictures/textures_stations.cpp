// Space stations: the skins of stations/*.bmp, six of which a star system uses, and the parts in
// station_gen.bmp that all stations share. A hull runs round its part by u and along it by v; the first and
// last tenth of the rows are the part's flat ends.
#include "content.h"
#include "metalwork.h"

struct Station {
    const char* name;
    uint32_t seed;
    Colour hull, trim, mark;  // plates, ribs and frames, painted bands
    Colour lights;
};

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
    const int end = part.height / 10 + 1;
    for (int x = pitch / 2; x < part.width; x += pitch) {
        const Shape rib =
            box(float(x) - 1.5f, float(end) + 0.5f, float(x) + 1.5f, float(part.height - end) - 1.5f);
        tint(part, rib, colour, 0.8f);
        emboss(part, rib, 1.2f, 1);
    }
}

// A wall with rows of windows.
static void add_decks(Surface& part, const Station& s, Cell wall, Windows windows) {
    add_panel(part, wall, mix(s.hull, s.trim, 0.35f));
    windows.light = s.lights;
    add_windows(part, {wall.left + 2, wall.top + 2, wall.right - 1, wall.bottom - 1}, windows);
}

static Surface paint_hub(const Station& s, uint32_t seed) {
    Surface part(128, 64, s.hull);
    add_plates(part, {0, 7, 127, 56}, {.seed = seed, .smallest = 8, .largest = 26, .fittings = 0.5f});
    add_stripe(part, box(-1, 9, 128, 13), s.mark);
    age(part, {.seed = seed + 1, .chips = 0.4f, .dirt = 0.4f, .streaks = 0.4f});
    add_ribs(part, 32, s.trim);
    for (int x : {-12, 20, 52, 84, 116})
        add_decks(part, s, {x, 17, x + 23, 53}, {.seed = seed + 2 + uint32_t(x), .pitch_y = 5});
    add_ends(part, s.trim);
    return part;
}

static Surface paint_ring(const Station& s, uint32_t seed) {
    Surface part(128, 64, s.hull);
    add_plates(part, {0, 7, 127, 56}, {.seed = seed, .smallest = 10, .largest = 40, .fittings = 0.45f});
    add_stripe(part, box(20, -1, 25, 65), s.mark);
    add_stripe(part, box(27, -1, 28, 65), s.mark);
    age(part, {.seed = seed + 1, .chips = 0.4f, .dirt = 0.45f, .streaks = 0.3f});
    // Decks with long rows of windows run round the ring, so they lie along v.
    for (int x : {42, 62, 84})
        add_decks(part, s, {x - 2, 8, x + 8, 56},
                  {.seed = seed + uint32_t(x), .height = 3, .pitch_x = 5, .pitch_y = 5});
    for (int x : {36, 54, 76, 97}) emboss(part, box(float(x), 6, float(x) + 2, 58), 1);
    add_ends(part, s.trim);
    return part;
}

static Surface paint_spoke(const Station& s, uint32_t seed) {
    Surface part(128, 64, mix(s.hull, s.trim, 0.4f));
    add_plates(part, {0, 7, 127, 56},
               {.seed = seed, .smallest = 8, .largest = 20, .seam = 1, .fittings = 0.6f});
    age(part, {.seed = seed + 1, .chips = 0.5f, .dirt = 0.5f, .streaks = 0.5f});
    for (float x : {22.0f, 28.0f, 90.0f}) {  // pipes
        tint(part, line(x, 8, x, 55, 3), mix(s.trim, s.mark, 0.35f));
        emboss(part, line(x, 8, x, 55, 4), 1.6f, 2);
    }
    add_decks(part, s, {52, 9, 67, 54}, {.seed = seed + 2, .pitch_x = 5, .pitch_y = 5, .lit = 0.5f});
    add_ends(part, s.trim);
    return part;
}

static Surface paint_bottom(const Station& s, uint32_t seed) {
    Surface part(128, 64, mix(s.hull, s.trim, 0.6f));
    add_plates(part, {0, 7, 127, 56},
               {.seed = seed, .smallest = 7, .largest = 22, .seam = 1, .fittings = 0.7f});
    add_hazard_band(part, {0, 8, 127, 11});
    age(part, {.seed = seed + 1, .chips = 0.5f, .dirt = 0.8f, .streaks = 0.7f});
    add_ribs(part, 16, s.trim);
    add_ends(part, s.trim * 0.8f);
    return part;
}

static Surface paint_dome(const Station& s, uint32_t seed) {
    Surface part(128, 128, s.hull);
    add_plates(part, {0, 13, 127, 114}, {.seed = seed, .smallest = 10, .largest = 30, .fittings = 0.4f});
    add_stripe(part, box(-1, 70, 128, 77), s.mark);
    age(part, {.seed = seed + 1, .chips = 0.35f, .dirt = 0.4f, .streaks = 0.5f});
    add_ribs(part, 32, s.trim);
    for (int x : {-12, 20, 52, 84, 116}) {
        add_decks(part, s, {x, 82, x + 23, 110}, {.seed = seed + 2 + uint32_t(x), .pitch_y = 5});
        add_decks(part, s, {x, 50, x + 23, 64}, {.seed = seed + 3 + uint32_t(x), .pitch_y = 5, .lit = 0.5f});
    }
    add_ends(part, s.trim);
    return part;
}

// Panels that drink the sun, in a frame; the stalk and the rim are plain.
static Surface paint_dish(const Station& s, uint32_t seed) {
    Surface part(128, 128, mix(s.hull, s.trim, 0.3f));
    add_plates(part, {0, 13, 127, 114}, {.seed = seed, .smallest = 8, .largest = 22, .fittings = 0.5f});
    age(part, {.seed = seed + 1, .chips = 0.4f, .dirt = 0.5f, .streaks = 0.4f});
    add_panel(part, {0, 57, 127, 109}, s.trim);
    Dice dice = {seed + 2};
    for (int y = 60; y <= 96; y += 12)
        for (int x = 1; x < 128; x += 16) {
            const Shape panel = box(float(x), float(y), float(x) + 13, float(y) + 10, 1);
            emboss(part, panel, -0.8f);
            tint(part, panel, Colour{0.1f, 0.17f, 0.36f} * dice.between(0.75f, 1.25f));
            for (int k = 3; k < 13; k += 3)
                tint(part, line(float(x + k), float(y) + 1, float(x + k), float(y) + 9, 0.6f),
                     {0.42f, 0.5f, 0.66f}, 0.5f);
        }
    add_ends(part, s.trim);
    return part;
}

static void make_station(const std::string& path, const Station& s) {
    Picture picture(256, 256);
    place(picture, {0, 0, 127, 63}, paint_hub(s, s.seed));
    place(picture, {0, 64, 127, 127}, paint_ring(s, s.seed + 10));
    place(picture, {0, 128, 127, 191}, paint_spoke(s, s.seed + 20));
    place(picture, {0, 192, 127, 255}, paint_bottom(s, s.seed + 30));
    place(picture, {128, 0, 255, 127}, paint_dome(s, s.seed + 40));
    place(picture, {128, 128, 255, 255}, paint_dish(s, s.seed + 50));
    write_bmp(path, picture);
}

// clang-format off
constexpr Station STATIONS[] = {
    {"azure",     1100, rgb(0xB3BAC4), rgb(0x5C6675), rgb(0x1F61A8), rgb(0xFFDE99)},
    {"bronze",    1200, rgb(0x9E8A70), rgb(0x574A40), rgb(0xB8571F), rgb(0xFFC76B)},
    {"harbour",   1300, rgb(0x788794), rgb(0x404A54), rgb(0xE09E1F), rgb(0xFAEBBD)},
    {"ivory",     1400, rgb(0xCCC7B8), rgb(0x807569), rgb(0x9E241F), rgb(0xFFD685)},
    {"verdigris", 1500, rgb(0x809E91), rgb(0x4A5C59), rgb(0xDBD6BD), rgb(0xCCFFD6)},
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
    age(disc_part, {.seed = 1002});
    for (int x : {3, 35, 67, 99})
        add_decks(disc_part, neutral, {x, 56, x + 25, 70}, {.seed = 1003 + uint32_t(x), .height = 3});
    add_ends(disc_part, neutral.trim);
    place(picture, {0, 0, 127, 127}, disc_part);

    Surface strip(128, 64, neutral.trim * 1.15f);
    add_plates(strip, {0, 7, 127, 56},
               {.seed = 1011, .smallest = 8, .largest = 20, .seam = 1, .fittings = 0.7f});
    age(strip, {.seed = 1012});
    add_ends(strip, neutral.trim);
    place(picture, {0, 128, 127, 191}, strip);

    Surface pylon(128, 64, neutral.trim * 1.1f);
    add_plates(pylon, {0, 0, 127, 63}, {.seed = 1021, .smallest = 7, .largest = 20, .fittings = 0.3f});
    for (int x = 0; x < 128; x += 16) {  // lattice
        for (const Shape& bar :
             {line(float(x), 2, float(x) + 15, 61, 2.5f), line(float(x) + 15, 2, float(x), 61, 2.5f)}) {
            tint(pylon, bar, neutral.hull, 0.9f);
            emboss(pylon, bar, 1.2f);
        }
    }
    age(pylon, {.seed = 1022});
    place(picture, {0, 192, 127, 255}, pylon);

    Surface ring(128, 128, neutral.hull);
    add_plates(ring, {0, 0, 127, 127}, {.seed = 1031, .smallest = 12, .largest = 36, .fittings = 0.5f});
    add_hazard_band(ring, {0, 60, 127, 65});
    age(ring, {.seed = 1032});
    place(picture, {128, 128, 255, 255}, ring);

    Surface hinge(34, 57, neutral.trim);
    for (int y = 4; y < 57; y += 10) {
        tint(hinge, box(-2, float(y), 36, float(y) + 5), neutral.hull);
        emboss(hinge, box(-2, float(y), 36, float(y) + 5), 1.8f, 2);
    }
    age(hinge, {.seed = 1042, .chips = 0.8f});
    place(picture, {210, 0, 243, 56}, hinge);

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
