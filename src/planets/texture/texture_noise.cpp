// texture_noise.cpp: computes the noise of textures and of the ground.
//
// Compiled with -O3, because computing noise takes most of the time when the player enters a star system.
#include "planets/texture/texture_noise.h"

#include <algorithm>
#include <cmath>

#include "base/maths.h"
#include "base/memory.h"
#include "planets/texture/texture_four_local.h"
#include "planets/texture/texture_noise_local.h"

// Greatest coordinate at which noise can be read. Larger floats are always whole numbers, so they can't lie
// between two lattice points.
constexpr float LARGEST_COORDINATE = 8'388'607;

// The results of smoothed() for STEPS + 1 positions from 0 to 1
static float* smoothing;
constexpr int STEPS = 180'000;

// Makes the noise change smoothly from one lattice point to the next. `position` is 0 at the first point and
// 1 at the second. Returns how much the second point counts.
static inline float smoothed(float position) {
    return smoothing[int(position * STEPS)];
}

void txpe_init() {
    if (smoothing) return;
    smoothing = in_malloc_array<float>(STEPS + 1, "Noise Smoothing");
    for (int i = 0; i <= STEPS; ++i) smoothing[i] = float((1 - cos(i * MT_PI / STEPS)) / 2);
}

float txgn_voronoi_hash(uint32_t n, uint32_t seed) {
    uint32_t m = n + seed;
    // This formula only mixes the bits. But all known worlds depend on it.
    m ^= m << 13;
    m = m * (m * m * 15'731u + 789'221u) + 1'376'312'589u;
    return float(1 - (m & 0x7fff'ffff) / 1'073'741'824.0);
}

static float keep_in_lattice(float coordinate) {
    const float c = coordinate > 0 ? coordinate : 0;
    return c < LARGEST_COORDINATE ? c : LARGEST_COORDINATE;
}

static float mix(float a, float b, float share) {
    return a + share * (b - a);
}

// ---- noise in three dimensions

// In the table, neighbours along x stand side by side. The next point along y is ALONG_Y entries further on,
// and the next along z ALONG_Z entries.
constexpr int ALONG_Y = 32, ALONG_Z = 32 * 32, POINTS = 32 * 32 * 32;

void txpe_fill_noise_table(TXT_noise_table& table, uint32_t seed) {
    for (uint32_t i = 0; i < POINTS; ++i) table.points[i][0] = txgn_voronoi_hash(i, seed);
    for (int i = 0; i < POINTS; ++i) {
        table.points[i][1] = table.points[(i + ALONG_Y) % POINTS][0];
        table.points[i][2] = table.points[(i + ALONG_Z) % POINTS][0];
        table.points[i][3] = table.points[(i + ALONG_Y + ALONG_Z) % POINTS][0];
    }
    std::copy_n(table.points[0], 4, table.points[POINTS]);
}

static uint32_t det_cell(int ix, int iy, int iz) {
    return (uint32_t(ix) + ALONG_Y * uint32_t(iy) + ALONG_Z * uint32_t(iz)) & (POINTS - 1);
}

// Returns one octave of the noise. Blends the values at the eight corners of the lattice cell in which the
// point lies: first along x, then along y, then along z.
static float txpe_table_noise_3d(float x, float y, float z, const TXT_generator& g,
                                 const TXT_noise_table& table) {
    x = keep_in_lattice(x);
    y = keep_in_lattice(y);
    z = keep_in_lattice(z);
    // The cell, and where the point lies in it, from 0 to 1
    const int ix = int(x), iy = int(y), iz = int(z);
    float tx = x - float(ix), ty = y - float(iy), tz = z - float(iz);
    if (g.cosine) {
        tx = smoothed(tx);
        ty = smoothed(ty);
        tz = smoothed(tz);
    }
    // The values of four corners of the cell, in the order of TXT_noise_table::points
    const float* here = table.points[det_cell(ix, iy, iz)];
    const float* next = here + 4;  // the same four corners, one step further along x
    const float front = mix(mix(here[0], next[0], tx), mix(here[1], next[1], tx), ty);
    const float back = mix(mix(here[2], next[2], tx), mix(here[3], next[3], tx), ty);
    return mix(front, back, tz);
}

// Turns the sum of the octaves into the finished noise.
static float finish(float s, const TXT_generator& g, bool bounded) {
    return txgn_clamp_value(txgn_fold_lines(s, g), g, bounded);
}

float txgn_det_fractal_noise(float x, float y, float z, float start, const TXT_generator& g,
                             const TXT_noise_table& table) {
    float sum = start, f = g.working_frequency, amplitude = g.amplitude;
    for (uint32_t i = 0; i < g.octaves; ++i) {
        sum += amplitude * txpe_table_noise_3d(x * f, y * f, z * f, g, table);
        f *= g.lacunarity;
        amplitude *= g.persistence;
    }
    return finish(sum, g, !g.raw_output);
}

// ---- noise in three dimensions for a whole row of points

// To be fast, these functions handle a row in blocks of 256 points, and compute four points of a block at a
// time. The operations and their order are those of txgn_det_fractal_noise, so that the results agree
// exactly.

constexpr int BLOCK = 256;  // points that are computed together: so few that their data stays in the cache

// Finds out where coordinates lie in the lattice. Writes the number of the lattice point before each
// coordinate to `points`, and the distance from this point, 0 to 1, to `shares`. `f` is the number of lattice
// points per unit. `count` must be a multiple of four.
static void locate(const float* coordinates, int count, float f, bool smooth, int* points, float* shares) {
    constexpr Four LEAST = {}, MOST = LEAST + LARGEST_COORDINATE;
    for (int i = 0; i < count; i += 4) {
        Four c = read_four(&coordinates[i]) * f;
        c = c > LEAST ? c : LEAST;  // as keep_in_lattice does
        c = c < MOST ? c : MOST;
        const Four_ints whole = __builtin_convertvector(c, Four_ints);
        write_four(&points[i], whole);
        write_four(&shares[i], c - __builtin_convertvector(whole, Four));
    }
    if (smooth)
        for (int i = 0; i < count; ++i) shares[i] = smoothed(shares[i]);
}

// Swaps the rows and columns of a table of 4 x 4 numbers.
static inline void transpose(Four (&rows)[4]) {
    const Four p01 = __builtin_shufflevector(rows[0], rows[1], 0, 4, 1, 5);
    const Four p23 = __builtin_shufflevector(rows[2], rows[3], 0, 4, 1, 5);
    const Four q01 = __builtin_shufflevector(rows[0], rows[1], 2, 6, 3, 7);
    const Four q23 = __builtin_shufflevector(rows[2], rows[3], 2, 6, 3, 7);
    rows[0] = __builtin_shufflevector(p01, p23, 0, 1, 4, 5);
    rows[1] = __builtin_shufflevector(p01, p23, 2, 3, 6, 7);
    rows[2] = __builtin_shufflevector(q01, q23, 0, 1, 4, 5);
    rows[3] = __builtin_shufflevector(q01, q23, 2, 3, 6, 7);
}

// Returns one octave of the noise at four points. cells[k] is the lattice cell in which point k lies. The
// other arrays hold the position of each point in its cell, 0 to 1.
static inline Four blend_cells(const uint32_t* cells, const float* tx, const float* ty, const float* tz,
                               const TXT_noise_table& table) {
    // Interpolate along x between the values at the eight corners of a cell. This leaves four values for each
    // point.
    Four v[4];
    for (int k = 0; k < 4; ++k) {
        const float* corners = table.points[cells[k]];
        const Four a = read_four(corners), b = read_four(corners + 4);
        v[k] = a + tx[k] * (b - a);
    }
    // Before, v[k] holds the four values of point k. Afterwards, v[0] holds the first value of all four
    // points, and so on: so the next operations work on four points at a time.
    transpose(v);
    const Four share_y = read_four(ty), share_z = read_four(tz);
    const Four front = v[0] + share_y * (v[1] - v[0]), back = v[2] + share_y * (v[3] - v[2]);
    return front + share_z * (back - front);
}

// Adds one octave of the noise to the sums of BLOCK points. `level`: all points have the same y, which saves
// time.
static void add_octave(const float* x, const float* y, const float* z, bool level, float frequency,
                       float amplitude, bool smooth, const TXT_noise_table& table, float* sums) {
    float tx[BLOCK], ty[BLOCK], tz[BLOCK];  // where each point lies in its lattice cell, 0 to 1
    int ix[BLOCK], iy[BLOCK], iz[BLOCK];    // the coordinates of this cell
    locate(x, BLOCK, frequency, smooth, ix, tx);
    constexpr int LEAST_COUNT = 4;  // `locate` works on four points at a time
    locate(y, level ? LEAST_COUNT : BLOCK, frequency, smooth, iy, ty);
    locate(z, BLOCK, frequency, smooth, iz, tz);
    if (level) {
        std::fill_n(iy, BLOCK, iy[0]);
        std::fill_n(ty, BLOCK, ty[0]);
    }
    uint32_t cells[BLOCK];
    for (int i = 0; i < BLOCK; ++i) cells[i] = det_cell(ix[i], iy[i], iz[i]);
    for (int i = 0; i < BLOCK; i += 4)
        write_four(&sums[i],
                   read_four(&sums[i]) + amplitude * blend_cells(&cells[i], &tx[i], &ty[i], &tz[i], table));
}

void txgn_det_fractal_noise_row(int count, const float* x, const float* y, const float* z, float start,
                                const TXT_generator& g, const TXT_noise_table& table, float* values) {
    // True for the points of a circle of latitude
    const bool level = std::all_of(y, y + count, [y](float other) { return other == y[0]; });
    for (int first = 0; first < count; first += BLOCK) {
        // The last block is filled up with zeros.
        const int used = std::min(BLOCK, count - first);
        float bx[BLOCK] = {}, by[BLOCK] = {}, bz[BLOCK] = {}, sums[BLOCK];
        std::copy_n(x + first, used, bx);
        std::copy_n(y + first, used, by);
        std::copy_n(z + first, used, bz);
        std::fill_n(sums, BLOCK, start);
        float f = g.working_frequency, amplitude = g.amplitude;
        for (uint32_t i = 0; i < g.octaves; ++i) {
            add_octave(bx, by, bz, level, f, amplitude, g.cosine, table, sums);
            f *= g.lacunarity;
            amplitude *= g.persistence;
        }
        for (int i = 0; i < used; ++i) values[first + i] = finish(sums[i], g, !g.raw_output);
    }
}

// ---- noise for flat pictures

constexpr int POINTS_2D = 1'024;
static float points_2d[POINTS_2D];     // values of one row of the lattice; all rows use the same values
static int32_t shuffle_2d[POINTS_2D];  // how far each row is shifted, so that rows look different

void txpe_fill_noise_tables_2d(uint32_t seed) {
    for (int32_t& entry : shuffle_2d) entry = mt_random() & (POINTS_2D - 1);
    for (uint32_t i = 0; i < POINTS_2D; ++i) points_2d[i] = txgn_voronoi_hash(i, seed);
}

int txpe_det_period(const TXT_generator& g, float f) {
    const float cells = keep_in_lattice(float(g.image->width) * f);
    const int whole = int(cells);
    return cells - float(whole) > 0.5f ? whole + 1 : whole;
}

// Returns one octave of the noise: blends the values at the four corners of the lattice cell in which the
// point lies. `f` is the number of lattice cells for each pixel; only tileable pictures need it.
static float txpe_table_noise_2d(float x, float y, float f, const TXT_generator& g) {
    x = keep_in_lattice(x);
    y = keep_in_lattice(y);
    int left = int(x), top = int(y), right = left + 1, bottom = top + 1;  // the cell's edges
    float share_x = x - float(left), share_y = y - float(top);            // position in the cell, 0 to 1
    if (g.cosine) {
        share_x = smoothed(share_x);
        share_y = smoothed(share_y);
    }
    if (g.tileable) {
        const int period = txpe_det_period(g, f);
        if (period >= 1)
            for (int* i : {&left, &top, &right, &bottom}) *i %= period;
    }
    const int32_t top_shift = shuffle_2d[top % POINTS_2D], bottom_shift = shuffle_2d[bottom % POINTS_2D];
    auto point = [](int i) { return points_2d[i % POINTS_2D]; };
    return mix(mix(point(left + top_shift), point(right + top_shift), share_x),
               mix(point(left + bottom_shift), point(right + bottom_shift), share_x), share_y);
}

float txpe_det_fractal_noise_2d(float x, float y, float start, const TXT_generator& g) {
    float sum = start, f = g.working_frequency, amplitude = g.amplitude;
    for (uint32_t i = 0; i < g.octaves; ++i) {
        sum += amplitude * txpe_table_noise_2d(x * f, y * f, f, g);
        f *= g.lacunarity;
        amplitude *= g.persistence;
    }
    constexpr bool BOUNDED = true;  // flat pictures never show heights of the ground
    return finish(sum, g, BOUNDED);
}
