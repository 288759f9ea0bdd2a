// texture_noise_local.h: functions that all kinds of noise share.
#pragma once
#include <cmath>

#include "base/maths.h"
#include "planets/texture/texture_noise.h"

// These two functions return the random value of a lattice point, from -1 to 1.
inline float txgn_voronoi_hash_2d(int x, int y, uint32_t seed) {
    return txgn_voronoi_hash(uint32_t(x) + 8'997'587u * uint32_t(y), seed);
}
inline float txgn_voronoi_hash_3d(int x, int y, int z, uint32_t seed) {
    return txgn_voronoi_hash(uint32_t(x) + 89'213u * uint32_t(y) + 8'997'587u * uint32_t(z), seed);
}

// Sets working_frequency, the number of lattice cells for each pixel when the layer is painted. This is
// mostly the frequency from the layer's settings. For a flat tileable picture, this frequency is lowered a
// little, so that a whole number of cells lies across the picture. Otherwise copies of the picture wouldn't
// fit side by side.
inline void txgn_set_working_frequency(TXT_generator& g) {
    const float f = g.type == TX_VORONOI ? g.voronoi_frequency : g.frequency, width = g.image->width;
    g.working_frequency = g.tileable && !g.sphere ? float(int(width * f)) / width : f;
}

// Some layers have lines along the latitudes. To make them, a number that grows from row to row is added to
// the noise, and txgn_fold_lines takes the sine of the sum. Returns how much the number must grow with each
// row, so that `line_count` lines appear.
inline double txgn_det_line_step(const TXT_generator& g) {
    if (g.line_count == 0) return 0;
    // Each time that the added number has grown by 1, the sine has made half a wave. With abs_clamp, every
    // half-wave becomes a line, so `lines` half-waves must fit into the picture. Otherwise only every second
    // half-wave becomes a line, so 2 * lines - 1 must fit. (With `thin`, the other half-waves become lines,
    // too.)
    const double lines = g.line_count, height = g.image->height;
    return 0.5 / (g.abs_clamp ? height / lines / 2 : height / (2 * lines - 1) / 2);
}

// For layers with lines along the latitudes: returns the sine of the value, or its square for thin lines.
// Because the value grows from row to row, its sine swings between -1 and 1, which makes the lines. For other
// layers, returns the value as it is.
inline float txgn_fold_lines(float s, const TXT_generator& g) {
    if (g.line_count == 0) return s;
    s = in_sin_table[mt_wrap_angle(int64_t(s * (MT_TURN / 2)))];
    return g.thin ? s * s : s;
}

// Brings a value of the noise into the range from 0 to 1. There are three flags for this, and the first flag
// that is set decides: `clamp` turns negative values into 0, abs_clamp makes them positive, and norm_clamp
// turns the range from -1 to 1 into 0 to 1. If no flag is set, returns the value as it is. If `bounded` is
// false, values above 1 stay above 1: the noise is then the height of the ground, and mountains can be higher
// than 1.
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
