#include "picture.h"

#include <algorithm>

#include "content.h"

Colour ramp(std::initializer_list<Colour> colours, float position) {
    const float index = clamp01(position) * float(colours.size() - 1);
    const size_t first = std::min(size_t(index), colours.size() - 2);
    return mix(colours.begin()[first], colours.begin()[first + 1], index - float(first));
}

// ---- pictures

// Each texel learns from its neighbours which painted texel is nearest to them, in one sweep down the picture
// and one sweep up.
void fill_gaps(Picture& picture) {
    const int width = picture.width, height = picture.height;
    std::vector<int> nearest(picture.texels.size(), -1);  // index of the nearest painted texel; -1 unknown
    for (size_t i = 0; i < nearest.size(); ++i)
        if (picture.painted[i]) nearest[i] = int(i);
    auto squared_distance = [&](int x, int y, int source) {
        const int dx = x - source % width, dy = y - source / width;
        return dx * dx + dy * dy;
    };
    auto learn_from = [&](int x, int y, int other_x, int other_y) {
        if (other_x < 0 || other_y < 0 || other_x >= width || other_y >= height) return;
        const int source = nearest[size_t(other_y) * width + other_x];
        int& own = nearest[size_t(y) * width + x];
        if (source >= 0 && (own < 0 || squared_distance(x, y, source) < squared_distance(x, y, own)))
            own = source;
    };
    // `previous` is the row that was swept before row y.
    auto sweep_row = [&](int y, int previous) {
        for (int x = 0; x < width; ++x) {
            for (int dx = -1; dx <= 1; ++dx) learn_from(x, y, x + dx, previous);
            learn_from(x, y, x - 1, y);
        }
        for (int x = width; x-- > 0;) learn_from(x, y, x + 1, y);
    };
    for (int y = 0; y < height; ++y) sweep_row(y, y - 1);
    for (int y = height; y-- > 0;) sweep_row(y, y + 1);
    for (size_t i = 0; i < nearest.size(); ++i)
        if (nearest[i] >= 0) picture.texels[i] = picture.texels[size_t(nearest[i])];
}

constexpr int BLACK_BELOW = 4;    // the game takes a texel for black if all its channels are below 4
constexpr int LEAST_VISIBLE = 8;  // the brightest channel of all other texels is at least 8

static Colour keep_above_black(Colour colour) {
    constexpr float LEAST = 10 / 255.0f;  // a little above LEAST_VISIBLE
    const float most = std::max({colour.r, colour.g, colour.b});
    return most < LEAST ? colour + grey(LEAST - std::max(most, 0.0f)) : colour;
}

void keep_visible(Picture& picture, Cell cell) {
    for (int y = cell.top; y <= cell.bottom; ++y)
        for (int x = cell.left; x <= cell.right; ++x) picture.at(x, y) = keep_above_black(picture.at(x, y));
}

void flip_vertically(Picture& picture, Cell cell) {
    for (int y = 0; y < cell.height() / 2; ++y)
        for (int x = cell.left; x <= cell.right; ++x)
            std::swap(picture.at(x, cell.top + y), picture.at(x, cell.bottom - y));
}

// BMP files have the lowest byte of a number first.
static void put_number(std::vector<uint8_t>& bytes, size_t place, uint32_t number) {
    for (int i = 0; i < 4; ++i) bytes[place + i] = uint8_t(number >> (8 * i));
}

void write_bmp(const std::string& path, const Picture& picture) {
    constexpr size_t HEAD = 54;                                  // bytes of the file's header
    const size_t row = (size_t(picture.width) * 3 + 3) / 4 * 4;  // bytes of a row: a multiple of four
    std::vector<uint8_t> bytes(HEAD + row * picture.height);
    bytes[0] = 'B', bytes[1] = 'M';
    put_number(bytes, 2, uint32_t(bytes.size()));  // length of the file
    put_number(bytes, 10, HEAD);                   // where the texels begin
    put_number(bytes, 14, 40);                     // length of the rest of the header
    put_number(bytes, 18, picture.width);
    put_number(bytes, 22, picture.height);
    put_number(bytes, 26, 1 | 24 << 16);                    // one colour plane, 24 bits a texel
    put_number(bytes, 34, uint32_t(row * picture.height));  // bytes of all texels
    // The file has the rows from the bottom to the top, and the colours of each texel in the order blue,
    // green, red.
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const Colour colour = picture.texels[size_t(y) * picture.width + x];
            int channels[3] = {int(clamp01(colour.b) * 255 + 0.5f), int(clamp01(colour.g) * 255 + 0.5f),
                               int(clamp01(colour.r) * 255 + 0.5f)};
            int& most = *std::max_element(channels, channels + 3);
            if (most < BLACK_BELOW)
                channels[0] = channels[1] = channels[2] = 0;
            else if (most < LEAST_VISIBLE)
                most = LEAST_VISIBLE;
            uint8_t* texel = &bytes[HEAD + row * (picture.height - 1 - y) + size_t(x) * 3];
            std::copy_n(channels, 3, texel);
        }
    write_file(path, bytes.data(), bytes.size());
}

// ---- shapes

// The bounds have a margin of one texel for soft edges.
static Cell det_bounds(float left, float top, float right, float bottom) {
    return {int(std::floor(left)) - 1, int(std::floor(top)) - 1, int(std::ceil(right)) + 1,
            int(std::ceil(bottom)) + 1};
}

static float length(float x, float y) {
    return std::sqrt(x * x + y * y);
}

// The middle of the rectangle is at (0, 0). The result is negative inside it.
static float distance_to_rectangle(float x, float y, float half_width, float half_height) {
    const float beyond_x = std::abs(x) - half_width, beyond_y = std::abs(y) - half_height;
    return length(std::max(beyond_x, 0.0f), std::max(beyond_y, 0.0f)) +
           std::min(std::max(beyond_x, beyond_y), 0.0f);
}

Shape box(float left, float top, float right, float bottom, float rounding) {
    const float middle_x = (left + right) / 2, middle_y = (top + bottom) / 2;
    // The rounded rectangle contains all points that are no farther than `rounding` from a smaller rectangle
    // in its middle.
    const float half_width = (right - left) / 2 - rounding, half_height = (bottom - top) / 2 - rounding;
    return {det_bounds(left, top, right, bottom), [=](float x, float y) {
                return distance_to_rectangle(x - middle_x, y - middle_y, half_width, half_height) - rounding;
            }};
}

Shape disc(float x, float y, float radius) {
    return {det_bounds(x - radius, y - radius, x + radius, y + radius),
            [=](float px, float py) { return length(px - x, py - y) - radius; }};
}

static float distance_to_segment(float px, float py, float x0, float y0, float x1, float y1) {
    const float dx = x1 - x0, dy = y1 - y0, length_squared = dx * dx + dy * dy;
    // How far along the line the nearest point lies, from 0 to 1.
    const float along = length_squared > 0 ? clamp01(((px - x0) * dx + (py - y0) * dy) / length_squared) : 0;
    return length(px - x0 - along * dx, py - y0 - along * dy);
}

Shape line(float x0, float y0, float x1, float y1, float width) {
    const float half = width / 2;
    return {det_bounds(std::min(x0, x1) - half, std::min(y0, y1) - half, std::max(x0, x1) + half,
                       std::max(y0, y1) + half),
            [=](float px, float py) { return distance_to_segment(px, py, x0, y0, x1, y1) - half; }};
}

// A point lies inside a polygon if a line from it to the right crosses an odd number of sides.
Shape polygon(std::vector<std::pair<float, float>> corners) {
    float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (const auto& [x, y] : corners) {
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
    }
    return {det_bounds(left, top, right, bottom), [corners](float px, float py) {
                float nearest = 1e9f;
                bool inside = false;
                for (size_t i = 0, k = corners.size() - 1; i < corners.size(); k = i++) {
                    const auto [x0, y0] = corners[k];
                    const auto [x1, y1] = corners[i];
                    nearest = std::min(nearest, distance_to_segment(px, py, x0, y0, x1, y1));
                    // The side crosses the point's height, to the right of the point.
                    if ((y0 > py) != (y1 > py) && px < x0 + (py - y0) * (x1 - x0) / (y1 - y0))
                        inside = !inside;
                }
                return inside ? -nearest : nearest;
            }};
}

Shape outline(Shape shape, float width) {
    const int margin = int(std::ceil(width / 2));
    const Cell b = shape.bounds;
    return {{b.left - margin, b.top - margin, b.right + margin, b.bottom + margin},
            [=](float x, float y) { return std::abs(shape.distance(x, y)) - width / 2; }};
}

// ---- surfaces

Surface::Surface(int width, int height, Colour fill) : width(width), height(height) {
    colour.assign(size_t(width) * height, fill);
    relief.resize(colour.size());
    glow.resize(colour.size());
    marked.resize(colour.size());
}

// Calls use(index of the texel, its distance from the shape) for all texels in the shape's bounds and in a
// border around them.
template <class Use>
static void for_texels(const Surface& surface, const Shape& shape, float border, Use use) {
    const int margin = int(std::ceil(border));
    const Cell& b = shape.bounds;
    for (int y = std::max(b.top - margin, 0); y <= std::min(b.bottom + margin, surface.height - 1); ++y)
        for (int x = std::max(b.left - margin, 0); x <= std::min(b.right + margin, surface.width - 1); ++x)
            use(surface.index(x, y), shape.distance(float(x), float(y)));
}

Shape level_band(const Surface& surface, float top, float bottom) {
    constexpr float BEYOND = 9;
    return box(-BEYOND, top - 0.5f, float(surface.width - 1) + BEYOND, bottom + 0.5f);
}

void tint(Surface& surface, const Shape& shape, Colour colour, float opacity) {
    for_texels(surface, shape, 0, [&](size_t i, float distance) {
        surface.colour[i] = mix(surface.colour[i], colour, cover(distance) * opacity);
    });
}

void light_up(Surface& surface, const Shape& shape, Colour colour, float halo) {
    for_texels(surface, shape, halo, [&](size_t i, float distance) {
        const float inside = cover(distance);
        // 1 at the edge of the shape, 0 where the halo ends.
        const float around = halo > 0 ? clamp01(1 - distance / halo) : 0;
        surface.glow[i] = surface.glow[i] + colour * std::max(inside, 0.4f * around * around);
    });
}

void emboss(Surface& surface, const Shape& shape, float height, float slope) {
    for_texels(surface, shape, 0, [&](size_t i, float distance) {
        surface.relief[i] += height * clamp01((0.5f - distance) / slope);
    });
}

void draw_surface(Picture& picture, Cell cell, const Surface& surface, Light light) {
    // (x, y) may lie outside the surface.
    auto relief = [&](int x, int y) {
        if (surface.tiles)
            x = (x + surface.width) % surface.width, y = (y + surface.height) % surface.height;
        else
            x = std::clamp(x, 0, surface.width - 1), y = std::clamp(y, 0, surface.height - 1);
        return surface.relief[surface.index(x, y)];
    };
    for (int y = 0; y < cell.height(); ++y)
        for (int x = 0; x < cell.width(); ++x) {
            const size_t i = surface.index(x, y);
            const float own = surface.relief[i];
            // How steeply the surface rises to the bottom right. A slope that rises in this direction faces
            // the light.
            const float towards = relief(x + 1, y) - relief(x - 1, y) + relief(x, y + 1) - relief(x, y - 1);
            float sum_around = 0;
            for (int dy = -2; dy <= 2; ++dy)
                for (int dx = -2; dx <= 2; ++dx) sum_around += relief(x + dx, y + dy);
            const float stands_out = own - sum_around / 25;  // height above the mean of the 25 texels around
            const float brightness =
                1 + light.slope * std::clamp(towards, -2.0f, 2.0f) +
                (stands_out < 0 ? light.hollow : light.edge) * std::clamp(stands_out, -2.0f, 2.0f);
            const Colour lit = surface.colour[i] * std::max(brightness, 0.1f) + surface.glow[i];
            picture.at(cell.left + x, cell.top + y) = surface.marked[i] ? Colour{} : keep_above_black(lit);
        }
}

// ---- noise

uint32_t hash(int x, int y, uint32_t seed) {
    uint32_t h = uint32_t(x) * 0x8DA6B343u ^ uint32_t(y) * 0xD8163841u ^ seed * 0xCB1AB31Fu;
    h = (h ^ h >> 16) * 0x7FEB352Du;
    h = (h ^ h >> 15) * 0x846CA68Bu;
    return h ^ h >> 16;
}

float random_at(int x, int y, uint32_t seed) {
    return float(hash(x, y, seed) >> 8) / float(1 << 24);
}

// Unlike that of %, the result is never negative. A period of 0 means that the pattern doesn't repeat.
static int wrap(int i, int period) {
    return period ? (i % period + period) % period : i;
}

float noise(float x, float y, uint32_t seed, Period period) {
    const float left = std::floor(x), top = std::floor(y);
    const float fx = x - left, fy = y - top;  // position within the square between four lattice points
    const int x0 = wrap(int(left), period.x), x1 = wrap(int(left) + 1, period.x);
    const int y0 = wrap(int(top), period.y), y1 = wrap(int(top) + 1, period.y);
    // Each lattice point has a random slope. (If the points had random values instead, the squares between
    // them would be visible.) Returns how high the slope of this point is at the distance (dx, dy) from it.
    auto corner = [&](int cx, int cy, float dx, float dy) {
        const uint32_t h = hash(cx, cy, seed);
        return (float(h & 0xFFFF) / 32768 - 1) * dx + (float(h >> 16) / 32768 - 1) * dy;
    };
    // The weights of the right and of the lower lattice points. They change smoothly from 0 to 1, so that no
    // edges show between neighbouring squares.
    const float right_weight = fx * fx * fx * (fx * (fx * 6 - 15) + 10),
                lower_weight = fy * fy * fy * (fy * (fy * 6 - 15) + 10);
    const float value =
        mix(mix(corner(x0, y0, fx, fy), corner(x1, y0, fx - 1, fy), right_weight),
            mix(corner(x0, y1, fx, fy - 1), corner(x1, y1, fx - 1, fy - 1), right_weight), lower_weight);
    return clamp01(0.5f + value * 0.9f);
}

float fractal_noise(float x, float y, int octaves, uint32_t seed, Period period, float gain) {
    float sum = 0, weights = 0, weight = 1;
    for (int i = 0; i < octaves; ++i, weight *= gain) {
        sum += weight * noise(x, y, seed + uint32_t(i), period);
        weights += weight;
        x *= 2, y *= 2, period.x *= 2, period.y *= 2;
    }
    return sum / weights;
}

float ridge_noise(float x, float y, int octaves, uint32_t seed, Period period, float gain) {
    float sum = 0, weights = 0, weight = 1;
    for (int i = 0; i < octaves; ++i, weight *= gain) {
        const float ridge = 1 - std::abs(2 * noise(x, y, seed + uint32_t(i), period) - 1);
        sum += weight * ridge * ridge;
        weights += weight;
        x *= 2, y *= 2, period.x *= 2, period.y *= 2;
    }
    return sum / weights;
}

// Looks only at the points in the nine squares around (x, y). All others are at least 1 away, so they hardly
// ever matter.
Voronoi_point voronoi_noise(float x, float y, uint32_t seed, Period period, float disorder) {
    Voronoi_point found = {9, 9, 0, 0, 0};  // 9 is farther than any point can be
    const int left = int(std::floor(x)), top = int(std::floor(y));
    for (int cy = top - 1; cy <= top + 1; ++cy)
        for (int cx = left - 1; cx <= left + 1; ++cx) {
            // The two halves of a random number place the square's point.
            const uint32_t h = hash(wrap(cx, period.x), wrap(cy, period.y), seed);
            const float px = float(cx) + 0.5f + disorder * (float(h & 0xFFFF) / 65536 - 0.5f);
            const float py = float(cy) + 0.5f + disorder * (float(h >> 16) / 65536 - 0.5f);
            const float distance = length(px - x, py - y);
            if (distance < found.nearest)
                found = {distance, found.nearest, hash(int(h), 0, seed), px, py};
            else
                found.second = std::min(found.second, distance);
        }
    return found;
}
