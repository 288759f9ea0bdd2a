// Older ways to build planets: dividing faces, colour bands, and ground whose heights are whole numbers
// ("levels"). The game doesn't use them.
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
    // What will happen to each face: with the mark PL_TO_DIVIDE it becomes four faces, with PL_TO_SPLIT two,
    // and with PL_UNMARKED it stays whole.
    std::vector<uint8_t> marks = std::vector<uint8_t>(SD_MAX_WORK_FACES);
    // The height of each vertex, a whole number; 0 is the sea
    std::vector<uint8_t> levels = std::vector<uint8_t>(SD_MAX_WORK_VERTICES);

    std::span<SDT_face> faces() { return {mesh.faces, size_t(mesh.face_count)}; }
    // Returns true if each edge belongs to two faces, which list its two corners in opposite orders.
    bool is_closed() {
        std::map<std::pair<uint32_t, uint32_t>, int> passes;
        for (const SDT_face& f : faces())
            for (int k = 0; k < 3; ++k) ++passes[{f.corners[k], f.corners[(k + 1) % 3]}];
        return std::ranges::all_of(passes, [&](const auto& edge) {
            return edge.second == 1 && passes.contains({edge.first.second, edge.first.first});
        });
    }
};

// A marked face is divided into four faces, and each of its three neighbours into two. So each marked face
// adds three vertices and six faces to the mesh. A face near a marked face can't be marked.
TEST_F(older_meshes, dividing_marked_faces_leaves_no_cracks) {
    const struct {
        int tried, marked;    // how many faces to mark, and how many of them can be marked
        int vertices, faces;  // of the mesh, after dividing
    } cases[] = {{1, 1, 35, 66}, {60, 11, 65, 126}};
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

TEST_F(older_meshes, the_table_of_neighbours_lists_all_faces_that_share_a_corner) {
    for (const SDT_work_poly* sphere :
         {pl_tiny_planet_mesh, pl_small_planet_mesh, pl_medium_planet_mesh, pl_large_planet_mesh}) {
        SCOPED_TRACE(sphere->name);
        const SDT_face_neighbours* table = pl_det_sphere_neighbours(*sphere);
        for (int face = 0; face < sphere->face_count;
             face += 1 + sphere->face_count / 100) {  // checks at most 100 faces, spread over the sphere
            // Number of corners that each neighbour shares with the face: as listed, and as counted here
            std::map<uint32_t, uint32_t> listed, shared;
            for (int i = 0; i < table[face].count; ++i) listed[table[face].faces[i]] = table[face].shared[i];
            for (int other = 0; other < sphere->face_count; ++other)
                for (const uint32_t corner : std::span(sphere->faces[other].corners, 3))
                    if (other != face &&
                        std::count(sphere->faces[face].corners, sphere->faces[face].corners + 3, corner))
                        ++shared[uint32_t(other)];
            ASSERT_EQ(listed, shared) << face;
        }
        EXPECT_EQ(pl_det_sphere_neighbours(*sphere), table) << "the table is computed only once";
    }
}

constexpr int MOST_FACES = 11'999;  // greatest number of faces in a mesh

// pl_fractal_divide_face divides a face into four, which adds three faces. It returns 1 if the mesh has no
// room for them, otherwise 0.
TEST_F(older_meshes, a_face_is_divided_only_if_the_mesh_has_room) {
    uint32_t middles[3];
    mesh = *pl_tiny_planet_mesh;
    mesh.face_count = MOST_FACES - 2;  // as if the mesh had room for only two more
    EXPECT_EQ(pl_fractal_divide_face(mesh, 0, middles), 1);
    mesh.face_count = MOST_FACES - 3;
    EXPECT_EQ(pl_fractal_divide_face(mesh, 0, middles), 0);
    EXPECT_EQ(mesh.face_count, MOST_FACES);
}

// pl_fractal_divide_marked_faces needs room for six more faces, and returns 1 if there is less. The face here
// has no neighbours.
TEST_F(older_meshes, a_marked_face_is_divided_only_if_the_mesh_has_room) {
    mesh = *pl_tiny_planet_mesh;
    mesh.face_count = 1;  // a single face, without neighbours
    ASSERT_EQ(pl_mark_face_for_divide(mesh, 0, marks.data()), 0);
    mesh.face_count = MOST_FACES - 5;  // as if the mesh had room for only five more
    EXPECT_EQ(pl_fractal_divide_marked_faces(mesh, marks.data()), 1);
    mesh.face_count = 1;
    EXPECT_EQ(pl_fractal_divide_marked_faces(mesh, marks.data()), 0);
    EXPECT_EQ(mesh.face_count, 4) << "only the marked face is divided";
}

TEST_F(older_meshes, duplicates_are_removed) {
    std::vector<uint32_t> values = {5, 7, 5, 5, 9};
    pl_remove_duplicates(values);
    std::ranges::sort(values);
    EXPECT_EQ(values, (std::vector<uint32_t>{5, 7, 9}));
}

TEST_F(older_meshes, a_ring_of_90_faces_is_added_to_the_sphere_of_a_gas_giant) {
    PLT_planet& giant = scene_create_plain_body(0);  // type 0 is a gas giant
    giant.ring = 1;
    plgs_create_gas_planet_bands(giant, mesh, 1);  // 1 is the random seed
    EXPECT_EQ(mesh.vertex_count - pl_medium_planet_mesh->vertex_count, 180);
    EXPECT_EQ(mesh.face_count - pl_medium_planet_mesh->face_count, 90);
}

TEST_F(older_meshes, the_type_of_a_sun_decides_from_which_column_of_the_texture_it_takes_its_colour) {
    for (const auto& [type, column] : {std::pair{20, 1}, {26, 151}}) {
        plgs_create_sun_bands(scene_create_plain_body(type), mesh, 1);
        EXPECT_EQ(mesh.faces[0].texels[0].u, column);
    }
}

TEST_F(older_meshes, the_air_consists_only_of_faces_in_a_band) {
    ASSERT_EQ(plat_create_planet_atmos_bands(scene_create_plain_body(PL_LIFE), 2), 0);
    std::set<uint32_t> used;
    for (const SDT_face& f : faces()) {
        used.insert(f.corners, f.corners + 3);
        ASSERT_TRUE(std::any_of(f.texels, f.texels + 3, [](SDT_texel t) { return t.v != PL_NO_BAND; }));
    }
    EXPECT_GT(mesh.face_count, 0);
    EXPECT_EQ(std::ssize(used), mesh.vertex_count);
}

// Gives every 37th vertex the height 6, and all others the height 0. Then plsl_spread_terrain_level must
// raise the vertices beside them to 5 or more.
TEST_F(older_meshes, spreading_a_level_leaves_no_steep_steps_around_it) {
    mesh = *pl_medium_planet_mesh;
    for (size_t i = 0; i < size_t(mesh.vertex_count); i += 37) levels[i] = 6;
    const std::vector<uint8_t> before = levels;
    plsl_spread_terrain_level(6, false, levels.data(), mesh);
    for (const SDT_face& f : faces()) {
        if (std::none_of(f.corners, f.corners + 3, [&](uint32_t c) { return before[c] == 6; })) continue;
        for (int k = 0; k < 3; ++k) ASSERT_GE(levels[f.corners[k]], 5);
    }
}

TEST_F(older_meshes, a_crater_never_lowers_the_ground_and_stays_below_its_limit) {
    mesh = *pl_medium_planet_mesh;
    std::ranges::fill(levels, 2);
    // The wall of the crater consists of RINGS circles of vertices around the face FACE. The height of each
    // vertex must stay below LIMIT.
    constexpr int FACE = 0, LIMIT = 5, RINGS = 10;
    pl_create_crater(levels.data(), mesh, FACE, LIMIT, RINGS);
    EXPECT_EQ(std::ranges::min(levels), 2);
    EXPECT_EQ(std::ranges::max(levels), LIMIT - 1);
}

// scene_grow_level_world builds a new planet with continents in `mesh`, and writes the height of each vertex
// to `levels`. plsl_create_cliffs then makes cliffs at the coasts.
TEST_F(older_meshes, cliffs_leave_no_gaps_and_end_before_the_mesh_is_full) {
    constexpr int SEED = 4;
    scene_grow_level_world(SEED, levels.data());
    plsl_create_cliffs(levels.data(), mesh);
    EXPECT_GT(mesh.face_count, pl_large_planet_mesh->face_count);
    EXPECT_TRUE(is_closed());

    // Build the same planet again, but with room for only 12 more vertices. 10 of them must stay free, and
    // each cliff needs one, so only two cliffs can be made.
    scene_grow_level_world(SEED, levels.data());
    mesh.vertex_count = SD_MAX_WORK_VERTICES - 12;
    plsl_create_cliffs(levels.data(), mesh);
    EXPECT_EQ(mesh.vertex_count, SD_MAX_WORK_VERTICES - 10);
}
