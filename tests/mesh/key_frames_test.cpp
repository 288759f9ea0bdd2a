#include "mesh/key_frames.h"

#include <gtest/gtest.h>

#include <vector>

TEST(key_frames, angles_turn_the_shorter_way) {
    // Each row: the first angle, the last angle, the number of steps between them, and the expected step.
    const int32_t cases[][4] = {{350'000, 10'000, 4, 5'000}, {10'000, 350'000, 4, -5'000},
                                {0, 180'000, 2, -90'000},    {180'000, 0, 2, 90'000},
                                {0, 90'000, 0, 0},           {0, 100, 3, 33}};
    for (const auto& c : cases)
        EXPECT_EQ(sd_det_angle_step(c[0], c[1], c[2]), c[3]) << c[0] << " to " << c[1];
}

// An animation is a loop, so it ends with a copy of its first key frame.
TEST(key_frames, key_frames_are_spread_over_the_loop_and_its_end_equals_its_start) {
    constexpr int JOINT = SD_JOINTS - 1;  // the joint that turns here; each key has an angle of its own
    const auto angle_of_key = [](int key) { return 350'000 + key * 1'000; };
    const struct {
        int keys, frames;
        // The frame at which each key frame must lie. At the last of these frames, the first key frame is
        // repeated.
        std::vector<int> at;
    } cases[] = {{4, 8, {0, 2, 4, 6, 8}},
                 // Because of rounding, this animation ends in frame 29, not 30.
                 {7, 30, {0, 4, 8, 12, 17, 21, 25, 29}},
                 {3, 2, {0, 0, 1, 2}}};  // 2 frames are too few for 3 key frames
    for (const auto& c : cases) {
        std::vector<SDT_frame> keys(size_t(c.keys)), frames(size_t(c.frames) + 1);
        for (int i = 0; i < c.keys; ++i) keys[size_t(i)].joints[JOINT].z = angle_of_key(i);
        sd_expand_key_frames(c.keys, keys.data(), c.frames, frames.data());
        for (int i = 0; i <= c.keys; ++i) {
            const int at = c.at[size_t(i)];
            if (i < c.keys && at == c.at[size_t(i) + 1])
                continue;  // two keys fall on the same frame: the second one counts
            EXPECT_EQ(frames[size_t(at)].joints[JOINT].z, angle_of_key(i % c.keys))
                << c.keys << " keys, " << i;
        }
    }
}

// The two key frames are at 359 degrees and at 1 degree. Angles are thousandths of a degree.
TEST(key_frames, between_key_frames_a_joint_turns_the_shorter_way_and_back) {
    const SDT_frame keys[2] = {{{{359'000, 0, 0}}}, {{{1'000, 0, 0}}}};
    SDT_frame frames[9];
    sd_expand_key_frames(2, keys, 8, frames);
    const int32_t expected[9] = {359'000, 359'500, 0, 500, 1'000, 500, 0, 359'500, 359'000};
    for (int i = 0; i < 9; ++i) EXPECT_EQ(frames[i].joints[0].x, expected[i]) << i;
}
