// cities.h: for tests that take place in the cities and towns of a planet.
#pragma once
#include "scenes/cities.h"
#include "ships/hw_ship.h"
#include "support/ground.h"
#include "support/models.h"

// Two stars, by their number in the Hipparcos catalogue (HIP), and for each the planet that has settlements.
constexpr int LARGE_CITY_HIP = 70'890, LARGE_CITY_BODY = 11;
constexpr int ALIEN_HIP = 53'740, ALIEN_BODY = 8;  // has a spaceport, a city and a town

// Loads the ground of a body, builds all its settlements (cities and towns), and returns settlement `number`.
inline FRBDT_city& enter_settlement(int hip, int body, int number) {
    if (!scene_enter_ground(hip, body)) abort();
    scene_lay_out_cities();
    return frbd_city_db.cities[number];
}
