#include "base/maths.h"

#include <gtest/gtest.h>

#include <cmath>

// Worlds are made from seeds, so these numbers must never change.
TEST(maths, a_seed_always_gives_the_same_random_numbers) {
    const struct {
        int32_t seed, numbers[4];
    } cases[] = {{0, {1451564583, 1652708086, 2009008517, 81076887}},
                 {12345, {215239388, 983131331, 1274500717, 1846286020}}};
    for (const auto& c : cases) {
        mt_seed_random(c.seed);
        for (int32_t n : c.numbers) EXPECT_EQ(mt_random(), n) << "seed " << c.seed;
        EXPECT_EQ(mt_random_calls, 4u);
    }
}

// Angles are in thousandths of a degree.
TEST(maths, sine_and_cosine_tables_are_exact_at_quarter_turns) {
    mt_init_tables();
    const float sine[] = {0, 1, 0, -1, 0}, cosine[] = {1, 0, -1, 0, 1};
    for (int i = 0; i <= 4; ++i) {
        EXPECT_EQ(in_sin_table[i * 90'000], sine[i]);
        EXPECT_EQ(in_cos_table[i * 90'000], cosine[i]);
    }
    for (int i = 0; i <= MT_TURN; i += 997) {  // a few hundred angles
        EXPECT_NEAR(in_sin_table[i], sin(i * MT_PI / 180'000), 1e-7) << i;
        EXPECT_NEAR(in_cos_table[i], cos(i * MT_PI / 180'000), 1e-7) << i;
    }
}

// Turns the axes z ("ahead") and y ("up") by known angles. mt_det_vector_angles must find these angles from
// the turned axes.
TEST(maths, angles_of_a_vector_turn_the_axes_onto_it) {
    mt_init_tables();
    const int32_t turns[][3] = {
        {0, 0, 0}, {10'000, 20'000, 30'000}, {350'000, 190'000, 270'000}, {45'000, 0, 180'000}};
    for (const auto& t : turns) {
        MTT_vector ahead = {0, 0, 1}, up = {0, 1, 0};
        mt_rotate_point(ahead, t[0], t[1], t[2]);
        mt_rotate_point(up, t[0], t[1], t[2]);
        int32_t x, y, z;
        mt_det_vector_angles(ahead, &up, x, y, z);
        EXPECT_EQ(x, t[0]);
        EXPECT_EQ(y, t[1]);
        EXPECT_EQ(z, t[2]);
        // The inverse rotation brings the vector back onto the z axis.
        mt_unrotate_point(ahead, x, y, z);
        EXPECT_NEAR(ahead.z, 1, 1e-6);
    }
}

TEST(maths, a_combined_rotation_turns_like_both_in_a_row) {
    mt_init_tables();
    int32_t x = 30'000, y = 40'000, z = 50'000;
    MTT_vector turned_twice = {1, 2, 3}, turned_once = turned_twice;
    mt_rotate_point(turned_twice, 10'000, 20'000, 60'000);
    mt_rotate_point(turned_twice, x, y, z);
    mt_combine_rotations(10'000, 20'000, 60'000, x, y, z);  // x, y and z are now the combined rotation
    mt_rotate_point(turned_once, x, y, z);
    EXPECT_NEAR(turned_once.x, turned_twice.x, 1e-4);
    EXPECT_NEAR(turned_once.y, turned_twice.y, 1e-4);
    EXPECT_NEAR(turned_once.z, turned_twice.z, 1e-4);
}

// mt_turn_angle(angle, target, least step, greatest step) turns an angle one step towards another, in
// thousandths of a degree. In the last 30 degrees the steps get smaller.
TEST(maths, an_angle_turns_the_shorter_way_and_reaches_its_end) {
    EXPECT_EQ(mt_turn_angle(350'000, 100'000, 100, 2'000), 352'000);
    EXPECT_EQ(mt_turn_angle(100'000, 350'000, 100, 2'000), 98'000);
    // The steps shrink evenly over the last 30 degrees. So with 15 degrees left, a step is half of the
    // greatest.
    EXPECT_EQ(mt_turn_angle(0, 15'000, 100, 2'000), 1'000);
    EXPECT_EQ(mt_turn_angle(359'950, 0, 100, 2'000), 0) << "the last step must not go beyond the target";
    constexpr int32_t TARGET = 20'001;
    int32_t angle = 200'000, steps = 0;
    while (angle != TARGET && ++steps < 1'000) angle = mt_turn_angle(angle, TARGET, 100, 2'000);
    EXPECT_LT(steps, 200);
}

// The target flies along y, and the shooter stands 100 units away on the x axis.
TEST(maths, a_shot_is_aimed_at_where_the_target_will_be) {
    const MTT_vector target = {100, 0, 0}, heading = {0, 1, 0}, shooter = {0, 0, 0};
    constexpr float TARGET_SPEED = 10;
    MTT_vector direction;
    // A shot as fast as this target would never reach it. But mt_det_intercept then computes with a slightly
    // higher speed of the shot, which hits after a long flight.
    for (const float shot_speed : {2 * TARGET_SPEED, TARGET_SPEED}) {
        const float ticks = mt_det_intercept(target, heading, TARGET_SPEED, shooter, direction, shot_speed);
        EXPECT_NEAR(direction.x * shot_speed * ticks, 100, 100 * 1e-3);
        EXPECT_NEAR(mt_vector_length(direction), 1, 1e-4);
    }
    const float too_slow = 9.99f;
    EXPECT_EQ(mt_det_intercept(target, heading, TARGET_SPEED, shooter, direction, too_slow), 0);
    EXPECT_EQ(mt_vector_length(direction), 0);
}
