// ground_levels.h: builds the ground of a planet in whole levels, like a stepped map. (The game uses
// planet_solid.h, which takes heights from the noise of the texture.) Only tests and tools call these
// functions.
//
// The array `levels` has the level of each vertex, 0 for the sea, and room for SD_MAX_WORK_VERTICES. Call the
// functions in their order here: first let land grow, spread it, and add craters. Then move each vertex to
// the height of its level and set the terrain of the faces. Then add cliffs and mark the coast.
#pragma once
#include "planets/planet_solid.h"

constexpr double PLSL_LEVEL_HEIGHT = 0.07 / 9;  // height of a level of the ground, in planet radii
constexpr uint8_t PLSL_CLIFF_FOOT = 240;        // level of vertices at the foot of a cliff, instead of 0

// Makes an island: raises a vertex from the sea to about `level`, and then the vertices around it, which
// mostly lie lower the farther they are away. Adds the number of raised vertices to `grown`. Don't pass
// `depth`: the function uses it when it calls itself.
void plsl_grow_terrain_level(int& grown, uint32_t vertex, int level, uint8_t* levels,
                             const SDT_work_poly& mesh, int depth = 1);
// Makes slopes less steep: raises the neighbours of all vertices of height `level` to at least level - 1.
// Unless `smooth` is true, raises some neighbours to `level`, at random. Returns how many vertices were
// raised.
int plsl_spread_terrain_level(int level, bool smooth, uint8_t* levels, const SDT_work_poly& mesh);
// Builds the round wall of a crater around a face. The wall rises and falls again over this many circles of
// vertices, at most 10, and stays below the level `cap`. It never lowers the ground. Does nothing if the face
// isn't level.
void pl_create_crater(uint8_t* levels, const SDT_work_poly& mesh, int face, int cap, int circles);

// Turns random parts of the coast into cliffs. Stops early if the model has no more room for new vertices and
// faces. Computes all normals again.
void plsl_create_cliffs(uint8_t* levels, SDT_work_poly& mesh);
// Sets the terrain of faces between land and sea to PL_COAST, except cliffs. Sea faces at a beach get the
// terrain PL_SHORE, plus 1 if the first corner lies on the beach, 2 for the second, 4 for the third.
void plsl_mark_coast(const uint8_t* levels, SDT_work_poly& mesh);
