#include "career/economy.h"

#include <gtest/gtest.h>

#include <cstring>
#include <utility>

#include "base/clock.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"

// Hipparcos numbers of stars with systems of humans, of aliens, and of nobody.
constexpr int SOL = 0, HUMAN_STAR = 70890, ALIEN_STAR = 53740, UNOWNED_STAR = 11767;
// Body number of the sun. Nobody trades there. Its market holds the system's total stocks and usual prices;
// the prices on each planet differ a little from the usual ones.
constexpr int WHOLE_SYSTEM = 0;

struct economy : testing::Test {
    SLT_sun sun;
    int first_moon, count;

    static void SetUpTestSuite() {
        scene_start_galaxy();
        hwsh_create_pools();
    }
    // Makes the star system with this Hipparcos number, with its markets.
    void generate(int hip) {
        sl_generate_solar_system(gl_hip_index[hip], pl_planets, sun, first_moon, count, 0, SL_PREVIEW);
    }
    // Returns a good in the market of a body. `index` is the good's index within its group (EC_GUNS…).
    static const ECT_market_item& item(int body, int group, int index) {
        return pl_planets[body].market.items[EC_GROUP[group].first + index];
    }
};

// If a rule for markets was changed on purpose, copy the new prices and stocks into this test.
TEST_F(economy, known_markets) {
    generate(HUMAN_STAR);
    const struct {
        int body, commodity, price, stock;
    } cases[] = {{14, EC_DEUTERIUM, 35, 148'989},
                 {14, EC_FOOD, 49, 60'128},
                 {11, EC_DEUTERIUM, 33, 233'460},
                 {11, EC_FOOD, 47, 93'954}};
    EXPECT_EQ(item(WHOLE_SYSTEM, EC_COMMODITIES, EC_DEUTERIUM).price, 36) << "the price in the whole system";
    for (const auto& c : cases) {
        EXPECT_EQ(item(c.body, EC_COMMODITIES, c.commodity).price, c.price);
        EXPECT_EQ(item(c.body, EC_COMMODITIES, c.commodity).stock, c.stock);
    }
}

TEST_F(economy, every_body_sells_fuel_and_the_market_of_the_whole_system_has_the_totals) {
    for (int hip : {SOL, HUMAN_STAR, ALIEN_STAR, UNOWNED_STAR}) {
        generate(hip);
        ECT_market sums = {};
        for (int body = 1; body < count; ++body) {
            EXPECT_GT(item(body, EC_COMMODITIES, EC_DEUTERIUM).stock, 0) << hip << " body " << body;
            for (int i = 0; i < EC_MARKET_ITEMS; ++i) {
                EXPECT_GE(pl_planets[body].market.items[i].stock, 0);
                sums.items[i].stock += pl_planets[body].market.items[i].stock;
            }
        }
        for (int i = 0; i < EC_MARKET_ITEMS; ++i)
            EXPECT_EQ(pl_planets[WHOLE_SYSTEM].market.items[i].stock, sums.items[i].stock)
                << hip << " item " << i;
    }
}

TEST_F(economy, weapons_are_sold_only_by_the_race_that_makes_them) {
    constexpr int HUMAN_LASER = 11, ALIEN_LASER = 29;  // indices among the guns
    constexpr int SHIELD_UNIT = 0;                     // index among the equipment, which everybody sells
    const struct {
        int hip;
        bool human, alien;  // whether human and alien weapons are sold there
    } cases[] = {{HUMAN_STAR, true, false}, {ALIEN_STAR, false, true}, {UNOWNED_STAR, false, false}};
    for (const auto& c : cases) {
        generate(c.hip);
        EXPECT_EQ(item(WHOLE_SYSTEM, EC_GUNS, HUMAN_LASER).stock > 0, c.human) << c.hip;
        EXPECT_EQ(item(WHOLE_SYSTEM, EC_GUNS, ALIEN_LASER).stock > 0, c.alien) << c.hip;
        EXPECT_GT(item(WHOLE_SYSTEM, EC_EQUIPMENT, SHIELD_UNIT).stock, 0) << c.hip;
        EXPECT_EQ(item(WHOLE_SYSTEM, EC_EQUIPMENT, SHIELD_UNIT).price, 1'000) << c.hip;
    }
}

// Humans sell alien weapons where the level of alien raiders is 4 or 5. Looks at ten systems with level 3 and
// at ten with level 4.
TEST_F(economy, humans_sell_alien_weapons_only_where_there_are_many_raiders) {
    constexpr int FIRST_ALIEN_GUN = 20, LAST_ALIEN_GUN = 37;
    for (const int level : {3, 4}) {
        int systems = 0, alien_guns = 0;  // `alien_guns`: how many these systems supply together
        for (int star = 0; star < gl_star_count && systems < 10; ++star) {
            if (sl_det_system_race(star) != SL_HUMAN || gldb_det_raider_level(star) != level) continue;
            sl_generate_solar_system(star, pl_planets, sun, first_moon, count, 0, SL_PREVIEW);
            for (int gun = FIRST_ALIEN_GUN; gun <= LAST_ALIEN_GUN; ++gun)
                alien_guns += int(item(WHOLE_SYSTEM, EC_GUNS, gun).supply);
            ++systems;
        }
        EXPECT_EQ(systems, 10) << level;
        EXPECT_EQ(alien_guns > 0, level == 4) << level;
    }
}

// The map shows the prices of a planet. They must be those of its first city, or of its station if there is
// no city.
TEST_F(economy, the_market_list_of_a_planet_has_the_same_prices_as_its_docks) {
    for (int hip : {SOL, HUMAN_STAR}) {
        generate(hip);
        for (int body = 1; body < count; ++body) {
            const PLT_planet& planet = pl_planets[body];
            ECT_market listed;
            if (!ec_find_open_market(planet, listed)) {
                EXPECT_TRUE(planet.city_count == 0 && planet.station_type == -1) << hip << " " << body;
                continue;
            }
            hwst_stations[0].planet = body;  // the test needs a station here: generate() makes none
            ec_det_station_economy(0, pl_planets);
            const ECT_market& dock = planet.city_count ? planet.cities[0].market : hwst_stations[0].market;
            for (int i = 0; i < EC_MARKET_ITEMS; ++i)
                EXPECT_EQ(listed.items[i].price, dock.items[i].price) << hip << " " << body << " item " << i;
        }
    }
    hwst_stations[0] = {};
}

TEST_F(economy, stocks_of_cities_change_every_hour_and_those_of_planets_never) {
    // Makes the system as it is this many seconds after the player's arrival. Returns the markets of the
    // first planet with cities and of its first city.
    auto markets = [this](uint32_t seconds) {
        main_seconds = seconds;
        generate(HUMAN_STAR);
        int body = 1;
        while (pl_planets[body].city_count == 0) ++body;
        const PLT_city& town =
            pl_planets[body].cities[pl_planets[body].city_count];  // towns follow the cities
        EXPECT_EQ(town.market.items[EC_FOOD].price, 0) << "a town has no market";
        return std::pair(pl_planets[body].market, pl_planets[body].cities[0].market);
    };
    auto equal = [](const ECT_market& a, const ECT_market& b) { return !memcmp(&a, &b, sizeof a); };
    const auto [planet, city] = markets(10);
    const auto [planet_same_hour, city_same_hour] = markets(3'599);
    const auto [planet_next_hour, city_next_hour] = markets(3'600);
    main_seconds = 0;
    EXPECT_TRUE(equal(planet, planet_next_hour));
    EXPECT_TRUE(equal(city, city_same_hour));
    EXPECT_FALSE(equal(city, city_next_hour));
    EXPECT_FALSE(equal(planet, city));
}
