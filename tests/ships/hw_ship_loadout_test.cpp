// The equipment, missiles and cargo that new ships get, and the value of a ship.
#include "ships/hw_ship_loadout.h"

#include <gtest/gtest.h>
#include <algorithm>

#include "galaxy/star_system.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_value.h"
#include "support/stage.h"

struct hw_ship_loadout : Stage {};

// Generates 2,000 ships of all designs, weapon grades and purposes, in systems of each race. Also checks that
// missiles fit their racks, and that only pirates are wanted criminals.
TEST_F(hw_ship_loadout, no_ship_carries_more_than_it_can_hold) {
    constexpr uint32_t ALL_FORMATS = (1 << HWSH_FORMATS) - 1;  // ships of all types
    for (int i = 0; i < 2'000; ++i) {
        sl_system_race = i % 3 - 1;  // SL_UNOWNED, SL_HUMAN, SL_ALIEN
        const uint8_t weapon_grade = uint8_t(i / 3 % 6);
        HWSHT_ship& ship =
            hwsh_ships[hwsh_generate_ship(nullptr, ALL_FORMATS, HWSH_ANY_DESIGN, weapon_grade, nullptr)];
        ship.purpose = i % HWSH_PURPOSES;
        SCOPED_TRACE(testing::Message() << ship.ship.name << " of purpose " << ship.purpose);
        hwsh_fit_equipment(ship);
        hwsh_load_cargo(ship, i % 2 ? &pl_planets[3].market : nullptr, &pl_planets[4].market,
                        HWSH_KEEP_STOCK);
        ASSERT_EQ(ship.cargo_mass, hwsh_det_cargo_mass(ship));
        ASSERT_LE(ship.cargo_mass, ship.ship.cargo_capacity);
        ASSERT_EQ(ship.shield == 0, ship.purpose == HWSH_FOR_SALE);
        ASSERT_EQ(ship.light_cannons[0] + ship.light_cannons[1], 0) << "the first two rows aren't guns";
        for (const HWSHT_missile_rack& rack : std::span(ship.missile_racks, ship.missile_rack_count)) {
            // With weapon grade 0 the racks are empty, with grade 1 half full, and from grade 2 on full.
            ASSERT_EQ(rack.loaded, rack.capacity * std::min(ship.weapon_grade, uint8_t(2)) / 2);
            for (const int32_t row : std::span(rack.missiles, rack.loaded)) {
                const HWMST_missile_def& missile = hwms_missile_defs[row];
                if (missile.kind != HWMS_CLUSTER) {
                    ASSERT_EQ(missile.rack_class, int(rack.missile_class));
                    continue;
                }
                ASSERT_LE(missile.rack_class, int(rack.missile_class));
                ASSERT_GT(&rack, ship.missile_racks) << "a cluster missile is never in the first rack";
            }
        }
        hwshcr_init_crime_record(ship);
        hwshcr_det_crime_status(ship);
        ASSERT_EQ(hwshcr_det_reward(ship) > 0, hwsh_is_pirate(ship.purpose));
        hw_delete_ship(ship);
    }
    sl_system_race = SL_HUMAN;
}

// A trader buys goods in one market (`here`) and sells them in another (`there`). Between two stations it
// only buys goods that are both plentiful here and lacking there. Between a city and a station only the
// city's market matters.
TEST_F(hw_ship_loadout, traders_buy_what_the_other_market_lacks) {
    enum { TO_STATION = 0, TO_CITY = 1 };
    const struct {
        int32_t purpose, leg;  // `leg`: where a local trader flies
        // Whether the trader buys goods just because they are plentiful where it buys.
        bool buys_plentiful;
        // Whether the trader buys goods just because they are lacking where it sells.
        bool buys_lacking;
    } cases[] = {{HWSH_SYSTEM_TRADE, TO_STATION, false, false},  // between two stations
                 {HWSH_LOCAL_TRADE, TO_STATION, true, false},    // from a city to a station
                 {HWSH_LOCAL_TRADE, TO_CITY, false, true}};      // from a station to a city
    for (const auto& c : cases) {
        enum { NEITHER, PLENTIFUL_HERE, LACKING_THERE, BOTH, GOODS };
        ECT_market here = {}, there = {};
        for (int good = 0; good < GOODS; ++good) here.items[good].stock = 100;
        for (const int good : {PLENTIFUL_HERE, BOTH}) here.items[good].surplus = 1;
        for (const int good : {LACKING_THERE, BOTH}) there.items[good].surplus = -1;
        HWSHT_ship& ship = *scene_add_ship("Mammoth", 0, {});
        ship.purpose = c.purpose;
        ship.leg = c.leg;
        hwsh_load_cargo(ship, &here, &there, HWSH_CHANGE_STOCK);
        const int32_t* tons = ship.commodities;
        EXPECT_EQ(tons[NEITHER], 0);
        EXPECT_EQ(tons[PLENTIFUL_HERE] > 0, c.buys_plentiful);
        EXPECT_EQ(tons[LACKING_THERE] > 0, c.buys_lacking);
        EXPECT_TRUE(tons[BOTH] >= 20 && tons[BOTH] < 70) << tons[BOTH] << " of the 100 tons in stock";
        hwsh_unload_cargo(ship, there, HWSH_CHANGE_STOCK);
        EXPECT_EQ(ship.cargo_mass, 0);
        for (int good = 0; good < GOODS; ++good)
            EXPECT_EQ(here.items[good].stock + there.items[good].stock, 100);
    }
}

// The value of a component grows with its radius and with the price of building material, up to 60,000
// pounds. Guns are worth what they cost in the market. In this market everything costs 50 pounds.
TEST_F(hw_ship_loadout, the_value_of_a_ship_is_that_of_its_components_and_guns) {
    ECT_market market = {};
    for (ECT_market_item& item : market.items) item.price = 50;
    HWSHT_ship& ship = *scene_add_ship("Tern", 3, {});
    constexpr int ENGINE = 0, FLAME = 1, FUSELAGE = 15;  // components of the ship "Tern"
    SDSHT_ship_comp* comps = ship.ship.comps;
    comps[ENGINE].radius = 2;
    comps[ENGINE].damage_limit = 0;  // the game must not divide the cost of a repair by this 0
    comps[FUSELAGE].radius = 1'000;
    comps[FUSELAGE].damage = 100'000;  // half of what destroys the fuselage
    comps[FUSELAGE].damage_limit = 200'000;
    hwsh_det_ship_cost(ship, market);
    const HWSHT_comp_cost* costs = ship.component_costs;
    // The value is 3 x radius x radius x price / 10. It is three times as high for engines, and twice as high
    // on ships that can land.
    EXPECT_EQ(costs[ENGINE].value, 3 * 2 * 2 * 50 / 10 * 3 * 2u);
    EXPECT_EQ(costs[ENGINE].repair_cost, 0u);
    EXPECT_EQ(costs[FLAME].value, 0u);
    EXPECT_EQ(costs[FUSELAGE].value, 60'000u);
    EXPECT_EQ(costs[FUSELAGE].repair_cost, 30'000u) << "damage x value needs more than 32 bits";
    const auto guns = std::ranges::count_if(ship.ship.mounts, [](const auto& m) { return m.weapon != -1; });
    EXPECT_GT(guns, 0);
    EXPECT_EQ(ship.weapons_value, 50 * guns);
}
