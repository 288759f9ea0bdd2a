// design_library.h: models that the builders of all ships share. They are made once at start-up.
#pragma once
#include "mesh/sys_design.h"

// Rows of the engine flames in the Poly Table: two equal models of each, unturned, turned by 180 and by 90
// degrees about the x axis. Renderers stretch them as needed. They must not be freed with a ship.
extern uint16_t sd_thrust_ids[6];
void sd_create_thrust_objects();
