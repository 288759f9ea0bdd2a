// Games that are saved close to a planet, landed, or in a ring. After loading, the ground must be there
// immediately, and the picture must be the same.
#include "dock/dock.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "scenes/cities.h"
#include "scenes/ground.h"
#include "scenes/rings.h"
#include "screens/screen.h"
#include "ships/hw_ship_land.h"
#include "structures/cities/city.h"
#include "support/saves.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "surface/ring/fractal_ring.h"
#include "world/world.h"

namespace {

constexpr int SOL = 0, EARTH = 3, SATURN = 6;  // Hipparcos number, body numbers

struct saved_ground : Saves {
    static void SetUpTestSuite() { start(800, 600); }

    static std::vector<uint32_t> take_picture() {
        const uint8_t options = std::exchange(op_options_active, 1);  // open options pause the game
        scene_run_frames(1);
        op_options_active = options;
        sc_draw_view_scene();
        std::vector<uint32_t> pixels;
        d3d_read_picture(pixels);
        return pixels;
    }
    // Saves, loads, and compares the pictures before and after. A few pixels may differ, because clouds,
    // animals and asteroids move.
    static void expect_loading_restores_world_and_picture() {
        const std::vector<uint32_t> before = take_picture();
        expect_loading_restores_world();
        const std::vector<uint32_t> after = take_picture();
        size_t changed = 0;  // number of pixels whose green value differs clearly
        for (size_t i = 0; i < before.size(); ++i)
            changed += abs(int(before[i] >> 8 & 255) - int(after[i] >> 8 & 255)) > 24;
        EXPECT_LT(changed, before.size() / 20);
    }
    static void run_without_drawing(int ticks) {  // moves the world and builds its surface
        for (; ticks > 0; --ticks) {
            frsd_cull_sd_fractal_poly_faces();
            sc_move_objects();
        }
    }
    // After a planet's surface is loaded, its mountains rise slowly while it is shown. Gives them their full
    // height immediately.
    static void finish_raising_mountains() { fr_shown_frame -= FR_GROWING_FRAMES; }
    // Begins a landing, and waits until the ship is in this mode, and then for some more ticks.
    void land(uint8_t mode, int more_ticks = 150) {
        run_without_drawing(2);
        ASSERT_EQ(hwshld_request_landing(player), SC_SUCCESS);
        for (int i = 0; i < 3'000 && player.mode != mode; ++i) run_without_drawing(1);
        ASSERT_EQ(player.mode, mode);
        run_without_drawing(more_ticks);
    }
};

// Saves and loads three times: 400 units above the ground, during the descent, and after the landing.
TEST_F(saved_ground, ground_and_picture_are_the_same_after_loading_near_a_planet_and_on_it) {
    ASSERT_TRUE(scene_enter_ground(SOL, EARTH));
    constexpr double PITCH = 10;  // degrees that the ship looks down
    scene_hold_ship(SCENE_GRASSLAND, scene_det_ground_level(SCENE_GRASSLAND) + 400, PITCH);
    scene_build_ground();
    finish_raising_mountains();  // mountains that still rise would change the picture
    expect_loading_restores_world_and_picture();

    land(HWSH_LAND_DESCENDING, 10);  // 10 ticks of the descent
    expect_loading_restores_world();
    EXPECT_EQ(sc_screen_mode, SC_LANDED) << "this screen is also shown while the ship is landing";
    land(HWSH_LANDED);
    expect_loading_restores_world_and_picture();
    EXPECT_EQ(sc_screen_mode, SC_LANDED);
    for (const int ticks : {0, 1'000}) {
        run_without_drawing(ticks);
        float altitude;
        ASSERT_EQ(fr_det_pos_altitude(player.object->position, altitude), 0);
        EXPECT_NEAR(altitude, player.land_gear_reach, 1) << "the ship stands on its legs after " << ticks;
    }
}

// The ship lands on a pad of Earth's first city.
TEST_F(saved_ground, ground_and_picture_are_the_same_after_loading_at_a_city) {
    ASSERT_TRUE(scene_enter_ground(SOL, EARTH));
    scene_lay_out_cities();
    const MTT_vector pad = frbd_city_db.cities[0].pads[0].position;
    scene_hover_at(mt_add_vector(pad, hwshld_det_down(pad), -1'500));  // 1,500 units above the pad
    finish_raising_mountains();
    land(HWSH_LANDED_AT_CITY);
    expect_loading_restores_world_and_picture();
    EXPECT_EQ(dc_market, &pl_planets[EARTH].cities[0].market);
    const MTT_vector place = player.object->position;
    run_without_drawing(1'000);
    EXPECT_LT(mt_det_distance(place, player.object->position), 1) << "the ship stands still";
    EXPECT_EQ(player.damage_total, 0u);
}

// The ring of asteroids around Saturn. Its asteroids aren't saved: the game must make the same ones again.
TEST_F(saved_ground, asteroids_and_picture_are_the_same_after_loading_in_a_ring) {
    ASSERT_TRUE(scene_enter_ring(SOL, SATURN, {0.3, 30, 0}));  // any place in the ring
    const auto nearest = [this] { return frrg_find_nearest_asteroid(player.object->position); };
    const FRRGT_asteroid* const before = nearest();
    ASSERT_TRUE(before);
    const MTT_vector place = before->position;
    expect_loading_restores_world_and_picture();
    ASSERT_TRUE(frrg_ring_active && nearest());
    EXPECT_LT(mt_det_distance(nearest()->position, place), 100);
    run_without_drawing(1'000);  // the loaded game must run on without a crash
}

}  // namespace
