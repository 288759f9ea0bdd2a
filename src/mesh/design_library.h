// design_library.h: models that the builders of all ships share. They are made once at start-up.
#pragma once
#include "mesh/sys_design.h"

// The models of engine flames: rows of the Poly Table. The flame of the models 0 and 1 isn't turned; that of
// the models 2 and 3 is turned by 180 degrees about the x axis, and that of the models 4 and 5 by 90 degrees.
// Renderers stretch the models as needed. All ships share them, so they must not be freed with a ship.
extern uint16_t sd_thrust_ids[6];
void sd_create_thrust_objects();
