// design_library.h: models that the builders of all ships share. They are made once at start-up.
#pragma once
#include "mesh/sys_design.h"

// The models of engine flames, as rows of the Poly Table: two that point backwards, two that point ahead, and
// two that point along y. All ships share them, so they must not be freed with a ship. Renderers stretch them
// as needed.
extern uint16_t sd_thrust_ids[6];
void sd_create_thrust_objects();
