// Voronoi cells. Each lattice cell has one point, at most a cell away from its corner, and the two nearest
// are looked for up to two cells away. Neighbouring pixels mostly lie in the same lattice cell, so the points
// around it are kept for the next call.
#include <algorithm>
#include <cmath>

#include "planets/texture_noise.h"

constexpr int REACH = 2, SIDE = 2 * REACH + 1;
constexpr float FARTHEST = 100'000'000;

static float hash_2d(int x, int y, uint32_t seed) {
    return txgn_voronoi_hash(uint32_t(x) + 8'997'587u * uint32_t(y), seed);
}
static float hash_3d(int x, int y, int z, uint32_t seed) {
    return txgn_voronoi_hash(uint32_t(x) + 89'213u * uint32_t(y) + 8'997'587u * uint32_t(z), seed);
}

struct Scattered_point {
    float x, y, z;
    float shift_x, shift_y;  // on pictures that wrap: where it is seen from, a picture's width away
    float push_x, push_y;    // its distance is that of a point pushed aside
};

struct Offset {
    float x, y, z;
};

static float det_distance(const Offset& d, const TXT_generator& g) {
    const float x = fabsf(d.x), y = fabsf(d.y), z = fabsf(d.z);
    if (g.manhattan) return x + y + z;
    if (g.chebyshev) return std::max({x, y, z});
    return sqrtf(x * x + y * y + z * z);
}

// The distance to the nearest point, or how much nearer it is than the second.
static float det_nearest(const Scattered_point* points, int count, float x, float y, float z,
                         const TXT_generator& g, const Scattered_point*& nearest) {
    float rank1 = FARTHEST, rank2 = FARTHEST;
    Offset offset1 = {}, offset2 = {};
    nearest = points;
    for (const Scattered_point* p = points; p < points + count; ++p) {
        const Offset d = {p->x - (x + p->shift_x) + p->push_x, p->y - (y + p->shift_y) + p->push_y, p->z - z};
        const float rank =
            g.manhattan ? fabsf(d.x) + fabsf(d.y) + fabsf(d.z) : d.x * d.x + d.y * d.y + d.z * d.z;
        if (rank < rank1) {
            rank2 = rank1;
            offset2 = offset1;
            rank1 = rank;
            offset1 = d;
            nearest = p;
        } else if (rank < rank2) {
            rank2 = rank;
            offset2 = d;
        }
    }
    const float distance = det_distance(offset1, g);
    return g.dual_distance ? det_distance(offset2, g) - distance : distance;
}

float txgn_voronoi_2d(uint32_t row, uint32_t column, const TXT_generator& g) {
    struct Key {
        int x, y, period;
        uint32_t seed;
        float jitter;
        bool operator==(const Key&) const = default;
    };
    static Key kept_for = {-1, -1, -1, 0, 0};
    static Scattered_point points[SIDE * SIDE];

    const float f = g.working_frequency, x = float(row) * f, y = float(column) * f;
    const int period = g.tileable ? txpe_det_period(g, f) : 0;
    const Key key = {int(x), int(y), period, g.seed, g.voronoi_jitter};
    if (!(key == kept_for)) {
        kept_for = key;
        auto wrap = [period](int k) { return period < 1 ? 0 : k < 0 ? period : k >= period ? -period : 0; };
        Scattered_point* p = points;
        for (int cx = key.x - REACH; cx <= key.x + REACH; ++cx)
            for (int cy = key.y - REACH; cy <= key.y + REACH; ++cy, ++p) {
                const int shift_x = wrap(cx), shift_y = wrap(cy), kx = cx + shift_x, ky = cy + shift_y;
                *p = {float(kx) + hash_2d(kx, ky, g.seed),
                      float(ky) + hash_2d(kx, ky, g.seed + 1),
                      0,
                      float(shift_x),
                      float(shift_y),
                      0,
                      0};
                if (g.voronoi_jitter > 0) {
                    p->push_x = hash_2d(kx, ky, g.seed + 2) * g.voronoi_jitter;
                    p->push_y = hash_2d(kx, ky, g.seed + 3) * g.voronoi_jitter;
                }
            }
    }
    const Scattered_point* nearest;
    const float value = det_nearest(points, SIDE * SIDE, x, y, 0, g, nearest);
    return value + hash_2d(int(nearest->x), int(nearest->y), g.seed) * g.voronoi_amplitude;
}

float txgn_voronoi_3d(uint32_t a, uint32_t b, uint32_t c, const TXT_generator& g) {
    struct Key {
        int x, y, z;
        uint32_t seed;
        bool operator==(const Key&) const = default;
    };
    static Key kept_for = {-1, -1, -1, 0};
    static Scattered_point points[SIDE * SIDE * SIDE];

    const float f = g.voronoi_frequency, x = float(a) * f, y = float(b) * f, z = float(c) * f;
    const Key key = {int(x), int(y), int(z), g.seed};
    if (!(key == kept_for)) {
        kept_for = key;
        Scattered_point* p = points;
        for (int kx = key.x - REACH; kx <= key.x + REACH; ++kx)
            for (int ky = key.y - REACH; ky <= key.y + REACH; ++ky)
                for (int kz = key.z - REACH; kz <= key.z + REACH; ++kz, ++p)
                    *p = {float(kx) + hash_3d(kx, ky, kz, g.seed),
                          float(ky) + hash_3d(kx, ky, kz, g.seed + 1),
                          float(kz) + hash_3d(kx, ky, kz, g.seed + 2),
                          0,
                          0,
                          0,
                          0};
    }
    const Scattered_point* nearest;
    const float value = det_nearest(points, SIDE * SIDE * SIDE, x, y, z, g, nearest);
    return value + hash_3d(int(nearest->x), int(nearest->y), int(nearest->z), g.seed) * g.voronoi_amplitude;
}
