// name.h: names for planets, moons, cities and towns, the same on every visit.
#pragma once

struct PLT_planet;

// Reads galaxy/city.txt and galaxy/alien.txt. A file that is missing or holds no name ends the program.
void nm_load_city_names();

// "3" for the third planet, "3A" for its first moon.
void nm_create_numbered_name(PLT_planet& body);
// Names all bodies but the sun, and then all settlements that have no name yet. Both restart the random
// generator from the star's Hipparcos number.
void nm_create_planet_names(PLT_planet* bodies, int count);
void nm_create_planet_city_names(PLT_planet* bodies, int count);
