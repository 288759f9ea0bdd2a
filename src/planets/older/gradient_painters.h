// gradient_painters.h: paints the texture of a gas giant into a buffer in memory, from lines that fade from
// one colour to another. Only tests and tools call these functions.
//
// Colours are 0xRRGGBB. Parts outside the buffer aren't painted, and neither are lines that start outside.
#pragma once
#include <cstdint>
#include <span>

constexpr int PLTX_EDGE = 300;                                    // width and height of the buffer, in pixels
using PLTXT_buffer = std::span<uint32_t, PLTX_EDGE * PLTX_EDGE>;  // the top row comes first

// pltx_paint_line_gradient accepts this value in place of a colour, to continue the picture in the buffer.
// The line then starts with the colour that is there already, made a little brighter, or ends with the colour
// of the pixel after it.
constexpr uint32_t PLTX_NO_COLOUR = 0xffff'ffff;

void pltx_paint_gas_planet(PLTXT_buffer buffer, int32_t seed);
// Paints a vertical line that fades from the colour `start` to the colour `end`. It starts at (x, y) and runs
// downwards, or upwards if `height` is negative. The second function paints such lines side by side.
void pltx_paint_line_gradient(PLTXT_buffer buffer, uint32_t start, uint32_t end, int x, int y, int height);
void pltx_paint_block_gradient(PLTXT_buffer buffer, uint32_t start, uint32_t end, int x, int y, int width,
                               int height);
// Paints `count` random pixels, at most `reach` pixels from (x, y) in each direction.
void pltx_scatter_pixels(PLTXT_buffer buffer, uint32_t colour, int x, int y, int reach, int count);
// Converts the buffer to 16 bits for each pixel: five bits red, five bits green, one bit that is always 0,
// five bits blue.
void pltx_convert_to_16_bits(PLTXT_buffer buffer, uint16_t* pixels);
