// plain_noise.h: a slower version of the noise in texture_noise.h. It computes the random values of the
// lattice each time, instead of reading them from tables. Also paints a layer with this noise, and has two
// effects that change images. Only tests and tools call these functions.
#pragma once
#include "planets/texture/texture_generator.h"

// ---- noise. `f` is its frequency: the number of lattice cells for each pixel. Only the 2D functions need
// `f`. If the picture is tileable, the lattice must repeat with the width of the picture: from `f`, the
// functions compute how many cells lie across the picture.

// The functions come in pairs, for noise in a plane (2D) and in space (3D). These two functions return the
// random value of a lattice point, from -1 to 1.
float txgn_noise_2d(int x, int y, float f, const TXT_generator& g);
float txgn_noise_3d(int x, int y, int z, const TXT_generator& g);
// The next two functions return the average of a lattice point and its neighbours.
float txgn_smooth_noise_2d(int x, int y, float f, const TXT_generator& g);
float txgn_smooth_noise_3d(int x, int y, int z, const TXT_generator& g);
// The next two functions return the value at any point, blended from the lattice points around it. If the
// generator's flag `smooth_noise` is set, they use the average of each lattice point and its neighbours. If
// `cosine` is set, values change smoothly from point to point.
float txgn_interp_noise_2d(double x, double y, float f, const TXT_generator& g);
float txgn_interp_noise_3d(double x, double y, double z, const TXT_generator& g);
// The next two functions return the sum of all octaves. The first octave has the generator's working
// frequency, and each further octave twice the frequency of the octave before.
float txgn_octave_noise_2d(double x, double y, const TXT_generator& g);
float txgn_octave_noise_3d(double x, double y, double z, const TXT_generator& g);

// ---- pictures
// Paints a layer of noise or Voronoi cells, flat or as the map of a sphere, without effects.
void txgn_fill_plain_layer(TXT_generator& g);
// Makes the image look as if seen through frosted glass: each pixel gets a mixture of the colours around it.
// The greater `reach` (in pixels) is, the farther away these colours are. Both images must have the same
// size.
void txgn_smear_image(const BMT_texture& source, BMT_texture& target, int reach);
// Blends the colours at both ends of each row, so that the left and right edge of the image match. `share` is
// how much of the width is changed at each end.
void txgn_blend_row_ends(BMT_texture& image, double share);
