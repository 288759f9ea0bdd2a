// weapon_tables.h: what every gun, beam weapon and missile does and costs.
//
// weapons/ holds what weapons do, and what they leave behind. Begin here.
//
// There are three tables: guns, beam weapons (plasma cannons and debris collectors) and missiles. Weapon
// mounts and missile racks store the number of a weapon's row in one of these tables. To find out what a
// weapon is, read the fields `kind` and `alien` of its row, and don't rely on the row's number. Some fields
// of a row are set at start-up, when the models of the weapons are built. After that the tables never change.
#pragma once
#include <cstdint>

constexpr int HWGN_GUN_COUNT = 38, HWGNBM_BEAM_COUNT = 20, HWMS_MISSILE_COUNT = 38;
constexpr int HWGN_SPARK_COUNT = 2;     // the first rows of the gun table are sparks, not guns
constexpr int HWMS_RELEASED_COUNT = 2;  // the first missiles are small ones, which cluster missiles release

enum HWGNT_kind : uint8_t {
    HWGN_RAIL_GUN,
    HWGN_PLASMA,
    HWGN_LASER,
    HWGN_COLLECTOR,
    HWGN_NO_WEAPON,  // for empty mounts, and for the rows of the gun table that are sparks
};

// The picture of a weapon's shots is a cell of a larger texture: of BM_GUNS_SLOT for lasers, otherwise of
// BM_SHOTS_SLOT. u and v are the top left corner of the cell, from 0 to 1.
struct HWT_texture_offset {
    float u, v;
};

struct HWT_colours {
    int32_t shades[3];  // 0xRRGGBB; nothing draws them
};

struct HWGNT_gun_def {
    uint8_t type;  // number of this row in the table
    char name[32];
    HWGNT_kind kind;
    bool alien;
    int32_t size_class;  // 0 for C-1, 1 for C-2 and so on; fits mounts of this class and higher ones
    int32_t strength;    // damage that destroys the gun once it is mounted
    // The first HWGN_SPARK_COUNT rows of the table aren't guns, but kinds of sparks.
    float speed;                         // speed of a rail gun's shot or of a spark, units a tick
    int32_t shield_damage, hull_damage;  // damage by each hit; for a laser, by each tick of its beam
    int32_t size;                        // half the length of a shot, or the whole length of a spark
    uint32_t life_or_range;              // rail guns, sparks: life of a shot in ticks; lasers: range in units
    uint16_t low_price, high_price;      // limits of the market price, pounds
    int32_t mass;                        // tons
    HWT_colours colours;
    HWT_texture_offset bolt, pulse;  // picture of a shot or of a laser's beam; picture of a laser's pulses
    // set at start-up
    int32_t model_slot = -1;  // row of the gun's model in the Poly Table
};

// Plasma cannons and debris collectors. The fields without a comment have the same meaning as in
// HWGNT_gun_def, the record of a gun.
struct HWGNBMT_beam_def {
    uint8_t type;
    char name[32];
    HWGNT_kind kind;
    bool alien;
    int32_t size_class;
    int32_t strength;
    int32_t shield_damage, hull_damage;  // damage by each hit
    float drag;                          // speed that a ship loses in each tick while the beam holds it
    int32_t speed;                       // of a shot, relative to the ship that fires it; units a tick
    uint32_t life_or_reach;              // life of a plasma shot in ticks; reach of a collector in units
    float size;  // half the length of a cannon's shots; for a collector, the radius of its drum
    // Distance between the middle tube of a cannon and the two smaller tubes, to the side and also up or
    // down. In a human shot the two small bolts lie at this distance from the large one.
    float spread;
    uint16_t low_price, high_price;
    int32_t mass;
    HWT_texture_offset bolt, star;  // pictures of a shot, and of the spikes around an alien shot
    // set at start-up
    int32_t model_slot = 0;
};

// Every plasma cannon can also make a continuous beam (weapons/beams.h).
constexpr int HWGNBM_BEAM_JITTER = 4;        // units by which each segment of the beam trembles
constexpr float HWGNBM_BEAM_HALF_WIDTH = 2;  // half the width of the beam, units

enum HWMST_kind : uint8_t {
    HWMS_WARHEAD,   // damages the hull
    HWMS_ENERGY,    // damages the shield
    HWMS_CLUSTER,   // releases small missiles that hunt missiles
    HWMS_MULTIPLE,  // releases smaller missiles that hunt ships
};

// A missile. The fields without a comment have the same meaning as in HWGNT_gun_def, the record of a gun.
struct HWMST_missile_def {
    uint8_t type;
    char name[32];
    HWMST_kind kind;
    bool alien;
    uint8_t released;  // how many missiles a cluster or multiple missile releases
    // The types of the released missiles, as rows of the missile table. A multiple missile releases both
    // types alternately, a cluster missile only the first.
    uint8_t releases[2];
    float speed;        // of the missile, relative to the ship that launches it; units a tick
    int32_t turn_rate;  // thousandths of a degree a tick
    int32_t shield_damage, hull_damage;
    uint16_t low_price, high_price;
    int32_t mass;
    float size;          // half the length of the model
    int32_t rack_class;  // smallest class of racks that the missile fits; -1: it fits no rack
    // set at start-up
    float half_size = 0;
    float thickness = 0;  // half the radius of the model's body
    int32_t model_slot = 0;
};
constexpr int HWMS_MISSILE_LIFE = 500;  // ticks after which every missile explodes

extern HWGNT_gun_def hwgn_gun_defs[HWGN_GUN_COUNT];
extern HWGNBMT_beam_def hwgnbm_beam_defs[HWGNBM_BEAM_COUNT];
extern HWMST_missile_def hwms_missile_defs[HWMS_MISSILE_COUNT];

// Return the row of the largest gun (in hwgn_gun_defs) or beam weapon (in hwgnbm_beam_defs) of this kind and
// race that fits a mount of this size class, or -1 if there is none.
int16_t hwgn_find_gun(HWGNT_kind kind, bool alien, int mount_class);
int16_t hwgnbm_find_beam(HWGNT_kind kind, bool alien, int mount_class);
