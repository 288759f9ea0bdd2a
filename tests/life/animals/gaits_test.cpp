// How animals move with the game's animation files: their feet, heads and wings.
#include <gtest/gtest.h>

#include <algorithm>

#include "base/system.h"
#include "support/menagerie.h"

namespace {

struct gaits : Menagerie {
    // Returns where a part of the animal is in each frame of a motion. The part is in this region of the body
    // (limbs, wings…), has this type (SDAN_PART_FOOT…) and is on this side. With a distance `ahead`, returns
    // the positions of a point this far in front of the part's joint.
    static std::vector<MTT_vector> track(SDANT_animal& animal, uint8_t motion, SDANT_region region, int type,
                                         int side = SDAN_RIGHT, float ahead = 0) {
        std::vector<MTT_vector> places;
        sdan_install_motion(animal, motion);
        for (uint16_t frame = 0; frame < sdan_det_cycle_frames(animal); ++frame) {
            sdan_apply_animation_frame(animal, frame);
            const SDT_component& part = placed(animal, region, type, side);
            MTT_vector offset = {0, 0, -ahead};  // a part reaches from its joint towards -z
            mt_rotate_point(offset, part.x_angle, part.y_angle, part.z_angle);
            places.push_back(part.world_position + offset);
        }
        return places;
    }
    // Returns how far a part moves along one axis.
    static float swing(const std::vector<MTT_vector>& places, float MTT_vector::*axis) {
        const auto [least, most] = std::ranges::minmax(places, {}, axis);
        return most.*axis - least.*axis;
    }
};

// Expects that these two points on the right and on the left of an animal are mirror images of each other.
// The middle of the animal is at x = 0.
void expect_mirrored(const MTT_vector& right, const MTT_vector& left, double within) {
    EXPECT_LT(mt_det_distance(right, {-left.x, left.y, left.z}), within);
}

// An animation is repeated again and again. So the step from its last frame back to the first must not be
// much larger than the steps between the other frames. Checks this for each angle of each joint.
TEST_F(gaits, all_animations_load_and_repeat_without_a_jerk) {
    static SDANT_animation block;
    for (const char* name : sdan_animation_names) {
        SCOPED_TRACE(name);
        EXPECT_EQ(sy_file_size(sdan_animation_path(name).c_str()), int(sizeof block));
        ASSERT_EQ(sdan_load_animation(sdan_animation_path(name).c_str(), block), 0);
        EXPECT_EQ(block.frame_count, strstr(name, "stand") ? 120u : 24u);
        for (int joint = 0; joint < SD_JOINTS; ++joint)
            for (auto axis : {&SDT_joint_angles::x, &SDT_joint_angles::y, &SDT_joint_angles::z}) {
                // Returns by how much the angle changes from this frame to the next.
                const auto step = [&](uint32_t frame) {
                    constexpr int STEPS = 1;  // the whole change in a single step
                    return abs(sd_det_angle_step(
                        block.frames[frame].joints[joint].*axis,
                        block.frames[(frame + 1) % block.frame_count].joints[joint].*axis, STEPS));
                };
                int greatest = 0;
                for (uint32_t frame = 0; frame + 1 < block.frame_count; ++frame)
                    greatest = std::max(greatest, step(frame));
                EXPECT_LE(step(block.frame_count - 1), 1.2 * greatest);
            }
    }
}

// Checks all animals of 16 planets. y points down, and animals move along +z.
TEST_F(gaits, feet_push_the_animal_heads_stay_up_and_wings_beat) {
    for (int i = 0; i < 16 * SDAN_PLANET_ANIMALS; ++i) {
        const int hip = 12345 + i / SDAN_PLANET_ANIMALS, number = i % SDAN_PLANET_ANIMALS;
        SDANT_animal& animal = create(hip, 2, number);
        SCOPED_TRACE(testing::Message() << "star " << hip << " animal " << number << " type " << animal.type);
        const bool insect = animal.type == SDAN_INSECT;
        const float ground = sdan_standing_height(animal), length = design.body.length;
        const auto track_foot = [&](uint8_t motion, int side) {
            return track(animal, motion, SDAN_BACK_LIMBS, SDAN_PART_FOOT, side);
        };
        // While the animal stands, its feet must stay near the ground.
        for (const MTT_vector& foot : track_foot(SDAN_STAND, SDAN_RIGHT))
            ASSERT_NEAR(foot.y, ground, (insect ? 0.4 : 0.15) * ground);

        for (uint8_t motion : {SDAN_WALK, SDAN_RUN}) {
            const auto right = track_foot(motion, SDAN_RIGHT), left = track_foot(motion, SDAN_LEFT);
            const size_t half = right.size() / 2;  // frames in half a cycle of the motion
            // Half of the time a foot stands on the ground, while the body moves on. So the foot moves back,
            // as seen from the body. If it moves back as far as the body moves forwards, this ratio is 1, and
            // the foot doesn't slide over the ground.
            const float ratio = swing(right, &MTT_vector::z) / (animal.motions[motion].speed * float(half));
            EXPECT_GT(ratio, insect ? 0.2 : 0.6);
            EXPECT_LT(ratio, 1.5);
            // A foot must be lower on its way back, on the ground, than on its way forwards, through the air.
            // y points down. So the sum of y on the way back, minus the sum on the way forwards, must be
            // above 0. Also checks that the left foot does the same as the right foot, half a cycle later.
            float lower_going_back = 0;
            for (size_t f = 0; f < right.size(); ++f) {
                const MTT_vector& next = right[(f + 1) % right.size()];
                lower_going_back += (next.z < right[f].z ? 1 : -1) * (right[f].y + next.y) / 2;
                expect_mirrored(right[f], left[(f + half) % right.size()], 0.01 * length);
            }
            EXPECT_GT(lower_going_back / float(half), 0.03 * ground);
        }

        // The head must stay above the ground and in front of the body.
        for (uint8_t motion : {SDAN_STAND, SDAN_WALK, SDAN_RUN})
            for (const float ahead : {0.f, length / 2})  // the back of the skull, and the snout
                for (const MTT_vector& head :
                     track(animal, motion, SDAN_HEAD, SDAN_PART_SKULL, SDAN_RIGHT, ahead)) {
                    ASSERT_LT(head.y, ground) << int(motion);
                    ASSERT_GT(head.z, length / 5) << int(motion);
                }

        // Wings must beat up and down, and the left wing must mirror the right wing.
        if (!sdan_is_flier(animal)) continue;
        const auto right = track(animal, SDAN_FLY, SDAN_WINGS, SDAN_PART_WING + 2, SDAN_RIGHT),
                   left = track(animal, SDAN_FLY, SDAN_WINGS, SDAN_PART_WING + 2, SDAN_LEFT);
        EXPECT_GT(swing(right, &MTT_vector::y), length / 10);
        for (size_t f = 0; f < right.size(); ++f) expect_mirrored(right[f], left[f], 0.001);
    }
}

}  // namespace
