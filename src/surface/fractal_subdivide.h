// fractal_subdivide.h: splits the faces of asteroid rings and of the mounds in cities (earthworks) into finer
// ones. The ground has functions of its own for this (fractal_tessellate.cpp), which also give it heights.
#pragma once
#include "surface/fractal_mesh.h"

// Splits every face into four and returns the new number of faces. `level` is the detail level before the
// split. Each new face shows a whole square texture of `tile_size` texels. The new vertices in the middles of
// the edges move away from the planet's centre (or towards it) by a random distance, from -0.04 to 0.16 times
// amplitude / 2^level. This distance depends only on fr_planet_salt and the vertex's seed, so it is the same
// each time. The midpoint table must be clear before the call, and is clear afterwards. If the result
// wouldn't fit into the mesh, logs an error, leaves the mesh as it is and returns the old number of faces.
int frtssm_cull_fractal_poly_faces(FRT_fractal_poly& mesh, FRT_fractal_db& db, int level, float amplitude,
                                   int tile_size);
