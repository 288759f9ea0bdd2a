#include "player/target_lists.h"

#include <algorithm>

#include "galaxy/star_system.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "surface/ring/fractal_ring.h"
#include "weapons/debris.h"

TGLST_list tgls_debris, tgls_ships, tgls_stations, tgls_planets, tgls_asteroids;

constexpr float TO_MIDDLE = 0;

// Returns the object's distance from the player's ship. The distance is measured to the object's surface if
// `radius` is the object's radius, and to its middle if `radius` is TO_MIDDLE.
static float add(TGLST_list& list, const MTT_vector& position, float radius, int index) {
    const float distance = float(mt_det_distance(hwsh_player().object->position, position)) - radius;
    list.targets[list.count++] = {distance, index};
    return distance;
}

static bool is_nearer(const TGLST_target& a, const TGLST_target& b) {
    return a.distance != b.distance ? a.distance < b.distance : a.index < b.index;
}

static void sort(TGLST_list& list) {
    std::sort(list.targets, list.targets + list.count, is_nearer);
}

// When the list is full, drops its farther half.
static void list_asteroids() {
    TGLST_list& list = tgls_asteroids;
    for (size_t i = 0; i < frrg_scan_asteroids.size(); ++i) {
        if (list.count == TGLS_MAX_TARGETS) {
            list.count /= 2;  // nth_element moves the nearer half to the front
            std::nth_element(list.targets, list.targets + list.count, std::end(list.targets), is_nearer);
        }
        const FRRGT_asteroid& asteroid = *frrg_scan_asteroids[i].asteroid;
        if (!asteroid.destroyed) add(list, asteroid.position, TO_MIDDLE, int(i));
    }
}

// Ships and bodies begin at 1: ship 0 is the player's own, and body 0 the sun.
void tgls_build_target_lists() {
    tgls_debris.count = tgls_ships.count = tgls_stations.count = tgls_planets.count = tgls_asteroids.count =
        0;
    if (!hwsh_player().object) return;
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        if (hwsh_ships[i].object) add(tgls_ships, hwsh_ships[i].object->position, TO_MIDDLE, i);
    for (int i = 1; i < pl_planet_count; ++i)
        if (pl_planets[i].object) add(tgls_planets, pl_planets[i].object->position, pl_planets[i].radius, i);
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (HWSTT_station& station = hwst_stations[i]; station.in_use)
            station.player_distance = add(tgls_stations, station.position, TO_MIDDLE, i);
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i)
        if (hwex_debris[i].type) add(tgls_debris, hwex_debris[i].object.position, TO_MIDDLE, i);
    list_asteroids();
    sort(tgls_asteroids);
    sort(tgls_debris);
    sort(tgls_ships);
    sort(tgls_stations);
    sort(tgls_planets);
}
