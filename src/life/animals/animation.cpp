#include "life/animals/animation.h"

#include "base/utility.h"

// ---- the angles of one part of an animal

constexpr int LEFT_MANDIBLE_JOINT = SD_JOINTS;  // the extra entry at the end of SDANT_chain::angles
constexpr int FIRST_LEFT_TAIL_JOINT = 6;  // in a tail that is a fan or a fin: first joint of its left side

// Returns which joint turns an animal's part of this type: an index into the joints of its limb, wing,
// antenna, tail or neck (SDANT_chain::angles). SDAN_PART_NECK + 2 turns about joint 2 of the neck.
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

// Returns the animation frame that one limb, wing, neck or tail of an animal shows. The left limb of a pair
// is some frames ahead of the right one, so that they move in turn.
static const SDT_frame& read_frame(const SDANT_anim_state& state, const SDANT_chain& chain) {
    const SDANT_animation& animation = *state.animation;
    if (animation.frame_count == 0) return animation.frames[state.frame % SDAN_MAX_FRAMES];
    const uint64_t frame = uint64_t(state.frame) + (chain.paired ? animation.pairing_offset : 0);
    return animation.frames[frame % animation.frame_count];
}

// Returns the angles of the left mandible (half of an insect's pincers): it turns as far to one side of the
// skull's direction as the right mandible does to the other.
static SDT_joint_angles det_left_mandible_angles(const SDT_frame& frame) {
    SDT_joint_angles angles = frame.joints[SDAN_JAW_JOINT];
    angles.y = mt_wrap_angle(2 * frame.joints[SDAN_SKULL_JOINT].y - angles.y);
    return angles;
}

// Returns the angles of an animal's part in this frame of an animation. The frame has the angles of the right
// side; the left side is its mirror image. `is_left` is true for parts of left limbs, wings and antennae.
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

// Starts a motion of the animal, for example walking: each region of its body (legs, tail, head and so on)
// begins its own animation for this motion. If the motion is unknown, logs an error and lets the animal run.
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

// Returns the number of frames after which the animal's motion repeats, at least 1.
uint32_t sdan_det_cycle_frames(const SDANT_animal& animal) {
    const SDANT_animation* legs = animal.states[SDAN_BACK_LIMBS].animation;
    return legs && legs->frame_count ? legs->frame_count : 1;
}

// Poses an animal: sets the angles of all its joints to this frame of its current motion, for example
// walking. Each region of the body, such as limbs or tail, has an animation of its own.
void sdan_apply_animation_frame(SDANT_animal& animal, uint16_t frame) {
    for (SDANT_anim_state& state : animal.states) state.frame = frame;
    const uint32_t cycle = sdan_det_cycle_frames(animal);
    // Front and back limbs move in turn.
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
            angles = animal.rest_angles;  // the animal has no animation for its body
    }
}

// All animals of a kind share the record slot.animal, so this record must be posed again for each animal that
// is drawn. Poses the record for the animal that `slot` describes: sets this animal's motion, and the frame
// that comes `frames_on` frames after slot.frame. Returns the number of the new frame.
static uint16_t install_and_pose(const SDANT_anim_slot& slot, uint32_t frames_on) {
    sdan_install_motion(*slot.animal, slot.motion);
    const auto frame = uint16_t((slot.frame + frames_on) % sdan_det_cycle_frames(*slot.animal));
    sdan_apply_animation_frame(*slot.animal, frame);
    return frame;
}

// Poses the animal in its present frame.
void sdan_pose_animal(const SDANT_anim_slot& slot) {
    install_and_pose(slot, 0);
}

// Moves the animal on to its next frame and poses it.
void sdan_animate_animal(SDANT_anim_slot& slot) {
    slot.frame = install_and_pose(slot, 1);
}
