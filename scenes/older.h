// older.h: bodies from the builders in planets/older/. Meshes stand in pl_temp_planet_mesh.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// A bare record of that type, and the medium sphere, as large as it.
PLT_planet& scene_start_older_body(int type);
// The large sphere with continents and craters, lifted to its levels; its faces are sea or land by their
// height. Cliffs and coasts are left to the caller. `levels` has SD_MAX_WORK_VERTICES.
SDT_work_poly& scene_grow_level_world(int32_t seed, uint8_t* levels);
