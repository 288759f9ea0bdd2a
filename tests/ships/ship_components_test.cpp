// Positions of moving components: legs, rotors, flapping wings and what is attached to them. Also the length
// of flames.
#include <gtest/gtest.h>

#include "ships/hw_ship_comps.h"

static void expect_at(const MTT_vector& point, const MTT_vector& wanted, const char* what) {
    EXPECT_NEAR(point.x, wanted.x, 1e-3) << what;
    EXPECT_NEAR(point.y, wanted.y, 1e-3) << what;
    EXPECT_NEAR(point.z, wanted.z, 1e-3) << what;
}

struct ship_components : testing::Test {
    SDSHT_ship ship = {};

    static void SetUpTestSuite() { mt_init_tables(); }
    // Adds a component to the ship and returns its index.
    int add(uint32_t type, const MTT_vector& position) {
        ship.comps[ship.comp_count].type = type;
        ship.comps[ship.comp_count].position = position;
        return int(ship.comp_count++);
    }
    // Returns where a point of the component's model is now, in the axes of the ship. Without a point,
    // returns the position of the component itself.
    MTT_vector place(int comp, const MTT_vector& point = {}) {
        D3DT_matrix places[SDSH_MAX_COMPS];
        hwsh_det_comp_places(ship, places);
        const auto& m = places[comp].m;
        const auto transform = [&](int axis) {
            return point.x * m[0][axis] + point.y * m[1][axis] + point.z * m[2][axis] + m[3][axis];
        };
        return {transform(0), transform(1), transform(2)};
    }
    void raise_wings() { ship.rotor_angle = 30'000; }
    // Expects that a point beside the component moves as if it belonged to the flapping wing.
    void expect_moves_with_wing(int comp, int wing) {
        EXPECT_EQ(hwsh_find_carrier(ship, comp), wing);
        MTT_vector wanted = ship.comps[comp].position + MTT_vector{1, 0, 0};
        hwsh_rotate_component_point(wanted, ship.comps[wing], ship.rotor_angle);
        expect_at(place(comp, {1, 0, 0}), wanted, std::to_string(comp).c_str());
    }
    void expect_stays_on_hull(int comp) {
        EXPECT_EQ(hwsh_find_carrier(ship, comp), comp) << "a component on the hull has no carrier";
        expect_at(place(comp), ship.comps[comp].position, "on the hull");
    }
};

// While the rotors make half a turn, each wing makes one beat: from the horizontal it rises by 45 degrees,
// sinks to 45 degrees below the horizontal, and comes back. The tips swing 2.5 times as far as the wings that
// carry them. y points down.
TEST_F(ship_components, rotors_turn_and_wings_flap) {
    const struct {
        const char* name;
        uint32_t type;
        MTT_vector position;       // position of the component
        int32_t angle;             // how far the rotors have turned, thousandths of a degree
        MTT_vector point, wanted;  // a point of the component, and where it must be at this angle
    } cases[] = {
        {"rotor", SDSH_ROTOR, {0, 0, 7}, 90'000, {1, 0, 7}, {0, -1, 7}},
        {"rotor the other way", SDSH_COUNTER_BLADE, {}, 90'000, {1, 0, 0}, {0, 1, 0}},
        {"rotor that is a quarter turn ahead", SDSH_CROSSED_BLADE, {}, 0, {1, 0, 0}, {0, -1, 0}},
        {"right wing, rising", SDSH_FLAPPING_WING, {}, 30'000, {1, 0, 0}, {0.8660f, -0.5f, 0}},
        {"left wing, rising", SDSH_LEFT_FLAPPING_WING, {}, 30'000, {-1, 0, 0}, {-0.8660f, -0.5f, 0}},
        {"right wing, sinking again", SDSH_FLAPPING_WING, {}, 60'000, {1, 0, 0}, {0.8660f, -0.5f, 0}},
        {"right wing, below the horizontal", SDSH_FLAPPING_WING, {}, 120'000, {1, 0, 0}, {0.8660f, 0.5f, 0}},
        {"right wing, rising again", SDSH_FLAPPING_WING, {}, 150'000, {1, 0, 0}, {0.8660f, 0.5f, 0}},
        {"hinge of a tip", SDSH_RIGHT_WING_TIP, {10, 0, 0}, 30'000, {10, 0, 0}, {8.6603f, -5, 0}},
        {"a tip bends more", SDSH_RIGHT_WING_TIP, {10, 0, 0}, 30'000, {11, 0, 0}, {8.9191f, -5.9659f, 0}},
        {"left tip", SDSH_LEFT_WING_TIP, {-10, 0, 0}, 30'000, {-11, 0, 0}, {-8.9191f, -5.9659f, 0}},
        {"fuselage", SDSH_FUSELAGE, {}, 30'000, {1, 0, 0}, {1, 0, 0}},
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

// Engines and guns can stand on the hull or on a flapping wing, with which they then move. In the list of
// components, an engine of a wing is followed by its flame, its cowling and the wing.
TEST_F(ship_components, an_engine_on_a_flapping_wing_moves_with_it) {
    const int hull_engine = add(SDSH_ENGINE, {0, 0, -9});
    add(SDSH_COWLING, {});
    add(SDSH_FUSELAGE, {});
    const int wing_engine = add(SDSH_ENGINE, {13, 1, -2});
    const int flame = add(SDSH_FLAME, {13, 1, -5});
    const int cowling = add(SDSH_COWLING, {13, 0, 0});
    const int wing = add(SDSH_RIGHT_WING_TIP, {10, 0, 0});
    raise_wings();
    for (const int comp : {wing_engine, flame, cowling, wing}) expect_moves_with_wing(comp, wing);
    expect_stays_on_hull(hull_engine);
}

// The mount of a gun says which component carries the gun.
TEST_F(ship_components, a_gun_on_a_flapping_wing_moves_with_it) {
    const int fuselage = add(SDSH_FUSELAGE, {}), hull_gun = add(SDSH_LIGHT_CANNON, {0, 1, 3});
    const int wing = add(SDSH_RIGHT_WING_TIP, {10, 0, 0}), wing_gun = add(SDSH_LIGHT_CANNON, {12, 1, 3});
    for (SDSHWPT_weapon_pos& mount : ship.mounts) mount.kind = -1;  // marks all mounts as unused
    const auto make_mount = [](int carrier, int gun) {
        constexpr int16_t FIXED_GUN = 0, LASER = 11;  // kind of the mount; row of the gun table
        return SDSHWPT_weapon_pos{FIXED_GUN, LASER, {}, int16_t(carrier), int16_t(gun)};
    };
    ship.mounts[3] = make_mount(wing, wing_gun);
    ship.mounts[4] = make_mount(fuselage, hull_gun);
    raise_wings();
    expect_moves_with_wing(wing_gun, wing);
    expect_stays_on_hull(hull_gun);
}

// Returns a vector of this length that points forwards (z) and this many degrees down (y). A negative length
// points backwards and up.
static MTT_vector forwards_and_down(double length, double degrees) {
    const double angle = degrees * MT_PI / 180;
    return {0, float(length * sin(angle)), float(length * cos(angle))};
}

// A landing leg consists of an upper leg, a lower leg and a foot, which must stay connected. The ship has a
// front leg, with the components 0 to 2, and a rear leg, with the components 3 to 5.
TEST_F(ship_components, legs_extend_downwards_and_feet_stay_level) {
    constexpr float UPPER_LENGTH = 10, LOWER_LENGTH = 12;
    for (SDSHT_leg_state* legs : {&ship.front_legs, &ship.rear_legs})
        *legs = {.present = 1,
                 .upper_angle = 5'000,    // retracted, the upper leg points backwards and 5 degrees up
                 .lower_angle = 190'000,  // retracted, the lower leg points forwards and 10 degrees down
                 .upper_length = UPPER_LENGTH,
                 .lower_length = LOWER_LENGTH,
                 .angle = 0,              // how far both parts have turned to bring the leg out
                 .angle_limit = 60'000};  // `angle` when the leg is fully out
    const MTT_vector hinge = {3, 2, 1};
    for (uint32_t type = SDSH_FRONT_UPPER_LEG; type <= SDSH_REAR_FOOT; ++type) add(type, hinge);
    for (const int upper : {0, 3}) {
        const int lower = upper + 1, foot = upper + 2;
        SDSHT_leg_state& legs = upper ? ship.rear_legs : ship.front_legs;
        expect_at(place(upper), hinge, "hinge");
        const MTT_vector knee = hinge + forwards_and_down(-UPPER_LENGTH, 5);  // backwards and up
        expect_at(place(foot), knee + forwards_and_down(LOWER_LENGTH, 10), "the foot of a retracted leg");

        legs.angle = legs.angle_limit;  // fully out
        expect_at(place(lower), place(upper, {0, 0, -UPPER_LENGTH}), "knee");
        expect_at(place(foot), place(lower, {0, 0, -LOWER_LENGTH}), "ankle");
        const MTT_vector ankle = place(foot);
        EXPECT_GT(ankle.y, hinge.y + 19);
        expect_at(place(foot, {0, 0, 1}), {ankle.x, ankle.y, ankle.z + 1}, "the foot is level");
    }
}

TEST_F(ship_components, guns_turn_by_their_own_angles) {
    const int gun = add(SDSH_LIGHT_CANNON, {0, 5, 0});
    ship.comps[gun].y_angle = 90'000;
    MTT_vector muzzle = {0, 0, 2};
    mt_rotate_point(muzzle, 0, 90'000, 0);
    expect_at(place(gun, {0, 0, 2}), {muzzle.x, 5 + muzzle.y, muzzle.z}, "muzzle");
}

// How long the flame of an engine is:
// - 10 x acceleration + speed / 2 while the ship flies ahead and speeds up
// - 10 x acceleration while the ship flies backwards and brakes
// - speed / 2 at a steady speed above 0.5, and otherwise 0
TEST_F(ship_components, acceleration_and_speed_decide_the_length_of_flames) {
    const struct {
        float acceleration, speed;
        uint32_t type;  // type of the component
        float length;
    } cases[] = {
        {0, 0.4f, SDSH_FLAME, 0},
        {0, 0.6f, SDSH_FLAME, 0.3f},
        {0, 100, SDSH_FLAME, 4},  // the longest flame
        {0.1f, 1, SDSH_BOOSTER_FLAME, 1.5f},
        {0.1f, -1, SDSH_FLAME, 1},  // the ship flies backwards and brakes
        {0.1f, 0, SDSH_FLAME, 0},   // no flames until the ship moves
        {-0.1f, 1, SDSH_FLAME, 0},
        {0.1f, 1, SDSH_ENGINE, 0},  // an engine isn't a flame
        // Retro engines push the ship backwards. Their flames point ahead, and so have negative lengths.
        {-0.1f, 1, SDSH_RETRO_FLAME, -1},  // the ship flies ahead and brakes
        {-0.1f, -1, SDSH_RETRO_FLAME, -1.5f},
        {0, -0.6f, SDSH_RETRO_FLAME, -0.3f},
        {0, -1'000, SDSH_RETRO_FLAME, -100},  // the longest flame
        {0.1f, -1, SDSH_RETRO_FLAME, 0},
    };
    for (const auto& c : cases)
        EXPECT_FLOAT_EQ(hwmv_det_thruster_length(c.acceleration, c.speed, c.type), c.length)
            << c.acceleration << " " << c.speed << " " << c.type;
}
