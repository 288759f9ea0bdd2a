// The models of buildings. Each star system has buildings of its own: the number of its star is the random
// seed from which they are made.
#include "structures/buildings/building.h"

#include <span>

#include "device/picture/bmp.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "structures/buildings/building_parts.h"
#include "support/cities.h"
#include "support/files.h"
#include "support/own_folder.h"

namespace {

// Each test begins with the buildings of the star LARGE_CITY_HIP, which has a large city.
struct building : Over_earth {
    void SetUp() override { sl_jump_to_solar_system(gl_hip_index[LARGE_CITY_HIP], SL_VISIT, 0); }
};

// Returns the path of the texture with which all buildings of the present star system are drawn.
std::string texture_path() {
    return bm_textures[sdbd_build_texture].path;
}

// Players know the buildings of the star LARGE_CITY_HIP. The next three tests compare them with known values.
TEST_F(building, a_star_always_has_the_same_human_buildings) {
    EXPECT_EQ(texture_path(), "textures/building/build5.bmp");
    const struct {
        SDBDT_type type;
        int triangles;
        double area;  // sum of the areas of all triangles
    } cases[] = {{SDBD_CORNER_TERRACE, 456, 460'746},
                 {SDBD_SQUARE_STOREY, 280, 506'126},
                 {SDBD_STOP_STOREY, 544, 380'076},
                 {SDBD_STOP_ROOF, 480, 388'257}};
    for (const auto& c : cases) {
        const Model_size size = scene_measure_model(sdbd_build_db[c.type].part[0].mesh);
        EXPECT_EQ(size.triangles, c.triangles) << c.type;
        EXPECT_NEAR(size.area, c.area, 2) << c.type;
    }
}

// Looks at a building in the shape of a disk, with trees in a garden and small pods along its rim.
TEST_F(building, a_star_always_has_the_same_alien_buildings) {
    const SDBDT_building& disk = sdbd_build_db[SDBD_GROUND_DISK];
    const SDT_component &first_tree = disk.part[4], &first_pod = disk.part[19];
    EXPECT_EQ(scene_measure_model(first_tree.mesh).triangles, 928);
    EXPECT_LT(mt_det_distance(first_tree.position, {82.5f, 112.7f, -78.4f}), 0.1);
    EXPECT_LT(mt_det_distance(first_pod.position, {504, 0, -152.6f}), 0.1);
}

TEST_F(building, a_star_always_has_its_landing_pads_at_the_same_points) {
    constexpr MTT_vector PADS[] = {{0, 630, -1'456}, {-504, -84, -1'736}, {504, -84, -1'736}};
    for (int i = 0; i < SDBD_LPAD_POINTS; ++i) EXPECT_LT(mt_det_distance(sdbd_lpad_points[i], PADS[i]), 0.1);
}

// Looks for vertices that are higher than the pad (-z is up) and within 60 % of its radius.
TEST_F(building, nothing_stands_over_the_middle_of_a_landing_pad) {
    for (const SDBDT_part part : {SDBD_LPAD1, SDBD_LPAD1_TOP, SDBD_LPAD1_MESH}) {
        const INT_d3d_poly_def& model = *sp_find_model(sdbd_part_models[part][0]);
        for (const D3DT_vertex& v : std::span(model.vertices, size_t(model.vertex_count)))
            for (const MTT_vector& pad : sdbd_lpad_points)
                EXPECT_FALSE(hypot(v.x - pad.x, v.y - pad.y) < 0.6 * sdbd_lpad_radius && v.z < pad.z - 1)
                    << part << ": " << v.x << " " << v.y << " " << v.z;
    }
}

// Compares the finest model of each part (level 0) with the next coarser one, for all buildings that have
// both.
TEST_F(building, coarse_models_have_fewer_triangles_and_nearly_the_same_size) {
    int fine_triangles = 0, coarse_triangles = 0;
    for (int type = SDBD_CORNER_TERRACE; type <= SDBD_BUTTRESSED_TOP; ++type)
        for (int i = 0; i < sdbd_build_db[type].part_count; ++i) {
            const uint16_t* levels = sdbd_build_db[type].levels[i];
            const INT_d3d_poly_def *fine = sp_find_model(levels[0]), *coarse = sp_find_model(levels[1]);
            ASSERT_TRUE(fine && coarse) << type;
            EXPECT_NEAR(coarse->radius, fine->radius, fine->radius / 8) << type;
            fine_triangles += scene_measure_model(levels[0]).triangles;
            coarse_triangles += scene_measure_model(levels[1]).triangles;
        }
    EXPECT_LT(coarse_triangles, 0.7 * fine_triangles);
}

// Creates the buildings of a hundred star systems, one after the other. Each part needs a model. At the end,
// creates the first buildings again: there must be as many models as at the start.
TEST_F(building, the_buildings_of_a_hundred_systems_are_complete_and_leave_no_models_behind) {
    constexpr int PARTS = 222;  // number of parts in all types up to SDBD_LANDING_BASE
    const int before = count_models();
    for (int seed = 1; seed <= 100; ++seed) {
        sdbd_create_sys_build(seed);
        int parts = 0;
        for (int type = 0; type < SDBD_TYPES; ++type) {
            const SDBDT_building& made = sdbd_build_db[type];
            if (type <= SDBD_LANDING_BASE) parts += made.part_count;
            for (int i = 0; i < made.part_count; ++i) ASSERT_TRUE(sp_find_model(made.part[i].mesh)) << type;
        }
        ASSERT_EQ(parts, PARTS) << seed;
    }
    sdbd_create_sys_build(LARGE_CITY_HIP);
    EXPECT_EQ(count_models(), before);
}

// In an empty folder (Own_folder), the game finds no texture files.
TEST_F(building, without_texture_files_the_last_texture_and_all_shapes_stay) {
    const auto measure_storey = [] {
        return scene_measure_model(sdbd_build_db[SDBD_STOP_STOREY].part[0].mesh).area;
    };
    const std::string texture = texture_path();
    const double area = measure_storey();
    const Own_folder folder;  // from here on, the game works in an empty folder
    sdbd_create_sys_build(LARGE_CITY_HIP);
    EXPECT_EQ(texture_path(), texture);
    EXPECT_EQ(measure_storey(), area);
}

// Each star system chooses one of the files "build*.bmp" at random as the texture of its buildings. Makes 300
// such files, build100 to build399, which are links to the same picture. The game has room for 200 names, so
// it may only choose build100 to build299.
TEST_F(building, texture_files_beyond_two_hundred_are_logged_and_ignored) {
    const std::filesystem::path picture = std::filesystem::absolute(texture_path());
    const Own_folder folder;
    const Error_log log;
    std::filesystem::create_directories("textures/building");
    for (int i = 100; i < 400; ++i)
        std::filesystem::create_symlink(picture, "textures/building/build" + std::to_string(i) + ".bmp");
    for (int seed = 1; seed <= 10; ++seed) {
        sdbd_create_sys_build(seed);
        EXPECT_LT(texture_path(), "textures/building/build300.bmp");
    }
    EXPECT_NE(log.text().find("Too many building textures"), std::string::npos);
}

}  // namespace
