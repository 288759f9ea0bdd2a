// picture.h: the tools that paint the game's bitmaps.
//
// A bitmap is a Picture that is divided into Cells, one for each texture on it. A solid thing is painted as a
// Surface, which has a colour and a height for each texel; draw_surface then lights it and puts it into its
// cell. Flat things, such as lights and leaves, are painted directly onto the picture. Colours are computed
// with + - * / and square roots only, because these give the same result on all machines.
//
// The game's code and models expect each cell at its place. The other numbers of a picture (colours,
// strengths, proportions) were chosen by eye, unless a comment gives a reason.
//
// Look at each picture on its models, from near and far, because the game tapers, shrinks and stretches it:
// - On parts that taper, and on flat ends, only level lines stay straight.
// - What changes from column to column becomes noise on parts that are only some pixels wide. Give pictures
//   of such parts a few broad areas.
// - Bolts, vents and uneven plates become smears on parts that the game draws out.
#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct Colour {  // red, green and blue from 0, dark, to 1, full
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
// Changes smoothly from 0 at `from` to 1 at `to`. Falls from 1 to 0 if `from` is the greater one.
constexpr float smoothstep(float from, float to, float x) {
    const float t = clamp01((x - from) / (to - from));
    return t * t * (3 - 2 * t);
}
// Returns the colour at a position in a row of colours that blend into each other, from 0 (the first) to 1
// (the last).
Colour ramp(std::initializer_list<Colour> colours, float position);

// ---- pictures
struct Cell {                      // a rectangle of a picture
    int left, top, right, bottom;  // its outermost texels, which belong to it
    int width() const { return right - left + 1; }
    int height() const { return bottom - top + 1; }
};

struct Picture {
    int width, height;
    std::vector<Colour> texels;    // the top row comes first
    std::vector<uint8_t> painted;  // 1 for each texel that `at` was called for
    Picture(int width, int height) : width(width), height(height), texels(size_t(width) * height) {
        painted.resize(texels.size());
    }
    Colour& at(int x, int y) {  // for painting: marks the texel as painted
        painted[size_t(y) * width + x] = 1;
        return texels[size_t(y) * width + x];
    }
};

// paint(x, y) returns the colour of a texel. x and y are counted from the cell's top left corner.
template <class Paint>
void paint_cell(Picture& picture, Cell cell, Paint paint) {
    for (int y = 0; y < cell.height(); ++y)
        for (int x = 0; x < cell.width(); ++x)
            picture.at(cell.left + x, cell.top + y) = paint(float(x), float(y));
}
// Gives each texel that wasn't painted the colour of the nearest painted texel. Otherwise the graphics card,
// which blends neighbouring texels, would show dark lines along the cells' edges.
void fill_gaps(Picture& picture);
// Makes very dark texels of the cell a little lighter. The game takes black ones for holes, or for windows
// that light up at night.
void keep_visible(Picture& picture, Cell cell);
void flip_vertically(Picture& picture, Cell cell);
// Writes a BMP file with 24 bits a texel. The game would take nearly black texels for black ones. So they
// become either black or clearly lighter.
void write_bmp(const std::string& path, const Picture& picture);

// ---- shapes. The middle of a texel has whole coordinates, and its edges lie half a texel away. So
// box(1.5f, 0.5f, 3.5f, 1.5f) covers the texels (2, 1) and (3, 1). Edges are drawn softly, so shapes that
// reach across a whole surface begin and end some texels outside it.
struct Shape {
    Cell bounds;  // a rectangle that contains the shape
    // Returns the distance of a point from the shape's edge in texels, negative inside the shape.
    std::function<float(float x, float y)> distance;
};
// `rounding` is the radius of the corners.
Shape box(float left, float top, float right, float bottom, float rounding = 0);
Shape disc(float x, float y, float radius);
Shape line(float x0, float y0, float x1, float y1, float width);  // with round ends
Shape polygon(std::vector<std::pair<float, float>> corners);
Shape outline(Shape shape, float width);  // a line of this width along the edge of another shape
// Returns how much of a texel a shape covers, 0 to 1. `distance` is that of the texel's middle, as Shape
// returns it.
constexpr float cover(float distance) {
    return clamp01(0.5f - distance);
}

// ---- surfaces: things with a colour and a height for each texel
struct Surface {
    int width, height;
    std::vector<Colour> colour;
    std::vector<float> relief;  // height above the plain surface, in texels
    std::vector<Colour> glow;   // light that the texel gives off itself
    // 1 makes the texel black, whatever its colour is: a window, which the game lights up at night.
    std::vector<uint8_t> marked;
    bool tiles = false;  // opposite edges match, so that copies can be laid side by side
    Surface(int width, int height, Colour fill);
    size_t index(int x, int y) const { return size_t(y) * width + x; }
};

// The rows from `top` to `bottom`, from edge to edge. The shape reaches beyond the surface's left and right
// edge, so that emboss makes no slope there.
Shape level_band(const Surface& surface, float top, float bottom);
void tint(Surface& surface, const Shape& shape, Colour colour, float opacity = 1);
// Makes the shape give off light. `halo` is the width of the glow around it in texels.
void light_up(Surface& surface, const Shape& shape, Colour colour, float halo = 0);
// Raises the shape by this height, or sinks it if the height is negative. `slope` is the width of its sloping
// edge, which lies inside the shape.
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

struct Light {
    // How much the light brightens slopes that face it, and darkens slopes that face away.
    float slope = 0.25f;
    float hollow = 0.35f;  // how much darker grooves are
    float edge = 0.15f;    // how much brighter raised edges are
};
// Lights a surface from the top left and paints it into the cell, which has the same size. Only marked texels
// become black.
void draw_surface(Picture& picture, Cell cell, const Surface& surface, Light light = {});

// Writes a text in the game's bold font, `size` times as large as in the game. It begins at (x, y), at the
// top left.
void write_text(Surface& surface, int x, int y, int size, const char* text, Colour colour);

// ---- random numbers: the same seed always makes the same picture
uint32_t hash(int x, int y, uint32_t seed);
float random_at(int x, int y, uint32_t seed);  // 0 to 1
// A row of random numbers: each call takes the next one.
struct Dice {
    uint32_t seed;
    int throws = 0;
    float share() { return random_at(throws++, 0, seed); }  // from 0 to 1
    float between(float least, float most) { return mix(least, most, share()); }
    // Returns a whole number from `least` to `most`.
    int pick(int least, int most) { return least + int(share() * float(most - least + 1)); }
    bool hits(float odds) { return share() < odds; }  // true with this probability, 0 to 1
};

// ---- noise: random but smooth patterns. The functions return values between 0 and 1, which change over a
// distance of about 1. Adding a constant to x or y only chooses another part of the pattern.
struct Period {
    int x = 0, y = 0;  // the pattern repeats after this distance, so that edges match; 0 if it doesn't repeat
};
float noise(float x, float y, uint32_t seed, Period period = {});
// Adds up several noises (octaves). Each is twice as fine as the one before, and weaker by the factor `gain`.
float fractal_noise(float x, float y, int octaves, uint32_t seed, Period period = {}, float gain = 0.5f);
// Like fractal_noise, but with sharp bright ridges, as of cracks, veins or ripples. The ridges run where the
// noise has its middle value.
float ridge_noise(float x, float y, int octaves, uint32_t seed, Period period = {}, float gain = 0.5f);
// Which of many scattered points is the nearest to a position (x, y). The area around each point that is
// nearer to it than to the others is a Voronoi cell. `second - nearest` is 0 on the border between two cells
// and grows inside them.
struct Voronoi_point {
    float nearest, second;     // distances from (x, y) to the nearest and to the second nearest point
    uint32_t id;               // random number that belongs to the nearest point
    float middle_x, middle_y;  // position of the nearest point
};
// Scatters one point in each unit square: a pattern of stones, scales or spots. With a `disorder` of 0, the
// points form a regular grid.
Voronoi_point voronoi_noise(float x, float y, uint32_t seed, Period period = {}, float disorder = 1);
