// render_ship.h: draws ships, component by component, each where it stands just now.
#pragma once
#include "frame/maths.h"

struct SDSHT_ship;

// Draws a ship in the current view and light, and leaves in each component its place in the world.
// Acceleration and speed make the flames.
void rnsh_render_comp_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           float acceleration, float speed);
// The same for a view in a window, without flames; the marked component glows, -1 for none.
void rnsh_render_info_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           int marked);

// All ships of the world that the camera sees. Those under the mouse join the list of projection.h.
void rnsh_render_ships();
