// banded_bodies.h: gas giants, suns, airs and a nebula that are coloured by bands of faces, in place of a
// painted texture of their own. Only tests and tools call this.
//
// Giants share one sheet of colours and suns another. A body shows the first row of its cell there, and its
// bands the 46 rows below.
#pragma once
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// Slots in bm_textures. A giant has a cell 50 wide, and for each type 100 high; a sun one 25 wide.
constexpr int PLGS_GIANT_SHEET = BM_GAS_GIANTS.first, PLGS_SUN_SHEET = BM_SUN;

// The mesh is the medium sphere at the body's radius. Both tell how many bands they grew: 1 to 5 on a
// giant, which also gets its ring, and 3 to 5 on a sun.
int plgs_create_gas_planet_bands(PLT_planet& body, SDT_work_poly& mesh, int32_t seed);
int plgs_create_sun_bands(const PLT_planet& body, SDT_work_poly& mesh, int32_t seed);

// Streaks of cloud in place of the body's shell; band values are the rows of the texture. The mesh stays in
// pl_temp_planet_mesh. 0, or 1 when a pool is full.
int plat_create_planet_atmos_bands(PLT_planet& body, int32_t seed);

// In place of the bright nebula: glowing arcs around the equator, and one at each blob of the dim nebula. 0,
// or 1 when a pool is full.
int nb_generate_bnebula_rings();
