// navigation.h: the floating origin, and which bodies the player is near.
//
// World positions are single-precision numbers, which are exact only near 0. So whenever the player is far
// from the origin, everything is moved until the player is at the origin again. Only `position` and
// `station_position` of PLT_planet are never moved: they are relative to the sun.
#pragma once
#include "base/maths.h"

// Saved games hold nv_origin_offset and nv_origin_reference.
extern MTT_vector nv_origin_offset;     // how far the origin has moved since the last jump
extern MTT_vector nv_origin_reference;  // the player's position when the origin last moved

// Calls nv_centre_origin if the player's ship is more than 1,000,000 world units from the origin.
void nv_update_origin();
void nv_centre_origin();  // moves the whole world so that the player's ship is at the origin

// ---- where the player is
extern int32_t nv_local_planet;     // body whose surface or ring is loaded, else the nearest planet or moon
extern int32_t nv_near_planets[3];  // the three nearest planets or moons, nearest first; -1: there are fewer
// Called in each frame after the target lists are built: sets nv_local_planet and nv_near_planets. When the
// player comes near a body, marks the body as explored and loads its surface or ring; when the player has
// left, unloads the surface or ring again.
void nv_det_local_planet();
