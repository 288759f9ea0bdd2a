// picture.h: the painting kit for the game's bitmaps.
//
// A sheet is a Picture with Cells. What should look like a thing is painted as a Surface first (its colour
// and how high each texel stands), then lit and put into its cell; glows and marks are painted straight onto
// the picture. Only + - * / and square roots decide a texel, so every machine makes the same bytes.
#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// ---- colours: 0 dark to 1 full
struct Colour {
    float r = 0, g = 0, b = 0;
};
constexpr Colour operator+(Colour a, Colour b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b};
}
constexpr Colour operator*(Colour a, Colour b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b};
}
constexpr Colour operator*(Colour a, float f) {
    return {a.r * f, a.g * f, a.b * f};
}
constexpr Colour rgb(int hex) {  // 0xRRGGBB
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255};
}
constexpr Colour grey(float value) {
    return {value, value, value};
}
constexpr Colour mix(Colour a, Colour b, float share) {
    return a * (1 - share) + b * share;
}
constexpr float mix(float a, float b, float share) {
    return a * (1 - share) + b * share;
}
constexpr float clamp01(float x) {
    return x < 0 ? 0 : x > 1 ? 1 : x;
}
constexpr float smoothstep(float from, float to,
                           float x) {  // 0 before from, 1 behind to, no corner at either
    const float t = clamp01((x - from) / (to - from));
    return t * t * (3 - 2 * t);
}
// The colour at that place of a row of colours that are spread evenly from 0 to 1.
Colour ramp(std::initializer_list<Colour> colours, float place);

// ---- pictures
struct Cell {
    int left, top, right, bottom;  // texels, all four inside
    int width() const { return right - left + 1; }
    int height() const { return bottom - top + 1; }
};

struct Picture {
    int width, height;
    std::vector<Colour> texels;  // top row first
    std::vector<uint8_t> painted;
    Picture(int width, int height) : width(width), height(height), texels(size_t(width) * height) {
        painted.resize(texels.size());
    }
    Colour& at(int x, int y) {
        painted[size_t(y) * width + x] = 1;
        return texels[size_t(y) * width + x];
    }
};

// Calls paint(x, y) for each texel of the cell, counted from its top left corner, and keeps what it returns.
template <class Paint>
void paint_cell(Picture& picture, Cell cell, Paint paint) {
    for (int y = 0; y < cell.height(); ++y)
        for (int x = 0; x < cell.width(); ++x)
            picture.at(cell.left + x, cell.top + y) = paint(float(x), float(y));
}
// Gives every texel that nothing was painted on the colour of the nearest painted one, so that a filtered
// cell never shows what lies beside it.
void fill_gaps(Picture& picture);
// Black is the game's mark colour. This lifts all else in the cell clear of it.
void keep_visible(Picture& picture, Cell cell);
void flip_vertically(Picture& picture, Cell cell);  // top row last
// 24 bits. Texels are either black or have a channel of 8 or more.
void write_bmp(const std::string& path, const Picture& picture);

// ---- shapes: the distance of a point from their edge in texels, negative inside
struct Shape {
    Cell bounds;  // the shape lies inside
    std::function<float(float x, float y)> distance;
};
Shape box(float left, float top, float right, float bottom, float rounding = 0);
Shape disc(float x, float y, float radius);
Shape line(float x0, float y0, float x1, float y1, float width);  // with round ends
Shape polygon(std::vector<std::pair<float, float>> corners);
Shape outline(Shape shape, float width);  // a band of that width along the edge
// How much of a texel lies inside an edge at that distance.
constexpr float cover(float distance) {
    return clamp01(0.5f - distance);
}

// ---- surfaces
struct Surface {
    int width, height;
    std::vector<Colour> colour;
    std::vector<float> relief;    // texels above the plain surface
    std::vector<Colour> glow;     // light of its own, added after the lighting
    std::vector<uint8_t> marked;  // becomes black, whatever its colour
    bool tiles = false;           // its edges match: light falls across them
    Surface(int width, int height, Colour fill);
    size_t index(int x, int y) const { return size_t(y) * width + x; }
};

void tint(Surface& surface, const Shape& shape, Colour colour, float opacity = 1);
void light_up(Surface& surface, const Shape& shape, Colour colour, float halo = 0);  // halo: texels around it
// Lifts the shape by that height (sinks it when negative), with a sloping edge of that width inside.
void emboss(Surface& surface, const Shape& shape, float height, float slope = 1);
// Multiplies the colour of each texel by factor(x, y), a float or a Colour.
template <class Factor>
void shade(Surface& surface, Factor factor) {
    for (int y = 0; y < surface.height; ++y)
        for (int x = 0; x < surface.width; ++x) {
            Colour& colour = surface.colour[surface.index(x, y)];
            colour = colour * factor(float(x), float(y));
        }
}

// Light from the top left, darker hollows, bright worn edges; then into the cell.
struct Light {
    float slope = 0.25f;   // how much the relief turns towards the light or away from it
    float hollow = 0.35f;  // darkness in grooves
    float edge = 0.15f;    // brightness of outer edges
};
void draw_surface(Picture& picture, Cell cell, const Surface& surface, Light light = {});

// ---- text in the bold font of the game, each of its texels size x size large
void write_text(Surface& surface, int x, int y, int size, const char* text, Colour colour);

// ---- chance. One seed makes one picture: throws follow each other in the order in which they are asked for.
uint32_t hash(int x, int y, uint32_t seed);
float random_at(int x, int y, uint32_t seed);  // 0 to 1, for one whole-numbered place
struct Dice {
    uint32_t seed;
    int throws = 0;
    float share() { return random_at(throws++, 0, seed); }  // 0 to 1
    float between(float least, float most) { return mix(least, most, share()); }
    int pick(int least, int most) { return least + int(share() * float(most - least + 1)); }  // both included
    bool hits(float odds) { return share() < odds; }
};

// ---- noise: 0 to 1, a lattice point each whole number. With periods it repeats after that many of them, so
// that edges match; 0 means no period.
struct Period {
    int x = 0, y = 0;
};
float noise(float x, float y, uint32_t seed, Period period = {});
// Each further octave is twice as fine and weaker by the factor gain.
float fractal_noise(float x, float y, int octaves, uint32_t seed, Period period = {}, float gain = 0.5f);
float ridge_noise(float x, float y, int octaves, uint32_t seed, Period period = {}, float gain = 0.5f);
struct Stone {                 // one scattered point in each lattice square
    float nearest, second;     // distances to the two nearest points
    uint32_t id;               // of the nearest
    float middle_x, middle_y;  // where it lies
};
Stone cellular(float x, float y, uint32_t seed, Period period = {}, float disorder = 1);
