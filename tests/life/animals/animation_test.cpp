// Animations: which angles each part of an animal gets from the key frames, and the files that hold them.
#include <gmock/gmock.h>

#include <memory>

#include "base/system.h"
#include "support/files.h"
#include "support/menagerie.h"
#include "support/own_folder.h"

using testing::HasSubstr;

namespace {

struct animation : Menagerie {};

// Returns an animation whose angles show where they come from: x is the frame, y is 1,000 times the joint.
std::unique_ptr<SDANT_animation> numbered(uint32_t frames, uint32_t pairing = 0, int32_t z = 0) {
    auto block = std::make_unique<SDANT_animation>();
    block->frame_count = frames;
    block->pairing_offset = pairing;
    for (int f = 0; f < int(SDAN_MAX_FRAMES); ++f)
        for (int j = 0; j < SD_JOINTS; ++j) block->frames[f].joints[j] = {f, 1'000 * j, z};
    return block;
}

// Left limbs are mirrored, and run `pairing` (10) frames ahead of the right ones. Some parts have angles of
// their own added.
TEST_F(animation, parts_get_the_angles_of_their_joint) {
    constexpr int R = SDAN_RIGHT, L = SDAN_LEFT;
    // clang-format off
    const struct {
        const char* what;
        int animal;  SDANT_region region;  int type, side;
        uint32_t frames;  int32_t z;  uint16_t frame;  // length of the animation, its z angles, current frame
        SDT_joint_angles wanted;
    } cases[] = {
        {"plain",            SDAN_HOOFED,     SDAN_BACK_LIMBS,  13, R, 40,      0,  5, { 5,   1'000,       0}},
        {"paired, mirrored", SDAN_HOOFED,     SDAN_BACK_LIMBS,  13, L, 40,      0,  5, {15, 359'000,       0}},
        {"pair wraps",       SDAN_HOOFED,     SDAN_BACK_LIMBS,  15, L, 40,      7, 35, { 5, 357'000,       7}},
        {"no frames",        SDAN_INSECT,     SDAN_MIDDLE_LIMBS,12, L,  0,      0,  5, { 5, 360'000,       0}},
        {"half a cycle",     SDAN_HOOFED,     SDAN_FRONT_LIMBS, 12, R, 40,      0,  0, {20,       0,       0}},
        {"and past the end", SDAN_HOOFED,     SDAN_FRONT_LIMBS, 12, R, 40,      0, 25, { 5,       0,       0}},
        {"a shorter file",   SDAN_HOOFED,     SDAN_TAIL,        22, R, 12,      0, 29, { 5,   2'000,       0}},
        {"left wing",        SDAN_LONG_FLIER, SDAN_WINGS,       60, L, 40,      0,  5, { 5, 360'000, 180'000}},
        {"left wing upright",SDAN_LONG_FLIER, SDAN_WINGS,       62, L, 40, 90'000,  5, { 5, 358'000,  90'000}},
        {"tail's branch",    SDAN_FAN_FLIER,  SDAN_TAIL,        31, R, 40, 90'000,  5, { 5, 354'000, 270'000}},
        {"left antenna",     SDAN_INSECT,     SDAN_ANTENNAE,    78, L, 40,      7,  5, { 5, 352'000,       7}},
        {"neck",             SDAN_BIPED,      SDAN_HEAD,        43, R, 40,      0,  5, { 5,   3'000,       0}},
        {"skull",            SDAN_BIPED,      SDAN_HEAD,        50, R, 40,      0,  5, { 5,  10'000,       0}},
        {"jaw",              SDAN_BIPED,      SDAN_HEAD,        51, R, 40,      0,  5, { 5,  11'000,       0}},
        {"right mandible",   SDAN_INSECT,     SDAN_HEAD,        53, R, 40,      0,  5, { 5,  11'000,       0}},
        {"left mandible",    SDAN_INSECT,     SDAN_HEAD,        52, R, 40,      0,  5, { 5,   9'000,       0}},
        {"body",             SDAN_BIPED,      SDAN_BODY,         4, R, 40,      7,  5, { 5,       0,       7}},
    };
    // clang-format on
    const auto legs = numbered(40);
    for (const auto& c : cases) {
        SDANT_animal& animal = compose(c.animal);
        const auto block = numbered(c.frames, 10, c.z);
        animal.states[SDAN_BACK_LIMBS].animation = legs.get();
        animal.states[c.region].animation = block.get();
        sdan_apply_animation_frame(animal, c.frame);
        const SDT_component& part = placed(animal, c.region, c.type, c.side);
        EXPECT_EQ(std::tie(part.x_angle, part.y_angle, part.z_angle),
                  std::tie(c.wanted.x, c.wanted.y, c.wanted.z))
            << c.what;
    }
}

// Standing has 120 frames, running 24. A motion that doesn't exist (7) is logged and replaced by running.
TEST_F(animation, the_animation_of_the_back_legs_sets_the_length_of_a_cycle) {
    const Own_folder folder;
    const Error_log log;
    SDANT_animal& animal = compose(SDAN_SLOPING);
    SDANT_anim_slot slot = {&animal, 0, SDAN_STAND, 119};
    sdan_animate_animal(slot);
    EXPECT_EQ(slot.frame, 0);
    EXPECT_EQ(placed(animal, SDAN_BODY, SDAN_PART_BODY).x_angle, animal.rest_angles.x);
    EXPECT_NE(animal.rest_angles.x, 0);

    slot = {&animal, 0, 7, 100};
    sdan_animate_animal(slot);
    EXPECT_EQ(slot.frame, 101 % 24);
    EXPECT_EQ(animal.states[SDAN_BACK_LIMBS].animation, sdan_find_animation("bk_leg4_run1"));
    EXPECT_THAT(log.text(), HasSubstr("Unrecognised Animation 7"));
}

// Appending puts a file's frames behind those in memory, if there is room for 1,000 in all.
TEST_F(animation, animations_can_be_saved_loaded_and_appended) {
    const Own_folder folder;
    sy_make_folder("animations");
    const char* const path = "animations/sdan_hop.anim";
    auto block = numbered(30, 15, -1'000);
    block->reserved[1] = 9;
    ASSERT_EQ(sdan_save_animation("hop", *block), 0);
    ASSERT_EQ(sdan_migrate_animation(path), 0);
    EXPECT_EQ(sy_file_size(path), 144'016);

    block = numbered(50, 3);
    ASSERT_EQ(sdan_add_animation(path, *block), 0);
    EXPECT_EQ(block->frame_count, 80u);
    EXPECT_EQ(block->pairing_offset, 3u);
    for (const auto& [frame, x] : {std::pair{49, 49}, {50, 0}, {79, 29}, {80, 80}})
        EXPECT_EQ(block->frames[frame].joints[0].x, x);

    ASSERT_EQ(sdan_load_animation(path, *block), 0);
    EXPECT_EQ(std::tie(block->frame_count, block->pairing_offset, block->reserved[1]),
              std::tuple(30u, 15u, 9u));
    EXPECT_EQ(block->frames[29].joints[11].z, 359'000);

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

// Tries files that are missing, too short, or have no or too many frames.
TEST_F(animation, a_bad_animation_file_is_logged_and_changes_nothing) {
    const Own_folder folder;
    const auto bytes = [](uint32_t frames) {
        return std::string(reinterpret_cast<const char*>(numbered(frames).get()), sizeof(SDANT_animation));
    };
    write_text("short", bytes(30).substr(0, 100));
    write_text("empty", bytes(0));
    write_text("long", bytes(1'001));
    const auto block = numbered(50, 3, 7), before = numbered(50, 3, 7);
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
