// render_ship.h: draws ships component by component, with the flames of their engines, police lights and
// tractor beams.
#pragma once
#include "base/maths.h"
#include "surface/weather/fractal_cloud.h"

struct D3DT_matrix;
struct SDSHT_ship;

// ---- a single ship, with the camera and light that the caller has set

// Draws the ship with its flames, whose length depends on acceleration and speed. Also sets `world_position`
// in each component.
void rnsh_render_comp_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           float acceleration, float speed);
// Draws the ship without flames, for windows with information. The component with the index `marked` glows,
// -1 for none.
void rnsh_render_info_ship(SDSHT_ship& ship, const MTT_vector& position, int32_t x, int32_t y, int32_t z,
                           int marked);

// ---- all ships in the world that the camera sees

// Aims the weak light that falls on the shaded side of ships and stations. Call it for each view of the
// scene, after the camera is set.
void rnsh_aim_shade_light();
// Switches to the shader SH_HULL_VS, which adds a weak light for sides in shadow. `ambient`: colour of the
// ambient light, 0x00RRGGBB.
void rnsh_set_shade(uint32_t ambient);
// Sets sunlight and all states for the hulls of ships. Missiles, debris and fragments are drawn with them,
// too.
void rnsh_set_sunlit_hull_states();
// Leaves out the ship in whose cockpit the camera is. Also fills the list of ships under the mouse
// (projection.h).
void rnsh_render_ships();
// Adds a flame for the next call of rnsh_render_flames. `mesh` is its row in the Poly Table. The flame is
// twice `scale` wide. `length` is a factor for its length; values above 4 count as 4, and the sign doesn't
// matter.
void rnsh_add_flame(int32_t mesh, const D3DT_matrix& place, float scale, float length);

// ---- objects that glow. Call these functions after all solid objects are drawn. `side` chooses the objects
// behind the clouds (as the camera sees them), the objects in front of the clouds, or all objects.

// Draws the flames that rnsh_add_flame has collected, if they are on the chosen side of the clouds. Flames on
// the other side wait for the next call.
void rnsh_render_flames(FRCLT_side side = FRCL_EITHER_SIDE);
void rnsh_render_police_lights(FRCLT_side side);
void rnsh_render_tractor_beams(FRCLT_side side);
