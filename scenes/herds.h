// herds.h: the animals below the player's ship. A living world must have been entered (ground.h).
#pragma once
#include "scenes/ground.h"

// As scene_view_ground, by day and looking a little down, when the animals have roamed for 300 frames.
void scene_view_herds(const Ground_place& place, double height);
