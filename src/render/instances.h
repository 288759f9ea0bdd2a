// instances.h: many things of few models (trees, parts of buildings and animals), with one draw for each
// model.
//
// Whoever draws them has a list: add what is in sight, set the states, render. They are lit by light 0 and
// the ambient light, without highlights, and lie in the fog of the D3D_FOG states. Any pixel shader goes with
// it.
#pragma once
#include <cstdint>

#include "device/picture/d3d_lib.h"

struct RNT_instances {
    int count, room;
    D3DT_matrix* worlds;
    uint64_t* order;          // the model's row in the high half, the place in `worlds` in the low
    D3DT_instance* gathered;  // those of one model, while it is drawn
};
void rn_create_instances(RNT_instances& list, int room, const char* label);  // start-up

// Left out when the row names no model, or the list is full. Those of one model are drawn in this order.
void rn_add_instance(RNT_instances& list, uint16_t model, const D3DT_matrix& world);
void rn_add_instance(RNT_instances& list, uint16_t model, const MTT_vector& position, int32_t x, int32_t y,
                     int32_t z);

// Draws and empties the list. Stages 0 and 1 get that slot of bm_textures, or with 0 each model's own
// texture.
void rn_render_instances(RNT_instances& list, uint16_t texture = 0);
