// texture_voronoi.cpp: computes Voronoi cells. These are the areas around random points: each pixel belongs
// to the point that is nearest to it.
//
// Each cell of a lattice (a regular grid) has one random point, which lies at most the width of a lattice
// cell away from the cell's corner along each axis. Neighbouring pixels mostly lie in the same lattice cell,
// so the points around this cell are kept for the next call.
//
// Compiled with -O3, because computing cells takes much of the time when the player enters a star system.
#include <algorithm>
#include <cmath>

#include "planets/texture/texture_four_local.h"
#include "planets/texture/texture_noise_local.h"

// The point nearest to a pixel can belong to a lattice cell up to REACH cells away, because points lie up to
// one cell from their corner. So the code looks at SIDE cells along each axis.
constexpr int REACH = 2, SIDE = 2 * REACH + 1;
constexpr float FARTHEST = 100'000'000;  // greater than any distance between a pixel and a point

// Room for SIDE^3 points, rounded up to a multiple of 4 for find_two_smallest
constexpr int ROOM = 128;

namespace {
// The random points around a pixel. Unused entries hold a point so far away that it is never the nearest.
struct Points {
    float x[ROOM], y[ROOM], z[ROOM];
    Points() { std::fill_n(x, ROOM, 2 * FARTHEST), std::fill_n(y, ROOM, 0), std::fill_n(z, ROOM, 0); }
};
}  // namespace

// Computes the square of each random point's distance from a position. But with `manhattan`, computes the sum
// of the distances along the axes, not squared.
static inline void det_squares(const Points& points, float x, float y, float z, bool manhattan,
                               float squares[ROOM]) {
    if (manhattan)
        for (int i = 0; i < ROOM; ++i)
            squares[i] = fabsf(points.x[i] - x) + fabsf(points.y[i] - y) + fabsf(points.z[i] - z);
    else
        for (int i = 0; i < ROOM; ++i) {
            const float dx = points.x[i] - x, dy = points.y[i] - y, dz = points.z[i] - z;
            squares[i] = dx * dx + dy * dy + dz * dz;
        }
}

// Only best[0] and best[1] are results. The rest is needed for sorting.
static inline void find_two_smallest(const float numbers[ROOM], float best[8]) {
    // To save time, do four searches side by side, each through a quarter of the numbers.
    Four smallest = {FARTHEST, FARTHEST, FARTHEST, FARTHEST}, second = smallest;
    for (int i = 0; i < ROOM; i += 4) {
        const Four next = read_four(&numbers[i]), larger = next > smallest ? next : smallest;
        second = larger < second ? larger : second;
        smallest = next < smallest ? next : smallest;
    }
    // Each of the four searches has found two numbers.
    write_four(best, smallest);
    write_four(best + 4, second);
    std::partial_sort(best, best + 2, best + 8);
}

// Returns the distance from a position to the nearest of the random points, or with dual_distance, how much
// farther away the second nearest point is. Writes the index of the nearest point to `nearest`, unless that
// is null.
static float det_nearest(const Points& points, float x, float y, float z, const TXT_generator& g,
                         int* nearest) {
    float squares[ROOM];
    float best[8];
    det_squares(points, x, y, z, g.manhattan, squares);
    find_two_smallest(squares, best);
    // Returns the index of the point with this number in `squares`, or the last index if there is none.
    auto find_point_at = [&](float square) {
        return int(std::find(squares, squares + ROOM - 1, square) - squares);
    };
    // Converts a number from `squares` into the kind of distance that the generator uses.
    auto det_distance = [&](float square) {
        if (g.manhattan) return square;
        if (!g.chebyshev) return sqrtf(square);
        const int i = find_point_at(square);
        return std::max({fabsf(points.x[i] - x), fabsf(points.y[i] - y), fabsf(points.z[i] - z)});
    };
    if (nearest) *nearest = find_point_at(best[0]);
    const float distance = det_distance(best[0]);
    return g.dual_distance ? det_distance(best[1]) - distance : distance;
}

namespace {
// All values that decide the random points around a pixel of a flat picture
struct Flat_cell {
    int x, y;    // lattice cell in which the pixel lies
    int period;  // in a tileable picture, the lattice repeats after this many cells; otherwise 0
    uint32_t seed;
    float jitter;  // how far points are moved at random, in cells
    bool operator==(const Flat_cell&) const = default;
};
}  // namespace

// `brightness` is that of the Voronoi cell around each point. It depends on the lattice cell in which the
// point lies.
static void find_flat_points(const Flat_cell& cell, Points& points, float brightness[SIDE * SIDE]) {
    // In a tileable picture, the cells beyond one edge are those at the opposite edge.
    const auto wrap = [period = cell.period](int k) {
        return period < 1 ? k : k < 0 ? k + period : k >= period ? k - period : k;
    };
    int i = 0;
    for (int cx = cell.x - REACH; cx <= cell.x + REACH; ++cx)
        for (int cy = cell.y - REACH; cy <= cell.y + REACH; ++cy, ++i) {
            const int kx = wrap(cx), ky = wrap(cy);
            // Random numbers from -1 to 1: below 0, the point lies in a neighbouring cell.
            const float px = txgn_voronoi_hash_2d(kx, ky, cell.seed),
                        py = txgn_voronoi_hash_2d(kx, ky, cell.seed + 1);
            points.x[i] = float(cx) + px;
            points.y[i] = float(cy) + py;
            brightness[i] = txgn_voronoi_hash_2d(int(float(kx) + px), int(float(ky) + py), cell.seed);
            if (cell.jitter > 0) {
                points.x[i] += txgn_voronoi_hash_2d(kx, ky, cell.seed + 2) * cell.jitter;
                points.y[i] += txgn_voronoi_hash_2d(kx, ky, cell.seed + 3) * cell.jitter;
            }
        }
}

float txgn_voronoi_2d(uint32_t row, uint32_t column, const TXT_generator& g) {
    static Flat_cell kept_for = {-1, -1, -1, 0, 0};
    static Points points;
    static float brightness[SIDE * SIDE];

    const float f = g.working_frequency, x = float(row) * f, y = float(column) * f;
    const int period = g.tileable ? txpe_det_period(g, f) : 0;
    const Flat_cell cell = {int(x), int(y), period, g.seed, g.voronoi_jitter};
    if (!(cell == kept_for)) {
        kept_for = cell;
        find_flat_points(cell, points, brightness);
    }
    if (g.voronoi_amplitude == 0) return det_nearest(points, x, y, 0, g, nullptr);
    int nearest;
    const float value = det_nearest(points, x, y, 0, g, &nearest);
    return value + brightness[nearest] * g.voronoi_amplitude;
}

namespace {
// The random point (x, y, z) of the lattice cell (kx, ky, kz)
struct Remembered_point {
    int kx = -1'000, ky = 0, kz = 0;
    uint32_t seed = 0;
    float x = 0, y = 0, z = 0;
};
}  // namespace

// Returns the random point of a lattice cell. Keeps points in a table, because the next row of the picture
// needs mostly the same points again.
static const Remembered_point& find_point(int kx, int ky, int kz, uint32_t seed) {
    constexpr uint32_t REMEMBERED = 1 << 14;
    static Remembered_point points[REMEMBERED];
    // The factors have no meaning: they only spread the cells over the table.
    Remembered_point& p = points[uint32_t(kx * 7 + ky * 331 + kz * 2'503) % REMEMBERED];
    if (p.kx != kx || p.ky != ky || p.kz != kz || p.seed != seed)
        p = {kx,
             ky,
             kz,
             seed,
             float(kx) + txgn_voronoi_hash_3d(kx, ky, kz, seed),
             float(ky) + txgn_voronoi_hash_3d(kx, ky, kz, seed + 1),
             float(kz) + txgn_voronoi_hash_3d(kx, ky, kz, seed + 2)};
    return p;
}

namespace {
struct Cell {  // a lattice cell in space
    int x, y, z;
    uint32_t seed;
    bool operator==(const Cell&) const = default;
};
}  // namespace

static void find_points(const Cell& cell, Points& points) {
    int i = 0;
    for (int kx = cell.x - REACH; kx <= cell.x + REACH; ++kx)
        for (int ky = cell.y - REACH; ky <= cell.y + REACH; ++ky)
            for (int kz = cell.z - REACH; kz <= cell.z + REACH; ++kz, ++i) {
                const Remembered_point& p = find_point(kx, ky, kz, cell.seed);
                points.x[i] = p.x;
                points.y[i] = p.y;
                points.z[i] = p.z;
            }
}

float txgn_voronoi_3d(uint32_t pixel_x, uint32_t pixel_y, uint32_t pixel_z, const TXT_generator& g) {
    static Cell kept_for = {-1, -1, -1, 0};
    static Points points;

    // For a sphere, voronoi_frequency and working_frequency are the same.
    const float f = g.voronoi_frequency, x = float(pixel_x) * f, y = float(pixel_y) * f,
                z = float(pixel_z) * f;
    const Cell cell = {int(x), int(y), int(z), g.seed};
    if (!(cell == kept_for)) {
        kept_for = cell;
        find_points(cell, points);
    }
    if (g.voronoi_amplitude == 0) return det_nearest(points, x, y, z, g, nullptr);
    int nearest;
    const float value = det_nearest(points, x, y, z, g, &nearest);
    return value + txgn_voronoi_hash_3d(int(points.x[nearest]), int(points.y[nearest]),
                                        int(points.z[nearest]), g.seed) *
                       g.voronoi_amplitude;
}
