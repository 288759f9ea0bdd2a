// Paints stars and suns, fire and smoke, the metal of the title's letters, and the advertisement on stations.
// The game adds most of these pictures to what lies behind them, so black texels can't be seen.
#include <algorithm>

#include "content.h"
#include "picture.h"

static float distance(float x, float y) {
    return std::sqrt(x * x + y * y);
}

// ---- stars: each colour belongs to a spectral class

constexpr Colour CLASS_A = {1, 1, 1}, CLASS_B = {0.45f, 0.62f, 1}, CLASS_F = {0.78f, 1, 0.82f},
                 CLASS_G = {1, 0.9f, 0.35f}, CLASS_K = {1, 0.48f, 0.18f}, CLASS_M = {1, 0.28f, 0.14f},
                 CLASS_O = {0.42f, 0.36f, 1};

// star.bmp has the glows of bright stars. O stars share that of B stars, and M stars that of K stars. The
// glows lie far apart, because the game shows them on triangles that are much larger than a glow.
static void make_stars(const std::string& path) {
    constexpr struct {
        int x, y;
        Colour colour;
    } STARS[] = {
        {24, 24, CLASS_A}, {124, 24, CLASS_B}, {24, 124, CLASS_G}, {124, 124, CLASS_K}, {174, 174, CLASS_F}};
    Picture picture(256, 256);
    for (const auto& star : STARS)
        paint_cell(picture, {star.x - 22, star.y - 22, star.x + 22, star.y + 22}, [&](float x, float y) {
            const float d = distance(x - 22, y - 22);
            const float glow = 1 / (1 + d * d / 64);
            const float end = smoothstep(22, 15, d);
            return mix(star.colour, grey(1), smoothstep(5.5f, 2, d)) * (glow * end);
        });
    write_bmp(path, picture);
}

// sun.bmp has the colours of faint stars: for each spectral class a narrow strip that runs from black at its
// top to white at its bottom.
static void make_sun(const std::string& path) {
    constexpr Colour COLOURS[7] = {CLASS_A, CLASS_G, CLASS_M, CLASS_K, CLASS_F, CLASS_B, CLASS_O};
    Picture picture(256, 256);
    for (int i = 0; i < 7; ++i)
        paint_cell(picture, {200 + 5 * i, 0, 204 + 5 * i, 98}, [&](float, float y) {
            const float up = std::min(y / 95, 1.0f);  // the game uses the rows 0 to 95
            return mix(COLOURS[i], grey(1), smoothstep(0.7f, 1, up)) * (up * (1.5f - 0.5f * up));
        });
    write_bmp(path, picture);
}

// The glow around a sun: a bright middle with soft rays.
static void make_sun_mask(const std::string& path) {
    Picture picture(256, 256);
    paint_cell(picture, {0, 0, 255, 255}, [](float x, float y) {
        const float dx = x - 128, dy = y - 128, d = distance(dx, dy) / 127;  // d is 1 at the edge
        // The noise depends only on the direction from the middle, which makes rays.
        const float ray_x = dx / std::max(distance(dx, dy), 1.0f),
                    ray_y = dy / std::max(distance(dx, dy), 1.0f);
        const float ray = noise(ray_x * 7 + 20, ray_y * 7 + 20, 6001) - 0.5f;
        const float halo = clamp01(1 - d * (1 - 0.35f * ray * smoothstep(0.05f, 0.5f, d)));
        return grey(clamp01(halo * halo * 0.8f + smoothstep(0.16f, 0.04f, d)) * smoothstep(1, 0.9f, d));
    });
    write_bmp(path, picture);
}

// A star on the galactic map.
static void make_sun_stencil(const std::string& path) {
    Picture picture(64, 64);
    paint_cell(picture, {0, 0, 63, 63}, [](float x, float y) {
        const float d = distance(x - 31.5f, y - 31.5f) / 30;
        return d <= 1 ? grey(1 - 0.25f * d * d) : Colour{};
    });
    write_bmp(path, picture);
}

// ---- particles.bmp: sparks, fire, smoke and flashes. In round pictures, u and v run from -1 to 1, and are 0
// in the middle.

// `age` is 0 for a new spark, 1 for a spark that has gone out.
static Colour det_spark(float age) {
    if (age >= 1) return {};
    return mix(Colour{1, 0.62f, 0.2f}, grey(1), smoothstep(0.5f, 0.1f, age)) * ((1 - age) * (1 - age * 0.4f));
}

static float det_fire_heat(float u, float v) {
    const float d = distance(u, v), curl = fractal_noise(u * 3 + 8, v * 3 + 8, 5, 6101, {}, 0.6f) - 0.5f;
    return clamp01((1 - d * d) * 0.8f + curl * 1.7f) * smoothstep(0.97f, 0.75f, d);
}

static Colour det_fire(float u, float v) {
    return ramp(
        {{}, {0.42f, 0.07f, 0.01f}, {0.9f, 0.3f, 0.04f}, {1, 0.62f, 0.14f}, {1, 0.9f, 0.5f}, {1, 1, 0.9f}},
        det_fire_heat(u, v));
}

static Colour det_smoke(float u, float v) {
    const float d = distance(u, v), curl = fractal_noise(u * 2.5f + 8, v * 2.5f + 8, 5, 6111, {}, 0.6f);
    const float thick = clamp01((1 - d) * 1.3f + (curl - 0.5f) * 1.4f) * smoothstep(0.97f, 0.6f, d);
    // Light and shade: compares the noise here with the noise a little to the top left. The smoke is lighter
    // where the noise falls from there to here, and darker where it rises.
    const float lit = fractal_noise(u * 2.5f + 7.9f, v * 2.5f + 7.9f, 5, 6111, {}, 0.6f) - curl;
    return Colour{0.66f, 0.64f, 0.62f} * (thick * clamp01(0.8f + lit * 3));
}

static Colour det_flash(float u, float v) {
    const float d = distance(u, v), ray_x = u / std::max(d, 0.01f), ray_y = v / std::max(d, 0.01f);
    const float ray = noise(ray_x * 5 + 20, ray_y * 5 + 20, 6121);
    const float ray_length = 0.35f + 0.65f * smoothstep(0.35f, 0.75f, ray);
    const float light = clamp01(1 - d / ray_length);
    return mix(Colour{0.6f, 0.75f, 1}, grey(1), smoothstep(0.2f, 0.7f, light)) *
           clamp01(light * light + smoothstep(0.28f, 0.08f, d));
}

static void make_particles(const std::string& path) {
    Picture picture(256, 256);
    const auto paint_round = [&](Cell cell, auto paint) {
        const float middle = float(cell.right - cell.left) / 2;
        paint_cell(picture, cell,
                   [&](float x, float y) { return paint((x - middle) / middle, (y - middle) / middle); });
    };
    // As a spark grows older, the game shows one column after the other, up to column 64.
    paint_cell(picture, {0, 0, 66, 69}, [](float x, float) { return det_spark(x / 64); });
    // The game darkens the picture behind a fire with this cell: most where the cell is lightest.
    paint_round({72, 72, 127, 127},
                [](float u, float v) { return grey(smoothstep(0, 0.6f, det_fire_heat(u, v))); });
    paint_round({128, 0, 255, 127}, det_fire);
    paint_round({0, 128, 127, 255}, det_smoke);
    paint_round({128, 128, 255, 255}, det_flash);
    write_bmp(path, picture);
}

// ---- vapour, the letters of the title, and an advertisement

// White smoke that runs from top to bottom and fades at both sides. The game puts a trail together from many
// copies of it.
static void make_vapour(const std::string& path) {
    constexpr int WIDTH = 197, HEIGHT = 95;  // of the part that the game shows, in texels
    constexpr int SPARE_ROWS = 2;            // painted above and below this part
    constexpr int LEFT = 57, TOP = 57;
    constexpr Cell TRAIL = {LEFT, TOP, LEFT + WIDTH - 1, TOP + HEIGHT + 2 * SPARE_ROWS - 1};
    Picture picture(256, 256);
    paint_cell(picture, TRAIL, [](float x, float y) {
        const float across = std::abs(x - 98) / 98;  // 0 in the middle of the trail, 1 at its sides
        // Noise makes the smoke uneven. It repeats after HEIGHT rows, so that the ends match.
        const float curl = fractal_noise(x / WIDTH * 6, y / HEIGHT * 4, 4, 6201, {0, 4}, 0.55f) - 0.5f;
        const float thick = clamp01(1 - across * (1 + curl * 0.9f)) * smoothstep(1, 0.85f, across);
        return grey(clamp01(thick * (1.5f - 0.4f * thick) * (1 + 0.5f * curl)));
    });
    write_bmp(path, picture);
}

// Brushed gold: dark brown at a `brightness` of 0, pale yellow at 1.
static Colour det_gold(float brightness, float x, float y, uint32_t seed) {
    const Colour metal = ramp({{0.28f, 0.13f, 0.04f},
                               {0.55f, 0.30f, 0.08f},
                               {0.80f, 0.52f, 0.17f},
                               {0.97f, 0.74f, 0.33f},
                               {1, 0.92f, 0.62f}},
                              brightness * (0.75f + 0.25f * brightness));
    // The noise is stretched into long scratches from top to bottom.
    return metal * (0.86f + 0.28f * fractal_noise(x / 2.2f, y / 60, 4, seed));
}

// The solid letters of the title and of "game over".
static void make_letters(const std::string& path) {
    Picture picture(256, 256);
    // The strokes of letters: bright in the middle column, dark at the left and the right edge.
    paint_cell(picture, {0, 0, 163, 163},
               [](float x, float y) { return det_gold(1 - std::abs(x - 82) / 82, x, y, 6301); });
    // The serifs, the small feet of strokes: bright in the top left corner, dark at the right and the lower
    // edge.
    paint_cell(picture, {191, 0, 252, 64},
               [](float x, float y) { return det_gold(1 - std::max(x / 61, y / 64), x, y, 6302); });
    fill_gaps(picture);
    keep_visible(picture, {0, 0, 255, 255});
    write_bmp(path, picture);
}

// The advertisement of a shipyard on stations' screens: an empty berth between two gantries. The game shows a
// turning ship in the middle of the picture and the ship's name at its bottom, so nothing is painted there.
static void make_advert(const std::string& path) {
    constexpr Colour STEEL = {0.34f, 0.42f, 0.52f}, AMBER = {0.95f, 0.66f, 0.10f};
    Surface screen(256, 256, {});
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x) {
            // A dark blue wall, with light around the place of the ship.
            const Colour wall =
                ramp({{0.05f, 0.06f, 0.17f}, {0.08f, 0.12f, 0.26f}, {0.05f, 0.06f, 0.15f}}, float(y) / 255);
            const float lit = smoothstep(1, 0, distance((float(x) - 128) / 112, (float(y) - 116) / 80));
            screen.colour[screen.index(x, y)] =
                wall * (0.8f + 0.4f * fractal_noise(float(x) / 60, float(y) / 45, 4, 6401)) +
                Colour{0.14f, 0.24f, 0.36f} * lit;
        }
    // The berth: a gantry on either side, and a beam with lamps above.
    for (const float left : {14.0f, 226.0f}) {
        for (float y = 52; y < 180; y += 16)
            tint(screen, line(left + 2, y, left + 14, y + 16, 1.5f), STEEL * 0.7f);
        for (const float x : {left, left + 12}) tint(screen, box(x, 50, x + 3, 186), STEEL);
    }
    tint(screen, box(10, 45, 245, 50), STEEL);
    tint(screen, box(10, 185, 245, 188), AMBER);  // the floor
    for (const float x : {64.0f, 128.0f, 192.0f}) light_up(screen, disc(x, 52, 2.5f), {1, 0.94f, 0.78f}, 9);
    // First the shadow, then the text.
    write_text(screen, 46, 10, 3, "SHIPYARD", {0.25f, 0.05f, 0.2f});
    write_text(screen, 44, 8, 3, "SHIPYARD", {1, 0.94f, 0.78f});
    Picture picture(256, 256);
    draw_surface(picture, {0, 0, 255, 255}, screen);
    write_bmp(path, picture);
}

void add_sky_textures(std::vector<Job>& jobs) {
    jobs.push_back({"textures/star.bmp", make_stars});
    jobs.push_back({"textures/sun.bmp", make_sun});
    jobs.push_back({"textures/sun_mask.bmp", make_sun_mask});
    jobs.push_back({"textures/sun_stencil.bmp", make_sun_stencil});
    jobs.push_back({"textures/particles.bmp", make_particles});
    jobs.push_back({"textures/vapour.bmp", make_vapour});
    jobs.push_back({"textures/letters.bmp", make_letters});
    jobs.push_back({"textures/advert1.bmp", make_advert});
}
