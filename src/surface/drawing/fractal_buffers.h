// fractal_buffers.h: the land and water that are shown, in groups of neighbouring faces. A group is culled
// as a whole and takes one draw for its land, one for its water.
#pragma once
#include "device/picture/d3d_lib.h"

constexpr int FR_GROUPS = 30;
constexpr int FR_GROUP_CORNERS = 7'299;  // three to a face; all groups together hold more than any mesh

struct FRT_vb_group {
    MTT_vector centre;  // of a sphere around it, in the mesh's frame
    float radius;
    bool no_cull;                     // it has taken faces outside of that sphere
    int face_count;                   // base faces
    int land_corners, water_corners;  // in its index buffers
};
extern FRT_vb_group fr_vb_groups[FR_GROUPS];        // of the cycle under way
extern FRT_vb_group fr_vb_groups_drawn[FR_GROUPS];  // of the surface that is shown

struct FRT_buffers {
    D3DT_buffer *vertices, *indices;
};
extern FRT_buffers fr_land_buffers[FR_GROUPS], fr_water_buffers[FR_GROUPS];
extern int fr_drawn_buffer_count;  // by the last pass

// Those that are missing are made. Nothing is drawn after a release until the next cycle ends.
void fr_create_vb();
void fr_create_ib();
void fr_release_vb();
void fr_release_ib();

void frsd_create_d3d_vertex_lists();  // fills them from the active mesh
