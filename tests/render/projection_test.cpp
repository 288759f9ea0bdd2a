// Projection: where objects are on the screen, which of them aren't drawn, and which are under the mouse
// pointer.
#include "render/projection.h"

#include <gtest/gtest.h>

#include "device/input/pointer.h"
#include "player/screen_camera.h"
#include "render/render.h"

static RNT_poly_object projected;  // the object that the function `project` places and projects

// Projects an object onto a picture of 1,000 x 800 pixels. The camera is at (1,000, 0, 0) and looks along -x.
static RNT_cull_object project(const MTT_vector& position, float radius, int slot = 0) {
    rn_view = {.left = 0, .right = 1'000, .top = 0, .bottom = 800, .focal_length = 500, .in_window = false};
    sc_camera_pos = {1'000, 0, 0};
    const MTT_vector ahead = {-1, 0, 0};
    mt_det_vector_angles(ahead, nullptr, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    projected.position = position;
    RNT_cull_object object = {};
    object.object = &projected;
    object.slot = slot;
    object.radius = radius;
    scpj_project(object);
    return object;
}

struct projection : testing::Test {
    void SetUp() override {
        mt_init_tables();
        if (!in_polygons) rn_init();
    }
};

// The camera is at (1,000, 0, 0) and looks at the origin. The picture has 1,000 x 800 pixels. An object at
// the origin appears half as large in pixels as it is in units, as the focal length is 500 pixels.
TEST_F(projection, objects_out_of_view_are_culled_and_small_ones_get_less_detail) {
    const struct {
        const char* what;
        MTT_vector position;
        float radius;
        bool culled;
        int detail;  // detail level from 0 (finest) to 3; not checked if the object is culled
    } cases[] = {
        {"ahead", {0, 0, 0}, 10, false, 3},
        {"large", {0, 0, 0}, 130, false, 0},
        {"too small", {0, 0, 0}, 4, true, 3},
        {"behind the camera", {2'000, 0, 0}, 10, true, 0},
        {"around the camera", {1'010, 0, 0}, 20, false, 0},
        {"half out at the bottom", {0, 800, 0}, 10, false, 3},
        {"below the view", {0, 811, 0}, 10, true, 3},
        {"half out at one side", {0, 0, 1'000}, 10, false, 3},
        {"beside the view", {0, 0, -1'011}, 10, true, 3},
    };
    for (const auto& c : cases) {
        const RNT_cull_object object = project(c.position, c.radius);
        EXPECT_EQ(object.culled, c.culled) << c.what;
        if (c.culled) continue;
        EXPECT_EQ(object.detail, c.detail) << c.what;
    }
    const RNT_cull_object object = project({0, 100, 200}, 10);
    EXPECT_NEAR(object.view.z, 1'000, 0.1);
    EXPECT_EQ(object.screen_y, 50) << "y points down";
    EXPECT_EQ(abs(object.screen_x), 100);
}

// The mouse pointer is 50 pixels below the middle of the picture, on two of three objects. The camera is at
// (1,000, 0, 0) and looks at the origin, where 100 units are 50 pixels.
TEST_F(projection, objects_under_the_mouse_are_sorted_by_distance) {
    in_mouse_sel_count = 0;
    ct_cursor_x = 500;
    ct_cursor_y = 450;
    scpj_add_mouse_sel_object(project({0, 100, 0}, 10, 1));  // position, radius and slot
    // Two units are one pixel. This object, 30 pixels below the middle, isn't under the mouse pointer.
    scpj_add_mouse_sel_object(project({0, 60, 0}, 10, 2));
    // This object is halfway between the origin and the camera, where 50 units are 50 pixels.
    scpj_add_mouse_sel_object(project({500, 50, 0}, 10, 3));
    scpj_sort_mouse_sel_objects();
    ASSERT_EQ(in_mouse_sel_count, 2);
    EXPECT_EQ(in_mouse_sel_objects[0].slot, 3);
    EXPECT_EQ(in_mouse_sel_objects[1].slot, 1);
}
