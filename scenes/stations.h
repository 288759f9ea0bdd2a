// stations.h: a space station of any type before the camera, in the started game.
#pragma once
#include "ships/hw_station.h"

// Makes Earth's station anew as one of that type, and moves the origin there. Its docked ships stay;
// the player's is out of sight.
HWSTT_station& scene_make_station(int type);

struct Scene_station_view {
    float radii = 2.5f;     // from its centre
    int32_t from_sun = 0;   // thousandths of a degree around its axis: 0 by day, 180,000 by night
    int32_t elevation = 0;  // likewise, towards its top
};
void scene_look_at_station(const HWSTT_station& station, const Scene_station_view& view);
void scene_look_from_bay(const HWSTT_station& station);  // along the circle of bays, under the canopy
