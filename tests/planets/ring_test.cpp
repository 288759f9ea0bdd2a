// Rings of planets: their models, painted bands and the points that ships fly to.
#include "planets/ring.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "base/options.h"
#include "device/picture/bmp_list.h"
#include "scenes/galaxy.h"
#include "support/bodies.h"

constexpr int SATURN = 6;      // body number
constexpr int EDGE = 256;      // width and height of the texture with the colours of all rings
constexpr int RING_ROWS = 20;  // rows of this texture for each ring

struct ring : testing::Test {
    static void SetUpTestSuite() {
        start_bodies();
        scene_enter_system(0);
    }
    PLT_planet& saturn = pl_planets[SATURN];
    // Returns row `k` of the RING_ROWS rows of pixels that hold the colours of Saturn's ring.
    const uint32_t* row(int k) {
        return bm_textures[BM_PLANET_RINGS_SLOT].pixels + (saturn.ring_row + k) * EDGE;
    }
    std::vector<uint32_t> copy_rows() { return {row(0), row(RING_ROWS)}; }  // all rows of Saturn's ring
};

// Seen from afar, a ring is a flat band of 90 quads. Its vertices lie alternately on the inner and on the
// outer edge.
TEST_F(ring, a_ring_is_flat_and_as_wide_as_its_planet_record_says) {
    const INT_d3d_poly_def& model = *sp_find_model(saturn.model_slot);
    EXPECT_EQ(model.vertex_count, 180);
    EXPECT_EQ(model.face_count, 90);
    for (int i = 0; i < model.vertex_count; ++i) {
        const D3DT_vertex& v = model.vertices[i];
        ASSERT_EQ(v.y, 0);
        ASSERT_NEAR(mt_vector_length({v.x, v.y, v.z}), i % 2 ? saturn.ring_outer : saturn.ring_inner, 1);
        ASSERT_EQ(v.u, i % 2);
    }
    EXPECT_EQ(saturn.outer_radius, saturn.ring_outer);
}

// plrg_create_ring_model builds the ring for a player who is near it. The ring then consists of one to three
// bands, one around the other.
TEST_F(ring, a_broad_ring_has_more_bands_when_the_player_is_near) {
    const struct {
        float inner, outer;  // edges of the ring, in radii of the planet
        int faces;           // 90 for each band of the ring
    } cases[] = {{1.5f, 2.25f, 90}, {1.5f, 2.5f, 180}, {1.5f, 3.25f, 270}};
    for (const auto& c : cases) {
        PLT_planet& body = gl_planets[0];
        body.radius = 1'000'000;
        body.ring_inner = c.inner * body.radius;
        body.ring_outer = c.outer * body.radius;
        plrg_create_ring_model(body, sd_work_poly);
        EXPECT_EQ(sd_work_poly.face_count, c.faces);
    }
}

// The texture of the ring has 20 rows. The ring is drawn with row 1, a copy of row 0. The last row is only
// for the colours of the ring's asteroids.
TEST_F(ring, a_ring_has_gaps_and_solid_parts) {
    const auto opacity = [](uint32_t pixel) { return pixel >> 24; };  // 0 to 255
    EXPECT_TRUE(std::equal(row(0), row(1), row(1))) << "rows 0 and 1 must be equal";
    int gaps = 0, solid = 0;  // pixels of row 1
    for (int i = 0; i < EDGE; ++i) {
        gaps += opacity(row(1)[i]) < 64;
        solid += opacity(row(1)[i]) > 192;
        EXPECT_EQ(opacity(row(RING_ROWS - 1)[i]), 0u);
    }
    EXPECT_GT(gaps, 5);
    EXPECT_GT(solid, 100);
}

TEST_F(ring, a_ring_has_the_same_colours_at_every_visit) {
    const std::vector<uint32_t> first_visit = copy_rows();
    scene_enter_system(70890);  // Proxima Centauri
    scene_enter_system(0);      // Sol again
    EXPECT_EQ(copy_rows(), first_visit);
}

TEST_F(ring, a_system_file_can_choose_all_three_colours_of_a_ring) {
    const std::vector<uint32_t> random_colours = copy_rows();
    const uint32_t chosen[] = {0xff0000, 0x00ff00, 0x0000ff};
    std::copy(chosen, chosen + 3, saturn.ring_colour);
    plrg_create_planet_ring(saturn);
    EXPECT_NE(copy_rows(), random_colours);
    saturn.ring_colour[1] = 0;  // one of the three colours is missing
    plrg_create_planet_ring(saturn);
    EXPECT_EQ(copy_rows(), random_colours);
}

// pl_det_surface_point returns the point of a planet's ring that is nearest to a ship, for the ship to fly
// to. If the ship is already at such a point, the function returns another one. The last argument is an angle
// in thousandths of a degree: the point is turned around the planet at random, by up to half of this angle.
TEST_F(ring, ships_find_the_nearest_point_of_a_ring_and_then_the_next) {
    const MTT_vector far = {saturn.position.x + 1e7f, saturn.position.y, saturn.position.z};
    const MTT_vector nearest = pl_det_surface_point(far, saturn, 0);
    EXPECT_NEAR(mt_det_distance(nearest, saturn.position), saturn.ring_outer, 100);
    EXPECT_LT(mt_det_distance(nearest, far), 1e7f - 0.7f * saturn.ring_outer)
        << "this point isn't on the side of Saturn that faces the ship";
    const MTT_vector next = pl_det_surface_point(nearest, saturn, 0);
    EXPECT_GT(mt_det_distance(next, nearest), 1'000);
    for (int i = 0; i < 20; ++i) {
        const MTT_vector turned = pl_det_surface_point(far, saturn, 20'000);
        constexpr float TAN_10 = 0.176f;  // the point is turned by up to 10 degrees to either side
        EXPECT_LT(mt_det_distance(turned, nearest), saturn.ring_outer * TAN_10);
        EXPECT_NEAR(mt_det_distance(turned, saturn.position), saturn.ring_outer, 100);
    }
}

// All rings share one texture, in which each ring has 20 rows. Paints Saturn's rows with 1,000 random seeds,
// by a painter that makes evenly spaced bands of colour.
TEST_F(ring, painting_a_ring_changes_no_other_ring) {
    const auto copy_other_rows = [this] {  // returns the pixels before and after Saturn's rows
        const uint32_t* all = bm_textures[BM_PLANET_RINGS_SLOT].pixels;
        const uint32_t *saturns_first = row(0), *saturns_end = row(RING_ROWS);
        std::vector<uint32_t> others(all, saturns_first);
        others.insert(others.end(), saturns_end, all + EDGE * EDGE);
        return others;
    };
    const std::vector<uint32_t> before = copy_other_rows();
    PLT_planet body = saturn;
    for (body.gas_seed = 0; body.gas_seed < 1'000; ++body.gas_seed) plrg_paint_ring_colours_even(body);
    EXPECT_TRUE(copy_other_rows() == before);
}

// plrg_recolour_rings gives all rings the colours of the game's windows. If these are green, the rings must
// have no red or blue. Must be the last test of this suite, because the colours stay changed.
TEST_F(ring, rings_can_take_the_colours_of_the_windows) {
    op_window_options.frame = op_window_options.primary = op_window_options.secondary = 0x00ff00;
    plrg_recolour_rings();
    EXPECT_TRUE(std::none_of(row(0), row(1), [](uint32_t texel) { return texel & 0xff00ff; }));
    EXPECT_TRUE(std::any_of(row(0), row(1), [](uint32_t texel) { return texel & 0x00ff00; }));
}
