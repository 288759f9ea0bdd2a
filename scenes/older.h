// older.h: creates planets and suns with the functions in planets/older/, which the game itself doesn't use.
// Their meshes are written to pl_temp_planet_mesh.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// Returns an empty record of a body of this type, and copies a plain sphere (pl_medium_planet_mesh) to
// pl_temp_planet_mesh. The next call uses the same record again.
PLT_planet& scene_create_plain_body(int type);
// Creates and returns a large sphere with continents and craters. The kind of ground on a face (sea, grass,
// rock…) depends on the height of its highest corner. The sphere has no cliffs and no coasts yet:
// plsl_create_cliffs and plsl_mark_coast can add them. Sets `levels` to the heights of all vertices, in units
// of PLSL_LEVEL_HEIGHT; the array must have SD_MAX_WORK_VERTICES elements.
SDT_work_poly& scene_grow_level_world(int32_t seed, uint8_t* levels);
