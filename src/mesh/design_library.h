// design_library.h: what the builders of all models share, made once at start-up.
#pragma once
#include "mesh/sys_design.h"

// Rows of the engine flames: two equal models for each direction, straight, reversed, and turned by 90
// degrees. Renderers stretch them by their matrix; whoever releases a ship leaves them alone.
extern uint16_t sd_thrust_ids[6];
void sd_create_thrust_objects();
