// Landing on open ground, and taking off again.
#include "ships/hw_ship_land.h"

#include <gtest/gtest.h>

#include "base/options.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "player/command_results.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/hand.h"
#include "scenes/roles.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "support/ground.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

using hw_ship_land = Over_earth;

// Checks the screen, the camera and the altitude at each step (mode) of the landing and the take-off.
TEST_F(hw_ship_land, keys_land_the_ship_on_its_legs_and_let_it_take_off) {
    scene_hover(MEADOW, 3'000);
    const HWSHT_ship& ship = hwsh_player();
    std::vector<int> modes;  // all modes that the ship has had
    for (const Landing_step& step : scene_land_and_take_off()) {
        modes.push_back(step.mode);
        const bool flying = step.mode == HWSH_BY_HAND;
        EXPECT_EQ(step.screen_mode, flying ? SC_FLIGHT : SC_LANDED) << step.mode;
        EXPECT_EQ(step.view_mode, flying ? SC_VIEW_COCKPIT : SC_VIEW_LANDED) << step.mode;
        // land_gear_reach: how far the landing legs reach below the ship's centre
        EXPECT_GT(step.altitude, ship.land_gear_reach - 0.1) << step.mode;
        if (step.mode == HWSH_LANDED) {
            EXPECT_NEAR(step.altitude, ship.land_gear_reach, 0.1);
        }
    }
    EXPECT_EQ(modes, (std::vector<int>{HWSH_LANDING, HWSH_LAND_LOWERING_GEAR, HWSH_LAND_CHOOSING,
                                       HWSH_LAND_DESCENDING, HWSH_LAND_TOUCHING_DOWN, HWSH_LAND_SETTLING,
                                       HWSH_LANDED, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LIFTING,
                                       HWSH_TAKE_OFF_CLIMBING, HWSH_TAKE_OFF_LEAVING, HWSH_BY_HAND}));
    EXPECT_EQ(ship.ship.front_legs.angle, 0) << "the legs are retracted again";
    EXPECT_GT(ship.altitude, 500);
}

// Opens and closes the solar map every 20 frames, during the landing and the take-off. The key D lands and
// the key U takes off.
TEST_F(hw_ship_land, closing_a_map_during_a_landing_shows_the_landing_again) {
    scene_hover(MEADOW, 1'500);
    Hand hand{main_step};
    const HWSHT_ship& ship = hwsh_player();
    // Opens the solar map and closes it again.
    const auto look_at_the_map = [&] {
        hand.key(SDL_SCANCODE_F1);
        EXPECT_EQ(sc_screen_mode, SC_SOLAR_MAP);
        hand.key(SDL_SCANCODE_F1);
    };
    hand.key(SDL_SCANCODE_D);
    for (int frame = 0; frame < 3'000 && ship.mode != HWSH_LANDED; frame += 20) {
        look_at_the_map();
        ASSERT_EQ(sc_screen_mode, SC_LANDED) << int(ship.mode);
        scene_run_frames(20);
    }
    hand.key(SDL_SCANCODE_U);
    for (int frame = 0; frame < 3'000 && ship.mode != HWSH_BY_HAND; frame += 20) {
        look_at_the_map();
        if (ship.mode != HWSH_BY_HAND) {
            ASSERT_EQ(sc_screen_mode, SC_LANDED) << int(ship.mode);
        }
        scene_run_frames(20);
    }
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
}

TEST_F(hw_ship_land, a_ship_disabled_during_a_landing_or_take_off_falls) {
    for (const uint8_t mode : {HWSH_LAND_DESCENDING, HWSH_TAKE_OFF_CLIMBING}) {
        scene_hover(MEADOW, 3'000);
        HWSHT_ship& ship = hwsh_player();
        ASSERT_EQ(hwshld_request_landing(ship), SC_SUCCESS);
        ship.mode = mode;
        scene_disable_ship(ship);
        EXPECT_TRUE(hwshsv_is_adrift(ship));
        scene_run_frames(1);
        EXPECT_EQ(sc_screen_mode, SC_FLIGHT) << "the ship is no longer landing";
        EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT) << "the view of the landing ship has ended, too";
        const float altitude = ship.altitude;
        scene_run_frames(50);
        EXPECT_LT(ship.altitude, altitude - 100);
        hwshdm_repair_ship(ship);
        ship.mode = HWSH_BY_HAND;
    }
}

TEST_F(hw_ship_land, a_jump_during_a_landing_retracts_the_legs) {
    constexpr int ALPHA_CENTAURI = 71'683;  // catalogue number
    scene_hover(MEADOW, 1'500);
    Hand hand{main_step};
    HWSHT_ship& ship = hwsh_player();
    hand.key(SDL_SCANCODE_D);  // lands
    for (int frame = 0; frame < 3'000 && ship.mode != HWSH_LAND_DESCENDING; ++frame) main_step();
    ASSERT_GT(ship.ship.front_legs.angle, 0) << "the legs are out";
    gl_sel_star = gl_hip_index[ALPHA_CENTAURI];
    ship.commodities[EC_DEUTERIUM] = 30;  // fuel
    // The key W jumps to the selected star. During a landing it works only on the tactical screen, which F5
    // opens.
    hand.key(SDL_SCANCODE_F5);
    hand.key(SDL_SCANCODE_W);
    ASSERT_EQ(ship.mode, HWSH_JUMPING_OUT);
    for (int frame = 0; frame < 3'000 && ship.mode == HWSH_JUMPING_OUT; ++frame) main_step();
    EXPECT_EQ(ship.ship.front_legs.angle, 0) << "the legs are retracted";
    EXPECT_EQ(ship.ship.rear_legs.angle, 0);
}

TEST_F(hw_ship_land, a_landing_is_refused_with_a_reason) {
    const struct {
        Ground_place place;  // latitude and longitude
        double height;       // above the ground
        float speed;         // a ship may land at a speed of up to 7
        bool legs;           // whether the ship has landing legs
        int result;
    } cases[] = {
        {MEADOW, 5'000, 0, true, SC_TOO_HIGH},
        {{48.5, 107.2}, 1'000, 0, true, SC_UNSUITABLE_TERRAIN},  // the open sea
        {{5.5, -157.4}, 1'000, 0, true, SC_GROUND_NOT_LEVEL},    // a slope
        {MEADOW, 1'000, 7.01f, true, SC_TOO_FAST_TO_LAND},
        {MEADOW, 1'000, 0, false, SC_LANDING_GEAR_DAMAGED},
        {MEADOW, 1'000, 7, true, SC_SUCCESS},
    };
    HWSHT_ship& ship = hwsh_player();
    for (const auto& c : cases) {
        scene_hover(c.place, c.height);
        ship.speed = c.speed;
        ship.has_legs = c.legs;
        EXPECT_EQ(hwshld_request_landing(ship), c.result);
        EXPECT_EQ(ship.mode, c.result ? HWSH_BY_HAND : HWSH_LANDING) << c.result;
    }
}

// A ship may land at a speed of up to 7. This is the speed that the player sees: the real speed divided by a
// multiplier, which players can choose.
TEST_F(hw_ship_land, the_speed_limit_for_landing_counts_for_the_speed_shown) {
    scene_hover(MEADOW, 1'000);
    HWSHT_ship& ship = hwsh_player();
    for (const float multiplier : {0.5f, 3.0f}) {
        op_user_options.speed_multiplier = multiplier;
        ship.speed = 7.1f * multiplier;
        EXPECT_EQ(hwshld_request_landing(ship), SC_TOO_FAST_TO_LAND) << multiplier;
        ship.speed = 6.9f * multiplier;
        EXPECT_EQ(hwshld_request_landing(ship), SC_SUCCESS) << multiplier;
        ship.mode = HWSH_BY_HAND;
    }
    op_user_options.speed_multiplier = 1;
}

TEST_F(hw_ship_land, a_ship_can_land_on_low_ground_unless_there_is_water) {
    const struct {
        int hip, body;       // catalogue number of the star (0 is the sun), and the planet or moon
        Ground_place place;  // latitude and longitude
        int result;
    } cases[] = {
        {87'937, 11, {-40, 33}, SC_UNSUITABLE_TERRAIN},  // the sea beside a coast, 390 deep
        {0, EARTH_BODY, {-12, 146}, SC_SUCCESS},         // land beside a coast
        {0, EARTH_BODY, {-30.4, 142.8}, SC_SUCCESS},     // a meadow near the level of the sea
        {0, EARTH_BODY, {14.965, 140.774}, SC_SUCCESS},  // a small island
        {0, MARS_BODY, {-11, 31}, SC_SUCCESS},           // low ground, but without a sea
        {0, MOON_BODY, {-4, 217}, SC_SUCCESS},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(scene_enter_ground(c.hip, c.body));
        scene_hover(c.place, 300);
        EXPECT_EQ(hwshld_request_landing(hwsh_player()), c.result) << c.body << " " << c.place.latitude;
        hwsh_player().mode = HWSH_BY_HAND;
    }
}

// The ship begins to land above a beach, but needs so long to stop that it ends up above the water.
TEST_F(hw_ship_land, a_ship_that_slides_from_a_beach_over_the_sea_climbs_away) {
    constexpr Ground_place BEACH = {-55.517, 300.601};
    op_user_options.speed_multiplier = 3;  // at triple speed the ship takes longer to stop
    scene_hover(BEACH, 300);
    HWSHT_ship& ship = hwsh_player();
    ship.speed = 20;
    ASSERT_EQ(hwshld_request_landing(ship), SC_SUCCESS);
    std::vector<int> modes;  // all modes of the ship until it has landed or the player steers it again
    for (int frame = 0; frame < 3'000 && ship.mode != HWSH_BY_HAND && ship.mode != HWSH_LANDED; ++frame) {
        if (modes.empty() || ship.mode != modes.back()) modes.push_back(ship.mode);
        scene_run_frames(1);
    }
    op_user_options.speed_multiplier = 1;
    EXPECT_EQ(modes, (std::vector<int>{HWSH_LANDING, HWSH_LAND_LOWERING_GEAR, HWSH_LAND_CHOOSING,
                                       HWSH_TAKE_OFF_CLIMBING, HWSH_TAKE_OFF_LEAVING}));
}

TEST_F(hw_ship_land, touching_down_ends_if_the_gap_equals_the_last_step) {
    scene_hover(MEADOW, 40);
    HWSHT_ship& ship = hwsh_player();
    ASSERT_EQ(hwshld_request_landing(ship), SC_SUCCESS);
    fr_det_pos_altitude(ship.object->position, ship.land_height);
    ship.land_gear_reach = ship.land_height - 5;
    ship.mode = HWSH_LAND_TOUCHING_DOWN;
    hwshld_touch_down(ship);
    EXPECT_EQ(ship.mode, HWSH_LAND_SETTLING);
}

// The ship always points 30 degrees down. It must fly on along the ground, one ship's radius above it.
TEST_F(hw_ship_land, a_ship_that_dives_into_the_ground_slides_along_it) {
    scene_hover(MEADOW, 150);          // loads the ground around the ship
    scene_hold_ship(MEADOW, 630, 30);  // 630 units above sea level, pointing 30 degrees down
    HWSHT_ship& ship = hwsh_player();
    const RNT_poly_object diving = *ship.object;
    for (int frame = 0; frame < 200; ++frame) {  // the surface is rebuilt several times meanwhile
        // Turns the ship down again, in case the game has levelled it out.
        const MTT_vector position = ship.object->position;
        *ship.object = diving;
        ship.object->position = position;
        ship.speed = 10;
        scene_run_frames(1);
        if (frame < 40) continue;  // the ship hasn't reached the ground yet
        ASSERT_NEAR(ship.altitude, ship.radius, 10) << frame;
    }
}
