// Designs of trees and plants: the same random seed always gives the same design, and deleting a design also
// deletes its models.
#include "life/plants/vegetation.h"

#include <gmock/gmock.h>

#include "life/plants/tree_local.h"
#include "support/files.h"
#include "support/models.h"
#include "support/own_folder.h"

struct vegetation : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        mt_init_tables();
        in_create_poly_defs();
        ve_init();
    }
    void SetUp() override { in_free_poly_defs(); }

    // Returns a checksum of the vertices in all detail levels of a plant.
    static uint64_t det_sum(const VET_vegetation_entry& design) {
        uint64_t sum = UT_EMPTY_CHECKSUM;
        for (const VET_lod& lod : design.lods) {
            const INT_d3d_poly_def& model = *sp_find_model(lod.poly_index);
            sum = ut_add_to_checksum(sum, model.vertices, size_t(model.vertex_count) * sizeof(D3DT_vertex));
        }
        return sum;
    }
    static constexpr int STAR = 12'345, PLANET = 2;  // the tests expect the trees and plants of this planet
    VET_vegetation_db table;
    VET_vegetation_entry design;
};

// Players know the forests of their planets, so these must stay as they are. Looks at some trees and small
// plants of planet 2 of a star.
TEST_F(vegetation, a_planet_always_has_the_same_trees_and_plants) {
    const struct {
        bool tree;
        int number, type, bark;
        double size, height, width;
        int triangles[VE_LEVELS];  // of each detail level
        int32_t next_random;       // what mt_random must return after the plant was created
    } cases[] = {
        {true, 0, 6, 3, 22.30, 195.4, 145.4, {792, 426, 148, 92}, 715853801},
        {true, 1, 0, 3, 14.30, 125.0, 83.7, {910, 520, 76, 24}, 1797022068},
        {true, 2, 3, 1, 25.50, 253.0, 51.8, {628, 334, 118, 52}, 13527162},
        {true, 7, 9, 1, 18.70, 176.0, 84.4, {1236, 658, 126, 80}, 882721199},
        {false, 0, 2, 4, 2.10, 14.6, 18.1, {176, 92, 60, 32}, 2109541391},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.next_random);
        (c.tree ? ve_create_planet_tree : ve_create_planet_plant)(STAR, PLANET, c.number, design);
        EXPECT_EQ(mt_random(), c.next_random);
        EXPECT_EQ(design.param.tree_type, c.type);
        EXPECT_EQ(design.param.bark_type, c.bark);
        EXPECT_NEAR(design.param.size, c.size, 0.005);
        EXPECT_NEAR(design.param.leaf_height, c.height, 0.05);
        EXPECT_NEAR(design.param.leaf_width, c.width, 0.05);
        for (int level = 0; level < VE_LEVELS; ++level)
            EXPECT_EQ(sp_find_model(design.lods[level].poly_index)->index_count, 3 * c.triangles[level]);
    }

    // The game fills the table in steps, one in each frame: two for each of 15 trees, one for each of 5
    // plants.
    int steps = 0;
    while (steps < 100 && !frve_add_vegetation_design(STAR, PLANET, table)) ++steps;
    EXPECT_EQ(steps, 35);
    std::string types;
    for (const auto& tree : table.trees) types += char('0' + tree.param.tree_type);
    for (const auto& plant : table.plants) types += char('0' + plant.param.tree_type);
    EXPECT_EQ(types, "60335039279420021111");
}

// Creates all trees and plants of a hundred planets. Also creates one tree and one plant of each planet
// alone, as the galactic map does: their vertices must not depend on how they were created.
TEST_F(vegetation, the_plants_of_a_hundred_planets_leave_no_models_behind) {
    for (int planet = 0; planet < 100; ++planet) {
        const int hip = planet * 1'171, body = planet % 30;
        const int tree = planet % VE_PLANET_TREES, plant = planet % VE_PLANET_PLANTS;
        ve_create_planet_tree(hip, body, tree, design);
        ve_create_planet_vegetation(hip, body, table);
        constexpr int DESIGNS = VE_PLANET_TREES + VE_PLANET_PLANTS + 1;  // those in `table`, and `design`
        ASSERT_EQ(count_models(), DESIGNS * VE_LEVELS) << "the models of the last planet are still there";
        ASSERT_EQ(det_sum(design), det_sum(table.trees[tree]));
        ve_create_planet_plant(hip, body, plant, design);
        ASSERT_EQ(det_sum(design), det_sum(table.plants[plant]));
    }
    ve_init_planet_vegetation_db(table);
    ve_release_design(design);
    EXPECT_EQ(count_models(), 0);
}

// All detail levels of a tree must have the same radius. Leaves are lit by their normals, so on average the
// normals must point upwards. The model of a tree grows along -z.
TEST_F(vegetation, every_detail_level_is_equally_large_and_leaves_face_the_sky) {
    ve_create_planet_vegetation(STAR, PLANET, table);
    for (const VET_vegetation_entry& tree : table.trees)
        for (const VET_lod& lod : tree.lods) {
            const INT_d3d_poly_def& model = *sp_find_model(lod.poly_index);
            double farthest = 0, upwards = 0;
            for (int i = 0; i < model.vertex_count; ++i) {
                const D3DT_vertex& v = model.vertices[i];
                farthest = std::max<double>(farthest, mt_vector_length({v.x, v.y, v.z}));
                upwards -= v.nz / model.vertex_count;
            }
            EXPECT_NEAR(farthest, 10 * tree.param.size, 0.01);
            EXPECT_NEAR(model.radius, farthest, 0.01);
            if (&lod == tree.lods) {  // only in the finest level: the others have fewer leaves
                EXPECT_GT(upwards, 0.03) << tree.param.tree_type;
            }
        }
}

// Players know the trees in stations and on buildings, so these must stay as they are. Creates both twice:
// the new models must replace the old ones.
TEST_F(vegetation, trees_of_stations_and_buildings_have_all_detail_levels) {
    constexpr float SIZE_ON_BUILDING = 0.6f;
    uint16_t in_station[VE_LEVELS], on_building[VE_LEVELS];  // rows of the models in the Poly Table
    for (int i = 0; i < VE_LEVELS; ++i) in_station[i] = on_building[i] = INT_NO_MODEL;
    for (int again = 0; again < 2; ++again) {
        constexpr int TREE = 2;  // number of the tree in the star system
        ve_create_station_tree(STAR, TREE, in_station);
        ve_create_building_tree(STAR, TREE, on_building, SIZE_ON_BUILDING);
    }
    EXPECT_EQ(mt_random(), 715853801) << "the trees must take as many random numbers as always";
    EXPECT_EQ(count_models(), 2 * VE_LEVELS);
    constexpr double USUAL_RADIUS = 223;  // of a tree from this seed on the ground of a planet
    EXPECT_NEAR(sp_find_model(in_station[0])->radius, 1.5 * USUAL_RADIUS, 0.01);
    EXPECT_NEAR(sp_find_model(on_building[3])->radius, SIZE_ON_BUILDING * USUAL_RADIUS, 0.01);
}

constexpr int UNKNOWN_TREE = 12;  // there are only the types 0 to 9

// Tree 1 of this planet is of type 0 and has 910 triangles.
TEST_F(vegetation, a_tree_of_an_unknown_type_grows_like_type_0) {
    ve_create_planet_tree(STAR, PLANET, 1, design);
    constexpr float SIZE = 5;
    design.param.tree_type = UNKNOWN_TREE;
    design.param.size = SIZE;
    ve_create_tree(design, VE_KEEP, 0, 0, 0, 1);  // grows the tree from the parameters in `design`
    EXPECT_EQ(design.param.tree_type, UNKNOWN_TREE);
    constexpr int VERTICES = 3 * 910;
    EXPECT_EQ(design.lods[0].d3d_vertices, VERTICES);
    EXPECT_FLOAT_EQ(sp_find_model(design.lods[0].poly_index)->radius, 10 * SIZE) << "as for any tree";
    EXPECT_THAT(ve_tree_report, testing::HasSubstr("Number of D3D Vertices  : 2730 ( Ext. "));
}

TEST_F(vegetation, a_tree_with_random_parameters_never_has_an_unknown_type) {
    ve_create_planet_tree(STAR, PLANET, 1, design);
    design.param.tree_type = UNKNOWN_TREE;
    ve_create_tree(design, VE_RANDOMISE, 0, 0, 0, 1);
    EXPECT_EQ(design.param.tree_type, 0);
}

// Models are kept in pools, one for each size of models. Fills the pool of the smallest models, in which the
// coarsest detail level of a tree (level 3) would have its place.
TEST_F(vegetation, a_detail_level_without_room_in_the_pool_has_no_model) {
    for (int i = 0; i < in_poly_classes[1].records; ++i) in_poly_defs[1][i].vertex_count = 1;
    ve_create_planet_tree(STAR, PLANET, 1, design);
    EXPECT_NE(design.lods[0].poly_index, INT_NO_MODEL);
    EXPECT_EQ(design.lods[3].poly_index, INT_NO_MODEL);
}

TEST_F(vegetation, the_bark_texture_repeats_along_a_long_branch) {
    static VET_part_model branch;
    for (const auto& [length, top_v] : {std::pair{2.0f, 98}, {4.0f, 198}, {9.0f, 198}}) {
        EXPECT_EQ(ve_distort_cyl(ve_cyl_models[0], branch, 1, 1, length, 3), 9);
        EXPECT_EQ(branch.faces[0].texels[2].v, top_v);
        EXPECT_EQ(branch.faces[0].texels[0].u, 150 + ve_cyl_models[0].faces[0].texels[0].u);
    }
}

// First a tree's model grows beyond the 13,000 vertices that a model can have: each cylinder adds 18. Then
// tries bad files for the parts of trees: cylinder8.txt is missing, or has more than 100 vertices.
TEST_F(vegetation, a_full_model_and_a_wrong_part_end_the_program) {
    SDT_work_poly& work = sd_work_poly;
    sd_empty_work_poly(work, "FULL");
    work.vertex_count = 12'970;
    ve_add_poly_def(ve_cyl_models[0], work);
    EXPECT_EXIT(ve_add_poly_def(ve_cyl_models[0], work), testing::ExitedWithCode(1), "Overflow V:12988 F:8");

    const Own_folder folder;
    EXPECT_EXIT(ve_load_part_models(), testing::ExitedWithCode(1), "cylinder8.txt");
    std::string text = "large\n101 1 0 1.0\n";
    for (int i = 0; i < 101; ++i) text += "0 0 0\n";
    write_text("objects/cylinder8.txt", text + "1 0 0 0 0 0 0 0 3 0 1 2\n");
    EXPECT_EXIT(ve_load_part_models(), testing::ExitedWithCode(1), "cylinder8.txt is too large");
}
