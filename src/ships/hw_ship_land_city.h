// hw_ship_land_city.h: the part of a landing that leads onto a city's pad. hw_ship_land.h has its beginning,
// and the take-off.
#pragma once
#include "ships/hw_ship.h"

struct FRBDT_city;

// Where it lands or has landed. Null when that planet's cities aren't loaded, and for towns: they have no
// pads.
const FRBDT_city* hwshld_find_city(const HWSHT_ship& ship);
// The city of the loaded surface that the ship is over, or near enough to land at; -1 none.
int hwshld_find_landing_city(const HWSHT_ship& ship);
// Chooses land_point and its pad, land_stage, in the city land_settlement. False when no spot is free, or the
// cities of land_planet aren't loaded: the point is then somewhere above the site.
bool hwshld_find_landing_spot(HWSHT_ship& ship);
// Puts a ship that has landed out of sight onto a spot of its destination. The same result.
bool hwshld_place_on_landing_site(HWSHT_ship& ship);

// Landing bases once stood elsewhere. Brings ships of a game saved then, which stand on a pad, land on it or
// leave it, to where that pad is now.
void hwshld_follow_moved_pads();

// ---- one tick of a mode
void hwshld_fly_to_city(HWSHT_ship& ship);        // HWSH_CITY_FLYING_TO
void hwshld_climb_to_approach(HWSHT_ship& ship);  // HWSH_CITY_CLIMBING
void hwshld_fly_over_spot(HWSHT_ship& ship);      // HWSH_CITY_FLYING_OVER
void hwshld_descend_to_spot(HWSHT_ship& ship);    // HWSH_CITY_DESCENDING

// Once a tick, from the collisions: a ship whose way to its pad stays blocked gives up and climbs away.
void hwshld_count_building_pushes(HWSHT_ship& ship, bool pushed);
