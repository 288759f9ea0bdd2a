#include "metalwork.h"

#include <algorithm>

void add_rivets(Surface& surface, Cell area, int gap) {
    auto add_rivet = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= surface.width || y >= surface.height) return;
        surface.relief[surface.index(x, y)] += 0.5f;
    };
    for (int x = area.left + 2; x <= area.right - 2; x += gap)
        add_rivet(x, area.top + 2), add_rivet(x, area.bottom - 2);
    // The corners have rivets already.
    for (int y = area.top + 2 + gap; y <= area.bottom - 2 - gap / 2; y += gap)
        add_rivet(area.left + 2, y), add_rivet(area.right - 2, y);
}

static Shape inner_box(Cell area, float inset, float rounding = 0) {
    return box(float(area.left) - 0.5f + inset, float(area.top) - 0.5f + inset,
               float(area.right) + 0.5f - inset, float(area.bottom) + 0.5f - inset, rounding);
}

void add_hatch(Surface& surface, Cell area) {
    emboss(surface, inner_box(area, 1, 2), -0.9f);  // a groove around the lid
    emboss(surface, inner_box(area, 2, 1.5f), 1.1f);
    const float x = float(area.left + area.right) / 2, y = float(area.bottom) - 3;
    tint(surface, line(x - 1.5f, y, x + 1.5f, y, 1), grey(0.1f), 0.7f);  // the handle
}

void add_vent(Surface& surface, Cell area, bool upright) {
    emboss(surface, inner_box(area, 0, 1), -0.5f);
    const int first = upright ? area.left : area.top, last = upright ? area.right : area.bottom;
    for (int i = first + 1; i < last; i += 2) {
        const Cell slot =
            upright ? Cell{i, area.top + 1, i, area.bottom - 1} : Cell{area.left + 1, i, area.right - 1, i};
        tint(surface, inner_box(slot, 0), grey(0.06f), 0.8f);
    }
}

void add_panel(Surface& surface, Cell area, Colour colour) {
    for (int y = std::max(area.top, 0); y <= std::min(area.bottom, surface.height - 1); ++y)
        for (int x = std::max(area.left, 0); x <= std::min(area.right, surface.width - 1); ++x) {
            surface.relief[surface.index(x, y)] = 0;
            surface.colour[surface.index(x, y)] = colour;
        }
    emboss(surface, inner_box(area, 0), 0.7f);
}

void add_windows(Surface& surface, Cell area, const Windows& windows) {
    Dice dice = {windows.seed};
    for (int y = area.top; y + windows.height - 1 <= area.bottom; y += windows.pitch_y)
        for (int x = area.left; x + windows.width - 1 <= area.right; x += windows.pitch_x) {
            const Cell pane = {x, y, x + windows.width - 1, y + windows.height - 1};
            if (pane.left < 0 || pane.right >= surface.width) continue;
            emboss(surface, inner_box(pane, -1), -0.5f);  // sinks the window and a frame of one texel
            tint(surface, inner_box(pane, 0), {0.07f, 0.09f, 0.13f});  // dark glass
            if (!dice.hits(windows.lit)) continue;
            const float strength = dice.between(0.65f, 1);
            for (int py = pane.top; py <= pane.bottom; ++py)
                for (int px = pane.left; px <= pane.right; ++px)
                    surface.glow[surface.index(px, py)] = windows.light * strength;
        }
}

void add_hazard_band(Surface& surface, Cell area) {
    for (int y = area.top; y <= area.bottom; ++y)
        for (int x = area.left; x <= area.right; ++x)
            surface.colour[surface.index(x, y)] = (x + y) % 8 < 4 ? Colour{0.86f, 0.66f, 0.1f} : grey(0.12f);
}

void add_stripe(Surface& surface, const Shape& shape, Colour colour) {
    tint(surface, shape, colour, 0.92f);
}

static void add_fitting(Surface& surface, Cell plate, Dice& dice) {
    const int width = plate.width(), height = plate.height();
    if (width < 8 || height < 8) return;
    const Cell inside = {plate.left + 2, plate.top + 2, plate.right - 2, plate.bottom - 2};
    switch (dice.pick(0, 4)) {  // two of the five numbers stand for rivets, the most frequent fitting
        case 0:
        case 1: add_rivets(surface, plate, dice.pick(3, 4)); break;
        case 2: {
            const int side = std::min({width - 3, height - 3, dice.pick(7, 11)});
            const int left = plate.left + dice.pick(1, width - side - 1);
            const int top = plate.top + dice.pick(1, height - side - 1);
            if (side >= 7) add_hatch(surface, {left, top, left + side - 1, top + side - 1});
            break;
        }
        case 3: {  // a vent along the longer side of the plate, with slots across the vent
            constexpr bool UPRIGHT = true;
            const int long_side = std::min(std::max(width, height) - 4, 14), short_side = 5;
            if (width > height)
                add_vent(surface,
                         {inside.left, inside.top, inside.left + long_side - 1, inside.top + short_side - 1},
                         UPRIGHT);
            else
                add_vent(surface,
                         {inside.left, inside.top, inside.left + short_side - 1, inside.top + long_side - 1});
            break;
        }
        case 4: {  // a cover plate that stands out a little
            constexpr float INSET = 0, ROUNDING = 1, HEIGHT = 0.8f, SLOPE_WIDTH = 1.5f;
            emboss(surface, inner_box(inside, INSET, ROUNDING), HEIGHT, SLOPE_WIDTH);
            break;
        }
    }
}

// Takes one plate after the other and cuts it in two at a random place, until it is small enough.
void add_plates(Surface& surface, Cell area, const Plating& plating) {
    Dice dice = {plating.seed};
    std::vector<Cell> uncut = {area};
    auto add_seam_texel = [&](int x, int y) {
        const size_t i = surface.index(x, y);
        surface.relief[i] -= plating.seam;
        surface.colour[i] = surface.colour[i] * 0.84f;
    };
    while (!uncut.empty()) {
        const Cell plate = uncut.back();
        uncut.pop_back();
        const int width = plate.width(), height = plate.height();
        const bool cut_width = width > height * dice.between(0.7f, 1.4f);  // mostly the longer side is cut
        const int side = cut_width ? width : height;
        // A seam takes one texel, and both halves must have at least the smallest size.
        if (side >= 2 * plating.smallest + 1 && (side > plating.largest || dice.hits(0.35f))) {
            const int cut = dice.pick(plating.smallest, side - plating.smallest - 1);
            if (cut_width) {
                for (int y = plate.top; y <= plate.bottom; ++y) add_seam_texel(plate.left + cut, y);
                uncut.push_back({plate.left, plate.top, plate.left + cut - 1, plate.bottom});
                uncut.push_back({plate.left + cut + 1, plate.top, plate.right, plate.bottom});
            } else {
                for (int x = plate.left; x <= plate.right; ++x) add_seam_texel(x, plate.top + cut);
                uncut.push_back({plate.left, plate.top, plate.right, plate.top + cut - 1});
                uncut.push_back({plate.left, plate.top + cut + 1, plate.right, plate.bottom});
            }
            continue;
        }
        const float tone = 1 + dice.between(-plating.tones, plating.tones);
        for (int y = plate.top; y <= plate.bottom; ++y)
            for (int x = plate.left; x <= plate.right; ++x) {
                Colour& colour = surface.colour[surface.index(x, y)];
                colour = colour * tone;
            }
        if (dice.hits(plating.fittings)) add_fitting(surface, plate, dice);
    }
}

// `height` is that of the texel, negative in a seam.
static float det_dirt(const Wear& wear, float x, float y, float height) {
    const float patch = fractal_noise(x / 30, y / 30, 4, wear.seed);
    const float streak = fractal_noise(x / 2.5f, y / 45, 3, wear.seed + 10);
    return wear.dirt * smoothstep(0.45f, 0.75f, patch) * 0.3f +
           wear.streaks * smoothstep(0.52f, 0.8f, streak) * 0.35f + wear.dirt * clamp01(-height) * 0.25f;
}

// Bare metal shows at raised edges where the noise `worn` is low, and in a few scratches where `worn` is
// high. `edge` is how far the texel rises above its lowest neighbour.
static float det_bare_metal(const Wear& wear, float x, float y, float edge) {
    const float worn = fractal_noise(x / 7, y / 7, 3, wear.seed + 20);
    const float scratch = ridge_noise(x / 24 + y / 60, y / 18, 2, wear.seed + 30);
    return smoothstep(0.62f, 0.5f, worn) * clamp01(edge * 1.4f) * 0.7f +
           smoothstep(0.975f, 0.995f, scratch) * smoothstep(0.5f, 0.65f, worn) * 0.6f;
}

void add_wear(Surface& surface, const Wear& wear) {
    auto relief = [&](int x, int y) {
        return surface
            .relief[surface.index(std::clamp(x, 0, surface.width - 1), std::clamp(y, 0, surface.height - 1))];
    };
    for (int y = 0; y < surface.height; ++y)
        for (int x = 0; x < surface.width; ++x) {
            float edge = 0;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) edge = std::max(edge, relief(x, y) - relief(x + dx, y + dy));
            Colour& colour = surface.colour[surface.index(x, y)];
            const float dirt = det_dirt(wear, float(x), float(y), relief(x, y));
            colour = mix(colour, colour * Colour{0.42f, 0.38f, 0.33f}, clamp01(dirt));
            const float bare = det_bare_metal(wear, float(x), float(y), edge);
            colour = mix(colour, wear.metal, clamp01(wear.chips * bare));
        }
}
