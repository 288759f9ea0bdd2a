// render_station.h: draws space stations, component by component, with their rings as they stand just now.
#pragma once
#include "base/maths.h"

struct HWSTT_station;

// One station, in the view and light that the caller has set. Detail: 0 all of it, 3 the least.
void rnst_render_station(const HWSTT_station& station, const MTT_vector& position, int detail, float scale,
                         int32_t x, int32_t y, int32_t z);

// ---- all stations of the world that the camera sees
void rnst_render_stations();  // what is solid of them
void rnst_render_glass();     // of those just drawn; all that is seen through it must have been drawn
