// shore.cpp: computes where the water ends, with the same formulas as the shaders shore_ps and water_vs.
#include "surface/drawing/shore.h"

#include <algorithm>
#include <cmath>

#include "surface/fractal.h"

float fr_det_wetness(float depth) {
    constexpr float DEPTH_OF_HALF = 12;  // at this depth, the wetness is 0.5
    depth = std::max(depth, 0.0f);
    return depth / (depth + DEPTH_OF_HALF);
}

// Returns a wave between -1 and 1: nearly the sine of an angle, but with the opposite sign. The angle is
// given in full turns.
static double det_wave(double turns) {
    const double x = 2 * (turns - floor(turns)) - 1;
    return 4 * x * (1 - fabs(x));
}

// This pattern of waves repeats after 1 along each axis.
static double det_waves(double x, double y, double z) {
    return det_wave(x) * det_wave(y + 0.25) + det_wave(y) * det_wave(z + 0.25) +
           det_wave(z) * det_wave(x + 0.25);
}

// Returns the limit of the wetness at a position. It varies in irregular waves. The numbers must be the same
// as in the shader shore_ps.
static double det_limit(const MTT_vector& position) {
    const double scale = 160 / double(fr_planet->radius);
    double x = scale * position.x, y = scale * position.y, z = scale * position.z, sum = 0, share = 0.5;
    // Add waves of three sizes. Each time they are 2.1 times smaller, and count half as much.
    for (int i = 0; i < 3; ++i, share /= 2) {
        // Turn the axes, so that waves of different sizes run in different directions.
        const double turned_x = 2.1 * y, turned_y = 2.1 * (0.6 * z - 0.8 * x),
                     turned_z = 2.1 * (0.6 * x + 0.8 * z);
        // Straight waves would look artificial: bend them by moving the position to and fro.
        x = turned_x + 0.14 * det_wave(turned_z);
        y = turned_y + 0.14 * det_wave(turned_x);
        z = turned_z + 0.14 * det_wave(turned_y);
        sum += share * det_waves(x, y, z);
    }
    return 0.3 + 0.2 * sum;
}

bool fr_shows_water(const MTT_vector& position, float depth, float wetness) {
    const double least_wetness = det_limit(position);
    const double least_depth = 25 * least_wetness;  // also the same as in shore_ps
    return depth > least_depth && wetness > least_wetness;
}
