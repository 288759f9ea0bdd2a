// The player's squadron: formation, docking, fights, and wrecks that it tows.
#include "ships/roles/hw_ship_squadron.h"

#include <algorithm>
#include <span>

#include "player/command_results.h"
#include "player/target.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_ship_value.h"
#include "ships/roles/hw_ship_salvage.h"
#include "support/roles.h"
#include "weapons/missiles.h"

struct hw_ship_squadron : Roles {
    static constexpr int SHIPS = 5;  // ships in the squadron, in the slots 1 to 5
    // Returns true if all ships of the squadron have this mode.
    static bool all_in(uint8_t mode) {
        return std::ranges::count(std::span(hwsh_ships + 1, SHIPS), mode, &HWSHT_ship::mode) == SHIPS;
    }
    // Returns true if each ship of the squadron has reached its place in the formation.
    static bool all_in_formation(int squadron_size = SHIPS) {
        constexpr double AT_PLACE = 120;  // units; a ship flies back to its place when it is over 100 away
        return std::ranges::all_of(
            std::span(hwsh_ships + 1, size_t(squadron_size)), [](const HWSHT_ship& ship) {
                return mt_det_distance(ship.object->position,
                                       hwsh_det_world_point(player(), ship.formation_offset)) < AT_PLACE;
            });
    }
};

TEST_F(hw_ship_squadron, a_squadron_flies_in_formation_and_catches_up_after_the_autopilot) {
    constexpr int JUPITER = 5;
    player().object->y_angle = 0;  // the player's ship looks along z
    hwmv_calc_axes(*player().object);
    scene_lend_squadron(SHIPS);
    player().speed = 6;
    pass(1'000);
    EXPECT_TRUE(all_in_formation());
    EXPECT_EQ(hwsh_ships[1].speed, 6);

    // The autopilot flies much faster than the squadron can.
    hwshnv_set_planet_destination(player(), JUPITER);
    player().mode = HWSH_FLYING_TO;
    EXPECT_TRUE(within(1'000, [] { return all_in(HWSH_FORMATION_CATCHING_UP); }));
    ASSERT_TRUE(within(10'000, [] { return player().mode == HWSH_BY_HAND; }));
    player().speed = 5;
    EXPECT_TRUE(within(10'000, [] { return all_in_formation(); }));
}

// The player chooses a ship of the squadron as the destination. This ship keeps its place beside the player's
// ship, whose nose can therefore never point to it. The autopilot must not try this forever, but end soon.
// Tests this with a fighter and a large freighter, at several speeds.
TEST_F(hw_ship_squadron, the_autopilot_to_a_squadron_ship_ends_beside_it) {
    for (const bool freighter : {false, true})
        for (const float speed : {0.0f, 0.5f, 1.0f}) {  // in multiples of the top speed
            // Removes the squadron of the previous round.
            SetUp();
            const float size = player().ship.size;
            const int32_t turn_rate = player().ship.turn_rate;
            if (freighter) {
                player().ship.size = 350;
                player().ship.turn_rate = 900;
            }
            scene_lend_squadron(SHIPS);
            player().speed = speed * player().max_speed;
            pass(100);
            for (int slot = 1; slot <= SHIPS; ++slot) {
                tg_target_type = TG_SHIP;
                tg_target_ship = slot;
                ASSERT_EQ(hwshnv_auto_pilot_request(player()), SC_SUCCESS);
                ASSERT_TRUE(within(200, [] { return player().mode == HWSH_BY_HAND; }))
                    << freighter << " " << speed << " " << slot;
                EXPECT_LT(mt_det_distance(player().object->position, hwsh_ships[slot].object->position),
                          1'000);
            }
            player().ship.size = size;
            player().ship.turn_rate = turn_rate;
        }
}

// Ships of the squadron are repaired and get new missiles while they are docked.
TEST_F(hw_ship_squadron, a_squadron_docks_and_launches_with_the_player) {
    constexpr int STATION = 2;
    scene_stand_at_station(STATION, {0, 0, -1.7f});  // 1.7 radii from the station's centre
    scene_lend_squadron(SHIPS, HWSH_NAVY_SQUADRON);
    ASSERT_EQ(hwshdk_request_docking(player()), SC_SUCCESS);
    ASSERT_TRUE(within(5'000, [] { return all_in(HWSH_DOCKED) && player().mode == HWSH_DOCKED; }));
    pass(2'000);
    EXPECT_TRUE(all_in(HWSH_DOCKED));
    EXPECT_EQ(hwsh_ships[SHIPS].station, STATION);

    // One ship has no missiles left, and is damaged.
    HWSHT_ship& used = hwsh_ships[1];
    for (HWSHT_missile_rack& rack : used.missile_racks) rack.loaded = 0;
    used.ship.comps[0].damage = 1;
    hwshdk_launch_ship(player());
    ASSERT_TRUE(within(2'000, [] { return player().mode == HWSH_BY_HAND; }));
    EXPECT_GT(used.missile_racks[0].loaded, 0u);
    EXPECT_EQ(used.ship.comps[0].damage, 0u);
    // The player flies away from the station, and the squadron follows.
    scene_stand_at_station(STATION, {0, 0, 4}).speed = 3;
    EXPECT_TRUE(within(10'000, [] { return all_in_formation(); }));
}

// One ship of the squadron tows another to a station, which repairs the wreck. Stations pay for wrecks, but
// not for ships of the squadron.
TEST_F(hw_ship_squadron, a_squadron_ship_that_is_towed_to_a_station_returns_to_the_squadron) {
    scene_stand_at_station(1, {0, 0, 4});  // 4 radii from station 1
    scene_lend_squadron(2);
    HWSHT_ship &wreck = hwsh_ships[1], &tug = hwsh_ships[2];
    const int32_t cash = player().cash;
    scene_disable_ship(wreck);
    ASSERT_EQ(hwshsql_order_salvage(tug, wreck), SC_SUCCESS);
    // The wreck has this purpose from its arrival at the station until it is repaired.
    ASSERT_TRUE(within(10'000, [&] { return wreck.purpose == HWSH_SQUADRON_RESCUE; })) << int(tug.mode);
    ASSERT_TRUE(within(10'000, [&] { return wreck.mode == HWSH_FORMATION_HOLDING; })) << int(wreck.mode);
    EXPECT_EQ(wreck.purpose, HWSH_POLICE_SQUADRON) << "the police have lent this ship to the player";
    EXPECT_EQ(wreck.damage_total, 0u);
    EXPECT_EQ(player().cash, cash);
}

// The station pays the player the value of the wreck minus the cost of its repair, plus the value of its
// cargo. For a pirate there is also a reward, and for an alien raider a bounty: a tenth of the ship's value.
TEST_F(hw_ship_squadron, the_player_is_paid_for_wrecks_that_the_squadron_brings_in) {
    for (const int32_t purpose : {HWSH_PIRATE, HWSH_RAIDER}) {
        scene_remove_other_ships();
        scene_lend_squadron(1);
        HWSHT_ship &tug = hwsh_ships[1], &wreck = add(purpose, {0, 500, 0});
        pass(1);  // the game computes the reward for the ship's crimes now
        scene_disable_ship(wreck);
        // The squadron ship has towed the wreck to station 1.
        wreck.station = 1;
        wreck.order_a_id = int32_t(tug.index);  // a wreck remembers its tug
        const int32_t cargo_value = hwsh_det_cargo_value(wreck, hwst_stations[1].market);
        const int32_t cash = player().cash, tug_cash = tug.cash;
        hwshsv_hand_in_salvage(wreck);
        const uint32_t reward_or_bounty =
            purpose == HWSH_PIRATE ? hwshcr_det_reward(wreck) : wreck.cost_totals.value / 10;
        ASSERT_GT(reward_or_bounty, 0u);
        const uint32_t wreck_price = wreck.cost_totals.value - wreck.cost_totals.repair_cost;
        EXPECT_EQ(player().cash - cash, int32_t(wreck_price + reward_or_bounty) + cargo_value);
        EXPECT_EQ(tug.cash, tug_cash);
    }
}

// A station pays the player for wrecks. Ships of the squadron belong to the police or the navy, who have only
// lent them to the player.
TEST_F(hw_ship_squadron, the_player_is_not_paid_for_their_own_or_a_borrowed_ship) {
    constexpr int STATION = 1;
    // The ship in slot `tug` brings a wreck to the station. Returns whether the station buys the wreck: it
    // then pays the player, and takes the wreck's cargo.
    const auto station_buys = [](HWSHT_ship& wreck, int tug) {
        scene_disable_ship(wreck);
        wreck.station = STATION;
        wreck.order_a_id = tug;
        player().commodities[EC_FOOD] = 3;  // gone if the station has bought the player's own ship
        const int32_t cash = player().cash;
        hwshsv_hand_in_salvage(wreck);
        return player().cash != cash || player().commodities[EC_FOOD] != 3;
    };
    scene_lend_squadron(2);
    EXPECT_FALSE(station_buys(player(), 2)) << "the player's own ship";
    hwshdm_repair_ship(player());
    player().purpose = HWSH_NO_PURPOSE;  // the player's ship is no longer a wreck
    EXPECT_FALSE(station_buys(hwsh_ships[1], 0)) << "a ship of the squadron";
    // A jump to another system empties the list of the squadron's ships. Even then the station must not pay
    // for ship 2, which the player has only borrowed.
    hwshsql_squadron_count = 0;
    EXPECT_FALSE(station_buys(hwsh_ships[2], 0));
    EXPECT_EQ(hwsh_ships[2].purpose, HWSH_WRECK) << "the station repairs only ships in the list";
    EXPECT_TRUE(station_buys(add(HWSH_SYSTEM_TRADE, {}), 0)) << "any other ship";
}

// A squadron ship flies into the player's missile. That is a crime only if the player has aimed at this ship,
// and not at the pirate behind it.
TEST_F(hw_ship_squadron, hitting_a_squadron_ship_by_accident_is_no_crime) {
    constexpr int VULCANS_HAMMER = 17;  // row in the table of missiles
    for (const bool aims_at_it : {false, true}) {
        scene_remove_other_ships();
        scene_lend_squadron(1);
        HWSHT_ship &ship = hwsh_ships[1], &pirate = add(HWSH_PIRATE, {});
        pirate.object->position = hwsh_det_world_point(player(), {0, 0, 2'000});
        pirate.mode = HWSH_BY_HAND;  // keeps the pirate in its place
        HWSHT_ship& target = aims_at_it ? ship : pirate;
        tg_set_target(TG_SHIP, target.object);
        tg_target_ship = int32_t(target.index);
        tg_lock_counter = TG_LOCKED;
        player().missile_racks[0].missiles[0] = VULCANS_HAMMER;
        player().missile_racks[0].loaded = 1;
        ASSERT_EQ(hwms_create_missile(player(), 0), SC_SUCCESS);
        // Holds the squadron ship 500 units ahead of the player until the missile has wrecked it.
        ASSERT_TRUE(within(100, [&] {
            ship.object->position = hwsh_det_world_point(player(), {0, 0, 500});
            return ship.purpose == HWSH_WRECK;
        }));
        hwshcr_det_crime_status(player());
        EXPECT_EQ(player().crime_status > 0, aims_at_it);
    }
    // Clears the player's criminal record for the next tests.
    for (const HWSHCRT_crime& crime : HWSHCR_CRIMES) player().*crime.count = 0;
}

// Squadron ships don't fight back if the player or an honest ship hits them.
TEST_F(hw_ship_squadron, squadron_ships_fight_back_against_pirates_and_return_to_formation) {
    scene_lend_squadron(2);
    pass(100);
    HWSHT_ship &ship = hwsh_ships[1], &pirate = add(HWSH_PIRATE, {0, 0, 3'000});
    hurt(ship, player(), 5'000);
    hurt(ship, add(HWSH_SYSTEM_TRADE, {0, 0, 3'000}), 5'000);
    pass(1);
    EXPECT_EQ(ship.target, nullptr);
    hurt(ship, pirate, 500);
    pass(1);
    EXPECT_EQ(ship.target, &pirate);
    EXPECT_EQ(hwsh_ships[2].target, nullptr);

    hwshsql_order_form_up(ship);  // the player calls the ship back
    pass(10);
    EXPECT_EQ(ship.target, nullptr);
    hurt(ship, pirate, 500);
    ASSERT_TRUE(within(10'000, [&] { return pirate.damage_total > 0; }));
    hwshdm_make_wreck(pirate);  // the player may want to tow the wreck, so it mustn't be shot at
    pass(10);
    EXPECT_EQ(ship.target, nullptr);

    HWSHT_ship& another = add(HWSH_PIRATE, {0, 0, 3'000});
    hurt(ship, another, 500);
    pass(10);
    EXPECT_EQ(ship.target, &another);
    another.object->position.x += 30'000;  // too far away to follow
    constexpr int SQUADRON_SIZE = 2;
    EXPECT_TRUE(within(10'000, [] { return all_in_formation(SQUADRON_SIZE); }));
}

// The player's ship is between the squadron ship and a pirate, and later moves aside.
TEST_F(hw_ship_squadron, a_squadron_ship_does_not_shoot_through_the_player) {
    scene_lend_squadron(1);
    HWSHT_ship &ship = hwsh_ships[1], &pirate = add(HWSH_PIRATE, {0, 0, 1'000});
    const MTT_vector behind_player = player().object->position + MTT_vector{0, 0, -500};
    // Holds the squadron ship behind the player's ship for up to 300 ticks, ready to fire at the pirate
    // ahead. Returns whether it hits the ship `victim`.
    const auto hits = [&](HWSHT_ship& victim) {
        for (HWSHT_hit& hit : victim.hit_list) hit = {-1, 0, 0, {}};  // forgets earlier hits
        return within(300, [&] {
            ship.object->position = behind_player;
            ship.object->x_angle = ship.object->y_angle = 0;
            ship.speed = 0;
            ship.missile_timer = ship.missile_interval;
            return std::ranges::count(victim.hit_list, int32_t(ship.index), &HWSHT_hit::attacker) > 0;
        });
    };
    ASSERT_TRUE(hwshsql_order_attack(ship, pirate));
    scene_disable_ship(pirate);  // keeps the pirate in its place
    EXPECT_FALSE(hits(player()));
    player().object->position.x += 1'000;
    EXPECT_TRUE(hits(pirate));
}

// The player commands a squadron ship to attack a police ship and two pirates.
TEST_F(hw_ship_squadron, a_squadron_ship_attacks_only_enemies_and_leaves_without_a_leader) {
    scene_lend_squadron(1);
    HWSHT_ship &ship = hwsh_ships[1], &pirate = add(HWSH_PIRATE, {0, 9'000, 0});
    EXPECT_FALSE(hwshsql_order_attack(ship, add(HWSH_POLICE, {0, -9'000, 0})));
    EXPECT_FALSE(hwshsql_order_attack(ship, add(HWSH_PIRATE, {0, 21'000, 0}))) << "too far away";
    EXPECT_TRUE(hwshsql_order_attack(ship, pirate));
    hw_delete_ship(pirate);
    pass(1);
    EXPECT_EQ(ship.mode, HWSH_FORMATION_CLOSING) << "the ship returns to its place in the formation";
    ship.leader = -1;
    EXPECT_TRUE(within(101, [&] { return !ship.object; })) << "the ship has jumped out of the system";
    EXPECT_EQ(hwshsql_squadron_ships[0].status, HWSHSQL_LEFT);
}
