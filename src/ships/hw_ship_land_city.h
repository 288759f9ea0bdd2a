// hw_ship_land_city.h: the approach to a city and the landing on its pads. The first steps of every landing,
// and the take-off, are in hw_ship_land.h.
#pragma once
#include "ships/hw_ship.h"

struct FRBDT_city;

// Returns the city where the ship lands or has landed. Returns null if the cities of that planet aren't
// loaded, or if the ship is at a town, because towns have no landing pads.
const FRBDT_city* hwshld_find_city(const HWSHT_ship& ship);
// Returns the index of the city that is near enough for the ship to land there, or -1. Only knows the planet
// whose surface is loaded.
int hwshld_find_landing_city(const HWSHT_ship& ship);
// Chooses a free spot on a landing pad of the city `land_settlement`, and sets land_point and land_stage. If
// no spot is free or the cities of `land_planet` aren't loaded, sets land_point to a point above the city and
// returns false.
bool hwshld_find_landing_spot(HWSHT_ship& ship);
// A distant ship that lands at a city chooses no landing spot. When the player comes near, call this to put
// the ship on a free spot. Returns false if no spot is free.
bool hwshld_place_on_landing_site(HWSHT_ship& ship);

// For saved games of older versions, in which the landing pads of human cities stood elsewhere. If a ship
// stands on a pad, or is just landing or taking off there, moves the ship along to the pad's new position.
void hwshld_follow_moved_pads();

// ---- flying one tick of the mode that stands beside each function
void hwshld_fly_to_city(HWSHT_ship& ship);        // HWSH_CITY_FLYING_TO
void hwshld_climb_to_approach(HWSHT_ship& ship);  // HWSH_CITY_CLIMBING
void hwshld_fly_over_spot(HWSHT_ship& ship);      // HWSH_CITY_FLYING_OVER
void hwshld_descend_to_spot(HWSHT_ship& ship);    // HWSH_CITY_DESCENDING

// Makes a ship give up its landing if buildings block the way: when they have pushed the ship back 100 times,
// it climbs away. The collision code calls this once a tick, and says whether a building has `pushed` the
// ship back in this tick.
void hwshld_count_building_pushes(HWSHT_ship& ship, bool pushed);
