// geometry_block.h: one model that holds all shots of a kind, or all pieces of trail of one period.
//
// Its vertices stand in the world and lie without gaps, so that one draw shows them all.
#pragma once
#include "mesh/poly_def.h"

using HWT_trail_poly_def = INT_d3d_poly_def;  // but in none of their pools

// Empties it; the first call takes its memory.
void hw_init_block(HWT_trail_poly_def& block, const char* label, int vertices, int indices, uint16_t texture);
void hw_reposition_block(HWT_trail_poly_def& block, const MTT_vector& offset);

inline MTT_vector hw_det_place(const D3DT_vertex& vertex) {
    return {vertex.x, vertex.y, vertex.z};
}
inline void hw_set_place(D3DT_vertex& vertex, const MTT_vector& place) {
    vertex.x = place.x;
    vertex.y = place.y;
    vertex.z = place.z;
}
void hw_move_vertex(D3DT_vertex& vertex, const MTT_vector& way, double factor = 1);
