// render_building.h: draws buildings and trains. The caller sets the view, the light and the fog. While
// rn_lights_on is set, the windows glow.
#pragma once
#include <span>

#include "structures/buildings/building.h"

struct RNBDT_building {  // a building that the camera sees
    const SDBDT_building* type;
    MTT_vector position;
    int32_t x_angle, y_angle, z_angle;
    float pixels;  // size of one world unit on the screen, at this distance; decides which models are drawn
};
// Draws the buildings, which must be sorted from near to far. `detail_level` goes from 0, where everything is
// drawn, to 3, where small components are left out.
void rnbd_render_buildings(std::span<const RNBDT_building> buildings, int detail_level);
// Draws a single building, lit by the ambient light that the caller has set. Its components always have their
// finest models; `detail_level` only decides which small components are drawn: with 0 all of them, with 3
// none. The angles are thousandths of a degree.
void rnbd_render_building(const SDBDT_building& type, const MTT_vector& position, int detail_level, int32_t x,
                          int32_t y, int32_t z);

// Adds a train, turned by the angles x, y and z, to the list that rnbd_render_trains draws and empties. Draw
// no buildings between these calls: they use the same list.
void rnbd_add_train(const MTT_vector& position, int32_t x, int32_t y, int32_t z);
void rnbd_render_trains();

void rnbd_init();  // called at start-up: allocates the list of components to draw
