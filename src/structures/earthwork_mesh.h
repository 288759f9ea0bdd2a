// earthwork_mesh.h: mounds and lawns, for buildings and stations. A small start mesh is split finer and
// roughened as ground is, and becomes a model. All that happens in buffers of its own: the surface of a
// planet stays as it is.
#pragma once
#include "mesh/sys_design.h"
#include "surface/fractal_mesh.h"

// Makes the part's triangles the start mesh, of that kind of ground. Its positions are the part's vertices,
// with +z up; the caller shapes them and gives each its direction.
FRT_fractal_poly& sdbd_begin_earthwork(const SDT_poly_def& part, uint8_t face_type);

// Splits the start mesh so many times, and leaves it in sd_work_poly: covered with grass, -z up, and moved
// down by the height factor less 1, in storeys. Its radius is the scale in widths of a building.
void sdbd_subdivide_earthwork(int passes, float radius_scale, float amplitude, float height_factor);

// Moves the vertices of sd_work_poly that lie beyond the first distance from the z axis to the second.
void sdbd_round_earthwork(double beyond, double radius);
