// Collision tests between single objects: spheres, shots, ships and the parts of stations.
#include "weapons/collision/collision.h"

#include "mesh/sys_design.h"
#include "support/stage.h"
#include "weapons/debris_models.h"

struct collision : Stage {};

static void expect_at(const MTT_vector& point, const MTT_vector& wanted) {
    EXPECT_LT(mt_det_distance(point, wanted), 0.006) << point.x << " " << point.y << " " << point.z;
}

// Returns a part of a station with this shape (CO_BOX and so on). `half` is half the size of the box around
// the shape. `first` and `second` are the sizes of round shapes: the radius of a cylinder, both radii of a
// tube, or the radius and half the length of a spindle.
static SDT_component make_part(int32_t kind, const MTT_vector& half, float first = 0, float second = 0) {
    SDT_component part = {};
    part.bounds = {kind, 0, 0, 0, {-half.x, -half.y, -half.z}, half, 0, first, second};
    return part;
}

// Each case has a part of a station in one shape, and a sphere, which stands for a ship. If the sphere
// reaches into the part, the part pushes it outwards. A box pushes it 10 % farther than it had reached in. A
// round shape pushes it only some of the way, so a ship may need several ticks to get out.
TEST_F(collision, each_shape_pushes_a_sphere_out_by_the_shortest_way) {
    // For make_part: half the width, height and depth of a shape.
    const MTT_vector cube = {10, 10, 10}, disc = {100, 100, 20}, rod = {100, 100, 100};
    SDT_component turned = make_part(CO_BOX, cube), lying = make_part(CO_CYLINDER, rod, 50);
    turned.position = {0, 0, 100};
    turned.y_angle = 90'000;  // the position is turned about the station's centre, too: to (100, 0, 0)
    lying.bounds.x_angle = 90'000;
    const struct {
        const char* what;  // for the message if the case fails
        SDT_component part;
        MTT_vector from;  // position of the sphere before it is pushed
        float radius;     // radius of the sphere
        bool touched;
        MTT_vector to;  // position of the sphere after the push
    } cases[] = {
        {"box", make_part(CO_BOX, cube), {0, 0, 9}, 2, true, {0, 0, 12.3f}},
        {"box, from the left", make_part(CO_BOX, cube), {-9, 0, 0}, 2, true, {-12.3f, 0, 0}},
        {"box, a tie", make_part(CO_BOX, cube), {0, 0, 0}, 2, true, {0, 0, 13.2f}},
        {"box, only touching", make_part(CO_BOX, cube), {0, 12, 0}, 2, false, {0, 12, 0}},
        {"box, turned", turned, {109, 0, 0}, 2, true, {112.3f, 0, 0}},
        {"point", make_part(CO_POINT_BOX, cube), {1, 0, 0}, 2, true, {2.1f, 0, 0}},
        {"tube, inner wall", make_part(CO_TUBE, disc, 50, 100), {52, 0, 0}, 5, true, {48.85f, 0, 0}},
        {"tube, outer wall", make_part(CO_TUBE, disc, 50, 100), {95, 0, 0}, 5, true, {95.95f, 0, 0}},
        {"tube, hollow", make_part(CO_TUBE, disc, 50, 100), {44, 0, 0}, 5, false, {44, 0, 0}},
        {"cylinder", make_part(CO_CYLINDER, rod, 50), {52, 0, 0}, 5, true, {53.35f, 0, 0}},
        {"cylinder, lying", lying, {0, 0, 56}, 5, false, {0, 0, 56}},
        {"spindle, middle", make_part(CO_SPINDLE, rod, 50, 100), {52, 0, 0}, 5, true, {53.35f, 0, 0}},
        {"spindle, end", make_part(CO_SPINDLE, rod, 50, 100), {31, 0, 85}, 5, false, {31, 0, 85}},
        {"waisted, middle", make_part(CO_WAISTED_SPINDLE, rod, 50, 100), {31, 0, 15}, 5, false, {31, 0, 15}},
        {"waisted, end", make_part(CO_WAISTED_SPINDLE, rod, 50, 100), {52, 0, 85}, 5, true, {53.35f, 0, 85}},
        {"spindle of no length", make_part(CO_SPINDLE, rod, 50, 0), {1, 0, 0}, 5, false, {1, 0, 0}},
        {"unknown", make_part(2, cube), {0, 0, 9}, 2, false, {0, 0, 9}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const COT_collision_object station = {{}, 1e6, 0, 0, 0, 1, &c.part};
        COT_collision_object sphere = {c.from, c.radius};
        MTT_vector correction;
        float depth;
        EXPECT_EQ(co_det_structure_collision(station, sphere, correction, depth), c.touched);
        expect_at(sphere.position, c.to);
    }
}

// The station consists of two walls, which form a cross. A sphere touches both walls: it is 3 units too deep
// in one wall, and 1 unit too deep in the other wall. Walls push a sphere 10 % farther than necessary, so by
// 3.3 and 1.1.
TEST_F(collision, two_parts_both_push_a_sphere_and_the_larger_push_is_returned) {
    // The two walls are 20 units thick: make_part is given half the sizes.
    const SDT_component walls[2] = {make_part(CO_BOX, {100, 100, 10}), make_part(CO_BOX, {10, 100, 100})};
    // The station is at x = 1,000 and turned by 90 degrees about y.
    const COT_collision_object station = {{1'000, 0, 0}, 200, 0, 90'000, 0, 2, walls};
    COT_collision_object sphere = {{1'000 + 9, 0, -11}, 2};  // at (11, 0, 9) in the station's own axes
    MTT_vector correction;
    float depth;
    ASSERT_TRUE(co_det_structure_collision(station, sphere, correction, depth));
    // One wall has pushed the sphere by 3.3 along x, and the other one by 1.1 against z.
    expect_at(sphere.position, {1'012.3f, 0, -12.1f});
    expect_at(correction, {3.3f, 0, 0});  // only the larger push
}

TEST_F(collision, plain_spheres_touch_when_their_boxes_overlap) {
    COT_contact contact;
    EXPECT_FALSE(co_det_object_collision({{}, 10}, {{20, 0, 0}, 10}, contact));
    ASSERT_TRUE(co_det_object_collision({{}, 10}, {{18, 18, 0}, 10}, contact));
    EXPECT_NEAR(contact.depth, 5.456, 0.001);
    ASSERT_TRUE(co_det_object_collision({{}, 10}, {{}, 5}, contact));
    expect_at(contact.normal, {});
    EXPECT_EQ(contact.depth, 15);
}

// co_create_bsphere_vert_list lists the collision spheres of all parts of a station. This station has more
// spheres than the list can hold.
TEST_F(collision, a_station_is_listed_as_spheres_until_the_list_is_full) {
    std::vector<SDT_component> parts(CO_MAX_SPHERES);
    for (SDT_component& part : parts) part.mesh = hwex_debris_models[3];  // a model with several spheres
    parts[0].mesh = INT_NO_MODEL;
    parts[1].y_angle = 270'000;
    const COT_collision_object station = {{50, 0, 0}, 100, 0, 180'000, 0, CO_MAX_SPHERES, parts.data()};
    co_create_bsphere_vert_list(station, co_vert_list1);
    EXPECT_EQ(co_vert_list1.count, CO_MAX_SPHERES);
    EXPECT_EQ(co_vert_list1.spheres[0].part, 1) << "part 0 has no model";

    // The station is turned by 180 degrees, and part 1 within it by 270. That makes 450 degrees, the same as
    // 90. So the spheres of part 1 must lie where they would if only the station were turned, by 90 degrees.
    parts[1].y_angle = 0;
    const COT_collision_object turned_by_90 = {{50, 0, 0}, 100, 0, 90'000, 0, 2, parts.data()};
    // Compares where the second sphere of part 1 lies in both stations.
    expect_at(co_vert_list1.spheres[1].position,
              cobd_det_part_sphere_pos(turned_by_90, 1, *sp_find_model(parts[1].mesh), 1));
}

// Adds a ship of three components, which stand one behind the other: component 2 at x = 480, component 1 at
// 500 and component 0 at 520. Each has a radius of 5. Also prepares the ship for tests of hits.
static HWSHT_ship& add_row_of_three() {
    // The ship is at x = 500 and turned by 90 degrees, so that its nose points along x.
    scene_play("ship Tern unarmed at 500 0 0 turned 90");
    HWSHT_ship& ship = hwsh_ships[1];
    ship.ship.comp_count = 3;
    for (int i = 0; i < 3; ++i) {
        SDSHT_ship_comp& comp = ship.ship.comps[i];
        comp.position = {0, 0, float(20 - 20 * i)};  // in the ship's own axes, where the nose points along z
        comp.radius = 5;
        comp.damage_limit = 100;
        // The game can turn a component, such as a turret, on the spot. This must not change what is hit.
        comp.y_angle = 70'000;
    }
    co_prep_det_ship_hit(ship);
    return ship;
}

// The ship's components 2, 1 and 0 stand at 480, 500 and 520 units along x. Each has a radius of 5.
TEST_F(collision, a_shot_hits_the_nearest_undamaged_component_ahead) {
    HWSHT_ship& ship = add_row_of_three();
    int32_t component;
    float distance;  // from the start of the shot to the component's centre
    // Fires along x from this x position, at this distance beside the ship's axis. Returns the component that
    // is hit, -1 for none.
    const auto shoot = [&](float from, float aside) {
        const COT_shot_line line = {
            .position = {from, 0, 0}, .x_angle = 0, .y_angle = 90'000, .z_angle = 0, .y = aside};
        return co_det_ship_2d_hit(ship, line, component, distance) ? component : -1;
    };
    EXPECT_EQ(shoot(0, 5.2f), 2) << "the shot has a radius, too: 0.25";
    EXPECT_EQ(distance, 480);
    EXPECT_EQ(shoot(0, 5.3f), -1);
    EXPECT_EQ(shoot(490, 0), 1);
    EXPECT_EQ(shoot(510, 0), -1) << "a shot that starts beyond the ship's centre misses the ship";
    ship.ship.comps[2].damage = SDSH_EXPLODING;
    EXPECT_EQ(shoot(0, 0), 1);
    co_create_bsphere_vert_list(co_det_ship_object(ship), co_vert_list2);
    EXPECT_EQ(co_vert_list2.count, 2) << "ships don't collide with a component that was shot away";

    // Points up to half a unit outside a component still hit it.
    ASSERT_TRUE(co_det_ship_hit(ship, {525.4f, 0, 0}, component));
    EXPECT_EQ(component, 0);
    EXPECT_FALSE(co_det_ship_hit(ship, {480, 0, 0}, component)) << "component 2 was shot away";
}

// The ship itself is 500 units from the origin. Its landing point is elsewhere, and counts as taken only
// while the ship is landing.
TEST_F(collision, a_landing_ship_reserves_its_landing_place) {
    HWSHT_ship& ship = add_row_of_three();
    ship.land_point = {0, 0, 3'000};
    EXPECT_TRUE(co_det_ship_in_radius({560, 0, 0}, 20));
    EXPECT_FALSE(co_det_ship_in_radius(ship.land_point, 20));
    EXPECT_FALSE(co_det_landing_ship_in_radius(ship.land_point, 20));
    ship.mode = HWSH_CITY_DESCENDING;
    EXPECT_TRUE(co_det_landing_ship_in_radius(ship.land_point, 20));
    EXPECT_FALSE(co_det_landing_ship_in_radius({560, 0, 0}, 20));
}
