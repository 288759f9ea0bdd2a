// debris_models.h: containers, rocks, shards and splinters, built once at start-up. Rows of the Poly Table;
// INT_NO_MODEL where there was no room.
#pragma once
#include <cstdint>

#include "weapons/debris.h"
#include "weapons/explosion.h"

extern uint16_t hwex_debris_models[HWEX_DEBRIS_TYPES];         // by type, from HWEX_HUMAN_CONTAINER on
extern uint16_t hwex_fragment_models[HWEX_FRAGMENT_KINDS][2];  // fragments take them in turn

void hwex_create_models();  // after the planets' spheres
