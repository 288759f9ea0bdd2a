// Debris collectors, which pull pieces of debris into the hold of a ship.
#include "weapons/collectors.h"

#include "render/render_weapons.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "support/stage.h"

struct collectors : Stage {
    // Puts a piece of debris of this type `y` below and `z` ahead of the player's collector.
    static void put(int type, float y, float z) {
        const HWSHT_ship& ship = hwsh_player();
        const MTT_vector& at = ship.ship.mounts[hwsh_find_debris_collector(ship)].position;
        play("debris " + std::to_string(type) + " " + std::to_string(at.x) + " " + std::to_string(at.y + y) +
             " " + std::to_string(at.z + z));
    }
    // Waits until the collector holds the first piece, at most 5 ticks.
    static void wait_for_grab() {
        for (int tick = 0; tick < 5 && !hwex_debris[0].pull_state; ++tick) play("ticks 1");
    }
};

// It can't take larger pieces (type 11), or pieces behind it or too far away.
TEST_F(collectors, the_smallest_collector_takes_one_ton_from_ahead_in_60_ticks) {
    const struct {
        int type;
        float z;
        bool taken;
    } cases[] = {{10, 70, true}, {19, 70, true}, {11, 70, false}, {10, -70, false}, {10, 200, false}};
    for (const auto& c : cases) {
        // Gives the player's ship debris collectors of the smallest type (row 12 of the beam weapons).
        play("clear\nplayer Tern 3 0 0 0 0 0 0 0\nguns 0 -1 12");
        put(c.type, 0, c.z);
        wait_for_grab();
        play("ticks 58");
        EXPECT_TRUE(hwex_debris[0].type);
        play("ticks 1");
        EXPECT_EQ(hwex_debris[0].type == HWEX_FREE, c.taken) << c.type << " " << c.z;
        EXPECT_EQ(hwsh_player().commodities[1], int(c.taken));
        EXPECT_EQ(hwsh_player().cargo_mass, int(c.taken));
    }
}

// The hold has room for one of two pieces with 8 tons each.
TEST_F(collectors, a_collector_lets_go_if_the_hold_is_full_or_it_is_destroyed) {
    // Gives the player's ship larger collectors (row 14 of the beam weapons).
    play("player Tern 3 0 0 0 0 0 0 0\nguns 0 -1 14");
    HWSHT_ship& ship = hwsh_player();
    ship.ship.cargo_capacity = 10;
    put(12, 0, 150);
    put(12, 150, 50);
    play("ticks 70");
    EXPECT_EQ(ship.cargo_mass, 8);
    EXPECT_TRUE(hwex_debris[1].type && !hwex_debris[1].pull_state);

    put(10, 0, 150);
    wait_for_grab();
    ASSERT_TRUE(hwex_debris[0].pull_state);
    play("break 0 " + std::to_string(ship.ship.mounts[hwsh_find_debris_collector(ship)].weapon_comp) +
         "\nticks 1");
    EXPECT_FALSE(hwex_debris[0].pull_state);
}

TEST_F(collectors, collectors_stop_in_port) {
    // Gives the player's ship debris collectors (row 14 of the beam weapons).
    play("player Tern 3 0 0 0 0 0 0 0\nguns 0 -1 14");
    put(10, 0, 150);
    // Draws the beams of all collectors and returns how many there are.
    const auto count_beams = [] {
        const uint32_t before = d3d_counts.triangles;
        rnwp_render_gun_fire(FRCL_EITHER_SIDE);
        return (d3d_counts.triangles - before) / 4;
    };
    EXPECT_EQ(count_beams(), 0u);
    wait_for_grab();
    ASSERT_TRUE(hwex_debris[0].pull_state);
    EXPECT_EQ(count_beams(), 1u);
    hwsh_player().mode = HWSH_DOCKED;
    EXPECT_FALSE(hwex_pull_debris(hwex_debris[0]));
    hwex_operate_debris_beams(hwsh_player());
    EXPECT_FALSE(hwex_debris[0].pull_state);
}

TEST_F(collectors, other_ships_fly_to_debris_and_collect_it) {
    // Adds a ship with collectors, and a piece of debris about 1,600 units away from it.
    play("ship Tern 3 2000 0 0 0 0 0 0\nguns 1 -1 13\ndebris 10 2500 300 1500\nticks 4");
    HWSHT_ship& ship = hwsh_ships[1];
    ASSERT_TRUE(hwex_det_debris_target(ship));
    ship.mode = HWSH_COLLECTING;
    for (int tick = 0; tick < 1'000 && !ship.cargo_mass; ++tick) {
        hwshmv_move_ship_mode(ship);
        play("ticks 1");
    }
    EXPECT_EQ(ship.commodities[1], 1);
    EXPECT_EQ(ship.mode, HWSH_ENDED);
}

// The player has shot at the ship, which goes on collecting as long as the damage is small.
TEST_F(collectors, a_collecting_ship_fights_back_from_10_percent_damage_on) {
    // Adds a ship with collectors, and a piece of debris about 1,600 units away from it.
    play("ship Tern 3 2000 0 0 0 0 0 0\nguns 1 -1 13\ndebris 10 2500 300 1500\nticks 4");
    HWSHT_ship& ship = hwsh_ships[1];
    ASSERT_TRUE(hwex_det_debris_target(ship));
    ship.mode = HWSH_COLLECTING;
    hwshdm_register_hit(ship, hwsh_player(), 500);
    ship.damage_limit = 1'000;
    for (const uint32_t damage : {99, 100}) {
        ship.damage_total = damage;
        hwex_attack_debris(ship);
        EXPECT_EQ(ship.mode, damage < 100 ? HWSH_COLLECTING : HWSH_FIGHTING_BACK);
    }
    EXPECT_EQ(ship.target, &hwsh_player());
}
