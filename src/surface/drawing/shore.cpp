// shore.cpp: computes where the water ends, with the same formulas as the shaders shore_ps and water_vs.
#include "surface/drawing/shore.h"

#include <algorithm>
#include <cmath>

#include "surface/fractal.h"

// Converts the depth of water into its reach, a number that decides where the water ends at the shore: 0 on
// dry land, nearly 1 in deep water.
float fr_det_water_reach(float depth) {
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

// Water ends along an irregular line, so that shores look natural. Returns the limit that makes this line:
// water is drawn only where its reach is above the limit. (The reach is a number that grows with the depth of
// the water, from 0 on dry land to nearly 1.) The limit is about 0.1 to 0.5, and varies in irregular waves of
// three sizes. The numbers are tuned by eye, and the same as in the shader shore_ps.
static double det_shore_line(const MTT_vector& position) {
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

// Returns true if water is drawn at a position, or false if the shore's irregular line leaves the position
// dry. `reach` is the result of fr_det_water_reach for water of this depth, or a value between those of the
// face's corners.
bool fr_shows_water(const MTT_vector& position, float depth, float reach) {
    const double line = det_shore_line(position);
    return depth > 25 * line && reach > line;  // shore_ps compares the depth with 25 times the limit, too
}
