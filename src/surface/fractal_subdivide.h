// fractal_subdivide.h: splits the faces of asteroid rings, and of the lawns and mounds of buildings and
// stations (earthworks), into finer ones. The ground has functions of its own for this
// (fractal_tessellate.cpp), which also give it heights.
#pragma once
#include "surface/fractal_mesh.h"

// In spite of its name, splits every face of a mesh into four, and returns the new number of faces. If the
// mesh is too large, logs an error and returns the old number. The table db.midpoints must be clear before
// the call (frts_clear_midpoints), and is clear afterwards.
//
// Each edge gets a new vertex in its middle, moved up or down by -0.04 to 0.16 times amplitude / 2^level.
// This distance is random, but the same whenever the mesh is built again. `level` is the detail level before
// the split. Each new face shows half of a square texture, whose side is `tile_size` texels.
int frtssm_cull_fractal_poly_faces(FRT_fractal_poly& mesh, FRT_fractal_db& db, int level, float amplitude,
                                   int tile_size);
