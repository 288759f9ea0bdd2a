// The pools of finished models. There is a pool of records for each size class, and the Poly Table, whose
// rows point to the records.
#include "mesh/poly_def.h"

#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"
#include "support/solid.h"

struct poly_def : testing::Test {
    void SetUp() override {
        mt_init_tables();
        in_create_poly_defs();
        in_free_poly_defs();
    }
    int records_in_use() {
        int count = 0;
        for (int c = 1; c <= INT_CLASSES; ++c)
            for (int i = 0; i < in_poly_classes[c].records; ++i)
                count += in_poly_defs[c][i].vertex_count != 0;
        return count;
    }
};

// The records for models are in eight pools, one for each size class. If the pool of a model's class is full,
// the model gets no record, even if the pools for larger models have room.
TEST_F(poly_def, the_size_of_a_model_decides_its_class_even_if_that_class_is_full) {
    const struct {
        uint32_t size;   // number of vertices
        int size_class;  // 0: the model is too large for all classes
    } cases[] = {{0, 1}, {150, 1}, {151, 2}, {580, 3}, {13'000, 8}, {13'001, 0}};
    for (const auto& c : cases) {
        INT_d3d_poly_def* record;
        uint8_t size_class = 0;
        // returns 1 if there is no record for the model, otherwise 0
        EXPECT_EQ(sp_find_free_poly_def(c.size, record, size_class), c.size_class == 0) << c.size;
        EXPECT_EQ(size_class, c.size_class) << c.size;
        EXPECT_EQ(record != nullptr, c.size_class != 0) << c.size;
    }
    // Fill the pool of class 1, for models with up to 150 vertices.
    INT_d3d_poly_def* record;
    uint8_t size_class = 0;
    for (int i = 0; i < in_poly_classes[1].records; ++i) {
        ASSERT_EQ(sp_find_free_poly_def(100, record, size_class), 0);
        record->vertex_count = 3;  // the record counts as free until it has vertices
    }
    EXPECT_EQ(sp_find_free_poly_def(100, record, size_class), 1);
    EXPECT_EQ(record, nullptr);
    EXPECT_EQ(size_class, 1);
    EXPECT_EQ(sp_find_free_poly_def(200, record, size_class), 0);
}

TEST_F(poly_def, rows_are_used_from_the_end_and_the_first_51_never) {
    static INT_d3d_poly_def any;  // a row that points to a record counts as used
    for (int row = 2'999; row > 50; --row) {
        ASSERT_EQ(sp_find_free_poly_def_table(), row);
        in_poly_table[row].poly_def = &any;
    }
    EXPECT_EQ(sp_find_free_poly_def_table(), INT_NO_MODEL);
}

// Builds a model 1,000 times. sd_prepare_d3d_structure must free the record of the previous version each
// time: otherwise there would soon be no free record for other models.
TEST_F(poly_def, building_a_model_again_uses_the_same_record) {
    make_cube(sd_work_poly);
    uint16_t row = INT_NO_MODEL;  // the model's row in the Poly Table
    for (int i = 0; i < 1'000; ++i) {
        sd_prepare_d3d_structure(row, sd_work_poly);
        ASSERT_EQ(row, INT_POLY_TABLE_ROWS - 1) << "the last row is used first";
    }
    EXPECT_EQ(records_in_use(), 1);
    sp_release_model(row);
    EXPECT_EQ(row, INT_NO_MODEL);
    EXPECT_EQ(records_in_use(), 0);
}

// There are records of eight size classes. The 122 vertices of this sphere would fit into a record of class
// 1, but the indices of its 240 triangles need class 2.
TEST_F(poly_def, a_model_gets_a_record_with_room_for_its_indices) {
    sdpg_create_base_sphere(sd_work_poly, 20, true);
    sdpg_subdivide_sphere(sd_work_poly);
    sd_work_poly.size_count = sd_work_poly.vertex_count;  // asks for no more room than the vertices need
    uint16_t row = INT_NO_MODEL;
    sd_create_d3d_structure(row, sd_work_poly);
    ASSERT_NE(row, INT_NO_MODEL);
    EXPECT_EQ(in_poly_table[row].size_class, 2);
    EXPECT_EQ(sp_find_model(row)->index_count, 240 * 3);
}

TEST_F(poly_def, a_model_with_too_many_indices_for_any_record_only_frees_the_old_model) {
    make_cube(sd_work_poly);
    uint16_t row = INT_NO_MODEL;
    sd_create_d3d_structure(row, sd_work_poly);
    ASSERT_EQ(records_in_use(), 1);
    while (sd_work_poly.face_count < 7'500) add_face(sd_work_poly, {0, 1, 2, 3});  // six indices each
    sd_create_d3d_structure(row, sd_work_poly);
    EXPECT_EQ(row, INT_NO_MODEL);
    EXPECT_EQ(records_in_use(), 0);
}

TEST_F(poly_def, bounding_spheres_cover_every_vertex) {
    sdpg_create_base_sphere(sd_work_poly, 20, true);
    for (int i = 0; i < sd_work_poly.vertex_count; ++i) sd_work_poly.vertices[i].z *= 10;  // long and thin
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, sd_work_poly);
    INT_d3d_poly_def& model = *sp_find_model(row);
    for (int maximum : {0, 1, 2, 4, 20, 500}) {
        sd_create_bounding_spheres(row, maximum);
        if (maximum < 2) {
            EXPECT_EQ(model.sphere_count, 0);
            continue;
        }
        EXPECT_GE(model.sphere_count, 2);
        EXPECT_LE(model.sphere_count, std::min(maximum, 100));
        for (int i = 0; i < model.vertex_count; ++i) {
            bool covered = false;
            for (int s = 0; s < model.sphere_count; ++s) {
                EXPECT_EQ(model.spheres[s].radius, model.spheres[0].radius);
                const D3DT_vertex &a = model.vertices[i], &b = model.vertices[model.spheres[s].vertex];
                const MTT_vector distance = {a.x - b.x, a.y - b.y, a.z - b.z};
                covered = covered || mt_vector_length(distance) <= model.spheres[s].radius * 1.0001f;
            }
            EXPECT_TRUE(covered) << maximum << " spheres, vertex " << i;
        }
    }
    // The game begins with spheres whose radius is a third of the longest edge, and doubles the radius until
    // the spheres cover all vertices. That must also end if the longest edge has a length of 0.
    for (int i = 0; i < model.vertex_count; ++i) model.vertices[i] = {};
    sd_create_bounding_spheres(row, 4);
    model.vertices[0].x = 5;  // away from the others, but no edge leads there
    model.index_count = 3;
    model.indices[0] = model.indices[1] = model.indices[2] = 1;
    sd_create_bounding_spheres(row, 2);
    EXPECT_GE(model.spheres[0].radius, 5);
}

// The game covers a model with spheres, and first tries a radius of 0.33 times the longest edge. Here the
// model is a triangle whose longest edge is 100 long, and spheres with a radius of 33 are enough. The
// longest edge must be found wherever it is in the list of corners.
TEST_F(poly_def, bounding_spheres_find_the_longest_edge_wherever_it_is) {
    make_cube(sd_work_poly);  // any model: its vertices are replaced below
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, sd_work_poly);
    INT_d3d_poly_def& model = *sp_find_model(row);
    for (int i = 0; i < model.vertex_count; ++i) model.vertices[i] = {};
    // The three corners lie on a line: at x = 0, 50 and -50.
    model.vertices[1].x = 50;
    model.vertices[2].x = -50;
    model.index_count = 3;
    for (int first = 0; first < 3; ++first) {
        for (int i = 0; i < 3; ++i) model.indices[i] = uint16_t((first + i) % 3);
        sd_create_bounding_spheres(row, 8);  // at most 8 spheres
        EXPECT_FLOAT_EQ(model.spheres[0].radius, 33) << first;
    }
}
