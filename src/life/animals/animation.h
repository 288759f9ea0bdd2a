// animation.h: the key frames by which animals move, the files with key frames, and functions that pose an
// animal.
#pragma once
#include <string>

#include "life/animals/animal.h"

constexpr uint32_t SDAN_MAX_FRAMES = 1'000;
// The animation of one region of an animal's body. An animation file contains exactly this record.
struct SDANT_animation {
    uint32_t frame_count = 1;
    uint32_t pairing_offset = 0;  // how many frames the left limb of a pair is ahead of the right one
    uint32_t reserved[2] = {};
    SDT_frame frames[SDAN_MAX_FRAMES] = {};
};
static_assert(sizeof(SDANT_animation) == 144'016);

// ---- files. The functions that return int return 0 on success. On failure they log an error, change nothing
// and return 1.
std::string sdan_animation_path(const char* name);  // returns "animations/sdan_NAME.anim"
// Fails if a file of this name could lie outside the folder animations/.
int sdan_check_animation_name(const char* name);
// Reads an animation file into `animation`. Fails if the file is incomplete, has no frames, or has more than
// 1,000.
int sdan_load_animation(const char* path, SDANT_animation& animation);
// Appends the frames of a file to `animation`. Fails if sdan_load_animation would fail, or if there would be
// more than 1,000 frames.
int sdan_add_animation(const char* path, SDANT_animation& animation);
int sdan_save_animation(const char* name, const SDANT_animation& animation);
// Reads an animation file and writes it back with all angles from 0 to below one turn. Only tests call this.
int sdan_migrate_animation(const char* path);

// ---- the animations that animals play
constexpr int SDAN_ANIMATIONS = 64;
extern const char* const sdan_animation_names[SDAN_ANIMATIONS];
// Loads all animations of sdan_animation_names at start-up. An animation whose file is bad gets a single
// frame, with all angles 0.
void sdan_load_animations();
// Returns the animation of this name, or null if there is none.
const SDANT_animation* sdan_find_animation(const char* name);

// ---- posing
// The motion of a single animal. All animals of a kind share one SDANT_animal, which is posed before each of
// them is drawn.
struct SDANT_anim_slot {
    SDANT_animal* animal;
    uint8_t design;  // index of the animal's kind among the planet's designs
    uint8_t motion;  // what the animal does: a SDANT_motion_id
    uint16_t frame;  // number of the motion's animation frame that is shown
};
// Sets the animal's motion, for example walking: each region of its body gets its own animation for it. If
// the body itself has no animation, it keeps its rest angles. If the motion is unknown, logs an error and
// lets the animal run.
void sdan_install_motion(SDANT_animal& animal, uint8_t motion);
// Returns after how many frames the current motion repeats, at least 1: the length of the back limbs'
// animation.
uint32_t sdan_det_cycle_frames(const SDANT_animal& animal);
// Sets the angles of all the animal's joints to this frame of its motion. Shorter animations, for example of
// the tail, are repeated.
void sdan_apply_animation_frame(SDANT_animal& animal, uint16_t frame);
void sdan_pose_animal(const SDANT_anim_slot& slot);  // sets slot.animal's joints to the slot's frame
void sdan_animate_animal(SDANT_anim_slot& slot);  // moves the slot on to its next frame and poses slot.animal

// Returns which joint turns an animal's part of this type: an index into SDANT_chain::angles. For
// example, SDAN_PART_NECK + 2 turns about joint 2 of the neck.
int sdan_det_joint(int32_t part_type);
