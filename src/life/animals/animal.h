// animal.h: the design of one kind of animal, and the fifteen kinds that live on a planet.
//
// life/animals/ builds animals from a seed (this file), bends their joints by key frames (animation.h), draws
// them (render_animal.h) and lets herds of them roam over the surface (herds.h). Begin here.
//
// An animal is a trunk with limbs, wings, a tail, a neck and antennae. Each of these is a chain of parts with
// joints between them. In the animal's own frame x points to the side of the limbs that are called left, y
// down and z forwards. Angles are thousandths of a degree.
#pragma once
#include "mesh/cylinder.h"
#include "mesh/key_frames.h"

// Types of animals. Add new types just before SDAN_TYPES, and read "An animal" in docs/house.md: planets that
// players know must keep their animals.
enum SDANT_type : int32_t {
    SDAN_BIPED,       // two legs and two arms
    SDAN_SLOPING,     // four legs under a body that is tilted forwards or backwards
    SDAN_HOOFED,      // four legs under a level body
    SDAN_INSECT,      // six legs, mandibles and antennae
    SDAN_LONG_FLIER,  // flier with a long tail
    SDAN_FAN_FLIER,   // flier whose tail is a fan of feathers or a fin of skin
    SDAN_TYPES
};

// Types of parts. Where several parts follow each other, as in a neck or a limb, the first has the type given
// here, and each further part one more: the second part of the neck has type 41.
enum : int32_t {
    SDAN_PART_BODY = 4,
    SDAN_PART_LIMB = 12,
    SDAN_PART_FOOT = 15,  // a foot or a hand
    SDAN_PART_TAIL = 20,
    SDAN_PART_TAIL_BRANCH = 31,  // the left side of a tail that is a fan or a fin
    SDAN_PART_NECK = 40,
    SDAN_PART_SKULL = 50,
    SDAN_PART_JAW = 51,
    SDAN_PART_LEFT_MANDIBLE = 52,
    SDAN_PART_RIGHT_MANDIBLE = 53,
    SDAN_PART_WING = 60,
    SDAN_PART_ANTENNA = 70,
};

// The regions of an animal's body. Each plays an animation of its own.
enum SDANT_region : uint8_t {
    SDAN_FRONT_LIMBS,
    SDAN_MIDDLE_LIMBS,
    SDAN_BACK_LIMBS,
    SDAN_WINGS,
    SDAN_ANTENNAE,
    SDAN_TAIL,
    SDAN_HEAD,
    SDAN_BODY,
    SDAN_REGIONS
};
enum SDANT_side { SDAN_RIGHT, SDAN_LEFT };

// Two joints of the region SDAN_HEAD. Its joints 0 to 5 belong to the neck.
constexpr int SDAN_SKULL_JOINT = 10, SDAN_JAW_JOINT = 11;

// The joints of one limb, wing, antenna, tail or neck. Each part reaches from its joint along -z to the next
// joint. The angles of a joint are relative to the animal, not to the joint before it.
struct SDANT_chain {
    // Where the first joint is attached to the body, relative to the body. For antennae: where it is attached
    // to the skull, relative to the skull.
    MTT_vector root;
    float lengths[SD_JOINTS];  // distance from each joint to the next
    // The current pose. The additional last entry is for an insect's left mandible. (The right mandible uses
    // SDAN_JAW_JOINT.)
    SDT_joint_angles angles[SD_JOINTS + 1];
    // True only on left legs and arms. Left and right limbs move in turn: the animation of the left limb is
    // `pairing_offset` frames ahead.
    bool paired;
    bool mirrored;    // true on everything that has a right counterpart: left legs, arms, wings and antennae
    float foot_drop;  // limbs: how far the end of the limb lies below the animal's origin when it stands
};

enum SDANT_motion_id : uint8_t { SDAN_STAND, SDAN_WALK, SDAN_RUN, SDAN_FLY, SDAN_MOTIONS };
struct SDANT_animation;
struct SDANT_motion {
    const SDANT_animation* animations[SDAN_REGIONS];  // null: this region keeps its angles
    float speed;                                      // world units a tick
};
// The animation that one region of an animal is playing.
struct SDANT_anim_state {
    uint32_t frame;  // number of the animation frame that is shown
    const SDANT_animation* animation;
};

constexpr int SDAN_MAX_PARTS = 100;  // more than any animal has (about 60), so nothing checks it
// One kind of animal, with everything that is needed to animate and draw it. All animals of that kind share
// this record: before one of them is drawn, its pose is written here.
struct SDANT_animal {
    SDANT_type type;
    // Roughly the distance from the animal's origin to its farthest vertex. When the animal moves, a vertex
    // can be 1.5 times as far away.
    float radius;
    int32_t part_count;
    // In animals, two fields of SDT_component have a special meaning. `joint` says to which limb, wing, tail
    // or other region the part belongs, and on which side: 2 x SDANT_region + SDANT_side. `world_position` is
    // measured from the animal's origin, along its axes. A left part uses the model of the right part.
    SDT_component parts[SDAN_MAX_PARTS];
    // The joints of each region. The second index is a SDANT_side. Neck, tail and trunk only use SDAN_RIGHT.
    SDANT_chain chains[SDAN_REGIONS][2];
    SDANT_anim_state states[SDAN_REGIONS];
    SDANT_motion motions[SDAN_MOTIONS];
    bool half_cycle;               // the front limbs are half a cycle out of step with the back limbs
    SDT_joint_angles rest_angles;  // angles of the body if the body has no animation
};
inline bool sdan_is_flier(const SDANT_animal& animal) {
    return animal.type == SDAN_LONG_FLIER || animal.type == SDAN_FAN_FLIER;
}
// Returns the height of the animal's origin above the ground when the animal stands.
inline float sdan_standing_height(const SDANT_animal& animal) {
    return animal.chains[SDAN_BACK_LIMBS][SDAN_RIGHT].foot_drop;
}
inline SDANT_region sdan_region_of(const SDT_component& part) {
    return SDANT_region(part.joint / 2);
}
inline SDANT_side sdan_side_of(const SDT_component& part) {
    return SDANT_side(part.joint % 2);
}
inline SDANT_chain& sdan_chain_of(SDANT_animal& animal, const SDT_component& part) {
    return animal.chains[part.joint / 2][part.joint % 2];
}

// One to three rows of spines (horns or plates) that stand on a back, a tail or a skull, side by side.
struct SDANT_spine_row {
    bool plates;          // the spines are plates instead of horns
    int32_t rows, items;  // `items` is the number of spines in each row
    // Angles around the body's axis at which the first and the last row of spines stand: 0 is the top of the
    // back.
    int32_t row_start_angle, row_end_angle;
    int32_t item_start_angle, item_end_angle;  // tilt of the first and last spine of a row
    bool web;                                  // skin is stretched between the spines of a row
    float first_size, middle_size, last_size;  // heights of the first, middle and last spine
    float width_factor, depth_factor;          // width and depth of the first spine; others in proportion
    int32_t u, v;                              // added to the texture coordinates of the spines, in texels
    float start_y;     // where the spines begin, from the axis of the body, tail or skull; negative is up
    float length;      // of a row of spines on a back or tail
    float extra_step;  // only on skulls: added to the step along z from spine to spine
};

// An animal with its skin, and the sizes to which its parts are fitted. Assign {} for an empty design.
struct SDANT_animal_design {
    SDANT_animal animal;
    uint16_t texture;        // slot in bm_textures
    int32_t u_shift;         // in texels; the texture shows two skins side by side, at 0 and at 100
    SDANT_spine_row spines;  // spines on the back; spines on tail and head are made to match
    SDT_cyl_comp body;       // the solid from which the body was made
};

constexpr int SDAN_PLANET_ANIMALS = 15;
constexpr int SDAN_FIRST_FLIER = 9;  // designs 0 to 8 of a planet walk, designs 9 to 14 fly
struct SDANT_animal_db {
    int32_t count;  // number of finished designs
    SDANT_animal_design designs[SDAN_PLANET_ANIMALS];
};
extern SDANT_animal_db sdan_animal_db;  // the animals of the planet whose surface is loaded

// Loads the meshes of animal parts and the animations, and logs the list of skins. Called at start-up.
void sdan_init();

// Replaces the design by a new random animal of this SDANT_type, using mt_random without seeding it. An
// unknown type gives SDAN_BIPED.
void sdan_compose_animal(SDANT_animal_design& design, int32_t type);
// Replaces the design by animal `index` (0 to 14) of a planet. Seeds mt_random from the star and the planet,
// so the same planet always gets the same animals.
void sdan_create_planet_animal(int32_t hip, int32_t body_no, int index, SDANT_animal_design& design);
// Frees the models of all parts. The animal has no parts afterwards.
void sdan_release_part_meshes(SDANT_animal_design& design);
void sdan_clear_animal_db(SDANT_animal_db& db);
// Multiplies the size of the whole animal by `factor`. Only tests call this.
void sdan_scale_animal(SDANT_animal_design& design, float factor);

// Loads six different skins from textures/animals/, chosen by mt_random, into the slots from
// BM_ANIMAL_SKIN_SLOT on. If there are fewer files, logs an error and leaves the slots as they are.
// Only tests call this.
void sdan_load_animal_textures();
