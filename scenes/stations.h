// stations.h: puts a space station of any type in front of the camera. The game must have been started.
#pragma once
#include "ships/hw_station.h"

// Replaces Earth's station by one of this type, and moves the origin of the world there. Removes all other
// ships, and moves the player's ship out of sight.
HWSTT_station& scene_make_station(int type);

// From where to look at a station. Angles are thousandths of a degree.
struct Scene_station_view {
    float radii = 2.5f;     // distance from the station's centre, in radii of the station
    int32_t from_sun = 0;   // direction around the station: 0 shows its sunlit side, 180,000 its dark side
    int32_t elevation = 0;  // how much the camera looks down at the station; below 0 it looks up
};
void scene_look_at_station(const HWSTT_station& station, const Scene_station_view& view);
// Places the camera at one of the docking bays, which form a circle below the station's roof. The camera
// looks along this circle, towards a bay a quarter of the circle farther on.
void scene_look_from_bay(const HWSTT_station& station);
