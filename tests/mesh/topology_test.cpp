// Changing the faces of working models: merging vertices, cutting frames, finding neighbours, and making
// spheres.
#include "mesh/topology.h"

#include <memory>
#include <vector>

#include "mesh/sphere.h"
#include "support/solid.h"

struct topology : testing::Test {
    SDT_work_poly& work = sd_work_poly;
    void SetUp() override { mt_init_tables(); }
};

// Vertices that differ by less than 0.45 in x, y and z become one. The two triangles share an edge
// afterwards.
TEST_F(topology, close_vertices_are_merged) {
    start_work(work, {{0, 0, 0}, {5, 0, 0}, {0, 5, 0}, {5, 0.4f, 0.4f}, {5, 5, 0}, {0.4f, 5, 0}});
    add_face(work, {0, 1, 2});
    add_face(work, {3, 4, 5});
    sd_weld_vertices(work);
    EXPECT_EQ(work.vertex_count, 4);
    EXPECT_EQ(work.faces[1].corners[0], 1u);
    EXPECT_EQ(work.faces[1].corners[2], 2u);
    EXPECT_EQ(work.vertices[work.faces[1].corners[1]].y, 5);

    start_work(work, {{0, 0, 0}, {0.5f, 0, 0}});
    sd_weld_vertices(work);
    EXPECT_EQ(work.vertex_count, 2);
}

// Reference version of sd_weld_vertices: compares each pair of vertices, and moves the last vertex into the
// gap.
static void weld_slowly(SDT_work_poly& work) {
    for (int j = 0; j < work.vertex_count; ++j)
        for (int k = j + 1; k < work.vertex_count;) {
            const MTT_vector &a = work.vertices[j], &b = work.vertices[k];
            if (fabs(double(a.x) - b.x) >= 0.45 || fabs(double(a.y) - b.y) >= 0.45 ||
                fabs(double(a.z) - b.z) >= 0.45) {
                ++k;
                continue;
            }
            const uint32_t last = uint32_t(--work.vertex_count);
            work.vertices[k] = work.vertices[last];
            for (int f = 0; f < work.face_count; ++f)
                for (uint32_t& corner : work.faces[f].corners)
                    corner = corner == uint32_t(k) ? uint32_t(j) : corner == last ? uint32_t(k) : corner;
        }
}

TEST_F(topology, merging_gives_the_same_result_as_comparing_every_pair) {
    mt_seed_random(7);
    for (int round = 0; round < 20; ++round) {
        start_work(work, {});
        for (; work.vertex_count < 300; ++work.vertex_count)
            work.vertices[work.vertex_count] = {mt_random() % 400 / 100.0f, mt_random() % 400 / 100.0f,
                                                mt_random() % 100 / 100.0f};
        while (work.face_count < 200) {
            const uint32_t a = uint32_t(mt_random() % 300), b = uint32_t(mt_random() % 300),
                           c = uint32_t(mt_random() % 300);
            add_face(work, {a, b, c});
        }
        const auto slow = std::make_unique<SDT_work_poly>(work);
        weld_slowly(*slow);
        sd_weld_vertices(work);
        ASSERT_EQ(work.vertex_count, slow->vertex_count);
        for (int i = 0; i < work.vertex_count; ++i) {
            ASSERT_EQ(work.vertices[i].x, slow->vertices[i].x);
            ASSERT_EQ(work.vertices[i].y, slow->vertices[i].y);
        }
        for (int i = 0; i < work.face_count; ++i)
            for (int k = 0; k < 3; ++k) ASSERT_EQ(work.faces[i].corners[k], slow->faces[i].corners[k]);
    }
}

TEST_F(topology, vertices_without_a_face_are_deleted_also_at_the_end) {
    start_work(work, {{9, 9, 9}, {0, 0, 0}, {5, 0, 0}, {8, 8, 8}, {0, 5, 0}, {7, 7, 7}});
    add_face(work, {1, 2, 4});
    sd_delete_unused_vertices(work);
    EXPECT_EQ(work.vertex_count, 3);
    EXPECT_EQ(work.vertices[work.faces[0].corners[1]].x, 5);
    EXPECT_EQ(work.vertices[work.faces[0].corners[2]].y, 5);
}

TEST_F(topology, an_opening_turns_a_face_into_a_frame) {
    start_work(work, {{0, 0, 0}, {3, 0, 0}, {0, 3, 0}});
    add_face(work, {0, 1, 2});
    EXPECT_EQ(sd_inset_faces(work, 0.1f, 0), 0);
    EXPECT_EQ(work.vertex_count, 6);
    EXPECT_EQ(work.face_count, 3);
    EXPECT_EQ(work.size_count, 18);
    EXPECT_FLOAT_EQ(work.vertices[3].x, 0.1f);
    EXPECT_FLOAT_EQ(work.vertices[1].x, 3.03f);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(work.faces[i].normal.z, 1);

    while (work.face_count < 4'000) add_face(work, {0, 1, 2, 3});  // their frames would be too many faces
    EXPECT_EQ(sd_inset_faces(work, 0.1f, 0), 1);
    EXPECT_EQ(work.face_count, 4'000);
    EXPECT_EQ(work.vertex_count, 6);
}

// Face 1 has an edge in common with face 0, and one corner with face 2. `shared` is the number of common
// corners.
TEST_F(topology, faces_that_share_a_corner_or_an_edge_are_neighbours) {
    static SDT_face_neighbours lists[SD_MAX_WORK_FACES];
    start_work(work, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {2, 2, 0}, {3, 2, 0}});
    add_face(work, {0, 1, 2});
    add_face(work, {1, 3, 2});
    add_face(work, {3, 4, 5});
    EXPECT_EQ(sd_det_face_neighbours(work, lists), 0);
    ASSERT_EQ(lists[0].count, 1);
    EXPECT_EQ(lists[0].faces[0], 1u);
    EXPECT_EQ(lists[0].shared[0], 2u);
    ASSERT_EQ(lists[1].count, 2);
    EXPECT_EQ(lists[1].faces[1], 2u);
    EXPECT_EQ(lists[1].shared[1], 1u);

    while (work.face_count < 25) add_face(work, {0, 4, 5});  // more than 20 around one corner
    EXPECT_EQ(sd_det_face_neighbours(work, lists), 1);
}

// ---- spheres

TEST_F(topology, spheres_stay_closed_however_fine) {
    const struct {
        bool planet;  // sdpg_create_planet_sphere, otherwise sdpg_create_base_sphere
        int counts[5]
                  [2];  // vertices and faces after each subdivision, until the model has no room for the next
    } cases[] = {{false, {{32, 60}, {122, 240}, {482, 960}, {1'922, 3'840}}},
                 {true, {{18, 32}, {66, 128}, {258, 512}, {1'026, 2'048}, {4'098, 8'192}}}};
    for (const auto& c : cases) {
        const float radius = c.planet ? 5'000 : 20;
        if (c.planet)
            sdpg_create_planet_sphere(work, radius);
        else
            sdpg_create_base_sphere(work, radius, true);
        for (const auto& [vertices, faces] : c.counts) {
            if (!vertices) continue;
            EXPECT_EQ(work.vertex_count, vertices);
            EXPECT_EQ(work.face_count, faces);
            EXPECT_TRUE(faces_outwards(work.vertices, work.faces, work.face_count));
            for (int i = 0; i < work.vertex_count; ++i)
                ASSERT_NEAR(mt_vector_length(work.vertices[i]), radius, radius * 0.02);
            EXPECT_EQ(sdpg_subdivide_sphere(work), faces * 4 > SD_MAX_WORK_FACES);
        }
    }
}

// The faces of a cube are split, and their corners moved onto the sphere.
TEST_F(topology, a_cube_becomes_a_closed_sphere) {
    sdpg_create_cube_sphere(work, 20);
    for (const auto& [vertices, faces] : {std::pair{26, 48}, {98, 192}}) {
        EXPECT_EQ(work.vertex_count, vertices);
        ASSERT_EQ(work.face_count, faces);
        EXPECT_TRUE(faces_outwards(work.vertices, work.faces, faces));
        for (int i = 0; i < faces; ++i)
            EXPECT_GT(mt_dot_product(work.faces[i].normal, work.vertices[work.faces[i].corners[0]]), 15);
        sdpg_subdivide_sphere(work);
    }
}

// Splitting a sphere's edge moves its middle outwards, onto the sphere. sdpg_det_edge_midpoint returns how
// far.
TEST_F(topology, the_middle_of_an_edge_is_moved_onto_the_sphere) {
    MTT_vector middle;
    EXPECT_FLOAT_EQ(sdpg_det_edge_midpoint({16, 12, 0}, {16, -12, 0}, middle, 20), 4);
    EXPECT_FLOAT_EQ(middle.x, 20);
    EXPECT_FLOAT_EQ(sdpg_det_edge_midpoint({16, 12, 0}, {16, -12, 0}, middle, 0), -16);
    EXPECT_FLOAT_EQ(middle.x, 16);
}

// When a triangle is split into four, a square texture must continue from each small triangle to the next.
// `layout` says which corners of the texture a triangle shows.
TEST_F(topology, the_texture_continues_between_the_parts_of_a_split_face) {
    for (const int base : {0, 4}) {
        start_work(work, {{0, 0, 0}, {8, 0, 0}, {0, 8, 0}});
        add_face(work, {0, 1, 2});
        work.radius = 0;
        work.faces[0].layout = uint8_t(base);
        sdpg_subdivide_sphere(work);
        for (int i = 0; i < work.face_count; ++i) {
            SDT_face& face = work.faces[i];
            sdpg_set_face_tex_layout(face, {0, 0}, {1, 0}, {0, 1}, {1, 1});
            for (int k = 0; k < 3; ++k) {  // the texture is mirrored in the middle of each edge
                const MTT_vector& v = work.vertices[face.corners[k]];
                EXPECT_EQ(face.texels[k].u, (base ? v.y : v.x) == 4) << int(face.layout);
                EXPECT_EQ(face.texels[k].v, (base ? v.x : v.y) == 4) << int(face.layout);
            }
        }
    }
}

TEST_F(topology, a_sphere_with_frames_and_inner_faces_stays_closed) {
    sdpg_create_planet_sphere(work, 20);
    work.faces[0].two_sided = 1;
    EXPECT_EQ(sd_inset_faces_closed(work, 0.1f, 1, 2, 3, 4), 0);
    EXPECT_EQ(work.vertex_count, 114);
    EXPECT_EQ(work.face_count, 128);
    EXPECT_EQ(work.size_count, 32 * 3 + 96 * 6);
    EXPECT_TRUE(faces_outwards(work.vertices, work.faces, work.face_count));
    EXPECT_NEAR(mt_vector_length(work.vertices[0]), 19.8, 1e-4);
    EXPECT_EQ(work.faces[32].texels[1].u, 1);
    EXPECT_EQ(work.faces[32].texels[1].v, 4);

    while (work.face_count < 3'001)
        add_face(work, {0, 1, 2});  // there is room for their frames, but not for the inner faces
    EXPECT_EQ(sd_inset_faces_closed(work, 0.1f, 1, 2, 3, 4), 1);
    EXPECT_EQ(work.vertex_count, 114);
}

TEST_F(topology, triangles_can_be_cut_down_to_strips) {
    sdpg_create_planet_sphere(work, 20);
    const SDT_face before = work.faces[0];
    EXPECT_EQ(sdpg_clip_triangles_to_quads(work, 0.5f), 0);
    EXPECT_EQ(work.vertex_count, 82);
    EXPECT_EQ(sd_count_indices(work), 32 * 12);
    EXPECT_NEAR(sd_det_radius(work.vertex_count, work.vertices), 22.5, 1e-4);
    EXPECT_GT(mt_dot_product(work.faces[0].normal, before.normal), 0.7);
    const auto corner = [&](int k) { return work.vertices[work.faces[0].corners[k]]; };
    // Otherwise the quad would be twisted
    EXPECT_LT(mt_det_distance(corner(3), corner(0)), mt_det_distance(corner(2), corner(0)));

    while (work.face_count < 6'500) add_face(work, {0, 1, 2});
    EXPECT_EQ(sdpg_clip_triangles_to_quads(work, 0.5f), 1);
    EXPECT_EQ(work.vertex_count, 82);
}

// A band is all faces at the same distance from a start face, counted in faces.
TEST_F(topology, bands_around_a_face_cover_the_sphere) {
    static SDT_face_neighbours lists[SD_MAX_WORK_FACES];
    static SDT_face_bands bands;
    const auto count = [&](int band_count) {  // returns the number of faces in each band
        sd_det_face_neighbours(work, lists);
        sd_det_face_rings(0, band_count, bands, lists);
        std::vector<int> sizes;
        for (const int32_t first : bands.first) {
            if (first != -1) sizes.push_back(0);
            for (int face = first; face != -1; face = bands.faces[face].next) ++sizes.back();
        }
        return sizes;
    };
    sdpg_create_planet_sphere(work, 20);
    EXPECT_EQ(count(100), (std::vector{1, 12, 15, 4}));
    sdpg_subdivide_sphere(work);
    EXPECT_EQ(count(30), (std::vector{1, 12, 24, 27, 24, 24, 15, 1}));
    EXPECT_EQ(count(2), (std::vector{1, 12}));
}

TEST_F(topology, a_map_covers_a_sphere_also_at_its_seam_and_poles) {
    const struct {
        MTT_vector point;
        int u, v;
    } points[] = {{{1, 0, 0}, 256, 256}, {{0, 1, 0}, 256, 511}, {{0, -5, 0}, 256, 0}, {{0, 0, 1}, 383, 256}};
    for (const auto& p : points) {
        const SDT_texel t = sdpg_det_sphere_tex_coord(511, 360'000, 180'000, p.point, 0, 0);
        EXPECT_EQ(t.u, p.u);
        EXPECT_EQ(t.v, p.v);
    }
    sdpg_create_planet_sphere(work, 1'000);
    sdpg_subdivide_sphere(work);
    for (int i = 0; i < work.face_count; ++i) {
        const SDT_texel* t = work.faces[i].texels;
        for (int k = 0; k < 3; ++k) {  // no face may show the whole width or height of the texture
            EXPECT_LE(abs(t[k].u - t[(k + 1) % 3].u), 130);
            EXPECT_LE(abs(t[k].v - t[(k + 1) % 3].v), 130);
        }
    }
}

TEST_F(topology, cutting_a_sphere_leaves_its_lower_half) {
    sdpg_create_base_sphere(work, 20, true);
    sdpg_subdivide_sphere(work);
    const int faces = work.face_count;
    sdpg_cut_upper_half(work);  // "upper" means y > 0 here
    EXPECT_LT(work.face_count, faces);
    EXPECT_GT(work.face_count, faces / 3);
    for (int i = 0; i < work.vertex_count; ++i) EXPECT_LE(work.vertices[i].y, 0);
}

TEST_F(topology, a_band_grows_to_30_vertices_at_most) {
    sdpg_create_planet_sphere(work, 1'000);
    for (int i = 0; i < 3; ++i) sdpg_subdivide_sphere(work);
    mt_seed_random(3);
    for (uint32_t start = 0; start < 200; ++start) {
        std::vector<uint8_t> marks(size_t(work.vertex_count), 255);
        int grown = 0, calls = 0;
        sdpg_grow_random_band(grown, 1'000, start, true, 255, calls, marks.data(), work);
        int marked = 0;
        for (uint8_t mark : marks) marked += mark != 255;
        EXPECT_GE(grown, 1);
        EXPECT_LE(grown, 30);
        EXPECT_GE(grown, marked);      // the same vertex can be counted twice
        EXPECT_GE(marks[start], 191);  // the first vertex gets a high level
        EXPECT_LE(marks[start], 253);
    }
}
