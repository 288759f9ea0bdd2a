// The equipment, missiles and cargo that new ships get, and the value of a ship.
#include "ships/hw_ship_loadout.h"

#include <gtest/gtest.h>
#include <algorithm>

#include "galaxy/star_system.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_value.h"
#include "support/stage.h"

struct hw_ship_loadout : Stage {};

// Generates 2,000 ships of all designs, weapon grades and purposes. Also checks that missiles fit their
// racks.
TEST_F(hw_ship_loadout, no_ship_carries_more_than_it_can_hold) {
    for (int i = 0; i < 2'000; ++i) {
        sl_system_race = i % 3 - 1;
        HWSHT_ship& ship =
            hwsh_ships[hwsh_generate_ship(nullptr, 127, HWSH_ANY_DESIGN, uint8_t(i / 3 % 6), nullptr)];
        ship.purpose = i % HWSH_PURPOSES;
        SCOPED_TRACE(testing::Message() << ship.ship.name << " of purpose " << ship.purpose);
        hwsh_fit_equipment(ship);
        hwsh_load_cargo(ship, i % 2 ? &pl_planets[3].market : nullptr, &pl_planets[4].market,
                        HWSH_KEEP_STOCK);
        ASSERT_EQ(ship.cargo_mass, hwsh_det_cargo_mass(ship));
        ASSERT_LE(ship.cargo_mass, ship.ship.cargo_capacity);
        ASSERT_EQ(ship.shield == 0, ship.purpose == HWSH_FOR_SALE);
        ASSERT_EQ(ship.light_cannons[0] + ship.light_cannons[1], 0);
        for (const HWSHT_missile_rack& rack : std::span(ship.missile_racks, ship.missile_rack_count)) {
            ASSERT_EQ(rack.loaded, rack.capacity * std::min(ship.weapon_grade, uint8_t(2)) / 2);
            for (const int32_t row : std::span(rack.missiles, rack.loaded)) {
                const HWMST_missile_def& missile = hwms_missile_defs[row];
                if (missile.kind != HWMS_CLUSTER) {
                    ASSERT_EQ(missile.rack_class, int(rack.missile_class));
                    continue;
                }
                ASSERT_LE(missile.rack_class, int(rack.missile_class));
                ASSERT_GT(&rack, ship.missile_racks) << "never in the first rack";
            }
        }
        hwshcr_init_crime_record(ship);
        hwshcr_det_crime_status(ship);
        ASSERT_EQ(hwshcr_det_reward(ship) > 0, hwsh_is_pirate(ship.purpose));
        hw_delete_ship(ship);
    }
    sl_system_race = SL_HUMAN;
}

// All traders buy goods that this market has to spare and the other one lacks. A local trader is content with
// one of the two: on the way to its station (leg 0) it buys what is to spare here, on the way to the city
// (leg 1) what is lacking there.
TEST_F(hw_ship_loadout, traders_buy_what_the_other_market_lacks) {
    const struct {
        int32_t purpose, leg;
        bool spare_only, lacking_only;  // does the trader buy such goods?
    } cases[] = {{HWSH_SYSTEM_TRADE, 0, false, false},
                 {HWSH_LOCAL_TRADE, 0, true, false},
                 {HWSH_LOCAL_TRADE, 1, false, true}};
    for (const auto& c : cases) {
        ECT_market here = {}, there = {};
        for (int i = 0; i < 4; ++i) {  // good 0: neither; 1: to spare here; 2: lacking there; 3: both
            here.items[i].stock = 100;
            here.items[i].surplus = i & 1;
            there.items[i].surplus = -(i & 2);
        }
        HWSHT_ship& ship = *scene_add_ship("Mammoth", 0, {});
        ship.purpose = c.purpose;
        ship.leg = c.leg;
        hwsh_load_cargo(ship, &here, &there, HWSH_CHANGE_STOCK);
        const int32_t* tons = ship.commodities;
        EXPECT_EQ(tons[0], 0);
        EXPECT_EQ(tons[1] > 0, c.spare_only);
        EXPECT_EQ(tons[2] > 0, c.lacking_only);
        EXPECT_TRUE(tons[3] >= 20 && tons[3] < 70) << tons[3];
        hwsh_unload_cargo(ship, there, HWSH_CHANGE_STOCK);
        EXPECT_EQ(ship.cargo_mass, 0);
        for (int i = 0; i < 4; ++i) EXPECT_EQ(here.items[i].stock + there.items[i].stock, 100);
    }
}

// Gives some components simple sizes and damage, and all goods the price 50.
TEST_F(hw_ship_loadout, the_value_of_a_ship_is_that_of_its_components_and_guns) {
    ECT_market market = {};
    for (ECT_market_item& item : market.items) item.price = 50;
    HWSHT_ship& ship = *scene_add_ship("Tern", 3, {});
    constexpr int ENGINE = 0, FLAME = 1, FUSELAGE = 15;
    SDSHT_ship_comp* comps = ship.ship.comps;
    comps[ENGINE].radius = 2;
    comps[ENGINE].damage_limit = 0;
    comps[FUSELAGE].radius = 1'000;
    comps[FUSELAGE].damage = 100'000;
    comps[FUSELAGE].damage_limit = 200'000;
    hwsh_det_ship_cost(ship, market);
    const HWSHT_comp_cost* costs = ship.component_costs;
    EXPECT_EQ(costs[ENGINE].value, 3 * 2 * 2 * 15 * 2u);
    EXPECT_EQ(costs[ENGINE].repair_cost, 0u);
    EXPECT_EQ(costs[FLAME].value, 0u);
    EXPECT_EQ(costs[FUSELAGE].value, 60'000u);
    EXPECT_EQ(costs[FUSELAGE].repair_cost, 30'000u) << "the product needs more than 32 bits";
    const auto guns = std::ranges::count_if(ship.ship.mounts, [](const auto& m) { return m.weapon != -1; });
    EXPECT_GT(guns, 0);
    EXPECT_EQ(ship.weapons_value, 50 * guns);
}
