// texture_palette.cpp: the gradient from which a texture's layer takes its colours.
#include <algorithm>

#include "planets/texture/texture_generator.h"

void txgn_make_palette(TXT_generator& g) {
    for (uint32_t i = 0; i + 1 < g.band_count; ++i) {
        const TXT_colour_band &a = g.bands[i], &b = g.bands[i + 1];
        const float start = a.position * TX_PALETTE, end = b.position * TX_PALETTE;
        const int first = int(start), last = std::min(int(end), TX_PALETTE);
        auto blend = [](float from, float to, double t) { return uint32_t((1 - t) * from + t * to); };
        for (int k = first; k < last; ++k) {
            const double t = (k - first) / (double(end) - start);
            g.palette[k] =
                blend(a.red, b.red, t) << 16 | blend(a.green, b.green, t) << 8 | blend(a.blue, b.blue, t);
        }
    }
}

void txgn_init_bands(TXT_generator& g, float red0, float green0, float blue0, float red1, float green1,
                     float blue1) {
    g.band_count = 2;
    g.bands[0] = {.position = 0, .red = red0, .blue = blue0, .green = green0};
    g.bands[1] = {.position = 1, .red = red1, .blue = blue1, .green = green1};
    txgn_make_palette(g);
}

int txgn_insert_band(TXT_generator& g, float position, float red, float green, float blue) {
    if (g.band_count >= TX_MAX_BANDS - 1 || !(position > 0 && position < 1)) return -1;
    TXT_colour_band* end = g.bands + g.band_count;
    TXT_colour_band* place = std::find_if(
        g.bands, end, [position](const TXT_colour_band& band) { return band.position > position; });
    std::copy_backward(place, end, end + 1);
    *place = {.position = position, .red = red, .blue = blue, .green = green};
    ++g.band_count;
    txgn_make_palette(g);
    return int(place - g.bands);
}

int txgn_delete_band(TXT_generator& g, int index) {
    if (index < 1 || index >= int(g.band_count) - 1) return -1;
    std::copy(g.bands + index + 1, g.bands + g.band_count, g.bands + index);
    --g.band_count;
    txgn_make_palette(g);
    return 0;
}
