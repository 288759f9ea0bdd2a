#include "ships/hw_ship.h"

#include "frame/memory.h"

HWSHT_ship* hwsh_ships;
HWSHT_ship_database* hwsh_ship_database;

void hwsh_create_pools() {
    if (hwsh_ships) return;
    hwsh_ships = in_malloc_array<HWSHT_ship>(HWSH_MAX_SHIPS, "Ships");
    hwsh_ship_database = in_malloc_array<HWSHT_ship_database>(1, "Ship Database");
}

int hwsh_count_ships_by_purpose(int32_t purpose) {
    int count = 0;
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        const HWSHT_ship& ship = hwsh_ships[i];
        if (ship.object && ship.object->in_use && ship.purpose == purpose) ++count;
    }
    return count;
}
