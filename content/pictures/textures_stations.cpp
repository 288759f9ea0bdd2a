// Paints space stations: the skins textures/stations/*.bmp, and station_gen.bmp with the parts that all
// stations share.
//
// Each part of a station, such as its ring, has a rectangle of the picture, its cell. The columns of a cell
// run around the part, the rows along it. The first and the last tenth of the rows show on the part's flat
// ends.
#include <algorithm>

#include "content.h"
#include "metalwork.h"

namespace {
struct Station {  // the colours of a station's skin
    const char* name;
    uint32_t seed;
    Colour hull, trim, mark;  // colours of the plates, of ribs and frames, and of painted stripes
    // Colour of lit windows. Its red, green or blue is 1 (full), so that the game takes the texels for lamps.
    Colour lights;
};
}  // namespace

// The flat ends get nothing but circles around their middle: the game would skew upright lines there, and
// draw out bolts.
static void add_flat_ends(Surface& part, Colour colour) {
    const int end = part.height / 10, last = part.height - 1;  // row 0 is the middle, row `end` the edge
    for (int row = 0; row <= end; ++row) {
        const bool on_plate = row < end * 3 / 5, in_groove = row == end * 3 / 5 || row == end * 6 / 7;
        const Colour tone = colour * (in_groove ? 1.05f : on_plate ? 1.28f : 1.18f);
        for (const int y : {row, last - row}) {
            tint(part, level_band(part, float(y), float(y)), tone);
            for (int x = 0; x < part.width; ++x) part.relief[part.index(x, y)] = 0;
        }
    }
}

struct Plate_rows {
    uint32_t seed;
    int columns, rows;
    int seam = 1;         // width of the upright seams in texels; level seams have 1
    float tones = 0.05f;  // how much plates differ in brightness
};
// Divides the area into equal plates, whose seams line up. For parts that the game draws out so much that
// add_plates would paint planks and smears.
static void add_plate_rows(Surface& part, Cell area, const Plate_rows& plates) {
    const auto column_of = [&](int x) { return (x - area.left) * plates.columns / area.width(); };
    const auto row_of = [&](int y) { return (y - area.top) * plates.rows / area.height(); };
    for (int y = area.top; y <= area.bottom; ++y)
        for (int x = area.left; x <= area.right; ++x) {
            const int column = column_of(x), row = row_of(y);
            // Plates have their seams at the left and at the top, but there is none along the area's edge.
            const bool in_seam =
                (column > 0 && column_of(x - plates.seam) < column) || (row > 0 && row_of(y - 1) < row);
            const float tone = mix(1 - plates.tones, 1 + plates.tones, random_at(column, row, plates.seed));
            Colour& colour = part.colour[part.index(x, y)];
            colour = colour * (in_seam ? 0.6f : tone);
        }
}

// `pitch` is the distance from one rib to the next.
static void add_ribs(Surface& part, int pitch, Colour colour) {
    const float end = float(part.height / 10 + 1);
    for (int x = pitch / 2; x < part.width; x += pitch) {
        const Shape rib = box(float(x - 4), end, float(x + 4), float(part.height) - end);
        tint(part, rib, colour, 0.8f);
        emboss(part, rib, 2, 2);
    }
}

// Returns the colour of the station's lights at a `saturation` of 0, a stronger colour at 1.
static Colour det_window_colour(const Station& station, float saturation) {
    // The game takes a texel for a lamp if its red, green or blue is exactly 1. In station.lights, one of
    // them is 1. When the colour is multiplied by itself, the 1 stays 1, and only the smaller values change.
    const Colour stronger = station.lights * station.lights;
    return mix(station.lights, stronger, saturation);
}

// The windows are centred in the area `wall`.
static void add_window_wall(Surface& part, const Station& station, Cell wall, Windows windows) {
    add_panel(part, wall, mix(station.hull, station.trim, 0.55f));
    // Returns how far from the wall's edge the first window begins: 2 texels, and half of the room that the
    // windows leave over.
    const auto centring_margin = [](int room, int size, int pitch) {
        return 2 + (room - 4 - size) % pitch / 2;
    };
    const int left = wall.left + centring_margin(wall.width(), windows.width, windows.pitch_x);
    const int top = wall.top + centring_margin(wall.height(), windows.height, windows.pitch_y);
    add_windows(part, {left, top, wall.right - 2, wall.bottom - 2}, windows);
    // Gives each lit window a colour of its own.
    for (int y = wall.top; y <= wall.bottom; ++y)
        for (int x = wall.left; x <= wall.right; ++x) {
            Colour& glow = part.glow[part.index(x, y)];
            const bool is_lit = glow.r > 0;
            if (!is_lit) continue;
            const int column = (x - left) / windows.pitch_x, row = (y - top) / windows.pitch_y;
            glow = det_window_colour(station, random_at(column, row, windows.seed));
        }
}

// Only lit windows may have a red, green or blue of 1, because the game takes such texels for lamps. So
// everything else, such as a bright edge, is kept a little darker.
static void place_part(Picture& picture, Cell cell, const Surface& part) {
    constexpr float BRIGHTEST = 0.98f;
    draw_surface(picture, cell, part);
    paint_cell(picture, cell, [&](float x, float y) {
        const Colour c = picture.at(cell.left + int(x), cell.top + int(y));
        if (part.glow[part.index(int(x), int(y))].r > 0) return c;
        return Colour{std::min(c.r, BRIGHTEST), std::min(c.g, BRIGHTEST), std::min(c.b, BRIGHTEST)};
    });
}

// ---- the skins of stations. The game stretches each cell differently, so a window that looks square in the
// game isn't square here.

constexpr int CELL_SIZE = 512, HALF_HEIGHT = 256;  // texels; cells are 512 wide, and 512 or 256 high

// Metal plates cover the surface, except for the part's flat ends.
static Surface make_hull(int height, Colour colour, const Plating& plating) {
    Surface part(CELL_SIZE, height, colour);
    add_plates(part, {0, height / 10, CELL_SIZE - 1, height - 1 - height / 10}, plating);
    return part;
}

// For long and slim parts. There, one row of texels is as high in the game as `stretch` columns are wide, so
// all that is painted here is made wider by this factor.
static Surface make_long_hull(int height, Colour colour, int stretch, const Plating& plating) {
    Surface narrow(CELL_SIZE / stretch, height, colour), part(CELL_SIZE, height, colour);
    add_plates(narrow, {0, height / 10, narrow.width - 1, height - 1 - height / 10}, plating);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < CELL_SIZE; ++x) {
            const size_t to = part.index(x, y), from = narrow.index(x / stretch, y);
            part.colour[to] = narrow.colour[from];
            part.relief[to] = narrow.relief[from];
        }
    return part;
}

static Surface paint_hub(const Station& station, uint32_t seed) {
    Surface part =
        make_hull(HALF_HEIGHT, station.hull, {.seed = seed, .smallest = 14, .largest = 56, .fittings = 0.5f});
    add_stripe(part, box(-1, 38, CELL_SIZE, 52), station.mark);
    add_wear(part, {.seed = seed + 1, .chips = 0.3f, .dirt = 0.4f, .streaks = 0.3f});
    for (int x = 0; x < CELL_SIZE; x += 128)
        add_window_wall(
            part, station, {x + 14, 70, x + 113, 210},
            {.seed = seed + 2 + uint32_t(x), .width = 12, .height = 6, .pitch_x = 20, .pitch_y = 14});
    add_flat_ends(part, station.trim);
    return part;
}

// The first quarter of the picture's columns shows on the inner side of the ring and the last quarter on its
// outer side. Only these two quarters have windows, since other parts of the station hide the columns between
// them.
static Surface paint_ring(const Station& station, uint32_t seed) {
    constexpr int STRETCH = 4;
    Surface part = make_long_hull(HALF_HEIGHT, station.hull, STRETCH,
                                  {.seed = seed, .smallest = 8, .largest = 20, .fittings = 0.3f});
    for (const auto& [left, right] : {std::pair{112, 130}, {398, 412}, {416, 418}})
        add_stripe(part, box(float(left), -1, float(right), HALF_HEIGHT), station.mark);
    add_wear(part, {.seed = seed + 1, .chips = 0.2f, .dirt = 0.4f, .streaks = 0});
    for (const int x : {10, 58, 426, 470})
        for (const int y : {38, 100, 162})
            add_window_wall(
                part, station, {x, y, x + 35, y + 55},
                {.seed = seed + uint32_t(x + y), .width = 6, .height = 4, .pitch_x = 11, .pitch_y = 8});
    add_flat_ends(part, station.trim);
    return part;
}

static Surface paint_spoke(const Station& station, uint32_t seed) {
    Surface part(CELL_SIZE, HALF_HEIGHT, mix(station.hull, station.trim, 0.4f));
    // A spoke has 12 sides, 6 on each half: one column of plates on each.
    add_plate_rows(part, {0, 26, 507, 229},
                   {.seed = seed, .columns = 6, .rows = 9, .seam = 3, .tones = 0.1f});
    add_wear(part, {.seed = seed + 1, .chips = 0, .dirt = 0.4f, .streaks = 0});
    // Pipes, 14 wide and 5 high. Slopes 7 wide on both sides make them round.
    for (const float x : {88.0f, 112.0f, 400.0f}) {
        tint(part, line(x, 32, x, 222, 12), mix(station.trim, station.mark, 0.35f));
        emboss(part, line(x, 32, x, 222, 14), 5, 7);
    }
    add_window_wall(part, station, {212, 36, 299, 218},
                    {.seed = seed + 2, .width = 24, .height = 6, .pitch_x = 44, .pitch_y = 13, .lit = 0.6f});
    add_flat_ends(part, station.trim);
    return part;
}

static Surface paint_bottom(const Station& station, uint32_t seed) {
    Surface part = make_hull(HALF_HEIGHT, mix(station.hull, station.trim, 0.6f),
                             {.seed = seed, .smallest = 10, .largest = 36, .seam = 1, .fittings = 0.7f});
    add_hazard_band(part, {0, 34, CELL_SIZE - 1, 41});
    add_wear(part, {.seed = seed + 1, .chips = 0.4f, .dirt = 0.8f, .streaks = 0.6f});
    add_ribs(part, 64, station.trim);
    for (int x = 40; x < CELL_SIZE - 48; x += 64)
        add_window_wall(part, station, {x, 84, x + 47, 96},
                        {.seed = seed + uint32_t(x), .width = 5, .height = 5, .pitch_x = 9, .pitch_y = 9});
    add_flat_ends(part, station.trim * 0.8f);
    return part;
}

static Surface paint_dome(const Station& station, uint32_t seed) {
    Surface part =
        make_hull(CELL_SIZE, station.hull, {.seed = seed, .smallest = 10, .largest = 36, .fittings = 0.4f});
    // A broad and a narrow stripe between the two bands of windows.
    add_stripe(part, box(-1, 282, CELL_SIZE, 304), station.mark);
    add_stripe(part, box(-1, 309, CELL_SIZE, 312), station.mark);
    add_wear(part, {.seed = seed + 1, .chips = 0.3f, .dirt = 0.4f, .streaks = 0.35f});
    add_ribs(part, 128, station.trim);  // 8 texels wide, around the columns 64, 192, 320 and 448
    for (int x = 0; x < CELL_SIZE; x += 64) {
        // If a rib stands at x, the windows begin a little further to the right, beside the rib.
        const int left = x + (x % 128 ? 9 : 3);
        Windows windows = {.seed = seed + uint32_t(x), .width = 4, .height = 6, .pitch_x = 7, .pitch_y = 13};
        add_window_wall(part, station, {left, 328, left + 52, 440}, windows);
        windows.lit = 0.5f;
        add_window_wall(part, station, {left, 200, left + 52, 262}, windows);
    }
    add_flat_ends(part, station.trim);
    return part;
}

// The dish's stalk, above the solar panels, and its rim below have metal plates only.
static Surface paint_dish(const Station& station, uint32_t seed) {
    Surface part(CELL_SIZE, CELL_SIZE, mix(station.hull, station.trim, 0.3f));
    add_plate_rows(part, {0, 52, CELL_SIZE - 1, 227}, {.seed = seed, .columns = 3, .rows = 8, .seam = 10});
    add_plate_rows(part, {0, 440, CELL_SIZE - 1, 459}, {.seed = seed, .columns = 14, .rows = 1, .seam = 2});
    add_panel(part, {0, 228, CELL_SIZE - 1, 439}, station.trim);
    Dice dice = {seed + 2};
    for (float y = 238; y < 420; y += 24)
        for (float x = 2; x < CELL_SIZE; x += 32) {
            const Shape panel = box(x, y, x + 28, y + 20, 1);
            emboss(part, panel, -0.8f);
            tint(part, panel, Colour{0.1f, 0.17f, 0.36f} * dice.between(0.75f, 1.25f));
            for (float k = 7; k < 28; k += 7)
                tint(part, line(x + k, y + 1, x + k, y + 19, 0.8f), {0.42f, 0.5f, 0.66f}, 0.5f);
        }
    add_flat_ends(part, station.trim);
    return part;
}

// Four parts of half height fill the left half of the picture, two large ones the right half.
static void make_station(const std::string& path, const Station& station) {
    Picture picture(2 * CELL_SIZE, 2 * CELL_SIZE);
    const auto add_to_picture = [&picture](int left, int top, const Surface& part) {
        place_part(picture, {left, top, left + part.width - 1, top + part.height - 1}, part);
    };
    add_to_picture(0, 0, paint_hub(station, station.seed));
    add_to_picture(0, HALF_HEIGHT, paint_ring(station, station.seed + 10));
    add_to_picture(0, 2 * HALF_HEIGHT, paint_spoke(station, station.seed + 20));
    add_to_picture(0, 3 * HALF_HEIGHT, paint_bottom(station, station.seed + 30));
    add_to_picture(CELL_SIZE, 0, paint_dome(station, station.seed + 40));
    add_to_picture(CELL_SIZE, CELL_SIZE, paint_dish(station, station.seed + 50));
    write_bmp(path, picture);
}

// clang-format off
constexpr Station STATIONS[] = {
    // name        seed  hull           trim           mark           lights
    {"azure",     1100, rgb(0xB3BAC4), rgb(0x5C6675), rgb(0x1F61A8), rgb(0xFFDE99)},
    {"bronze",    1200, rgb(0x9E8A70), rgb(0x574A40), rgb(0xB8571F), rgb(0xFFC76B)},
    {"harbour",   1300, rgb(0x788794), rgb(0x404A54), rgb(0xE09E1F), rgb(0xFFE0A3)},
    {"ivory",     1400, rgb(0xCCC7B8), rgb(0x807569), rgb(0x9E241F), rgb(0xFFD685)},
    {"verdant",   1500, rgb(0x809E91), rgb(0x4A5C59), rgb(0xDBD6BD), rgb(0xCCFFD6)},
    {"zinc",      1600, rgb(0x94969E), rgb(0x4D4D57), rgb(0x663375), rgb(0xBDE0FF)},
};
// clang-format on

// ---- station_gen.bmp: the parts that all stations share, in neutral colours

constexpr Station NEUTRAL = {
    "", 1000, {0.64f, 0.66f, 0.69f}, {0.36f, 0.38f, 0.42f}, {0.3f, 0.33f, 0.4f}, {1, 0.88f, 0.62f}};

// Each side of a disc shows the whole cell.
static Surface paint_shared_disc() {
    Surface part(80, 128, NEUTRAL.hull);
    // The upright middle, above and below the windows, lies between two slanting edges.
    for (const auto& [top, bottom] : {std::pair{13, 33}, {35, 56}, {72, 92}, {94, 114}})
        add_plates(part, {0, top, part.width - 1, bottom},
                   {.seed = 1001 + uint32_t(top), .smallest = 9, .largest = 24, .fittings = 0.35f});
    add_wear(part, {.seed = 1002, .chips = 0.3f, .dirt = 0.4f, .streaks = 0});
    for (const float y : {34.0f, 93.0f}) tint(part, level_band(part, y, y), NEUTRAL.trim);
    // All windows are lit, because a dark one would return on each side, as a pattern of spots.
    add_window_wall(part, NEUTRAL, {0, 57, part.width - 1, 71},
                    {.seed = 1003, .width = 4, .height = 7, .pitch_x = 8, .lit = 1});
    add_flat_ends(part, NEUTRAL.trim * 1.15f);
    return part;
}

// With darker bands, too much of a sunlit station would be dark: the test render_station checks that.
constexpr Colour STRIP = NEUTRAL.trim * 1.15f;

// A grille between two rows of plates. On average its slats and slots are as bright as the plates, so that
// from afar the band doesn't look spotted.
static void add_strip_section(Surface& strip, Cell area) {
    const int third = area.height() / 3;
    const Cell grille = {area.left, area.top + third, area.right, area.bottom - third};
    for (const Cell& plates : {Cell{area.left, area.top, area.right, grille.top - 1},
                               {area.left, grille.bottom + 1, area.right, area.bottom}})
        add_plate_rows(strip, plates, {.seed = 1011, .columns = 2, .rows = 1});
    const auto fill_row = [&](int y, int margin, float tone) {
        tint(strip,
             box(float(area.left + margin) - 0.5f, float(y) - 0.5f, float(area.right - margin) + 0.5f,
                 float(y) + 0.5f),
             STRIP * tone);
    };
    for (const int y : {grille.top, grille.bottom}) fill_row(y, 0, 0.65f);
    // Slots lie in even rows, slats in odd ones: the smaller copies of the texture, which the game shows from
    // afar, merge each even row with the next.
    const int first = (grille.top + 2) / 2 * 2, end = grille.bottom / 2 * 2;
    for (int y = first; y < end; ++y) fill_row(y, 5, y % 2 == 0 ? 0.45f : 1.45f);
}

// Bands of metal on the hulls of rings and modules. The cell's four quarters are the sides of one half of a
// band, and only the middle two stand out of the hull. The other two are plain, because the collars of spokes
// show the whole cell on each side, where more upright lines would be noise.
static Surface paint_shared_strip() {
    constexpr int SIDE = 32;
    Surface strip(4 * SIDE, 128, STRIP);
    // The three sections end where the blocks of windows in paint_ring do.
    for (const auto& [top, bottom] : {std::pair{13, 44}, {47, 80}, {83, 114}})
        for (const int left : {SIDE, 2 * SIDE})
            add_strip_section(strip, {left, top, left + SIDE - 1, bottom});
    for (const float y : {45.0f, 81.0f}) tint(strip, level_band(strip, y, y + 1), STRIP * 0.55f);
    tint(strip, box(61.5f, -3, 65.5f, 130), STRIP * 1.25f);  // the outermost edge
    add_flat_ends(strip, NEUTRAL.trim);
    return strip;
}

// Only cities show this pylon: it carries their railway. The first rows show on its broad foot. Where the
// railway runs high, pylons stand on top of each other.
static Surface paint_shared_pylon() {
    Surface pylon(128, 64, NEUTRAL.trim * 1.5f);
    for (const auto& [top, bottom] : {std::pair{0.0f, 12.0f}, {22, 23}, {44, 45}})
        tint(pylon, level_band(pylon, top, bottom), NEUTRAL.trim);
    return pylon;
}

// The hoop above the roof. The rows run once around its cross-section: its lower side, its outer wall, its
// upper side and its inner wall.
static Surface paint_shared_ring() {
    Surface ring(128, 128, NEUTRAL.hull);
    for (const auto& [top, bottom] : {std::pair{8, 52}, {71, 127}})
        add_plates(ring, {0, top, 127, bottom},
                   {.seed = 1031 + uint32_t(top), .smallest = 12, .largest = 34, .fittings = 0.4f});
    add_wear(ring, {.seed = 1032, .chips = 0.3f, .dirt = 0.4f, .streaks = 0});
    for (const auto& [top, bottom] : {std::pair{0, 7}, {64, 70}})
        add_plate_rows(ring, {0, top, 127, bottom}, {.seed = 1033, .columns = 4, .rows = 1});
    add_hazard_band(ring, {0, 53, 127, 62});
    return ring;
}

static Surface paint_shared_hinge() {
    Surface hinge(34, 57, NEUTRAL.trim);
    for (int y = 4; y < 57; y += 10) {
        tint(hinge, box(-2, float(y), 36, float(y) + 5), NEUTRAL.hull);
        emboss(hinge, box(-2, float(y), 36, float(y) + 5), 1.8f, 2);
    }
    add_wear(hinge, {.seed = 1042, .chips = 0.8f});
    return hinge;
}

static void make_station_parts(const std::string& path) {
    Picture picture(256, 256);
    place_part(picture, {0, 0, 127, 127}, paint_shared_strip());
    place_part(picture, {128, 0, 207, 127}, paint_shared_disc());
    place_part(picture, {0, 192, 127, 255}, paint_shared_pylon());
    place_part(picture, {128, 128, 255, 255}, paint_shared_ring());
    place_part(picture, {210, 0, 243, 56}, paint_shared_hinge());
    // A plain colour, for the frames around glass.
    paint_cell(picture, {247, 60, 255, 82}, [](float, float) { return Colour{0.5f, 0.53f, 0.58f}; });
    fill_gaps(picture);
    write_bmp(path, picture);
}

void add_station_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/station_gen.bmp", make_station_parts});
    for (const Station& station : STATIONS)
        jobs.push_back({std::string("textures/stations/") + station.name + ".bmp",
                        [&station](const std::string& path) { make_station(path, station); }});
}
