// Movement of ships that depends on their equipment: ground contact, afterburner, arrival, shield units.
#include "ships/hw_ship_move.h"

#include <gtest/gtest.h>

#include "device/input/di_lib.h"
#include "player/screen_camera.h"
#include "ships/hw_ship_loadout.h"
#include "support/flight.h"
#include "world/player_flight.h"

// Dives towards Earth. The ship must stop above the height of the highest mountains, so that its centre is
// one ship's radius above them.
TEST(hw_ship_move, the_player_cannot_fly_into_the_ground) {
    HWSHT_ship& ship = start_flight();
    const PLT_planet& earth = pl_planets[EARTH];
    const double ground = double(earth.radius) + earth.terrain_height;  // distance from the planet's centre
    const auto height = [&] {
        return mt_det_distance(earth.object->position, ship.object->position) - ground;
    };
    ship.object->position = earth.object->position;
    // 300 units above the ground. The ship's nose points along +z, which is straight down here.
    ship.object->position.z -= float(ground + 300);
    ship.speed = 10;
    for (int tick = 0; tick < 100; ++tick) {
        sc_move_player_ship();
        hwsh_keep_above_surface(ship);
        ASSERT_GE(height(), ship.radius - 0.1) << tick;
    }
    EXPECT_NEAR(height(), ship.radius, 0.1);
    // z points down here. Deep below the ground, the ship rises by 40 units a tick.
    ship.object->position.z += 500;
    hwsh_keep_above_surface(ship);
    EXPECT_NEAR(height(), ship.radius - 500 + 40, 0.1);
}

// Holds the afterburner's key. The ship, whose top speed is 10, flies at up to 20 until its shield is used
// up.
TEST(hw_ship_move, the_afterburner_turns_shield_into_speed) {
    HWSHT_ship& ship = start_flight();
    // In each tick the afterburner uses a hundredth of `surface_area` from the shield. So this shield lasts
    // 150 ticks.
    ship.shield = uint32_t(ship.surface_area) * 3 / 2;
    di_clear_states();
    di_key_state[kb_tactical_keys[KB_TACTICAL_AFTERBURNER].key] = 1;
    EXPECT_EQ(hwsh_det_afterburner_speed(ship), 10) << "the ship has no afterburner yet";
    ship.equipment[HWSH_AFTERBURNER] = 1;
    ship.acceleration = 0.6f;
    int ticks = 0;
    for (; ship.speed < 20 && ticks < 100; ++ticks) sc_move_player_ship();
    EXPECT_LT(ticks, 40);
    while (ship.shield && ticks < 1'000) {
        sc_move_player_ship();
        ++ticks;
    }
    EXPECT_NEAR(ticks, 150, 30);
    for (int i = 0; i < 30; ++i) sc_move_player_ship();
    EXPECT_EQ(ship.speed, 10) << "the shield is used up";
    di_clear_states();
}

// The camera must be above the ship. y points down, so the way from the camera to the ship has a positive y.
TEST(hw_ship_move, after_a_jump_the_camera_circles_the_ship_for_100_ticks) {
    HWSHT_ship& ship = start_flight();
    ship.object->x_angle = 30'000;
    ship.object->z_angle = 70'000;
    ship.mode = HWSH_JUMPING_IN;
    ship.mode_ticks = 0;
    MTT_vector last = {};  // the direction from the camera to the ship in the previous tick
    for (int tick = 1; tick < 100; ++tick) {
        sc_move_player_ship();
        ASSERT_EQ(ship.mode, HWSH_JUMPING_IN);
        ASSERT_EQ(sc_view_mode, SC_VIEW_CIRCLING);
        hwshmv_set_orbit_view();
        MTT_vector to_ship = ship.object->position - sc_camera_pos;
        ASSERT_NEAR(mt_vector_length(to_ship), 150, 0.01);  // 15 times the size of the ship
        ASSERT_GT(mt_dot_product(to_ship, sc_camera_view_dir), 149.99) << "the camera looks at the ship";
        mt_unrotate_point(to_ship, ship.object->x_angle, ship.object->y_angle, ship.object->z_angle);
        ASSERT_NEAR(to_ship.y, 150 * sqrt(0.5), 0.01) << "the camera looks down by 45 degrees";
        ASSERT_NE(to_ship.x, last.x) << "the camera moves";
        ASSERT_TRUE(tick == 1 || mt_det_distance(to_ship, last) < 1) << "the camera moves slowly";
        last = to_ship;
    }
    sc_move_player_ship();
    EXPECT_EQ(ship.mode, HWSH_BY_HAND);
    EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT);
}

TEST(hw_ship_move, a_new_ship_carries_nothing_but_its_shield) {
    const HWSHT_ship& ship = start_flight();
    EXPECT_EQ(hwsh_is_player(ship), 1);
    EXPECT_EQ(hwsh_det_cargo_mass(ship), 2);
    EXPECT_EQ(ship.cargo_mass, 2);
    EXPECT_EQ(ship.equipment[HWSH_SHIELD_UNITS], 2);
    EXPECT_EQ(ship.shield, 20'000u);
    EXPECT_EQ(ship.registration[3], '-');
    EXPECT_EQ(ship.registration[2], 'A');
}

// A shield unit takes a ton of the hold. Ships that fight may fill three quarters of their hold with shield
// units, all others a third.
TEST(hw_ship_move, ships_get_as_many_shield_units_as_their_purpose_and_hold_allow) {
    HWSHT_ship& ship = start_flight();
    std::ranges::fill(ship.commodities, 0);
    ship.ship.cargo_capacity = 4;  // tons
    for (const auto& [purpose, units] : {std::pair(HWSH_POLICE, 3), std::pair(HWSH_MINING, 1)}) {
        ship.purpose = purpose;
        std::ranges::fill(ship.equipment, 0);
        hwsh_fit_shield_units(ship);
        EXPECT_EQ(ship.equipment[HWSH_SHIELD_UNITS], units);
    }
}
