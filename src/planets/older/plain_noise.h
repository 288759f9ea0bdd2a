// plain_noise.h: noise that hashes its lattice anew for each point, the layer that is painted with it, and
// two effects. Only tests and tools call this: the game uses texture_noise.h, which is many times as fast.
#pragma once
#include "planets/texture/texture_generator.h"

// ---- Values of lattice points, by the generator's seed. A flat lattice that is tileable repeats with the
// picture, which takes the octave's frequency f.
float txgn_noise_2d(int x, int y, float f, const TXT_generator& g);
float txgn_noise_3d(int x, int y, int z, const TXT_generator& g);
// Averaged with their neighbours.
float txgn_smooth_noise_2d(int x, int y, float f, const TXT_generator& g);
float txgn_smooth_noise_3d(int x, int y, int z, const TXT_generator& g);
// Between them: plain or smoothed, straight or by the cosine, as the generator's flags say.
float txgn_interp_noise_2d(double x, double y, float f, const TXT_generator& g);
float txgn_interp_noise_3d(double x, double y, double z, const TXT_generator& g);
// The sum of the octaves, from the working frequency on; each has twice that of the last.
float txgn_octave_noise_2d(double x, double y, const TXT_generator& g);
float txgn_octave_noise_3d(double x, double y, double z, const TXT_generator& g);

// ---- pictures
void txgn_fill_plain_layer(TXT_generator& g);  // noise or cells, flat or on a sphere, without effects
// Frosted glass: pixels come from up to `reach` away and run together along their rows. Both have one size.
void txgn_smear_image(const BMT_texture& source, BMT_texture& target, int reach);
// Both ends of each row, that share of the width, approach each other's colours, so that the picture wraps.
void txgn_blend_row_ends(BMT_texture& image, double share);
