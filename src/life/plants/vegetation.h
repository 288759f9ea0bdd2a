// vegetation.h: the random designs of each planet's trees and plants, and of the trees in stations and
// buildings.
//
// Each design seeds mt_random itself, so it doesn't depend on what was created before. On planets and
// buildings trees grow along -z, in stations along +z.
#pragma once
#include "life/plants/tree.h"

constexpr int VE_PLANET_TREES = 15, VE_PLANET_PLANTS = 5;

struct VET_vegetation_db {
    int32_t tree_count = 0, plant_count = 0;  // number of finished designs
    VET_vegetation_entry trees[VE_PLANET_TREES], plants[VE_PLANET_PLANTS];
};
extern VET_vegetation_db ve_planet_vegetation;  // the designs of the planet whose surface is loaded

void ve_init_planet_vegetation_db(VET_vegetation_db& table);  // empties the table
// Empties the table and fills it with all designs of a body. Only tests and tools call this: the game
// calls the next function, usually once a frame.
void ve_create_planet_vegetation(int32_t hip, int body, VET_vegetation_db& table);
// Does the next step of filling the table with the trees and small plants of a planet. Returns true if the
// table was full already.
bool frve_add_vegetation_design(int32_t hip, int body, VET_vegetation_db& table);

// Replaces `design` by tree number `number` (0 to 14) of a body. The same body always gets the same trees.
void ve_create_planet_tree(int32_t hip, int body, int number, VET_vegetation_entry& design);
// Replaces `design` by small plant number `number` (0 to 4) of a body. The same body always gets the same
// plants.
void ve_create_planet_plant(int32_t hip, int body, int number, VET_vegetation_entry& design);

// These two functions create tree number j of a star system, and write its models' rows in the Poly Table to
// `rows`. Models that were in `rows` before are released. If there are none, `rows` must contain
// INT_NO_MODEL.
void ve_create_station_tree(int32_t seed, int j, uint16_t rows[VE_LEVELS]);
void ve_create_building_tree(int32_t seed, int j, uint16_t rows[VE_LEVELS], float scale);

// Returns the level of detail for a design of this radius on the screen, in pixels.
inline int ve_det_level(double screen_radius) {
    return screen_radius < 20 ? 3 : screen_radius < 40 ? 2 : screen_radius < 100 ? 1 : 0;
}
