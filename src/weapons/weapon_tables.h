// weapon_tables.h: what every gun, beam weapon and missile does and costs.
//
// weapons/ is what weapons do, and what is left afterwards. Begin here.
//
// A weapon mount and a missile rack name their weapon by its row. Human and alien weapons are separate rows.
// What a row is, and whose, its columns say: nothing goes by ranges of rows but the counts below.
// The fields below "set at start-up" are written once, while the weapon models are built; all else never
// changes.
#pragma once
#include <cstdint>

constexpr int HWGN_GUN_COUNT = 38, HWGNBM_BEAM_COUNT = 20, HWMS_MISSILE_COUNT = 38;
constexpr int HWGN_SPARK_COUNT = 2;     // the first rows of the guns
constexpr int HWMS_RELEASED_COUNT = 2;  // the first rows of the missiles: what clusters release

enum HWGNT_kind : uint8_t {
    HWGN_RAIL_GUN,
    HWGN_PLASMA,
    HWGN_LASER,
    HWGN_COLLECTOR,
    HWGN_NO_WEAPON,  // a spark, or what an empty mount carries
};

struct HWT_texture_offset {  // into the weapon texture, as a fraction of its 512 texels
    float u, v;
};

struct HWT_colours {
    int32_t shades[3];  // 0xRRGGBB, from the core outwards
};

struct HWGNT_gun_def {
    uint8_t type;  // its own row
    char name[32];
    HWGNT_kind kind;
    bool alien;
    int32_t size_class;                  // 0 for C-1, 1 for C-2 ...; a mount's class must be as high
    int32_t strength;                    // damage that destroys the ship component carrying it
    float speed;                         // units a tick, of a rail-gun shot or a spark
    int32_t shield_damage, hull_damage;  // each hit; lasers: each tick
    int32_t size;                        // half the length of a bolt; of a spark its length
    uint32_t life_or_range;              // below 1,000 the life in ticks, else a laser's range in units
    uint16_t low_price, high_price;      // pounds
    int32_t mass;                        // tons, as cargo
    HWT_colours colours;                 // of a spark's line
    HWT_texture_offset bolt, pulse;      // a rail gun's bolt or a laser's beam; a laser's pulses
    // set at start-up
    int32_t model_slot = -1;  // row of the Poly Table
};

// Plasma cannons and debris collectors.
struct HWGNBMT_beam_def {
    uint8_t type;
    char name[32];
    HWGNT_kind kind;
    bool alien;
    int32_t size_class;
    int32_t strength;
    int32_t shield_damage, hull_damage;  // each hit
    float drag;                          // speed that a ship loses each tick in the continuous beam
    int32_t speed;                       // units a tick, before the ship's own
    uint32_t life_or_reach;              // plasma: ticks; collector: units
    float size;
    float spread;  // plasma: how far the two side bolts of a human shot stand off
    uint16_t low_price, high_price;
    int32_t mass;
    HWT_texture_offset bolt, star;  // an alien shot has a star of spikes
    // set at start-up
    int32_t model_slot = 0;
};

// The continuous beam of every plasma cannon.
constexpr int HWGNBM_BEAM_JITTER = 4;        // units, either way, each tick
constexpr float HWGNBM_BEAM_HALF_WIDTH = 2;  // units

enum HWMST_kind : uint8_t {
    HWMS_WARHEAD,   // damages the hull
    HWMS_ENERGY,    // damages the shield
    HWMS_CLUSTER,   // releases missiles against missiles
    HWMS_MULTIPLE,  // releases missiles against the target
};

struct HWMST_missile_def {
    uint8_t type;
    char name[32];
    HWMST_kind kind;
    bool alien;
    uint8_t released;     // how many missiles a cluster or multiple warhead releases,
    uint8_t releases[2];  // of these rows in turn
    float speed;          // units a tick, before the ship's own
    int32_t turn_rate;    // thousandths of a degree a tick
    int32_t shield_damage, hull_damage;
    uint16_t low_price, high_price;
    int32_t mass;
    float size;
    int32_t rack_class;  // -1: fits no rack
    // set at start-up
    float half_size = 0, thickness = 0;
    int32_t model_slot = 0;
};
constexpr int HWMS_MISSILE_LIFE = 500;  // ticks until any missile explodes by itself

extern HWGNT_gun_def hwgn_gun_defs[HWGN_GUN_COUNT];
extern HWGNBMT_beam_def hwgnbm_beam_defs[HWGNBM_BEAM_COUNT];
extern HWMST_missile_def hwms_missile_defs[HWMS_MISSILE_COUNT];

// The row of the largest of that kind that a mount of that class carries, the first of several; -1 none.
int16_t hwgn_find_gun(HWGNT_kind kind, bool alien, int mount_class);
int16_t hwgnbm_find_beam(HWGNT_kind kind, bool alien, int mount_class);
