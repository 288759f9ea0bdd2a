// debris_models.h: the models of containers, rocks and fragments, which are built at start-up. Both arrays
// contain rows of the Poly Table, or INT_NO_MODEL if there was no room for a model.
#pragma once
#include <cstdint>

#include "weapons/debris.h"
#include "weapons/explosion.h"

// One model for each type of debris. The index is the type minus HWEX_HUMAN_CONTAINER.
extern uint16_t hwex_debris_models[HWEX_DEBRIS_TYPES];
// Two models for each kind of fragment: new fragments use them in turn.
extern uint16_t hwex_fragment_models[HWEX_FRAGMENT_KINDS][2];

// Builds the models of all containers, rocks and fragments. Rocks and the shards of ships are made from the
// coarsest model of a planet, so pl_tiny_planet_mesh must exist.
void hwex_create_models();
