// hw_ship_nav.h: flying to a destination, around what stands in the way; the player's autopilot.
//
// Set a destination, then the mode HWSH_FLYING_TO. When the ship has arrived its mode is HWSH_ENDED, the
// player's HWSH_BY_HAND.
#pragma once
#include "ships/hw_ship.h"

enum : uint8_t {            // nav_stage
    HWSHNV_NEW = 0,         // no route yet
    HWSHNV_STRAIGHT = 1,    // to the destination
    HWSHNV_DETOUR = 2,      // to a waypoint beside an obstacle
    HWSHNV_ARRIVED = 3,     // slows down
    HWSHNV_CLIMB = 4,       // away from the local planet
    HWSHNV_CLIMB_HIGH = 5,  // farther, at the player's wish
    HWSHNV_DESCEND = 6,     // straight to a point above the ground
    HWSHNV_AROUND = 7,      // the planet, towards such a point
};

// ---- destinations
void hwshnv_set_destination(HWSHT_ship& ship, int32_t kind, int32_t id, const MTT_vector& point,
                            float arrival_radius);
void hwshnv_set_planet_destination(HWSHT_ship& ship, int planet);  // into its ring when it has one
void hwshnv_set_station_destination(HWSHT_ship& ship, int slot);
void hwshnv_set_city_destination(HWSHT_ship& ship, int planet, int city);
void hwshnv_set_town_destination(HWSHT_ship& ship, int planet, int town);
// The player's ship, at once: above a vertex of the planet's model. Disengages the autopilot when it flies.
void hwshnv_fly_to_planet_point(HWSHT_ship& ship, int planet, int vertex);
void hwshnv_cancel_destination(HWSHT_ship& ship);  // the ship stops, then leaves the mode

// ---- the way there
void hwshnv_fly_to_destination(HWSHT_ship& ship);  // a tick of HWSH_FLYING_TO
// Sends it away from the local planet, to so many of its radii and a tenth more.
void hwshnv_set_climb_point(HWSHT_ship& ship, double radii);

// ---- the player's autopilot
extern char hwshnv_auto_pilot_text[200];  // where it flies, as the flight screen shows it
// Engages it towards the target, or disengages it. SC_NO_TARGET when he has none that it can fly to.
int hwshnv_auto_pilot_request(HWSHT_ship& ship);
void hwshnv_avoid_planet(HWSHT_ship& ship);  // climbs away from the local planet first
