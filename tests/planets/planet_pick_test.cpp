// Finding the settlement nearest to the player, and the part of a planet under the mouse pointer.
#include <gtest/gtest.h>

#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"
#include "support/bodies.h"

// Earth lies straight ahead of a tilted camera, four radii away.
struct planet_pick : testing::Test {
    static constexpr int EARTH = 3;
    static constexpr int FOCAL_LENGTH = 554;                                 // pixels
    static constexpr RNT_view VIEW = {0, 640, 0, 480, FOCAL_LENGTH, false};  // 640 x 480 pixels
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
        sc_camera_pos = beside_planet(0, 0, -4);
    }
    // Returns the point that lies x radii to the right of the planet's centre, y radii below and z radii
    // behind it, as the camera sees it.
    MTT_vector beside_planet(float x, float y, float z) {
        const float r = earth.radius;
        MTT_vector p = {x * r, y * r, z * r};
        mt_rotate_point(p, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
        return p + earth.position;
    }
    // Converts a point of the planet's model into a point of the world.
    MTT_vector in_world(MTT_vector p) {
        mt_rotate_point(p, earth.object->x_angle, earth.object->y_angle, earth.object->z_angle);
        return p + earth.position;
    }
    // Returns the distance between a vertex of the planet's model and a point of the world, in radii.
    double det_miss(int vertex, const MTT_vector& place) {
        const D3DT_vertex& v = sp_find_model(earth.object->model)->vertices[vertex];
        return mt_det_distance(in_world({v.x, v.y, v.z}), place) / earth.radius;
    }
};

// Points with the mouse at the middle of the planet, at a point to the upper right of the middle, and at the
// sky. For the two points on the planet, pl_find_sel_vertex must find a vertex near the point of the surface
// that is seen there.
TEST_F(planet_pick, the_vertex_under_the_mouse_is_found) {
    const int middle = pl_find_sel_vertex(earth, 320, 240, VIEW);
    ASSERT_GE(middle, 0);
    EXPECT_LT(det_miss(middle, beside_planet(0, 0, -1)), 0.05);  // the point nearest to the camera
    // A point of the surface, half a radius to the right of the middle and half a radius above. The planet's
    // centre is 4 radii away from the camera, and this point is 0.707 radii nearer. So on the screen, the
    // point is `offset` pixels to the right of the middle and `offset` pixels above.
    const int offset = int(FOCAL_LENGTH * 0.5 / (4 - 0.707));
    const int upper_right = pl_find_sel_vertex(earth, 320 + offset, 240 - offset, VIEW);
    ASSERT_GE(upper_right, 0);
    EXPECT_LT(det_miss(upper_right, beside_planet(0.5f, -0.5f, -0.7071f)), 0.05);
    EXPECT_EQ(pl_find_sel_vertex(earth, 10, 10, VIEW), -1) << "the sky";
    sc_camera_pos = beside_planet(0, 0, 4);  // beyond the planet, looking away from it
    EXPECT_EQ(pl_find_sel_vertex(earth, 320, 240, VIEW), -1) << "the planet is behind the camera";
}

TEST_F(planet_pick, the_nearest_city_and_town_are_found) {
    RNT_poly_object ship;  // gives the player's ship a position
    hwsh_player().object = &ship;
    ASSERT_EQ(earth.city_count, 6);
    ASSERT_EQ(earth.base_count, 3);
    // The record lists the six cities first, then the three towns.
    for (int i = 0; i < 9; ++i) {
        ship.position = in_world(earth.cities[i].site_position);
        if (i < 6)
            EXPECT_EQ(pl_find_nearest_city(EARTH), i);
        else
            EXPECT_EQ(pl_find_nearest_town(EARTH), i - 6);
    }
    EXPECT_EQ(pl_find_nearest_city(1), -1) << "Mercury has no cities";
    hwsh_player().object = nullptr;
}
