// texture_sphere.h: paints noise as the map of a sphere, all at once or a few rows a frame, and triangles
// into such a map.
#pragma once
#include <cstdint>

#include "planets/texture/texture_noise.h"

// Which part of the sphere a picture shows, and where it lies in the noise. Without more it is the whole
// sphere as txut_set_temp_generator's generator wants it.
struct TXT_sphere_map {
    int32_t turn_about_y = 0, turn_about_z = 0;         // turns another place into the picture's middle
    int32_t longitudes = 360'000, latitudes = 180'000;  // covered by the picture's width and height
    float radius = 1;                                   // of the sphere, in the units of the noise
    double line_step = 0;                               // added to the start value from row to row
};

// Paints whole rows, at least one, from `row` on, until that many pixels are done, and moves `row` on. 1 when
// the last row is painted, else 0: call again in the next frame.
int txpe_sphere_perlin_noise_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                uint32_t pixels, const TXT_sphere_map& map = {});
// Slow reference version: computes every pixel from scratch and gives the same result, bit for bit. Only
// tests and tools call this.
int txpe_sphere_perlin_pixels_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                 uint32_t pixels, const TXT_sphere_map& map = {});
// The first outside of frames: not timed, and from row 0 to the last.
void txpe_fill_sphere(TXT_generator& g, const TXT_noise_table& table, const TXT_sphere_map& map);

struct TXT_corner {
    float x, y;   // pixels
    float value;  // 0 to 1
};
// Fills the three triangles that point 0 makes with points 1, 2 and 3; values blend between the corners. What
// lies outside the image is left out.
void txgn_fill_triangle(TXT_generator& g, const TXT_corner points[4]);
