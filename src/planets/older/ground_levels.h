// ground_levels.h: the ground of a solid planet as whole levels, in place of heights from its texture's
// noise. Only tests and tools call this.
//
// `levels` holds a byte for each of SD_MAX_WORK_VERTICES; 0 is the sea. Land is grown, spread and given
// craters. Then the caller lifts the vertices and gives the faces their kinds, and cliffs and coasts follow.
#pragma once
#include "planets/planet_solid.h"

constexpr double PLSL_LEVEL_HEIGHT = 0.07 / 9;  // in radii
constexpr uint8_t PLSL_CLIFF_FOOT = 240;        // in place of the level 0 of a vertex below a cliff

// Land spreads from the vertex over the sea around it, mostly downhill. `grown` counts its vertices.
void plsl_grow_terrain_level(int& grown, uint32_t vertex, int level, uint8_t* levels,
                             const SDT_work_poly& mesh, int depth = 1);
// Raises what lies beside that level to one below it; unless smooth, some of it to the level itself. Tells
// how many vertices that were.
int plsl_spread_terrain_level(int level, bool smooth, uint8_t* levels, const SDT_work_poly& mesh);
// A wall around a level face, of at most 10 rings of vertices and lower than the cap. Other faces get none.
void pl_create_crater(uint8_t* levels, const SDT_work_poly& mesh, int face, int cap, int rings);

void plsl_create_cliffs(uint8_t* levels, SDT_work_poly& mesh);  // as many as fit; normals are made anew
// Faces between land and sea become PL_COAST, the sea that touches them PL_SHORE.
void plsl_mark_coast(const uint8_t* levels, SDT_work_poly& mesh);
