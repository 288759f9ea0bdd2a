// ship_records.h: a ship design: the ship part, which every ship of the world carries, and the parameters
// from which its models are built.
//
// A template file holds an SDSHT_ship_temp just as it lies here. Positions are relative to the ship's origin,
// +z is ahead, -y up, +x right; angles are thousandths of a degree. A left-hand part mirrors its right-hand
// one.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>

#include "base/maths.h"
#include "device/picture/bmp_list.h"
#include "mesh/cylinder.h"

constexpr int SDSH_MAX_COMPS = 100, SDSH_MAX_MOUNTS = 50;
constexpr int SDSH_TYPES = 45;
constexpr int32_t SDSH_FREE_DESIGN = 255;    // type byte of an empty design
constexpr uint32_t SDSH_REMOVED = 0xffff;    // damage of a component that is gone: an emptied mount
constexpr uint32_t SDSH_EXPLODING = 0xfffe;  // damage of one that is about to explode

enum : uint32_t {  // component types; weapons lie between the engines and the flames
    SDSH_COWLING = 2,
    SDSH_ENGINE_MOUNTING = 3,
    SDSH_FUSELAGE = 4,
    SDSH_NECK = 5,
    SDSH_COCKPIT = 6,
    SDSH_UPPER_TAIL = 7,
    SDSH_LOWER_TAIL = 8,
    SDSH_BRIDGE = 9,
    SDSH_TOP_WING = 10,
    SDSH_BOTTOM_WING = 11,
    SDSH_FRONT_UPPER_LEG = 12,
    SDSH_FRONT_LOWER_LEG = 13,
    SDSH_FRONT_FOOT = 14,
    SDSH_REAR_UPPER_LEG = 15,
    SDSH_REAR_LOWER_LEG = 16,
    SDSH_REAR_FOOT = 17,
    SDSH_FIN = 18,
    SDSH_FIN_WING = 19,
    SDSH_ROTOR = 20,  // to 22
    SDSH_FLAPPING_WING = 23,
    SDSH_LAST_FLAPPING_WING = 26,
    SDSH_ENGINE = 100,
    SDSH_BOOSTER = 101,
    SDSH_RETRO = 102,
    SDSH_LIGHT_CANNON = 120,  // to 128
    SDSH_HEAVY_CANNON = 130,  // to 138
    SDSH_FLAME = 140,
    SDSH_BOOSTER_FLAME = 141,
    SDSH_RETRO_FLAME = 142,
};

constexpr bool sdsh_is_weapon(uint32_t type) {
    return type >= SDSH_LIGHT_CANNON && type < SDSH_FLAME;
}

constexpr int16_t SDSH_TURRET_MOUNT = 10, SDSH_HEAVY_MOUNT = 20;  // first kinds of mount
struct SDSHWPT_weapon_pos {
    int16_t kind;    // 0 to 8 fixed guns, 10 to 18 turrets, 20 and more heavy mounts; -1 a free record
    int16_t weapon;  // row of the gun table, for heavy mounts of the beam table; -1 none
    MTT_vector position;
    int16_t hull_comp, weapon_comp;  // components that carry it and that are it; -1 none
};
static_assert(sizeof(SDSHWPT_weapon_pos) == 20);

constexpr int sdsh_det_mount_class(int16_t kind) {  // size class of a mount's kind, 0 for C-1, 1 for C-2
    return kind % 10;
}

struct SDSHT_ship_comp {
    MTT_vector position;
    MTT_vector world_position;  // the renderer's
    int32_t x_angle, y_angle, z_angle;
    int32_t mesh = INT_NO_MODEL;  // row of the Poly Table
    float radius;
    uint8_t unused[164];
    uint32_t type;
    float scale;  // of a flame: its engine's width
    uint32_t damage, damage_limit;
};
static_assert(sizeof(SDSHT_ship_comp) == 224 && offsetof(SDSHT_ship_comp, type) == 208);

struct SDSHT_leg_state {
    int32_t present;
    int32_t upper_angle, lower_angle;  // 5,000 and 190,000
    float upper_length, lower_length;
    int32_t angle, angle_limit;  // 0: drawn in
};
static_assert(sizeof(SDSHT_leg_state) == 28);

struct SDSHT_ship {
    uint8_t type;  // of the hull; 0 in a template, 255 in a free design of the ship database
    char name[31];
    float max_speed, max_acceleration, max_deceleration;
    int32_t turn_rate;       // a tick
    int32_t cargo_capacity;  // tons
    MTT_vector dock_point;   // at the cockpit
    float size;              // radius
    int32_t flame_rows[3];   // rows of the Poly Table: normal, retro, third
    SDSHWPT_weapon_pos mounts[SDSH_MAX_MOUNTS];
    uint32_t comp_count;
    SDSHT_ship_comp comps[SDSH_MAX_COMPS];
    int32_t skins[50];  // texture slots 31 to 44, the rest -1
    int32_t skin;       // the one in use
    SDSHT_leg_state front_legs, rear_legs;
    int32_t rotor_angle;
    int32_t style;  // 0 human, 1 and 2 alien
    uint8_t unused[136];
};
static_assert(sizeof(SDSHT_ship) == 23'888 && offsetof(SDSHT_ship, comps) == 1'084 &&
              offsetof(SDSHT_ship, skin) == 23'684);

inline std::span<SDSHT_ship_comp> sdsh_comps(SDSHT_ship& ship) {
    return {ship.comps, ship.comp_count};
}
inline std::span<const SDSHT_ship_comp> sdsh_comps(const SDSHT_ship& ship) {
    return {ship.comps, ship.comp_count};
}

enum : int32_t { SDSH_DEFAULT_CANOPY = 0, SDSH_CANOPY = 1, SDSH_BRIDGE_CANOPY = 2 };
struct SDSHT_canopy {
    int32_t kind;  // one of these; the default takes none of the values below
    float x, y, z;
    float length, middle_length, width, height;
    int32_t layout;  // row of sdsh_tex_layouts
};

struct SDSHENT_engine {
    int32_t kind;
    float width, length, radius;
    int32_t mesh;
    uint32_t damage_limit;
};

constexpr int SDSH_CLUSTERS = 5, SDSH_CLUSTER_ENGINES = 10;
struct SDSHENT_engine_cluster {
    int32_t layout;  // 0, 1, 2, 3, 10, 20 on the hull, 50 and more on wings; -1 absent
    uint32_t engine_count, booster_count;
    float half_width, up_height, down_height;  // written by the layout
    float x, y, z;
    float strut_z;  // where the mounting meets the hull
    uint8_t unused[200];
    SDT_cyl_comp cowling, mounting;
    int32_t engines[SDSH_CLUSTER_ENGINES], boosters[SDSH_CLUSTER_ENGINES];  // components; their flames follow
};
static_assert(sizeof(SDSHENT_engine_cluster) == 1'056);

struct SDSHENT_retro_engine {
    int32_t kind;
    float width, length, radius;
    uint8_t unused[52];
    int32_t mesh;
    MTT_vector position, offset;
    int32_t component;
    uint32_t damage_limit;
};
static_assert(sizeof(SDSHENT_retro_engine) == 104);

struct SDSHT_foot {
    MTT_vector position;
    int32_t component;
    uint32_t damage_limit;
    float radius;
    float length, width, height;
    float z;       // moves it along the hull
    int32_t kind;  // 1 the second model
};
struct SDSHT_leg {
    int32_t absent;  // 0 when there is one
    SDT_cyl_comp upper, lower;
    SDSHT_foot foot;
    float x, y, z;  // from the side of the fuselage
    uint8_t unused[144];
};
static_assert(sizeof(SDSHT_leg) == 940);

struct SDSHT_ship_temp {
    uint32_t unused1;
    int32_t type;  // 0 to 44
    SDSHT_ship ship;
    uint32_t hull_texture;  // slot in bm_textures that parts are built with; each build sets it
    float hull_radius;      // before scaling
    int32_t segments;       // around hulls and engines
    float base_z;           // where the hull starts
    uint8_t tail_flip;      // mirrors both tails to the other side
    uint8_t unused3[3];
    int32_t flame_rows[3];
    SDSHT_canopy canopy;
    uint8_t unused4[12];
    int32_t style;
    uint8_t unused5[148];
    SDSHENT_engine engine, booster;
    SDSHENT_engine_cluster clusters[SDSH_CLUSTERS];
    SDSHENT_retro_engine retros[4];  // right, left
    SDT_cyl_comp fuselage, upper_tail, lower_tail, neck, cockpit, bridge;
    SDSHT_leg front_right_leg, front_left_leg, rear_right_leg, rear_left_leg;
    SDT_cyl_comp fuselage2, fuselage3, fuselage4, unused6[2];
    SDT_wing_comp top_wings[2], bottom_wings[2], fin_wings[2];  // right, left
    SDT_wing_comp rotors[2], rotors2[2];                        // or flapping wings
    SDT_wing_comp unused7[2], fin, unused8[2];
};
static_assert(sizeof(SDSHT_ship_temp) == 41'520 && offsetof(SDSHT_ship_temp, engine) == 24'128 &&
              offsetof(SDSHT_ship_temp, style) == 23'976 && offsetof(SDSHT_ship_temp, fuselage) == 29'872 &&
              offsetof(SDSHT_ship_temp, fuselage2) == 35'840 && offsetof(SDSHT_ship_temp, fin) == 40'752);
