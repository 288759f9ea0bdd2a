// texture_noise.h: the scalar fields behind painted textures and the ground of solid planets.
//
// All are sums and products in single precision, in one fixed order: a planet's ground and its pictures, near
// and far, read the same numbers. So keep the order of operations here.
#pragma once
#include <cstdint>

#include "planets/texture/texture_generator.h"

// The 3D lattice, made of a seed: 32 points along x and y and z, then it repeats.
struct TXT_noise_table {
    // A point's value, then those of its neighbours along y, along z, and along both: a lattice cell is two
    // entries that lie side by side. The last entry repeats the first.
    alignas(16) float points[32 * 32 * 32 + 1][4];
};

void txpe_init();  // the smoothing table, at start-up
void txpe_fill_noise_table(TXT_noise_table& table, uint32_t seed);

// The sum of the generator's octaves at a point, with its lines and clamps, from a start value on.
// Coordinates are at least 0; the lattice repeats every 32 cells.
float txgn_det_fractal_noise(float x, float y, float z, float start, const TXT_generator& g,
                             const TXT_noise_table& table);
// The same for a row of points: the same bits, several times as fast.
void txgn_det_fractal_noise_row(int count, const float* x, const float* y, const float* z, float start,
                                const TXT_generator& g, const TXT_noise_table& table, float* values);

// Flat noise. Its lattice belongs to the picture being painted; 1,024 draws of mt_random go into it.
void txpe_fill_noise_tables_2d(uint32_t seed);
float txpe_det_fractal_noise_2d(float x, float y, float start, const TXT_generator& g);
int txpe_det_period(const TXT_generator& g, float f);  // whole lattice cells across the picture

// ---- Voronoi cells: the distance to the nearest of points scattered one to a lattice cell
float txgn_voronoi_hash(uint32_t n, uint32_t seed);  // -1 to 1
float txgn_voronoi_2d(uint32_t row, uint32_t column, const TXT_generator& g);
float txgn_voronoi_3d(uint32_t x, uint32_t y, uint32_t z, const TXT_generator& g);
