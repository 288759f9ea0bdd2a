// target_lists.h: everything that the player can target except settlements, sorted by distance, and the keys
// that choose a target.
#pragma once
#include <cstdint>

struct TGLST_target {
    float distance;  // from the player's ship; for a planet or moon: to its surface
    int32_t index;   // slot in the pool of its kind; for planets and moons: body number
};
constexpr int TGLS_MAX_TARGETS = 500;
struct TGLST_list {
    int32_t count;
    TGLST_target targets[TGLS_MAX_TARGETS];  // nearest first
};
extern TGLST_list tgls_debris, tgls_stations;
extern TGLST_list tgls_ships;      // without the player's own ship
extern TGLST_list tgls_planets;    // planets and moons, without the sun
extern TGLST_list tgls_asteroids;  // TGLST_target::index is the position in frrg_scan_asteroids

void tgls_build_target_lists();  // fills all five lists; called in each frame
// Handles the keys that choose a target. Each key chooses the next farther object of its kind, or the nearest
// while the key "Select Nearest" is held. The key for cities goes through the cities and towns of the body
// nearby.
void tgls_select_next_target();
