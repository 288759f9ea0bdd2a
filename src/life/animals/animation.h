// animation.h: the key frames by which animals move, their files, and posing an animal by them.
#pragma once
#include <string>

#include "life/animals/animal.h"

constexpr uint32_t SDAN_MAX_FRAMES = 1'000;
struct SDANT_animation {  // lies in its file as it is here
    uint32_t frame_count = 1;
    uint32_t pairing_offset = 0;  // frames by which the left limb of a pair runs ahead
    uint32_t reserved[2] = {};
    SDT_frame frames[SDAN_MAX_FRAMES] = {};
};
static_assert(sizeof(SDANT_animation) == 144'016);

// ---- files. Each of these returns 0, or 1 after an entry, and then has changed nothing.
std::string sdan_animation_path(const char* name);                  // "animations/sdan_NAME.anim"
int sdan_check_animation_name(const char* name);                    // it must not lead out of that folder
int sdan_load_animation(const char* path, SDANT_animation& block);  // whole, with 1 to 1,000 frames
int sdan_add_animation(const char* path, SDANT_animation& block);   // appends the file's, up to 1,000 in all
int sdan_save_animation(const char* name, const SDANT_animation& block);
// Reads an animation file and writes it back. Only tests call this.
int sdan_migrate_animation(const char* path);

// ---- those that animals play
constexpr int SDAN_ANIMATIONS = 64;
extern const char* const sdan_animation_names[SDAN_ANIMATIONS];
void sdan_load_animations();  // start-up; where a file is no good, a single frame of zeros plays
const SDANT_animation* sdan_find_animation(const char* name);  // null when there is none of that name

// ---- posing
struct SDANT_anim_slot {  // what one animal has for itself
    SDANT_animal* animal;
    uint8_t design;  // number among the planet's
    uint8_t motion;  // SDAN_STAND and so on
    uint16_t frame;
};
// Gives each region its animation of that motion; a body at rest stays so. An unknown motion is logged: it
// runs.
void sdan_install_motion(SDANT_animal& animal, uint8_t motion);
uint32_t sdan_det_cycle_frames(const SDANT_animal& animal);  // those of the back limbs, as installed
// Sets the angles of all joints. A region whose animation is shorter than the cycle starts over.
void sdan_apply_animation_frame(SDANT_animal& animal, uint16_t frame);
void sdan_pose_animal(const SDANT_anim_slot& slot);  // in the slot's motion and frame
void sdan_animate_animal(SDANT_anim_slot& slot);     // the same, one frame on

int sdan_det_joint(int32_t part_type);  // which of its chain's angles turn a part
