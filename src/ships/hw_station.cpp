#include "ships/hw_station.h"

#include "ships/hw_ship.h"

HWSTT_station* hwst_stations;

void hwst_clear_station(HWSTT_station& station) {
    station.in_use = 0;
    station.part_count = 0;
}

int hwst_count_stations() {
    int count = 0;
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) count += hwst_stations[i].in_use != 0;
    return count;
}

void hwst_rotate_station(HWSTT_station& station) {
    constexpr int32_t STEP = 100;
    station.rotation = (station.rotation + STEP) % MT_TURN;
    for (uint32_t r = 0; r < station.ring_count; ++r) {
        const HWSTT_ring& ring = station.rings[r];
        const int32_t turn = r % 2 ? MT_TURN - station.rotation : station.rotation;
        for (uint32_t i = 0; i < ring.count; ++i) {
            const int32_t angle = station.parts[ring.parts[i]].y_angle + turn;
            station.world_parts[ring.parts[i]].y_angle = angle < MT_TURN ? angle : angle - MT_TURN;
        }
    }
}

// ---- its ships

int hwst_count_ships_at_station(int slot, int32_t& sale, int32_t& system, int32_t& local, int32_t& galactic,
                                int32_t& mining) {
    sale = system = local = galactic = mining = 0;
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        const HWSHT_ship& ship = hwsh_ships[i];
        if (!ship.object || ship.user) continue;
        const int a = ship.order_a_kind == HWSH_TO_STATION && ship.order_a_id == slot;
        const int b = ship.order_b_kind == HWSH_TO_STATION && ship.order_b_id == slot;
        switch (ship.purpose) {
            case HWSH_SYSTEM_TRADE: system += a + b; break;
            case HWSH_GALACTIC_TRADE: galactic += a + b; break;
            case HWSH_LOCAL_TRADE: local += a + b; break;
            case HWSH_FOR_SALE: sale += a; break;
            case HWSH_MINING: mining += a; break;
        }
    }
    return sale + system + local + galactic + mining;
}

void hwst_count_station_ships() {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (HWSTT_station& s = hwst_stations[i]; s.in_use)
            hwst_count_ships_at_station(i, s.sale_ships, s.system_traders, s.local_traders,
                                        s.galactic_traders, s.miners);
}
