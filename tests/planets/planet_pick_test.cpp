// Which settlement is near, and which part of a body lies under the mouse.
#include <gtest/gtest.h>

#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"
#include "support/bodies.h"

// A life-bearing planet straight ahead, turned as any other.
struct planet_pick : testing::Test {
    static constexpr int EARTH = 3;
    static constexpr RNT_view VIEW = {0, 640, 0, 480, 554, false};
    PLT_planet& earth = pl_planets[EARTH];
    static void SetUpTestSuite() {
        start_bodies();
        hwsh_create_pools();
        scene_enter_system(0);
    }
    void SetUp() override {
        sc_camera_angles[0] = 20'000;
        sc_camera_angles[1] = 130'000;
        sc_camera_angles[2] = 5'000;
        sc_camera_pos = from_camera(0, 0, -4);
    }
    // So many radii to the right, down and beyond the planet, as the camera sees it.
    MTT_vector from_camera(float x, float y, float z) {
        const float r = earth.radius;
        MTT_vector p = {x * r, y * r, z * r};
        mt_rotate_point(p, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
        return p + earth.position;
    }
    MTT_vector in_world(MTT_vector p) {
        mt_rotate_point(p, earth.object->x_angle, earth.object->y_angle, earth.object->z_angle);
        return p + earth.position;
    }
    double det_miss(int vertex, const MTT_vector& place) {  // in radii
        const D3DT_vertex& v = sp_find_model(earth.object->model)->vertices[vertex];
        return mt_det_distance(in_world({v.x, v.y, v.z}), place) / earth.radius;
    }
};

TEST_F(planet_pick, the_mouse_finds_the_ground_under_it) {
    const int middle = pl_find_sel_vertex(earth, 320, 240, VIEW);
    ASSERT_GE(middle, 0);
    EXPECT_LT(det_miss(middle, from_camera(0, 0, -1)), 0.05);
    // Half a radius to the right and up lies at a depth of 4 - 0.707 radii.
    const int beside =
        pl_find_sel_vertex(earth, 320 + int(554 * 0.5 / 3.293), 240 - int(554 * 0.5 / 3.293), VIEW);
    ASSERT_GE(beside, 0);
    EXPECT_LT(det_miss(beside, from_camera(0.5f, -0.5f, -0.7071f)), 0.05);
    EXPECT_EQ(pl_find_sel_vertex(earth, 10, 10, VIEW), -1) << "the sky";
    sc_camera_pos = from_camera(0, 0, 4);
    EXPECT_EQ(pl_find_sel_vertex(earth, 320, 240, VIEW), -1) << "the planet lies behind";
}

TEST_F(planet_pick, the_nearest_city_and_town_are_found) {
    RNT_poly_object ship;
    hwsh_player().object = &ship;
    ASSERT_EQ(earth.city_count, 6);
    ASSERT_EQ(earth.base_count, 3);
    for (int i = 0; i < 9; ++i) {
        ship.position = in_world(earth.cities[i].site_position);
        if (i < 6)
            EXPECT_EQ(pl_find_nearest_city(EARTH), i);
        else
            EXPECT_EQ(pl_find_nearest_town(EARTH), i - 6);
    }
    EXPECT_EQ(pl_find_nearest_city(1), -1);
    hwsh_player().object = nullptr;
}
