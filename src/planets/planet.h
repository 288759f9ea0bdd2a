// planet.h: what a body of a star system is like, worked out from its seeds.
//
// The random generator is seeded for each body, so a body comes out the same on every visit.
#pragma once
#include <cstdint>

#include "starmap/star_system.h"

// The body's seeds, kept in its record: for its shape and air, for the texture of solid ground, and two for
// gas giants. The second of each pair also depends on the next star of the star table.
int32_t pl_det_planet_seed(PLT_planet& body);
int32_t pl_det_planet_seed2(PLT_planet& body);
int32_t pl_det_gas_planet_seed(PLT_planet& body);
int32_t pl_det_gas_planet_seed2(PLT_planet& body);

// Empties a record. Its models must have been freed.
void pl_clear_planet(PLT_planet& body);

// Works out all but the models: size, rings, land, cities and their people, the kind of station. The record
// must say who the body is and what it circles. A radius of 10 or more was given by a system file: what the
// file says then stays. Without a position the body stands at 0, 0, 0.
void pl_generate_details(PLT_planet& body, const MTT_vector* position);
