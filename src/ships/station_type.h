// station_type.h: which bodies of a system have a space station, and of which kind.
#pragma once

struct PLT_planet;

// Sets the body's station_type (-1 none, 0 to 9 human, 10 and 11 alien) and station_position, and leaves
// station_slot at -1. By the owner of the body's system, its type, ring and moons.
void hwst_det_planet_station(PLT_planet& body);
