// Changing the faces of working models (models that are being built): merging vertices, cutting openings into
// faces, finding neighbours, and making spheres.
#include "mesh/topology.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "mesh/sphere.h"
#include "support/solid.h"

struct topology : testing::Test {
    SDT_work_poly& work = sd_work_poly;
    void SetUp() override { mt_init_tables(); }
};

// sd_weld_vertices merges vertices that differ by less than 0.45 in each of x, y and z. Two corners of the
// first triangle lie close to two corners of the second one, so the triangles share an edge afterwards.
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

// Reference version of sd_weld_vertices, which is easy to understand but slow: compares each pair of
// vertices. If they are close to each other, removes the second one, and moves the last vertex of the list
// into the gap.
static void weld_slowly(SDT_work_poly& work) {
    const auto are_close = [](float a, float b) { return fabs(double(a) - b) < 0.45; };
    for (uint32_t kept = 0; kept < uint32_t(work.vertex_count); ++kept)
        for (uint32_t other = kept + 1; other < uint32_t(work.vertex_count);) {
            const MTT_vector &a = work.vertices[kept], &b = work.vertices[other];
            if (!are_close(a.x, b.x) || !are_close(a.y, b.y) || !are_close(a.z, b.z)) {
                ++other;
                continue;
            }
            const uint32_t last = uint32_t(--work.vertex_count);
            work.vertices[other] = work.vertices[last];
            for (int f = 0; f < work.face_count; ++f)
                for (uint32_t& corner : work.faces[f].corners)
                    corner = corner == other ? kept : corner == last ? other : corner;
        }
}

// Makes models of 200 random triangles. Their 300 vertices lie in a box of 4 x 4 x 1, so many are close
// together.
TEST_F(topology, merging_gives_the_same_result_as_comparing_every_pair) {
    constexpr int VERTICES = 300;
    const auto any_vertex = [] { return uint32_t(mt_random() % VERTICES); };
    mt_seed_random(7);
    for (int round = 0; round < 20; ++round) {
        start_work(work, {});
        for (; work.vertex_count < VERTICES; ++work.vertex_count)
            work.vertices[work.vertex_count] = {mt_random() % 400 / 100.0f, mt_random() % 400 / 100.0f,
                                                mt_random() % 100 / 100.0f};
        while (work.face_count < 200) add_face(work, {any_vertex(), any_vertex(), any_vertex()});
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

constexpr float FRAME_WIDTH = 0.1f;  // frame around an opening: a tenth of the way from corner to middle
constexpr uint8_t ONE_SIDED = 0;

// Cuts an opening into a triangle: a frame of three quads remains. Its outer corners move a little outwards.
TEST_F(topology, an_opening_turns_a_face_into_a_frame) {
    start_work(work, {{0, 0, 0}, {3, 0, 0}, {0, 3, 0}});
    add_face(work, {0, 1, 2});
    EXPECT_EQ(sd_inset_faces(work, FRAME_WIDTH, ONE_SIDED), 0);
    EXPECT_EQ(work.vertex_count, 6);
    EXPECT_EQ(work.face_count, 3);
    EXPECT_EQ(work.size_count, 3 * 6) << "each quad needs six indices";
    EXPECT_FLOAT_EQ(work.vertices[3].x, 0.1f) << "the first corner of the opening";
    EXPECT_FLOAT_EQ(work.vertices[1].x, 3.03f) << "an old corner, which was at 3";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(work.faces[i].normal.z, 1);
}

// A model has room for 12,000 faces. Each of these 4,000 quads would become a frame of four faces, so 16,000
// would be needed.
TEST_F(topology, a_model_without_room_for_frames_stays_as_it_is) {
    constexpr int FAILED = 1;
    start_work(work, {{0, 0, 0}, {3, 0, 0}, {3, 3, 0}, {0, 3, 0}});
    while (work.face_count < 4'000) add_face(work, {0, 1, 2, 3});
    EXPECT_EQ(sd_inset_faces(work, FRAME_WIDTH, ONE_SIDED), FAILED);
    EXPECT_EQ(work.face_count, 4'000);
    EXPECT_EQ(work.vertex_count, 4);
}

// Three triangles: face 1 has an edge in common with face 0, and a single corner with face 2. `shared` is the
// number of common corners.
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

    while (work.face_count < 25) add_face(work, {0, 4, 5});
    EXPECT_EQ(sd_det_face_neighbours(work, lists), 1) << "a list has room for only 20 neighbours";
}

// ---- spheres

// Splits each face of a sphere into four, again and again, until the model has no room for more faces. Then
// sdpg_subdivide_sphere returns 1.
TEST_F(topology, spheres_stay_closed_however_fine) {
    const struct {
        bool planet;  // true: sdpg_create_planet_sphere builds the sphere, false: sdpg_create_base_sphere
        // Numbers of vertices and faces: first of the new sphere, then after each subdivision.
        int counts[5][2];
    } cases[] = {{false, {{32, 60}, {122, 240}, {482, 960}, {1'922, 3'840}}},
                 {true, {{18, 32}, {66, 128}, {258, 512}, {1'026, 2'048}, {4'098, 8'192}}}};
    for (const auto& c : cases) {
        const float radius = c.planet ? 5'000 : 20;
        if (c.planet)
            sdpg_create_planet_sphere(work, radius);
        else
            sdpg_create_base_sphere(work, radius, true);
        for (const auto& [vertices, faces] : c.counts) {
            if (!vertices) continue;  // this row of `counts` is unused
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
    constexpr float RADIUS = 20;
    sdpg_create_cube_sphere(work, RADIUS);
    for (const auto& [vertices, faces] : {std::pair{26, 48}, {98, 192}}) {
        EXPECT_EQ(work.vertex_count, vertices);
        ASSERT_EQ(work.face_count, faces);
        EXPECT_TRUE(faces_outwards(work.vertices, work.faces, faces));
        for (int i = 0; i < faces; ++i)
            EXPECT_GT(mt_dot_product(work.faces[i].normal, work.vertices[work.faces[i].corners[0]]),
                      0.75 * RADIUS)
                << "each face is nearly as far from the middle as the sphere's surface";
        sdpg_subdivide_sphere(work);
    }
}

// When an edge of a sphere's model is split, the new vertex in its middle must lie on the sphere, so it is
// moved outwards. sdpg_det_edge_midpoint returns how far. With a radius of 0 the vertex isn't moved.
TEST_F(topology, the_middle_of_an_edge_is_moved_onto_the_sphere) {
    MTT_vector middle;
    EXPECT_FLOAT_EQ(sdpg_det_edge_midpoint({16, 12, 0}, {16, -12, 0}, middle, 20), 4);
    EXPECT_FLOAT_EQ(middle.x, 20);
    EXPECT_FLOAT_EQ(sdpg_det_edge_midpoint({16, 12, 0}, {16, -12, 0}, middle, 0), -16);
    EXPECT_FLOAT_EQ(middle.x, 16);
}

// Splits a triangle into four. Where the small triangles meet, they must show the same point of the texture:
// otherwise there would be a seam.
TEST_F(topology, the_texture_continues_between_the_parts_of_a_split_face) {
    // The large triangle reaches from 0 to 8. In the first small triangle, from 0 to 4, u and v rise from 0
    // to 1. In the next they fall back to 0, because it shows the texture mirrored.
    const auto expected_texel = [](float coordinate) { return coordinate == 4 ? 1 : 0; };
    for (const int layout : {0, 4}) {
        const bool swapped = layout == 4;  // layout 4 exchanges u and v of the texture
        start_work(work, {{0, 0, 0}, {8, 0, 0}, {0, 8, 0}});
        add_face(work, {0, 1, 2});
        work.radius = 0;  // the new vertices aren't moved onto a sphere
        work.faces[0].layout = uint8_t(layout);
        sdpg_subdivide_sphere(work);
        for (int i = 0; i < work.face_count; ++i) {
            SDT_face& face = work.faces[i];
            sdpg_set_face_tex_layout(face, {0, 0}, {1, 0}, {0, 1}, {1, 1});  // the corners of the texture
            for (int k = 0; k < 3; ++k) {
                const MTT_vector& v = work.vertices[face.corners[k]];
                EXPECT_EQ(face.texels[k].u, expected_texel(swapped ? v.y : v.x)) << int(face.layout);
                EXPECT_EQ(face.texels[k].v, expected_texel(swapped ? v.x : v.y)) << int(face.layout);
            }
        }
    }
}

// Each of the sphere's 32 triangles becomes a smaller triangle in a frame of three quads. The frames show the
// part of the texture from (1, 2) to (3, 4).
TEST_F(topology, a_sphere_with_frames_and_inner_faces_stays_closed) {
    constexpr int TRIANGLES = 32, QUADS = 3 * TRIANGLES;
    const auto add_frames = [this] { return sd_inset_faces_closed(work, 0.1f, 1, 2, 3, 4); };
    sdpg_create_planet_sphere(work, 20);
    work.faces[0].two_sided = 1;  // add_frames must make all faces one-sided, also this one
    EXPECT_EQ(add_frames(), 0);
    EXPECT_EQ(work.vertex_count, 18 + 3 * TRIANGLES);
    EXPECT_EQ(work.face_count, TRIANGLES + QUADS);
    EXPECT_EQ(work.size_count, TRIANGLES * 3 + QUADS * 6)
        << "the number of indices: 3 for a triangle, 6 for a quad";
    EXPECT_TRUE(faces_outwards(work.vertices, work.faces, work.face_count));
    EXPECT_NEAR(mt_vector_length(work.vertices[0]), 19.8, 1e-4) << "the old vertices move a little inwards";
    const SDT_texel& frame_corner = work.faces[TRIANGLES].texels[1];  // a corner of the first quad
    EXPECT_EQ(frame_corner.u, 1);
    EXPECT_EQ(frame_corner.v, 4);

    // add_frames makes four faces of one triangle, so it must fail if there are 3,001.
    while (work.face_count < 3'001) add_face(work, {0, 1, 2});
    EXPECT_EQ(add_frames(), 1);
    EXPECT_EQ(work.vertex_count, 18 + 3 * TRIANGLES);
}

// Cuts off the tip of each of a sphere's triangles, half way up. Quads remain, which can be seen from both
// sides.
TEST_F(topology, triangles_can_be_cut_down_to_strips) {
    constexpr int TRIANGLES = 32, VERTICES = 18 + 2 * TRIANGLES;
    sdpg_create_planet_sphere(work, 20);
    const SDT_face before = work.faces[0];
    EXPECT_EQ(sdpg_clip_triangles_to_quads(work, 0.5f), 0);
    EXPECT_EQ(work.vertex_count, VERTICES);
    EXPECT_EQ(sd_count_indices(work), TRIANGLES * 12) << "a quad needs six indices, and as many for its back";
    EXPECT_NEAR(sd_det_radius(work.vertex_count, work.vertices), 22.5, 1e-4)
        << "the old corners were at 20, and move outwards by an eighth";
    EXPECT_GT(mt_dot_product(work.faces[0].normal, before.normal), 0.7);
    // The last corner must lie beside the first one. If it lay opposite, the quad would be twisted.
    const auto corner = [&](int k) { return work.vertices[work.faces[0].corners[k]]; };
    EXPECT_LT(mt_det_distance(corner(3), corner(0)), mt_det_distance(corner(2), corner(0)));

    // 6,500 faces would need 13,000 new vertices, for which there is no room.
    while (work.face_count < 6'500) add_face(work, {0, 1, 2});
    EXPECT_EQ(sdpg_clip_triangles_to_quads(work, 0.5f), 1);
    EXPECT_EQ(work.vertex_count, VERTICES);
}

// Band 0 is a start face. Band 1 is its neighbours: all faces that have an edge or a corner in common with
// it. Band 2 is their neighbours, and so on until each face is in a band.
TEST_F(topology, bands_around_a_face_cover_the_sphere) {
    static SDT_face_neighbours lists[SD_MAX_WORK_FACES];
    static SDT_face_bands bands;
    // Finds up to `band_count` bands around face 0 (sd_det_face_rings calls them rings), and returns the
    // number of faces in each. The faces of a band are a linked list that ends with -1.
    const auto count = [&](int band_count) {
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

// The texture of a sphere is a map with 512 x 512 pixels, as of a globe: u follows the longitude, v the
// latitude. No face may show too much of it, not even at the poles or where the left and the right edge of
// the map meet.
TEST_F(topology, a_map_covers_a_sphere_also_at_its_seam_and_poles) {
    const struct {
        MTT_vector point;
        int u, v;
    } points[] = {{{1, 0, 0}, 256, 256}, {{0, 1, 0}, 256, 511}, {{0, -5, 0}, 256, 0}, {{0, 0, 1}, 383, 256}};
    for (const auto& p : points) {
        // The map covers 360 degrees of longitude and 180 degrees of latitude, and isn't turned (0, 0).
        const SDT_texel t =
            sdpg_det_sphere_tex_coord(SDPG_TEXTURE_SIZE - 1, MT_TURN, MT_TURN / 2, p.point, 0, 0);
        EXPECT_EQ(t.u, p.u);
        EXPECT_EQ(t.v, p.v);
    }
    sdpg_create_planet_sphere(work, 1'000);
    sdpg_subdivide_sphere(work);
    for (int i = 0; i < work.face_count; ++i) {
        const SDT_texel* t = work.faces[i].texels;
        // A face may cover about a quarter of the map, but never its whole width or height.
        for (int k = 0; k < 3; ++k) {
            EXPECT_LE(abs(t[k].u - t[(k + 1) % 3].u), 130);
            EXPECT_LE(abs(t[k].v - t[(k + 1) % 3].v), 130);
        }
    }
}

// In most models -y is up. So despite its name, sdpg_cut_upper_half removes their lower half, where y is
// positive.
TEST_F(topology, cutting_a_sphere_removes_the_half_where_y_is_positive) {
    sdpg_create_base_sphere(work, 20, true);
    sdpg_subdivide_sphere(work);
    const int faces = work.face_count;
    sdpg_cut_upper_half(work);
    EXPECT_LT(work.face_count, faces);
    EXPECT_GT(work.face_count, faces / 3);
    for (int i = 0; i < work.vertex_count; ++i) EXPECT_LE(work.vertices[i].y, 0);
}

// Colours an irregular patch of a sphere, which begins at one vertex and spreads to some of its neighbours.
TEST_F(topology, a_patch_of_colour_grows_to_30_vertices_at_most) {
    constexpr int MAX_VERTICES = 1'000, COLOURS = 255;
    constexpr uint8_t NO_COLOUR = 1, SEED = 255;  // SEED marks the vertex where the patch begins
    sdpg_create_planet_sphere(work, 1'000);
    for (int i = 0; i < 3; ++i) sdpg_subdivide_sphere(work);
    mt_seed_random(3);
    for (uint32_t start = 0; start < 200; ++start) {
        std::vector<uint8_t> colours(size_t(work.vertex_count), NO_COLOUR);
        colours[start] = SEED;
        int grown = 0, calls = 0;          // sdpg_grow_random_band counts coloured vertices and its own calls
        constexpr bool HIGH_START = true;  // the first vertex gets a colour from the highest quarter
        sdpg_grow_random_band(grown, MAX_VERTICES, start, HIGH_START, COLOURS, calls, colours.data(), work);
        const int coloured = work.vertex_count - int(std::ranges::count(colours, NO_COLOUR));
        EXPECT_GE(grown, 1);
        EXPECT_LE(grown, 30);
        EXPECT_EQ(grown, coloured);
        EXPECT_GE(colours[start], COLOURS * 3 / 4);
        EXPECT_LE(colours[start], 253) << "253 is the highest colour";
    }
}

// sdpg_grow_random_band colours a patch. If high_start is false, the first colour can be any number.
TEST_F(topology, the_first_vertex_of_a_patch_can_get_any_colour) {
    constexpr int MAX_VERTICES = 1'000, COLOURS = 255;
    constexpr uint8_t SEED = 255;  // marks a vertex where a patch may begin: here every vertex
    sdpg_create_planet_sphere(work, 1'000);
    mt_seed_random(3);
    int lowest = COLOURS, highest = 0;
    for (int i = 0; i < 200; ++i) {
        std::vector<uint8_t> colours(size_t(work.vertex_count), SEED);
        int grown = 0, calls = 0;
        constexpr bool HIGH_START = false;
        sdpg_grow_random_band(grown, MAX_VERTICES, 0, HIGH_START, COLOURS, calls, colours.data(), work);
        lowest = std::min<int>(lowest, colours[0]);
        highest = std::max<int>(highest, colours[0]);
    }
    EXPECT_GE(lowest, 1);
    EXPECT_LT(lowest, COLOURS / 4);
    EXPECT_GT(highest, COLOURS * 3 / 4);
    EXPECT_LT(highest, SEED);
}
