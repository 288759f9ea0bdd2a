#include "planets/older/plain_noise.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "planets/texture/texture_effects_local.h"
#include "planets/texture/texture_noise_local.h"

static int wrap(int i, int period) {
    return (i % period + period) % period;
}

// ---- the lattice: points at whole coordinates, each with a random value, from which noise is made

float txgn_noise_2d(int x, int y, float f, const TXT_generator& g) {
    const int period = g.tileable ? txpe_det_period(g, f) : 0;
    if (period < 1) return txgn_voronoi_hash_2d(x, y, g.seed);
    return txgn_voronoi_hash_2d(wrap(x, period), wrap(y, period), g.seed);
}

float txgn_noise_3d(int x, int y, int z, const TXT_generator& g) {
    return txgn_voronoi_hash_3d(x, y, z, g.seed);
}

float txgn_smooth_noise_2d(int x, int y, float f, const TXT_generator& g) {
    double sum = 0;
    for (int i = -1; i <= 1; ++i)
        for (int j = -1; j <= 1; ++j)
            sum += txgn_noise_2d(x + i, y + j, f, g) / double(4 << (abs(i) + abs(j)));
    return float(sum);
}

float txgn_smooth_noise_3d(int x, int y, int z, const TXT_generator& g) {
    double sum = txgn_noise_3d(x, y, z, g) / 4.0;
    for (int i : {-1, 1}) {
        sum += (double(txgn_noise_3d(x + i, y, z, g)) + txgn_noise_3d(x, y + i, z, g) +
                txgn_noise_3d(x, y, z + i, g)) /
               12;
        for (int j : {-1, 1})
            for (int k : {-1, 1}) sum += txgn_noise_3d(x + i, y + j, z + k, g) / 32.0;
    }
    return float(sum);
}

// ---- points between the lattice points

// `value` returns the value of a lattice point.
template <class Value>
static double interpolate(double coordinate, const TXT_generator& g, Value value) {
    constexpr double FARTHEST = 1e9;  // with many octaves, coordinates could become too large for an int
    coordinate = std::clamp(coordinate, -FARTHEST, FARTHEST);
    const int before = int(floor(coordinate));
    double share = coordinate - before;
    if (g.cosine) share = (1.0 - in_cos_table[int(share * (MT_TURN / 2))]) / 2;
    return value(before) * (1 - share) + value(before + 1) * share;
}

float txgn_interp_noise_2d(double x, double y, float f, const TXT_generator& g) {
    const auto lattice = g.smooth_noise ? txgn_smooth_noise_2d : txgn_noise_2d;
    return float(interpolate(
        y, g, [&](int j) { return interpolate(x, g, [&](int i) { return lattice(i, j, f, g); }); }));
}

float txgn_interp_noise_3d(double x, double y, double z, const TXT_generator& g) {
    const auto lattice = g.smooth_noise ? txgn_smooth_noise_3d : txgn_noise_3d;
    const auto in_plane = [&](int k) {
        return interpolate(
            y, g, [&](int j) { return interpolate(x, g, [&](int i) { return lattice(i, j, k, g); }); });
    };
    return float(interpolate(z, g, in_plane));
}

// `octave` returns the noise at a frequency.
template <class Octave>
static float add_octaves(const TXT_generator& g, Octave octave) {
    double sum = 0, amplitude = g.amplitude;
    float f = g.working_frequency;
    for (uint32_t i = 0; i < g.octaves; ++i, f *= 2, amplitude *= g.persistence) sum += amplitude * octave(f);
    return float(sum);
}

float txgn_octave_noise_2d(double x, double y, const TXT_generator& g) {
    return add_octaves(g, [&](float f) { return txgn_interp_noise_2d(x * f, y * f, f, g); });
}

float txgn_octave_noise_3d(double x, double y, double z, const TXT_generator& g) {
    return add_octaves(g, [&](float f) { return txgn_interp_noise_3d(x * f, y * f, z * f, g); });
}

// ---- pictures

static float det_value(int row, int column, const TXT_generator& g) {
    const bool cells = g.type == TX_VORONOI;
    if (!g.sphere)
        return cells ? txgn_voronoi_2d(uint32_t(row), uint32_t(column), g)
                     : txgn_octave_noise_2d(row, column, g);
    // The pixel's point on a sphere, whose diameter is the width of the picture. If the picture isn't square,
    // the sphere is stretched or flattened to its height. The + 1 keeps all coordinates from being negative.
    const double width = g.image->width, height = g.image->height;
    const double across = 2 * MT_PI * column / width, down = (row / height - 0.5) * MT_PI;
    const double x = width / 2 * (cos(down) * cos(across) + 1), y = height / 2 * (sin(down) + 1),
                 z = width / 2 * (cos(down) * sin(across) + 1);
    return cells ? txgn_voronoi_3d(uint32_t(x), uint32_t(y), uint32_t(z), g)
                 : txgn_octave_noise_3d(x, y, z, g);
}

void txgn_fill_plain_layer(TXT_generator& g) {
    constexpr bool BOUNDED = true;  // tells txgn_clamp_value to replace values above 1 by 1
    txgn_set_working_frequency(g);
    const int width = g.image->width, height = g.image->height;
    // If the generator's flag polar_lines is set, this many rows at each pole become darker.
    const int polar_rows = g.polar_lines && g.line_count > 2 ? height / int(g.line_count) : 0;
    const double line_step = txgn_det_line_step(g);  // 0 for a layer without lines along the latitudes
    uint32_t* pixel = g.image->pixels;
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            // The noise bends the lines.
            const double noise = det_value(row, column, g) + row * line_step;
            float v = txgn_fold_lines(float(noise), g);  // changes nothing in a layer without lines
            if (row < polar_rows || row >= height - polar_rows) v = v * v / 4;
            *pixel++ = txgn_det_colour(g, txgn_clamp_value(v, g, BOUNDED));
        }
}

void txgn_smear_image(const BMT_texture& source, BMT_texture& target, int reach) {
    const int width = source.width, height = source.height, span = 2 * reach + 1;
    const auto sample = [&](int x, int y) {
        const int column = wrap(x + mt_random() % span - reach, width);
        return source.pixels[std::clamp(y + mt_random() % span - reach, 0, height - 1) * width + column];
    };
    std::vector<uint32_t> row(source.width);  // for each pixel of a row: the colour of a random pixel nearby
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) row[size_t(x)] = sample(x, y);
        for (int x = 0; x < width; ++x) {
            uint32_t average = 0;
            for (int shift = 0; shift <= 16; shift += 8) {
                uint32_t sum = 0;
                for (int i = x - reach; i <= x + reach; ++i)
                    sum += row[size_t(wrap(i, width))] >> shift & 255;
                average |= sum / uint32_t(span) << shift;
            }
            // The average is smooth. Mixing in a random pixel makes the image grainy.
            target.pixels[y * width + x] = txgn_mix_colours(average, sample(x, y), 0.75);
        }
    }
}

void txgn_blend_row_ends(BMT_texture& image, double share) {
    const int width = image.width, count = std::min(int(width * share), width / 2);
    for (uint32_t* row = image.pixels; row < image.pixels + width * image.height; row += width)
        for (int i = 0; i < count; ++i) {
            const uint32_t left = row[i], right = row[width - 1 - i];
            const double other = 0.5 * (count - i) / count;
            row[i] = txgn_mix_colours(left, right, other);
            row[width - 1 - i] = txgn_mix_colours(right, left, other);
        }
}
