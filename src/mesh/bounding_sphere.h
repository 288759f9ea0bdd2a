// bounding_sphere.h: the spheres that stand for a model in collision and hit tests.
#pragma once
#include "mesh/poly_def.h"

// Covers the model of that row with at most so many spheres of one size, each around a vertex. A maximum of 0
// or 1 takes its spheres away.
void sd_create_bounding_spheres(uint16_t row, int maximum);
