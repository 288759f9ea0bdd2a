// texture_sphere.h: paints noise as the map of a sphere, in one go or a few rows in each frame, and paints
// triangles into such a map.
#pragma once
#include <cstdint>

#include "planets/texture/texture_noise.h"

// Which part of a sphere a picture shows, and where the sphere lies in the noise. By default the picture
// shows the whole sphere, for a generator that txut_set_temp_generator has set up.
struct TXT_sphere_map {
    int32_t turn_about_y = 0, turn_about_z = 0;         // turn the wanted direction into the picture's middle
    int32_t longitudes = 360'000, latitudes = 180'000;  // angles that the picture's width and height cover
    float radius = 1;                                   // radius of the sphere, in the units of the noise
    double line_step = 0;  // what is added to the noise from each row to the next
};

// Paints the next rows of a picture, beginning at `row`: at least one, and until this many pixels are
// painted. Sets `row` to the row after them. Returns 1 if the picture is complete, otherwise 0: call it again
// in the next frame.
int txpe_sphere_perlin_noise_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                uint32_t pixels, const TXT_sphere_map& map = {});
// Slow reference version for tests and tools: computes every pixel from scratch, with exactly the same
// result.
int txpe_sphere_perlin_pixels_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                 uint32_t pixels, const TXT_sphere_map& map = {});
void txpe_fill_sphere(TXT_generator& g, const TXT_noise_table& table, const TXT_sphere_map& map);  // all rows

struct TXT_corner {
    float x, y;   // pixels
    float value;  // 0 to 1; the generator's gradient turns it into a colour
};
// Fills the three triangles that point 0 makes with two of the points 1, 2 and 3. Values blend between the
// corners. Parts outside the image aren't painted.
void txgn_fill_triangle(TXT_generator& g, const TXT_corner points[4]);
