// Solids that are made by turning a profile around an axis, and wings. Every ship, station and animal is
// built from these parts.
#include "mesh/cylinder.h"

#include <cstring>
#include <map>
#include <ranges>
#include <span>
#include <vector>

#include "device/picture/d3d_lib.h"
#include "mesh/wing.h"
#include "support/solid.h"

struct cylinder : testing::Test {
    SDT_poly_def& part = sd_part_poly_def;
    void SetUp() override {
        d3d_no_window = true;
        mt_init_tables();
        for (const SDT_cyl_profile& row : sd_cyl_profile_table) sd_load_profile(row.type);
        sd_load_wings();
    }
    // Succeeds if the part is closed and its faces look outwards.
    testing::AssertionResult solid() { return faces_outwards(part.vertices, part.faces, part.face_count); }
};

TEST_F(cylinder, every_profile_makes_a_closed_solid_with_any_number_of_sides) {
    const struct {
        int most_sides;          // the greatest number of sides that the game gives to these types of solids
        std::vector<int> types;  // each type has a profile of its own
    } cases[] = {
        {4, {420}},
        {6, {369, 390, 391, 392, 393, 394, 551, 555}},
        {7, {60}},
        {8, {116, 140, 310, 311, 320, 321, 330, 331, 332, 333, 334, 400}},
        {10, {0,   1,   2,   5,   6,   7,   61,  110, 111, 112, 160, 161, 260,
              300, 301, 340, 350, 440, 500, 501, 520, 521, 522, 523, 580, 590}},
        {12, {105, 106, 115, 117}},
        {14, {100, 101, 120, 125, 360}},
        {16, {351, 352, 450}},
        {20, {10, 11, 15, 20, 21, 30, 40, 41, 48, 51, 55, 62, 114, 250}},
        {30, {130, 355, 430}},
    };
    for (const auto& c : cases)
        for (int type : c.types)
            for (int sides = 3; sides <= c.most_sides; ++sides) {
                SDT_cyl_comp comp;
                comp.type = type;
                comp.segments = sides;
                comp.distortion = SD_WIDTH;
                comp.wrap_texture = sides % 2;
                for (float* size : {comp.width, comp.height, comp.depth}) size[0] = size[1] = size[2] = 40;
                comp.length = 100;
                ASSERT_EQ(sd_create_distorted_cylinder(part, comp), 0) << type;
                EXPECT_TRUE(solid()) << "type " << type << ", " << sides << " sides";
                EXPECT_LT(part.vertex_count, SD_MAX_PART) << type;
                EXPECT_LT(part.face_count, SD_MAX_PART) << type;
                ASSERT_EQ(sd_lathe_profile(*sd_find_profile(type), part, sides, 40, 100), 0) << type;
                EXPECT_TRUE(solid()) << "lathe, type " << type << ", " << sides << " sides";
            }
}

constexpr int HULL_SEGMENTS = 10;  // around the hull's axis
constexpr int HULL_POINTS = 9;     // of the hull's profile, from the front end to the rear
constexpr float HULL_LENGTH = 100;
constexpr float HULL_HALF_WIDTH = 30, HULL_UP = 10, HULL_DOWN = 20;  // distances from the hull's axis

// Returns the parameters of a ship's hull, which lies along the z axis.
static SDT_cyl_comp ship_body() {
    SDT_cyl_comp comp;
    comp.type = 10;  // the profile of a hull
    comp.segments = HULL_SEGMENTS;
    comp.distortion = SD_WIDTH;                    // stretches the profile to the sizes below
    comp.suppress_top = comp.suppress_bottom = 1;  // only the sizes of the middle (index 1) have an effect
    comp.width[1] = HULL_HALF_WIDTH;
    comp.height[1] = HULL_UP;
    comp.depth[1] = HULL_DOWN;
    comp.length = HULL_LENGTH;
    return comp;
}

// A hull has two points where weapons or other parts can be mounted. On this hull, they are a quarter of its
// length away from each end.
TEST_F(cylinder, a_hull_has_the_wanted_size_and_places_for_mounts) {
    SDT_cyl_comp comp = ship_body();
    ASSERT_EQ(sd_create_distorted_cylinder(part, comp), 0);
    EXPECT_EQ(part.vertex_count, HULL_SEGMENTS * HULL_POINTS);
    EXPECT_EQ(part.face_count, HULL_SEGMENTS * (HULL_POINTS - 1));
    EXPECT_FLOAT_EQ(comp.top_mount_z, -HULL_LENGTH / 4);
    EXPECT_FLOAT_EQ(comp.bottom_mount_z, -HULL_LENGTH * 3 / 4);
    const SDT_box box = sd_det_vertex_bounds(part.vertex_count, part.vertices);
    EXPECT_FLOAT_EQ(box.min_y, -HULL_UP);  // -y is up
    EXPECT_FLOAT_EQ(box.max_y, HULL_DOWN);
    // The vertices stand at every 36 degrees around the axis, so none lies exactly at the side (90 degrees).
    EXPECT_NEAR(box.max_x, HULL_HALF_WIDTH * sin(72 * MT_PI / 180), 1e-3);
    EXPECT_FLOAT_EQ(box.min_z, -HULL_LENGTH);
    EXPECT_EQ(comp.radius, part.radius);
}

// The cross-section in the middle of a hull can lean: its upper edge is top_length / 2 away from the front
// end, its lower edge bottom_length / 2.
TEST_F(cylinder, the_middle_of_a_hull_can_lean) {
    SDT_cyl_comp comp = ship_body();
    comp.distortion = SD_WIDTH_LENGTH;
    comp.top_length = 120;
    comp.bottom_length = 75;
    ASSERT_EQ(sd_create_distorted_cylinder(part, comp), 0);
    const auto det_z = [&](int segment, int point) { return part.vertices[segment * HULL_POINTS + point].z; };
    constexpr int UPPERMOST = 0, SIDE = 2, LOWEST = 5;  // segments
    constexpr int MIDDLE = HULL_POINTS / 2;             // along the hull
    EXPECT_FLOAT_EQ(det_z(UPPERMOST, MIDDLE), -120 / 2.0f);
    EXPECT_FLOAT_EQ(det_z(LOWEST, MIDDLE), -75 / 2.0f);
    EXPECT_FLOAT_EQ(det_z(SIDE, MIDDLE), -HULL_LENGTH / 2) << "as in a hull whose middle doesn't lean";
    EXPECT_FLOAT_EQ(det_z(UPPERMOST, MIDDLE - 1), -25) << "the next cross-section doesn't lean";
}

TEST_F(cylinder, a_bent_hull_follows_an_arc) {
    SDT_cyl_comp comp = ship_body();
    comp.type = 110;  // a profile with equal distances between its points
    comp.bend_x_angle = 45'000;
    comp.bend_x_radius = 900;
    ASSERT_EQ(sd_create_distorted_cylinder(part, comp), 0);
    EXPECT_TRUE(solid());
    for (int i = 0; i < part.vertex_count; ++i) {
        // The bent axis of the hull is an arc with a radius of 900. The hull reaches from 10 units inside
        // this arc to 20 units outside.
        const double distance = hypot(part.vertices[i].y, part.vertices[i].z);
        EXPECT_GE(distance, 900 - 10.01);
        EXPECT_LE(distance, 900 + 20.01);
        const double angle = atan2(-part.vertices[i].z, part.vertices[i].y) * 180 / MT_PI;
        EXPECT_GE(angle, -0.01);
        EXPECT_LE(angle, 45.01);
    }
}

// Returns the column of the texture (u) that each vertex of the solid shows. Faces that meet at a vertex must
// show the same column there: otherwise there would be a seam. Leaves out the triangles at the ends.
static std::map<uint32_t, int> list_columns(const SDT_poly_def& solid) {
    std::map<uint32_t, int> columns;
    for (const SDT_face& face : std::span(solid.faces, size_t(solid.face_count)))
        for (int k = 0; k < 4 && face.vertex_count == 4; ++k) {
            const auto [entry, is_new] = columns.try_emplace(face.corners[k], face.texels[k].u);
            EXPECT_TRUE(is_new || entry->second == face.texels[k].u)
                << "a seam at vertex " << face.corners[k];
        }
    return columns;
}

// The texture can run around half of the solid and back around the other half (wrap_texture), or be repeated.
// In both cases, there must be no seam, and the whole width of the texture must be visible.
TEST_F(cylinder, the_texture_has_no_seam_whether_it_wraps_or_repeats) {
    constexpr int PROFILE = 30, LAST_COLUMN = 139;  // solids with this profile show columns 0 to 139
    for (const int wrap : {0, 1}) {
        SDT_cyl_comp comp = ship_body();
        comp.type = PROFILE;
        comp.segments = 8;
        comp.wrap_texture = wrap;
        ASSERT_EQ(sd_create_distorted_cylinder(part, comp), 0);
        const std::map<uint32_t, int> columns = list_columns(part);  // fails the test if there is a seam
        const auto shown = std::views::values(columns);
        EXPECT_EQ(std::ranges::min(shown), 0);
        EXPECT_EQ(std::ranges::max(shown), LAST_COLUMN);
    }
}

// The two fins begin 25 to the left and right of the hull's axis and are 50 long, so they end at 75.
TEST_F(cylinder, fins_are_added_on_both_sides) {
    SDT_cyl_comp comp = ship_body();
    comp.fins[0].count = 2;
    comp.fins[0].span = 50;
    comp.fins[0].chord = 20;
    comp.fins[0].x = 25;
    ASSERT_EQ(sd_create_distorted_cylinder(part, comp), 0);
    EXPECT_EQ(part.vertex_count, 90 + 2 * 12) << "the hull and two fins";
    EXPECT_TRUE(solid());
    const SDT_box box = sd_det_vertex_bounds(part.vertex_count, part.vertices);
    EXPECT_FLOAT_EQ(box.max_x, 75);
    EXPECT_FLOAT_EQ(box.min_x, -75);
}

TEST_F(cylinder, impossible_solids_are_refused) {
    part.vertex_count = 77;  // a refused call must not change the part
    // A solid needs at least 3 segments. With 34 or more, it would have more than the 300 vertices of a part.
    for (const int32_t segments : {2, 0, -5, 34, 0x40000000}) {
        SDT_cyl_comp comp = ship_body();
        comp.segments = segments;
        // When the call fails, it must set the radius to 0, so that the game sees later that the solid is
        // missing.
        comp.radius = 5;
        EXPECT_EQ(sd_create_distorted_cylinder(part, comp), 1) << segments;
        EXPECT_EQ(comp.radius, 0);
        EXPECT_EQ(part.vertex_count, 77);
    }
    // A profile that lies on the axis encloses no space.
    SDT_poly_def flat = *sd_find_profile(10);
    for (MTT_vector& v : flat.vertices) v.y = 0;
    EXPECT_EQ(sd_lathe_profile(flat, part, 6, 1, 1), 1);

    SDT_cyl_comp comp = ship_body();
    comp.type = 999;  // an unknown profile is replaced by that of a hull
    EXPECT_EQ(sd_create_distorted_cylinder(part, comp), 0);
    EXPECT_EQ(part.vertex_count, 10 * 9) << "9 vertices along each of the 10 sides";
}

// ---- wings

// Builds a right wing of each type and its mirror image, the left wing. A right wing points towards +x: its
// root, where it is attached to the ship, is at x = 0. +z is ahead.
TEST_F(cylinder, wings_have_the_wanted_size_and_can_be_mirrored) {
    for (int type = 0; type < SD_WING_TYPES; ++type) {
        SDT_wing_comp wing;
        wing.wing_type = type;
        wing.span = 80;        // length along x
        wing.chord = 30;       // width along z
        wing.tip_raise = -10;  // the tip is 10 higher than the root; -y is up
        SDT_poly_def right;
        ASSERT_EQ(sd_create_wing(right, wing), 0);
        EXPECT_TRUE(faces_outwards(right.vertices, right.faces, right.face_count)) << type;
        EXPECT_FLOAT_EQ(sd_det_vertex_bounds(right.vertex_count, right.vertices).max_x, 80);
        EXPECT_FLOAT_EQ(right.vertices[2].z, -30);  // the rear end of the wing's root
        wing.mirror = 1;
        ASSERT_EQ(sd_create_wing(part, wing), 0);
        EXPECT_TRUE(solid()) << type;
        for (int i = 0; i < part.vertex_count; ++i) {
            EXPECT_EQ(part.vertices[i].x, -right.vertices[i].x);
            EXPECT_EQ(part.vertices[i].y, right.vertices[i].y);
        }
    }
    SDT_wing_comp wing;
    wing.wing_type = 8;  // there is no such type
    EXPECT_EQ(sd_create_wing(part, wing), 1);
}

TEST_F(cylinder, a_pair_of_small_wings_at_the_tip_leans_up_and_down) {
    SDT_wing_comp wing;
    wing.span = 80;
    wing.chord = 30;
    // At the tip of the wing there is a pair of small wings: one leans 30 degrees up, the other 30 degrees
    // down.
    SDT_wing_mount& pair = wing.sub_wings[1];
    pair.count = 2;
    pair.wing_type = 6;  // has 8 vertices; the large wing, of type 0, has 12
    pair.span = 20;      // length
    pair.chord = 10;
    pair.angle = 30'000;  // thousandths of a degree
    pair.x = 3;           // the small wings begin this far beyond the tip of the large wing
    wing.mirror = 1;
    SDT_poly_def left;
    ASSERT_EQ(sd_create_wing(left, wing), 0);
    wing.mirror = 0;
    ASSERT_EQ(sd_create_wing(part, wing), 0);
    ASSERT_EQ(part.vertex_count, 12 + 8 + 8);
    // The first wing has 12 vertices, the small ones 8 each. Four vertices are a cross-section; the last four
    // are the tip.
    const MTT_vector large_tip = part.vertices[8];
    for (int i : {0, 1}) {
        const MTT_vector small_tip = part.vertices[12 + 8 * i + 4];
        EXPECT_NEAR(small_tip.x - large_tip.x, 3 + 20 * cos(30 * MT_PI / 180), 1e-3);
        EXPECT_NEAR(small_tip.y - large_tip.y, 20 * sin(30 * MT_PI / 180) * (i ? 1 : -1), 1e-3);
    }
    for (int i = 0; i < part.vertex_count; ++i) EXPECT_NEAR(left.vertices[i].x, -part.vertices[i].x, 1e-3);
}
