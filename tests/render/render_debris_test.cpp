// How particles and sparks look, what hides them, and how many of them are drawn.
#include <algorithm>

#include "scenes/stage.h"
#include "screens/screen_win.h"
#include "support/picture.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"

struct render_debris : testing::Test {
    static void SetUpTestSuite() {
        ASSERT_TRUE(scene_play("screen 640 480"));
        scwn_weapons_win->rolled_up = 1;  // this window would cover the middle of the small picture
    }
    // Moves the player's ship out of the way. The camera looks at the origin from 200 units away, along +z.
    // The mouse pointer is in a corner.
    void SetUp() override {
        ASSERT_TRUE(
            scene_play("clear\nplayer Tern unarmed at 0 0 -9000\ncamera at 0 0 -200\nmouse 5 5\nframes 1"));
    }
};

static int red_at(int x, int y) {
    return int(picture_pixel(x, y) >> 16);
}

// A shot hits an object with a radius of 40, in the middle of the picture. The camera stands at z = -200 and
// looks along +z.
TEST_F(render_debris, a_hit_flashes_unless_an_object_hides_it) {
    pt_create_hit_particle({0, 0, 50}, 40, nullptr, 0);
    scene_play("frames 1");
    EXPECT_GT(red_at(320, 240), 240);

    // Waits until the flash is over. Then a container at the origin, in front of the next flash, hides it.
    scene_play("ticks 10\ndebris alien-container size 3\nframes 1");
    const uint32_t container = picture_pixel(320, 240);
    pt_create_hit_particle({0, 0, 50}, 40, nullptr, 0);
    scene_play("frames 1");
    EXPECT_EQ(picture_pixel(320, 240), container);
}

TEST_F(render_debris, smoke_and_fire_hide_objects_behind_them_in_any_order) {
    // Draws a frame and returns the middle of the picture.
    const auto draw_middle = [] {
        scene_play("frames 1");
        return picture_part(310, 230, 330, 250);
    };
    // Returns the mean blue of these pixels.
    const auto det_blue = [](const std::vector<uint32_t>& pixels) {
        int sum = 0;
        for (const uint32_t pixel : pixels) sum += int(pixel & 255);
        return sum / int(pixels.size());
    };
    scene_play("debris alien-container size 3");
    const int container = det_blue(draw_middle());
    for (const PTT_kind kind : {PT_SMOKE, PT_FIRE}) {
        pt_clear_particles();
        for (int i = 0; i < 12; ++i) {
            // Adds a particle, and then changes it into smoke or fire that doesn't move.
            pt_create_debris_particle({0, 0, -60}, 20, {}, 0);
            PTT_particle& p = pt_particles[i];
            p = {};
            p.position = {float(i), 0, -60};
            p.size = 20;
            p.age = 25;
            p.roll = i * 30'000;
            p.kind = kind;
        }
        const std::vector<uint32_t> before = draw_middle();
        EXPECT_LT(det_blue(before), container / 2) << kind;
        std::reverse(pt_particles, pt_particles + pt_particle_count);
        const std::vector<uint32_t> after = draw_middle();
        for (size_t i = 0; i < before.size(); ++i) ASSERT_TRUE(picture_near(before[i], after[i], 6)) << i;
    }
    pt_clear_particles();
}

// A spark is a bright line. Here it lies across the middle of the picture, with its front on the right, once
// near the camera and once far away. The camera is at z = -200.
TEST_F(render_debris, sparks_are_equally_wide_at_every_distance_and_bright_at_the_front) {
    for (const float depth : {20.0f, 20'000.0f}) {  // distance of the spark from the camera
        // Compares a column of 20 pixels in the middle of the picture without the spark and with it.
        const std::vector<uint32_t> without = picture_part(320, 230, 321, 250);
        hwgn_launch_spark(hwgn_gun_defs[0], {depth / 10, 0, depth - 200}, {-depth / 10, 0, depth - 200}, {},
                          nullptr);
        scene_play("frames 1");
        const std::vector<uint32_t> with = picture_part(320, 230, 321, 250);
        int width = 0;
        for (size_t i = 0; i < with.size(); ++i) width += with[i] != without[i];
        EXPECT_TRUE(width == 1 || width == 2) << width << " from " << depth;
        EXPECT_GT(red_at(370, 240), red_at(270, 240) + 100);
        hwgn_clear_sparks();
        scene_play("frames 1");
    }
}

// Drawing 2,000 flashes that are 100 pixels wide would take too long. In space, all particles together may
// cover 1,300,000 pixels, which is enough for 130 of these flashes.
TEST_F(render_debris, only_a_part_of_very_many_large_particles_is_drawn) {
    // Draws a frame and returns how many squares it took.
    const auto count_quads = [] {
        const auto before = d3d_counts.triangles;
        scene_play("frames 1");
        return int(d3d_counts.triangles - before) / 2;
    };
    const int sky = count_quads();
    constexpr float OBJECT = 72;  // a hit on an object with this radius makes a flash 100 pixels wide
    for (int i = 0; i < 2'000; ++i) pt_create_hit_particle({}, OBJECT, nullptr, 0);
    EXPECT_NEAR(count_quads() - sky, 130, 40);
}

// If there are too many particles, the game draws only some of them. A particle that was drawn before must
// not vanish suddenly.
TEST_F(render_debris, particles_that_are_left_out_fade_away) {
    pt_clear_particles();
    constexpr float OBJECT = 72;  // radius of the object that is hit; a flash is then 100 pixels wide
    for (int i = 0; i < 50; ++i) pt_create_hit_particle({}, OBJECT, nullptr, 0);
    scene_play("frames 1");
    for (int i = 0; i < 2'000; ++i) pt_create_hit_particle({}, OBJECT, nullptr, 0);  // more than are drawn
    // The higher a particle's rank, the sooner it is left out.
    PTT_particle& first_to_go = *std::max_element(
        pt_particles, pt_particles + 50, [](const auto& a, const auto& b) { return a.rank < b.rank; });
    std::vector<float> strengths;
    for (int frame = 0; frame < 4; ++frame) {
        strengths.push_back(first_to_go.shown[0].light);
        // Keeps the flashes from ending: they last only 7 ticks.
        for (int i = 0; i < pt_particle_count; ++i) pt_particles[i].age = 2;
        scene_play("frames 1");
    }
    EXPECT_EQ(strengths[0], 1);
    for (size_t i = 1; i < strengths.size(); ++i) {
        EXPECT_LT(strengths[i], strengths[i - 1]);
        EXPECT_GT(strengths[i], 0.6f * strengths[i - 1]) << "in a frame, less than 40 % of the light may go";
    }
    pt_clear_particles();
}
