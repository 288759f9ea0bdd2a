// fractal_subdivide.h: the plain way to split a mesh, for asteroid rings and earthworks. It knows no heights
// and no kinds of ground: each midpoint only moves a little along its direction.
#pragma once
#include "surface/fractal_mesh.h"

// Splits every face into four, each with a whole tile of that many texels, and returns the new face count.
// Midpoints move by -0.04 to 0.16 times amplitude / 2^level, by their seeds and fr_planet_salt. The midpoint
// table must be clear, and is left so. A mesh whose result wouldn't fit stays as it is, with an entry.
int frtssm_cull_fractal_poly_faces(FRT_fractal_poly& mesh, FRT_fractal_db& db, int level, float amplitude,
                                   int tile_size);
