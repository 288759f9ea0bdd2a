// older.h: creates bodies with the functions in planets/older/. Their meshes are written to
// pl_temp_planet_mesh.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// Returns an empty record of a body of this type, and copies the medium sphere to pl_temp_planet_mesh. The
// next call uses the same record again.
PLT_planet& scene_start_older_body(int type);
// Creates and returns a large sphere with continents and craters. The type of its faces (sea, grass, rock…)
// follows from their height; cliffs and coasts are left to the caller. `levels` gets the height of each
// vertex and must have room for SD_MAX_WORK_VERTICES.
SDT_work_poly& scene_grow_level_world(int32_t seed, uint8_t* levels);
