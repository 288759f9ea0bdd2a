// Positions of moving components: legs, rotors, flapping wings and what is attached to them. Also the length
// of flames.
#include <gtest/gtest.h>

#include "ships/hw_ship_comps.h"

struct ship_components : testing::Test {
    SDSHT_ship ship = {};

    static void SetUpTestSuite() { mt_init_tables(); }
    // Adds a component to the ship and returns its index.
    int add(uint32_t type, const MTT_vector& position) {
        ship.comps[ship.comp_count].type = type;
        ship.comps[ship.comp_count].position = position;
        return int(ship.comp_count++);
    }
    // Converts a point of the component's model into the axes of the ship.
    MTT_vector place(int comp, const MTT_vector& p = {}) {
        D3DT_matrix places[SDSH_MAX_COMPS];
        hwsh_det_comp_places(ship, places);
        const auto& m = places[comp].m;
        const auto sum = [&](int k) { return p.x * m[0][k] + p.y * m[1][k] + p.z * m[2][k] + m[3][k]; };
        return {sum(0), sum(1), sum(2)};
    }
};

// Expects that the point `p` lies at `wanted`.
static void expect_at(const MTT_vector& p, const MTT_vector& wanted, const char* what) {
    EXPECT_NEAR(p.x, wanted.x, 1e-3) << what;
    EXPECT_NEAR(p.y, wanted.y, 1e-3) << what;
    EXPECT_NEAR(p.z, wanted.z, 1e-3) << what;
}

// Types 20 to 22 are rotors, 23 and 24 the right and left flapping wing, 25 and 26 their tips. y points down.
TEST_F(ship_components, rotors_turn_and_wings_flap) {
    const struct {
        const char* name;
        uint32_t type;
        MTT_vector position;       // position of the component
        int32_t angle;             // angle of the rotors, from which that of the wings follows
        MTT_vector point, wanted;  // a point, and where it must lie after the turn
    } cases[] = {
        {"rotor", 20, {0, 0, 7}, 90'000, {1, 0, 7}, {0, -1, 7}},
        {"rotor the other way", 21, {}, 90'000, {1, 0, 0}, {0, 1, 0}},
        {"rotor across the first", 22, {}, 0, {1, 0, 0}, {0, -1, 0}},
        {"right wing, rising", 23, {}, 30'000, {1, 0, 0}, {0.8660f, -0.5f, 0}},
        {"left wing with it", 24, {}, 30'000, {-1, 0, 0}, {-0.8660f, -0.5f, 0}},
        {"on its way back", 23, {}, 60'000, {1, 0, 0}, {0.8660f, -0.5f, 0}},
        {"down", 23, {}, 120'000, {1, 0, 0}, {0.8660f, 0.5f, 0}},
        {"and back", 23, {}, 150'000, {1, 0, 0}, {0.8660f, 0.5f, 0}},
        {"hinge of a tip", 25, {10, 0, 0}, 30'000, {10, 0, 0}, {8.6603f, -5, 0}},
        {"a tip bends more", 25, {10, 0, 0}, 30'000, {11, 0, 0}, {8.9191f, -5.9659f, 0}},
        {"left tip", 26, {-10, 0, 0}, 30'000, {-11, 0, 0}, {-8.9191f, -5.9659f, 0}},
        {"fuselage", 4, {}, 30'000, {1, 0, 0}, {1, 0, 0}},
    };
    for (const auto& c : cases) {
        MTT_vector point = c.point;
        SDSHT_ship_comp comp;
        comp.type = c.type;
        comp.position = c.position;
        hwsh_rotate_component_point(point, comp, c.angle);
        expect_at(point, c.wanted, c.name);
    }
}

// An engine with flame and cowling and a gun are on the tip of a wing, others on the hull.
TEST_F(ship_components, engines_and_guns_on_a_flapping_wing_move_with_it) {
    const int hull_engine = add(SDSH_ENGINE, {0, 0, -9});
    add(SDSH_COWLING, {});
    add(SDSH_FUSELAGE, {});
    const int engine = add(SDSH_ENGINE, {13, 1, -2});
    const int flame = add(SDSH_FLAME, {13, 1, -5});
    const int cowling = add(SDSH_COWLING, {13, 0, 0});
    const int wing = add(SDSH_FLAPPING_WING + 2, {10, 0, 0});  // the tip of a wing
    const int gun = add(SDSH_LIGHT_CANNON, {12, 1, 3}), hull_gun = add(SDSH_LIGHT_CANNON, {0, 1, 3});
    for (SDSHWPT_weapon_pos& mount : ship.mounts) mount.kind = -1;
    ship.mounts[3] = {0, 11, {}, int16_t(wing), int16_t(gun)};
    ship.mounts[4] = {0, 11, {}, 2, int16_t(hull_gun)};
    ship.rotor_angle = 30'000;

    for (int comp : {engine, flame, cowling, wing, gun}) {
        EXPECT_EQ(hwsh_find_carrier(ship, comp), wing);
        MTT_vector wanted = ship.comps[comp].position;
        wanted.x += 1;
        hwsh_rotate_component_point(wanted, ship.comps[wing], ship.rotor_angle);
        expect_at(place(comp, {1, 0, 0}), wanted, std::to_string(comp).c_str());
    }
    for (int comp : {hull_engine, hull_gun}) {
        EXPECT_EQ(hwsh_find_carrier(ship, comp), comp);
        expect_at(place(comp), ship.comps[comp].position, "on the hull");
    }
}

// A leg consists of an upper leg, a lower leg and a foot, which must stay connected. y points down.
TEST_F(ship_components, legs_extend_downwards_and_feet_stay_level) {
    for (SDSHT_leg_state* legs : {&ship.front_legs, &ship.rear_legs})
        *legs = {1, 5'000, 190'000, 10, 12, 0, 60'000};
    const MTT_vector hinge = {3, 2, 1};
    for (uint32_t type = SDSH_FRONT_UPPER_LEG; type <= SDSH_REAR_FOOT; ++type) add(type, hinge);
    for (int upper : {0, 3}) {
        SDSHT_leg_state& legs = upper ? ship.rear_legs : ship.front_legs;
        expect_at(place(upper), hinge, "hinge");
        expect_at(place(upper + 2), {3, 2 + 1.2122f, 1 + 1.8558f}, "drawn in, the foot lies below the hull");
        legs.angle = legs.angle_limit;
        expect_at(place(upper + 1), place(upper, {0, 0, -10}), "knee");
        expect_at(place(upper + 2), place(upper + 1, {0, 0, -12}), "ankle");
        EXPECT_GT(place(upper + 2).y, hinge.y + 19);
        const MTT_vector ankle = place(upper + 2);
        expect_at(place(upper + 2, {0, 0, 1}), {ankle.x, ankle.y, ankle.z + 1}, "level");
    }
}

TEST_F(ship_components, guns_turn_by_their_own_angles) {
    const int gun = add(SDSH_LIGHT_CANNON, {0, 5, 0});
    ship.comps[gun].y_angle = 90'000;
    MTT_vector muzzle = {0, 0, 2};
    mt_rotate_point(muzzle, 0, 90'000, 0);
    expect_at(place(gun, {0, 0, 2}), {muzzle.x, 5 + muzzle.y, muzzle.z}, "muzzle");
}

// Retro engines brake. Their flames point forwards and have a negative length.
TEST_F(ship_components, acceleration_and_speed_decide_the_length_of_flames) {
    const struct {
        float acceleration, speed;
        uint32_t type;
        float length;
    } cases[] = {
        {0, 0.4f, SDSH_FLAME, 0},
        {0, 0.6f, SDSH_FLAME, 0.3f},
        {0, 100, SDSH_FLAME, 4},
        {0.1f, 1, SDSH_BOOSTER_FLAME, 1.5f},
        {0.1f, -1, SDSH_FLAME, 1},  // the ship flies backwards and brakes
        {0.1f, 0, SDSH_FLAME, 0},
        {-0.1f, 1, SDSH_FLAME, 0},
        {-0.1f, 1, SDSH_RETRO_FLAME, -1},
        {-0.1f, -1, SDSH_RETRO_FLAME, -1.5f},
        {0, -0.6f, SDSH_RETRO_FLAME, -0.3f},
        {0, -1'000, SDSH_RETRO_FLAME, -100},
        {0.1f, -1, SDSH_RETRO_FLAME, 0},
        {0.1f, 1, SDSH_ENGINE, 0},
    };
    for (const auto& c : cases)
        EXPECT_FLOAT_EQ(hwmv_det_thruster_length(c.acceleration, c.speed, c.type), c.length)
            << c.acceleration << " " << c.speed << " " << c.type;
}
