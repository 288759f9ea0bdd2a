// banded_bodies.h: builds gas giants, suns, air and a nebula that are coloured by irregular bands of faces,
// and need no painted texture of their own. Only tests and tools call these functions.
//
// All gas giants share one texture, and all suns share another. Each body uses the colours in one rectangle
// of this texture, its cell: the first row is the ground colour, the 46 rows below are the colours of bands.
#pragma once
#include "device/picture/painted_slots.h"
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// Slots of the texture that all gas giants share, and of the texture that all suns share. The cell of a gas
// giant is 50 texels wide and 100 high, the cell of a sun is 25 wide.
constexpr int PLGS_GIANT_SHEET = BM_GAS_GIANTS.first, PLGS_SUN_SHEET = BM_SUN;

// These two functions colour a sphere, and return the number of bands: 1 to 5 on a gas giant, 3 to 5 on a
// sun. `mesh` must be a copy of pl_medium_planet_mesh with the body's radius. A gas giant also gets its ring.
int plgs_create_gas_planet_bands(PLT_planet& body, SDT_work_poly& mesh, int32_t seed);
int plgs_create_sun_bands(const PLT_planet& body, SDT_work_poly& mesh, int32_t seed);

// Replaces the body's shell of air by streaks of cloud. Leaves a copy of the streaks in pl_temp_planet_mesh,
// for tests and tools. Returns 1 if there is no room for another object or model, otherwise 0.
int plat_create_planet_atmos_bands(PLT_planet& body, int32_t seed);

// Replaces the model of the bright nebula, which surrounds the star system, by glowing arcs: a belt of arcs
// around the system, and a small arc at each patch of gas in nb_blobs. Returns 1 if there is no room for
// another model, otherwise 0.
int nb_generate_bnebula_rings();
