// bounding_sphere.h: covers a model with spheres, which stand for its shape when collisions and hits are
// tested.
#pragma once
#include "mesh/poly_def.h"

// Covers the model in this row of the Poly Table with at most `maximum` spheres of equal size, each around
// one of its vertices. Replaces the spheres that the model had. A maximum of 0 or 1 only removes them. If the
// model has more than 7,000 vertices, logs an error and changes nothing.
void sd_create_bounding_spheres(uint16_t row, int maximum);
