#include "planets/older/gradient_painters.h"

#include <algorithm>
#include <cstdlib>

#include "planets/planet_local.h"

// PLTX_NO_COLOUR is passed on to plrg_paint_ring_gradient, which calls the same value PLRG_FROM_TEXTURE.
static_assert(PLTX_NO_COLOUR == PLRG_FROM_TEXTURE);

static bool is_inside(int x, int y) {
    return x >= 0 && x < PLTX_EDGE && y >= 0 && y < PLTX_EDGE;
}

void pltx_paint_line_gradient(PLTXT_buffer buffer, uint32_t start, uint32_t end, int x, int y, int height) {
    if (!is_inside(x, y)) return;
    const int step = height < 0 ? -PLTX_EDGE : PLTX_EDGE, room = height < 0 ? y + 1 : PLTX_EDGE - y;
    const int count = std::min(abs(height), room);
    uint32_t* first = &buffer[size_t(y * PLTX_EDGE + x)];
    // plrg_paint_ring_gradient could read this colour beyond the edge of the buffer.
    if (end == PLTX_NO_COLOUR) end = first[std::min(count, room - 1) * step];
    plrg_paint_ring_gradient(first, start, end, count, step);
    for (int i = 0; i < count; ++i) first[i * step] &= 0xff'ffff;  // remove the alpha, which only rings need
}

void pltx_paint_block_gradient(PLTXT_buffer buffer, uint32_t start, uint32_t end, int x, int y, int width,
                               int height) {
    for (int i = 0; i < width; ++i) pltx_paint_line_gradient(buffer, start, end, x + i, y, height);
}

void pltx_scatter_pixels(PLTXT_buffer buffer, uint32_t colour, int x, int y, int reach, int count) {
    for (int i = 0; i < count; ++i) {
        const int column = x - reach + mt_random() % (2 * reach + 1),
                  row = y - reach + mt_random() % (2 * reach + 1);
        if (is_inside(column, row)) buffer[size_t(row * PLTX_EDGE + column)] = colour;
    }
}

// Paints a wavy belt of a gas giant. `y` is the row around which the middle of the belt swings.
static void paint_belt(PLTXT_buffer buffer, uint32_t colour, int y) {
    // The belt has a whole number of waves, so that the left and right edge of the picture match.
    const int height = 6 + mt_random() % 10, waves = 2 + mt_random() % 5, phase = mt_random() % MT_TURN;
    for (int x = 0; x < PLTX_EDGE; ++x) {
        const int middle = y + int(2.5 * in_sin_table[(phase + x * waves * (MT_TURN / PLTX_EDGE)) % MT_TURN]);
        for (int signed_height : {height, -height})  // one line downwards, one upwards
            pltx_paint_line_gradient(buffer, colour, PLTX_NO_COLOUR, x, middle, signed_height);
    }
}

void pltx_paint_gas_planet(PLTXT_buffer buffer, int32_t seed) {
    constexpr uint32_t COLOURS[] = {0xc8a070, 0xf0e0c0, 0x9a5230};  // ochre, cream, rust
    mt_seed_random(seed);
    // Paint from the equator, which is the middle row, down to one pole, and then up to the other.
    pltx_paint_block_gradient(buffer, COLOURS[0], COLOURS[2], 0, PLTX_EDGE / 2, PLTX_EDGE, PLTX_EDGE / 2);
    pltx_paint_block_gradient(buffer, COLOURS[0], COLOURS[2], 0, PLTX_EDGE / 2 - 1, PLTX_EDGE,
                              -PLTX_EDGE / 2);
    for (int y = 20; y < PLTX_EDGE - 20; y += 10 + mt_random() % 16)
        paint_belt(buffer, COLOURS[mt_random() % 3], y);
    // A storm: six squares of 60 random pixels, each square smaller than the last. So the pixels are densest
    // in the middle.
    const int x = 30 + mt_random() % (PLTX_EDGE - 60), y = PLTX_EDGE / 3 + mt_random() % (PLTX_EDGE / 3);
    for (int reach = 12; reach > 0; reach -= 2) pltx_scatter_pixels(buffer, COLOURS[2], x, y, reach, 60);
}

void pltx_convert_to_16_bits(PLTXT_buffer buffer, uint16_t* pixels) {
    for (uint32_t p : buffer)
        *pixels++ = uint16_t((p >> 19 & 31) << 11 | (p >> 11 & 31) << 6 | (p >> 3 & 31));
}
