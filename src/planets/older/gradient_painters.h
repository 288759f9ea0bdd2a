// gradient_painters.h: paints a gas giant with soft lines, into a buffer of the caller's. Only tests
// and tools call this.
//
// Colours are 0xRRGGBB. What would lie outside the buffer is left out.
#pragma once
#include <cstdint>
#include <span>

constexpr int PLTX_EDGE = 300;
using PLTXT_buffer = std::span<uint32_t, PLTX_EDGE * PLTX_EDGE>;  // top row first

// In place of a colour: the start is then a little brighter than the pixel there, the end is the pixel
// beyond.
constexpr uint32_t PLTX_NO_COLOUR = 0xffff'ffff;

void pltx_paint_gas_planet(PLTXT_buffer buffer, int32_t seed);
// From x, y downwards, or upwards for a height below 0. The block is such a line in each of its columns.
void pltx_paint_line_gradient(PLTXT_buffer buffer, uint32_t start, uint32_t end, int x, int y, int height);
void pltx_paint_block_gradient(PLTXT_buffer buffer, uint32_t start, uint32_t end, int x, int y, int width,
                               int height);
// So many random pixels, at most `reach` from the point along either axis.
void pltx_scatter_pixels(PLTXT_buffer buffer, uint32_t colour, int x, int y, int reach, int count);
// Five bits of each channel: red, green, a bit that stays 0, blue.
void pltx_convert_to_16_bits(PLTXT_buffer buffer, uint16_t* pixels);
