// How markets change with time: those of stations vary every hour, and after trade all stocks slowly return
// to normal.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "base/clock.h"
#include "career/economy.h"
#include "scenes/galaxy.h"
#include "ships/hw_station.h"
#include "support/bodies.h"

// Returns a good of a market. `price` is in pounds; `base_stock` is the number of units to which the stock
// returns after trade.
static ECT_market_item make_item(int32_t price, int32_t base_stock, int32_t stock) {
    return {0, 0, 0, price, base_stock, stock};
}

struct economy_drift : testing::Test {
    static constexpr int EARTH = 3;
    static void SetUpTestSuite() {
        start_bodies();
        scene_enter_system(0);
    }
    static ECT_market& at_station() { return hwst_stations[pl_planets[EARTH].station_slot].market; }
    // Lets time pass until the game has updated each market of the system once. Returns how often the stocks
    // have changed in the market where the player is.
    static int update_all_markets() {
        // Every 50 ticks, the game updates the market of one city. A planet's station is updated together
        // with the planet's first city. A planet without cities also takes 50 ticks.
        int updates = 0, changes = 0;
        for (int i = 0; i < pl_planet_count; ++i) updates += std::max<int>(pl_planets[i].city_count, 1);
        for (int tick = 0; tick < 50 * updates; ++tick)
            changes += ec_update_system_economy(pl_planets, pl_planet_count);
        return changes;
    }
};

// At a station, the stock of a good is larger or smaller than on the planet, by an eighth to an eleventh. The
// price is a tenth lower; only goods of which the planet makes more than it needs (a surplus) cost a tenth
// more.
TEST_F(economy_drift, a_station_has_its_planets_market_with_small_changes_every_hour) {
    ECT_market_item* items = pl_planets[EARTH].market.items;
    // The planet has 1,000 units of the first good. The second good is sold out, although the planet makes
    // more of it than it needs.
    items[0] = make_item(100, 1'000, 1'000);  // price, normal stock, stock
    items[1] = make_item(100, 0, 0);
    items[1].surplus = 1;
    constexpr uint32_t HOUR = 3'600;
    std::vector<int32_t> stocks;
    for (uint32_t hour = 0; hour < 10; ++hour)
        for (const uint32_t second : {0u, HOUR - 1}) {
            main_seconds = hour * HOUR + second;
            ec_det_station_economy(pl_planets[EARTH].station_slot, pl_planets);
            stocks.push_back(at_station().items[0].stock);
            EXPECT_EQ(stocks.back(), stocks[2 * hour]) << "the stock stays the same for the whole hour";
            // The station's stock differs from the planet's by an eighth, ninth, tenth or eleventh.
            EXPECT_THAT(stocks.back() - 1'000, testing::AnyOf(-125, -111, -100, -90, 90, 100, 111, 125));
            EXPECT_EQ(at_station().items[0].price, 90);
            EXPECT_EQ(at_station().items[0].base_stock, 1'000);
            EXPECT_EQ(at_station().items[1].price, 110);
            EXPECT_EQ(at_station().items[1].stock, 0);
        }
    EXPECT_LT(std::ranges::min(stocks), std::ranges::max(stocks)) << "other hours must bring other stocks";
    main_seconds = 0;
}

// An update moves a stock 10 to 39 % of the way back to its normal size (`base`). But a stock stays as it is
// if it differs by no more than 9 %, or by 9 units if its normal size is 0.
TEST_F(economy_drift, each_stock_returns_towards_normal_once_in_each_update) {
    constexpr int GOOD = 4, PRICE = 50;  // any good will do
    const struct {
        int base, stock, least, most;  // `stock`: before the update; `least` and `most`: its range afterwards
    } cases[] = {{100, 0, 10, 39},     {100, 91, 91, 91}, {100, 90, 91, 93},
                 {100, 200, 161, 190}, {0, 9, 9, 9},      {0, 100, 61, 90}};
    PLT_planet& earth = pl_planets[EARTH];
    ECT_market* const markets[] = {&at_station(), &earth.cities[0].market,
                                   &earth.cities[earth.city_count - 1].market};
    // Towns come after the cities. They have no trade, so the stock of this town must not change.
    ECT_market& town = earth.cities[earth.city_count].market;
    for (const auto& c : cases) {
        town.items[GOOD] = make_item(PRICE, c.base, c.stock);
        for (ECT_market* market : markets) market->items[GOOD] = town.items[GOOD];
        ++main_seconds;  // the seed of the random numbers
        update_all_markets();
        for (const ECT_market* market : markets) {
            EXPECT_GE(market->items[GOOD].stock, c.least);
            EXPECT_LE(market->items[GOOD].stock, c.most);
            EXPECT_EQ(market->items[GOOD].price, PRICE);
        }
        EXPECT_EQ(town.items[GOOD].stock, c.stock);
    }
}

TEST_F(economy_drift, reports_when_the_market_where_the_player_is_has_changed) {
    hwsh_player().mode = HWSH_DOCKED;
    hwsh_player().station = pl_planets[EARTH].station_slot;
    at_station() = {};  // stock and base_stock of all goods are 0, so no stock changes
    EXPECT_EQ(update_all_markets(), 0);
    at_station().items[0].base_stock = 100;
    EXPECT_EQ(update_all_markets(), 1);
}
