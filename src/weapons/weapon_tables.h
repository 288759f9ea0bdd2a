// weapon_tables.h: what every gun, beam weapon and missile does and costs.
//
// weapons/ holds what weapons do, and what they leave behind. Begin here.
//
// Weapon mounts and missile racks name a weapon by its row in one of three tables: guns, beam weapons,
// missiles. Human and alien weapons have rows of their own. Code must ask the fields of a row (`kind`,
// `alien`) and not compare row numbers, except with the counts below. Fields below "set at start-up" are
// written once, when the models of the weapons are built; the others never change.
#pragma once
#include <cstdint>

constexpr int HWGN_GUN_COUNT = 38, HWGNBM_BEAM_COUNT = 20, HWMS_MISSILE_COUNT = 38;
constexpr int HWGN_SPARK_COUNT = 2;     // sparks, which are the first rows of the gun table
constexpr int HWMS_RELEASED_COUNT = 2;  // small missiles that larger ones release: the first rows

enum HWGNT_kind : uint8_t {
    HWGN_RAIL_GUN,
    HWGN_PLASMA,
    HWGN_LASER,
    HWGN_COLLECTOR,
    HWGN_NO_WEAPON,  // the kind of a spark, or of an empty mount
};

// Where a weapon's cell begins in the texture of shots (BM_SHOTS_SLOT), or for a laser in that of guns
// (BM_GUNS_SLOT): 0 to 1.
struct HWT_texture_offset {
    float u, v;
};

struct HWT_colours {
    int32_t shades[3];  // 0xRRGGBB, from the middle of a spark outwards
};

struct HWGNT_gun_def {
    uint8_t type;  // the row's own number
    char name[32];
    HWGNT_kind kind;
    bool alien;
    int32_t size_class;  // 0 for C-1, 1 for C-2 and so on; fits mounts of this class and higher ones
    int32_t strength;    // damage that destroys the gun once it is mounted
    float speed;         // of a rail gun's shot or a spark, units a tick
    int32_t shield_damage, hull_damage;  // of each hit; of a laser in each tick
    int32_t size;                        // half the length of a shot; of a spark its whole length
    uint32_t life_or_range;              // a shot's life in ticks; if 1,000 or more, a laser's range in units
    uint16_t low_price, high_price;      // pounds
    int32_t mass;                        // tons
    HWT_colours colours;                 // of a spark
    HWT_texture_offset bolt, pulse;      // of a shot or a laser's beam; of a laser's pulses
    // set at start-up
    int32_t model_slot = -1;  // row of the Poly Table
};

// Plasma cannons and debris collectors. Fields without a comment mean what they mean for guns.
struct HWGNBMT_beam_def {
    uint8_t type;
    char name[32];
    HWGNT_kind kind;
    bool alien;
    int32_t size_class;
    int32_t strength;
    int32_t shield_damage, hull_damage;  // each hit
    float drag;                          // speed that a ship loses in each tick while the beam holds it
    int32_t speed;                       // units a tick, added to the ship's speed
    uint32_t life_or_reach;              // life of a plasma shot in ticks; reach of a collector in units
    float size;
    float spread;  // distance of the two outer bolts from the middle one in a human plasma shot
    uint16_t low_price, high_price;
    int32_t mass;
    HWT_texture_offset bolt, star;  // an alien plasma shot is drawn with spikes
    // set at start-up
    int32_t model_slot = 0;
};

// Every plasma cannon can also make a continuous beam.
constexpr int HWGNBM_BEAM_JITTER = 4;        // units by which its ends tremble in each tick
constexpr float HWGNBM_BEAM_HALF_WIDTH = 2;  // units

enum HWMST_kind : uint8_t {
    HWMS_WARHEAD,   // damages the hull
    HWMS_ENERGY,    // damages the shield
    HWMS_CLUSTER,   // releases missiles against missiles
    HWMS_MULTIPLE,  // releases missiles against the target
};

// Fields without a comment mean what they mean for guns.
struct HWMST_missile_def {
    uint8_t type;
    char name[32];
    HWMST_kind kind;
    bool alien;
    uint8_t released;     // how many small missiles a cluster or multiple warhead releases
    uint8_t releases[2];  // rows of the missiles that it releases in turn
    float speed;          // units a tick, added to the ship's speed
    int32_t turn_rate;    // thousandths of a degree a tick
    int32_t shield_damage, hull_damage;
    uint16_t low_price, high_price;
    int32_t mass;
    float size;
    int32_t rack_class;  // class of the racks that it fits, -1 for none
    // set at start-up
    float half_size = 0, thickness = 0;
    int32_t model_slot = 0;
};
constexpr int HWMS_MISSILE_LIFE = 500;  // ticks after which every missile explodes

extern HWGNT_gun_def hwgn_gun_defs[HWGN_GUN_COUNT];
extern HWGNBMT_beam_def hwgnbm_beam_defs[HWGNBM_BEAM_COUNT];
extern HWMST_missile_def hwms_missile_defs[HWMS_MISSILE_COUNT];

// These return the row of the largest weapon of this kind and race that fits a mount of this class, or -1 if
// there is none. If several have the same size, the first counts.
int16_t hwgn_find_gun(HWGNT_kind kind, bool alien, int mount_class);
int16_t hwgnbm_find_beam(HWGNT_kind kind, bool alien, int mount_class);
