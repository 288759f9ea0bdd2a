// vegetation.h: the seeded designs: each planet's trees and plants, and the trees of stations and buildings.
//
// Each design seeds mt_random for itself, so it is the same whatever was made before, and leaves it where its
// last leaf did. Those of planets and buildings grow along -z, those of stations along +z.
#pragma once
#include "life/plants/tree.h"

constexpr int VE_PLANET_TREES = 15, VE_PLANET_PLANTS = 5;

struct VET_vegetation_db {
    int32_t tree_count = 0, plant_count = 0;  // those that are done
    VET_vegetation_entry trees[VE_PLANET_TREES], plants[VE_PLANET_PLANTS];
};
extern VET_vegetation_db ve_planet_vegetation;  // of the planet whose surface is loaded

void ve_init_planet_vegetation_db(VET_vegetation_db& table);  // empties it
// Empties the table and fills it with all designs of a body. Only tests and tools call this: the game fills
// the table step by step, with the next function.
void ve_create_planet_vegetation(int32_t hip, int body, VET_vegetation_db& table);
// One step of filling it: a tree takes two, a plant one. True when there was nothing left to do.
bool frve_add_vegetation_design(int32_t hip, int body, VET_vegetation_db& table);

// That design of the body, in place of what the entry held.
void ve_create_planet_tree(int32_t hip, int body, int number, VET_vegetation_entry& design);
void ve_create_planet_plant(int32_t hip, int body, int number, VET_vegetation_entry& design);

// Tree j of a system. The rows hold INT_NO_MODEL or earlier models, which are given back.
void ve_create_station_tree(int32_t seed, int j, uint16_t rows[VE_LEVELS]);
void ve_create_building_tree(int32_t seed, int j, uint16_t rows[VE_LEVELS], float scale);

// The level of detail for a design whose radius is so many pixels on the screen.
inline int ve_det_level(double screen_radius) {
    return screen_radius < 20 ? 3 : screen_radius < 40 ? 2 : screen_radius < 100 ? 1 : 0;
}
