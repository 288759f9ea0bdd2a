// collision_rocks.h: the steps of the collision pass for a ring's asteroids, which never move, and their
// fragments.
#pragma once

void co_det_ship_asteroid_collision();       // ships and fragments push each other apart
void co_det_ship_ring_asteroid_collision();  // a ship is set back by one and a half times its speed
void co_det_asteroid_asteroid_collision();   // fragments among themselves
void co_det_asteroid_station_collision();    // a fragment that reaches a station explodes
