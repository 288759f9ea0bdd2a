// Splitting the triangles of the ground into finer ones.
#include "surface/fractal_subdivide.h"

#include <gtest/gtest.h>

#include <memory>

#include "surface/fractal.h"

// Splits the two triangles of a square into eight. Each new vertex lies in the middle of an edge, but is
// moved up or down by a distance that depends only on random seeds.
TEST(fractal_subdivide, two_triangles_share_the_new_vertex_on_their_common_edge) {
    const auto mesh = std::make_unique<FRT_fractal_poly>();
    const auto db = std::make_unique<FRT_fractal_db>();
    constexpr float AMPLITUDE = 400;  // how far the new vertices can be moved
    constexpr int TILE_SIZE = 64;     // width and height of the texture on each face, in texels
    const MTT_vector square[] = {{0, 0, 0}, {8, 0, 0}, {8, 8, 0}, {0, 8, 0}};
    mesh->vertex_count = 4;
    for (int i = 0; i < 4; ++i) {
        mesh->positions[i] = square[i];
        mesh->directions[i] = {0, 0, 1};  // up
        db->seed[i] = uint32_t(20 * i);
    }
    mesh->face_count = 2;  // the triangles 0, 1, 2 and 0, 2, 3
    for (int f = 0; f < 2; ++f)
        for (int k = 1; k < 3; ++k) mesh->faces[f].vertices[k] = f + k;
    frts_clear_midpoints(*db);
    fr_planet_salt = 13;

    ASSERT_EQ(frtssm_cull_fractal_poly_faces(*mesh, *db, 2, AMPLITUDE, TILE_SIZE), 8);
    EXPECT_EQ(mesh->vertex_count, 9);
    const MTT_vector& middle = mesh->positions[6];  // the new vertex on the diagonal
    EXPECT_EQ(middle.x, 4);
    EXPECT_EQ(middle.y, 4);
    EXPECT_NEAR(middle.z, 14.039, 0.001);
    for (int f = 0; f < 8; ++f) {
        const FRT_face& face = mesh->faces[f];
        const MTT_vector &a = mesh->positions[face.vertices[0]], &b = mesh->positions[face.vertices[1]],
                         &c = mesh->positions[face.vertices[2]];
        EXPECT_EQ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x), 16)
            << "an eighth of the square, with its corners in the same order";
        EXPECT_EQ(face.tex[1][0], TILE_SIZE - 1);
    }

    mesh->vertex_count = FR_VERTEX_SPLIT_LIMIT + 1;
    EXPECT_EQ(frtssm_cull_fractal_poly_faces(*mesh, *db, 3, AMPLITUDE, TILE_SIZE), 8)
        << "a mesh without room is left as it is";
}
