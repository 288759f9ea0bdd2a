// ground.h: for tests on the ground. Each test begins in the running game, without a window, with Earth's
// surface loaded.
#pragma once
#include <gtest/gtest.h>

#include "device/picture/d3d_lib.h"
#include "scenes/game.h"
#include "scenes/ground.h"

constexpr int SOL = 0;                                        // Hipparcos number
constexpr int EARTH_BODY = 3, MARS_BODY = 4, MOON_BODY = 10;  // body numbers at Sol
// Places on Earth: latitude and longitude in degrees
constexpr Ground_place MEADOW = {31, 123}, COAST = {35, 116}, VOLCANO = {-17, 65.5};

// How a test looks at the ground.
struct Ground_view {
    Ground_place place;
    double height;     // of the player's ship above the ground
    double look_down;  // how many degrees below the horizon the ship looks
    double sun_angle;  // how many degrees the sun stands above the horizon
};
// Holds the player's ship over this place and builds the surface with everything that stands on it.
inline void view_ground(const Ground_view& view) {
    scene_view_ground(view.place, view.height, view.look_down, view.sun_angle);
}

struct Over_earth : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game(320, 240);
    }
    void SetUp() override { ASSERT_TRUE(scene_enter_ground(SOL, EARTH_BODY)); }
};
