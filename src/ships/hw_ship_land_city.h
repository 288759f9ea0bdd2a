// hw_ship_land_city.h: landing on the pads of a city. How a landing begins, and how ships take off, is in
// hw_ship_land.h.
#pragma once
#include "ships/hw_ship.h"

struct FRBDT_city;

// Returns the city where the ship lands or has landed. Returns null if the cities of that planet aren't
// loaded, or if the ship is at a town, because towns have no landing pads.
const FRBDT_city* hwshld_find_city(const HWSHT_ship& ship);
// Returns the city of the loaded surface that is near enough for the ship to land at, or -1.
int hwshld_find_landing_city(const HWSHT_ship& ship);
// Chooses a free spot on a landing pad of the city `land_settlement`, and sets land_point and land_stage. If
// no spot is free or the cities of `land_planet` aren't loaded, sets land_point to a point above the city and
// returns false.
bool hwshld_find_landing_spot(HWSHT_ship& ship);
// Puts a ship that has landed far from the player on a landing spot of its destination. Returns false if it
// has found no free spot.
bool hwshld_place_on_landing_site(HWSHT_ship& ship);

// Moves ships from a saved game to where the landing pads are now. In older versions of the game the pads
// stood elsewhere, and these ships stand on a pad, land on it or leave it.
void hwshld_follow_moved_pads();

// ---- flying one tick of a mode
void hwshld_fly_to_city(HWSHT_ship& ship);        // one tick of the mode HWSH_CITY_FLYING_TO
void hwshld_climb_to_approach(HWSHT_ship& ship);  // one tick of the mode HWSH_CITY_CLIMBING
void hwshld_fly_over_spot(HWSHT_ship& ship);      // one tick of the mode HWSH_CITY_FLYING_OVER
void hwshld_descend_to_spot(HWSHT_ship& ship);    // one tick of the mode HWSH_CITY_DESCENDING

// Gives up a landing whose route is blocked. The collisions call this once a tick, and `pushed` says whether
// a building has just pushed the ship back. After 100 pushes the ship climbs away.
void hwshld_count_building_pushes(HWSHT_ship& ship, bool pushed);
