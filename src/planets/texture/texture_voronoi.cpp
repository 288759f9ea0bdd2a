// texture_voronoi.cpp: computes Voronoi cells. These are the areas around random points: each pixel belongs
// to the point that is nearest to it.
//
// Each cell of a lattice (a regular grid) has one random point, at most the width of a lattice cell away from
// its corner. To find the points nearest to a pixel, the code looks at lattice cells up to two cells away.
// Neighbouring pixels mostly lie in the same lattice cell, so the points around this cell are kept for the
// next call.
//
// Compiled with -O3, because computing cells takes much of the time when the player enters a star system.
#include <algorithm>
#include <cmath>

#include "planets/texture/texture_four_local.h"
#include "planets/texture/texture_noise_local.h"

// The code looks at lattice cells up to REACH cells away from a pixel: SIDE cells along each axis.
constexpr int REACH = 2, SIDE = 2 * REACH + 1;
constexpr float FARTHEST = 100'000'000;  // greater than any distance between a pixel and a point

// Room for the random points in all cells around a pixel: SIDE^3 = 125, rounded up to a multiple of 4
constexpr int ROOM = 128;

namespace {
// The random points around a pixel. Unused entries hold a point so far away that it is never the nearest.
struct Points {
    float x[ROOM], y[ROOM], z[ROOM];
    Points() { std::fill_n(x, ROOM, 2 * FARTHEST), std::fill_n(y, ROOM, 0), std::fill_n(z, ROOM, 0); }
};
}  // namespace

// Returns the distance from a position to the nearest of the random points. With dual_distance, returns how
// much nearer this point is than the second nearest. Writes the index of the nearest point to `nearest`,
// unless that is null.
static float det_nearest(const Points& points, float x, float y, float z, const TXT_generator& g,
                         int* nearest) {
    // The nearest point is the one with the smallest rank. Ranks grow with the distance, but are faster to
    // compute: the sum of the distances along the axes (`manhattan`), or the square of the distance.
    float ranks[ROOM];
    if (g.manhattan)
        for (int i = 0; i < ROOM; ++i)
            ranks[i] = fabsf(points.x[i] - x) + fabsf(points.y[i] - y) + fabsf(points.z[i] - z);
    else
        for (int i = 0; i < ROOM; ++i) {
            const float dx = points.x[i] - x, dy = points.y[i] - y, dz = points.z[i] - z;
            ranks[i] = dx * dx + dy * dy + dz * dz;
        }
    // Find the two smallest ranks: first the two smallest in each of four groups, then the two smallest of
    // these eight.
    Four smallest = {FARTHEST, FARTHEST, FARTHEST, FARTHEST}, second = smallest;
    for (int i = 0; i < ROOM; i += 4) {
        const Four rank = read_four(&ranks[i]), larger = rank > smallest ? rank : smallest;
        second = larger < second ? larger : second;
        smallest = rank < smallest ? rank : smallest;
    }
    float best[8];
    write_four(best, smallest);
    write_four(best + 4, second);
    std::partial_sort(best, best + 2, best + 8);

    auto find = [&](float rank) { return int(std::find(ranks, ranks + ROOM - 1, rank) - ranks); };
    auto det_distance = [&](float rank) {
        if (g.manhattan) return rank;
        if (!g.chebyshev) return sqrtf(rank);
        const int i = find(rank);
        return std::max({fabsf(points.x[i] - x), fabsf(points.y[i] - y), fabsf(points.z[i] - z)});
    };
    if (nearest) *nearest = find(best[0]);
    const float distance = det_distance(best[0]);
    return g.dual_distance ? det_distance(best[1]) - distance : distance;
}

// Returns the value of a pixel in a flat picture of Voronoi cells: the distance to the nearest random point,
// plus the random brightness of this point's cell.
float txgn_voronoi_2d(uint32_t row, uint32_t column, const TXT_generator& g) {
    // Keep the random points near this pixel for the next call, because the next pixel mostly needs the same
    // points. Compute them again only when one of these values has changed.
    struct Key {
        int x, y, period;
        uint32_t seed;
        float jitter;
        bool operator==(const Key&) const = default;
    };
    static Key kept_for = {-1, -1, -1, 0, 0};
    static Points points;
    static float brightness[SIDE * SIDE];  // random brightness of the cell around each point

    const float f = g.working_frequency, x = float(row) * f, y = float(column) * f;
    const int period = g.tileable ? txpe_det_period(g, f) : 0;
    const Key key = {int(x), int(y), period, g.seed, g.voronoi_jitter};
    if (!(key == kept_for)) {
        kept_for = key;
        // In a tileable picture, the cells beyond one edge are those at the opposite edge (`period` cells
        // away).
        auto wrap = [period](int k) {
            return period < 1 ? k : k < 0 ? k + period : k >= period ? k - period : k;
        };
        int i = 0;
        for (int cx = key.x - REACH; cx <= key.x + REACH; ++cx)
            for (int cy = key.y - REACH; cy <= key.y + REACH; ++cy, ++i) {
                const int kx = wrap(cx), ky = wrap(cy);
                const float px = txgn_voronoi_hash_2d(kx, ky, g.seed),
                            py = txgn_voronoi_hash_2d(kx, ky, g.seed + 1);
                points.x[i] = float(cx) + px;
                points.y[i] = float(cy) + py;
                brightness[i] = txgn_voronoi_hash_2d(int(float(kx) + px), int(float(ky) + py), g.seed);
                if (g.voronoi_jitter > 0) {
                    points.x[i] += txgn_voronoi_hash_2d(kx, ky, g.seed + 2) * g.voronoi_jitter;
                    points.y[i] += txgn_voronoi_hash_2d(kx, ky, g.seed + 3) * g.voronoi_jitter;
                }
            }
    }
    if (g.voronoi_amplitude == 0) return det_nearest(points, x, y, 0, g, nullptr);
    int nearest;
    const float value = det_nearest(points, x, y, 0, g, &nearest);
    return value + brightness[nearest] * g.voronoi_amplitude;
}

namespace {
// The random point of one lattice cell. Such points are kept in a table, because the next row of the picture
// needs mostly the same points again. kx, ky and kz are the coordinates of the cell; x, y and z are the
// coordinates of the point.
struct Remembered_point {
    int kx = -1'000, ky = 0, kz = 0;
    uint32_t seed = 0;
    float x = 0, y = 0, z = 0;
};
}  // namespace

// Returns the random point of a lattice cell. (Voronoi cells are made from these points, one for each cell of
// a lattice.) Points that were computed before are kept in a table. If the table doesn't have the point,
// computes it and stores it in place of another point.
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

// Returns the value of Voronoi cells at a point in space, whose coordinates are in pixels: the distance to
// the nearest random point, plus the random brightness of this point's cell.
float txgn_voronoi_3d(uint32_t pixel_x, uint32_t pixel_y, uint32_t pixel_z, const TXT_generator& g) {
    // Keep the random points near this pixel for the next call, because the next pixel mostly needs the same
    // points. Compute them again only when one of these values has changed.
    struct Key {
        int x, y, z;
        uint32_t seed;
        bool operator==(const Key&) const = default;
    };
    static Key kept_for = {-1, -1, -1, 0};
    static Points points;

    // The point's position, measured in cells of the lattice
    const float f = g.voronoi_frequency, x = float(pixel_x) * f, y = float(pixel_y) * f,
                z = float(pixel_z) * f;
    const Key key = {int(x), int(y), int(z), g.seed};
    if (!(key == kept_for)) {
        kept_for = key;
        // Find the random points of all cells up to REACH cells away.
        int i = 0;
        for (int kx = key.x - REACH; kx <= key.x + REACH; ++kx)
            for (int ky = key.y - REACH; ky <= key.y + REACH; ++ky)
                for (int kz = key.z - REACH; kz <= key.z + REACH; ++kz, ++i) {
                    const Remembered_point& p = find_point(kx, ky, kz, g.seed);
                    points.x[i] = p.x;
                    points.y[i] = p.y;
                    points.z[i] = p.z;
                }
    }
    if (g.voronoi_amplitude == 0) return det_nearest(points, x, y, z, g, nullptr);
    // The cells differ in brightness: add the random brightness of the nearest point's cell.
    int nearest;
    const float value = det_nearest(points, x, y, z, g, &nearest);
    return value + txgn_voronoi_hash_3d(int(points.x[nearest]), int(points.y[nearest]),
                                        int(points.z[nearest]), g.seed) *
                       g.voronoi_amplitude;
}
