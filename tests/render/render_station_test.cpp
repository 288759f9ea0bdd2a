// How stations look: their lights, their shade, what hides them, and how many draw calls they need.
#include "render/render_station.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "frame/init.h"
#include "galaxy/star_system.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/stage.h"
#include "scenes/stations.h"
#include "ships/hw_ship.h"
#include "support/picture.h"

struct render_station : testing::Test {
    static constexpr int WIDTH = 640, HEIGHT = 480;
    HWSTT_station& station = scene_make_station(8);
    // measure() draws the scene with and without one object: the station, or the ship that choose() has
    // chosen. `measured` is the object's field in_use: 0 hides the object, 1 shows it.
    uint8_t* measured = &station.in_use;
    void choose(HWSHT_ship& ship) { measured = &ship.object->in_use; }

    static void SetUpTestSuite() { scene_start_game(WIDTH, HEIGHT); }
    static void TearDownTestSuite() { in_shut_down(); }

    // What the measured object adds to the picture: draw calls, and the colours of its pixels.
    struct Share {
        int draws;
        std::vector<uint32_t> pixels;
    };
    static constexpr float FOCAL_LENGTH = 600;  // pixels
    // Draws the scene with and without the measured object, and returns the difference.
    Share measure(float focal_length = FOCAL_LENGTH) {
        Share pictures[2];
        for (const uint8_t shown : {0, 1}) {
            *measured = shown;
            const uint32_t before = d3d_counts.draws;
            rn_render_scene({0, WIDTH, 0, HEIGHT, focal_length, false});
            pictures[shown] = {int(d3d_counts.draws - before), picture_part(0, 0, WIDTH, HEIGHT)};
        }
        Share share = {pictures[1].draws - pictures[0].draws, {}};
        for (int i = 0; i < WIDTH * HEIGHT; ++i)
            if (pictures[1].pixels[i] != pictures[0].pixels[i]) share.pixels.push_back(pictures[1].pixels[i]);
        return share;
    }
    // Returns the share (0 to 1) of the object's pixels that have more red than this value.
    static double share_above(const Share& share, uint32_t red) {
        return double(std::ranges::count_if(share.pixels, [red](uint32_t p) { return p >> 16 > red; })) /
               double(share.pixels.size());
    }
};

TEST_F(render_station, windows_are_lit_at_night_and_nothing_is_too_bright_by_day) {
    scene_look_at_station(station, {.radii = 1.2f, .from_sun = 180'000});  // the dark side
    const Share night = measure();
    EXPECT_GT(share_above(night, 0x20), 0.7);
    EXPECT_NEAR(share_above(night, 0xb0), 0.06, 0.05) << "the lit windows";
    scene_look_at_station(station, {.radii = 1.2f});  // the sunlit side
    const Share day = measure();
    EXPECT_GT(share_above(day, 0x60), 0.5);
    EXPECT_LT(share_above(day, 0xf8), 0.05);
}

TEST_F(render_station, a_sunlit_ship_in_front_of_the_station_is_not_too_bright) {
    scene_look_at_station(station, {.radii = 1.2f});
    constexpr int WEAPON_GRADE = 3;
    const MTT_vector ahead = mt_add_vector(sc_camera_pos, sc_camera_view_dir, 200);
    choose(*scene_add_ship("Tern", WEAPON_GRADE, ahead));
    EXPECT_LT(share_above(measure(), 0xf8), 0.05);
}

// With the sun behind the station only its shaded side is visible. It must be blue, not grey.
TEST_F(render_station, the_shaded_side_is_blue) {
    scene_look_at_station(station, {.radii = 1.2f, .from_sun = 175'000});
    double red = 0, blue = 0;
    for (const uint32_t p : measure().pixels) red += p >> 16 & 255, blue += p & 255;
    EXPECT_GT(blue, 1.15 * red);
}

TEST_F(render_station, a_smaller_station_needs_fewer_draw_calls) {
    // The largest picture may need one draw call for each part, but no more.
    int draws_when_larger = station.part_count + 1;
    for (const float pixels : {240.0f, 100.0f, 40.0f, 10.0f, 0.8f}) {  // the station's radius in the picture
        scene_look_at_station(station, {.radii = FOCAL_LENGTH / pixels});  // from this many radii away
        const int draws = measure().draws;
        EXPECT_LT(draws, draws_when_larger) << pixels;
        EXPECT_EQ(draws > 0, pixels > 1) << pixels;
        draws_when_larger = draws;
    }
}

// The station is at the world's origin. Looks at the station from the far side of Earth, through a strong
// telephoto lens. measure().pixels has only the pixels in which the station can be seen.
TEST_F(render_station, planets_hide_a_station_behind_them) {
    constexpr int EARTH = 3, LUNA = 10;
    constexpr float ZOOM = 6'000;  // focal length in pixels
    const MTT_vector earth = pl_planets[EARTH].object->position;
    sc_camera_pos = earth + earth;  // behind Earth, as seen from the station
    sc_look_along({-earth.x, -earth.y, -earth.z}, nullptr);
    EXPECT_EQ(measure(ZOOM).pixels.size(), 0u);

    // Moves the moon in front of Earth, but not of the station. The moon is drawn after Earth, and the depth
    // buffer is cleared in between. Earth must hide the station nevertheless.
    pl_planets[LUNA].object->position = mt_add_vector(sc_camera_pos, earth, -0.3) + MTT_vector{0, 31'000, 0};
    EXPECT_EQ(measure(ZOOM).pixels.size(), 0u);

    // Puts the station between the camera and Earth.
    hwst_move_station(station, mt_add_vector(earth, earth, 0.6));
    EXPECT_GT(measure(ZOOM).pixels.size(), 1'000u);
}
