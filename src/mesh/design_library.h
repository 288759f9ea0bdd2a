// design_library.h: models that the builders of all ships share. They are made once at start-up.
#pragma once
#include "mesh/sys_design.h"

// The models of engine flames: rows of the Poly Table. The models 0 and 1 are flames that point backwards, 2
// and 3 point ahead, and 4 and 5 point along y. Renderers stretch the models as needed. All ships share them,
// so they must not be freed with a ship.
extern uint16_t sd_thrust_ids[6];
void sd_create_thrust_objects();
