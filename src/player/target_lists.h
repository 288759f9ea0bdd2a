// target_lists.h: what the player can target, sorted by distance, and the keys that choose from it.
#pragma once
#include <cstdint>

struct TGLST_target {
    float distance;  // from the player's ship, to the surface of a body
    int32_t index;   // slot in its pool, or body
};
constexpr int TGLS_MAX_TARGETS = 500;
struct TGLST_list {
    int32_t count;
    TGLST_target targets[TGLS_MAX_TARGETS];  // nearest first
};
extern TGLST_list tgls_debris, tgls_stations;
extern TGLST_list tgls_ships;      // without his own
extern TGLST_list tgls_planets;    // and moons, but no sun
extern TGLST_list tgls_asteroids;  // by their places in frrg_scan_asteroids

void tgls_build_target_lists();  // once a frame
// Serves the target keys. Each goes on to the next farther one of its kind, while "Select Nearest" is held to
// the nearest; cities and towns are those of the local planet, in their order.
void tgls_select_next_target();
