// render_ship.h: draws ships, component by component, each where it stands just now.
#pragma once
#include "base/maths.h"
#include "surface/weather/fractal_cloud.h"

struct D3DT_matrix;
struct SDSHT_ship;

// ---- one ship, in the view and light that the caller has set
// Also leaves in each component its place in the world. Acceleration and speed make the flames.
void rnsh_render_comp_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           float acceleration, float speed);
// Without flames; the marked component glows, -1 for none.
void rnsh_render_info_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           int marked);

// ---- all ships of the world that the camera sees
void rnsh_aim_shade_light();            // once a picture, when its view is set
void rnsh_set_shade(uint32_t ambient);  // through SH_HULL_VS, for stations too
void rnsh_set_sunlit_hull_states();     // also for what has broken off them
void rnsh_render_ships();               // those under the mouse join the list of projection.h
// One more for the next call: a model of the flames, as wide as twice the scale; the length counts up to 4.
void rnsh_add_flame(int32_t mesh, const D3DT_matrix& place, float scale, float length);
// Of the ships just drawn; they shine over all that was drawn before them. The others wait.
void rnsh_render_flames(FRCLT_side side = FRCL_EITHER_SIDE);
void rnsh_render_police_lights(FRCLT_side side);  // they do so too
void rnsh_render_tractor_beams(FRCLT_side side);  // and these
