// Paints weapons and their shots (gun.bmp, missile.bmp, weapon4.bmp and blu_beam.bmp) and floating cargo
// (cargo_debris.bmp). The game adds the light of shots to the scene, so black texels can't be seen.
#include <algorithm>

#include "content.h"
#include "metalwork.h"

// ---- skins of guns and missiles. A texture has ten skins side by side, of which the last five are alien.
// Their first row is at the muzzle or nose, their last row at the rear end.

namespace {
struct Skin_colours {
    Colour coat, band, light;  // main colour, stripes, and lamps or glowing gaps
};
}  // namespace
constexpr int SKIN_WIDTH = 20;  // texels

// Positions are shares of the skin's height, so that they suit long and short weapons.
static Surface paint_human_weapon(const Skin_colours& colours, int height, uint32_t seed) {
    Surface skin(SKIN_WIDTH, height, colours.coat);
    add_plates(skin, {0, 0, SKIN_WIDTH - 1, height - 1},
               {.seed = seed + 1, .smallest = 8, .largest = 26, .fittings = 0.4f});
    const float tall = float(height);
    for (float share : {0.16f, 0.2f, 0.62f})
        add_stripe(skin, box(-3, tall * share, 23, tall * share + 3), colours.band);
    add_wear(skin, {.seed = seed + 2, .chips = 0.6f, .dirt = 0.2f, .streaks = 0});
    for (float share : {0.1f, 0.34f, 0.52f, 0.86f}) {  // clamps
        const float y = std::floor(tall * share);
        tint(skin, box(-3, y - 0.5f, 23, y + 3.5f), grey(0.5f));
        emboss(skin, box(-3, y - 0.5f, 23, y + 3.5f), 1.4f);
    }
    const int vent = int(tall * 0.7f);
    add_vent(skin, {4, vent, 15, vent + 8});
    light_up(skin, disc(10, tall * 0.45f, 1.2f), colours.light, 4);  // a lamp
    return skin;
}

// Curved ribs around the weapon, with light between them.
static Surface paint_alien_weapon(const Skin_colours& colours, int height, uint32_t seed) {
    Surface skin(SKIN_WIDTH, height, colours.coat);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < SKIN_WIDTH; ++x) {
            const float across = float(x) / (SKIN_WIDTH - 1), u = float(x), v = float(y);
            const float bend = 2.5f * noise(u / 9, v / 22, seed) + 4 * (across - 0.5f) * (across - 0.5f);
            const float place = v / 9 + bend;                // grows by 1 from one rib to the next
            const float in_rib = place - std::floor(place);  // 0 at the front of a rib, 1 at its rear
            const size_t i = skin.index(x, y);
            // The height: each rib rises quickly and falls slowly.
            skin.relief[i] = 2.4f * std::sqrt(in_rib) * (1 - in_rib) * 2;
            // The colour: dark where a rib begins, then a mixture of two colours. Fine noise makes it uneven.
            skin.colour[i] =
                mix(colours.coat * 0.55f, mix(colours.coat, colours.band, noise(u / 7, v / 30, seed + 1)),
                    smoothstep(0, 0.4f, in_rib)) *
                (0.85f + 0.3f * fractal_noise(u / 3, v / 5, 2, seed + 2));
            // Light in the gaps between two ribs, but not everywhere.
            skin.glow[i] = colours.light * (0.75f * smoothstep(0.09f, 0, std::min(in_rib, 1 - in_rib)) *
                                            smoothstep(0.4f, 0.7f, noise(u / 11, v / 17, seed + 3)));
        }
    return skin;
}

static void draw_weapon_skins(Picture& picture, int top, int height, const Skin_colours (&shells)[10],
                              uint32_t seed) {
    for (int i = 0; i < 10; ++i) {
        const Cell cell = {i * SKIN_WIDTH, top, i * SKIN_WIDTH + SKIN_WIDTH - 1, top + height - 1};
        const uint32_t skin_seed = seed + 10 * uint32_t(i);
        draw_surface(picture, cell,
                     i < 5 ? paint_human_weapon(shells[i], height, skin_seed)
                           : paint_alien_weapon(shells[i], height, skin_seed));
    }
}

// Strips of brushed metal for fins and the tail pipes of guns, one below the other.
static void draw_metal_strips(Picture& picture, std::initializer_list<Colour> metals, uint32_t seed) {
    int top = 0;
    for (Colour metal : metals) {
        Surface strip(56, 40, metal);
        shade(strip,
              [&](float x, float y) { return 0.78f + 0.44f * fractal_noise(x / 22, y / 1.3f, 3, seed); });
        for (float x : {3.0f, 20.0f, 36.0f, 52.0f}) emboss(strip, box(x, -3, x + 2, 43), 1);
        add_stripe(strip, box(-3, 33, 59, 36), metal * 0.5f);
        add_wear(strip, {.seed = seed + 1, .chips = 0.6f, .dirt = 0.4f, .streaks = 0});
        draw_surface(picture, {200, top, 255, top + 39}, strip);  // to the right of the weapons' skins
        top += 40, seed += 5;
    }
}

// ---- light

// Returns white at a `strength` of 1, black at 0, and `colour` between them.
static Colour det_light_colour(Colour colour, float strength) {
    const float s = clamp01(strength);
    return mix(colour * (s * 1.3f), grey(1), smoothstep(0.62f, 1, s));
}

// Returns 1 in the middle of a glow, 0 at a distance of 1 and more.
static float det_brightness(float distance) {
    const float d = std::min(std::abs(distance), 1.0f);
    return (1 - d) * (1 - d) * (1 + d * 0.6f);
}

static void make_gun(const std::string& path) {
    constexpr Skin_colours SHELLS[10] = {
        {{0.46f, 0.50f, 0.54f}, {0.80f, 0.56f, 0.12f}, {0.3f, 1.0f, 0.4f}},
        {{0.34f, 0.38f, 0.34f}, {0.70f, 0.16f, 0.10f}, {1.0f, 0.3f, 0.2f}},
        {{0.62f, 0.60f, 0.55f}, {0.16f, 0.32f, 0.56f}, {0.3f, 0.7f, 1.0f}},
        {{0.28f, 0.30f, 0.36f}, {0.74f, 0.74f, 0.76f}, {1.0f, 0.8f, 0.3f}},
        {{0.56f, 0.53f, 0.45f}, {0.60f, 0.30f, 0.10f}, {1.0f, 0.5f, 0.1f}},
        {{0.30f, 0.40f, 0.28f}, {0.54f, 0.56f, 0.24f}, {0.6f, 1.0f, 0.2f}},
        {{0.42f, 0.22f, 0.36f}, {0.64f, 0.36f, 0.44f}, {1.0f, 0.3f, 0.8f}},
        {{0.20f, 0.34f, 0.42f}, {0.32f, 0.56f, 0.56f}, {0.2f, 0.9f, 1.0f}},
        {{0.46f, 0.28f, 0.16f}, {0.66f, 0.48f, 0.24f}, {1.0f, 0.6f, 0.1f}},
        {{0.27f, 0.24f, 0.40f}, {0.46f, 0.40f, 0.64f}, {0.5f, 0.5f, 1.0f}},
    };
    constexpr Colour RAYS[4] = {{0.15f, 1, 0.3f}, {1, 0.16f, 0.1f}, {1, 0.6f, 0.1f}, {0.35f, 0.4f, 1}};
    // Left and top of the cells for the pulses. Each pulse has the colour of one of the beams.
    constexpr int PULSES[4][2] = {{40, 0}, {80, 40}, {40, 40}, {0, 40}};
    Picture picture(256, 256);
    for (int i = 0; i < 4; ++i) {
        paint_cell(picture, {30 * i, 80, 30 * i + 29, 127}, [&](float x, float y) {
            // A beam: brightest along its middle, and a little darker in its first rows.
            const float out = std::abs(x - 14.5f) / 13.5f, down = std::min(y / 44, 1.0f);
            return det_light_colour(RAYS[i], (0.75f + 0.25f * down) * det_brightness(out));
        });
        paint_cell(picture, {PULSES[i][0], PULSES[i][1], PULSES[i][0] + 39, PULSES[i][1] + 39},
                   [&](float x, float y) {
                       const float dx = x - 19.5f, dy = y - 19.5f;
                       return det_light_colour(RAYS[i], det_brightness(std::sqrt(dx * dx + dy * dy) / 18.5f));
                   });
    }
    draw_weapon_skins(picture, 128, 128, SHELLS, 5000);
    draw_metal_strips(picture,
                      {{0.56f, 0.58f, 0.62f},
                       {0.62f, 0.50f, 0.28f},
                       {0.30f, 0.32f, 0.36f},
                       {0.34f, 0.42f, 0.54f},
                       {0.56f, 0.26f, 0.18f},
                       {0.40f, 0.30f, 0.48f}},
                      5200);
    write_bmp(path, picture);
}

static void make_missile(const std::string& path) {
    constexpr Skin_colours SHELLS[10] = {
        {{0.82f, 0.82f, 0.80f}, {0.76f, 0.14f, 0.10f}, {1.0f, 0.3f, 0.2f}},
        {{0.40f, 0.44f, 0.32f}, {0.86f, 0.70f, 0.14f}, {1.0f, 0.8f, 0.2f}},
        {{0.30f, 0.36f, 0.46f}, {0.86f, 0.86f, 0.86f}, {0.4f, 0.8f, 1.0f}},
        {{0.72f, 0.46f, 0.14f}, {0.14f, 0.14f, 0.15f}, {1.0f, 0.6f, 0.1f}},
        {{0.24f, 0.24f, 0.27f}, {0.60f, 0.16f, 0.50f}, {0.9f, 0.3f, 1.0f}},
        {{0.34f, 0.46f, 0.22f}, {0.60f, 0.66f, 0.28f}, {0.7f, 1.0f, 0.2f}},
        {{0.50f, 0.18f, 0.18f}, {0.74f, 0.38f, 0.26f}, {1.0f, 0.4f, 0.2f}},
        {{0.18f, 0.36f, 0.40f}, {0.36f, 0.62f, 0.58f}, {0.2f, 1.0f, 0.8f}},
        {{0.38f, 0.26f, 0.52f}, {0.60f, 0.46f, 0.70f}, {0.8f, 0.4f, 1.0f}},
        {{0.52f, 0.42f, 0.24f}, {0.74f, 0.64f, 0.42f}, {1.0f, 0.8f, 0.3f}},
    };
    Picture picture(256, 256);
    draw_weapon_skins(picture, 0, 256, SHELLS, 5300);
    draw_metal_strips(picture,
                      {{0.62f, 0.63f, 0.65f},
                       {0.42f, 0.45f, 0.34f},
                       {0.32f, 0.36f, 0.44f},
                       {0.60f, 0.24f, 0.18f},
                       {0.36f, 0.30f, 0.46f}},
                      5500);

    // The engine: a metal casing, and fire in the last rows.
    Surface engine(56, 56, {0.42f, 0.42f, 0.45f});
    add_plates(engine, {0, 6, 55, 36}, {.seed = 5601, .smallest = 8, .largest = 18, .fittings = 0.5f});
    add_wear(engine, {.seed = 5602});
    tint(engine, box(-3, 38.5f, 59, 59), grey(0.1f));
    emboss(engine, box(-3, 36.5f, 59, 40.5f), 1.5f);
    for (int y = 44; y < 56; ++y)
        for (int x = 0; x < 56; ++x)
            engine.glow[engine.index(x, y)] =
                ramp({{}, {0.9f, 0.3f, 0.05f}, {1, 0.7f, 0.25f}, {1, 1, 0.85f}}, float(y - 43) / 12);
    draw_surface(picture, {200, 200, 255, 255}, engine);
    write_bmp(path, picture);
}

// ---- weapon4.bmp

constexpr int SHOT_SIZE = 80;  // width and height of a shot's cell in texels
constexpr bool HUMAN_SHOT = false, ALIEN_SHOT = true;

// An alien shot consists of two strands wound around each other, with a weak glow between them. `along` is 0
// at the nose and 1 at the tail, `out` the distance from the middle line.
static float det_strand_light(float along, float out) {
    constexpr float WINDINGS = 2.5f;
    constexpr float THINNESS = 2.2f;  // a strand is 2.2 times thinner than the glow between the strands
    const float turns = along * WINDINGS;
    const float wave = std::abs(2 * (turns - std::floor(turns)) - 1);  // 1 to 0 and back in each turn
    // How far one strand lies from the middle of the shot. The other strand lies as far away on the other
    // side.
    const float aside = 0.34f * (2 * smoothstep(0, 1, wave) - 1);
    const float strands =
        std::max(det_brightness((out - aside) * THINNESS), det_brightness((out + aside) * THINNESS));
    return strands + 0.25f * det_brightness(out);
}

// A shot of a rail gun or plasma cannon, from its nose at the top left to its tail at the bottom right.
static void paint_bolt(Picture& picture, int left, int top, Colour colour, bool alien, uint32_t seed) {
    constexpr float LAST = SHOT_SIZE - 1;  // last column and last row
    // The shot lies along the diagonal of its cell, where x - y is 0. Its light ends where x - y is 54.
    constexpr float LIGHT_END = 54;
    paint_cell(picture, {left, top, left + SHOT_SIZE - 1, top + SHOT_SIZE - 1}, [&](float x, float y) {
        const float along = (x + y) / (2 * LAST);  // 0 nose, 1 tail
        const float out = (x - y) / LIGHT_END;     // 0 on the diagonal, -1 and 1 where the light ends
        // The light of a human shot becomes narrower towards the tail, with an uneven edge.
        const float narrowing = 1 + 0.3f * along + 0.5f * (noise(along * 9, 0.5f, seed) - 0.5f);
        const float strength = alien ? det_strand_light(along, out) : det_brightness(out * narrowing);
        return det_light_colour(colour, strength * mix(1.08f, 0.8f, along));
    });
}

// The game draws the rays around alien plasma shots with these strips, and also police lights and lightning.
static void paint_light_strips(Picture& picture) {
    constexpr Colour STRIPS[4] = {{0.1f, 0.3f, 1}, {0.3f, 1, 0.3f}, {1, 0.12f, 0.08f}, {0.85f, 0.9f, 1}};
    for (int i = 0; i < 4; ++i)
        paint_cell(picture, {60 * i, 160, 60 * i + 59, 252}, [&](float x, float y) {
            const float down = std::min(y / 89, 1.0f);  // 0 in the first row, 1 in the last rows
            // The last strip is darker at both sides.
            const float from_side = i == 3 ? det_brightness((x - 29) / 25) : 1;
            const float light = down * (2.2f - 1.2f * down) * from_side;
            return mix(STRIPS[i], grey(1), 0.8f * smoothstep(0.85f, 1, down)) * light;
        });
}

static void make_shots(const std::string& path) {
    constexpr Colour HUMAN[6] = {{0.15f, 1, 0.35f}, {0.25f, 0.6f, 1}, {1, 0.18f, 0.12f},
                                 {1, 0.62f, 0.1f},  {0.65f, 0.3f, 1}, {0.1f, 0.95f, 0.9f}};
    constexpr Colour ALIEN[6] = {{0.7f, 1, 0.1f}, {1, 0.2f, 0.75f}, {0.2f, 1, 0.7f},
                                 {1, 0.4f, 0.1f}, {0.4f, 0.45f, 1}, {0.9f, 0.9f, 0.3f}};
    constexpr int ALIEN_TOP = 256;  // first row of the alien shots
    Picture picture(512, 512);
    for (int i = 0; i < 6; ++i) {
        const int left = i % 3 * SHOT_SIZE, top = i / 3 * SHOT_SIZE;
        paint_bolt(picture, left, top, HUMAN[i], HUMAN_SHOT, 5700 + uint32_t(i));
        paint_bolt(picture, left, top + ALIEN_TOP, ALIEN[i], ALIEN_SHOT, 5710 + uint32_t(i));
    }
    paint_light_strips(picture);
    write_bmp(path, picture);
}

static void make_beam(const std::string& path) {
    Picture picture(64, 64);
    paint_cell(picture, {0, 0, 63, 63}, [](float x, float) {
        return det_light_colour({0.2f, 0.45f, 1}, det_brightness((x - 32) / 30));
    });
    write_bmp(path, picture);
}

// ---- cargo_debris.bmp

constexpr bool SMALL = false, LARGE = true;  // sizes of containers

// The side of a human container: a ribbed panel with a painted sign.
static Surface paint_container(Colour coat, Colour mark, bool is_large, uint32_t seed) {
    Surface panel(100, 100, coat);
    const int pitch = is_large ? 8 : 12;  // from one rib to the next
    for (int x = 6; x < 96; x += pitch)
        emboss(panel, box(float(x), 8, float(x + pitch / 2), 91, 1), 1.2f, 1.5f);
    add_wear(panel,
             {.seed = seed, .chips = 0.9f, .dirt = 0.8f, .streaks = 0.8f, .metal = {0.46f, 0.36f, 0.28f}});
    // A frame around the panel, then a smooth plate for the sign
    emboss(panel, outline(box(3, 3, 96, 96), 5), 1.5f);
    tint(panel, outline(box(3, 3, 96, 96), 5), coat * 0.75f);
    add_panel(panel, {22, is_large ? 34 : 28, 77, is_large ? 65 : 71}, mix(coat, grey(0.85f), 0.55f));
    if (is_large) {
        for (float x : {34.0f, 49.5f, 65.0f})
            add_stripe(panel, polygon({{x - 6, 58}, {x, 41}, {x + 6, 58}}), mark);
    } else {
        add_stripe(panel, disc(49.5f, 49.5f, 15), mark);
        add_stripe(panel, disc(49.5f, 49.5f, 9), grey(0.85f));
    }
    // Bolts in the four corners.
    for (float x : {8.0f, 91.0f})
        for (float y : {8.0f, 91.0f})
            emboss(panel, disc(x, y, 3), 1.5f), tint(panel, disc(x, y, 3), grey(0.6f));
    return panel;
}

// The side of an alien container: scales with light between them.
static Surface paint_pod(Colour coat, Colour light, bool is_large, uint32_t seed) {
    Surface panel(100, 100, coat);
    const float size = is_large ? 15 : 24;
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 100; ++x) {
            const float u = float(x), v = float(y);
            const Voronoi_point scale = voronoi_noise(u / size, v / size, seed, {}, 0.7f);
            const float rim = scale.second - scale.nearest;
            const size_t i = panel.index(x, y);
            panel.relief[i] = 2.5f * smoothstep(0, 0.5f, rim);
            panel.colour[i] = coat * ((0.7f + 0.5f * smoothstep(0, 0.5f, rim)) *
                                      (0.8f + 0.4f * fractal_noise(u / 6, v / 6, 3, seed + 1)));
            panel.glow[i] = light * (0.6f * smoothstep(0.06f, 0.01f, rim));
        }
    return panel;
}

static void make_cargo(const std::string& path) {
    Picture picture(256, 256);
    draw_surface(picture, {0, 0, 99, 99},
                 paint_container({0.66f, 0.30f, 0.12f}, {0.12f, 0.20f, 0.34f}, SMALL, 5801));
    draw_surface(picture, {100, 0, 199, 99},
                 paint_container({0.20f, 0.36f, 0.48f}, {0.86f, 0.58f, 0.10f}, LARGE, 5811));
    draw_surface(picture, {0, 100, 99, 199}, paint_pod({0.34f, 0.44f, 0.28f}, {0.5f, 1, 0.3f}, SMALL, 5821));
    draw_surface(picture, {100, 100, 199, 199},
                 paint_pod({0.42f, 0.26f, 0.44f}, {1, 0.4f, 0.9f}, LARGE, 5831));
    // First the strap of human containers, then the strap of alien containers.
    Surface strap(20, 100, {0.44f, 0.45f, 0.47f});
    add_hazard_band(strap, {6, 0, 13, 99});
    add_wear(strap, {.seed = 5841, .chips = 0.8f});
    draw_surface(picture, {200, 0, 219, 99}, strap);
    Surface sinew(20, 100, {0.40f, 0.32f, 0.30f});
    shade(sinew, [](float x, float y) { return 0.6f + 0.8f * fractal_noise(x / 2.5f, y / 18, 3, 5851); });
    draw_surface(picture, {220, 0, 239, 99}, sinew);
    fill_gaps(picture);
    write_bmp(path, picture);
}

void add_weapon_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/gun.bmp", make_gun});
    jobs.push_back({"textures/missile.bmp", make_missile});
    jobs.push_back({"textures/weapon4.bmp", make_shots});
    jobs.push_back({"textures/blu_beam.bmp", make_beam});
    jobs.push_back({"textures/cargo_debris.bmp", make_cargo});
}
