// target_lists.h: what the player can target, sorted by distance, and the keys that choose from it.
#pragma once
#include <cstdint>

#include "starmap/star_system.h"

struct TGLST_target {
    float distance;  // from the player's ship; to the surface of a body
    int32_t index;   // ship slot, body
    int32_t town;    // settlement of the body, towns after cities; -1 in the other lists
};
struct TGLST_list {
    int32_t count;
    TGLST_target targets[SL_MAX_BODIES * PL_MAX_SETTLEMENTS];
};
extern TGLST_list tgls_ships, tgls_planets, tgls_settlements;  // nearest first

void tgls_build_target_lists();  // once a frame
// Serves the target keys: each goes to the next farther one of its kind, with "Select Nearest" to the
// nearest.
void tgls_select_next_target();
