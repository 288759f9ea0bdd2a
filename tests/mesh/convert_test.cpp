// Converting working models into models that can be drawn: seams in textures, back faces, full lists.
#include "mesh/convert.h"

#include <cstring>
#include <memory>
#include <utility>

#include "base/memory.h"
#include "device/picture/bmp.h"
#include "device/picture/d3d_lib.h"
#include "mesh/model_file.h"
#include "support/solid.h"

struct convert : testing::Test {
    SDT_work_poly& work = sd_work_poly;
    void SetUp() override {
        in_create_poly_defs();
        in_free_poly_defs();
    }
};

TEST_F(convert, a_vertex_is_split_if_its_faces_need_different_texture_coordinates) {
    make_cube(work);
    for (int i = 0; i < 6; ++i) {
        const uint16_t u = uint16_t(i * 10);
        const SDT_texel corners[4] = {{u, 0}, {uint16_t(u + 9), 0}, {uint16_t(u + 9), 9}, {u, 9}};
        std::copy_n(corners, 4, work.faces[i].texels);
    }
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.vertex_count, 24);
    EXPECT_TRUE(faces_outwards(work.vertices, work.faces, work.face_count));
    SDT_texel texels[24];
    std::fill_n(texels, 24, SDT_texel{999, 999});
    for (int i = 0; i < 6; ++i)
        for (int k = 0; k < 4; ++k) {
            SDT_texel &t = texels[work.faces[i].corners[k]], &own = work.faces[i].texels[k];
            if (t.u == 999) t = own;
            EXPECT_TRUE(t.u == own.u && t.v == own.v);
        }

    make_cube(work);  // all faces have the same texture coordinates, so nothing is split
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.vertex_count, 8);
}

TEST_F(convert, two_sided_faces_get_backs_that_share_their_vertices) {
    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    add_face(work, {0, 1, 2}, {{0, 0}, {9, 0}, {0, 9}});
    work.faces[0].two_sided = 1;
    sd_det_vertex_normals(work);
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.face_count, 2);
    EXPECT_EQ(work.vertex_count, 7);  // three for each side, and one that belongs to no face
    EXPECT_EQ(work.size_count, 7);
    const SDT_face &back = work.faces[0], &front = work.faces[1];
    EXPECT_EQ(front.normal.z, 1);
    EXPECT_EQ(back.normal.z, -1);
    EXPECT_EQ(work.normals[back.corners[0]].z, -1);
    EXPECT_EQ(back.texels[1].v, 9);  // the texture coordinates are in the reverse order, like the corners
    MTT_vector normal;
    mt_det_triangle_normal(work.vertices[back.corners[0]], work.vertices[back.corners[1]],
                           work.vertices[back.corners[2]], normal);
    EXPECT_EQ(normal.z, -1);

    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    add_face(work, {0, 1, 2});
    add_face(work, {1, 3, 2});
    work.faces[0].two_sided = work.faces[1].two_sided = 1;
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.vertex_count, 8);
}

TEST_F(convert, conversions_with_and_without_indices_give_the_same_triangles) {
    make_cube(work);
    work.faces[1].two_sided = 1;
    bm_textures[200].width = 11;
    bm_textures[200].height = 1;  // coordinates are divided by height - 1, but never by 0
    for (int i = 0; i < 6; ++i)
        for (int k = 0; k < 4; ++k) work.faces[i].texels[k] = {5, 1};
    for (int i = 1; i < 6; ++i) work.faces[i].texture_a = 200;
    uint8_t size_class;
    INT_d3d_poly_def *indexed, *plain;
    ASSERT_EQ(sp_find_free_poly_def(100, indexed, size_class), 0);
    ASSERT_EQ(in_convert_d3d_def(work, *indexed), 0);
    ASSERT_EQ(sp_find_free_poly_def(100, plain, size_class), 0);
    ASSERT_EQ(in_convert_d3d_poly_def(work, *plain), 0);
    EXPECT_EQ(indexed->vertex_count, 8 + 6);
    EXPECT_EQ(indexed->index_count, 7 * 6);
    EXPECT_EQ(indexed->texture, 200);
    EXPECT_EQ(plain->vertex_count, 7 * 6);
    EXPECT_EQ(plain->index_count, 0);
    EXPECT_EQ(plain->face_count, 14);
    EXPECT_FLOAT_EQ(plain->vertices[0].u, 5 / 255.0f);
    EXPECT_FLOAT_EQ(plain->vertices[6].u, 0.5f);
    EXPECT_FLOAT_EQ(plain->vertices[6].v, 1);
    for (int i = 0; i < 7 * 6; ++i) {
        const D3DT_vertex &a = indexed->vertices[indexed->indices[i]], &b = plain->vertices[i];
        EXPECT_TRUE(a.x == b.x && a.y == b.y && a.z == b.z && a.nx == b.nx && a.ny == b.ny && a.nz == b.nz)
            << i;
    }
}

TEST_F(convert, a_model_that_has_too_little_room_is_refused_and_stays_unchanged) {
    // 12,000 triangles around 3 vertices: as two-sided faces they would be 24,000.
    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
    while (work.face_count < SD_MAX_WORK_FACES) add_face(work, {0, 1, 2});
    work.faces[7].two_sided = 1;
    const auto before = std::make_unique<SDT_work_poly>(work);
    uint16_t slot = INT_NO_MODEL;
    sd_prepare_d3d_structure(slot, work);
    EXPECT_EQ(slot, INT_NO_MODEL);
    EXPECT_EQ(memcmp(before.get(), &work, sizeof work), 0);

    // Two faces that disagree at three corners, where there is room for two more vertices.
    work.vertex_count = SD_MAX_WORK_VERTICES - 2;
    work.face_count = 2;
    work.faces[1].texels[0] = work.faces[1].texels[1] = work.faces[1].texels[2] = {9, 9};
    *before = work;
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 1);
    EXPECT_EQ(memcmp(before.get(), &work, sizeof work), 0);

    SDT_poly_def& part = sd_part_poly_def;
    part.vertex_count = 3;
    part.face_count = 1;
    EXPECT_EQ(sd_add_poly_def_to_work_poly(part, work), 1);
    EXPECT_EQ(memcmp(before.get(), &work, sizeof work), 0);
}

// A part has room for 300 vertices, of which the last one is never used.
TEST_F(convert, parts_are_not_merged_if_they_would_have_300_vertices) {
    SDT_poly_def part = {}, whole = {};
    part.vertex_count = 150;
    sd_merge_poly_defs(whole, part);
    EXPECT_EQ(whole.vertex_count, 150);
    sd_merge_poly_defs(whole, part);
    EXPECT_EQ(whole.vertex_count, 150);
}

// in_convert_d3d_lpoly_def makes a list of triangles in which x and z of all normals are 0.
TEST_F(convert, one_conversion_keeps_only_the_y_of_the_normals) {
    make_cube(work);
    work.faces[0].two_sided = 1;
    INT_d3d_poly_def& p = in_poly_defs[1][0];
    p.own_buffers = 1;
    ASSERT_EQ(in_convert_d3d_lpoly_def(work, p), 0);
    EXPECT_EQ(p.vertex_count, 42);
    EXPECT_FALSE(p.own_buffers);
    for (int i = 0; i < p.vertex_count; ++i) {
        const D3DT_vertex& v = p.vertices[i];
        const bool back = i < 12 && i / 3 % 2;  // the two-sided face comes first: front and back in turn
        EXPECT_TRUE(v.nx == 0 && v.nz == 0);
        EXPECT_NEAR(v.ny, (back ? -v.y : v.y) / sqrt(3), 1e-5) << i;
    }
}

TEST_F(convert, a_model_file_replaces_the_model_in_its_row_of_the_poly_table) {
    d3d_no_window = true;
    for (int again = 0; again < 2; ++again) in_create_d3d_polygon_file("objects/ship_wing7.txt", 7);
    EXPECT_EQ(in_poly_table[7].size_class, 1);
    EXPECT_EQ(sp_find_model(7)->vertex_count, 36);
    EXPECT_EQ(sp_find_model(7)->index_count, 0);
    int taken = 0;  // counts the records in use, and marks all as used
    for (int i = 0; i < in_poly_classes[1].records; ++i)
        taken += std::exchange(in_poly_defs[1][i].vertex_count, 1) != 0;
    EXPECT_EQ(taken, 1);
    EXPECT_EXIT(in_create_d3d_polygon_file("objects/ship_wing7.txt", 8), testing::ExitedWithCode(1),
                "Unable to find Free Poly Def");
}
