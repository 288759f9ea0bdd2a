// Each planet has a small texture. The two solid planets nearest to the player also get a large texture each,
// of which a few rows are painted in each frame.
#include "planets/near_planet.h"

#include <gtest/gtest.h>

#include "base/options.h"
#include "device/picture/bmp.h"
#include "device/picture/painted_slots.h"
#include "planets/planet_texture.h"
#include "planets/texture/texture_utility.h"
#include "player/screen_mode.h"
#include "scenes/galaxy.h"

// Each test has a system of a sun (body 0), six planets with life and a gas giant (body 7). No body has a
// large texture yet.
struct near_planet : testing::Test {
    static constexpr int EDGE = 64;  // width and height of the large textures; in the game they are larger
    // Slots of the two large textures, and the slot that the tests use as the small texture of every body.
    static constexpr int LARGE_1 = BM_NEAR_PLANETS.first, LARGE_2 = BM_NEAR_PLANETS.last, SMALL = 125;
    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_galaxy();
        op_video_options.near_planet_edge = op_video_options.surface_edge = EDGE;
        txut_init();
    }
    near_planet() {
        sc_screen_mode = SC_FLIGHT;
        fr_text_planet_id = -1;  // the player isn't near the surface of any body
        for (PLNRT_near_planet& n : plnr_near_planets) n = {};
        pl_planet_count = 8;
        for (int i = 0; i < pl_planet_count; ++i) {
            pl_planets[i].body_id = i;
            // Body 7 is a gas giant, type 1.
            pl_planets[i].type = i == 0 ? PL_FIRST_SUN : i == 7 ? 1 : PL_LIFE;
            pl_planets[i].text_temp = 0;
            pl_planets[i].text_seed = i;
        }
    }
    static constexpr int NONE = -1;
    // Runs some frames in which the player is near these bodies, the nearest first.
    static void fly_near(const int32_t (&nearest)[3], int frames) {
        while (frames--) {
            plnr_paint_near_planets();
            plnr_update_near_planets(nearest);
        }
    }
    // Returns the slot of the texture that the body is drawn with.
    static int find_shown_texture(int body) { return pltx_select_planet_text(pl_planets[body], SMALL); }
};

// Two large textures show the two planets nearest to the player. In each step the player flies on, so that
// other planets are the nearest. A planet that is still one of the two nearest keeps its texture.
TEST_F(near_planet, the_two_nearest_solid_planets_have_large_textures) {
    const struct {
        int32_t nearest[3];  // the three bodies nearest to the player, the nearest first
        int first, second;   // the planets that must have the large textures LARGE_1 and LARGE_2
    } steps[] = {
        {{1, 2, 3}, 1, 2},
        {{2, 1, 3}, 1, 2},        // the same two planets: both textures stay, although planet 2 is nearer now
        {{2, 3, 1}, 3, 2},        // planet 3 gets the texture that has shown planet 1
        {{7, 4, 5}, 5, 4},        // 7 is a gas giant, so 4 and 5 are the two nearest solid planets
        {{6, NONE, NONE}, 6, 4},  // only planet 6 is near: the second texture still shows planet 4
        {{0, 7, NONE}, 6, 4},     // neither the sun nor a gas giant gets a large texture
    };
    for (const auto& s : steps) {
        fly_near(s.nearest, 10);  // enough frames to finish the textures
        EXPECT_EQ(plnr_near_planets[0].body, s.first) << s.nearest[0];
        EXPECT_EQ(plnr_near_planets[1].body, s.second) << s.nearest[0];
        EXPECT_EQ(find_shown_texture(s.first), LARGE_1);
        EXPECT_EQ(find_shown_texture(s.second), LARGE_2);
    }
}

// The player flies near planet 1. A large texture for this planet is painted, a few of its 64 rows in each
// frame. Until all rows are painted, the planet is drawn with its small texture.
TEST_F(near_planet, a_large_texture_is_shown_when_it_is_finished) {
    // Pixels to paint in each frame: ten rows. Only the first frame, which begins the texture, paints less:
    // an eighth of these pixels, rounded up to two rows.
    op_user_options.near_planet_texels = 10 * EDGE;
    fly_near({1, NONE, NONE}, 1);
    EXPECT_EQ(find_shown_texture(1), SMALL) << "2 of 64 rows are painted";
    fly_near({1, NONE, NONE}, 6);
    EXPECT_EQ(find_shown_texture(1), SMALL) << "62 of 64 rows are painted";
    fly_near({1, NONE, NONE}, 1);
    EXPECT_EQ(find_shown_texture(1), LARGE_1);
    EXPECT_EQ(find_shown_texture(2), SMALL);

    fr_text_planet_id = 1;  // the player is near planet 1's surface: now the texture of the ground is used
    EXPECT_EQ(find_shown_texture(1), BM_GROUND);
    fly_near({1, NONE, NONE}, 1);
    EXPECT_EQ(plnr_near_planets[0].body, -1) << "near its surface, a planet needs no large texture";

    fr_text_planet_id = -1;  // the player has left the surface: the planet gets a large texture again
    fly_near({1, NONE, NONE}, 10);
    EXPECT_EQ(find_shown_texture(1), LARGE_1);
    op_user_options = {};
}

TEST_F(near_planet, at_least_one_row_of_a_large_texture_is_painted_in_each_frame) {
    op_user_options.near_planet_texels = 0;  // pixels to paint in each frame
    constexpr int ROWS = EDGE;
    fly_near({1, NONE, NONE}, ROWS + 2);  // enough frames to paint all rows
    EXPECT_EQ(find_shown_texture(1), LARGE_1);
    op_user_options = {};
}

// In flight, the near planets 1 and 2 have the textures LARGE_1 and LARGE_2. While a map is open, LARGE_2
// shows the body that the player has chosen on the map, and all other bodies have the texture SMALL.
TEST_F(near_planet, a_map_screen_borrows_the_second_texture) {
    fly_near({1, 2, NONE}, 10);
    sc_screen_mode = SC_GALACTIC_MAP;
    const uint32_t& pixel = bm_textures[LARGE_2].pixels[EDGE / 2 * EDGE + EDGE / 2];  // in the middle
    PLT_planet chosen = pl_planets[2];  // the planet that the player chooses on the map
    uint32_t before = pixel;
    for (int seed : {100, 200}) {
        chosen.text_seed = seed;  // as if the player had edited the body's texture
        plnr_show_on_map(chosen);
        plnr_paint_near_planets();
        EXPECT_EQ(pltx_select_planet_text(chosen, SMALL), LARGE_2);
        EXPECT_NE(pixel, before);
        before = pixel;
    }
    EXPECT_EQ(find_shown_texture(1), SMALL) << "a map must not show the large texture of a near planet";

    sc_screen_mode = SC_FLIGHT;
    EXPECT_EQ(find_shown_texture(2), SMALL) << "LARGE_2 still shows the body from the map, not planet 2";
    fly_near({1, 2, NONE}, 10);
    EXPECT_EQ(find_shown_texture(2), LARGE_2);
}

// Overwrites the pixels of both large textures, as if the graphics card had lost them.
// plnr_recreate_near_texts must then paint the same pixels again.
TEST_F(near_planet, lost_textures_are_painted_again_as_they_were) {
    op_user_options = {};
    fly_near({1, 2, NONE}, 10);  // planets 1 and 2 get the large textures
    for (const int slot : {LARGE_1, LARGE_2}) {
        uint32_t* const pixels = bm_textures[slot].pixels;
        const std::vector<uint32_t> before(pixels, pixels + EDGE * EDGE);
        std::fill_n(pixels, before.size(), 0x123456);
        plnr_recreate_near_texts();
        EXPECT_TRUE(std::equal(before.begin(), before.end(), pixels)) << slot;
    }
}
