// init_designs.h: start-up of the code that builds models of ships, stations, buildings and animals.
#pragma once

// Loads the parts from which the models of ships, stations, buildings and animals are built.
void sd_init_design_library();
