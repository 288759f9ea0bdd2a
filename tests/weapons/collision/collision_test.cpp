// Collision tests between single objects: spheres, shots, ships and the parts of stations.
#include "weapons/collision/collision.h"

#include "mesh/sys_design.h"
#include "support/stage.h"
#include "weapons/debris_models.h"

struct collision : Stage {};

// Expects that the point `v` lies at `wanted`.
static void expect_at(const MTT_vector& v, const MTT_vector& wanted) {
    EXPECT_LT(mt_det_distance(v, wanted), 0.006) << v.x << " " << v.y << " " << v.z;
}

// Returns a part of a station with this shape. `half` is half its size; `first` and `second` are radii.
static SDT_component make_part(int32_t kind, const MTT_vector& half, float first = 0, float second = 0) {
    SDT_component part = {};
    part.bounds = {kind, 0, 0, 0, {-half.x, -half.y, -half.z}, half, 0, first, second};
    return part;
}

// Puts a sphere at `from` and expects it at `to` after the test.
TEST_F(collision, each_shape_pushes_a_sphere_out_by_the_shortest_way) {
    const MTT_vector cube = {10, 10, 10}, disc = {100, 100, 20}, rod = {100, 100, 100};
    SDT_component moved = make_part(CO_BOX, cube), lying = make_part(CO_CYLINDER, rod, 50);
    moved.position = {0, 0, 100};
    moved.y_angle = 90'000;  // its position turns about the station, too
    lying.bounds.x_angle = 90'000;
    const struct {
        const char* what;  // for the message if the case fails
        SDT_component part;
        MTT_vector from;
        float radius;
        bool touched;
        MTT_vector to;
    } cases[] = {
        {"box", make_part(CO_BOX, cube), {0, 0, 9}, 2, true, {0, 0, 12.3f}},
        {"box, from below", make_part(CO_BOX, cube), {-9, 0, 0}, 2, true, {-12.3f, 0, 0}},
        {"box, a tie", make_part(CO_BOX, cube), {0, 0, 0}, 2, true, {0, 0, 13.2f}},
        {"box, only touching", make_part(CO_BOX, cube), {0, 12, 0}, 2, false, {0, 12, 0}},
        {"box, turned", moved, {109, 0, 0}, 2, true, {112.3f, 0, 0}},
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
        COT_collision_object probe = {c.from, c.radius};
        MTT_vector correction;
        float depth;
        EXPECT_EQ(co_det_structure_collision({{}, 1e6, 0, 0, 0, 1, &c.part}, probe, correction, depth),
                  c.touched);
        expect_at(probe.position, c.to);
    }
}

TEST_F(collision, two_parts_both_push_a_sphere_and_the_larger_push_is_returned) {
    SDT_component parts[2] = {make_part(CO_BOX, {100, 100, 10}), make_part(CO_BOX, {10, 100, 100})};
    COT_collision_object probe = {{1'000 + 9, 0, -11}, 2};  // (11, 0, 9) in the station's own axes
    MTT_vector correction;
    float depth;
    ASSERT_TRUE(
        co_det_structure_collision({{1'000, 0, 0}, 200, 0, 90'000, 0, 2, parts}, probe, correction, depth));
    expect_at(probe.position, {1'012.3f, 0, -12.1f});
    expect_at(correction, {3.3f, 0, 0});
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

// Models of debris have spheres for collisions. Parts without a model are left out.
TEST_F(collision, a_station_is_listed_as_spheres_until_the_list_is_full) {
    std::vector<SDT_component> parts(CO_MAX_SPHERES);
    for (SDT_component& part : parts) part.mesh = hwex_debris_models[3];
    parts[0].mesh = INT_NO_MODEL;
    parts[1].y_angle = 270'000;
    const COT_collision_object structure = {{50, 0, 0}, 100, 0, 180'000, 0, CO_MAX_SPHERES, parts.data()};
    co_create_bsphere_vert_list(structure, co_vert_list1);
    EXPECT_EQ(co_vert_list1.count, CO_MAX_SPHERES);
    EXPECT_EQ(co_vert_list1.spheres[0].part, 1);
    const COT_collision_object by_both = {{50, 0, 0}, 100, 0, 90'000, 0, 2, parts.data()};
    expect_at(co_vert_list1.spheres[1].position,
              cobd_det_part_sphere_pos(by_both, 1, *sp_find_model(parts[1].mesh), 1));
}

// Adds a ship of three components in a row. It lies 500 units away along x, with the components one behind
// the other, 20 units apart.
static HWSHT_ship& add_row_of_three() {
    scene_play("ship Tern 0 500 0 0 0 90000 0 0");
    HWSHT_ship& ship = hwsh_ships[1];
    ship.ship.comp_count = 3;
    for (int i = 0; i < 3; ++i) {
        SDSHT_ship_comp& comp = ship.ship.comps[i];
        comp.position = {0, 0, float(20 - 20 * i)};
        comp.radius = 5;
        comp.damage_limit = 100;
        comp.y_angle = 70'000;  // turning a component, such as a turret, doesn't move its sphere
    }
    co_prep_det_ship_hit(ship);
    return ship;
}

// The ship's components 2, 1 and 0 stand at 480, 500 and 520 units along x.
TEST_F(collision, a_shot_hits_the_nearest_undamaged_component_ahead) {
    HWSHT_ship& ship = add_row_of_three();
    int32_t component;
    float distance;
    // Fires from this x position, aimed this far beside the ship. Returns the component hit, -1 for none.
    const auto shoot = [&](float from, float aside) {
        const bool hit =
            co_det_ship_2d_hit(ship, {{from, 0, 0}, 0, 90'000, 0, 0, aside}, component, distance);
        return hit ? component : -1;
    };
    EXPECT_EQ(shoot(0, 5.2f), 2);
    EXPECT_EQ(distance, 480);
    EXPECT_EQ(shoot(0, 5.3f), -1);
    EXPECT_EQ(shoot(490, 0), 1);
    EXPECT_EQ(shoot(510, 0), -1) << "past the ship's centre";
    ship.ship.comps[2].damage = SDSH_EXPLODING;
    EXPECT_EQ(shoot(0, 0), 1);
    co_create_bsphere_vert_list(co_det_ship_object(ship), co_vert_list2);
    EXPECT_EQ(co_vert_list2.count, 2) << "ships don't collide with a component that was shot away";

    ASSERT_TRUE(co_det_ship_hit(ship, {525.4f, 0, 0}, component));
    EXPECT_EQ(component, 0);
    EXPECT_FALSE(co_det_ship_hit(ship, {480, 0, 0}, component));
}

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
