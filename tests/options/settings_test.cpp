// Reading the settings files at the start of the game.
#include <gtest/gtest.h>

#include <cstring>
#include <limits>

#include "base/options.h"
#include "base/utility.h"
#include "frame/init_options.h"
#include "support/own_folder.h"

struct settings : testing::Test {
    Own_folder folder;
};

template <typename Record>
static bool equal(const Record& a, const Record& b) {
    return !memcmp(&a, &b, sizeof a);
}

// Starts without a file, then with files of wrong sizes, and then with a file of an old version. At last a
// valid file shows that settings are loaded at all.
TEST_F(settings, without_a_valid_file_all_settings_have_their_defaults) {
    OPT_user_options other;  // settings that differ from the defaults
    other.arcade_height = 7;
    strcpy(other.language, "Suomi");
    const auto expect_defaults = [] {
        in_load_options();
        OPT_user_options wanted;
        // Loading changes two defaults: waves are always switched off, and high_altitude_detail is switched
        // on if the player has never chosen it (-1).
        wanted.waves = 0;
        wanted.high_altitude_detail = 1;
        EXPECT_TRUE(equal(op_user_options, wanted));
    };
    expect_defaults();
    const std::vector<char> bytes(1'000, 3);
    for (const size_t size : {size_t(0), size_t(2), sizeof other + 1, bytes.size()}) {
        SCOPED_TRACE(size);
        std::vector<char> file = bytes;
        memcpy(file.data(), &other, sizeof other);
        ASSERT_EQ(ut_save_file("user/user.sav", file.data(), size), 0);
        expect_defaults();
    }
    other.version = 2;  // an old version
    ASSERT_EQ(ut_save_file("user/user.sav", &other, sizeof other), 0);
    expect_defaults();
    other.version = 3;  // the current version: this file is valid
    ASSERT_EQ(ut_save_file("user/user.sav", &other, sizeof other), 0);
    in_load_options();
    EXPECT_EQ(op_user_options.arcade_height, 7);
    EXPECT_STREQ(op_user_options.language, "Suomi");
}

// Older versions of the game saved fewer settings, as new ones were added at the end. Here the last setting
// is missing, completely or in part.
TEST_F(settings, a_shorter_file_keeps_the_settings_that_it_has) {
    const OPT_input_options defaults;
    OPT_input_options saved;
    saved.control_method = OP_MOUSE_SCROLLING;
    saved.double_click_time = 700;
    saved.right_click_control = 1;
    constexpr size_t LAST = offsetof(OPT_input_options, right_click_control);
    for (const size_t size : {LAST, LAST + 1, sizeof saved - 1}) {
        SCOPED_TRACE(size);
        ASSERT_EQ(ut_save_file("user/input.sav", &saved, size), 0);
        in_load_options();
        EXPECT_EQ(op_input_options.control_method, OP_MOUSE_SCROLLING);
        EXPECT_EQ(op_input_options.double_click_time, 700);
        EXPECT_EQ(op_input_options.right_click_control, defaults.right_click_control);
    }
}

TEST_F(settings, values_out_of_range_are_corrected) {
    // Sets all fields of a record except its version to this value, as a damaged file could.
    const auto fill = [](auto& record, int32_t value) {
        int32_t version = record.version;
        auto* words = reinterpret_cast<int32_t*>(&record);
        std::fill(words, words + sizeof record / 4, value);
        record.version = version;
    };
    for (const int32_t value :
         {std::numeric_limits<int32_t>::min(), -2, 0, 3, std::numeric_limits<int32_t>::max()}) {
        SCOPED_TRACE(value);
        OPT_video_options video;
        OPT_input_options input;
        OPT_window_options window;
        OPT_user_options user;
        fill(video, value);
        fill(input, value);
        fill(window, value);
        fill(user, value);
        ASSERT_EQ(ut_save_file("user/video.sav", &video, sizeof video), 0);
        ASSERT_EQ(ut_save_file("user/input.sav", &input, sizeof input), 0);
        ASSERT_EQ(ut_save_file("user/window.sav", &window, sizeof window), 0);
        ASSERT_EQ(ut_save_file("user/user.sav", &user, sizeof user), 0);
        in_load_options();
        for (const int32_t edge :
             {op_video_options.planet_edge, op_video_options.body_edge, op_video_options.near_planet_edge,
              op_video_options.nebula_edge, op_video_options.atmosphere_edge, op_video_options.sun_edge,
              op_video_options.designer_edge, op_video_options.surface_edge})
            EXPECT_TRUE(edge == 256 || edge == 512 || edge == 1024) << edge;
        EXPECT_TRUE(op_video_options.windowed == 0 || op_video_options.windowed == 1);
        EXPECT_GE(op_input_options.control_method, 0);
        EXPECT_LE(op_input_options.control_method, 6);
        EXPECT_GE(op_input_options.double_click_time, 100);
        EXPECT_LE(op_input_options.wheel_use, 2);
        EXPECT_LE(op_window_options.darkening, 100);
        EXPECT_GE(op_user_options.speed_multiplier, 0.5f);
        EXPECT_LE(op_user_options.speed_multiplier, 3);
        EXPECT_GE(op_user_options.vegetation_create, 600);
        EXPECT_LT(strlen(op_user_options.ship_skin), sizeof user.ship_skin);
        EXPECT_LT(strlen(op_user_options.language), sizeof user.language);
    }
}

// The window PREFERENCES has check boxes for four textures: 512 pixels or, with a check mark, 1,024. The
// sizes of these textures in the file with the video settings are ignored. Here only the nebula has a check
// mark.
TEST_F(settings, the_preferences_override_the_sizes_of_four_textures) {
    OPT_video_options video;
    video.planet_edge = video.nebula_edge = 256;
    ASSERT_EQ(ut_save_file("user/video.sav", &video, sizeof video), 0);
    OPT_user_options user;
    user.large_nebula = 1;
    ASSERT_EQ(ut_save_file("user/user.sav", &user, sizeof user), 0);
    in_load_options();
    EXPECT_EQ(op_video_options.planet_edge, 512);
    EXPECT_EQ(op_video_options.near_planet_edge, 512);
    EXPECT_EQ(op_video_options.nebula_edge, 1024);
    EXPECT_EQ(op_video_options.atmosphere_edge, 512);
    EXPECT_EQ(op_video_options.surface_edge, 1024) << "this size has no check box";
}
