// herds_local.h: what the files of herds.h share.
#pragma once
#include "life/animals/herds.h"

extern FRANT_animal** fran_near_animals;  // those that can be hit, as the main view last found them
extern int fran_near_count;
void fran_init_views();
void fran_empty_views();  // when the active set is another one
