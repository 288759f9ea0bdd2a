// fractal_buffers.h: the vertex and index buffers of the ground and water that are shown.
//
// The faces are divided into groups of neighbours. A group that is out of view isn't drawn at all. Any other
// group takes three draw calls: one for its land, one for its open water, and one for the water at its
// shores.
#pragma once
#include <cstddef>

#include "device/picture/d3d_lib.h"

constexpr int FR_GROUPS = 30;
// The buffers of a group have room for 2,433 faces with three corners each. All groups together have room for
// the largest mesh (FR_MAX_FACES).
constexpr int FR_GROUP_CORNERS = 7'299;

// A group of neighbouring faces of the ground, which are drawn together
struct FRT_vb_group {
    MTT_vector centre;  // centre of a sphere around the group, relative to the planet's centre
    float radius;       // radius of the sphere around the group
    // True if the group has taken faces from full groups. They may lie outside the sphere around this group,
    // so it is drawn even if the sphere is out of view.
    bool always_drawn;
    // About how many faces the group had before they were split. This shows how large the group will get.
    int face_count;
    int land_corners;  // number of indices in the group's land buffer
    // Numbers of indices in the group's water buffer: first those of the open water, then those of the water
    // at shores
    int water_corners, shore_corners;
};
extern FRT_vb_group fr_vb_groups[FR_GROUPS];        // groups of faces of the ground that is being built
extern FRT_vb_group fr_vb_groups_drawn[FR_GROUPS];  // groups of faces of the ground that is shown

struct FRT_buffers {
    D3DT_buffer *vertices, *indices;
};
extern FRT_buffers fr_land_buffers[FR_GROUPS], fr_water_buffers[FR_GROUPS];
extern int fr_drawn_buffer_count;  // draw calls for the land or the water, whichever was drawn last

// These two functions create the vertex and index buffers that don't exist yet. They return 0, or log an
// error and return 1 if a buffer can't be created.
int fr_create_vb();
int fr_create_ib();
// These two functions release the vertex buffers and the index buffers. fr_release_vb also releases the
// buffers of grass and of a ring's rocks. Afterwards no ground is drawn until fr_restore_buffers is called or
// new ground is complete.
void fr_release_vb();
void fr_release_ib();
// After the buffers have been released: creates them again, and fills them with the ground and grass that the
// player saw before. Don't call this while the next ground is being built.
void fr_restore_buffers();

// Fills the buffers with the newly built ground and its water, which are drawn from then on. If a buffer is
// missing and can't be created, logs an error and does nothing.
void frsd_create_d3d_vertex_lists();

// ---- for all buffers of the surface. They are filled in main memory, and sent to the graphics card when
// unlocked.

// Allocates the memory in which the contents of a new buffer are written, and returns the buffer. If there
// isn't enough memory, logs the text `failure`, releases the buffer and returns null.
D3DT_buffer* fr_reserve_buffer(D3DT_buffer* buffer, const char* failure);
// These two functions return the memory to fill. If the buffer is null or has no memory, they log an error
// and return null.
void* fr_lock_vb(D3DT_buffer* buffer);
uint16_t* fr_lock_ib(D3DT_buffer* buffer);
void fr_unlock_vb(D3DT_buffer* buffer, size_t bytes);  // sends the first `bytes` bytes to the graphics card
void fr_unlock_ib(D3DT_buffer* buffer, int indices);   // sends the first `indices` indices
