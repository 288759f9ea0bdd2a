#include "weapons/collision/packed.h"

#include "ships/hw_ship.h"
#include "weapons/debris.h"

static_assert(HWSH_MAX_SHIPS <= CO_MAX_PACKED && HWEX_MAX_DEBRIS <= CO_MAX_PACKED);

void co_move_packed(COT_packed& packed, int index, const MTT_vector& position) {
    packed.x[index] = position.x;
    packed.y[index] = position.y;
    packed.z[index] = position.z;
}

void co_add_packed(COT_packed& packed, int slot, const MTT_vector& position, float radius) {
    const int index = packed.count++;
    packed.slot[index] = slot;
    packed.radius[index] = radius;
    packed.reach[index] = 0;
    co_move_packed(packed, index, position);
}

void co_pack_ships(COT_packed& ships) {
    ships.count = 0;
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        const HWSHT_ship& ship = hwsh_ships[i];
        if (ship.object && !ship.far) co_add_packed(ships, i, ship.object->position, ship.radius);
    }
}

void co_pack_debris(COT_packed& debris) {
    debris.count = 0;
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        const HWEXT_debris& piece = hwex_debris[i];
        if (piece.type && !piece.pull_state) co_add_packed(debris, i, piece.object.position, piece.radius);
    }
}

// In a crowded system half of each tick is spent here, so co_find_packed is compiled a second time, for the
// wider registers of newer processors. Both versions return the same results.
#if defined(__x86_64__) && !defined(CORVANE_SANITIZE)
[[gnu::target_clones("avx2", "default")]]
#endif
int co_find_packed(const COT_packed& packed, int first, const MTT_vector& centre, float radius, float reach) {
    constexpr float MARGIN = 0.9999f;  // makes distances a little smaller, so rounding errors hide no object
    // Uses & instead of &&: without branches the compiler can test several objects at once.
    const auto is_out_of_reach = [&packed, centre, radius, reach](int i) {
        const float x = packed.x[i] - centre.x, y = packed.y[i] - centre.y, z = packed.z[i] - centre.z;
        const float squared = (x * x + y * y + z * z) * MARGIN, radii = radius + packed.radius[i];
        return int(squared > reach * reach) & int(squared > radii * radii) &
               int(squared > packed.reach[i] * packed.reach[i]);
    };
    // Skips blocks of 16 objects that are all out of reach. Then tests the objects one by one. The pragma
    // keeps the compiler from writing the inner loop out 16 times.
    constexpr int BLOCK = 16;
    for (; first + BLOCK <= packed.count; first += BLOCK) {
        int rejected = 0;
#pragma GCC unroll 1
        for (int i = 0; i < BLOCK; ++i) rejected += is_out_of_reach(first + i);
        if (rejected < BLOCK) break;
    }
    while (first < packed.count && is_out_of_reach(first)) ++first;
    return first;
}
