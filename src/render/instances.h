// instances.h: draws many copies of a few models quickly: trees, and the parts of buildings and animals.
//
// All copies of one model are drawn together. Each caller has a list of its own: it adds the copies that the
// camera sees, sets the drawing states, and renders the list. Copies are lit by the current light and the
// ambient light, without highlights, and fade into the fog. Any pixel shader can be used.
#pragma once
#include <cstdint>

#include "device/picture/d3d_lib.h"

struct RNT_instances {    // a list of copies of models
    int count, room;      // number of copies in the list, and the greatest possible number
    D3DT_matrix* worlds;  // world matrix of each copy
    // A sort key for each copy, so that copies of the same model are drawn together. High half: the model's
    // row in the Poly Table, low half: index in `worlds`.
    uint64_t* order;
    D3DT_instance* gathered;  // buffer for the copies of one model, while they are drawn
};
// Allocates a list, at start-up. `label` names it in reports about memory.
void rn_create_instances(RNT_instances& list, int room, const char* label);

// These two functions add a copy of a model to the list. `model` is its row in the Poly Table. If there is no
// such model or if the list is full, the copy is left out.
void rn_add_instance(RNT_instances& list, uint16_t model, const D3DT_matrix& world);
void rn_add_instance(RNT_instances& list, uint16_t model, const MTT_vector& position, int32_t x, int32_t y,
                     int32_t z);

// Draws all copies in the list, and empties the list. `texture` is the slot of a texture for all copies; with
// slot 0 each model has its own texture.
void rn_render_instances(RNT_instances& list, uint16_t texture = 0);
