// station_type.h: decides which bodies of a system have a space station, and of which type.
#pragma once

struct PLT_planet;

// Sets the body's station_type (SDST_THREE_RINGS and so on, or -1 for none) and station_position, and sets
// station_slot to -1. The type depends on the race that owns the system, and on the body's type, ring and
// moons. Changes the state of the random generator.
void hwst_det_planet_station(PLT_planet& body);
