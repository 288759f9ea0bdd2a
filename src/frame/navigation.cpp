#include "frame/navigation.h"

#include "device/sound_fx.h"

MTT_vector nv_origin_offset, nv_origin_reference;
int32_t nv_local_planet;
int32_t nv_near_planets[3] = {-1, -1, -1};

static constexpr float FARTHEST = 1'000'000;

// Whoever stores a world position has a function here that adds the offset to all of them.
static void shift_world(const MTT_vector& offset) {
    sx_reposition(offset);
}

void nv_update_origin(const MTT_vector& player) {
    if (mt_vector_length(player) <= FARTHEST) return;
    nv_origin_reference = player;
    nv_origin_offset = {nv_origin_offset.x + player.x, nv_origin_offset.y + player.y,
                        nv_origin_offset.z + player.z};
    shift_world({-player.x, -player.y, -player.z});
}
