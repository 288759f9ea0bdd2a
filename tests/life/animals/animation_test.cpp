// Animations: which angles they give to each part of an animal, and how they are saved and loaded.
#include <gmock/gmock.h>

#include <memory>

#include "base/system.h"
#include "support/files.h"
#include "support/menagerie.h"
#include "support/own_folder.h"

using testing::HasSubstr;

namespace {

struct animation : Menagerie {};

// Returns an animation with this number of frames. Each angle shows to which frame and joint it belongs: x is
// the number of the frame, and y is 1,000 times the number of the joint. z is the same everywhere. When the
// animation is played, left limbs are `pairing` frames ahead of right limbs.
std::unique_ptr<SDANT_animation> make_animation(uint32_t frames, uint32_t pairing = 0, int32_t z = 0) {
    auto made = std::make_unique<SDANT_animation>();
    made->frame_count = frames;
    made->pairing_offset = pairing;
    for (int f = 0; f < int(SDAN_MAX_FRAMES); ++f)
        for (int j = 0; j < SD_JOINTS; ++j) made->frames[f].joints[j] = {f, 1'000 * j, z};
    return made;
}

// A part of the body gets the angles of one joint in one frame of the animation. A left part is the mirror
// image of a right part, so its y is 360,000 - y. Left limbs are 10 frames ahead of right limbs, and the
// front legs of hoofed animals are 20 frames ahead of the back legs.
TEST_F(animation, parts_get_the_angles_of_their_joint) {
    constexpr int R = SDAN_RIGHT, L = SDAN_LEFT, LIMB = SDAN_PART_LIMB, WING = SDAN_PART_WING;
    // clang-format off
    const struct {
        const char* what;
        int animal;  SDANT_region region;  int type, side;
        uint32_t frames;  int32_t z;  uint16_t frame;  // length of the animation in frames, z angle of all joints, current frame
        SDT_joint_angles expected;
    } cases[] = {
        {"plain",             SDAN_HOOFED,     SDAN_BACK_LIMBS,   LIMB + 1,                 R, 40,      0,  5, { 5,   1'000,       0}},
        {"paired, mirrored",  SDAN_HOOFED,     SDAN_BACK_LIMBS,   LIMB + 1,                 L, 40,      0,  5, {15, 359'000,       0}},
        {"pair wraps",        SDAN_HOOFED,     SDAN_BACK_LIMBS,   SDAN_PART_FOOT,           L, 40,      7, 35, { 5, 357'000,       7}},
        {"no frames",         SDAN_INSECT,     SDAN_MIDDLE_LIMBS, LIMB,                     L,  0,      0,  5, { 5, 360'000,       0}},
        {"half a cycle",      SDAN_HOOFED,     SDAN_FRONT_LIMBS,  LIMB,                     R, 40,      0,  0, {20,       0,       0}},
        {"and past the end",  SDAN_HOOFED,     SDAN_FRONT_LIMBS,  LIMB,                     R, 40,      0, 25, { 5,       0,       0}},
        {"a shorter file",    SDAN_HOOFED,     SDAN_TAIL,         SDAN_PART_TAIL + 2,       R, 12,      0, 29, { 5,   2'000,       0}},
        {"left wing",         SDAN_LONG_FLIER, SDAN_WINGS,        WING,                     L, 40,      0,  5, { 5, 360'000, 180'000}},
        {"left wing upright", SDAN_LONG_FLIER, SDAN_WINGS,        WING + 2,                 L, 40, 90'000,  5, { 5, 358'000,  90'000}},
        {"tail's branch",     SDAN_FAN_FLIER,  SDAN_TAIL,         SDAN_PART_TAIL_BRANCH,    R, 40, 90'000,  5, { 5, 354'000, 270'000}},
        {"left antenna",      SDAN_INSECT,     SDAN_ANTENNAE,     SDAN_PART_ANTENNA + 8,    L, 40,      7,  5, { 5, 352'000,       7}},
        {"neck",              SDAN_BIPED,      SDAN_HEAD,         SDAN_PART_NECK + 3,       R, 40,      0,  5, { 5,   3'000,       0}},
        {"skull",             SDAN_BIPED,      SDAN_HEAD,         SDAN_PART_SKULL,          R, 40,      0,  5, { 5,  10'000,       0}},
        {"jaw",               SDAN_BIPED,      SDAN_HEAD,         SDAN_PART_JAW,            R, 40,      0,  5, { 5,  11'000,       0}},
        {"right mandible",    SDAN_INSECT,     SDAN_HEAD,         SDAN_PART_RIGHT_MANDIBLE, R, 40,      0,  5, { 5,  11'000,       0}},
        {"left mandible",     SDAN_INSECT,     SDAN_HEAD,         SDAN_PART_LEFT_MANDIBLE,  R, 40,      0,  5, { 5,   9'000,       0}},
        {"body",              SDAN_BIPED,      SDAN_BODY,         SDAN_PART_BODY,           R, 40,      7,  5, { 5,       0,       7}},
    };
    // clang-format on
    const auto of_back_legs = make_animation(40);
    for (const auto& c : cases) {
        SDANT_animal& animal = compose(c.animal);
        const auto of_region = make_animation(c.frames, 10, c.z);
        animal.states[SDAN_BACK_LIMBS].animation = of_back_legs.get();
        animal.states[c.region].animation = of_region.get();
        sdan_apply_animation_frame(animal, c.frame);
        const SDT_component& part = placed(animal, c.region, c.type, c.side);
        EXPECT_EQ(std::tie(part.x_angle, part.y_angle, part.z_angle),
                  std::tie(c.expected.x, c.expected.y, c.expected.z))
            << c.what;
    }
}

// In each motion, such as running, the limbs, the tail and other regions have animations of their own. The
// motion begins again when the animation of the back legs is over: standing after 120 frames, running after
// 24. A motion that doesn't exist (7) is logged as an error and replaced by running.
TEST_F(animation, the_animation_of_the_back_legs_sets_the_length_of_a_cycle) {
    const Own_folder folder;
    const Error_log log;
    SDANT_animal& animal = compose(SDAN_SLOPING);
    SDANT_anim_slot slot = {.animal = &animal, .design = 0, .motion = SDAN_STAND, .frame = 119};
    sdan_animate_animal(slot);  // moves the animal to the next frame
    EXPECT_EQ(slot.frame, 0);
    // The animal's body has no animation, so it must have kept its angle.
    EXPECT_EQ(placed(animal, SDAN_BODY, SDAN_PART_BODY).x_angle, animal.rest_angles.x);
    EXPECT_NE(animal.rest_angles.x, 0);

    slot = {.animal = &animal, .design = 0, .motion = 7, .frame = 100};
    sdan_animate_animal(slot);
    EXPECT_EQ(slot.frame, 101 % 24);
    EXPECT_EQ(animal.states[SDAN_BACK_LIMBS].animation, sdan_find_animation("bk_leg4_run1"));
    EXPECT_THAT(log.text(), HasSubstr("Unrecognised Animation 7"));
}

// Saves an animation with 30 frames and appends the file to another animation, which has 50. An animation can
// have 1,000 frames at most.
TEST_F(animation, animations_can_be_saved_loaded_and_appended) {
    const Own_folder folder;
    sy_make_folder("animations");
    const char* const path = "animations/sdan_hop.anim";
    auto block = make_animation(30, 15, -1'000);
    block->reserved[1] = 9;  // an unused field, which the file must keep
    ASSERT_EQ(sdan_save_animation("hop", *block), 0);
    ASSERT_EQ(sdan_migrate_animation(path), 0);
    EXPECT_EQ(sy_file_size(path), 144'016);

    block = make_animation(50, 3);
    ASSERT_EQ(sdan_add_animation(path, *block), 0);
    EXPECT_EQ(block->frame_count, 80u);
    EXPECT_EQ(block->pairing_offset, 3u);
    // make_animation sets x to the number of the frame. So the frames 0 to 49 must be unchanged, the frames
    // 50 to 79 are the file's frames 0 to 29, and frame 80 wasn't overwritten.
    for (const auto& [frame, x] : {std::pair{49, 49}, {50, 0}, {79, 29}, {80, 80}})
        EXPECT_EQ(block->frames[frame].joints[0].x, x);

    ASSERT_EQ(sdan_load_animation(path, *block), 0);
    EXPECT_EQ(std::tie(block->frame_count, block->pairing_offset, block->reserved[1]),
              std::tuple(30u, 15u, 9u));
    EXPECT_EQ(block->frames[29].joints[11].z, 359'000)
        << "angles are read as 0 to 359,999; this one was -1,000";

    block->frame_count = 971;
    EXPECT_EQ(sdan_add_animation(path, *block), 1);
    block->frame_count = 970;
    EXPECT_EQ(sdan_add_animation(path, *block), 0);

    const std::string saved = read_text(path);
    // Names that could be a path, and empty animations, are refused.
    for (const char* name : {"", "../hop", "a\\b", ".hop"}) EXPECT_EQ(sdan_save_animation(name, *block), 1);
    block->frame_count = 0;
    EXPECT_EQ(sdan_save_animation("hop", *block), 1);
    EXPECT_TRUE(read_text(path) == saved);
}

// Tries files that are missing, too short, or have no frames or too many. The animation in memory (`block`)
// must stay as it was.
TEST_F(animation, a_bad_animation_file_is_logged_and_changes_nothing) {
    const Own_folder folder;
    // Returns the content of a file that claims to have this number of frames.
    const auto bytes = [](uint32_t frames) {
        return std::string(reinterpret_cast<const char*>(make_animation(frames).get()),
                           sizeof(SDANT_animation));
    };
    write_text("short", bytes(30).substr(0, 100));
    write_text("empty", bytes(0));
    write_text("long", bytes(1'001));
    const auto block = make_animation(50, 3, 7), before = make_animation(50, 3, 7);  // any animation
    for (const auto& [path, entry] : {std::pair{"missing", "Unable to open File missing"},
                                      {"short", "Error loading File short ( Items read 0 pos 100)"},
                                      {"empty", "not 0"},
                                      {"long", "not 1001"}}) {
        const Error_log log;
        EXPECT_EQ(sdan_load_animation(path, *block), 1);
        EXPECT_EQ(sdan_add_animation(path, *block), 1);
        EXPECT_EQ(sdan_migrate_animation(path), 1);
        EXPECT_EQ(memcmp(block.get(), before.get(), sizeof *block), 0) << path;
        EXPECT_THAT(log.text(), HasSubstr(entry));
    }
}

}  // namespace
