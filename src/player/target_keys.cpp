// The keys that choose the player's next target.
#include "device/input/di_lib.h"
#include "planets/planet.h"
#include "player/navigation.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "ships/hw_ship.h"
#include "surface/ring/fractal_ring.h"
#include "weapons/debris.h"

static bool wants_nearest() {
    return di_key_held(kb_tactical_keys[KB_TACTICAL_SELECT_NEAREST]);
}

// Returns the slot of the object after `current` in the list. Returns the nearest object instead if the
// present target is of another kind or the last in the list, or if the player holds the key "Select Nearest".
// Returns -1 if the list is empty.
static int next_of(const TGLST_list& list, bool same_kind, int current) {
    if (!list.count) return -1;
    if (same_kind && !wants_nearest())
        for (int i = 0; i + 1 < list.count; ++i)
            if (list.targets[i].index == current) return list.targets[i + 1].index;
    return list.targets[0].index;
}

static void select_settlement() {
    const PLT_planet& planet = pl_planets[nv_local_planet];
    const int cities = planet.city_count, count = cities + planet.base_count;
    if (!planet.object || !count) return;
    int settlement = 0;  // index among cities and towns together; the cities come first
    if (wants_nearest()) {
        const int city = pl_find_nearest_city(nv_local_planet);
        settlement = city >= 0 ? city : cities + pl_find_nearest_town(nv_local_planet);
    } else if (tg_target_planet == nv_local_planet && tg_target_type == TG_CITY) {
        settlement = (tg_target_city + 1) % count;
    } else if (tg_target_planet == nv_local_planet && tg_target_type == TG_TOWN) {
        settlement = (cities + tg_target_town + 1) % count;
    }
    tg_target_planet = nv_local_planet;
    if (settlement < cities)
        tg_target_city = settlement;
    else
        tg_target_town = settlement - cities;
    tg_set_target(settlement < cities ? TG_CITY : TG_TOWN, planet.object);
}

// If the player presses the key, writes the slot of the next object in the list to `target`. Returns false if
// the key isn't pressed or the list is empty.
static bool advance_target(int key, const TGLST_list& list, int type, int32_t& target) {
    if (!di_key_pressed(kb_tactical_keys[key])) return false;
    const int next = next_of(list, tg_target_type == type, target);
    if (next < 0) return false;
    target = next;
    return true;
}

void tgls_select_next_target() {
    if (advance_target(KB_TACTICAL_TARGET_STATION, tgls_stations, TG_STATION, tg_target_station))
        tg_set_target(TG_STATION, nullptr);  // a station has many components, and no drawable of its own
    if (advance_target(KB_TACTICAL_TARGET_SHIP, tgls_ships, TG_SHIP, tg_target_ship))
        tg_set_target(TG_SHIP, hwsh_ships[tg_target_ship].object);
    if (advance_target(KB_TACTICAL_TARGET_DEBRIS, tgls_debris, TG_DEBRIS, tg_target_debris))
        tg_set_target(TG_DEBRIS, &hwex_debris[tg_target_debris].object);
    if (di_key_pressed(kb_tactical_keys[KB_TACTICAL_TARGET_ASTEROID])) {
        // With an empty list next_of returns -1, which size_t turns into a huge index.
        const size_t entry =
            size_t(next_of(tgls_asteroids, tg_target_type == TG_ASTEROID, tg_target_asteroid));
        if (entry < frrg_scan_asteroids.size()) tg_set_target_asteroid(*frrg_scan_asteroids[entry].asteroid);
    }
    if (advance_target(KB_TACTICAL_TARGET_PLANET, tgls_planets, TG_PLANET, tg_target_planet))
        tg_set_target(TG_PLANET, pl_planets[tg_target_planet].object);
    if (di_key_pressed(kb_tactical_keys[KB_TACTICAL_TARGET_CITY])) select_settlement();
}
