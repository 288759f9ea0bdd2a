// Missiles: launching, homing, bursting into smaller ones, and whose fault a hit is.
#include "weapons/missiles.h"

#include <gmock/gmock.h>

#include <set>
#include <span>

#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "player/target.h"
#include "scenes/patience.h"
#include "ships/hw_ship_damage.h"
#include "support/stage.h"
#include "ui/win.h"

struct missiles : Stage {
    // Launches a missile of this type (row of the missile table) from the ship in this slot.
    static void launch(int slot, int type) {
        play("load ship " + std::to_string(slot) + " with 1 " + hwms_missile_defs[type].name);
        ASSERT_EQ(hwms_create_missile(hwsh_ships[slot], 0), SC_SUCCESS);
    }
    // Returns the types of all missiles that fly.
    static std::vector<int> types_in_flight() {
        std::vector<int> types;
        for (const HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES))
            if (missile.object.in_use) types.push_back(missile.weapon->type);
        return types;
    }
};
enum {          // rows of the missile table
    SMALL = 0,  // one of the small missiles into which a MAELSTROM bursts
    MAELSTROM = 2,
    SUNBURST,
    BRIMSTONE,
    HARPOON,
    CYCLONE = 10,
    WRATH = 13,
    RAGE = 16,
    VULCANS_HAMMER,
    FURY = 19
};

TEST_F(missiles, a_missile_that_hits_nothing_explodes_after_501_ticks) {
    play("ship Tern at 0 0 45");  // a ship so close that the missile passes it unarmed
    launch(0, BRIMSTONE);
    for (int tick = 0; tick < 501; ++tick) hwms_move_missiles();
    EXPECT_EQ(types_in_flight().size(), 1u);
    hwms_move_missiles();
    EXPECT_EQ(types_in_flight().size(), 0u);
    EXPECT_EQ(hwsh_ships[1].hit_list[0].attacker, -1);
}

TEST_F(missiles, a_missile_adds_the_speed_of_its_ship_to_its_own) {
    play("player Tern speed 9");
    launch(0, BRIMSTONE);
    EXPECT_EQ(hwms_missiles[0].speed, hwms_missile_defs[BRIMSTONE].speed + 9);
}

TEST_F(missiles, a_rack_launches_its_missiles_in_order) {
    play("load player with 2 BRIMSTONE");
    hwsh_player().missile_racks[0].missiles[1] = HARPOON;
    for (int i = 0; i < 2; ++i) ASSERT_EQ(hwms_create_missile(hwsh_player(), 0), SC_SUCCESS);
    EXPECT_THAT(types_in_flight(), testing::ElementsAre(BRIMSTONE, HARPOON));
}

// The player (slot 0) launches a missile that bursts and releases smaller ones. CYCLONE releases eight small
// missiles, RAGE three of each of two types.
TEST_F(missiles, cluster_missiles_burst_after_30_ticks) {
    for (const auto& [type, released] :
         {std::pair{CYCLONE, std::vector<int>(8, SMALL)},
          {RAGE, {BRIMSTONE, HARPOON, BRIMSTONE, HARPOON, BRIMSTONE, HARPOON}}}) {
        play("clear");
        launch(0, type);
        play("ticks 30");
        EXPECT_THAT(types_in_flight(), testing::ElementsAre(type));
        play("ticks 1");
        EXPECT_EQ(types_in_flight(), released);
    }
}

// The missile "Sunburst" takes 50,000 points of shield, the missile "Brimstone" damages the hull. If the
// target isn't locked yet, missiles fly straight on and miss it.
TEST_F(missiles, missiles_home_on_a_locked_target_and_hit_its_shield_or_hull) {
    const struct {
        int row;   // type of the missile
        int lock;  // how far the lock on the target has come
        uint32_t shield_left;
        bool harms;  // whether the hull is damaged
    } cases[] = {{SUNBURST, TG_LOCKED, 10'000, false},
                 {BRIMSTONE, TG_LOCKED, 60'000, true},
                 {BRIMSTONE, TG_LOCKED - 1, 60'000, false}};
    for (const auto& c : cases) {
        play("clear\nship Tern at 700 -400 2000\nshield ship 1 with 60000\ntarget ship 1");
        tg_lock_counter = c.lock;
        launch(0, c.row);
        play("ticks 250");
        EXPECT_EQ(hwsh_ships[1].shield, c.shield_left);
        EXPECT_EQ(hwsh_ships[1].damage_total > 0, c.harms);
    }
}

// A ship launches two missiles one after the other. They must not hit each other on the way, even when they
// burst into smaller ones.
TEST_F(missiles, all_missiles_from_one_ship_reach_the_target) {
    const struct {
        int row;        // type of the two missiles
        uint32_t harm;  // damage by one missile, or by all smaller ones that it releases
    } cases[] = {{BRIMSTONE, 500}, {WRATH, 4 * 500}, {RAGE, 3 * 500 + 3 * 1'200}, {FURY, 8 * 500}};
    for (const auto& c : cases) {
        // The two ships face each other.
        play("clear\nplayer Pelican\nship Pelican at 0 0 2000 turned 180\ntarget ship 1");
        HWSHT_ship& player = hwsh_player();
        for (uint32_t rack : {0, 1}) {
            std::ranges::fill(player.missile_racks[rack].missiles, c.row);
            player.missile_racks[rack].loaded = 1;
            ASSERT_EQ(hwms_create_missile(player, rack), SC_SUCCESS);
            play("ticks 3");
        }
        for (int tick = 0; tick < 300; ++tick) {
            play("ticks 1");
            hwshdm_repair_ship(hwsh_ships[1]);  // so that it outlives all the hits
        }
        EXPECT_EQ(sum_hits(hwsh_ships[1]), 2 * c.harm) << c.row;
    }
}

// A trader stands between the player and the target, and the missile wrecks it. That is an accident if the
// target was an outlaw, locked and within reach. Otherwise the player is charged with a crime.
TEST_F(missiles, hitting_a_bystander_is_no_crime_if_the_missile_hunts_an_outlaw) {
    const struct {
        const char* what;      // what the target is
        int32_t target, lock;  // the target's purpose, such as HWSH_PIRATE; how far the lock on it has come
        bool charged;          // is the player charged with a crime?
        int distance = 3'000;  // distance to the target
        bool deleted = false;  // the target vanishes while the missile flies
        uint32_t crime_status = 0, mode = HWSH_BY_HAND;  // crimes and mode of the target
    } cases[] = {
        {"pirate", HWSH_PIRATE, TG_LOCKED, false},
        {"alien", HWSH_RAIDER, TG_LOCKED, false},
        {"wanted trader", HWSH_SYSTEM_TRADE, TG_LOCKED, false, 3'000, false, 3},
        {"a pirate that is gone", HWSH_PIRATE, TG_LOCKED, false, 3'000, true},
        {"not locked", HWSH_PIRATE, TG_LOCKED - 1, true},
        {"out of reach", HWSH_PIRATE, TG_LOCKED, true, 10'100},
        {"wreck in tow", HWSH_PIRATE, TG_LOCKED, true, 3'000, false, 0, HWSH_TOWED},
        {"honest trader", HWSH_SYSTEM_TRADE, TG_LOCKED, true},
    };
    sl_system_race = SL_HUMAN;
    for (const auto& c : cases) {
        // Ship 1 is the trader. Behind it is the target.
        play("clear\nship Tern unarmed at 0 0 600\nship Tern unarmed at 0 0 " + std::to_string(c.distance) +
             "\ntarget ship 2");
        HWSHT_ship &player = hwsh_player(), &trader = hwsh_ships[1], &target = hwsh_ships[2];
        trader.purpose = trader.first_purpose = HWSH_SYSTEM_TRADE;
        target.purpose = target.first_purpose = c.target;
        target.crime_status = c.crime_status;
        target.mode = c.mode;
        tg_lock_counter = c.lock;
        player.piracy = player.murder = 0;
        launch(0, VULCANS_HAMMER);
        if (c.deleted) hw_delete_ship(target);
        for (int tick = 0; tick < 100; ++tick) hwms_move_missiles();
        EXPECT_EQ(trader.purpose, HWSH_WRECK) << c.what;
        EXPECT_EQ(player.piracy + player.murder > 0, c.charged) << c.what;
        EXPECT_EQ(sum_hits(trader) > 0, c.charged) << c.what << ": does the trader know who attacked it?";
    }
    hwsh_player().piracy = hwsh_player().murder = 0;
}

// A missile that was launched at ship 2 bursts into smaller ones. Usually these hunt ship 1, a trader that
// attacks the player. But if ship 2 is a pirate, the smaller missiles must hunt ship 2, and spare the trader.
TEST_F(missiles, missiles_released_on_the_way_to_an_outlaw_spare_honest_ships) {
    for (const int32_t purpose : {HWSH_PIRATE, HWSH_SYSTEM_TRADE}) {
        play("clear\nship Tern unarmed at 0 900 3000\nship Tern unarmed at 0 0 3000\ntarget ship 2");
        hwsh_ships[1].purpose = HWSH_SYSTEM_TRADE;
        hwsh_ships[1].target = &hwsh_player();
        hwsh_ships[2].purpose = purpose;
        tg_lock_counter = TG_LOCKED;
        launch(0, WRATH);
        for (int tick = 0; tick < 32; ++tick) hwms_move_missiles();  // the missile bursts after 30 ticks
        std::set<int> hunted;  // slots of the ships that the released missiles hunt
        for (const HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES))
            if (missile.object.in_use && missile.weapon->type == BRIMSTONE) hunted.insert(missile.target);
        EXPECT_THAT(hunted, testing::ElementsAre(purpose == HWSH_PIRATE ? 2 : 1));
    }
}

TEST_F(missiles, missiles_fly_straight_on_if_the_target_is_gone_or_is_the_shooter) {
    // The player and ship 1 launch a missile each, then ship 1 is deleted with its missile.
    play("ship Tern at 700 0 2000\ntarget ship 1");
    launch(0, BRIMSTONE);
    launch(1, BRIMSTONE);
    hw_delete_ship(hwsh_ships[1]);
    // A new ship takes the slot and the position of the deleted ship. The player's missile must not follow
    // the new ship.
    play("ship Tern at 700 0 2000");
    // The player launches a second missile, with their own ship as the target. This missile must not turn
    // round.
    play("target player");
    launch(0, HARPOON);
    play("ticks 5");
    EXPECT_THAT(types_in_flight(), testing::ElementsAre(BRIMSTONE, HARPOON));
    for (int i : {0, 1}) EXPECT_EQ(hwms_missiles[i].object.heading.z, 1) << "straight ahead";
}

// The player launches a missile at a ship. The ship defends itself with a cluster missile, which bursts into
// four small missiles. They hunt the player's missile.
TEST_F(missiles, a_ship_defends_itself_with_missiles_against_a_missile) {
    // Ships launch a missile for their defence only if they haven't launched any for 200 ticks.
    play("ship Tern at 0 0 4000 turned 180\nload ship 1 with 1 MAELSTROM\ntarget ship 1\nticks 200");
    // A ship defends itself with a missile from its last rack. Leave ship 1 only its first rack, which has
    // the MAELSTROM, a cluster missile.
    hwsh_ships[1].missile_rack_count = 1;
    launch(0, BRIMSTONE);
    play("ticks 40");
    EXPECT_THAT(types_in_flight(), testing::ElementsAre(BRIMSTONE, SMALL, SMALL, SMALL, SMALL));
    const HWMST_missile &players_missile = hwms_missiles[0], &small_missile = hwms_missiles[2];
    EXPECT_EQ(small_missile.target_object, &players_missile.object);
    play("ticks 400");
    EXPECT_EQ(hwsh_ships[1].damage_total, 0u);
}

// The player launches three missiles at a ship, and the ship launches a cluster missile against them.
TEST_F(missiles, released_missiles_each_hunt_another_missile) {
    play("clear\nplayer Pelican\nship Pelican at 0 0 4000 turned 180\ntarget ship 1\nticks 200");
    hwsh_ships[1].missile_rack_count = 0;  // without racks, the ship can't defend itself yet
    for (int i = 0; i < 3; ++i) launch(0, BRIMSTONE);
    hwsh_ships[1].missile_rack_count = 1;
    launch(1, MAELSTROM);
    play("ticks 35");  // the cluster missile bursts
    std::set<const RNT_poly_object*> hunted;
    for (const HWMST_missile& missile : std::span(hwms_missiles, HWMS_MAX_MISSILES))
        if (missile.object.in_use && missile.shooter == &hwsh_ships[1]) hunted.insert(missile.target_object);
    EXPECT_EQ(hunted.size(), 3u);
}

// The key "1" launches a missile from the first rack.
TEST_F(missiles, the_player_sees_an_error_if_the_rack_is_empty) {
    play("load player with 1 BRIMSTONE\npress 1\nframes 5");
    EXPECT_EQ(types_in_flight().size(), 1u);
    EXPECT_TRUE(scwn_error_win->hidden);
    play("press 1\nframes 1");
    EXPECT_FALSE(scwn_error_win->hidden);
}

// While the pool of missiles is full, no missile can be launched. If there is another reason as well, such as
// an empty rack, the function must return this other reason.
TEST_F(missiles, a_missile_that_cannot_be_launched_has_a_reason) {
    scene_repeat_until([] { return types_in_flight().size() == HWMS_MAX_MISSILES; },
                       [] { launch(0, BRIMSTONE); });
    constexpr uint32_t NO_SUCH_RACK = 9;
    HWSHT_ship& no_ship = hwsh_ships[1];  // a free slot
    EXPECT_EQ(hwms_create_missile(no_ship, NO_SUCH_RACK), SC_NO_TARGET);
    EXPECT_EQ(hwms_create_missile(hwsh_player(), NO_SUCH_RACK), SC_NO_SUCH_MAGAZINE);
    EXPECT_EQ(hwms_create_missile(hwsh_player(), 0), SC_MAGAZINE_EMPTY);
    play("load player with 1 BRIMSTONE");
    EXPECT_EQ(hwms_create_missile(hwsh_player(), 0), SC_MISSILES_EXHAUSTED);
    EXPECT_EQ(hwsh_player().missile_racks[0].loaded, 1u);
}
