#include "frame/navigation.h"

#include "device/sound_fx.h"
#include "ships/hw_ship.h"

MTT_vector nv_origin_offset, nv_origin_reference;
int32_t nv_local_planet;
int32_t nv_near_planets[3] = {-1, -1, -1};

static constexpr float FARTHEST = 1'000'000;

static void shift(MTT_vector& place, const MTT_vector& offset) {
    place = {place.x + offset.x, place.y + offset.y, place.z + offset.z};
}

// Whoever stores a world position has a line here. Drawables, the player's ship among them, move with theirs.
static void shift_world(const MTT_vector& offset) {
    rn_reposition(offset);
    sx_reposition(offset);
}

void nv_update_origin() {
    if (!hwsh_ships[0].object) return;
    const MTT_vector player = hwsh_ships[0].object->position;
    if (mt_vector_length(player) <= FARTHEST) return;
    nv_origin_reference = player;
    shift(nv_origin_offset, player);
    shift_world({-player.x, -player.y, -player.z});
}
