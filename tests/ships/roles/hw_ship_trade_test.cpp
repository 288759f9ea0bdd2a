// Traders on their route: between Earth's station and one of Earth's cities, or between two stations.
#include "ships/roles/hw_ship_trade.h"

#include <cstring>
#include <vector>

#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_loadout.h"
#include "support/roles.h"

struct hw_ship_trade : Roles {
    static constexpr int EARTH = 3, JUPITER = 7;
    static constexpr int32_t TO_STATION = 0, TO_CITY = 1;  // values of HWSHT_ship::leg

    void SetUp() override {
        Roles::SetUp();
        slot = pl_planets[EARTH].station_slot;
    }
    // Lets a new trader arrive near Earth's station, which is the first end of its route. `create` is
    // hwshin_create_local_traders or hwshin_create_system_traders.
    HWSHT_ship& add_trader(void (*create)(const MTT_vector*, int)) {
        create(&station().position, slot);
        return hwsh_ships[1];  // the only ship besides the player's
    }
    HWSTT_station& station() { return hwst_stations[slot]; }
    // Fills all docking bays with ships that stay there.
    void fill_bays() {
        for (int bay = 0; bay < HWST_BAYS; ++bay)
            ASSERT_EQ(hwshdk_dock_at_station(add(HWSH_FOR_SALE, {}), slot), SC_SUCCESS);
    }
    int slot;  // of Earth's station
};

// Returns for each good how many units the market and the ship have together.
static std::vector<int> count_goods(const ECT_market& market, const HWSHT_ship& ship) {
    std::vector<int> units;
    for (int group = 0; group < EC_EQUIPMENT; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            units.push_back(market.items[EC_GROUP[group].first + i].stock + hwsh_find_goods(ship, group)[i]);
    return units;
}

// Expects that the ship has cargo, and that the city lacks all these goods (`lacking`) or has them to spare.
static void expect_cargo(const HWSHT_ship& ship, const ECT_market& city, bool lacking) {
    int kinds = 0;
    for (int group = 0; group < EC_EQUIPMENT; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i) {
            if (!hwsh_find_goods(ship, group)[i]) continue;
            ++kinds;
            const int32_t surplus = city.items[EC_GROUP[group].first + i].surplus;
            EXPECT_TRUE(lacking ? surplus < 0 : surplus > 0) << "good " << i << " of group " << group;
        }
    EXPECT_GT(kinds, 0) << "the ship is empty";
}

// Follows a trader to the station, to the city and back. It sells and buys only when it leaves a port.
TEST_F(hw_ship_trade, a_local_trader_brings_the_city_what_it_lacks_and_the_station_what_the_city_can_spare) {
    constexpr int STAY = 700;  // ticks; the ship stays in each port about this long
    HWSHT_ship& ship = add_trader(hwshin_create_local_traders);
    ship.mode_limit = STAY;
    const int city_index = ship.order_b_id >> 16;  // the lower 16 bits are the planet's number
    ECT_market& city = pl_planets[EARTH].cities[city_index].market;
    const struct {
        uint8_t in_port;  // the ship's mode while it is in this port
        ECT_market& market;
        int32_t next_leg;
    } ends[] = {{HWSH_DOCKED, station().market, TO_CITY}, {HWSH_LANDED_AT_CITY, city, TO_STATION}};
    for (const auto& end : ends) {
        SCOPED_TRACE(end.next_leg == TO_CITY ? "at the station" : "in the city");
        ASSERT_TRUE(within(5'000, [&] { return ship.mode == end.in_port; }));
        const std::vector<int> goods = count_goods(end.market, ship);
        const ECT_market before = end.market;
        pass(STAY / 2);
        EXPECT_EQ(ship.mode, end.in_port);
        EXPECT_EQ(memcmp(&end.market, &before, sizeof before), 0) << "the ship only trades when it leaves";
        ASSERT_TRUE(within(2'000, [&] { return ship.mode == HWSH_FLYING_TO; }));
        EXPECT_EQ(ship.leg, end.next_leg);
        EXPECT_EQ(ship.dest_id, end.next_leg == TO_CITY ? ship.order_b_id : slot);
        EXPECT_EQ(count_goods(end.market, ship), goods) << "no goods get lost or appear from nowhere";
        expect_cargo(ship, city, end.next_leg == TO_CITY);
    }
    EXPECT_TRUE(within(5'000, [&] { return ship.mode == HWSH_DOCKED; }))
        << "the ship is at the station again";
}

// Near the player, the trader flies to and fro in front of the full station. Far from the player it only
// waits.
TEST_F(hw_ship_trade, a_trader_waits_until_a_bay_of_its_station_is_free) {
    for (const int player_at : {EARTH, JUPITER}) {
        SCOPED_TRACE(player_at);
        scene_remove_other_ships();
        scene_fly_beside(player_at);
        HWSHT_ship& ship = add_trader(hwshin_create_local_traders);
        ship.mode_limit = 1'000'000;  // once docked, the ship stays for the rest of the test
        fill_bays();
        EXPECT_FALSE(within(10'000, [&] { return ship.mode == HWSH_DOCKED || ship.leg != TO_STATION; }));
        ASSERT_EQ(ship.purpose, HWSH_LOCAL_TRADE) << "the ship has had an accident";
        constexpr int FREED = 20;
        hw_delete_ship(hwsh_ships[station().bays[FREED].ship]);
        EXPECT_TRUE(within(10'000, [&] { return ship.mode == HWSH_DOCKED; }));
        EXPECT_EQ(ship.bay, FREED);
    }
}

// A pirate has hit the trader on its way to the station, and is destroyed soon afterwards.
TEST_F(hw_ship_trade, an_attacked_trader_fights_back_and_flies_on_but_a_large_freighter_keeps_to_its_route) {
    const struct {
        void (*create)(const MTT_vector*, int);
        uint8_t mode;  // the ship's mode after the hit
    } cases[] = {{hwshin_create_local_traders, HWSH_FIGHTING_BACK},
                 {hwshin_create_system_traders, HWSH_FLYING_TO}};
    for (const auto& c : cases) {
        SCOPED_TRACE(int(c.mode));
        scene_remove_other_ships();
        HWSHT_ship& ship = add_trader(c.create);
        ship.object->position.y -= 200'000;  // a long way from the station
        ASSERT_TRUE(within(200, [&] { return ship.mode == HWSH_FLYING_TO; }));
        HWSHT_ship& pirate = add(HWSH_PIRATE, {});
        pirate.object->position = ship.object->position + MTT_vector{0, 0, 4'000};
        hurt(ship, pirate, 300);
        // Moves the ships by one tick, in which the trader looks for attackers.
        const auto look_for_attackers = [&] {
            ship.trade_ticks = 80;
            pass(1);
        };
        look_for_attackers();
        EXPECT_EQ(ship.mode, c.mode);
        EXPECT_EQ(ship.second_target, &pirate) << "the turrets fire at the pirate";
        hw_delete_ship(pirate);
        look_for_attackers();
        EXPECT_EQ(ship.mode, HWSH_FLYING_TO);
        EXPECT_EQ(ship.dest_id, slot);
    }
}
