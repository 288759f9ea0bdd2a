// earthwork_mesh.h: makes the mounds and lawns of buildings and stations.
//
// A coarse start mesh is split into smaller triangles and roughened.
#pragma once
#include "mesh/sys_design.h"
#include "surface/fractal_mesh.h"

// Begins a mound or lawn: copies the triangles of a part to a mesh, in which z points up, and returns it. The
// caller can then change the shape of the mesh (its `positions`), and must set its `directions`: for each
// vertex the direction in which bumps rise, a unit vector. `face_type` is the terrain, a PLT_terrain.
FRT_fractal_poly& sdbd_begin_earthwork(const SDT_poly_def& part, uint8_t face_type);

// Finishes what sdbd_begin_earthwork has begun: splits each triangle into four, `passes` times, and adds
// bumps. Writes the result, covered with grass, to sd_work_poly. There z points down, as in all buildings.
// - roughness: the first pass adds bumps of up to 0.04 * `roughness`, each further pass bumps of half the
//   height.
// - storeys: height of the mesh, in storeys of a building. It is sunk into the ground, until only one storey
//   rises above the ground: the rest fills the gap where the ground is lower.
// - radius: is stored as the radius of the model, in units of sdbd_unit_width. At present nothing reads it.
void sdbd_subdivide_earthwork(int passes, float radius, float roughness, float storeys);

// Gives the lawn in sd_work_poly a round edge: vertices that are farther than `beyond` from the z axis are
// moved to the distance `radius`.
void sdbd_round_earthwork(double beyond, double radius);
