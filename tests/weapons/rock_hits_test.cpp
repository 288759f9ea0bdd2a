// Shots, missiles and beams that hit asteroids and their fragments.
#include "player/screen_camera.h"
#include "player/target.h"
#include "support/ring.h"
#include "weapons/beams.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"

struct rock_hits : In_ring {
    static constexpr bool HEAVY_WEAPON = true;  // for arm(): the weapon is a plasma cannon, not a gun
    // Puts a weapon into the middle of the player's ship, and returns its mount. `weapon` is a row in the
    // table of guns or, if the weapon is heavy, of beam weapons.
    static SDSHWPT_weapon_pos& arm(int16_t weapon, bool heavy = false) {
        auto& mount = *std::ranges::find_if(player().ship.mounts, [heavy](const auto& m) {
            return heavy ? hwgn_is_heavy(m) : hwgn_is_fixed(m) && m.weapon != -1;
        });
        mount.weapon = weapon;
        mount.position = {};
        return mount;
    }
    // Fires one shot of this gun and lets it fly for 100 ticks.
    static void fire(int16_t gun) {
        ASSERT_EQ(hwgn_fire_slot(player(), arm(gun), nullptr, -1, hwgn_det_angles(*player().object)), 0);
        for (int tick = 0; tick < 100; ++tick) hwgn_move_gun_fire();
    }
    // Launches a missile straight ahead from the player's ship. The missile does 3,000 damage.
    static void launch_nemesis() {
        constexpr int NEMESIS = 11;  // row in the table of missiles
        HWSHT_missile_rack& rack = player().missile_racks[0];
        rack.loaded = 1;
        rack.missiles[0] = NEMESIS;
        ASSERT_EQ(hwms_create_missile(player(), 0), 0);
    }
    // Makes the nearest asteroid burst in front of the ship. Returns one of its fragments, which stands
    // still, and moves the other fragments out of the way.
    static FRRGT_fragment_group& leave_a_fragment() {
        scene_face_asteroid(nearest(), 300);
        frrg_destroy_asteroid(nearest());
        hwex_init_debris();  // deletes the rocks with ore that have flown off: they would stop shots
        for (FRRGT_fragment_group& other : std::span(frrg_fragments).subspan(1))
            if (other.object) other.object->position.y += 2'000;
        frrg_fragments[0].speed = 0;
        return frrg_fragments[0];
    }
};

// Fires at an asteroid first, then at a fragment of it. A bolt does 7 damage, a laser 10 in each tick.
TEST_F(rock_hits, a_rail_gun_bolt_damages_a_rock_once_and_a_laser_in_each_tick) {
    constexpr int16_t RAIL_GUN = 2, LASER = 15;  // rows in the table of guns
    FRRGT_asteroid& rock = nearest();
    scene_face_asteroid(rock, 500);
    pt_clear_particles();
    fire(RAIL_GUN);
    EXPECT_EQ(rock.damage, 7);
    EXPECT_GT(pt_particle_count, 0) << "sparks";
    fire(LASER);
    EXPECT_EQ(rock.damage, 7 + 28 * 10) << "the laser hits for 28 ticks";

    // Each hit reduces the strength of a fragment. The fragment explodes when its strength is below 0.
    FRRGT_fragment_group& fragment = leave_a_fragment();
    fragment.strength = 7;
    pt_clear_particles();
    fire(RAIL_GUN);
    EXPECT_GT(pt_particle_count, 0) << "sparks";
    EXPECT_EQ(fragment.strength, 0);
    EXPECT_EQ(fragment.mode, FRRG_DRIFTING);
    hwex_init_debris();  // deletes the rocks that the bolt has thrown off: they would stop the laser
    fire(LASER);
    EXPECT_EQ(fragment.strength, -10) << "after the first tick of the laser, the fragment explodes";
    EXPECT_EQ(fragment.mode, FRRG_EXPLODING);
}

// While the player is in a ring, the game creates its asteroids again and again, spread over many frames. An
// asteroid must keep its strength and its damage all the while.
TEST_F(rock_hits, the_ninth_missile_bursts_an_asteroid_in_any_phase_of_the_ring) {
    const FRRGT_identity rock = frrg_det_identity(nearest());
    nearest().strength = 25'000;
    for (int missile = 0; missile < 9; ++missile) {
        ASSERT_TRUE(frrg_find_asteroid(rock)) << missile;
        EXPECT_EQ(frrg_find_asteroid(rock)->damage, missile * 3'000);
        scene_face_asteroid(*frrg_find_asteroid(rock), 400);
        launch_nemesis();
        // Each missile hits within these frames, and each while the game creates another part of the ring.
        scene_run_frames(37);
    }
    EXPECT_FALSE(frrg_find_asteroid(rock));
}

// The remote view is a small window that shows the explosion of a target for 150 ticks.
TEST_F(rock_hits, the_remote_view_shows_a_fragment_that_the_players_missile_destroys) {
    FRRGT_fragment_group& fragment = leave_a_fragment();
    fragment.strength = 100;
    launch_nemesis();
    for (int tick = 0; tick < 50; ++tick) hwms_move_missiles();
    EXPECT_EQ(fragment.mode, FRRG_EXPLODING);
    EXPECT_STREQ(scwn_rem_view_caption, "Target Destroyed");

    const RNT_poly_object* drawable = fragment.object;
    scene_run_frames(140);
    EXPECT_TRUE(scwn_rem_view_on);
    EXPECT_NE(scwn_rem_view_object, drawable)
        << "the fragment is gone, so the view must not depend on its drawable";
    scene_run_frames(20);
    EXPECT_FALSE(scwn_rem_view_on);

    // The player can also open the remote view to watch their own ship. Then an explosion must not change or
    // close it.
    scwn_toggle_observation_camera();
    scwn_show_target_destroyed(10);  // as if a ship with a radius of 10 exploded
    scene_run_frames(160);
    EXPECT_EQ(scwn_rem_view_mode, SC_VIEW_REMOTE) << "the player's own observation camera stays on";
    scwn_toggle_observation_camera();
}

// The player's ship looks away from the asteroid, so a straight beam would miss it.
TEST_F(rock_hits, a_plasma_beam_bends_towards_a_locked_asteroid) {
    FRRGT_asteroid& rock = nearest();
    scene_face_asteroid(rock, 400);
    player().object->heading = mt_scale_vector(player().object->heading, -1);
    tg_set_target_asteroid(rock);
    tg_lock_counter = TG_LOCKED;
    constexpr int ALIEN_PLASMA = 6;  // row in the table of beam weapons
    arm(ALIEN_PLASMA, HEAVY_WEAPON);
    ASSERT_EQ(hwbm_create_beam(player()), 0);
    for (int tick = 0; tick < 60; ++tick) hwbm_move_beam();
    EXPECT_TRUE(rock.destroyed);
}

// An asteroid bursts as soon as the beam touches it. A fragment loses strength as long as the beam touches
// it.
TEST_F(rock_hits, a_plasma_beam_bursts_an_asteroid_and_destroys_a_fragment) {
    // Fires a plasma beam and moves it until it has ended. With `fragments_move`, the fragments of asteroids
    // move, too, and are deleted when they have no strength left.
    const auto fire_beam = [](bool fragments_move) {
        constexpr int PLASMA_CANNON = 0;  // row in the table of beam weapons
        arm(PLASMA_CANNON, HEAVY_WEAPON);
        ASSERT_EQ(hwbm_create_beam(player()), 0);
        for (int tick = 0; tick < 60; ++tick) {
            hwbm_move_beam();
            if (fragments_move) frrg_update_fragments();
        }
        EXPECT_FALSE(hwbm_beams[0].object);
    };
    FRRGT_asteroid& rock = nearest();
    scene_face_asteroid(rock, 400);
    fire_beam(false);
    EXPECT_TRUE(rock.destroyed);

    frrg_free_fragments();
    FRRGT_fragment_group& fragment = leave_a_fragment();
    fragment.strength = 1;
    fire_beam(true);
    EXPECT_FALSE(fragment.object);
}
