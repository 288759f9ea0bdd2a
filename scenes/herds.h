// herds.h: shows the animals below the player's ship. The surface of a planet with life must be loaded
// (ground.h).
#pragma once
#include "scenes/ground.h"

// Holds the ship `height` above the ground by day, looking a little down, and lets the animals roam for 299
// ticks.
void scene_view_herds(const Ground_place& place, double height);
