// render_building.h: draws buildings and trains, in the view, light and fog that the caller has set. Their
// windows shine while rn_lights_on is set.
#pragma once
#include <span>

#include "structures/buildings/building.h"

struct RNBDT_building {  // one that is in sight
    const SDBDT_building* type;
    MTT_vector position;
    int32_t x_angle, y_angle, z_angle;
    float pixels;  // that a unit of length takes at its distance; chooses among each part's models
};
// Nearest first; each model is drawn once for all. With the detail level, 0 to 3, small parts are left out.
void rnbd_render_buildings(std::span<const RNBDT_building> buildings, int detail_level);
// One alone, with its finest models, in the caller's ambient light too.
void rnbd_render_building(const SDBDT_building& type, const MTT_vector& position, int detail_level, int32_t x,
                          int32_t y, int32_t z);

void rnbd_add_train(const MTT_vector& position, int32_t x, int32_t y, int32_t z);
void rnbd_render_trains();  // those added since the last call

void rnbd_init();  // start-up
