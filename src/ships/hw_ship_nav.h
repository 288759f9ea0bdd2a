// hw_ship_nav.h: flying to a destination and around the obstacles on the way; the player's autopilot.
//
// To send a ship somewhere, set its destination and then the mode HWSH_FLYING_TO. On arrival the mode becomes
// HWSH_ENDED, or HWSH_BY_HAND for the player's ship.
#pragma once
#include "ships/hw_ship.h"

enum : uint8_t {            // nav_stage: how far the flight to the destination has come
    HWSHNV_NEW = 0,         // the route isn't planned yet
    HWSHNV_STRAIGHT = 1,    // flies straight to the destination
    HWSHNV_DETOUR = 2,      // flies to a waypoint beside an obstacle
    HWSHNV_ARRIVED = 3,     // is near the destination, and only slows down
    HWSHNV_CLIMB = 4,       // climbs away from the local planet
    HWSHNV_CLIMB_HIGH = 5,  // climbs farther away, because the player has asked for it
    HWSHNV_DESCEND = 6,     // flies straight down to a point above the ground
    HWSHNV_AROUND = 7,      // flies around the planet, to a destination on its other side
};

// ---- destinations. `arrival_radius` is the radius of the destination. The flight ends within 2.5 times this
// radius of `point`, or within 14,000 units if that is more (1,000 units for ships of a squadron).
void hwshnv_set_destination(HWSHT_ship& ship, int32_t kind, int32_t id, const MTT_vector& point,
                            float arrival_radius);
// If the planet has a ring of asteroids, the ship flies to a random point in the middle of the ring, on the
// side where the ship is now.
void hwshnv_set_planet_destination(HWSHT_ship& ship, int planet);
void hwshnv_set_station_destination(HWSHT_ship& ship, int slot);
void hwshnv_set_city_destination(HWSHT_ship& ship, int planet, int city);
void hwshnv_set_town_destination(HWSHT_ship& ship, int planet, int town);
// Sends the player's ship to a point 4,000 units above a vertex of the planet's model. If the autopilot is
// already on, disengages it instead. Returns SC_SUCCESS or SC_NOT_IN_FREE_FLIGHT.
int hwshnv_fly_to_planet_point(HWSHT_ship& ship, int planet, int vertex);
// Makes the ship brake to a standstill, which ends its flight.
void hwshnv_cancel_destination(HWSHT_ship& ship);

// ---- flying to the destination
// Flies one tick towards the destination. The mode HWSH_FLYING_TO ends on arrival. Other modes that call this
// must look for the arrival themselves.
void hwshnv_fly_to_destination(HWSHT_ship& ship);
// A climb of the kind HWSHNV_CLIMB_HIGH ends at this distance from the planet's centre, in planet radii.
constexpr double HWSHNV_CLIMBED_HIGH = 2.2;
// Makes the ship climb straight up from the local planet, until it is `radii` planet radii away from the
// planet's centre. For more than 1.4 radii, set nav_stage to HWSHNV_CLIMB_HIGH afterwards.
void hwshnv_set_climb_point(HWSHT_ship& ship, double radii);

// ---- the player's autopilot
extern char hwshnv_auto_pilot_text[200];  // names the destination on the flight screen
// Engages the autopilot, which flies to the player's target; if the autopilot is already on, disengages it.
// Returns SC_SUCCESS, SC_NO_TARGET if there is no target that the ship can fly to, or SC_NOT_IN_FREE_FLIGHT
// if it is docked, launching and so on.
int hwshnv_auto_pilot_request(HWSHT_ship& ship);
// Makes the autopilot climb high above the local planet before it flies on.
void hwshnv_avoid_planet(HWSHT_ship& ship);
