// packed.h: places and radii of all ships, debris or shots side by side, for whoever compares many with many.
//
// A ship's record is tens of kilobytes long, so going through them is slow. These arrays only reject, with a
// margin; what they let through is for the exact test to decide.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int CO_MAX_PACKED = 1'200;
struct COT_packed {  // in the order of their slots
    int count;
    int32_t slot[CO_MAX_PACKED];
    float x[CO_MAX_PACKED], y[CO_MAX_PACKED], z[CO_MAX_PACKED], radius[CO_MAX_PACKED];
    float reach[CO_MAX_PACKED];  // 0, or from how far away this one wants to be found
};

// As they stand now. Whoever moves one afterwards tells co_move_packed.
void co_pack_ships(COT_packed& ships);    // without those that are far from the player
void co_pack_debris(COT_packed& debris);  // the loose pieces
void co_add_packed(COT_packed& packed, int slot, const MTT_vector& position, float radius);
void co_move_packed(COT_packed& packed, int entry, const MTT_vector& position);

// The first entry from `first` on that may touch the sphere, or whose centre may lie within `reach` of the
// sphere's or within its own reach. `count` when there is none.
int co_find_packed(const COT_packed& packed, int first, const MTT_vector& centre, float radius, float reach);

// False when the line, along a unit vector, surely misses every box of that half width around the centre.
inline bool co_may_lie_on_line(const MTT_vector& origin, const MTT_vector& axis, const MTT_vector& centre,
                               float radius) {
    const float x = centre.x - origin.x, y = centre.y - origin.y, z = centre.z - origin.z;
    const float along = x * axis.x + y * axis.y + z * axis.z;
    return (x * x + y * y + z * z) * 0.9999f - along * along <= 2.01f * radius * radius;
}
