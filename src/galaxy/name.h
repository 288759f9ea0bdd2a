// name.h: names for planets, moons, cities and towns. A system gets the same names on every visit.
#pragma once

struct PLT_planet;

// Reads the names of cities from galaxy/city.txt and galaxy/alien.txt. If a file is missing or holds no name,
// the program ends with a message.
void nm_load_city_names();

// Names a body by its number: "3" for the third planet, "3A" for its first moon.
void nm_create_numbered_name(PLT_planet& body);
// Names all bodies of a system except the sun. Restarts the random generator from the star's Hipparcos
// number.
void nm_create_planet_names(PLT_planet* bodies, int count);
// Names all cities and towns of a system that have no name yet. Restarts the random generator from the star's
// Hipparcos number.
void nm_create_planet_city_names(PLT_planet* bodies, int count);
