// shore.h: decides where the drawn water ends at a shore.
//
// Ground and water are made of triangles, so the line where they meet consists of straight pieces. To hide
// this, the water ends a little earlier, along an irregular line. Two numbers decide where. The "wetness" of
// a point grows with the depth of the water there, from 0 on dry land to nearly 1 in deep water. The "limit"
// is different at each point, about 0.1 to 0.5. Water is drawn only where the wetness is above the limit.
#pragma once
#include "base/maths.h"

// `depth` is in world units, and below 0 where the ground is higher than the water.
float fr_det_wetness(float depth);
// Returns whether water is drawn at a position, which is relative to the planet's centre, along the planet's
// axes. `wetness` is passed, too, because between the corners of a face it is interpolated, and doesn't
// follow from the depth.
bool fr_shows_water(const MTT_vector& position, float depth, float wetness);
