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

// Sets working_frequency, the number of lattice cells for each pixel when the layer is painted. If copies of
// a flat picture must fit side by side (`tileable`), lowers the frequency a little, so that a whole number of
// cells lies across the picture.
inline void txgn_set_working_frequency(TXT_generator& g) {
    const float f = g.type == TX_VORONOI ? g.voronoi_frequency : g.frequency, width = g.image->width;
    g.working_frequency = g.tileable && !g.sphere ? float(int(width * f)) / width : f;
}

// ---- lines along the latitudes

// Some layers have bright, wavy lines along the latitudes: the crests of a sine wave that runs down the
// picture and is bent by the noise. Returns how far this wave comes from one row to the next, in half-waves
// (a crest or a trough), so that the picture has `line_count` lines. Returns 0 for layers without lines.
inline double txgn_det_line_step(const TXT_generator& g) {
    if (g.line_count == 0) return 0;
    // Crests become lines, and troughs the dark gaps between them. With abs_clamp, troughs become lines, too.
    // (With `thin` also: the picture then has more lines than line_count.)
    const double lines = g.line_count, half_waves = g.abs_clamp ? lines : 2 * lines - 1;
    return 0.5 / (g.image->height / half_waves / 2);
}

// Makes lines along the latitudes. `s` is the noise plus the row's position in the wave, in half-waves.
// Returns the sine of this wave, or its square for thin lines. For layers without lines, returns `s`.
inline float txgn_fold_lines(float s, const TXT_generator& g) {
    if (g.line_count == 0) return s;
    s = in_sin_table[mt_wrap_angle(int64_t(s * (MT_TURN / 2)))];
    return g.thin ? s * s : s;
}

// Brings a value of the noise into the range from 0 to 1. The generator's flags choose one of three ways.
// Without a flag, returns the value as it is. If `bounded` is false, values above 1 stay above 1, for the
// heights of mountains.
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
