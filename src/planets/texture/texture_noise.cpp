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

// Noise is made from points with random values, which form a lattice. Their coordinates are whole numbers.
// Between the points, the noise blends their values.

// Greatest coordinate at which noise can be read. Larger floats are always whole numbers, so they can't lie
// between two lattice points.
constexpr float LARGEST_COORDINATE = 8'388'607;

// The results of smoothed() for STEPS + 1 positions from 0 to 1
static float* smoothing;
constexpr int STEPS = 180'000;

// Makes the noise change smoothly from one lattice point to the next. `position` is 0 at the first point and
// 1 at the second. Returns the share of the second point's value in the noise.
static inline float smoothed(float position) {
    return smoothing[int(position * STEPS)];
}

void txpe_init() {
    if (smoothing) return;
    smoothing = in_malloc_array<float>(STEPS + 1, "Noise Smoothing");
    for (int i = 0; i <= STEPS; ++i) smoothing[i] = float((1 - cos(i * MT_PI / STEPS)) / 2);
}

// Returns a number from -1 to 1 that looks random, but is always the same for the same n and seed.
float txgn_voronoi_hash(uint32_t n, uint32_t seed) {
    uint32_t m = n + seed;
    m ^= m << 13;
    m = m * (m * m * 15'731u + 789'221u) + 1'376'312'589u;
    return float(1 - (m & 0x7fff'ffff) / 1'073'741'824.0);
}

// Limits a coordinate to the range from 0 to LARGEST_COORDINATE.
static float keep_in_lattice(float coordinate) {
    const float c = coordinate > 0 ? coordinate : 0;
    return c < LARGEST_COORDINATE ? c : LARGEST_COORDINATE;
}

static float mix(float a, float b, float share) {
    return a + share * (b - a);
}

// ---- noise in three dimensions

// The lattice has 32 points along each axis. In the table, neighbours along x stand side by side. The next
// point along y is ALONG_Y entries further on, and the next along z ALONG_Z entries.
constexpr int ALONG_Y = 32, ALONG_Z = 32 * 32, POINTS = 32 * 32 * 32;

// Fills a table with random values for the lattice points. The entry of each point also has copies of the
// values of three neighbours: the next point along y, the next along z, and the next along both.
void txpe_fill_noise_table(TXT_noise_table& table, uint32_t seed) {
    for (uint32_t i = 0; i < POINTS; ++i) table.points[i][0] = txgn_voronoi_hash(i, seed);
    for (int i = 0; i < POINTS; ++i) {
        table.points[i][1] = table.points[(i + ALONG_Y) % POINTS][0];
        table.points[i][2] = table.points[(i + ALONG_Z) % POINTS][0];
        table.points[i][3] = table.points[(i + ALONG_Y + ALONG_Z) % POINTS][0];
    }
    std::copy_n(table.points[0], 4, table.points[POINTS]);
}

// Returns the entry of the noise table for a lattice cell.
static uint32_t det_cell(int ix, int iy, int iz) {
    return (uint32_t(ix) + ALONG_Y * uint32_t(iy) + ALONG_Z * uint32_t(iz)) & (POINTS - 1);
}

// Returns one octave of the noise at a point in space. Blends the values at the eight corners of the lattice
// cell in which the point lies: first along x, then along y, then along z.
static float txpe_table_noise_3d(float x, float y, float z, const TXT_generator& g,
                                 const TXT_noise_table& table) {
    x = keep_in_lattice(x);
    y = keep_in_lattice(y);
    z = keep_in_lattice(z);
    // The lattice cell in which the point lies, and where the point lies in this cell, from 0 to 1
    const int ix = int(x), iy = int(y), iz = int(z);
    float tx = x - float(ix), ty = y - float(iy), tz = z - float(iz);
    if (g.cosine) {  // change smoothly from point to point, not in straight lines
        tx = smoothed(tx);
        ty = smoothed(ty);
        tz = smoothed(tz);
    }
    // The values of four corners of the cell. here[0] is the corner with the smallest x, y and z. here[1]
    // lies one step further along y, here[2] along z, and here[3] along both.
    const float* here = table.points[det_cell(ix, iy, iz)];
    const float* next = here + 4;  // the same four corners, one step further along x
    const float front = mix(mix(here[0], next[0], tx), mix(here[1], next[1], tx), ty);
    const float back = mix(mix(here[2], next[2], tx), mix(here[3], next[3], tx), ty);
    return mix(front, back, tz);
}

// Turns the sum of the octaves into the finished noise: makes lines along the latitudes and brings the result
// into the range from 0 to 1, if the generator's settings ask for it. If `bounded` is false, values above 1
// stay above 1.
static float finish(float s, const TXT_generator& g, bool bounded) {
    return txgn_clamp_value(txgn_fold_lines(s, g), g, bounded);
}

// Returns the noise at a point in space: the sum of `start` and all octaves, changed as the generator's
// settings say.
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

// Finds out where coordinates lie in the noise's lattice: writes the number of the lattice point before each
// coordinate to `points`, and the distance from this point, 0 to 1, to `shares`. `f` is the number of lattice
// points per unit. `count` must be a multiple of four.
static void locate(const float* coordinates, int count, float f, bool smooth, int* points, float* shares) {
    constexpr Four LEAST = {}, MOST = LEAST + LARGEST_COORDINATE;
    for (int i = 0; i < count; i += 4) {
        Four c = read_four(&coordinates[i]) * f;
        c = c > LEAST ? c : LEAST;  // limit all four coordinates to the range from 0 to LARGEST_COORDINATE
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
    // A cell has random values at its eight corners. Interpolate between these values along x. This leaves
    // four values for each point.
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

// Adds one octave of the noise to the sums of a block of points (BLOCK). `frequency` is the number of lattice
// cells per unit. `level`: all points have the same y, which saves time. `smooth`: the noise follows curves
// between the lattice points, not straight lines.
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

// Writes the noise (smooth random values) at each point of a row to `values`. The noise is the sum of `start`
// and several octaves, each finer and weaker than the octave before. To be fast, computes BLOCK points at a
// time.
void txgn_det_fractal_noise_row(int count, const float* x, const float* y, const float* z, float start,
                                const TXT_generator& g, const TXT_noise_table& table, float* values) {
    // Points on a circle of latitude all have the same y. add_octave is faster then.
    const bool level = std::all_of(y, y + count, [y](float other) { return other == y[0]; });
    for (int first = 0; first < count; first += BLOCK) {
        // Copy the coordinates of the next points. The last block is filled up with zeros.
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

// Returns how many cells of the noise's lattice lie across the image, rounded to a whole number. `f` is the
// number of cells for each pixel.
int txpe_det_period(const TXT_generator& g, float f) {
    const float cells = keep_in_lattice(float(g.image->width) * f);
    const int whole = int(cells);
    return cells - float(whole) > 0.5f ? whole + 1 : whole;
}

// Returns one octave of the noise for flat pictures: blends the values at the four corners of the lattice
// cell in which the point (x, y) lies. In tileable pictures, the lattice repeats at the opposite edge. Only
// then `f` is needed, the number of lattice cells for each pixel.
static float txpe_table_noise_2d(float x, float y, float f, const TXT_generator& g) {
    x = keep_in_lattice(x);
    y = keep_in_lattice(y);
    int left = int(x), top = int(y), right = left + 1, bottom = top + 1;  // the cell's edges
    float share_x = x - float(left), share_y = y - float(top);            // position in the cell, 0 to 1
    if (g.cosine) {  // change smoothly from point to point, not in straight lines
        share_x = smoothed(share_x);
        share_y = smoothed(share_y);
    }
    if (g.tileable) {
        const int period = txpe_det_period(g, f);
        if (period >= 1)
            for (int* i : {&left, &top, &right, &bottom}) *i %= period;
    }
    // All rows of the lattice have the same random values, but each row is shifted by another distance, so
    // that the rows look different.
    const int32_t top_shift = shuffle_2d[top % POINTS_2D], bottom_shift = shuffle_2d[bottom % POINTS_2D];
    auto point = [](int i) { return points_2d[i % POINTS_2D]; };
    return mix(mix(point(left + top_shift), point(right + top_shift), share_x),
               mix(point(left + bottom_shift), point(right + bottom_shift), share_x), share_y);
}

// Returns the noise at a point of a flat picture: `start` plus the sum of the generator's octaves, brought
// into the range from 0 to 1 in the way that the generator's settings say.
float txpe_det_fractal_noise_2d(float x, float y, float start, const TXT_generator& g) {
    float sum = start, f = g.working_frequency, amplitude = g.amplitude;
    for (uint32_t i = 0; i < g.octaves; ++i) {
        sum += amplitude * txpe_table_noise_2d(x * f, y * f, f, g);
        f *= g.lacunarity;
        amplitude *= g.persistence;
    }
    constexpr bool BOUNDED = true;  // true: values above 1 become 1 (if `g` asks for the range from 0 to 1)
    return finish(sum, g, BOUNDED);
}
