// Converting working models (models that are being built) into models that can be drawn: seams in textures,
// the backs of faces, and models for which there is no room.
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

// Each side of a cube shows a square of its own from the texture. So the three sides that meet at a corner of
// the cube can't share a vertex there.
TEST_F(convert, a_vertex_is_split_if_its_faces_need_different_texture_coordinates) {
    make_cube(work);
    for (int i = 0; i < 6; ++i) {
        const uint16_t left = uint16_t(i * 10), right = uint16_t(left + 9);
        const SDT_texel corners[4] = {{left, 0}, {right, 0}, {right, 9}, {left, 9}};
        std::copy_n(corners, 4, work.faces[i].texels);
    }
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.vertex_count, 24);
    EXPECT_TRUE(faces_outwards(work.vertices, work.faces, work.face_count));
    // All corners at a vertex must have the same texture coordinates.
    constexpr uint16_t UNKNOWN = 999;
    SDT_texel vertex_texels[24];
    std::fill_n(vertex_texels, 24, SDT_texel{UNKNOWN, UNKNOWN});
    for (int i = 0; i < 6; ++i)
        for (int k = 0; k < 4; ++k) {
            const SDT_texel& corner = work.faces[i].texels[k];
            SDT_texel& vertex = vertex_texels[work.faces[i].corners[k]];
            if (vertex.u == UNKNOWN) vertex = corner;
            EXPECT_TRUE(vertex.u == corner.u && vertex.v == corner.v);
        }

    make_cube(work);  // all faces have the same texture coordinates, so no vertex is split
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.vertex_count, 8);
}

// A two-sided face gets a back: a second face that looks the other way. In the list of faces, the back
// replaces the original face, and the original face (the front) moves to the end.
TEST_F(convert, a_two_sided_face_gets_a_back_with_vertices_of_its_own) {
    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    add_face(work, {0, 1, 2}, {{0, 0}, {9, 0}, {0, 9}});
    work.faces[0].two_sided = 1;
    sd_det_vertex_normals(work);
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.face_count, 2);
    // The front and the back have three vertices each. The seventh belongs to no face.
    EXPECT_EQ(work.vertex_count, 7);
    EXPECT_EQ(work.size_count, 7);  // the number of vertices for which the finished model needs room
    const SDT_face &back = work.faces[0], &front = work.faces[1];
    EXPECT_EQ(front.normal.z, 1);
    EXPECT_EQ(back.normal.z, -1);
    EXPECT_EQ(work.normals[back.corners[0]].z, -1);
    EXPECT_EQ(back.texels[1].v, 9) << "the corners 1 and 2 have changed places";
    MTT_vector normal;
    mt_det_triangle_normal(work.vertices[back.corners[0]], work.vertices[back.corners[1]],
                           work.vertices[back.corners[2]], normal);
    EXPECT_EQ(normal.z, -1);
}

TEST_F(convert, the_backs_of_faces_with_a_common_edge_share_their_vertices) {
    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    add_face(work, {0, 1, 2});
    add_face(work, {1, 3, 2});
    work.faces[0].two_sided = work.faces[1].two_sided = 1;
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 0);
    EXPECT_EQ(work.vertex_count, 4 + 4) << "the fronts share four vertices, and so do the backs";
}

constexpr int TEXTURE = 200;  // slot in bm_textures

// Makes a cube whose second side is two-sided. The first side has no texture, the others have a texture of
// 11 x 1 pixels.
static void make_textured_cube(SDT_work_poly& work) {
    make_cube(work);
    work.faces[1].two_sided = 1;
    bm_textures[TEXTURE].width = 11;
    bm_textures[TEXTURE].height = 1;  // height - 1 is 0 now: the game must not divide v by it
    for (int i = 0; i < 6; ++i)
        for (int k = 0; k < 4; ++k) work.faces[i].texels[k] = {5, 1};
    for (int i = 1; i < 6; ++i) work.faces[i].texture_a = TEXTURE;
}

// Converts a model with this function of the game, and returns the result, or null if that fails.
static INT_d3d_poly_def* convert_with(int (*function)(const SDT_work_poly&, INT_d3d_poly_def&),
                                      const SDT_work_poly& work) {
    constexpr int ROOM = 100;  // vertices
    uint8_t size_class;
    INT_d3d_poly_def* model;
    if (sp_find_free_poly_def(ROOM, model, size_class) != 0) return nullptr;
    return function(work, *model) == 0 ? model : nullptr;
}

// Converts a cube in two ways: into a model with indices, and into a plain list of triangles. One side of the
// cube has no texture, another can be seen from both sides.
TEST_F(convert, conversions_with_and_without_indices_give_the_same_triangles) {
    constexpr int SIDES = 6 + 1;     // the cube's faces, and the back of the two-sided face
    constexpr int QUAD_CORNERS = 6;  // a side has four corners, but is drawn as two triangles
    make_textured_cube(work);
    const INT_d3d_poly_def* indexed = convert_with(in_convert_d3d_def, work);
    const INT_d3d_poly_def* plain = convert_with(in_convert_d3d_poly_def, work);
    ASSERT_TRUE(indexed && plain);
    EXPECT_EQ(indexed->vertex_count, 8 + QUAD_CORNERS)
        << "the sides share the cube's eight corners, but the back has three vertices for each triangle";
    EXPECT_EQ(indexed->index_count, SIDES * QUAD_CORNERS);
    EXPECT_EQ(indexed->texture, TEXTURE);
    EXPECT_EQ(plain->vertex_count, SIDES * QUAD_CORNERS);
    EXPECT_EQ(plain->index_count, 0);
    EXPECT_EQ(plain->face_count, 2 * SIDES);
    // All corners of the cube's sides have u = 5, in pixels. In a finished model, u is 0 at the texture's
    // first pixel and 1 at its last. The first side has no texture, and is treated as if it had one of 256
    // pixels.
    constexpr float LAST_OF_11 = 10, LAST_OF_256 = 255;
    EXPECT_FLOAT_EQ(plain->vertices[0].u, 5 / LAST_OF_256);
    EXPECT_FLOAT_EQ(plain->vertices[QUAD_CORNERS].u, 5 / LAST_OF_11);
    EXPECT_FLOAT_EQ(plain->vertices[QUAD_CORNERS].v, 1);
    for (int i = 0; i < SIDES * QUAD_CORNERS; ++i) {
        const D3DT_vertex &a = indexed->vertices[indexed->indices[i]], &b = plain->vertices[i];
        EXPECT_TRUE(a.x == b.x && a.y == b.y && a.z == b.z && a.nx == b.nx && a.ny == b.ny && a.nz == b.nz)
            << i;
    }
}

TEST_F(convert, a_model_that_has_too_little_room_is_refused_and_stays_unchanged) {
    // The model has as many faces as possible, so there is no room for the back of the two-sided face.
    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
    while (work.face_count < SD_MAX_WORK_FACES) add_face(work, {0, 1, 2});
    work.faces[7].two_sided = 1;
    const auto before = std::make_unique<SDT_work_poly>(work);
    uint16_t slot = INT_NO_MODEL;
    sd_prepare_d3d_structure(slot, work);
    EXPECT_EQ(slot, INT_NO_MODEL);
    EXPECT_EQ(memcmp(before.get(), &work, sizeof work), 0);

    // Two faces share three vertices but have different texture coordinates there. So three more vertices are
    // needed, and there is room for two.
    work.vertex_count = SD_MAX_WORK_VERTICES - 2;
    work.face_count = 2;
    work.faces[1].texels[0] = work.faces[1].texels[1] = work.faces[1].texels[2] = {9, 9};
    *before = work;
    EXPECT_EQ(sdpg_prepare_d3d_poly(work), 1);
    EXPECT_EQ(memcmp(before.get(), &work, sizeof work), 0);

    // The model still has room for two vertices, so a part with three vertices doesn't fit.
    SDT_poly_def& part = sd_part_poly_def;
    part.vertex_count = 3;
    part.face_count = 1;
    EXPECT_EQ(sd_add_poly_def_to_work_poly(part, work), 1);
    EXPECT_EQ(memcmp(before.get(), &work, sizeof work), 0);
}

// A part (a small piece of a model) has room for 300 vertices, but the game never uses the last place.
TEST_F(convert, parts_are_not_merged_if_they_would_have_300_vertices) {
    SDT_poly_def part = {}, whole = {};
    part.vertex_count = 150;
    sd_merge_poly_defs(whole, part);
    EXPECT_EQ(whole.vertex_count, 150);
    sd_merge_poly_defs(whole, part);
    EXPECT_EQ(whole.vertex_count, 150);
}

// in_convert_d3d_lpoly_def makes a list of triangles, and sets x and z of all normals to 0.
TEST_F(convert, one_conversion_keeps_only_the_y_of_the_normals) {
    make_cube(work);
    work.faces[0].two_sided = 1;
    INT_d3d_poly_def& model = in_poly_defs[1][0];
    model.own_buffers = 1;
    ASSERT_EQ(in_convert_d3d_lpoly_def(work, model), 0);
    EXPECT_EQ(model.vertex_count, 7 * 6) << "six sides and the back of one, each drawn as two triangles";
    EXPECT_FALSE(model.own_buffers) << "the buffers of the graphics device don't have this model";
    for (int i = 0; i < model.vertex_count; ++i) {
        const D3DT_vertex& v = model.vertices[i];
        // The two-sided face is drawn as four triangles: front, back, front, back.
        const int triangle = i / 3;
        const bool back = triangle == 1 || triangle == 3;
        EXPECT_TRUE(v.nx == 0 && v.nz == 0);
        // The normal of a cube's corner points away from the cube's middle, equally far along x, y and z.
        EXPECT_NEAR(v.ny, (back ? -v.y : v.y) / sqrt(3), 1e-5) << i;
    }
}

// Reads a file twice into the same row of the Poly Table. The second time must free the first model.
TEST_F(convert, a_model_file_replaces_the_model_in_its_row_of_the_poly_table) {
    constexpr uint16_t ROW = 7;
    d3d_no_window = true;
    for (int again = 0; again < 2; ++again) in_create_d3d_polygon_file("objects/ship_wing7.txt", ROW);
    EXPECT_EQ(in_poly_table[ROW].size_class, 1);
    EXPECT_EQ(sp_find_model(ROW)->vertex_count, 36);
    EXPECT_EQ(sp_find_model(ROW)->index_count, 0);
    // Count the records in use, and mark all others as used: then there is no room for another model.
    int used = 0;
    for (int i = 0; i < in_poly_classes[1].records; ++i)
        used += std::exchange(in_poly_defs[1][i].vertex_count, 1) != 0;
    EXPECT_EQ(used, 1);
    EXPECT_EXIT(in_create_d3d_polygon_file("objects/ship_wing7.txt", ROW + 1), testing::ExitedWithCode(1),
                "Unable to find Free Poly Def");
}
