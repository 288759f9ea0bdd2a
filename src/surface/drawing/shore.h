// shore.h: where the water that is drawn ends.
//
// Ground and water are made of triangles, so the line where they meet consists of straight pieces. To hide
// this, the water ends a little earlier, along an irregular line. The "reach" of the water decides where: a
// number that is 0 on land and grows with the depth, nearly up to 1. Each point of the irregular line has a
// limit from about 0.1 to 0.5, and water is drawn only where its reach is above this limit.
#pragma once
#include "base/maths.h"

// Returns the reach of water with this depth: 0 on dry land, nearly 1 in deep water. Between the corners of a
// triangle, the reach is interpolated.
float fr_det_water_reach(float depth);
// Returns whether water with this depth and reach is drawn at a position (relative to the planet's centre,
// along the planet's axes).
bool fr_shows_water(const MTT_vector& position, float depth, float reach);
