// texture_noise_local.h: functions that all kinds of noise share.
#pragma once
#include <cmath>

#include "base/maths.h"
#include "planets/texture/texture_noise.h"

// These two functions return the random value of a lattice point, from -1 to 1. The factors only give
// neighbouring points different numbers.
inline float txgn_voronoi_hash_2d(int x, int y, uint32_t seed) {
    return txgn_voronoi_hash(uint32_t(x) + 8'997'587u * uint32_t(y), seed);
}
inline float txgn_voronoi_hash_3d(int x, int y, int z, uint32_t seed) {
    return txgn_voronoi_hash(uint32_t(x) + 89'213u * uint32_t(y) + 8'997'587u * uint32_t(z), seed);
}

// If copies of a flat picture must fit side by side (`tileable`), lowers the frequency a little, so that a
// whole number of lattice cells lies across the picture.
inline void txgn_set_working_frequency(TXT_generator& g) {
    const float f = g.type == TX_VORONOI ? g.voronoi_frequency : g.frequency, width = g.image->width;
    g.working_frequency = g.tileable && !g.sphere ? float(int(width * f)) / width : f;
}

// ---- wavy lines along the latitudes
//
// The brightness of a layer with lines is the sine of an angle that grows from row to row. The noise is added
// to this angle, which bends the lines. The angle is measured in half turns.

// Lines are painted where the sine of an angle is above 0. Returns how many half turns this angle grows from
// row to row, 0 for a layer without lines.
inline double txgn_det_line_step(const TXT_generator& g) {
    if (g.line_count == 0) return 0;
    // Where the sine is below 0, there are gaps between the lines. With abs_clamp, there are lines in their
    // place.
    const double lines = g.line_count, half_turns = g.abs_clamp ? lines : 2 * lines - 1;
    // This is half_turns / height. But that formula rounds differently, which could change known pictures.
    return 0.5 / (g.image->height / half_turns / 2);
}

// Turns noise into wavy lines, if the layer has lines.
inline float txgn_fold_lines(float noise, const TXT_generator& g) {
    if (g.line_count == 0) return noise;
    const float sine = in_sin_table[mt_wrap_angle(int64_t(noise * (MT_TURN / 2)))];
    // A square is never negative, so `thin` also makes lines of the gaps.
    return g.thin ? sine * sine : sine;
}

// Brings a value of the noise into the range from 0 to 1, if one of the three flags for this is set. If
// `bounded` is false, values above 1 stay above 1, for the heights of mountains.
inline float txgn_clamp_value(float s, const TXT_generator& g, bool bounded) {
    if (g.clamp) {
        s = s > 0 ? s : 0;
    } else if (g.abs_clamp) {
        s = fabsf(s);
    } else if (g.norm_clamp) {
        s = s < -1 ? 0 : 0.5f * s + 0.5f;
    } else {
        return s;
    }
    return bounded && s > 1 ? 1 : s;
}
