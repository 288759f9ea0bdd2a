// texture_noise.h: the noise from which textures and the ground of solid planets are made.
//
// Noise gives every point of space a smooth random value. A planet's ground and all its textures, coarse and
// fine, are made from the same values and must agree exactly. So sums are computed in single precision and in
// a fixed order: don't change the order of operations here.
#pragma once
#include <cstdint>

#include "planets/texture/texture_generator.h"

// The random values at the points of a cubic lattice. Its points are numbered x + 32 y + 1,024 z, and this
// number begins again at 0 after 32,767: so the lattice repeats, but after 32 points along x it continues
// with the next row.
struct TXT_noise_table {
    // points[i] has the values at four corners of lattice cell i: the first corner, the next along y, the
    // next along z, and the next along both. points[i + 1] has the other four corners. The last entry is a
    // copy of the first.
    alignas(16) float points[32 * 32 * 32 + 1][4];
};

void txpe_init();  // start-up: fills the table that makes the noise smooth between two lattice points
void txpe_fill_noise_table(TXT_noise_table& table, uint32_t seed);

// The usual value of the parameter `start` below. Only textures with wavy lines need another value.
constexpr float TXGN_START = 0;
// Returns the noise at a point, whose coordinates must not be negative: the sum of `start` and the
// generator's octaves, changed as the generator's settings say.
float txgn_det_fractal_noise(float x, float y, float z, float start, const TXT_generator& g,
                             const TXT_noise_table& table);
// Writes the noise at `count` points to `values`: exactly the results of txgn_det_fractal_noise, but several
// times as fast.
void txgn_det_fractal_noise_row(int count, const float* x, const float* y, const float* z, float start,
                                const TXT_generator& g, const TXT_noise_table& table, float* values);

// ---- noise for flat pictures. There is only one lattice of points, which gets new values for each picture.
void txpe_fill_noise_tables_2d(uint32_t seed);  // sets new values; takes 1,024 numbers from mt_random
float txpe_det_fractal_noise_2d(float x, float y, float start, const TXT_generator& g);
// Returns after how many cells the lattice of a tileable picture repeats: as many as lie across the
// generator's image, rounded. `f` is the number of cells for each pixel.
int txpe_det_period(const TXT_generator& g, float f);

// ---- Voronoi cells. Each lattice cell has one random point. The value of a pixel is mainly its distance
// from the nearest of these points. Positions are in pixels.
float txgn_voronoi_hash(uint32_t n, uint32_t seed);  // a number from -1 to 1, always the same for n and seed
float txgn_voronoi_2d(uint32_t row, uint32_t column, const TXT_generator& g);
float txgn_voronoi_3d(uint32_t x, uint32_t y, uint32_t z, const TXT_generator& g);
