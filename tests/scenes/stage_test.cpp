// The commands of the stage (scenes/stage.h): what they print and change, and which lines are refused.
#include "support/stage.h"

#include <gmock/gmock.h>

#include "player/screen_camera.h"

struct stage : Stage {};

// Runs these commands and returns what they print.
static std::string capture_output(const std::string& lines) {
    testing::internal::CaptureStdout();
    EXPECT_TRUE(scene_play(lines));
    return testing::internal::GetCapturedStdout();
}

// Output consists of fields that are separated by tabs.
TEST_F(stage, print_lists_ships_components_debris_and_effects) {
    const std::string text = capture_output(
        "ship Tern 0 100 -200 300 0 -90000 0 5  # stays where it is\n"
        "cargo 1 16 2 7\ndebris 13 0 0 900\ndebris 26 0 0 0\nticks 10\nprint now");
    EXPECT_THAT(
        text, testing::ContainsRegex("\nnow\tship\t1\t100.0000\t-200.0000\t300.0000\t[0-9.]+\t0\t[0-9]+\t7\t0"
                                     "\t0\t-1\t-1\t-1\nnow\tpart\t1\t0\t100\t"));
    EXPECT_THAT(text,
                testing::ContainsRegex("\nnow\tdebris\t0\t13\t0.0000\t0.0000\t900.0000\t[0-9.]+\t16\t1\t40\n"
                                       "now\teffects\t0\t0\t0\nnow\tshots\t0\t0\t0\t[0-9]+\n$"));
    // Tests a sphere at (0, 0, 9) with radius 2 against a cube: it collides and is pushed out to z = 12.3.
    EXPECT_EQ(capture_output("shape 1 0 0 0  -10 -10 -10  10 10 10  0 0 0  0 0 0 0 0 0  0 0 0  0 0 9 2"),
              "shape\t1\t0.0000\t0.0000\t12.3000\n");
}

TEST_F(stage, keys_fly_the_ship_and_clear_restores_the_empty_stage) {
    play(
        "camera 0 0 -500\nkey = 1\nframes 10\nkey = 0\nship Tern 0 0 900 0 0 0 0 0\ndestroy 0\ndestroy "
        "9\nframes 1");
    EXPECT_GT(hwsh_player().object->position.z, 5);
    EXPECT_EQ(sc_camera_pos.z, -500);
    play("clear\nframes 10");
    EXPECT_EQ(mt_vector_length(hwsh_player().object->position), 0);
    EXPECT_EQ(hwsh_player().mode, HWSH_BY_HAND);
    EXPECT_EQ(sc_view_mode, SC_VIEW_COCKPIT);
    EXPECT_FALSE(hwsh_ships[1].object);
}

TEST_F(stage, an_invalid_line_is_refused) {
    const std::string unknown_good = "cargo 0 16 " + std::to_string(EC_COMMODITY_COUNT) + " 1";
    for (const char* line :
         {"dance", "screen 800 600", "ticks", "ticks 1 2", "destroy 500", unknown_good.c_str(),
          "cargo 3 16 0 1", "break 0 100", "player Nobody 0 0 0 0 0 0 0 0"})
        EXPECT_FALSE(scene_play(line)) << line;
    EXPECT_TRUE(hwsh_player().object);
}
