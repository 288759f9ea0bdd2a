// Paints the skins of ships: those in textures/ships/, those of the police and the navies, and that of the
// city train. All skins have the same cells: hull, wing, cockpit, bridge, canopy, engine cowling, the ends of
// hulls, and landing legs.
//
// In most cells, the columns run from the top of the ship to its belly, and the game mirrors them on the
// other side. The rows run from nose to tail.
#include <algorithm>
#include <array>

#include "content.h"
#include "metalwork.h"

namespace {
enum class Scheme { plain, spine, bands, flash, camouflage, halves, arrows, checks };  // patterns of paint

struct Livery {  // how a ship is painted
    const char* name;
    uint32_t seed;
    Scheme scheme;
    Colour coat, second, mark;  // main colour, colour of the belly or pattern, and colour of lines
    Colour glass;
    float wear;             // 0 as new, 1 very worn
    bool is_alien = false;  // the hull has scales instead of metal plates
};
}  // namespace

// `from_top` runs from 0 at the top to 1 at the belly, `from_nose` from 0 at the nose to 1 at the tail. x and
// y are the position in texels, for the patterns of camouflage and checks.
static Colour det_paint(const Livery& l, float from_top, float from_nose, float x, float y) {
    const Colour belly = mix(l.coat, l.second, smoothstep(0.7f, 0.74f, from_top));
    auto on_stripe = [](float position, float start, float width) {
        return position >= start && position < start + width;
    };
    // Changes from 0 to 1 within a texel. Without it, slanting edges would be stairs.
    auto soft_step = [](float distance) { return clamp01(distance * 120 + 0.5f); };
    switch (l.scheme) {
        case Scheme::plain: return on_stripe(from_nose, 0.1f, 0.03f) ? l.mark : belly;
        case Scheme::spine:  // a broad stripe along the top
            if (from_top < 0.13f) return l.second;
            return on_stripe(from_top, 0.16f, 0.035f) ? l.mark : l.coat;
        case Scheme::bands:  // around the nose and the tail, with thin lines beside them
            if (on_stripe(from_nose, 0.16f, 0.13f) || from_nose > 0.9f) return l.second;
            return on_stripe(from_nose, 0.31f, 0.02f) || on_stripe(from_nose, 0.86f, 0.02f) ? l.mark : l.coat;
        case Scheme::flash: {  // a wedge that becomes wider towards the tail
            const float edge = 0.62f - from_nose * 0.5f;
            const Colour above = mix(l.coat, l.mark, soft_step(from_top - edge));
            return mix(above, l.second, soft_step(from_top - edge - 0.05f));
        }
        case Scheme::camouflage: {
            const float blot = fractal_noise(x / 30, y / 24, 3, l.seed + 900);
            const Colour dark = mix(l.second, l.coat, smoothstep(0.435f, 0.465f, blot));
            const Colour patch = mix(dark, l.mark, smoothstep(0.545f, 0.575f, blot));
            return mix(patch, patch * 1.25f, smoothstep(0.72f, 0.8f, from_top));
        }
        case Scheme::halves:  // upper and lower half in two colours, with a line between them
            if (on_stripe(from_top, 0.44f, 0.05f)) return l.mark;
            return from_top < 0.46f ? l.coat : l.second;
        case Scheme::arrows: {  // a row of chevrons on the flanks
            const float place = from_nose * 9 - std::abs(from_top - 0.4f) * 5,
                        within_chevron = place - std::floor(place);  // 0 to 1
            const bool on_flank =
                from_top > 0.12f && from_top < 0.68f && from_nose > 0.3f && from_nose < 0.7f;
            // How far the nearest edge of the chevron is, in the unit of from_top; negative between chevrons.
            const float from_edge = (0.21f - std::abs(within_chevron - 0.21f)) / 5;
            return on_flank ? mix(belly, l.mark, soft_step(from_edge)) : belly;
        }
        case Scheme::checks:  // a chequered stripe on the flanks
            if (on_stripe(from_top, 0.34f, 0.16f)) return (int(x / 6) + int(y / 6)) % 2 ? l.second : l.mark;
            return belly;
    }
    return l.coat;
}

namespace {
struct Part {
    int width, height;                      // texels
    float first_share = 0, last_share = 1;  // the part of the ship's length that it covers, 0 nose to 1 tail
    int largest_plate = 30;                 // length of the largest metal plates, in texels
    float fittings = 0.35f;                 // share of the plates with a hatch, a vent or rivets
};
}  // namespace

// Covers an alien ship with overlapping scales, in the colours that it has already. `size` is the width of a
// scale in texels.
static void add_scales(Surface& part, uint32_t seed, float size) {
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x) {
            // The scales don't lie in straight rows, and are 1.5 times as long as wide.
            const float u = float(x), v = float(y), bend = fractal_noise(u / 24, v / 24, 2, seed) - 0.5f;
            const float place = v / size / 1.5f + bend;
            const Voronoi_point scale = voronoi_noise(u / size + bend, place, seed + 1, {}, 0.6f);
            const float rim = smoothstep(0, 0.16f, scale.second - scale.nearest);
            // Each scale rises towards its rear edge.
            const float lift = clamp01(0.5f + (place - scale.middle_y) * 0.8f);
            const float grain = fractal_noise(u / 3, v / 12, 3, seed + 2);
            const float tone = 0.88f + 0.24f * float(scale.id & 255) / 255;
            const size_t i = part.index(x, y);
            part.relief[i] = 1.6f * rim * lift + 0.6f * grain;
            part.colour[i] = part.colour[i] * (tone * (0.72f + 0.28f * rim) * (0.78f + 0.36f * lift) *
                                               (0.82f + 0.36f * grain));
        }
}

static Surface paint_part(const Livery& l, const Part& p, uint32_t seed) {
    Surface part(p.width, p.height, {});
    for (int y = 0; y < p.height; ++y)
        for (int x = 0; x < p.width; ++x) {
            const float from_top = float(x) / float(p.width - 1);
            const float from_nose = mix(p.first_share, p.last_share, float(y) / float(p.height - 1));
            part.colour[part.index(x, y)] = det_paint(l, from_top, from_nose, float(x), float(y));
        }
    if (l.is_alien)
        add_scales(part, seed, 15);
    else
        add_plates(part, {0, 0, p.width - 1, p.height - 1},
                   {.seed = seed,
                    .smallest = 8,
                    .largest = p.largest_plate,
                    .tones = 0.07f,
                    .seam = 0.7f,
                    .fittings = p.fittings});
    return part;
}

static void add_paint_wear(Surface& part, const Livery& l, uint32_t seed) {
    // Paint hardly comes off the scales of alien ships.
    add_wear(part,
             {.seed = seed, .chips = l.wear * (l.is_alien ? 0.2f : 1), .dirt = l.wear, .streaks = l.wear});
}

static Surface paint_hull(const Livery& l) {
    Surface hull =
        paint_part(l, {.width = 140, .height = 151, .first_share = 0.22f, .last_share = 0.86f}, l.seed);
    if (!l.is_alien)
        for (float y : {38.0f, 75.0f, 112.0f}) {  // frames around the hull, each with a groove in its middle
            emboss(hull, box(-3, y - 2.5f, 143, y + 2.5f), 0.5f, 1.5f);
            emboss(hull, box(-3, y - 0.5f, 143, y + 0.5f), -1.2f);
        }
    add_paint_wear(hull, l, l.seed + 1);
    for (float y : {24.0f, 130.0f})  // lamps on the flanks
        light_up(hull, disc(70, y, 1.1f), {1, 0.9f, 0.7f}, 3);
    shade(hull, [](float, float y) { return 1 - 0.25f * smoothstep(132, 150, y); });  // soot
    return hull;
}

static Colour det_wing_paint(const Livery& l, int x, int y) {
    constexpr int TIP = 112, LINE_START = 106, LINE_END = 110;  // columns of texels; column 0 is at the hull
    if (x >= TIP) return l.second;
    if (x >= LINE_START && x < LINE_END) return l.mark;
    if (l.scheme != Scheme::camouflage) return l.coat;  // the other patterns don't continue on the wings
    // Camouflage has the same colours on a wing as in the middle of the hull's side.
    constexpr float FROM_TOP = 0.5f, FROM_NOSE = 0.5f;
    return det_paint(l, FROM_TOP, FROM_NOSE, float(x), float(y));
}

static void add_flaps(Surface& wing) {
    for (const Shape& flap : {box(6, 80, 58, 102, 1), box(62, 80, 104, 102, 1), box(112, 80, 136, 102, 1)})
        emboss(wing, outline(flap, 1.4f), -1.1f);  // a groove around the flap
}

// The left edge of the picture is at the hull, its right edge is the wing's tip, and its last row the rear
// edge.
static Surface paint_wing(const Livery& l) {
    Surface wing(140, 105, {});
    for (int y = 0; y < 105; ++y)
        for (int x = 0; x < 140; ++x) wing.colour[wing.index(x, y)] = det_wing_paint(l, x, y);
    if (l.is_alien) {
        add_scales(wing, l.seed + 10, 17);
    } else {
        add_plates(wing, {0, 0, 139, 76},
                   {.seed = l.seed + 10,
                    .smallest = 10,
                    .largest = 36,
                    .tones = 0.06f,
                    .seam = 0.6f,
                    .fittings = 0});
        add_flaps(wing);
    }
    add_paint_wear(wing, l, l.seed + 11);
    return wing;
}

// The reflection on a window is a level line: the game mirrors windows, and slanting lines would form
// zigzags. `down` runs from 0 at the top of the glass to 1.
static float det_reflection(float down) {
    return smoothstep(0.12f, 0.04f, std::abs(down - 0.3f));
}

static void add_glass(Surface& part, const Shape& pane, Colour glass) {
    emboss(part, outline(pane, 2), 1.2f);
    tint(part, outline(pane, 2), grey(0.3f));
    const Cell& b = pane.bounds;
    for (int y = std::max(b.top, 0); y <= std::min(b.bottom, part.height - 1); ++y)
        for (int x = std::max(b.left, 0); x <= std::min(b.right, part.width - 1); ++x) {
            const float share = cover(pane.distance(float(x), float(y)));  // how much of the texel is glass
            if (share <= 0) continue;
            const size_t i = part.index(x, y);
            const float down = float(y - b.top) / float(b.bottom - b.top + 1);
            const Colour colour = mix(glass * 1.15f, glass * 0.45f, down) + grey(0.3f * det_reflection(down));
            part.colour[i] = mix(part.colour[i], colour, share);
            part.relief[i] *= 1 - share;  // glass is smooth
        }
}

// The first window is cut off at the left edge. The game mirrors the picture on the other side of the ship,
// so both parts make one window.
static Surface paint_cockpit(const Livery& l) {
    Surface cockpit = paint_part(l,
                                 {.width = 89,
                                  .height = 119,
                                  .first_share = 0,
                                  .last_share = 0.22f,
                                  .largest_plate = 34,
                                  .fittings = 0.25f},
                                 l.seed + 20);
    add_paint_wear(cockpit, l, l.seed + 21);
    for (const auto& [left, right, top, bottom] :
         {std::array{-4.0f, 12.0f, 46.0f, 72.0f}, {15.0f, 28.0f, 50.0f, 74.0f}, {31.0f, 41.0f, 56.0f, 76.0f}})
        add_glass(cockpit, box(left, top, right, bottom, 2), l.glass);
    constexpr bool UPRIGHT_SLOTS = true;
    add_vent(cockpit, {52, 84, 66, 91}, UPRIGHT_SLOTS);
    return cockpit;
}

static Surface paint_bridge(const Livery& l) {
    Surface band(58, 30, l.coat);
    // The roof of a bridge shows the first rows of this picture, or the last rows if the bridge is an upright
    // tower. So the first and the last rows have the colour of the hull's upper side.
    const Colour roof = det_paint(l, 0.05f, 0.5f, 0, 0);
    add_paint_wear(band, l, l.seed + 30);
    // The roof is much wider than these rows, so each of them has one colour.
    for (float y : {0.0f, 29.0f}) tint(band, box(-3, y - 3.5f, 61, y + 3.5f), roof);
    for (float y : {4.5f, 24.5f}) tint(band, box(-3, y - 0.5f, 61, y + 0.5f), l.mark);
    for (int x = 1; x < 58; x += 8) add_glass(band, box(float(x), 8, float(x) + 5, 20, 1), l.glass);
    return band;
}

// The picture lies on its side: column 0 is the top of the canopy, and column 56 the metal at its lower edge.
static Surface paint_canopy(const Livery& l) {
    Surface canopy(57, 30, l.glass);
    for (int y = 0; y < 30; ++y)
        for (int x = 0; x < 57; ++x) {
            const float down = float(x) / 56;
            const float clouds =  // the sky that the glass reflects
                fractal_noise(float(x) / 12, float(y) / 20, 3, l.seed + 40);
            const float gleam = smoothstep(2.5f, 0.5f, std::abs(float(x) - 12 - float(y) * 0.25f));
            canopy.colour[canopy.index(x, y)] =
                mix(l.glass * 1.5f, l.glass * 0.5f, clamp01(down * 1.3f)) * (0.75f + 0.5f * clouds) +
                grey(0.45f * gleam);
        }
    for (float y : {7.5f, 20.5f}) {
        const Shape frame = box(-3, y - 0.8f, 60, y + 0.8f);
        tint(canopy, frame, l.coat * 0.6f);
        emboss(canopy, frame, 1);
    }
    tint(canopy, box(50.5f, -3, 60, 33), l.coat * 0.7f);  // the canopy's lower edge
    return canopy;
}

static Surface paint_cowling(const Livery& l) {
    Surface cowl = paint_part(l,
                              {.width = 105,
                               .height = 48,
                               .first_share = 0.86f,
                               .last_share = 1,
                               .largest_plate = 26,
                               .fittings = 0},
                              l.seed + 50);
    if (!l.is_alien)
        for (float x = 13; x < 105; x += 26)
            emboss(cowl, box(x, 5, x + 4, 43, 2), 1.3f, 1.5f);  // air intakes
    add_paint_wear(cowl, l, l.seed + 51);
    // The game draws the first rows out over the flat front of the cowling.
    add_panel(cowl, {0, 0, 104, 5}, mix(l.coat, l.second, 0.5f));
    const Shape rear_edge = box(-3, 40.5f, 108, 51);
    tint(cowl, rear_edge, {0.3f, 0.3f, 0.32f});
    emboss(cowl, rear_edge, 1.2f);
    shade(cowl, [](float, float y) { return 1 - 0.3f * smoothstep(24, 47, y); });  // soot
    return cowl;
}

// Styles of end panels and trims. Each skin has all of them, because a ship of any style can get any skin.
enum { HUMAN, GREENISH_ALIEN, PURPLE_ALIEN, STYLES };

// Covers an alien panel with overlapping ribs, which lie across all columns. Light shines from under one.
static void add_ribs(Surface& panel, Colour light, uint32_t seed) {
    constexpr int RIB = 14;  // rows
    for (int y = 0; y < panel.height; ++y) {
        const int rib = y / RIB, row = y % RIB;
        const float tone = 0.85f + 0.3f * random_at(rib, 0, seed);
        for (int x = 0; x < panel.width; ++x) {
            const size_t i = panel.index(x, y);
            panel.relief[i] = 0.17f * float(row);  // each rib rises towards the last row
            panel.colour[i] = panel.colour[i] * (tone * (0.7f + 0.035f * float(row)));
            if (row == 0 && rib == 2) panel.glow[i] = light * 0.6f;
        }
    }
}

// The panel for the ends of hulls and the front of wings. The game draws it out over a whole wing, so there
// are only lines from left to right. The last row is the front edge of the wing.
static Surface paint_end_panel(const Livery& l, int style) {
    const Colour coats[STYLES] = {mix(l.coat, l.second, 0.4f),
                                  mix(l.second, Colour{0.30f, 0.42f, 0.24f}, 0.6f),
                                  mix(l.second, Colour{0.44f, 0.26f, 0.42f}, 0.6f)};
    Surface panel(35, 57, coats[style]);
    const uint32_t seed = l.seed + 60 + 10 * uint32_t(style);
    if (style == GREENISH_ALIEN) add_ribs(panel, {0.35f, 0.9f, 0.3f}, seed);
    if (style == PURPLE_ALIEN) add_ribs(panel, {0.9f, 0.35f, 0.8f}, seed);
    if (style != HUMAN) return panel;
    for (float y : {17.0f, 39.0f}) {  // seams
        const Shape seam = box(-3, y - 0.5f, 38, y + 0.5f);
        emboss(panel, seam, -1);
        tint(panel, seam, coats[HUMAN] * 0.8f);
    }
    add_stripe(panel, box(-3, 25.5f, 38, 30.5f), l.mark);
    const Shape front_edge = box(-3, 48.5f, 38, 60);
    tint(panel, front_edge, grey(0.62f));
    emboss(panel, front_edge, 1);
    return panel;
}

// The narrow strip for landing legs and weapon mounts.
static Surface paint_trim(const Livery& l, int style) {
    const Colour coats[STYLES] = {{0.52f, 0.53f, 0.56f}, {0.36f, 0.42f, 0.30f}, {0.42f, 0.34f, 0.44f}};
    Surface trim(9, 96, coats[style]);
    const uint32_t seed = l.seed + 90 + 5 * uint32_t(style);
    if (style == HUMAN) {
        // Some parts show only the rows 20 to 39 or 80 to 90, as plain metal.
        for (float y : {8.0f, 58.0f}) {
            add_stripe(trim, box(-3, y - 0.5f, 12, y + 4.5f), l.mark);
            emboss(trim, box(-3, y - 2.5f, 12, y + 6.5f), 1);
        }
    } else {
        add_scales(trim, seed, 7);
    }
    add_paint_wear(trim, l, seed + 1);
    return trim;
}

// The caller has painted the hull, because the hull of the city train differs from that of ships.
static void make_skin(const std::string& path, const Livery& l, const Surface& hull) {
    Picture picture(256, 256);
    // Models of ships' bridges show only the columns 149 to 197 of this picture.
    draw_surface(picture, {140, 119, 197, 148}, paint_bridge(l));
    draw_surface(picture, {0, 0, 139, 150}, hull);
    draw_surface(picture, {0, 151, 139, 255}, paint_wing(l));
    draw_surface(picture, {167, 0, 255, 118}, paint_cockpit(l));
    draw_surface(picture, {199, 119, 255, 148}, paint_canopy(l));
    draw_surface(picture, {149, 208, 253, 255}, paint_cowling(l));
    for (int style = 0; style < STYLES; ++style) {
        draw_surface(picture, {140 + 9 * style, 0, 148 + 9 * style, 95}, paint_trim(l, style));
        draw_surface(picture, {149 + 35 * style, 151, 183 + 35 * style, 207}, paint_end_panel(l, style));
    }
    fill_gaps(picture);
    write_bmp(path, picture);
}

constexpr Colour SKY = {0.26f, 0.42f, 0.56f}, SMOKE = {0.24f, 0.27f, 0.31f}, GOLD = {0.62f, 0.44f, 0.16f},
                 MOSS = {0.22f, 0.40f, 0.34f};
// clang-format off
constexpr Livery SKINS[] = {
    // name           seed  pattern             main colour    second colour  lines          glass  wear
    {"ship_albatross", 8000, Scheme::spine,      rgb(0xCCCCC7), rgb(0x294270), rgb(0xCC801A), SKY,   0.45f},
    {"ship_basalt",    8100, Scheme::plain,      rgb(0x5C5E66), rgb(0x3D3D45), rgb(0xCC9924), GOLD,  0.6f},
    {"ship_cardinal",  8200, Scheme::halves,     rgb(0xA8211C), rgb(0xC7C2B8), rgb(0x292629), SMOKE, 0.5f},
    {"ship_desert",    8300, Scheme::camouflage, rgb(0xB8996B), rgb(0x8A6642), rgb(0xD1BD94), SMOKE, 0.7f},
    {"ship_ember",     8400, Scheme::flash,      rgb(0x474547), rgb(0xD65C17), rgb(0xF2B833), GOLD,  0.5f},
    {"ship_fjord",     8500, Scheme::halves,     rgb(0x385C75), rgb(0xA3B3B8), rgb(0xDBE0DB), SKY,   0.5f},
    {"ship_glacier",   8600, Scheme::bands,      rgb(0xD6DEE0), rgb(0x5C9EB8), rgb(0x334D66), SKY,   0.35f},
    {"ship_hornet",    8700, Scheme::arrows,     rgb(0xDBA31F), rgb(0x575454), rgb(0x242121), SMOKE, 0.6f},
    {"ship_iris",      8800, Scheme::flash,      rgb(0xB8B3C2), rgb(0x5C3D85), rgb(0xDBCC8A), SKY,   0.4f},
    {"ship_jade",      8900, Scheme::spine,      rgb(0x578570), rgb(0xD1CCB3), rgb(0x294238), MOSS,  0.5f},
    {"ship_kestrel",   9000, Scheme::bands,      rgb(0x998061), rgb(0x573826), rgb(0xE6D6B3), GOLD,  0.6f},
    {"ship_lagoon",    9100, Scheme::flash,      rgb(0xCCD1CC), rgb(0x1A7580), rgb(0xF07542), SKY,   0.45f},
    {"ship_magpie",    9200, Scheme::checks,     rgb(0x33363D), rgb(0xDBDBD6), rgb(0x242429), SMOKE, 0.45f},
    {"ship_nomad",     9300, Scheme::plain,      rgb(0x8F7057), rgb(0x6B6B66), rgb(0x426B70), SMOKE, 0.9f},
    {"ship_olive",     9400, Scheme::camouflage, rgb(0x666B47), rgb(0x424A33), rgb(0x857A57), MOSS,  0.65f},
    {"ship_petrel",    9500, Scheme::arrows,     rgb(0x8F9EAD), rgb(0xCCD1D1), rgb(0x2E3D57), SKY,   0.5f},
    {"ship_quartz",    9600, Scheme::spine,      rgb(0xC7B3AD), rgb(0x993D4D), rgb(0x57474D), GOLD,  0.4f},
    {"ship_raven",     9700, Scheme::bands,      rgb(0x2B2E36), rgb(0x801A1A), rgb(0x9E9EA3), SMOKE, 0.5f},
};
constexpr Livery LIVERIES[] = {
    {"police",     9800,  Scheme::checks, rgb(0xDBDEE0), rgb(0x1A3385), rgb(0xEBCC24), SKY,  0.3f},
    {"royal_navy", 9900,  Scheme::halves, rgb(0x667380), rgb(0x3D4757), rgb(0xB31F1F), SKY,  0.35f},
    {"alien_navy", 10000, Scheme::spine,  rgb(0x475C42), rgb(0x75385C), rgb(0x9EB342), MOSS, 0.4f,  true},
};
// clang-format on

// ---- the city train: its skin is divided into the same parts as a ship's skin, but the hull looks like the
// side of a railway coach

// The picture lies on its side: column 0 is at the roof and column 139 at the lower edge.
static Surface paint_coach(const Livery& l) {
    Surface coach(140, 151, l.coat);
    for (float x : {40.0f, 86.0f}) tint(coach, box(x, -3, x + 3, 154), l.mark);
    tint(coach, box(91, -3, 143, 154), l.second);
    add_plates(coach, {0, 0, 38, 150}, {.seed = l.seed + 1, .smallest = 10, .largest = 40, .fittings = 0.4f});
    add_plates(coach, {92, 0, 139, 150},
               {.seed = l.seed + 2, .smallest = 10, .largest = 40, .fittings = 0.5f});
    add_paint_wear(coach, l, l.seed + 3);
    // 12 windows, two of which are in doors.
    for (int y = 4; y < 148; y += 12) {
        const bool door = y == 52 || y == 100;
        const Shape frame =
            box(door ? 46.5f : 49.5f, float(y) - 1.5f, door ? 84.5f : 74.5f, float(y) + 8.5f, 1);
        tint(coach, frame, door ? l.mark : l.coat * 0.6f);
        emboss(coach, frame, door ? 1.0f : -0.8f);
        // Marks the glass. In a door, it is a texel shorter and has a bar in its middle.
        for (int py = y; py < y + 8; ++py)
            for (int px = 52; px < 72; ++px)
                coach.marked[coach.index(px, py)] = !door || (py != y && px != 61);
    }
    return coach;
}

static void make_train(const std::string& path) {
    constexpr Livery TRAIN = {"train",       10100, Scheme::halves, rgb(0xCCCCC7), rgb(0x334D66),
                              rgb(0xD6661A), SKY,   0.35f};
    make_skin(path, TRAIN, paint_coach(TRAIN));
}

void add_ship_textures(std::vector<Job>& jobs) {
    for (const Livery& l : SKINS)
        jobs.push_back({std::string("textures/ships/") + l.name + ".bmp",
                        [&l](const std::string& path) { make_skin(path, l, paint_hull(l)); }});
    for (const Livery& l : LIVERIES)
        jobs.push_back({std::string("textures/") + l.name + ".bmp",
                        [&l](const std::string& path) { make_skin(path, l, paint_hull(l)); }});
    jobs.push_back({"textures/train.bmp", make_train});
}
