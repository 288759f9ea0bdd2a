// navigation.h: the floating origin, and which bodies the player is near.
//
// World positions are single-precision numbers, exact only near 0, so the world is moved back whenever the
// player has come far from it. PLT_planet's own positions stay: they say where bodies stand before any move.
#pragma once
#include "base/maths.h"

extern MTT_vector nv_origin_offset;     // all moves so far added up; saved
extern MTT_vector nv_origin_reference;  // where the player was at the last one; saved

// Moves the whole world, player included, when his ship is more than 1,000,000 from its origin.
void nv_update_origin();
void nv_centre_origin();  // at once

// ---- where the player is
extern int32_t nv_local_planet;     // the body that he is near
extern int32_t nv_near_planets[3];  // the nearest bodies, nearest first; -1 none
// Finds them, once a frame, after the target lists are built. A body that he comes near is explored, and its
// surface or ring is loaded until he has left.
void nv_det_local_planet();
