// collision_rocks.h: the steps of the collision pass that concern the asteroids of a planet's ring, which
// never move, and the fragments of asteroids that have burst.
#pragma once

void co_det_ship_asteroid_collision();       // ships and fragments of asteroids push each other apart
void co_det_ship_ring_asteroid_collision();  // whole asteroids push ships back
void co_det_asteroid_asteroid_collision();   // fragments of asteroids push each other apart
void co_det_asteroid_station_collision();    // a fragment of an asteroid that reaches a station explodes
