// The asteroids of a ring: which there are, how long they keep their damage, how they burst and what they
// hit.
#include <numeric>

#include "base/options.h"
#include "device/sound/music_fx.h"
#include "frame/init_game.h"
#include "frame/main_loop.h"
#include "galaxy/jump.h"
#include "player/navigation.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/hand.h"
#include "scenes/patience.h"
#include "ships/hw_station.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/ring.h"
#include "surface/ring/ring_machine.h"
#include "weapons/collision/collision_pass.h"
#include "weapons/debris.h"

using fractal_ring = In_ring;  // each test begins among the asteroids of Saturn's ring

// Players know the asteroids of this ring, so these must stay as they are.
TEST_F(fractal_ring, saturn_has_the_same_asteroids_on_every_visit) {
    EXPECT_EQ(frrg_near_face_count, 20) << "large faces of the ring near the ship";
    EXPECT_EQ(frrg_act_asteroids.size(), 33'696u);  // all that exist now
    EXPECT_EQ(frrg_scan_asteroids.size(), 44u);     // within 20,000 units
    EXPECT_EQ(frrg_near_asteroids.size(), 12u);     // within 10,000 units
    EXPECT_EQ(frrg_det_identity(nearest()), uint64_t(2'031'648) << 32 | 248'677);
    EXPECT_EQ(nearest().type, 6);
    EXPECT_NEAR(frrg_nearest_asteroid_dist, 1'885, 1);
    for (const FRRGT_asteroid& a : frrg_act_asteroids) {
        ASSERT_EQ(std::accumulate(a.composition, std::end(a.composition), 0), 100)
            << "percentages of materials";
        // The strength depends on the size, and the size on the variant.
        ASSERT_TRUE(a.variant ? a.strength >= 37'500 && a.strength < 45'000
                              : a.strength >= 25'000 && a.strength < 30'000);
        // The last two digits of `path`, a part of the asteroid's identity, decide what it mainly consists
        // of: 0 gemstones, 1 precious metals, 2 to 6 strategic metals, all others iron.
        const uint32_t percent = a.path % 100;
        const auto main_material = std::ranges::max_element(a.composition) - a.composition;
        ASSERT_EQ(main_material, percent == 0   ? FRRG_GEMSTONES
                                 : percent == 1 ? FRRG_PRECIOUS
                                 : percent < 7  ? FRRG_STRATEGIC
                                                : FRRG_FERROUS);
    }

    // Fly to another part of the ring. Meanwhile let the game create the asteroids in smaller steps: on 500
    // small faces of the ring in each frame, instead of the usual 20,000. The asteroids must be the same as
    // always.
    op_user_options.asteroid_create = 500;
    scene_stay_in_ring(*saturn, {.across = 0.5, .longitude = 30, .height = 300});
    op_user_options.asteroid_create = 20'000;
    EXPECT_EQ(frrg_act_asteroids.size(), 37'324u);
    EXPECT_NEAR(frrg_nearest_asteroid_dist, 12'648, 1);
}

// Destroys the nearest asteroid and returns its identity.
static FRRGT_identity destroy_nearest_asteroid() {
    FRRGT_asteroid& asteroid = In_ring::nearest();
    frrg_destroy_asteroid(asteroid);
    return frrg_det_identity(asteroid);
}

// Flies a little away and back. The game creates all asteroids again on the way.
TEST_F(fractal_ring, asteroids_near_the_player_keep_damage_and_target) {
    constexpr int DAMAGE = 777;
    const FRRGT_identity destroyed = destroy_nearest_asteroid();
    FRRGT_asteroid& target = nearest();
    const FRRGT_identity target_identity = frrg_det_identity(target);
    const MTT_vector target_in_ring = fr_det_mesh_point(*fr_fractal_poly, target.position);
    tg_set_target_asteroid(target);
    frrg_damage_asteroid(target, DAMAGE);

    constexpr double DEGREES = 2;  // along the ring
    scene_walk_ring(*saturn, start, DEGREES);
    EXPECT_EQ(tg_target_asteroid, -1) << "the target is out of range";
    // Move the origin of all coordinates when the game has created the new asteroids, but still shows the old
    // ones. The game must correct the positions of the new and the old asteroids.
    scene_repeat_until([] { return fr_fractal_state == FRRG_PHASE_MERGE; }, main_step);
    nv_centre_origin();
    scene_walk_ring(*saturn, start, -DEGREES);

    EXPECT_FALSE(frrg_find_asteroid(destroyed));
    ASSERT_TRUE(tg_find_target_asteroid());
    const FRRGT_asteroid& kept = *frrg_scan_asteroids[size_t(tg_target_asteroid)].asteroid;
    EXPECT_EQ(frrg_det_identity(kept), target_identity);
    EXPECT_EQ(kept.damage, DAMAGE);
    EXPECT_LT(mt_det_distance(fr_det_mesh_point(*fr_fractal_poly, kept.position), target_in_ring), 1);
}

TEST_F(fractal_ring, after_a_flight_to_another_part_of_the_ring_all_asteroids_are_as_new) {
    const FRRGT_identity destroyed = destroy_nearest_asteroid(), damaged = frrg_det_identity(nearest());
    frrg_damage_asteroid(nearest(), 777);
    tg_set_target_asteroid(nearest());
    scene_stay_in_ring(*saturn, {.across = 0.3, .longitude = 70, .height = 0});
    scene_stay_in_ring(*saturn, start);
    EXPECT_TRUE(frrg_find_asteroid(destroyed));
    ASSERT_TRUE(frrg_find_asteroid(damaged));
    EXPECT_EQ(frrg_find_asteroid(damaged)->damage, 0);
    EXPECT_EQ(tg_target_type, TG_NONE);
}

// Asteroids are recognised by the identity (lineage) of the face of the ring on which they were created.
// Gives eleven faces the same identity, which must never happen: the game must log this error, but only once.
TEST_F(fractal_ring, faces_with_the_same_identity_are_logged_only_once) {
    // Gives ten faces of the ring the same identifying numbers as the face before them, lets the game create
    // all asteroids once, and returns the errors that it has logged.
    const auto log_bad_cycle = [] {
        const Own_folder folder;
        const Error_log log;
        // Wait until the game has split the ring into small faces, and begins to create asteroids on them.
        scene_repeat_until([] { return fr_fractal_state == FRRG_PHASE_ASTEROIDS; },
                           frsd_cull_sd_fractal_poly_faces);
        FRT_lineage* lineage = fr_fractal_db->lineage;
        for (int face = 1'000; face < 1'010; ++face) lineage[face + 1] = lineage[face];
        fr_complete_fractal_state();
        return log.text();
    };
    const std::string text = log_bad_cycle();
    for (const char* entry :
         {"Non Unique asteroid ID", "Out of order faces", "Retained + New Asteroid Mismatch",
          "3e8 3e9 -----"})  // the faces 1,000 and 1,001 in hexadecimal
        EXPECT_NE(text.find(entry), std::string::npos) << entry;
    EXPECT_EQ(log_bad_cycle().find("FUNCTION"), std::string::npos) << "each error begins with FUNCTION";
}

// The ship flies away from the ring and back, one step after the other.
TEST_F(fractal_ring, a_ring_is_loaded_within_a_quarter_of_its_radius_and_kept_up_to_a_third) {
    const struct {
        double height;       // above the plane of the ring
        bool loaded, music;  // is the ring loaded, and does the music for asteroids play?
    } steps[] = {{40'000, true, true},      {60'000, true, false},   {1'090'000, true, false},
                 {1'110'000, false, false}, {830'000, false, false}, {820'000, true, false}};
    for (const auto& step : steps) {
        scene_stay_in_ring(*saturn, {.across = 0.3, .longitude = 30, .height = step.height});
        scene_run_frames(1);
        EXPECT_EQ(frrg_ring_active, step.loaded) << step.height;
        EXPECT_EQ(bool(mx_situation.asteroids), step.music) << step.height;
    }
    EXPECT_EQ(nv_local_planet, SATURN_BODY);
    EXPECT_TRUE(frrg_act_asteroids.empty()) << "the ring is too far away for asteroids";

    PLT_planet& moon = pl_planets[10];  // a nearer moon is loaded instead of the ring
    moon.object->position = player().object->position + MTT_vector{2 * moon.radius, 0, 0};
    scene_run_frames(2);
    EXPECT_EQ(fr_planet, &moon);
    EXPECT_FALSE(frrg_ring_active);
}

// Very narrow or wide rings may log an error when they are loaded. Later, the game creates the asteroids near
// the ship again and again. This must not repeat the error.
TEST_F(fractal_ring, rings_of_odd_shape_do_not_fill_the_error_log) {
    const Own_folder folder;
    // inner and outer edge of the ring, in radii of the planet
    for (const auto& [inner, outer] : {std::pair{2.0f, 2.0001f}, {1.01f, 4.0f}, {1.1f, 2.0f}, {3.9f, 4.0f}}) {
        const Error_log log;
        saturn->ring_inner = inner * saturn->radius;
        saturn->ring_outer = outer * saturn->radius;
        fr_load_fractal(*saturn);
        scene_stay_in_ring(*saturn, start);
        const std::string after_one = log.text();
        scene_stay_in_ring(*saturn, start);
        EXPECT_TRUE(frrg_ring_active);
        EXPECT_EQ(log.text(), after_one) << inner;
    }
}

// A jump or a new game must remove all asteroids, their fragments and the target, even if it comes while new
// asteroids are being created.
TEST_F(fractal_ring, a_jump_or_a_new_game_leaves_no_asteroids_behind) {
    constexpr int SOL = 0, EARTH = 3;  // numbers of the star and of the planet
    for (const FRT_phase phase : {FR_PHASE_TESSELLATE, FRRG_PHASE_MERGE}) {
        saturn = scene_enter_ring(SOL, SATURN_BODY, start);
        scene_repeat_until([phase] { return fr_fractal_state == phase; }, main_step);
        frrg_destroy_asteroid(nearest());
        tg_set_target_asteroid(nearest());
        phase == FRRG_PHASE_MERGE ? in_restart_game() : sl_jump_to_planet(pl_planets[EARTH]);
        // The lists of the asteroids that are shown, of the new ones, and of those near the player.
        EXPECT_TRUE(frrg_act_asteroids.empty() && frrg_asteroids.empty() && frrg_scan_asteroids.empty());
        EXPECT_EQ(count_fragments(), 0);
        EXPECT_EQ(tg_target_type, TG_NONE);
    }
}

// Each press of T must select an asteroid that is farther away than the last one. 20 presses take so long
// that the game creates all asteroids again meanwhile. This must not confuse the selection.
TEST_F(fractal_ring, the_target_key_selects_one_asteroid_after_the_other_outwards) {
    Hand hand = {[] { scene_run_frames(1); }};  // presses keys, and runs a frame after each press and release
    scene_run_frames(1);
    hand.key(SDL_SCANCODE_T);
    EXPECT_EQ(tg_find_target_asteroid(), &nearest());
    double last = 0;
    for (int i = 0; i < 20; ++i, hand.key(SDL_SCANCODE_T)) {
        TGT_place target;
        ASSERT_TRUE(tg_det_target_place(target));
        const double distance = mt_det_distance(target.position, player().object->position);
        EXPECT_GT(distance, last);
        last = distance;
    }
}

// An asteroid bursts into 50 pieces of debris and two to four fragments. The pool has room for 20 fragments.
TEST_F(fractal_ring, an_asteroid_bursts_only_once_and_even_without_room_for_fragments) {
    const auto count_debris = [] {
        return std::count_if(hwex_debris, hwex_debris + HWEX_MAX_DEBRIS, [](auto& d) { return d.type; });
    };
    FRRGT_asteroid& first = nearest();
    frrg_damage_asteroid(first, first.strength - 1);
    EXPECT_FALSE(first.destroyed);
    // The first of these hits destroys the asteroid, the others must do nothing.
    for (int hit = 0; hit < 3; ++hit) frrg_damage_asteroid(first, 60'000);
    EXPECT_EQ(count_debris(), 50);
    EXPECT_TRUE(count_fragments() >= 2 && count_fragments() <= 4);

    // Eleven more asteroids have more fragments than the pool can hold.
    for (int i = 0; i < 11; ++i) {
        FRRGT_asteroid& next = nearest();
        frrg_destroy_asteroid(next);
        EXPECT_TRUE(next.destroyed);
    }
    EXPECT_EQ(count_fragments(), FRRG_MAX_FRAGMENTS);
    // After 5,000 ticks all fragments have drifted away.
    for (int tick = 0; tick < 5'000; ++tick) frrg_update_fragments();
    EXPECT_EQ(std::count_if(in_polygons, in_polygons + RN_MAX_POLYGONS,
                            [](auto& o) { return o.in_use && o.type == RN_RING_FRAGMENT; }),
              0);
}

// Collisions are looked for among the asteroids near the camera. While a map is open, the game must list
// those near the player's ship instead.
TEST_F(fractal_ring, an_asteroid_pushes_a_ship_away_even_while_a_map_is_open) {
    const FRRGT_asteroid& rock = *frrg_scan_asteroids.front().asteroid;
    const MTT_vector centre = rock.position;
    scene_face_asteroid(rock, rock.size);
    frrg_list_asteroids({1e6, 1e6, 1e6});  // as if the camera were far away
    sc_screen_mode = SC_SOLAR_MAP;
    scene_run_frames(1);
    const MTT_vector before = player().object->position;
    player().speed = 10;
    co_det_collision();
    // The ship is pushed away by 1.5 times its speed.
    EXPECT_NEAR(mt_det_distance(player().object->position, before), 1.5 * 10, 0.1);
    EXPECT_GT(mt_det_distance(player().object->position, centre), mt_det_distance(before, centre) + 14);
}

constexpr float FRAGMENT_SPEED = 4;
constexpr double PUSH = 1.5 * FRAGMENT_SPEED;  // how far a fragment pushes another, or a ship at rest

// Breaks an asteroid into fragments. Gives the first two the speed FRAGMENT_SPEED, and moves all others out
// of the way.
static void make_two_fragments() {
    frrg_destroy_asteroid(In_ring::nearest());
    frrg_fragments[0].speed = frrg_fragments[1].speed = FRAGMENT_SPEED;
    for (int i = 2; i < FRRG_MAX_FRAGMENTS; ++i)
        if (frrg_fragments[i].object) frrg_fragments[i].object->position.y += 500.0f * float(i);
}

TEST_F(fractal_ring, fragments_push_each_other_away) {
    make_two_fragments();
    MTT_vector &a = frrg_fragments[0].object->position, &b = frrg_fragments[1].object->position;
    b = a + MTT_vector{10, 0, 0};
    co_det_collision();
    // The game finds this collision twice: it tests a against b, and b against a.
    const double pushed_apart = 2 * (PUSH + PUSH);
    EXPECT_NEAR(b.x - a.x, 10 + pushed_apart, 0.01);
}

TEST_F(fractal_ring, a_fragment_pushes_a_ship_away) {
    make_two_fragments();
    FRRGT_fragment_group& fragment = frrg_fragments[0];
    const MTT_vector ship = player().object->position;
    fragment.object->position = ship + MTT_vector{fragment.radius, 0, 0};
    co_det_collision();
    EXPECT_NEAR(mt_det_distance(player().object->position, ship), PUSH, 0.01);
    EXPECT_EQ(fragment.mode, FRRG_DRIFTING);
}

TEST_F(fractal_ring, a_fragment_bursts_on_a_station) {
    make_two_fragments();
    FRRGT_fragment_group& fragment = frrg_fragments[0];
    const HWSTT_station& station = hwst_stations[0];
    fragment.object->position = station.position;
    fragment.radius = station.radius;  // so that the fragment surely touches the hull
    co_det_collision();
    EXPECT_EQ(fragment.mode, FRRG_EXPLODING);
    frrg_update_fragments();  // does the next tick, in which the fragment explodes
    EXPECT_FALSE(fragment.object);
}
