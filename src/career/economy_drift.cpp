// economy_drift.cpp: after trade has changed a market's stocks, brings them back to normal, step by step.
#include <cstdlib>

#include "base/clock.h"
#include "base/utility.h"
#include "career/economy.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "surface/fractal.h"

uint32_t ec_update_counter, ec_drift_planet, ec_drift_city;

static bool ec_drift_item(ECT_market_item& item) {
    constexpr int TOLERATED = 9;  // difference in percent, or in units if the normal stock is 0
    const int64_t missing = int64_t(item.base_stock) - item.stock;
    if (std::abs(item.base_stock > 0 ? missing * 100 / item.base_stock : missing) <= TOLERATED) return false;
    item.stock += int32_t(missing * (mt_random() % 30 + 10) / 100);
    return true;
}

static bool ec_drift_market(ECT_market& market) {
    mt_reseed(main_seconds);
    bool changed = false;
    for (const ECT_group& group : EC_GROUP)
        for (int k = 0; k < group.used; ++k) changed |= ec_drift_item(market.items[group.first + k]);
    return changed;
}

// Returns true if the stocks have changed and the player is docked there.
static bool drift_station(const PLT_planet& planet) {
    const int32_t slot = planet.station_slot;
    if (slot == -1 || !ec_drift_market(hwst_stations[slot].market)) return false;
    const HWSHT_ship& player = hwsh_player();
    return player.mode == HWSH_DOCKED && player.station == slot;
}

// Returns true if the stocks have changed and the player has landed there.
static bool drift_city(PLT_planet& body, int32_t city) {
    // The sun has no cities of its own: its city_count is the number of all cities of the system.
    if (body.body_id == 0 || city >= body.city_count) return false;
    if (!ec_drift_market(body.cities[city].market)) return false;
    const HWSHT_ship& player = hwsh_player();
    return player.mode == HWSH_LANDED_AT_CITY && fr_planet == &body && player.land_settlement == city;
}

bool ec_update_system_economy(PLT_planet* planets, int count) {
    constexpr uint32_t INTERVAL = 50;  // ticks between two updates
    if (count == 0 || ++ec_update_counter < INTERVAL) return false;
    ec_update_counter = 0;
    UT_PERF("ec_update_system_economy");
    bool players_market_changed = false;
    ec_drift_planet %= uint32_t(count);  // the system before the last jump may have had more bodies
    if (++ec_drift_city >= uint32_t(planets[ec_drift_planet].city_count)) {  // go on to the next planet
        ec_drift_city = 0;
        ec_drift_planet = (ec_drift_planet + 1) % uint32_t(count);
        players_market_changed = drift_station(planets[ec_drift_planet]);
    }
    // If the planet has no cities, drift_city does nothing.
    players_market_changed |= drift_city(planets[ec_drift_planet], int32_t(ec_drift_city));
    ec_sum_system_markets(planets, count);  // the sun's record holds the sums of all stocks
    return players_market_changed;
}
