// packed.h: a quick search for objects near each other, among many ships, pieces of debris or shots.
//
// The record of a ship has tens of kilobytes, so going through the records of all ships is slow. Here only
// their positions and radii are packed into arrays. The search leaves out objects that are surely too far
// away. It can return some that are a little too far, so callers must test these objects exactly.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int CO_MAX_PACKED = 1'200;
struct COT_packed {  // positions and radii of objects, in the order of their slots
    int count;
    int32_t slot[CO_MAX_PACKED];  // slot of each object in its own pool
    float x[CO_MAX_PACKED], y[CO_MAX_PACKED], z[CO_MAX_PACKED], radius[CO_MAX_PACKED];
    // Distance between the centres at which co_find_packed finds the object even if it doesn't touch the
    // sphere.
    float reach[CO_MAX_PACKED];
};

// The next two functions fill the arrays with the present positions. If you move an object afterwards, call
// co_move_packed.
void co_pack_ships(COT_packed& ships);    // leaves out distant ships
void co_pack_debris(COT_packed& debris);  // leaves out pieces that a collector pulls
void co_add_packed(COT_packed& packed, int slot, const MTT_vector& position, float radius);
void co_move_packed(COT_packed& packed, int index, const MTT_vector& position);
inline MTT_vector co_packed_position(const COT_packed& packed, int index) {
    return {packed.x[index], packed.y[index], packed.z[index]};
}

// Searches for an object near a sphere, from index `first` on. Returns its index, or `count` if there is
// none. An object is near if it touches the sphere, or if the distance of the two centres is at most `reach`,
// or at most the object's own packed.reach.
int co_find_packed(const COT_packed& packed, int first, const MTT_vector& centre, float radius, float reach);

// A quick test whether a shot can hit an object: returns false if the shot's line surely misses the cube
// around the object. `centre` is the centre of this cube, and `half_width` half its width. Four of its edges
// are parallel to the line. `direction` is a unit vector.
inline bool co_may_lie_on_line(const MTT_vector& origin, const MTT_vector& direction,
                               const MTT_vector& centre, float half_width) {
    const float x = centre.x - origin.x, y = centre.y - origin.y, z = centre.z - origin.z;
    const float along = x * direction.x + y * direction.y + z * direction.z;
    // These edges are sqrt(2) half widths away from the centre, which makes 2 when squared. 0.9999 and 2.01
    // leave room for rounding errors.
    return (x * x + y * y + z * z) * 0.9999f - along * along <= 2.01f * half_width * half_width;
}
