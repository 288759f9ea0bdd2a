// init_designs.h: loads the parts from which the models of ships, stations, buildings and animals are built.
#pragma once
void sd_init_design_library();
