#include <algorithm>
#include <cstring>

#include "base/memory.h"
#include "base/system.h"
#include "base/utility.h"
#include "life/animals/animation.h"

// clang-format off
const char* const sdan_animation_names[SDAN_ANIMATIONS] = {
    "none", "body_run1", "body_stand1", "body_fly1",
    "fr_leg_run1", "bk_leg2_run1", "bk_leg4_run1", "fr_arm_run1",
    "fr_leg_run_insect1", "md_leg_run_insect1", "bk_leg_run_insect1",
    "fr_leg_walk_insect1", "md_leg_walk_insect1", "bk_leg_walk_insect1",
    "ant_run9_insect1", "ant_stand9_insect1",
    "fr_leg_stand1", "bk_leg2_stand1", "bk_leg4_stand1", "fr_arm_stand1",
    "fr_leg_stand_insect1", "md_leg_stand_insect1", "bk_leg_stand_insect1",
    "tail_fan_run1", "tail_fan_run2", "tail4_run1", "tail4_run2", "tail4_run3",
    "tail6_run1", "tail6_run2", "tail6_run3",
    "tail_fan_stand1", "tail_fan_stand2", "tail4_stand1", "tail4_stand3",
    "tail6_stand1", "tail6_stand2", "tail6_stand3",
    "head_neck4_run1", "head_neck4_run2", "head_neck4_run3", "head_neck4_run4", "head_neck4_run5",
    "head_neck6_run1", "head_neck6_run2",
    "head_neck4_stand1", "head_neck4_stand2", "head_neck4_stand3", "head_neck4_stand4", "head_neck4_stand5",
    "head_neck6_stand1", "head_neck6_stand2", "head_neck4_mand_stand3",
    "head_neck4_fly1", "tail4_fly1", "tail_fan_fly1", "tail_fan_fly2",
    "wing_stand1", "wing_run1", "wing_fly1", "bk_leg_fly1",
    "fr_leg_walk1", "bk_leg_walk1", "tail4_walk1",
};
// clang-format on

static SDANT_animation* library;  // the loaded animations, in the order of sdan_animation_names

std::string sdan_animation_path(const char* name) {
    return std::string("animations/sdan_") + name + ".anim";
}

int sdan_check_animation_name(const char* name) {
    if (sy_is_plain_name(name)) return 0;
    UT_ERROR("Invalid animation name \"%s\"", name);
    return 1;
}

static bool has_valid_frame_count(const SDANT_animation& animation, const char* path) {
    if (animation.frame_count >= 1 && animation.frame_count <= SDAN_MAX_FRAMES) return true;
    UT_ERROR("File %s : an animation has 1 to %u frames, not %u", path, SDAN_MAX_FRAMES,
             animation.frame_count);
    return false;
}

// Brings all angles into the range of one turn. Returns a buffer that the next call overwrites, or null
// after logging an error.
static const SDANT_animation* read_file(const char* path) {
    static SDANT_animation* animation = in_malloc_array<SDANT_animation>(1, "Animation File");
    if (!sy_file_exists(path)) {
        UT_ERROR("Unable to open File %s", path);
        return nullptr;
    }
    if (ut_load_file(path, animation, sizeof *animation) || !has_valid_frame_count(*animation, path))
        return nullptr;
    for (SDT_frame& frame : animation->frames)
        for (SDT_joint_angles& joint : frame.joints)
            for (int32_t* angle : {&joint.x, &joint.y, &joint.z})
                if (*angle < 0 || *angle >= MT_TURN) *angle = mt_wrap_angle(*angle);
    return animation;
}

int sdan_load_animation(const char* path, SDANT_animation& animation) {
    const SDANT_animation* file = read_file(path);
    if (!file) return 1;
    animation = *file;
    return 0;
}

int sdan_add_animation(const char* path, SDANT_animation& animation) {
    const SDANT_animation* file = read_file(path);
    if (!file) return 1;
    if (animation.frame_count > SDAN_MAX_FRAMES - file->frame_count) {
        UT_ERROR("No room for the %u frames of File %s after %u", file->frame_count, path,
                 animation.frame_count);
        return 1;
    }
    std::copy_n(file->frames, file->frame_count, animation.frames + animation.frame_count);
    animation.frame_count += file->frame_count;
    return 0;
}

int sdan_save_animation(const char* name, const SDANT_animation& animation) {
    if (sdan_check_animation_name(name)) return 1;
    const std::string path = sdan_animation_path(name);
    return has_valid_frame_count(animation, path.c_str())
               ? ut_save_file(path.c_str(), &animation, sizeof animation)
               : 1;
}

int sdan_migrate_animation(const char* path) {
    const SDANT_animation* file = read_file(path);
    return file ? ut_save_file(path, file, sizeof *file) : 1;
}

void sdan_load_animations() {
    if (!library) library = in_malloc_array<SDANT_animation>(SDAN_ANIMATIONS, "Animations");
    for (int i = 0; i < SDAN_ANIMATIONS; ++i) {
        library[i].frame_count = std::max(library[i].frame_count, 1u);  // stays 1 if the file is bad
        sdan_load_animation(sdan_animation_path(sdan_animation_names[i]).c_str(), library[i]);
    }
}

const SDANT_animation* sdan_find_animation(const char* name) {
    for (int i = 0; i < SDAN_ANIMATIONS; ++i)
        if (strcmp(name, sdan_animation_names[i]) == 0) return &library[i];
    return nullptr;
}
