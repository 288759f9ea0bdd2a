// shore.h: where the water that is drawn ends.
//
// Ground and water meet at the edges of triangles, which would make the shore a line of straight pieces. So
// the water ends a little earlier, along an irregular line. The "reach" of the water decides where: it is 0
// on land and grows with the depth, nearly up to 1. Water is drawn where its reach is greater than that of
// the irregular line.
#pragma once
#include "base/maths.h"

// Returns the reach of water with this depth. Between the corners of a triangle, the reach is interpolated.
float fr_det_water_reach(float depth);
// Returns whether water is drawn at a position in the mesh's frame, where it has this depth and reach.
bool fr_shows_water(const MTT_vector& position, float depth, float reach);
