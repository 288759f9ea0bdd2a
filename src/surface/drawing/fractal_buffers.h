// fractal_buffers.h: the land and water that are shown, in groups of neighbouring faces. A group is culled
// as a whole and takes one draw for its land, one for its water.
#pragma once
#include <cstddef>

#include "device/picture/d3d_lib.h"

constexpr int FR_GROUPS = 30;
constexpr int FR_GROUP_CORNERS = 7'299;  // three to a face; all groups together hold more than any mesh

struct FRT_vb_group {
    MTT_vector centre;  // of a sphere around it, in the mesh's frame
    float radius;
    bool always_drawn;                 // it has taken faces outside of that sphere
    int face_count;                    // base faces
    int land_corners;                  // in its index buffers
    int water_corners, shore_corners;  // those at a shore follow the open water's
};
extern FRT_vb_group fr_vb_groups[FR_GROUPS];        // of the cycle under way
extern FRT_vb_group fr_vb_groups_drawn[FR_GROUPS];  // of the surface that is shown

struct FRT_buffers {
    D3DT_buffer *vertices, *indices;
};
extern FRT_buffers fr_land_buffers[FR_GROUPS], fr_water_buffers[FR_GROUPS];
extern int fr_drawn_buffer_count;  // by the last pass

// Those that are missing are made. 0, or 1 after logging the first that can't be.
int fr_create_vb();
int fr_create_ib();
// Those of grass and of a ring's rocks go too. No ground is drawn until a cycle ends or they are restored.
void fr_release_vb();
void fr_release_ib();
void fr_restore_buffers();  // between two cycles: makes them anew, with the ground and grass that were shown

void frsd_create_d3d_vertex_lists();  // fills them from the active mesh

// ---- for all buffers of the surface. They are filled in our own memory, which is all that they can lack.
// Gives a new one that memory; without it logs the failure and leaves null.
D3DT_buffer* fr_reserve_buffer(D3DT_buffer* buffer, const char* failure);
void* fr_lock_vb(D3DT_buffer* buffer);  // null after logging, as for one that couldn't be made
uint16_t* fr_lock_ib(D3DT_buffer* buffer);
void fr_unlock_vb(D3DT_buffer* buffer, size_t bytes);  // sends so much of it
void fr_unlock_ib(D3DT_buffer* buffer, int indices);
