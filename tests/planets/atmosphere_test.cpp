// Atmospheres of planets: which bodies have one, its colours, and what happens without room for more models.
#include <gtest/gtest.h>

#include "planets/atmosphere.h"

#include <cstring>
#include <span>
#include <vector>

#include "scenes/galaxy.h"
#include "support/bodies.h"

struct atmosphere : testing::Test {
    static void SetUpTestSuite() {
        start_bodies();
        scene_enter_system(0);
    }
    PLT_planet& earth = pl_planets[3];
};

// The air is drawn as a sphere, which is 7 % larger than the planet and turned like the planet.
TEST_F(atmosphere, solid_planets_of_some_size_have_a_sphere_of_air) {
    for (int i = 0; i < pl_planet_count; ++i) {
        const PLT_planet& body = pl_planets[i];
        constexpr float LEAST_RADIUS = 29'000;  // smaller bodies can't hold any air
        const bool solid = body.type >= PL_RED_ROCK && body.type <= PL_LAST_PLANET;
        const bool air = solid && body.radius > LEAST_RADIUS;
        ASSERT_EQ(body.atmos_object != nullptr, air) << body.name;
        if (!air) continue;
        const INT_d3d_poly_def& shell = *sp_find_model(body.atmos_object->model);
        EXPECT_NEAR(shell.radius, 1.07 * body.radius, 1);
        EXPECT_EQ(body.atmos_object->x_angle, body.object->x_angle);
    }
}

// plat_det_atmos_colour uses the colours and the fog that the system file gives. If the file doesn't give a
// value, or one that is out of range, the function chooses the value at random. The body's seed decides this
// choice, so it is the same at every call.
TEST_F(atmosphere, a_system_file_can_choose_the_colours_of_the_air) {
    const PLT_atmosphere own = earth.atmos;  // all values are random: Sol's file doesn't give any
    const int own_type = earth.atmos_type;
    plat_det_atmos_colour(earth);
    EXPECT_EQ(memcmp(&earth.atmos, &own, sizeof own), 0) << "a second call must choose the same values";
    EXPECT_TRUE(own_type >= 100 && own_type <= 105);

    earth.atmos_type_req = 105;
    earth.atmos_sky_colour = 0xff8000;  // the haze seen from space; becomes atmos.shell_colour
    earth.sky_colour = 0x102030;        // the sky seen from the ground
    earth.fog_colour = 0xff8040;
    earth.fog_density = 3;
    plat_det_atmos_colour(earth);
    EXPECT_EQ(earth.atmos_type, 105);
    EXPECT_EQ(earth.atmos.shell_colour[0], 1);               // 0xff
    EXPECT_NEAR(earth.atmos.shell_colour[1], 0.502, 0.001);  // 0x80
    EXPECT_EQ(earth.atmos.cloud_colour[0], own.cloud_colour[0]) << "no colour was chosen for the clouds";
    EXPECT_EQ(earth.atmos.sky_colour[2], 0x30);
    EXPECT_EQ(earth.atmos.night_fog_colour, 0x3f2010u) << "a quarter of the fog's brightness by day";
    EXPECT_EQ(earth.atmos.visibility, 3);

    earth.atmos_type_req = 42;  // out of range: 100 to 105 are the textures of atmospheres
    earth.fog_density = 4;      // out of range: must be below 4
    earth.atmos_sky_colour = earth.sky_colour = earth.fog_colour = 0;  // 0: the file gives no colour
    plat_det_atmos_colour(earth);
    EXPECT_EQ(earth.atmos_type, own_type);
    EXPECT_EQ(memcmp(&earth.atmos, &own, sizeof own), 0);
}

// Clouds of a pure colour look like paint, so the game mixes them with grey. Purity goes from 0 to 1.
TEST_F(atmosphere, violet_and_yellow_are_pure_colours_and_pale_ones_are_not) {
    EXPECT_GT(plat_det_purity({0.85f, 0.43f, 1}), 0.5);
    EXPECT_GT(plat_det_purity({1, 1, 0.47f}), 0.5);
    EXPECT_EQ(plat_det_purity({1, 0.95f, 0.8f}), 0);
}

// To be drawn, a body needs a record in in_polygons and a record for its model. The game has a fixed number
// of both. If too few are free, some bodies can't be drawn, but the game goes on.
TEST_F(atmosphere, a_body_without_a_free_record_has_no_model) {
    scene_leave_system();
    // Leave only one record of in_polygons free. Planet 1 is created first and takes this record, so planet 2
    // gets none.
    const int taken_objects = RN_MAX_POLYGONS - 1;
    for (int i = 0; i < taken_objects; ++i) in_polygons[i].in_use = 1;
    scene_enter_system(0);
    EXPECT_NE(pl_planets[1].object, nullptr);
    EXPECT_EQ(pl_planets[2].object, nullptr);
    EXPECT_EQ(pl_planets[3].city_count, 6) << "a planet without a model still has its cities";
    EXPECT_EQ(pl_delete_planet(pl_planets[2]), 1) << "1 means that there was nothing to delete";
    for (int i = 0; i < taken_objects; ++i) in_polygons[i].in_use = 0;

    // Take all free models that are large enough for a solid planet.
    std::vector<INT_d3d_poly_def*> taken;
    INT_d3d_poly_def* model;
    uint8_t size_class;
    constexpr int VERTICES = 4'000;
    while (!sp_find_free_poly_def(VERTICES, model, size_class)) {
        model->vertex_count = 1;  // a model with vertices counts as used
        taken.push_back(model);
    }
    // Free two models, so that only two solid bodies can have a model.
    scene_leave_system();            // deletes the model of planet 1
    taken.back()->vertex_count = 0;  // frees another one
    scene_enter_system(0);
    int models = 0;  // of solid bodies
    for (const PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count))) {
        EXPECT_TRUE(!body.object || sp_find_model(body.object->model)) << body.name;
        models += body.object && body.type >= PL_RED_ROCK && body.type <= PL_LAST_PLANET;
    }
    EXPECT_EQ(models, 2);
    for (INT_d3d_poly_def* m : taken) m->vertex_count = 0;
    scene_leave_system();
    scene_enter_system(0);
}
