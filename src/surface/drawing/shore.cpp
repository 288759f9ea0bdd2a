#include "surface/drawing/shore.h"

#include <algorithm>
#include <cmath>

#include "surface/fractal.h"

float fr_det_water_reach(float depth) {  // as in water_vs
    constexpr float HALF = 12;           // the depth at which it is a half
    depth = std::max(depth, 0.0f);
    return depth / (depth + HALF);
}

static double det_wave(double turns) {
    const double x = 2 * (turns - floor(turns)) - 1;
    return 4 * x * (1 - fabs(x));
}

static double det_shore_line(const MTT_vector& place) {
    const double scale = 160 / double(fr_planet->radius);
    double x = scale * place.x, y = scale * place.y, z = scale * place.z, sum = 0, share = 0.5;
    for (int i = 0; i < 3; ++i, share /= 2) {
        const double a = 2.1 * y, b = 2.1 * (0.6 * z - 0.8 * x), c = 2.1 * (0.6 * x + 0.8 * z);
        x = a + 0.14 * det_wave(c);
        y = b + 0.14 * det_wave(a);
        z = c + 0.14 * det_wave(b);
        sum += share * (det_wave(x) * det_wave(y + 0.25) + det_wave(y) * det_wave(z + 0.25) +
                        det_wave(z) * det_wave(x + 0.25));
    }
    return 0.3 + 0.2 * sum;
}

bool fr_shows_water(const MTT_vector& place, float depth, float reach) {  // as in shore_ps
    const double line = det_shore_line(place);
    return depth > 25 * line && reach > line;
}
