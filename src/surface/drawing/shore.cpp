// shore.cpp: computes where the water ends, with the same formulas as the shaders shore_ps and water_vs.
#include "surface/drawing/shore.h"

#include <algorithm>
#include <cmath>

#include "surface/fractal.h"

// Converts the depth of water into the wetness, a number that decides where the water ends at a shore: 0 on
// dry land, nearly 1 in deep water.
float fr_det_wetness(float depth) {
    constexpr float DEPTH_OF_HALF = 12;  // at this depth, in world units, the result is 0.5
    depth = std::max(depth, 0.0f);
    return depth / (depth + DEPTH_OF_HALF);
}

// Returns a wave between -1 and 1: nearly the sine of an angle, but with the opposite sign. The angle is
// given in full turns.
static double det_wave(double turns) {
    const double x = 2 * (turns - floor(turns)) - 1;
    return 4 * x * (1 - fabs(x));
}

// Returns how wet a position must be (fr_det_wetness) for water to be drawn there: about 0.1 to 0.5. This
// limit varies in irregular waves of three sizes, so that the water ends along an irregular line, as at a
// natural shore. The numbers are tuned by eye, and the same as in the shader shore_ps.
static double det_limit(const MTT_vector& position) {
    const double scale = 160 / double(fr_planet->radius);
    double x = scale * position.x, y = scale * position.y, z = scale * position.z, sum = 0, share = 0.5;
    for (int i = 0; i < 3; ++i, share /= 2) {
        // Turn the axes, so that the waves of different sizes don't run in the same direction. The factor 2.1
        // makes the waves 2.1 times smaller than before.
        const double turned_x = 2.1 * y, turned_y = 2.1 * (0.6 * z - 0.8 * x),
                     turned_z = 2.1 * (0.6 * x + 0.8 * z);
        // Move the position to and fro, which bends the waves
        x = turned_x + 0.14 * det_wave(turned_z);
        y = turned_y + 0.14 * det_wave(turned_x);
        z = turned_z + 0.14 * det_wave(turned_y);
        // Add waves along all three axes. Smaller waves count less.
        sum += share * (det_wave(x) * det_wave(y + 0.25) + det_wave(y) * det_wave(z + 0.25) +
                        det_wave(z) * det_wave(x + 0.25));
    }
    return 0.3 + 0.2 * sum;
}

// Returns true if water is drawn at a position, or false if the position stays dry so that the shore looks
// irregular. `wetness` is the result of fr_det_wetness for water of this depth, or a value between those of
// the face's corners.
bool fr_shows_water(const MTT_vector& position, float depth, float wetness) {
    // The water must also have a least depth: the limit for the wetness, times this many world units. The
    // shader shore_ps has the same rule.
    constexpr int DEPTH_FACTOR = 25;
    const double limit = det_limit(position);
    return depth > DEPTH_FACTOR * limit && wetness > limit;
}
