// init_designs.h: start-up of all builders of models: each reads the parts that it builds from.
#pragma once

void sd_init_design_library();
