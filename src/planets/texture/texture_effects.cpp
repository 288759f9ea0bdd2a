// texture_effects.cpp: effects that distort, colour and fade the layers of painted textures.
//
// Tables are static only so that their memory is used again.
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
static uint32_t& pixel(const BMT_texture& image, double row, double column) {
    return image.pixels[wrap(row, image.height) * image.width + wrap(column, image.width)];
}

// Some effects give each pixel the colour of another pixel. This other pixel is called its source.
namespace {
struct Source_position {  // from the upper left corner of a tile, a piece of the image
    float column, row;
};
struct Source_offset {  // from a pixel to its source: positive to the right and downwards
    float x, y;
};
}  // namespace

void txgn_add_ripples(const BMT_texture& source, BMT_texture& target, uint32_t width, uint32_t height) {
    constexpr int WAVES = 8;  // waves with different amplitudes; each tile gets a random one
    if (width < 10 || height < 4) return;
    width = std::min(width, uint32_t(target.width));
    height = std::min(height, uint32_t(target.height));
    static std::vector<double> waves[WAVES];
    for (std::vector<double>& wave : waves) {
        const double amplitude = (mt_random() % 20 + 80) * double(height) / 100 / 2;
        wave.resize(width);
        for (uint32_t k = 0; k < width; ++k) wave[k] = sin(2 * MT_PI * k / width) * amplitude;
    }
    for (uint32_t top = 0; top < target.height; top += height)
        for (uint32_t left = 0; left < target.width; left += width) {
            const std::vector<double>& wave = waves[mt_random() & (WAVES - 1)];
            for (uint32_t row = 0; row < height; ++row)
                for (uint32_t column = 0; column < width; ++column)
                    pixel(target, top + row, left + column) =
                        pixel(source, top + (row + wave[column]), left + column);
        }
}

// ---- vortices

// Returns the position from which a pixel of the twisted tile gets its colour. `middle` is both the row and
// the column of the tile's middle. `turn` is the direction and the strength of the twist, 0 for none.
static Source_position det_swirl_source(int column, int row, int middle, int turn, uint32_t seed) {
    // 0.01 avoids a division by 0 in the middle.
    const double x = column - middle, y = row - middle, square = x || y ? x * x + y * y : 0.01;
    if (sqrt(square) > middle) return {float(column), float(row)};  // outside the round area that is twisted
    const int strength = mt_random() % int(seed % 7 + 2) + 20;      // varies a little from pixel to pixel
    // The angle (in radians) is greatest near the middle.
    const double angle = turn * strength / (square / (double(middle) * middle) * 512);
    const double c = cos(angle), s = sin(angle);
    return {float(middle + x * c - y * s), float(middle + x * s + y * c)};
}

static void make_swirl(int tile, int turn, uint32_t seed, std::vector<Source_position>& swirl) {
    swirl.resize(size_t(tile) * tile);
    Source_position* entry = swirl.data();
    for (int row = 0; row < tile; ++row)
        for (int column = 0; column < tile; ++column)
            *entry++ = det_swirl_source(column, row, tile / 2, turn, seed);
}

void txgn_add_vortices(const BMT_texture& source, BMT_texture& target, uint32_t seed, uint32_t size) {
    constexpr int SWIRLS = 8;  // twists of different strength and direction; each tile gets a random one
    if (size <= 5) return;
    size = std::min(size, uint32_t(target.width));
    const int tile = int(size / 2 + seed % (size / 2));  // width of a tile: from a half of `size` on
    static std::vector<Source_position> swirls[SWIRLS];
    // The strengths are -4 to 3: negative strengths twist to the other side, and 0 doesn't twist.
    for (int i = 0; i < SWIRLS; ++i) make_swirl(tile, i - 4, seed, swirls[i]);
    const int step = 3 * tile / 4;  // neighbouring tiles overlap by a quarter
    for (int top = 0; top < target.height; top += step)
        for (int left = 0; left < target.width; left += step) {
            // The tiles don't lie in exact rows and columns.
            const int column = left + mt_random() % 7, row = top + mt_random() % 7;
            const Source_position* entry = swirls[mt_random() & (SWIRLS - 1)].data();
            for (int i = 0; i < tile; ++i)
                for (int j = 0; j < tile; ++j, ++entry)
                    pixel(target, row + i, column + j) =
                        pixel(source, double(row) + entry->row, double(column) + entry->column);
        }
}

// ---- lens spots

// Returns the offset from a pixel to its source along one axis: towards the middle of the lens, or outwards
// if the number is negative. `from_middle` is the pixel's distance from the middle along this axis. The
// formula isn't that of a real lens: with an exponent of 0.5, the sources of most pixels lie outside the
// lens.
static float det_lens_offset(int radius, int from_middle, double exponent) {
    return float(radius - radius * pow(from_middle, exponent));
}

// Fills a table with the offset from each pixel to its source, for an area that is `size` pixels wide.
static void make_lens_table(int size, double exponent, std::vector<Source_offset>& table) {
    const int middle = size / 2, table_width = 2 * middle + 1;
    table.assign(size_t(table_width) * table_width, {});
    auto at = [&](int row, int column) -> Source_offset& {
        return table[size_t(row) * table_width + column];
    };
    // The upper left quarter of the lens
    for (int row = 0; row <= middle; ++row)
        for (int column = 0; column <= middle; ++column) {
            const int x = middle - column, y = middle - row;             // distances from the middle
            if (sqrt(double(x) * x + double(y) * y) > middle) continue;  // outside the round area
            at(row, column) = {det_lens_offset(middle, x, exponent), det_lens_offset(middle, y, exponent)};
        }
    // Mirror this quarter downwards and to the right. The row and the column in the middle are mirrored onto
    // themselves, so the order of these steps decides the picture.
    for (int i = 0; i < middle; ++i)
        for (int j = 0; j < middle; ++j) {
            const Source_offset opposite = at(middle - i, middle - j), above = at(middle - i, j),
                                left = at(i, middle - j);
            at(middle + i, middle + j) = {-opposite.x, -opposite.y};
            at(middle + i, j) = {above.x, -above.y};
            at(i, middle + j) = {-left.x, left.y};
        }
}

void txgn_add_lens_spots(const BMT_texture& source, BMT_texture& target, uint32_t size, double exponent,
                         int count) {
    const int width = int(size), middle = width / 2, table_width = 2 * middle + 1;
    const int room_x = target.width - width, room_y = target.height - width;
    const bool fits = width >= 4 && room_x > 0 && room_y > 0;
    static std::vector<Source_offset> table;
    if (fits) make_lens_table(width, exponent, table);
    for (int i = 0; i < count; ++i) {
        // Draw these numbers even if such large lenses don't fit into the image: otherwise all later random
        // numbers would change.
        const int32_t across = mt_random(), down = mt_random();
        if (!fits) continue;
        const int left = across % room_x, top = down % room_y;
        for (int row = 0; row < width; ++row)
            for (int column = 0; column < width; ++column) {
                const Source_offset offset = table[size_t(row) * table_width + column];
                pixel(target, top + row, left + column) =
                    pixel(source, double(row) + offset.y + top, double(column) + offset.x + left);
            }
    }
}

// ---- the storms of gas giants

namespace {
// What a storm does to one of its pixels. A storm spreads the colours in its middle outwards, twists them
// around the middle, and tints them.
struct Storm_pixel {
    Source_offset spread;  // leads to a pixel nearer to the middle, whose colour is mixed into this pixel
    float spread_weight;   // share of this colour in the mixture, 0 to 1
    Source_offset twist;   // leads to the pixel whose colour this pixel gets when the storm is twisted
    float tint_weight;     // how much of the storm's tint is mixed in, 0 to 1
};
}  // namespace

// x and y lead from the storm's middle to the pixel.
static Storm_pixel det_storm_pixel(double x, double y, double radius) {
    const double tint_radius = 0.8 * radius;
    // 0.1 avoids a division by 0 in the middle.
    const double distance = std::max(sqrt(x * x + y * y), 0.1), inside = std::min(distance, radius);
    const double depth = (radius - inside) / radius;  // 0 at the edge of the storm, 1 in its middle
    // The fourth root makes the storm strong nearly everywhere: half way to the middle, `weight` is 0.84.
    const double weight = sqrt(sqrt(depth));
    Storm_pixel result = {
        .spread = {float(inside * weight * -x / distance), float(inside * weight * -y / distance)},
        .spread_weight = float(weight),
        .twist = {},
        .tint_weight = float(sqrt((tint_radius - std::min(inside, tint_radius)) / tint_radius))};
    if (distance >= radius) return result;
    const int angle = int(180'000 * sqrt(depth));  // half a turn in the middle, none at the edge
    const double c = in_cos_table[angle], s = in_sin_table[angle];
    result.twist = {float(x * c + y * s - x), float(-x * s + y * c - y)};
    return result;
}

static void make_storm_table(int radius, std::vector<Storm_pixel>& table) {
    table.resize(size_t(2 * radius) * size_t(2 * radius));
    Storm_pixel* next = table.data();
    for (int y = -radius; y < radius; ++y)
        for (int x = -radius; x < radius; ++x) *next++ = det_storm_pixel(x, y, radius);
}

namespace {
struct Storm_middle {  // a pixel of the image
    int column, row;
};
}  // namespace

static Storm_middle choose_storm_middle(const BMT_texture& image, bool middle_third) {
    const int width = image.width, height = image.height;
    const int column = mt_random() % 1'000 * width / 1'000, down = mt_random() % 1'000;
    return {column,
            middle_third ? down * (height / 3) / 1'000 + height / 2 - height / 6 : down * height / 1'000};
}

// Calls `paint` for each pixel of each storm, with the pixel's row and column, and its entry in `table`. The
// positions of the storms are random, but the same in each call with the same seed.
template <typename Paint>
static void for_each_storm_pixel(const BMT_texture& image, uint32_t seed, const TXT_spots& storms, int radius,
                                 const std::vector<Storm_pixel>& table, Paint paint) {
    mt_seed_random(int32_t(seed));
    for (int i = 0; i < storms.count; ++i) {
        const Storm_middle middle = choose_storm_middle(image, storms.middle_third);
        const Storm_pixel* effect = table.data();
        for (int row = middle.row - radius; row < middle.row + radius; ++row)
            for (int column = middle.column - radius; column < middle.column + radius; ++column)
                paint(row, column, *effect++);
    }
}

void txgn_add_spots(BMT_texture& source, BMT_texture& target, uint32_t seed, const TXT_spots& storms) {
    const int radius = int(target.width * double(storms.size));
    if (radius <= 2) return;
    static std::vector<Storm_pixel> table;
    make_storm_table(radius, table);
    const uint32_t tint =
        uint32_t(storms.red * 255) << 16 | uint32_t(storms.green * 255) << 8 | uint32_t(storms.blue * 255);
    const auto spread_and_tint = [&](int row, int column, const Storm_pixel& effect) {
        uint32_t& p = pixel(target, row, column);
        p = txgn_mix_colours(p, pixel(source, row + effect.spread.y, column + effect.spread.x),
                             effect.spread_weight);
        if (storms.tint) p = txgn_mix_colours(p, tint, effect.tint_weight);
    };
    const auto twist = [&](int row, int column, const Storm_pixel& effect) {
        pixel(target, row, column) = pixel(source, row + effect.twist.y, column + effect.twist.x);
    };
    for_each_storm_pixel(target, seed, storms, radius, table, spread_and_tint);
    if (!storms.twist) return;
    txut_copy_image(source, target);  // `twist` reads the colours that have been spread and tinted
    for_each_storm_pixel(target, seed, storms, radius, table, twist);
}

// ---- streaks
//
// Streaks look as if wind carried the colours of a gas giant towards its poles: each pixel of a streak is
// mixed with another pixel of its column. The offset of the other pixel is a share of the picture's height:
// positive if it lies further down, 0 where there is no streak. In a streak, the offset changes in steps of
// `change`, which is positive in the upper half of the picture and negative in the lower half.

// Begins streaks in the first column of the picture, one above and one below each of some random rows.
static void begin_streaks(float* offsets, int height, float power) {
    constexpr int PAIRS = 20;
    for (int i = 0; i < PAIRS; ++i) {
        const int y = mt_random() % (height - 2) + 1;
        offsets[y - 1] = power;
        offsets[y + 1] = -power;
    }
}

// Continues a streak in the next column of a picture. Each pixel of a streak is mixed with the pixel that
// lies `offset` below it; 0: no streak. `poleward_offset` is for the neighbouring row nearer to the pole, and
// null if that neighbour can't get a streak.
static inline void continue_streak(float offset, float& next_offset, float* poleward_offset,
                                   float greatest_offset, float change) {  // called for each pixel
    next_offset = offset;
    const bool in_upper_half = change > 0;
    const bool mixes_from_equator = in_upper_half ? offset > 0 : offset < 0;
    if (mixes_from_equator) {  // other streaks stay as they are
        const bool spreads = mt_random() % 3 == 0 && poleward_offset && fabsf(offset) < greatest_offset;
        if (spreads)
            *poleward_offset = offset + change;
        else
            next_offset -= change;  // in the next column, the offset is one step nearer to 0
    } else if (offset == 0 && mt_random() % 5 == 0 && poleward_offset) {
        *poleward_offset = change;  // begins a streak in the row nearer to the pole
    }
}

static void continue_streaks(const float* before, float* now, int height, float length, float power) {
    const int equator = height / 2;
    for (int y = 0; y < equator; ++y)
        continue_streak(before[y], now[y], y > 0 ? &now[y - 1] : nullptr, length, power);
    // Streaks spread to the first row of the picture, but not to the last. Known gas giants depend on that.
    for (int y = height - 1; y >= equator; --y)
        continue_streak(before[y], now[y], y < height - 2 ? &now[y + 1] : nullptr, length, -power);
}

void txgn_add_streaks(BMT_texture& image, BMT_texture& scratch, float blend, float length, float power) {
    const int width = image.width, height = image.height;
    if (blend == 0 || length == 0 || power == 0 || height < 4) return;
    static std::vector<float> offsets;  // one for each pixel, column by column
    offsets.assign(size_t(width + 1) * height, 0);
    begin_streaks(offsets.data(), height, power);
    // The last column lies beyond the image. It is only computed for its random draws: without them, all
    // later random numbers would change.
    for (int x = 1; x <= width; ++x) {
        const float* before = &offsets[size_t(x - 1) * height];
        continue_streaks(before, &offsets[size_t(x) * height], height, length, power);
    }
    txut_copy_image(scratch, image);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int down = int(height * double(offsets[size_t(x) * height + y]));
            uint32_t& p = image.pixels[y * width + x];
            p = txgn_mix_colours(p, pixel(scratch, y + down, x), blend);
        }
}

// ---- darkening, and the edges of the picture

// The light on each pixel is the sum of sine waves of nine sizes, each at a random position.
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
            // Where the light is 255 or more, the image stays nearly as it is.
            const uint32_t factor = uint32_t(std::min(light[y % EDGE * EDGE + x % EDGE], 255));
            uint32_t& p = image.pixels[y * image.width + x];
            p = (p >> 16 & 255) * factor >> 8 << 16 | (p >> 8 & 255) * factor >> 8 << 8 |
                (p & 255) * factor >> 8;
        }
}

void txgn_fade_poles(BMT_texture& image, double start_share, double end_share, uint32_t colour) {
    const int half = image.height / 2, start = int(half * start_share), end = int(half * end_share);
    if (start <= end) return;  // both can be the same row in a very small image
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

// The rim is the largest circle that fits into the image.
void txgn_fade_rim(BMT_texture& image, double start_share, double end_share, uint32_t colour) {
    const double radius = image.width / 2;
    // Distances from the middle of the image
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
