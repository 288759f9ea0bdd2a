// texture_sphere.h: paints noise as the map of a sphere, in one go or a few rows in each frame, and paints
// triangles into such a map.
#pragma once
#include <cstdint>

#include "planets/texture/texture_noise.h"

// Which part of a sphere a picture shows (by default all of it), and how the sphere is painted.
struct TXT_sphere_map {
    int32_t turn_about_y = 0, turn_about_z = 0;  // angles that choose the point in the middle of the picture
    int32_t longitudes = 360'000, latitudes = 180'000;  // angles that the picture's width and height cover
    // Radius of the sphere on which the noise is computed: the larger it is, the smaller the patterns look.
    // Must be 1 if txut_set_temp_generator has set up the generator.
    float radius = 1;
    // If not 0, the noise gets wavy lines along the latitudes: the greater line_step is, the more lines.
    double line_step = 0;
};

// Paints the next rows of a picture, beginning at `row`, until at least `pixels` pixels are painted. Sets
// `row` to the next row that isn't painted yet. Returns 1 if the picture is complete. Otherwise returns 0:
// call the function again in the next frame.
int txpe_sphere_perlin_noise_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                uint32_t pixels, const TXT_sphere_map& map = {});
// Slow reference version of txpe_sphere_perlin_noise_ts, for tests and tools, with exactly the same result.
int txpe_sphere_perlin_pixels_ts(TXT_generator& g, const TXT_noise_table& table, uint32_t& row,
                                 uint32_t pixels, const TXT_sphere_map& map = {});
// Paints the map of a sphere into the generator's image in one call.
void txpe_fill_sphere(TXT_generator& g, const TXT_noise_table& table, const TXT_sphere_map& map);

struct TXT_corner {
    float x, y;   // pixels
    float value;  // 0 to 1; the generator's gradient turns it into a colour
};
// Paints a triangle into the generator's image, with the points 1 to 3 as its corners. Point 0 lies inside,
// like the top of a pyramid that is seen from above. Values blend from point to point, and become colours.
// Parts outside the image aren't painted.
void txgn_fill_triangle(TXT_generator& g, const TXT_corner points[4]);
