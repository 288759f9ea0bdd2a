// shore.h: where the water that is drawn ends.
//
// Land by the sea is nearly level, while the sea floor falls off at once: both meet at the edges of
// triangles. So water ends before that edge, where its reach is below a line that wanders over the planet.
#pragma once
#include "base/maths.h"

// 0 on land, nearly 1 out at sea; between two corners of a triangle it changes evenly.
float fr_det_water_reach(float depth);
bool fr_shows_water(const MTT_vector& place, float depth, float reach);  // place in the mesh's frame
