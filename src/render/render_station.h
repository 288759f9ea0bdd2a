// render_station.h: draws space stations component by component, with their rings turned as they are now.
#pragma once
#include "base/maths.h"

struct HWSTT_station;

// Draws a single station, first everything solid, then its glass, with the camera and light that the caller
// has set. `detail`: 0 draws all components, 3 only the largest.
void rnst_render_station(const HWSTT_station& station, const MTT_vector& position, int detail, float scale,
                         int32_t x, int32_t y, int32_t z);

// ---- all stations in the world that the camera sees
void rnst_render_stations();  // draws their solid components
// Draws the glass of the stations that rnst_render_stations has just drawn. Call this after all solid objects
// are drawn.
void rnst_render_glass();
