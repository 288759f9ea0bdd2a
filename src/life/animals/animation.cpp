#include "life/animals/animation.h"

#include "base/utility.h"

// ---- the angles of one part of an animal

constexpr int LEFT_MANDIBLE_JOINT = SD_JOINTS;  // the extra entry at the end of SDANT_chain::angles
constexpr int FIRST_LEFT_TAIL_JOINT = 6;  // in a tail that is a fan or a fin: first joint of its left side

int sdan_det_joint(int32_t type) {
    if (type >= SDAN_PART_ANTENNA) return type - SDAN_PART_ANTENNA;
    if (type >= SDAN_PART_WING) return type - SDAN_PART_WING;
    if (type == SDAN_PART_LEFT_MANDIBLE) return LEFT_MANDIBLE_JOINT;
    if (type >= SDAN_PART_JAW) return SDAN_JAW_JOINT;  // a jaw or a right mandible
    if (type == SDAN_PART_SKULL) return SDAN_SKULL_JOINT;
    if (type >= SDAN_PART_NECK) return type - SDAN_PART_NECK;
    if (type >= SDAN_PART_TAIL_BRANCH) return type - SDAN_PART_TAIL_BRANCH + FIRST_LEFT_TAIL_JOINT;
    if (type >= SDAN_PART_TAIL) return type - SDAN_PART_TAIL;
    if (type >= SDAN_PART_LIMB) return type - SDAN_PART_LIMB;
    return 0;  // only the body is left: its single joint is joint 0
}

static const SDT_frame& read_frame(const SDANT_anim_state& state, const SDANT_chain& chain) {
    const SDANT_animation& animation = *state.animation;
    // No loaded animation is empty. This only keeps the division below from failing.
    if (animation.frame_count == 0) return animation.frames[state.frame % SDAN_MAX_FRAMES];
    const uint64_t frame = uint64_t(state.frame) + (chain.paired ? animation.pairing_offset : 0);
    return animation.frames[frame % animation.frame_count];
}

// The left mandible turns as far to one side of the skull's direction as the right mandible does to the
// other.
static SDT_joint_angles det_left_mandible_angles(const SDT_frame& frame) {
    SDT_joint_angles angles = frame.joints[SDAN_JAW_JOINT];
    angles.y = mt_wrap_angle(2 * frame.joints[SDAN_SKULL_JOINT].y - angles.y);
    return angles;
}

// `frame` has the angles of the right side. The left side is its mirror image.
static SDT_joint_angles det_part_angles(const SDT_frame& frame, int32_t type, SDANT_region region,
                                        bool is_left) {
    if (type == SDAN_PART_LEFT_MANDIBLE) return det_left_mandible_angles(frame);
    const SDT_joint_angles right = frame.joints[sdan_det_joint(type)];
    // Only tails that are fins or fans have a left half: the parts from SDAN_PART_TAIL_BRANCH on.
    const bool is_left_of_tail = region == SDAN_TAIL && type >= SDAN_PART_TAIL_BRANCH;
    if (!is_left && !is_left_of_tail) return right;
    // Limbs and antennae don't turn about z: only the z angles of tails and wings are mirrored.
    SDT_joint_angles left = {right.x, MT_TURN - right.y, right.z};
    if (is_left_of_tail) left.z = MT_TURN - right.z;
    constexpr int32_t UPSIDE_DOWN = MT_TURN / 2;  // the left wing is a right wing that is turned over
    if (region == SDAN_WINGS) left.z = MT_TURN - (right.z + UPSIDE_DOWN) % MT_TURN;
    return left;
}

// ---- the whole animal

void sdan_install_motion(SDANT_animal& animal, uint8_t motion) {
    if (motion >= SDAN_MOTIONS) {
        UT_ERROR("Unrecognised Animation %x", motion);
        motion = SDAN_RUN;
    }
    for (int region = 0; region < SDAN_REGIONS; ++region)
        // A body without an animation keeps its rest angles.
        if (region != SDAN_BODY || animal.states[region].animation)
            animal.states[region].animation = animal.motions[motion].animations[region];
}

uint32_t sdan_det_cycle_frames(const SDANT_animal& animal) {
    const SDANT_animation* legs = animal.states[SDAN_BACK_LIMBS].animation;
    return legs && legs->frame_count ? legs->frame_count : 1;
}

void sdan_apply_animation_frame(SDANT_animal& animal, uint16_t frame) {
    for (SDANT_anim_state& state : animal.states) state.frame = frame;
    const uint32_t cycle = sdan_det_cycle_frames(animal);
    if (animal.half_cycle) animal.states[SDAN_FRONT_LIMBS].frame = (frame + cycle / 2) % cycle;

    for (int i = 0; i < animal.part_count; ++i) {
        const SDT_component& part = animal.parts[i];
        const SDANT_region region = sdan_region_of(part);
        const SDANT_anim_state& state = animal.states[region];
        SDANT_chain& chain = sdan_chain_of(animal, part);
        SDT_joint_angles& angles = chain.angles[sdan_det_joint(part.type)];
        if (state.animation)
            angles = det_part_angles(read_frame(state, chain), part.type, region, chain.mirrored);
        else if (region == SDAN_BODY)
            angles = animal.rest_angles;
    }
}

// Poses the animal `frames_on` frames after slot.frame, and returns the number of that frame. Its motion is
// installed again each time, because all animals of a kind share the record slot.animal.
static uint16_t install_and_pose(const SDANT_anim_slot& slot, uint32_t frames_on) {
    sdan_install_motion(*slot.animal, slot.motion);
    const auto frame = uint16_t((slot.frame + frames_on) % sdan_det_cycle_frames(*slot.animal));
    sdan_apply_animation_frame(*slot.animal, frame);
    return frame;
}

void sdan_pose_animal(const SDANT_anim_slot& slot) {
    install_and_pose(slot, 0);
}

void sdan_animate_animal(SDANT_anim_slot& slot) {
    slot.frame = install_and_pose(slot, 1);
}
