// geometry_block.h: a geometry block is one model that contains many small shapes, like all shots of one
// kind, so that a single call draws them all.
//
// The vertices of a block are positions in the world. The shapes follow one another in its arrays, without
// unused vertices or indices between them.
#pragma once
#include "mesh/poly_def.h"

// A model that contains many segments of vapour trails, or many shots.
using HWT_trail_poly_def = INT_d3d_poly_def;

// Empties a geometry block. The first call also allocates room for this many vertices and indices. `label`
// names the block in the log of allocations.
void hw_init_block(HWT_trail_poly_def& block, const char* label, int vertices, int indices, uint16_t texture);
void hw_reposition_block(HWT_trail_poly_def& block, const MTT_vector& offset);  // moves all vertices

inline MTT_vector hw_det_place(const D3DT_vertex& vertex) {
    return {vertex.x, vertex.y, vertex.z};
}
inline void hw_set_place(D3DT_vertex& vertex, const MTT_vector& position) {
    vertex.x = position.x;
    vertex.y = position.y;
    vertex.z = position.z;
}
void hw_move_vertex(D3DT_vertex& vertex, const MTT_vector& way, double factor = 1);  // moves by way * factor
