// packed.h: a quick search for objects near each other, among many ships, pieces of debris or shots.
//
// The record of a ship has tens of kilobytes, so going through all of them is slow. Here positions and radii
// lie side by side in arrays of their own. The search only rejects what is surely too far away: test
// exactly what it returns.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int CO_MAX_PACKED = 1'200;
struct COT_packed {  // objects in the order of their slots
    int count;
    int32_t slot[CO_MAX_PACKED];  // slot of each object in its own pool
    float x[CO_MAX_PACKED], y[CO_MAX_PACKED], z[CO_MAX_PACKED], radius[CO_MAX_PACKED];
    // co_find_packed also finds the object if it is within this distance of the centre of the search; 0: only
    // if it touches.
    float reach[CO_MAX_PACKED];
};

// Both fill the arrays with the current positions. If you move an object afterwards, call co_move_packed.
void co_pack_ships(COT_packed& ships);    // near ships only: those less than HWSH_FAR from the player
void co_pack_debris(COT_packed& debris);  // leaves out pieces that a collector pulls
void co_add_packed(COT_packed& packed, int slot, const MTT_vector& position, float radius);
void co_move_packed(COT_packed& packed, int index, const MTT_vector& position);

// Returns the first index from `first` on of an object that may touch this sphere, or whose centre may be at
// most `reach` from that of the sphere, or at most the object's own reach. Returns `count` if there is none.
int co_find_packed(const COT_packed& packed, int first, const MTT_vector& centre, float radius, float reach);

// Returns false if a line surely misses the cube with this half width around the centre. `direction` is a
// unit vector.
inline bool co_may_lie_on_line(const MTT_vector& origin, const MTT_vector& direction,
                               const MTT_vector& centre, float half_width) {
    const float x = centre.x - origin.x, y = centre.y - origin.y, z = centre.z - origin.z;
    const float along = x * direction.x + y * direction.y + z * direction.z;
    return (x * x + y * y + z * z) * 0.9999f - along * along <= 2.01f * half_width * half_width;
}
