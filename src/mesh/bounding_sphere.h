// bounding_sphere.h: covers a model with spheres, which stand for its shape when collisions and hits are
// tested.
#pragma once
#include "mesh/poly_def.h"

// Covers the model in this row of the Poly Table with spheres of equal size, `maximum` at most, each around
// one of its vertices. A maximum of 0 or 1 only removes the spheres that the model has.
void sd_create_bounding_spheres(uint16_t row, int maximum);
