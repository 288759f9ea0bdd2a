// Divided faces, banded bodies and ground that is grown by levels.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <span>
#include <vector>

#include "planets/older/banded_bodies.h"
#include "planets/older/divide_faces.h"
#include "planets/older/ground_levels.h"
#include "planets/planet_local.h"
#include "scenes/older.h"
#include "support/bodies.h"

struct older_meshes : testing::Test {
    static void SetUpTestSuite() { start_bodies(); }
    SDT_work_poly& mesh = *pl_temp_planet_mesh;
    std::vector<uint8_t> marks = std::vector<uint8_t>(SD_MAX_WORK_FACES);
    std::vector<uint8_t> levels = std::vector<uint8_t>(SD_MAX_WORK_VERTICES);

    std::span<SDT_face> faces() { return {mesh.faces, size_t(mesh.face_count)}; }
    bool is_closed() {  // each edge is passed once in either direction
        std::map<std::pair<uint32_t, uint32_t>, int> passes;
        for (const SDT_face& f : faces())
            for (int k = 0; k < 3; ++k) ++passes[{f.corners[k], f.corners[(k + 1) % 3]}];
        return std::ranges::all_of(passes, [&](const auto& edge) {
            return edge.second == 1 && passes.contains({edge.first.second, edge.first.first});
        });
    }
};

TEST_F(older_meshes, dividing_marked_faces_leaves_no_cracks) {
    const struct { int tried, marked, vertices, faces; } cases[] = {{1, 1, 35, 66}, {60, 11, 65, 126}};
    for (const auto& c : cases) {
        mesh = *pl_tiny_planet_mesh;
        std::ranges::fill(marks, PL_UNMARKED);
        for (int face = 0; face < c.tried; ++face) pl_mark_face_for_divide(mesh, face, marks.data());
        EXPECT_EQ(std::ranges::count(marks, PL_TO_DIVIDE), c.marked);
        EXPECT_EQ(pl_fractal_divide_marked_faces(mesh, marks.data()), 0);
        EXPECT_EQ(std::pair(mesh.vertex_count, mesh.face_count), std::pair(c.vertices, c.faces));
        EXPECT_TRUE(is_closed());
    }
}

TEST_F(older_meshes, each_sphere_has_its_own_table_of_neighbours) {
    for (const SDT_work_poly* sphere :
         {pl_tiny_planet_mesh, pl_small_planet_mesh, pl_medium_planet_mesh, pl_large_planet_mesh}) {
        SCOPED_TRACE(sphere->name);
        const SDT_face_neighbours* table = pl_det_sphere_neighbours(*sphere);
        for (int face = 0; face < sphere->face_count; face += 1 + sphere->face_count / 100) {
            std::map<uint32_t, uint32_t> listed, shared;  // corners in common, by face
            for (int i = 0; i < table[face].count; ++i) listed[table[face].faces[i]] = table[face].shared[i];
            for (int other = 0; other < sphere->face_count; ++other)
                for (const uint32_t corner : std::span(sphere->faces[other].corners, 3))
                    if (other != face &&
                        std::count(sphere->faces[face].corners, sphere->faces[face].corners + 3, corner))
                        ++shared[uint32_t(other)];
            ASSERT_EQ(listed, shared) << face;
        }
        EXPECT_EQ(pl_det_sphere_neighbours(*sphere), table) << "it is made once";
    }
}

TEST_F(older_meshes, a_full_mesh_refuses_and_an_open_edge_is_passed_over) {
    uint32_t middles[3];
    mesh = *pl_tiny_planet_mesh;
    mesh.face_count = 11'997;
    EXPECT_EQ(pl_fractal_divide_face(mesh, 0, middles), 1);
    mesh.face_count = 11'996;
    EXPECT_EQ(pl_fractal_divide_face(mesh, 0, middles), 0);
    EXPECT_EQ(mesh.face_count, 11'999);

    mesh.face_count = 1;
    ASSERT_EQ(pl_mark_face_for_divide(mesh, 0, marks.data()), 0);
    mesh.face_count = 11'994;
    EXPECT_EQ(pl_fractal_divide_marked_faces(mesh, marks.data()), 1);
    mesh.face_count = 1;
    EXPECT_EQ(pl_fractal_divide_marked_faces(mesh, marks.data()), 0);
    EXPECT_EQ(mesh.face_count, 4);
}

TEST_F(older_meshes, neighbours_are_named_once) {
    std::vector<uint32_t> values = {5, 7, 5, 5, 9};
    pl_remove_duplicates(values);
    std::ranges::sort(values);
    EXPECT_EQ(values, (std::vector<uint32_t>{5, 7, 9}));
}

TEST_F(older_meshes, giants_get_rings_and_suns_their_columns) {
    PLT_planet& giant = scene_start_older_body(0);
    giant.ring = 1;
    plgs_create_gas_planet_bands(giant, mesh, 1);
    EXPECT_EQ(mesh.vertex_count - pl_medium_planet_mesh->vertex_count, 180);
    EXPECT_EQ(mesh.face_count - pl_medium_planet_mesh->face_count, 90);
    for (const auto& [type, column] : {std::pair{20, 1}, {26, 151}}) {
        plgs_create_sun_bands(scene_start_older_body(type), mesh, 1);
        EXPECT_EQ(mesh.faces[0].texels[0].u, column);
    }
}

TEST_F(older_meshes, banded_air_keeps_only_its_bands) {
    ASSERT_EQ(plat_create_planet_atmos_bands(scene_start_older_body(PL_LIFE), 2), 0);
    std::set<uint32_t> used;
    for (const SDT_face& f : faces()) {
        used.insert(f.corners, f.corners + 3);
        ASSERT_TRUE(std::any_of(f.texels, f.texels + 3, [](SDT_texel t) { return t.v != PL_NO_BAND; }));
    }
    EXPECT_GT(mesh.face_count, 0);
    EXPECT_EQ(std::ssize(used), mesh.vertex_count);
}

TEST_F(older_meshes, a_spread_level_has_no_steps_beside_it) {
    mesh = *pl_medium_planet_mesh;
    for (size_t i = 0; i < size_t(mesh.vertex_count); i += 37) levels[i] = 6;
    const std::vector<uint8_t> before = levels;
    plsl_spread_terrain_level(6, false, levels.data(), mesh);
    for (const SDT_face& f : faces()) {
        if (std::none_of(f.corners, f.corners + 3, [&](uint32_t c) { return before[c] == 6; })) continue;
        for (int k = 0; k < 3; ++k) ASSERT_GE(levels[f.corners[k]], 5);
    }
}

TEST_F(older_meshes, a_crater_lowers_nothing_and_stays_under_its_cap) {
    mesh = *pl_medium_planet_mesh;
    std::ranges::fill(levels, 2);
    pl_create_crater(levels.data(), mesh, 0, 5, 10);
    EXPECT_EQ(std::ranges::min(levels), 2);
    EXPECT_EQ(std::ranges::max(levels), 4);
}

TEST_F(older_meshes, cliffs_close_their_gaps_and_stop_before_the_mesh_is_full) {
    scene_grow_level_world(4, levels.data());
    plsl_create_cliffs(levels.data(), mesh);
    EXPECT_GT(mesh.face_count, pl_large_planet_mesh->face_count);
    EXPECT_TRUE(is_closed());

    scene_grow_level_world(4, levels.data());
    mesh.vertex_count = SD_MAX_WORK_VERTICES - 12;
    plsl_create_cliffs(levels.data(), mesh);
    EXPECT_EQ(mesh.vertex_count, SD_MAX_WORK_VERTICES - 10);
}
