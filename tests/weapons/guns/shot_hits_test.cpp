// Hits by shots: what they do to shields, hulls and debris, and that the fast search for hits misses none.
#include <gmock/gmock.h>

#include "player/navigation.h"
#include "scenes/crowd.h"
#include "support/stage.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/trails.h"
#include "world/world.h"

constexpr int16_t RAIL_GUN = 2, LASER = 15;  // rows in the table of guns

struct shot_hits : Stage {
    // Fires one shot of this gun (RAIL_GUN or LASER) from the middle of the player's ship straight ahead.
    static void fire(int16_t row) {
        HWSHT_ship& ship = hwsh_player();
        auto& mount = *std::ranges::find_if(ship.ship.mounts,
                                            [](auto& m) { return hwgn_is_fixed(m) && m.weapon != -1; });
        mount.weapon = row;
        mount.position = {};
        ASSERT_EQ(hwgn_fire_slot(ship, mount, nullptr, -1, {}), 0);
    }
    // Moves all shots by this many ticks.
    static void run(int ticks) {
        while (ticks--) hwgn_move_gun_fire();
    }
};

// In each tick, the laser takes 100 points of shield. Then it does up to 10 damage. A shield protects the
// hull completely if it has at least one point for each unit of the ship's surface (here 1,000). With half as
// many points it stops half of the damage, and with a quarter or less it stops nothing.
TEST_F(shot_hits, shields_stop_lasers_but_not_rail_guns) {
    const struct {
        int16_t gun;
        uint32_t shield, shield_left, damage;
    } cases[] = {{LASER, 1'100, 1'000, 0},            // the shield protects the hull
                 {LASER, 600, 500, 5},                // the shield stops half of the damage
                 {LASER, 350, 250, 10},               // a shield of 250 or less doesn't protect the hull
                 {LASER, 30, 0, 10},                  // the shield is used up
                 {LASER, 43'000'100, 43'000'000, 0},  // the game computes 100 x shield: over 32 bits
                 {RAIL_GUN, 900'000, 900'000, 7}};
    for (const auto& c : cases) {
        // Adds a ship 500 units ahead that faces the player.
        play("clear\nship Tern at 0 0 500 turned 180\nticks 2");
        HWSHT_ship& ship = hwsh_ships[1];
        ship.shield = c.shield;
        ship.surface_area = 1'000;
        fire(c.gun);
        run(c.gun == RAIL_GUN ? 50 : 1);  // the bolt of a rail gun must first fly to the ship
        EXPECT_EQ(ship.shield, c.shield_left);
        EXPECT_EQ(ship.damage_total, c.damage) << c.shield;
        EXPECT_GT(pt_particle_count, 0) << "sparks";
    }
}

TEST_F(shot_hits, a_laser_ends_when_its_gun_is_destroyed) {
    fire(LASER);
    run(2);
    ASSERT_EQ(hwgnls_laser_gun_fire.count(), 1);
    SDSHT_ship& ship = hwsh_player().ship;
    const auto& gun = *std::ranges::find(ship.mounts, LASER, &SDSHWPT_weapon_pos::weapon);
    ship.comps[gun.weapon_comp].damage = SDSH_EXPLODING;
    run(1);
    EXPECT_EQ(hwgnls_laser_gun_fire.count(), 0);
}

// A laser hits for 29 ticks. In each tick it takes 100 points of shield and does 10 damage. The bolt of a
// rail gun does 7 damage once, and takes nothing from the shield. sum_hits also counts damage that a shield
// has stopped.
TEST_F(shot_hits, a_laser_hits_every_ship_in_its_way_and_a_bolt_only_the_first) {
    // Adds two ships with strong shields, one behind the other, 500 and 900 units ahead.
    play("ship Tern at 0 0 500 turned 180\nship Tern at 0 0 900 turned 180");
    play("shield ship 1 with 900000\nshield ship 2 with 900000\nticks 2");
    fire(LASER);
    run(40);
    fire(RAIL_GUN);
    run(100);
    EXPECT_EQ(hwsh_ships[1].shield, 900'000u - 29 * 100);
    EXPECT_EQ(sum_hits(hwsh_ships[1]), 29u * 10 + 7);
    EXPECT_EQ(sum_hits(hwsh_ships[2]), 29u * 10);
}

// A bolt of a rail gun ends at the container and does 7 damage. The laser's beam also ends there, and does 10
// damage in each tick. At 160 damage the container bursts.
TEST_F(shot_hits, debris_stops_shots_and_bursts_under_a_laser) {
    // Adds a container of the largest size 300 units ahead.
    play("debris container size 3 at 0 0 300");
    fire(RAIL_GUN);
    run(40);
    EXPECT_EQ(hwex_debris[0].damage, 7u);
    EXPECT_GT(pt_particle_count, 0) << "sparks";
    EXPECT_EQ(hwgnrg_rail_gun_fire.count(), 0);
    fire(LASER);
    run(15);
    EXPECT_NEAR(hwgnls_laser_gun_fire.shots[0].length, 300 - hwex_debris[0].radius, 0.01);
    run(1);
    EXPECT_EQ(hwex_debris[0].type, HWEX_FREE);
}

// Does the same as the game's fast search for hits (hwgn_det_gun_fire_ship_hit), but simply tests every shot
// against every ship near the player. Damages the ships that are hit.
static void find_hits_by_testing_every_pair() {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || ship.mode == HWSH_DESTROYED || ship.far) continue;
        bool components_listed = false;  // saves time: hwgn_try_hit_ship lists the components only once
        const auto test = [&](auto& pool) {
            for (auto& shot : pool)
                if (shot.weapon) hwgn_try_hit_ship(ship, shot, components_listed);
        };
        test(hwgnrg_rail_gun_fire);
        test(hwgnbm_beam_gun_fire);
        test(hwgnls_laser_gun_fire);
    }
}

// Makes 500 ships shoot at each other twice: once with the simple search for hits, and once with the fast
// one. Compares the damage of all ships after each of ten ticks.
TEST_F(shot_hits, the_fast_search_finds_the_same_hits_as_testing_every_pair) {
    std::vector<uint32_t> results[2];  // damage found by the simple search, and by the fast one
    for (const bool fast : {false, true}) {
        constexpr int HALF_WIDTH = 500;  // half the width of the cube that most of the ships fill
        scene_make_crowd(HALF_WIDTH);
        for (HWSHT_ship& ship : hwsh_all_slots()) ship.far = 0;  // ships far from the player can't be hit
        scene_fill_with_fire();
        std::vector<uint32_t>& result = results[fast];
        for (int tick = 0; tick < 10; ++tick) {
            hwgn_move_gun_fire();
            const int before = hwgnrg_rail_gun_fire.count();
            fast ? hwgn_det_gun_fire_ship_hit() : find_hits_by_testing_every_pair();
            EXPECT_LT(hwgnrg_rail_gun_fire.count(), before) << "bolts that hit something are deleted";
            for (const HWSHT_ship& ship : hwsh_all_slots()) {
                result.push_back(ship.damage_total);
                for (const HWSHT_hit& hit : ship.hit_list) result.push_back(hit.damage);
            }
        }
    }
    EXPECT_TRUE(results[0] == results[1]);
}

// From time to time the game moves the origin of all coordinates to the player's ship. Seen from the ship,
// shots and missiles must then stay where they are.
TEST_F(shot_hits, shots_move_with_the_floating_origin_and_end_at_a_jump) {
    // The player's ship flies along z and fires all its weapons for 20 frames: the beam of a plasma cannon,
    // the guns with the left mouse button, and a missile with the key "1".
    play("player Tern speed 10\nload player with 1 BRIMSTONE\nbeam from player");
    play("button 0 1\npress 1 for 20 frames\nbutton 0 0");
    // Returns how far ahead of the player's ship the missile and all vertices of shots and trails lie. The
    // missile has a number even if it is gone.
    const auto seen_from_player = [] {
        std::vector<float> depths = {hwms_missiles[0].object.position.z};
        for (const HWT_trail_poly_def* block : {&hwgnrg_rail_gun_fire.block, &hwgnbm_beam_gun_fire.block,
                                                &hwgnls_laser_gun_fire.block, &hwvp_trail_poly_defs[1]})
            for (int i = 0; i < block->vertex_count; ++i) depths.push_back(block->vertices[i].z);
        for (float& z : depths) z -= hwsh_player().object->position.z;
        return depths;
    };
    const std::vector<float> before = seen_from_player();
    ASSERT_GT(hwsh_player().object->position.z, 100);
    nv_centre_origin();
    EXPECT_THAT(seen_from_player(), testing::Pointwise(testing::FloatNear(0.01f), before));
    sl_clear_weapon_fire();  // a jump to another system does this
    EXPECT_EQ(seen_from_player().size(), 1u) << "no shots and trails are left";
    EXPECT_FALSE(hwms_missiles[0].object.in_use);
}
