// texture_effects.cpp: effects that distort, colour and fade the layers of painted textures.
#include "planets/texture/texture_effects_local.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/maths.h"
#include "planets/texture/texture_utility.h"

// Brings a coordinate into the image: beyond one edge, the image continues at the opposite edge. Negative
// coordinates only lead to the right pixel if the size is a power of two, as it nearly always is.
static uint32_t wrap(double coordinate, uint32_t size) {
    return uint32_t(int64_t(coordinate)) % size;
}
// Returns the pixel at a position. Beyond an edge, the image continues at the opposite edge.
static uint32_t& pixel(const BMT_texture& image, double row, double column) {
    return image.pixels[wrap(row, image.height) * image.width + wrap(column, image.width)];
}

namespace {
struct Shift {  // distance from a pixel to the pixel whose colour it gets
    float x, y;
};
}  // namespace

// Makes an image look rippled: covers it with tiles of width x height pixels, and shifts the columns of each
// tile up or down, so that a horizontal line becomes a sine wave. Does nothing if the tiles are very small.
void txgn_add_ripples(const BMT_texture& source, BMT_texture& target, uint32_t width, uint32_t height) {
    constexpr int WAVES = 8;  // waves with different amplitudes; each tile gets a random one
    if (width < 10 || height < 4) return;
    width = std::min(width, uint32_t(target.width));
    height = std::min(height, uint32_t(target.height));
    static std::vector<double> waves[WAVES];
    for (std::vector<double>& wave : waves) {
        // 80 to 99 % of half the tile's height
        const double amplitude = (mt_random() % 20 + 80) * double(height) / 100 / 2;
        wave.resize(width);
        for (uint32_t k = 0; k < width; ++k) wave[k] = sin(2 * MT_PI * k / width) * amplitude;
    }
    for (uint32_t top = 0; top < target.height; top += height)
        for (uint32_t left = 0; left < target.width; left += width) {
            const std::vector<double>& wave = waves[mt_random() & (WAVES - 1)];
            for (uint32_t row = 0; row < height; ++row)
                for (uint32_t column = 0; column < width; ++column)
                    // Beyond an edge of the image, pixel() continues at the opposite edge.
                    pixel(target, top + row, left + column) =
                        pixel(source, top + (row + wave[column]), left + column);
        }
}

// Covers the image with overlapping square tiles and twists the middle of each tile.
void txgn_add_vortices(const BMT_texture& source, BMT_texture& target, uint32_t seed, uint32_t size) {
    constexpr int SWIRLS = 8;  // twists of different strength and direction; each tile gets a random one
    if (size <= 5) return;
    size = std::min(size, uint32_t(target.width));
    const int tile = int(size / 2 + seed % (size / 2)), middle = tile / 2;  // width of a tile, and half of it
    // A table for each twist. For each pixel of a tile, it holds the column (x) and row (y) of the pixel
    // whose colour this pixel gets, counted from the tile's upper left corner.
    static std::vector<Shift> swirls[SWIRLS];
    for (int swirl = 0; swirl < SWIRLS; ++swirl) {
        swirls[swirl].resize(size_t(tile) * tile);
        Shift* entry = swirls[swirl].data();
        for (int row = 0; row < tile; ++row)
            for (int column = 0; column < tile; ++column, ++entry) {
                const double x = column - middle, y = row - middle, square = x || y ? x * x + y * y : 0.01;
                *entry = {float(column), float(row)};
                if (sqrt(square) > middle) continue;  // outside the round area that is twisted
                // Turn the pixel around the middle of the tile by `angle` (radians), which is greatest near
                // the middle. The first four swirls turn to one side, and the last three to the other side.
                // Swirl 4 turns nothing, so some tiles stay as they are. `strength` varies a little from
                // pixel to pixel.
                const int strength = mt_random() % int(seed % 7 + 2) + 20;
                const double angle = (swirl - 4) * strength / (square / (double(middle) * middle) * 512);
                const double c = cos(angle), s = sin(angle);
                *entry = {float(middle + x * c - y * s), float(middle + x * s + y * c)};
            }
    }
    const int step = 3 * tile / 4;  // neighbouring tiles overlap by a quarter
    for (int top = 0; top < target.height; top += step)
        for (int left = 0; left < target.width; left += step) {
            const int column = left + mt_random() % 7, row = top + mt_random() % 7;
            const Shift* entry = swirls[mt_random() & (SWIRLS - 1)].data();
            for (int i = 0; i < tile; ++i)
                for (int j = 0; j < tile; ++j, ++entry)
                    pixel(target, row + i, column + j) =
                        pixel(source, double(row) + entry->y, double(column) + entry->x);
        }
}

// ---- lens spots

// In a lens, each pixel gets the colour of another pixel. For a pixel in the upper left quarter, returns the
// distance to this other pixel along one axis. `from_middle` is the distance along this axis from the pixel
// to the middle of the lens. If `from_middle` is 2 or more, the result is negative: the colour comes from
// farther outwards. The formula isn't that of a real lens.
static float det_lens_shift(int radius, int from_middle, double exponent) {
    return float(radius - radius * pow(from_middle, exponent));
}

// Prepares an effect that distorts a round area of an image, `size` pixels wide, as a lens would. For each
// pixel of the area, the table gets the distance to the pixel whose colour this pixel gets.
static void make_lens_table(int size, double exponent, std::vector<Shift>& table) {
    const int middle = size / 2, table_width = 2 * middle + 1;
    table.assign(size_t(table_width) * table_width, {});
    auto at = [&](int row, int column) -> Shift& { return table[size_t(row) * table_width + column]; };
    // Compute the upper left quarter.
    for (int row = 0; row <= middle; ++row)
        for (int column = 0; column <= middle; ++column) {
            const int x = middle - column, y = middle - row;             // from the middle of the area
            if (sqrt(double(x) * x + double(y) * y) > middle) continue;  // outside the round area
            at(row, column) = {det_lens_shift(middle, x, exponent), det_lens_shift(middle, y, exponent)};
        }
    // Mirror the upper left quarter across the middle, downwards and to the right.
    for (int i = 0; i < middle; ++i)
        for (int j = 0; j < middle; ++j) {
            const Shift opposite = at(middle - i, middle - j), above = at(middle - i, j),
                        left = at(i, middle - j);
            at(middle + i, middle + j) = {-opposite.x, -opposite.y};
            at(middle + i, j) = {above.x, -above.y};
            at(i, middle + j) = {-left.x, left.y};
        }
}

// Distorts `count` round areas of an image, each `size` pixels wide, at random positions, as if lenses lay on
// the image. The higher `exponent` is, the stronger is the distortion.
void txgn_add_lens_spots(const BMT_texture& source, BMT_texture& target, uint32_t size, double exponent,
                         int count) {
    const int width = int(size), middle = width / 2, table_width = 2 * middle + 1;
    const int room_x = target.width - width, room_y = target.height - width;
    const bool fits = width >= 4 && room_x > 0 && room_y > 0;
    static std::vector<Shift> table;  // for each pixel of a lens: distance to the pixel whose colour it gets
    if (fits) make_lens_table(width, exponent, table);
    for (int i = 0; i < count; ++i) {
        // If the lenses don't fit, still use up their random numbers, or all later random numbers would
        // change.
        const int32_t across = mt_random(), down = mt_random();
        if (!fits) continue;
        const int left = across % room_x, top = down % room_y;
        for (int row = 0; row < width; ++row)
            for (int column = 0; column < width; ++column) {
                const Shift shift = table[size_t(row) * table_width + column];
                pixel(target, top + row, left + column) =
                    pixel(source, double(row) + shift.y + top, double(column) + shift.x + left);
            }
    }
}

// ---- the storms of gas giants

namespace {
// A storm is a round spot that changes the picture. This record says how it changes one pixel of the spot.
struct Spot_pixel {
    Shift spread;         // distance to a pixel nearer to the middle, whose colour is mixed into this pixel
    Shift twist;          // distance to the pixel whose colour this pixel gets when the spot is twisted
    float spread_weight;  // how much of the colour nearer to the middle is mixed in, 0 to 1
    float tint_weight;    // how much of the storm's tint is mixed in, 0 to 1
};
}  // namespace

// Prepares the storms on a gas giant: computes what a storm of this radius does to each of its pixels. A
// storm spreads the colours in its middle outwards, twists them around the middle, and tints them. The table
// holds the pixels row by row.
static void make_spot_table(int radius, std::vector<Spot_pixel>& table) {
    const int width = 2 * radius;
    const double edge = radius, tint_edge = 0.8 * edge;  // where the storm ends, and where its tint ends
    table.resize(size_t(width) * width);
    Spot_pixel* effect = table.data();
    for (int row = 0; row < width; ++row)
        for (int column = 0; column < width; ++column, ++effect) {
            const double x = column - radius, y = row - radius;  // position of the pixel from the middle
            const double distance = std::max(sqrt(x * x + y * y), 0.1), inside = std::min(distance, edge);
            // `depth` is 0 at the edge of the storm, and 1 in its middle. Roots of `depth` grow faster from
            // the edge inwards, so effects that depend on a root are strong nearly everywhere.
            const double depth = (edge - inside) / edge, weight = sqrt(sqrt(depth));
            // Mix the colour of a pixel nearer to the middle into this pixel, so that the colours of the
            // middle spread outwards. `spread` is the distance to the other pixel, and spread_weight the
            // share of its colour in the mixture.
            effect->spread_weight = float(weight);
            effect->spread = {float(inside * weight * -x / distance), float(inside * weight * -y / distance)};
            effect->tint_weight = float(sqrt((tint_edge - std::min(inside, tint_edge)) / tint_edge));
            effect->twist = {};
            if (distance >= edge) continue;
            const int angle = int(180'000 * sqrt(depth));  // half a turn in the middle, none at the edge
            const double c = in_cos_table[angle], s = in_sin_table[angle];
            effect->twist = {float(x * c + y * s - x), float(-x * s + y * c - y)};
        }
}

// Adds storms at random positions. A storm spreads the colours in its middle outwards, and can also tint and
// twist them.
void txgn_add_spots(BMT_texture& source, BMT_texture& target, uint32_t seed, const TXT_spots& spots) {
    const int width = target.width, height = target.height, radius = int(width * double(spots.size));
    if (radius <= 2) return;
    static std::vector<Spot_pixel> table;
    make_spot_table(radius, table);
    const int n = 2 * radius;
    const uint32_t tint =
        uint32_t(spots.red * 255) << 16 | uint32_t(spots.green * 255) << 8 | uint32_t(spots.blue * 255);

    // Calls `paint` for each pixel of each storm. The positions of the storms are random, but each call sets
    // the same seed. So the storms have the same positions in every call.
    auto for_each_pixel = [&](auto paint) {
        mt_seed_random(int32_t(seed));
        for (int i = 0; i < spots.count; ++i) {
            const int x = mt_random() % 1'000 * width / 1'000, down = mt_random() % 1'000;
            const int y = spots.middle_third ? down * (height / 3) / 1'000 + height / 2 - height / 6
                                             : down * height / 1'000;
            const Spot_pixel* effect = table.data();
            for (int row = y - radius; row < y - radius + n; ++row)
                for (int column = x - radius; column < x - radius + n; ++column, ++effect)
                    paint(row, column, *effect);
        }
    };
    for_each_pixel([&](int row, int column, const Spot_pixel& effect) {
        uint32_t& p = pixel(target, row, column);
        p = txgn_mix_colours(p, pixel(source, row + effect.spread.y, column + effect.spread.x),
                             effect.spread_weight);
        if (spots.tint) p = txgn_mix_colours(p, tint, effect.tint_weight);
    });
    if (!spots.twist) return;
    txut_copy_image(source, target);
    for_each_pixel([&](int row, int column, const Spot_pixel& effect) {
        pixel(target, row, column) = pixel(source, row + effect.twist.y, column + effect.twist.x);
    });
}

// ---- streaks

// Draws streaks on the picture of a gas giant, as if wind carried its colours from the equator towards the
// poles. In a streak, each pixel is mixed with the colour of another pixel of its column, which mostly lies
// nearer to the equator. `blend` is the share of this colour. `length` is the greatest distance between the
// two pixels. `power` is how much this distance changes from one column to the next. Both are shares of the
// image's height.
void txgn_add_streaks(BMT_texture& image, BMT_texture& scratch, float blend, float length, float power) {
    const int width = image.width, height = image.height;
    if (blend == 0 || length == 0 || power == 0 || height < 4) return;
    // For each pixel, column by column: the distance to the pixel whose colour is mixed into this pixel. The
    // distance is positive downwards, negative upwards, and 0 where there is no streak.
    static std::vector<float> table;
    table.assign(size_t(width + 1) * height, 0);
    // Begin 40 streaks at the left edge, in pairs: one in the row above a random row k, and one in the row
    // below it.
    for (int i = 0; i < 20; ++i) {
        const int k = mt_random() % (height - 2) + 1;
        table[k - 1] = power;   // mixes in the colour of a pixel below
        table[k + 1] = -power;  // mixes in the colour of a pixel above
    }
    // Each column continues the streaks of the column before. In the upper half of the image, the pixels of a
    // streak have a positive distance, and random numbers decide how the streak goes on:
    // - At two in three of these pixels, the distance shrinks by `power`. At 0, the streak ends.
    // - At one in three, the streak spreads to the pixel above, whose distance is greater by `power`.
    // - At one in five pixels without a streak, a new streak begins in the row above.
    // - Pixels with a negative distance stay as they are: their streaks are straight lines.
    // The lower half does the same upside down: there, negative distances change, and positive ones stay.
    for (int x = 1; x <= width; ++x) {
        const float* before = &table[size_t(x - 1) * height];
        float* now = &table[size_t(x) * height];
        for (int y = 0; y < height / 2; ++y) {
            const float distance = now[y] = before[y];
            if (distance > 0) {
                if (mt_random() % 3 > 0 || y < 1 || distance >= length)
                    now[y] -= power;
                else
                    now[y - 1] = distance + power;
            } else if (distance == 0 && mt_random() % 5 < 1 && y > 0) {
                now[y - 1] = power;
            }
        }
        for (int y = height - 1; y >= height / 2; --y) {
            const float distance = now[y] = before[y];
            if (distance < 0) {
                if (mt_random() % 3 > 0 || y >= height - 2 || distance <= -length)
                    now[y] += power;
                else
                    now[y + 1] = distance - power;
            } else if (distance == 0 && mt_random() % 5 < 1 && y < height - 2) {
                now[y + 1] = -power;
            }
        }
    }
    txut_copy_image(scratch, image);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int away = int(height * double(table[size_t(x) * height + y]));
            uint32_t& p = image.pixels[y * width + x];
            p = txgn_mix_colours(p, pixel(scratch, y + away, x), blend);
        }
}

// ---- darkening, and the edges of the picture

// Darkens an image in soft, irregular spots. Computes the brightness of the light on each pixel as the sum of
// sine waves of nine sizes, each at a random position. Where this sum is below 255, the image becomes darker;
// everywhere else it stays nearly as it is.
void txgn_add_light_waves(BMT_texture& image) {
    constexpr int EDGE = 512;  // width and height of the pattern in pixels; larger images repeat it
    static std::vector<int32_t> light;
    light.assign(EDGE * EDGE, 0);
    for (int scale = 256; scale >= 1; scale /= 2) {  // half the length of a wave, in pixels
        const int across = mt_random() % EDGE, down = mt_random() % EDGE;
        double columns[EDGE], rows[EDGE];
        for (int i = 0; i < EDGE; ++i) {
            columns[i] = cos((across + i) * MT_PI / scale) + 1;
            rows[i] = sin((down + i) * MT_PI / scale) + 1;
        }
        for (int row = 0; row < EDGE; ++row)
            for (int i = 0; i < EDGE; ++i) light[row * EDGE + i] += int(scale * (columns[i] + rows[row]));
    }
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) {
            // A factor of 255 leaves the pixel nearly as it is.
            const uint32_t factor = uint32_t(std::min(light[y % EDGE * EDGE + x % EDGE], 255));
            uint32_t& p = image.pixels[y * image.width + x];
            p = (p >> 16 & 255) * factor >> 8 << 16 | (p >> 8 & 255) * factor >> 8 << 8 |
                (p & 255) * factor >> 8;
        }
}

// Lets the image fade to a colour towards its upper and lower edge, which are the poles of a planet. The fade
// starts at the distance `start_share` from the edge, and is complete at `end_share`, the shorter distance.
// These two distances are shares of half the image's height.
void txgn_fade_poles(BMT_texture& image, double start_share, double end_share, uint32_t colour) {
    const int half = image.height / 2, start = int(half * start_share), end = int(half * end_share);
    if (start <= end) return;
    for (int y = 0; y < image.height; ++y) {
        const int from_pole = std::min(y, image.height - y);
        if (from_pole >= start) continue;
        // How much of the old colour is left: 1 where the fade starts, 0 where it ends
        const double share = std::max(0.0, double(from_pole - end) / (start - end));
        for (int x = 0; x < image.width; ++x) {
            uint32_t& p = image.pixels[y * image.width + x];
            p = txgn_mix_colours(colour, p, share);
        }
    }
}

// Lets the image fade to a colour towards its rim, the largest circle that fits into the image. The two
// shares say how far inside the rim the fade starts and ends, as parts of the circle's radius.
void txgn_fade_rim(BMT_texture& image, double start_share, double end_share, uint32_t colour) {
    const double radius = image.width / 2;
    // Distances from the middle of the image, like `distance` below
    const double start = (1 - start_share) * radius, end = (1 - end_share) * radius;
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) {
            const double dx = x - image.width / 2, dy = y - image.height / 2,
                         distance = sqrt(dx * dx + dy * dy);
            if (distance <= start) continue;
            const double faded = std::min((distance - start) / (end - start), 1.0);  // 1: completely
            uint32_t& p = image.pixels[y * image.width + x];
            p = txgn_mix_colours(p, colour, faded);
        }
}

void txgn_join_edges(BMT_texture& image) {
    for (int y = 0; y < image.height; ++y) {
        uint32_t &first = image.pixels[y * image.width], &last = image.pixels[(y + 1) * image.width - 1];
        first = last = txgn_mix_colours(last, first, 0.5);
    }
}
