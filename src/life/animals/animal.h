// animal.h: the design of one kind of animal, and the fifteen of a planet.
//
// life/animals/ grows animals from a seed (here), bends their joints by key frames (animation.h), draws them
// (render_animal.h) and lets them roam over the surface (herds.h). Begin here.
//
// An animal is a body with chains of parts: limbs, wings, tail, neck, antennae. In its own frame x runs
// sideways, y down and z forwards. Angles are thousandths of a degree.
#pragma once
#include "mesh/cylinder.h"
#include "mesh/key_frames.h"

enum SDANT_type : int32_t {
    SDAN_BIPED,       // two legs and two arms
    SDAN_SLOPING,     // four legs under a body that is pitched up or down
    SDAN_HOOFED,      // four legs under a level body
    SDAN_INSECT,      // six legs, mandibles and antennae
    SDAN_LONG_FLIER,  // with a long tail
    SDAN_FAN_FLIER,   // with a fan or a fin
    SDAN_TYPES
};

enum : int32_t {  // types of parts. Along a chain they count up from its first.
    SDAN_PART_BODY = 4,
    SDAN_PART_LIMB = 12,
    SDAN_PART_FOOT = 15,  // or hand
    SDAN_PART_TAIL = 20,
    SDAN_PART_TAIL_BRANCH = 31,  // the left half of a fan or fin: joints 6 to 10, mirrored
    SDAN_PART_NECK = 40,
    SDAN_PART_SKULL = 50,
    SDAN_PART_JAW = 51,
    SDAN_PART_LEFT_MANDIBLE = 52,
    SDAN_PART_RIGHT_MANDIBLE = 53,
    SDAN_PART_WING = 60,
    SDAN_PART_ANTENNA = 70,
};

// What plays one animation.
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

// The joints of one limb, wing, antenna and so on. A piece reaches along -z of its joint, and each joint's
// angles hold in the animal's frame, whatever those before it are.
constexpr int SDAN_SKULL_JOINT = 10, SDAN_JAW_JOINT = 11;  // of the head; its neck has 0 to 5
struct SDANT_chain {
    MTT_vector root;           // in the body's frame; of antennae in the skull's
    float lengths[SD_JOINTS];  // from each joint to the next
    // Current ones, and a last for the left mandible, which mirrors the jaw's joint.
    SDT_joint_angles angles[SD_JOINTS + 1];
    bool paired;      // runs ahead by the animation's pairing offset
    bool mirrored;    // a left one
    float foot_drop;  // limbs: how far below the origin they end at rest
};

enum SDANT_motion_id : uint8_t { SDAN_STAND, SDAN_WALK, SDAN_RUN, SDAN_FLY, SDAN_MOTIONS };
struct SDANT_animation;
struct SDANT_motion {
    const SDANT_animation* animations[SDAN_REGIONS];  // null: none
    float speed;                                      // a tick
};
struct SDANT_anim_state {
    uint32_t frame;
    const SDANT_animation* animation;
};

constexpr int SDAN_MAX_PARTS = 100;
// All that is needed to animate and draw it. Animals of a kind share one, and take turns in posing it.
struct SDANT_animal {
    SDANT_type type;
    float radius;  // with every part in its place but unturned: the true reach is up to 30 % more
    int32_t part_count;
    // Their `joint` is 2 x region + side of their chain, their `world_position` the place in the animal's
    // frame. The two parts of a pair share a model.
    SDT_component parts[SDAN_MAX_PARTS];
    SDANT_chain chains[SDAN_REGIONS][2];  // by side; what is single is SDAN_RIGHT
    SDANT_anim_state states[SDAN_REGIONS];
    SDANT_motion motions[SDAN_MOTIONS];
    bool half_cycle;               // the front limbs are half a cycle out of step with the back ones
    SDT_joint_angles rest_angles;  // of a body without an animation
};
inline bool sdan_is_flier(const SDANT_animal& animal) {
    return animal.type == SDAN_LONG_FLIER || animal.type == SDAN_FAN_FLIER;
}
inline float sdan_standing_height(const SDANT_animal& animal) {  // of its origin above the ground
    return animal.chains[SDAN_BACK_LIMBS][SDAN_RIGHT].foot_drop;
}
inline SDANT_chain& sdan_chain_of(SDANT_animal& animal, const SDT_component& part) {
    return animal.chains[part.joint / 2][part.joint % 2];
}

// Up to three rows of horns or plates along a turned part.
struct SDANT_spine_row {
    bool plates;
    int32_t rows, items;                       // items of each row
    int32_t row_start_angle, row_end_angle;    // roll about the part's axis
    int32_t item_start_angle, item_end_angle;  // tilt along a row
    bool web;                                  // skin between the items
    float first_size, middle_size, last_size;  // heights along a row
    float width_factor, depth_factor;          // of an item of the first size
    int32_t u, v;                              // texels added to the items'
    MTT_vector origin;
    float length;
};

struct SDANT_animal_design {  // {} is an empty one
    SDANT_animal animal;
    // What its builders go by.
    uint16_t texture;  // slot in bm_textures
    int32_t u_shift;   // texels to the skin that it wears, of the two on its texture
    SDANT_spine_row spines;
    SDT_cyl_comp body;
};

constexpr int SDAN_PLANET_ANIMALS = 15;
constexpr int SDAN_FIRST_FLIER = 9;  // a planet's designs before it walk
struct SDANT_animal_db {
    int32_t count;
    SDANT_animal_design designs[SDAN_PLANET_ANIMALS];
};
extern SDANT_animal_db sdan_animal_db;  // of the planet whose surface is loaded

void sdan_init();  // start-up: part meshes, animations, the list of skins

// Replaces the design by a new animal, from wherever mt_random stands; an unknown type gives SDAN_BIPED.
void sdan_compose_animal(SDANT_animal_design& design, int32_t type);
// The same for that animal of a planet, which is always the same one. Seeds mt_random.
void sdan_create_planet_animal(int32_t hip, int32_t body_no, int index, SDANT_animal_design& design);
void sdan_release_part_meshes(SDANT_animal_design& design);  // leaves it without parts
void sdan_clear_animal_db(SDANT_animal_db& db);
// Multiplies the size of the whole animal by `factor`. Only tests call this.
void sdan_scale_animal(SDANT_animal_design& design, float factor);

// Loads six different skins from textures/animals/, chosen by mt_random, into the slots from
// BM_ANIMAL_SKIN_SLOT on. If there are fewer files, logs an error and leaves the slots as they are.
// Only tests call this.
void sdan_load_animal_textures();
