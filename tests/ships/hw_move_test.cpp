// Basic movement of ships: turning, speed, throttle and levelling out.
#include "ships/hw_move.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/options.h"
#include "player/screen_camera.h"
#include "player/steering.h"
#include "support/flight.h"
#include "surface/fractal.h"
#include "world/player_flight.h"

// Converts a direction from the ship's own axes into the world.
static MTT_vector to_world(const HWSHT_ship& ship, MTT_vector direction) {
    const RNT_poly_object& o = *ship.object;
    mt_rotate_point(direction, o.x_angle, o.y_angle, o.z_angle);
    return direction;
}
// Return the directions in which the ship's nose and top point. In the world, -y is up.
static MTT_vector nose(const HWSHT_ship& ship) {
    return to_world(ship, {0, 0, 1});
}
static MTT_vector top(const HWSHT_ship& ship) {
    return to_world(ship, {0, -1, 0});
}

// The player's ship has just left light speed, and is slow. It flies past Earth along z in streaks of light
// and speeds up to its top speed. Then the player can steer.
TEST(hw_move, arriving_from_light_speed_takes_201_ticks) {
    HWSHT_ship& ship = start_flight();
    ship.mode = HWSH_ARRIVING;
    ship.mode_ticks = 0;
    ship.speed = 1;  // a tenth of the top speed
    const MTT_vector& earth = pl_planets[EARTH].object->position;
    // Returns how far the ship has flown past Earth.
    const auto beyond_earth = [&] { return ship.object->position.z - earth.z; };
    const float start = beyond_earth();
    for (int tick = 0; tick < 200; ++tick) {
        sc_move_player_ship();
        ASSERT_NE(ship.mode, HWSH_BY_HAND) << tick;
        ASSERT_EQ(sc_view_mode, SC_VIEW_LIGHT_SPEED);
    }
    sc_move_player_ship();
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
    EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT);
    EXPECT_NEAR(ship.speed, 10, 1e-3);  // the ship's top speed
    EXPECT_GT(beyond_earth(), start + 1'000);
}

// Flies for a tick without steering. The throttle (ship.acceleration) still changes the speed, and near the
// ground the ship may level out.
static void fly_on(HWSHT_ship& ship) {
    hwmv_rotate_ship(ship, 0, 0, 0);
}

// Turns the ship by these angles (thousandths of a degree) in each tick.
static void turn(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw, int ticks) {
    for (int i = 0; i < ticks; ++i) hwmv_rotate_ship(ship, roll, pitch, yaw);
}

TEST(hw_move, steering_turns_the_ship_about_its_own_axes) {
    HWSHT_ship& ship = start_flight();
    turn(ship, 0, 1'000, 0, 90);  // lifts the nose until it points straight up
    EXPECT_NEAR(nose(ship).y, -1, 1e-4);
    turn(ship, 0, 0, 1'000, 90);  // turns the nose to the ship's own left, so that it is level again
    EXPECT_NEAR(nose(ship).x, -1, 1e-4);
    turn(ship, 1'000, 0, 0, 90);  // rolls to the right until the top points up again
    EXPECT_NEAR(top(ship).y, -1, 1e-4);
}

TEST(hw_move, the_smallest_turns_add_up) {
    HWSHT_ship& ship = start_flight();
    const int32_t before = ship.object->y_angle;
    constexpr int UP = 1, RIGHT = MT_TURN - 1;  // by 0.001 degrees a tick
    turn(ship, 0, UP, RIGHT, 500);
    EXPECT_NEAR(mt_wrap_angle(ship.object->y_angle - before), 500, 20);
}

TEST(hw_move, without_steering_no_angle_changes) {
    HWSHT_ship& ship = start_flight();
    turn(ship, 123, 456, 789, 50);  // any direction will do
    const RNT_poly_object still = *ship.object;
    turn(ship, 0, 0, 0, 1'000);
    EXPECT_EQ(ship.object->x_angle, still.x_angle);
    EXPECT_EQ(ship.object->y_angle, still.y_angle);
    EXPECT_EQ(ship.object->z_angle, still.z_angle);
}

// The ship flies along the ground. It must roll until its top points away from the planet.
TEST(hw_move, near_the_ground_the_ship_levels_out_if_the_setting_is_on) {
    for (const int setting : {0, 1}) {
        HWSHT_ship& ship = start_flight();  // the planet lies towards -x
        ship.altitude = 100;
        fr_surface_active = 1;  // as if the planet's surface were loaded
        op_input_options.atmosphere_auto_right = setting;
        for (int i = 0; i < 200; ++i) fly_on(ship);
        EXPECT_EQ(top(ship).x > 0.99f, setting);
    }
    fr_surface_active = 0;
    op_input_options.atmosphere_auto_right = 0;
}

// With the nose pointing straight up, "level" isn't defined, so levelling out must not turn the ship.
TEST(hw_move, a_ship_that_climbs_vertically_keeps_its_roll) {
    HWSHT_ship& ship = start_flight();
    ship.altitude = 100;
    fr_surface_active = 1;
    RNT_poly_object& o = *ship.object;
    o.z_angle = 40'000;  // the ship has rolled by 40 degrees
    for (int i = 0; i < 200; ++i) {
        // The nose points to +x, away from the planet, and trembles by half a degree.
        o.x_angle = i % 40 < 20 ? 500 : MT_TURN - 500;
        o.y_angle = i % 60 < 30 ? 90'500 : 89'500;
        hwmv_calc_axes(o);
        hwmv_level_ship(ship);
        ASSERT_GT(nose(ship).x, 0.99f);
        ASSERT_EQ(o.z_angle, 40'000) << i;
    }
    fr_surface_active = 0;
}

// Accelerates to the top speed of 10 and brakes until the ship stands still. Then brakes again, which makes
// the ship fly backwards.
TEST(hw_move, braking_ends_at_a_standstill_before_the_ship_flies_backwards) {
    HWSHT_ship& ship = start_flight();
    ship.acceleration = 0.6f;
    for (int i = 0; i < 30; ++i) fly_on(ship);
    EXPECT_EQ(ship.speed, 10);
    // When the ship stands still, the throttle must return to 0, and the key that brakes must be blocked.
    // Otherwise a player who holds this key a little too long would fly backwards.
    ship.acceleration = -0.35f;
    ct_throttle_stop = 0;
    int ticks = 0;
    while (ship.speed != 0 && ticks < 100) {
        fly_on(ship);
        ++ticks;
    }
    EXPECT_EQ(ticks, 29) << "10 / 0.35, rounded up";
    EXPECT_EQ(ship.acceleration, 0);
    EXPECT_EQ(ct_throttle_stop, -1) << "the key that brakes is blocked";
    ship.acceleration = -0.6f;  // as if the player had let go of the key and pressed it again
    for (int i = 0; i < 30; ++i) fly_on(ship);
    EXPECT_EQ(ship.speed, -10);
}

// A ship can be far too fast, for example after the autopilot or the afterburner. Even at full throttle it
// must then slow down to its top speed, which is 10.
TEST(hw_move, the_throttle_reduces_any_speed_to_the_maximum) {
    HWSHT_ship& ship = start_flight();
    for (const float speed : {20'363.0f, 33.0f, -900.0f}) {
        ship.speed = speed;
        for (int tick = 0; tick < 60; ++tick) {
            ship.acceleration = std::copysign(ship.max_acceleration, speed);
            fly_on(ship);
        }
        EXPECT_EQ(fabsf(ship.speed), 10) << speed;
    }
}

// The ship begins with its nose towards +z, rolled by 100 degrees.
TEST(hw_move, ships_can_turn_nose_top_or_belly_to_a_direction) {
    HWSHT_ship& ship = start_flight();
    const MTT_vector up = {0, -1, 0}, side = {0.6f, 0, 0.8f};
    const struct {
        const char* what;
        bool (*turn)(HWSHT_ship& ship);  // turns the ship by one step; returns true when the turn is finished
        MTT_vector nose, top;            // directions of nose and top after the turn
    } cases[] = {
        {"top",
         [](HWSHT_ship& s) {
             return hwmv_turn_to_vector(s, {0, -1, 0});
         },
         {0, 0, 1},
         up},
        {"belly",
         [](HWSHT_ship& s) {
             return hwmv_align_up(s, {0.6f, 0, 0.8f}, HWMV_EXACTLY);
         },
         {-0.8f, 0, 0.6f},
         {-0.6f, 0, -0.8f}},
        {"pair",
         [](HWSHT_ship& s) {
             return hwmv_align_to_pair(s, {0, 1, 0}, {0.6f, 0, 0.8f}, HWMV_NOSE_FIRST, HWMV_EXACTLY,
                                       HWMV_SMOOTHLY);
         },
         side, up},
        {"swapped",
         [](HWSHT_ship& s) {
             return hwmv_align_to_pair(s, {0, 1, 0}, {0.6f, 0, 0.8f}, HWMV_BELLY_FIRST, HWMV_EXACTLY,
                                       HWMV_SMOOTHLY);
         },
         side, up},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        *ship.object = {};
        ship.object->z_angle = 100'000;
        hwmv_calc_axes(*ship.object);
        int ticks = 0;
        while (!c.turn(ship) && ticks < 500) ++ticks;
        EXPECT_GT(ticks, 30);  // the ship turns at its normal rate
        EXPECT_LT(ticks, 150);
        EXPECT_GT(mt_dot_product(nose(ship), c.nose), 0.999);
        EXPECT_GT(mt_dot_product(top(ship), c.top), 0.999);
    }
    // No roll can turn the ship's top to where its nose points. So this call must change nothing.
    const RNT_poly_object before = *ship.object;
    EXPECT_TRUE(hwmv_turn_to_vector(ship, ship.object->heading));
    EXPECT_EQ(ship.object->z_angle, before.z_angle);
}
