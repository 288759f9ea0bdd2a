// Paints the skins of animals, textures/animals/animal*.bmp. Each file has two skins side by side, with a
// cell for each part of the body. The columns of a cell run from the animal's back (left) to its belly
// (right), the rows from nose to tail, or down a leg.
#include <algorithm>

#include "content.h"
#include "picture.h"

namespace {
enum class Cover { fur, scales, hide };
enum class Marks { none, stripes, spots, patches, saddle };  // patterns on the skin; a saddle is a dark back

struct Skin {
    Cover cover;
    Marks marks;
    Colour back, side, belly, mark;
    // Distance between two spots in texels. The sizes of stripes, patches and scales are in proportion to it.
    float size;
};

struct Sheet {  // two skins that share a picture file
    const char* name;
    uint32_t seed;
    Skin skins[2];
    Colour horn, iris, web;
};
}  // namespace

// Returns how strongly a texel has the colour of the marks. `from_back` is 0 at the animal's back and 1 at
// its belly, where marks fade. `bend` makes their edges uneven.
static float det_mark_strength(const Skin& skin, float from_back, float x, float y, uint32_t seed) {
    const float bend = fractal_noise(x / 26, y / 26, 3, seed) - 0.5f;
    float mark = 0;
    switch (skin.marks) {
        case Marks::none: return 0;
        case Marks::stripes: {
            // `position` grows by 1 from one stripe to the next. Stripes become narrower towards the belly.
            const float position = y / (skin.size * 1.5f) + bend * 2.2f + x * 0.006f;
            const float wave = std::abs(position - std::floor(position) - 0.5f) * 2;
            mark = smoothstep(0.42f, 0.6f, wave - from_back * 0.35f);
            break;
        }
        case Marks::spots: {
            const Voronoi_point spot =
                voronoi_noise(x / skin.size + bend * 0.5f, y / skin.size + bend * 0.5f, seed + 1, {}, 0.7f);
            // Spots of different sizes, paler in their middle.
            const float radius = 0.3f + 0.1f * float(spot.id & 255) / 255;
            mark = smoothstep(radius + 0.06f, radius - 0.04f, spot.nearest) *
                   (1 - 0.55f * smoothstep(radius * 0.62f, radius * 0.4f, spot.nearest));
            break;
        }
        case Marks::patches: {
            const Voronoi_point patch =
                voronoi_noise(x / skin.size / 1.6f + bend * 0.4f, y / skin.size / 1.6f, seed + 2, {}, 0.8f);
            mark = smoothstep(0.09f, 0.17f, patch.second - patch.nearest);
            break;
        }
        case Marks::saddle: mark = smoothstep(0.42f, 0.3f, from_back + bend * 0.35f); break;
    }
    return mark * smoothstep(1.0f, 0.72f, from_back);
}

// Returns 0 in the gaps between scales, about 0.7 where a scale is highest. `size` is the width of a scale in
// texels.
static float scale_height(float x, float y, float size) {
    float highest = 0;
    // Up to two rows of scales overlap at a texel; the higher scale is seen.
    const int last_row = int(std::floor(y / size));
    for (int row = last_row - 1; row <= last_row; ++row) {
        const float shift = row & 1 ? 0.5f : 0;  // every second row is shifted, as in a brick wall
        const float dx = x / size - shift, from_middle = dx - std::floor(dx) - 0.5f;
        // 0 where a scale begins, 1 where the next row of scales begins to overlap it
        const float dy = y / size - float(row);
        // 1 along the middle of a scale, less towards its sides and its round tip
        const float arch =
            1 - (4 * from_middle * from_middle * 0.8f + (dy > 0.7f ? (dy - 0.7f) * (dy - 0.7f) * 2.6f : 0));
        // A scale is low at its root, rises, and falls again towards its tip. The two limits are its outline;
        // what lies outside all outlines is a gap.
        if (dy < 1.45f && arch > 0.12f) highest = std::max(highest, 0.3f + 0.5f * dy * arch);
    }
    return clamp01(highest);
}

namespace {
// A cell for one part of the body: its size in texels, and how much darker than the rest its top and its
// bottom are, from 0 to 1
struct Skin_cell {
    int width, height;
    float top_darkness = 0, bottom_darkness = 0;
};

struct Cover_texel {
    float relief, shade;  // height, and a factor for the brightness
};
}  // namespace

// Overlapping locks of hair that lean in different directions.
static Cover_texel det_fur(float x, float y, uint32_t seed) {
    const float lean = 2 * (noise(x / 14, y / 14, seed + 4) - 0.5f);
    const float u = x + lean * y * 0.12f, v = y / 7 + 0.5f * noise(x / 3, y / 5, seed + 9);
    const Voronoi_point lock = voronoi_noise(u / 4.5f, v, seed + 6);
    const float lift = clamp01(0.5f + (v - lock.middle_y) * 0.7f);  // each lock rises towards its tip
    const float strand = noise(u / 1.4f, y / 5, seed + 5);
    return {.relief = strand * 0.9f + lift * smoothstep(0, 0.25f, lock.second - lock.nearest) * 1.1f,
            .shade = 0.66f + 0.34f * lift + 0.3f * strand};
}

// Bare skin with small folds and long creases. `patch` is a random number that bends the folds.
static Cover_texel det_hide(float x, float y, float patch, uint32_t seed) {
    const Voronoi_point fold = voronoi_noise(x / 5 + patch, y / 5, seed + 7);
    const float from_fold = smoothstep(0, 0.3f, fold.second - fold.nearest);  // 0 in a fold, 1 beside it
    const float crease = ridge_noise(x / 26, y / 13, 3, seed + 8);
    return {.relief = from_fold * 0.9f - crease * 1.5f,
            .shade = 0.8f + 0.15f * from_fold - 0.3f * smoothstep(0.55f, 0.95f, crease) + 0.1f};
}

static Cover_texel det_cover(const Skin& skin, float x, float y, float patch, uint32_t seed) {
    if (skin.cover == Cover::fur) return det_fur(x, y, seed);
    if (skin.cover == Cover::hide) return det_hide(x, y, patch, seed);
    const float scale = scale_height(x, y, std::max(skin.size * 0.42f, 4.0f));
    return {.relief = scale * 2, .shade = 0.55f + 0.55f * scale};
}

static Surface paint_skin(const Skin& skin, Skin_cell cell, uint32_t seed) {
    Surface surface(cell.width, cell.height, {});
    for (int y = 0; y < cell.height; ++y)
        for (int x = 0; x < cell.width; ++x) {
            const float px = float(x), py = float(y);
            const float from_back = px / float(cell.width - 1), down = py / float(cell.height - 1);
            const float patch = fractal_noise(px / 22, py / 22, 4, seed + 3) - 0.5f;
            Colour colour = ramp({skin.back, skin.side, skin.side, skin.belly}, from_back + patch * 0.3f);
            colour = mix(colour, skin.mark, det_mark_strength(skin, from_back, px, py, seed));
            const Cover_texel cover = det_cover(skin, px, py, patch, seed);
            const float end_brightness = 1 - cell.top_darkness * smoothstep(0.3f, 0, down) -
                                         cell.bottom_darkness * smoothstep(0.65f, 1, down);
            const size_t i = surface.index(x, y);
            surface.colour[i] = colour * (cover.shade * end_brightness);
            surface.relief[i] = cover.relief * 0.6f;
        }
    return surface;
}

// A feather has a shaft along its middle, and fine lines that run outwards from the shaft.
static void paint_feather(Picture& picture, Cell cell, const Skin& skin, uint32_t seed) {
    paint_cell(picture, cell, [&](float x, float y) {
        const float middle = float(cell.width() - 1) / 2, from_middle = std::abs(x - middle),
                    along = y / float(cell.height() - 1);
        const float line = noise((y + from_middle * 0.8f) / 1.6f, x < middle ? 1.5f : 7.5f, seed);
        const Colour vane = ramp({skin.side, skin.back, skin.mark, skin.back}, along) * (0.72f + 0.5f * line);
        return mix(vane, skin.belly * 1.1f, smoothstep(1.6f, 0.6f, from_middle));
    });
    keep_visible(picture, cell);
}

// `slit` gives the eye a narrow upright pupil instead of a round one.
static void paint_eye(Picture& picture, int left, int top, Colour iris, Colour lid, bool slit) {
    const Cell cell = {left, top, left + 19, top + 19};
    paint_cell(picture, cell, [&](float x, float y) {
        const float dx = x - 9.5f, dy = y - 9.5f, distance = std::sqrt(dx * dx + dy * dy);
        // The noise depends on the direction only, which makes rays.
        const float ray =
            noise(dx / std::max(distance, 1.0f) * 6 + 9, dy / std::max(distance, 1.0f) * 6 + 9, 4001);
        Colour colour = mix(iris * 1.35f, iris * 0.55f, smoothstep(2, 7, distance)) * (0.75f + 0.5f * ray);
        colour = mix(colour, grey(0.08f), smoothstep(6, 7, distance));
        const float pupil =  // distance from the middle of the pupil
            slit ? std::abs(dx) * 2.6f + std::abs(dy) * 0.45f : distance;
        colour = mix(colour, grey(0.05f), smoothstep(3.4f, 2.6f, pupil));
        colour = mix(colour, lid * 0.7f, smoothstep(7.6f, 8.6f, distance));
        const float from_gleam =  // distance from the white point that reflects the light
            std::sqrt((dx + 3) * (dx + 3) + (dy + 3) * (dy + 3));
        return mix(colour, grey(1), 0.9f * smoothstep(1.8f, 0.9f, from_gleam));
    });
    keep_visible(picture, cell);
}

// A row of equal cells, one for each colour in `tones`. paint(x, y, tone) returns the colour of a texel; x
// and y run from 0 to 1 within the cell.
template <class Paint>
static void paint_row(Picture& picture, int left, int top, int width, int height,
                      std::initializer_list<Colour> tones, Paint paint) {
    for (Colour tone : tones) {
        const Cell cell = {left, top, left + width - 1, top + height - 1};
        paint_cell(picture, cell, [&](float x, float y) {
            return paint(x / float(width - 1), y / float(height - 1), tone);
        });
        keep_visible(picture, cell);
        left += width;
    }
}

// Paints skin number i of the sheet (0 or 1), for all parts of the body.
static void paint_animal(Picture& picture, const Sheet& sheet, int i) {
    const Skin& skin = sheet.skins[i];
    const uint32_t seed = sheet.seed + 50 * uint32_t(i);
    const int left = 100 * i;
    Skin limb = skin;
    limb.size *= 0.7f;
    limb.belly = mix(skin.side, skin.belly, 0.4f);
    // The body
    draw_surface(picture, {left, 0, left + 99, 89}, paint_skin(skin, {100, 90}, seed));
    // Skull and jaw
    draw_surface(picture, {left, 90, left + 49, 139}, paint_skin(limb, {50, 50, 0.45f}, seed + 10));
    draw_surface(picture, {left + 50, 90, left + 99, 139}, paint_skin(limb, {50, 50, 0.3f}, seed + 20));
    // Legs
    draw_surface(picture, {left, 140, left + 32, 199}, paint_skin(limb, {33, 60, 0, 0.4f}, seed + 30));
    // Neck and tail
    draw_surface(picture, {left + 33, 140, left + 66, 199}, paint_skin(limb, {34, 60, 0, 0.2f}, seed + 35));
    // Feet
    draw_surface(picture, {left + 67, 140, left + 99, 169},
                 paint_skin(limb, {33, 30, 0.25f, 0.55f}, seed + 40));
    paint_feather(picture, {left + 67, 170, left + 99, 199}, skin, seed + 45);
    // Two eyes of different colours. Animals with scales have upright pupils.
    paint_eye(picture, left, 210, sheet.iris, skin.side, skin.cover == Cover::scales);
    paint_eye(picture, left + 20, 210, Colour{sheet.iris.g, sheet.iris.r, sheet.iris.b} * 0.9f, skin.side,
              skin.cover == Cover::scales);
    // Eyes for insects with this skin: they have many small facets.
    paint_row(picture, left, 240, 10, 10,
              {{0.5f, 0.12f, 0.1f}, {0.14f, 0.42f, 0.2f}, {0.16f, 0.22f, 0.5f}, {0.46f, 0.36f, 0.08f}},
              [&](float x, float y, Colour tone) {
                  const bool gap = (int(x * 9) + int(y * 9) / 2) % 3 == 0 || int(y * 9) % 3 == 0;
                  return tone * (gap ? 0.55f : 1.5f - x * 0.4f) + Colour{0.05f, 0.12f, 0.2f} * (1 - y);
              });
}

static void paint_small_parts(Picture& picture, const Sheet& sheet) {
    // Some parts match the first skin (a), others the second (b).
    const Colour a = sheet.skins[0].mark, b = sheet.skins[1].back, horn = sheet.horn, web = sheet.web;
    // Horns, spines and jaws become darker from top to bottom.
    auto pointed = [](float, float y, Colour tone) { return tone * (1.25f - 0.6f * y); };
    paint_row(picture, 200, 0, 10, 10, {horn, horn * 0.55f, a, b}, pointed);                       // spines
    paint_row(picture, 200, 10, 10, 20, {web, web * 0.65f, mix(web, a, 0.6f), mix(web, b, 0.6f)},  // webs
              [](float x, float y, Colour tone) {
                  const float vein = std::abs(x * 3 - std::floor(x * 3) - 0.5f);
                  return tone * (0.75f + 0.45f * smoothstep(0.2f, 0.05f, vein) + 0.2f * y);
              });
    paint_row(picture, 200, 40, 10, 20, {horn * 0.45f, mix(horn, Colour{0.5f, 0.16f, 0.05f}, 0.7f)},
              pointed);  // mandibles
    paint_row(picture, 200, 60, 10, 30, {mix(horn, a, 0.5f), mix(horn, b, 0.5f), horn * 0.7f, a},  // plates
              [](float x, float y, Colour tone) {
                  const float rim = std::max(std::abs(x - 0.5f) * 2, std::abs(y - 0.5f) * 2);
                  return mix(tone * (0.7f + 0.4f * noise(x * 4, y * 9, 4002)), tone * 1.35f,
                             smoothstep(0.7f, 1, rim));
              });
    paint_row(picture, 0, 200, 10, 10, {horn}, pointed);           // two spikes on the heads of some animals
    paint_row(picture, 256, 256, 10, 10, {{0.93f, 0.89f, 0.76f}},  // teeth
              [](float, float y, Colour tone) { return tone * (1 - 0.15f * y); });
}

static void make_animal(const std::string& path, const Sheet& sheet) {
    Picture picture(512, 512);
    for (int i = 0; i < 2; ++i) paint_animal(picture, sheet, i);
    paint_small_parts(picture, sheet);
    fill_gaps(picture);
    write_bmp(path, picture);
}

// clang-format off
constexpr Sheet SHEETS[] = {
    // Two lines for the two skins: cover, marks, colours of back, side, belly and marks, and the distance
    // between two spots. Then a line with the colours of horns, eyes and webs.
    {"animal1", 4100,
     {{Cover::fur,      Marks::stripes,   rgb(0x9E571A), rgb(0xCC8533), rgb(0xEDDEBD), rgb(0x211712), 10},
      {Cover::hide,     Marks::none,      rgb(0x66615C), rgb(0x857D75), rgb(0x9E8F82), rgb(0x403B38), 12}},
     rgb(0xCCBD99), rgb(0xC78C1F), rgb(0xA86B4D)},
    {"animal2", 4200,
     {{Cover::scales,   Marks::saddle,    rgb(0x2E5724), rgb(0x578538), rgb(0xCCC785), rgb(0x213D1F), 12},
      {Cover::fur,      Marks::patches,   rgb(0xDBC28F), rgb(0xE6D1A3), rgb(0xF0E6CC), rgb(0x85471F), 13}},
     rgb(0x756B4D), rgb(0xB8C224), rgb(0x809442)},
    {"animal3", 4300,
     {{Cover::fur,      Marks::spots,     rgb(0xC28F42), rgb(0xD6AD66), rgb(0xF2E8D1), rgb(0x291C14), 13},
      {Cover::scales,   Marks::stripes,   rgb(0x80291A), rgb(0xBD4D24), rgb(0xEBBD70), rgb(0x2E1A1A), 14}},
     rgb(0x52453D), rgb(0x6BA83D), rgb(0xC75C2E)},
    {"animal4", 4400,
     {{Cover::hide,     Marks::patches,   rgb(0x334D70), rgb(0x577A9E), rgb(0xB8CCD1), rgb(0x1F3052), 12},
      {Cover::fur,      Marks::none,      rgb(0xCCCCCC), rgb(0xE6E6E0), rgb(0xF7F5ED), rgb(0x80858F), 12}},
     rgb(0x99A3AD), rgb(0x4D8FD6), rgb(0x5C85A8)},
    {"animal5", 4500,
     {{Cover::fur,      Marks::saddle,    rgb(0x422B1C), rgb(0x754F30), rgb(0xAD8A61), rgb(0x291C14), 12},
      {Cover::scales,   Marks::spots,     rgb(0x245C61), rgb(0x388F8A), rgb(0xD6DBB3), rgb(0xEBA82E), 11}},
     rgb(0xB39970), rgb(0x995C24), rgb(0x3D807A)},
    {"animal6", 4600,
     {{Cover::hide,     Marks::stripes,   rgb(0x5C336B), rgb(0x85528F), rgb(0xD6B3CC), rgb(0x331A47), 13},
      {Cover::fur,      Marks::stripes,   rgb(0xE0E0DB), rgb(0xF0F0EB), rgb(0xF7F7F2), rgb(0x1C1C1F), 9}},
     rgb(0x473852), rgb(0xDB6699), rgb(0x9E5C99)},
};
// clang-format on

void add_animal_textures(std::vector<Job>& jobs) {
    for (const Sheet& sheet : SHEETS)
        jobs.push_back({std::string("textures/animals/") + sheet.name + ".bmp",
                        [&sheet](const std::string& path) { make_animal(path, sheet); }});
}
