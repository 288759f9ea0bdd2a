// herds_local.h: functions and variables that only the files herds.cpp, herds_hit.cpp and herds_view.cpp use.
#pragma once
#include "life/animals/herds.h"

// The animals near the camera, as the main view found them in its last frame. Only these can be hit.
extern FRANT_animal** fran_near_animals;
extern int fran_near_count;
void fran_init_views();  // allocates the lists of near and visible animals
// Empties the lists of near and visible animals. Must be called when fran_active is replaced, because the
// lists point into it.
void fran_empty_views();
