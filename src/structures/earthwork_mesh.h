// earthwork_mesh.h: makes the mounds and lawns of buildings and stations.
//
// A coarse start mesh is split into smaller triangles and roughened, in the same way as the ground of a
// planet. This uses tables of its own, so it doesn't change the planet's surface that is loaded.
#pragma once
#include "mesh/sys_design.h"
#include "surface/fractal_mesh.h"

// Makes a start mesh from the triangles of a part and returns it. `face_type` is the kind of ground, a
// PLT_terrain. The z axis points up. The caller then shapes `positions`, and sets `directions`: a unit vector
// for each vertex, along which the ground is roughened.
FRT_fractal_poly& sdbd_begin_earthwork(const SDT_poly_def& part, uint8_t face_type);

// Splits each triangle of the start mesh into four, `passes` times, and writes the result to sd_work_poly:
// covered with grass, with the z axis pointing down, and moved down by `storeys` - 1 storeys. The first pass
// makes bumps of up to 0.04 * `roughness`, each further pass bumps of half that height. `radius` is the
// radius that the model gets, in half widths of a storey.
void sdbd_subdivide_earthwork(int passes, float radius, float roughness, float storeys);

// Gives the lawn in sd_work_poly a round edge: vertices that are farther than `beyond` from the z axis are
// moved to the distance `radius`.
void sdbd_round_earthwork(double beyond, double radius);
