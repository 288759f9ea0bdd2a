// Collisions of ships with the buildings, domes, landing bases and spires of cities.
#include "structures/cities/city_collision.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "galaxy/jump.h"
#include "scenes/stage.h"
#include "ships/hw_move.h"
#include "support/cities.h"
#include "support/forces.h"
#include "weapons/collision/collision_pass.h"

namespace {

struct city_collision : Over_earth {
    void SetUp() override {}  // each test chooses its own city
};

// Puts the player near the first city of this body, and returns that city.
const FRBDT_city& visit(int hip, int body) {
    const FRBDT_city& city = enter_settlement(hip, body, 0);
    scene_hover_at(scene_det_city_point(city.base, 5'000, 0, 3'000));
    return city;
}

// Returns the city's first building of this type.
const FRBDT_building& find_building(const FRBDT_city& city, int type) {
    return *std::ranges::find(frbd_act_buildings + city.first_building,
                              frbd_act_buildings + frbd_act_building_count, type, &FRBDT_building::type);
}

// Converts a point from the axes of the building into the world.
MTT_vector det_building_point(const FRBDT_building& b, MTT_vector point) {
    mt_rotate_point(point, b.x_angle, b.y_angle, b.z_angle);
    return b.position + point;
}

// Adds a ship that flies in this mode at this point.
HWSHT_ship& add_ship(const MTT_vector& point, uint8_t mode = HWSH_ENDED) {
    HWSHT_ship& ship = *scene_add_ship("Tern", 0, point);
    ship.mode = mode;
    ship.far = 0;
    return ship;
}

// Returns true if a ship that flies in this mode at this point collides with the city and is moved away.
bool is_pushed(const MTT_vector& point, uint8_t mode = HWSH_ENDED) {
    HWSHT_ship& ship = add_ship(point, mode);
    co_det_collision();
    const bool pushed = mt_det_distance(ship.object->position, point) > 0.1;
    hw_delete_ship(ship);
    return pushed;
}

enum Obstacle { TOWER, DOME, LANDING_BASE, SPIRE };
constexpr Obstacle OBSTACLES[] = {TOWER, DOME, LANDING_BASE, SPIRE};

// Returns a point far above the ground, at this distance from the axis of the city's spire.
MTT_vector det_spire_point(const FRBDT_city& city, double from_axis) {
    return scene_det_city_point(city.base, from_axis, 0, 30'000);
}
constexpr double IN_SPIRE = 240;  // a point at this distance from the axis is just inside the spire

// Visits a city that has this obstacle, and returns a point just inside the obstacle.
MTT_vector enter_obstacle(Obstacle obstacle) {
    if (obstacle == SPIRE) return det_spire_point(visit(ALIEN_HIP, ALIEN_BODY), IN_SPIRE);
    const FRBDT_city& city = visit(SOL, obstacle == DOME ? MARS_BODY : EARTH_BODY);
    if (obstacle == TOWER) return det_building_point(find_building(city, SDBD_ROUND_TOP), {20, 0, -270});
    if (obstacle == DOME) return scene_det_city_point(city.dome, 0, 0, city.dome_height - 10);
    return scene_det_city_point(city.landing_base, 0, 0, city.landing_height - 10);
}

// A ship that flies to its landing pad may pass through domes and landing bases. When it descends to the pad,
// it may pass through all obstacles.
TEST_F(city_collision, landing_ships_pass_through_obstacles) {
    for (const Obstacle obstacle : OBSTACLES) {
        const MTT_vector inside = enter_obstacle(obstacle);
        const bool stops_flying_ships = obstacle == TOWER || obstacle == SPIRE;
        EXPECT_EQ(is_pushed(inside, HWSH_CITY_FLYING_OVER), stops_flying_ships) << obstacle;
        EXPECT_FALSE(is_pushed(inside, HWSH_CITY_DESCENDING)) << obstacle;
    }
}

TEST_F(city_collision, obstacles_push_out_ships_that_are_not_landing) {
    for (const Obstacle obstacle : OBSTACLES) {
        SCOPED_TRACE(obstacle);
        const MTT_vector inside = enter_obstacle(obstacle);
        HWSHT_ship& ship = add_ship(inside);
        // A ship is pushed along only one axis at a time, so getting out of a round building takes some
        // ticks.
        for (int tick = 0; tick < 21; ++tick) co_det_collision();
        EXPECT_NE(ship.mode, HWSH_DESTROYED);
        const MTT_vector outside = ship.object->position;
        hw_delete_ship(ship);
        EXPECT_GT(mt_det_distance(outside, inside), 10);
        EXPECT_LT(mt_det_distance(outside, inside), 200);
        if (obstacle == SPIRE) {
            const MTT_vector axis = det_spire_point(frbd_city_db.cities[0], 0);
            EXPECT_GT(mt_det_distance(outside, axis), IN_SPIRE + 40)
                << "the ship has moved outwards, but may still touch the spire";
        } else {
            EXPECT_FALSE(is_pushed(outside)) << "the ship is completely outside";
        }
    }
}

TEST_F(city_collision, the_player_feels_on_which_side_the_building_is) {
    const FRBDT_building& tower = find_building(visit(SOL, EARTH_BODY), SDBD_ROUND_TOP);
    const float side = sdbd_build_db[tower.type].whole.bounds.high.x;
    hwsh_player().object->position = det_building_point(tower, {-side, 0, -100});
    EXPECT_TRUE(feel_obstacle());
}

TEST_F(city_collision, obstacles_push_wrecks_out_and_all_but_domes_destroy_them) {
    for (const Obstacle obstacle : OBSTACLES) {
        SCOPED_TRACE(obstacle);
        const MTT_vector inside = enter_obstacle(obstacle);
        HWSHT_ship& wreck = add_ship(inside);
        wreck.purpose = HWSH_WRECK;
        co_det_collision();
        EXPECT_EQ(wreck.mode == HWSH_DESTROYED, obstacle != DOME);
        EXPECT_GT(mt_det_distance(wreck.object->position, inside), 10);
        EXPECT_LT(mt_det_distance(wreck.object->position, inside), 200);
        hw_delete_ship(wreck);
    }
}

// The air of Earth can be breathed. Puts a ship just inside the place where the city would have its dome on
// another planet: nothing may push the ship.
TEST_F(city_collision, cities_in_breathable_air_have_no_dome) {
    const FRBDT_city& city = visit(SOL, EARTH_BODY);
    EXPECT_FALSE(is_pushed(scene_det_city_point(city.dome, city.dome_radius - 10, 0, city.dome_height - 10)));
}

TEST_F(city_collision, a_jump_removes_all_obstacles) {
    const MTT_vector inside = enter_obstacle(DOME);
    ASSERT_TRUE(is_pushed(inside));
    sl_jump_to_solar_system(sl_cur_star_id, SL_VISIT, 0);
    EXPECT_FALSE(is_pushed(inside));
    EXPECT_EQ(frbd_city_db.planet, -1);
    EXPECT_EQ(frbd_act_building_count, 0);
}

// cobd_det_ship_city_building_collision pushes a ship out of a city's buildings, as if they all had the shape
// that the caller chooses. Each case has a ship inside or outside of the only building of a city.
TEST_F(city_collision, buildings_can_be_tested_as_cylinders_boxes_or_spheres) {
    FRBDT_city first_building_only = visit(SOL, EARTH_BODY);
    first_building_only.building_count = 1;
    const FRBDT_building& b = frbd_act_buildings[first_building_only.first_building];
    // How far a cylinder or box reaches to each side, and up and down. A bulging box reaches further down.
    constexpr float WIDTH = 300, HEIGHT = 100;
    const struct {
        int shape;
        MTT_vector place;  // position of the ship in the building's axes; +z is down
        bool inside;
    } cases[] = {
        {COBD_CYLINDER, {290, 0, 0}, true},
        {COBD_CYLINDER, {290, 290, 0}, false},
        {COBD_BOX, {290, 290, 0}, true},
        {COBD_BOX, {290, 290, -200}, false},
        {7, {290, 290, 0}, true},  // an unknown shape counts as a box
        {COBD_SPHERES, {100, 100, 0}, true},
        {COBD_SPHERES, {2'000, 0, -200}, false},
        // A bulging box reaches from z = -100, which is above the building's position, down to z = 700. It is
        // widest in the middle, at z = 300.
        {COBD_BULGING_BOX, {450, 0, 300}, true},
        {COBD_BULGING_BOX, {450, 0, -90}, false},  // beside the narrow upper end
    };
    for (const auto& c : cases) {
        const MTT_vector point = det_building_point(b, c.place);
        HWSHT_ship& ship = add_ship(point);
        EXPECT_EQ(cobd_det_ship_city_building_collision(ship, first_building_only, c.shape, WIDTH, HEIGHT),
                  c.inside)
            << &c - cases;
        EXPECT_EQ(mt_det_distance(ship.object->position, point) > 0, c.inside) << &c - cases;
        hw_delete_ship(ship);
    }
}

}  // namespace
