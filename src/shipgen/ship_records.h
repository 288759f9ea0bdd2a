// ship_records.h: the design of a ship, and the ship template from which a design is built.
//
// SDSHT_ship is the finished design; every ship of the world carries a copy. SDSHT_ship_temp is the template:
// it holds a design and the parameters of all its parts. A template file is an exact copy of that record, so
// no field may move. Positions are relative to the centre of the ship: +x right, -y up, +z ahead. Angles are
// thousandths of a degree. -1 means "none". A part on the left mirrors the same part on the right.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>

#include "base/maths.h"
#include "device/picture/bmp_list.h"
#include "mesh/cylinder.h"

constexpr int SDSH_MAX_COMPS = 100, SDSH_MAX_MOUNTS = 50;  // components and weapon mounts of a ship
constexpr int SDSH_TYPES = 45;                             // types of hulls
constexpr int32_t SDSH_FREE_DESIGN = 255;                  // SDSHT_ship::type of an empty design
constexpr uint32_t SDSH_REMOVED = 0xffff;  // "damage" of a component that isn't there, such as a removed gun
constexpr uint32_t SDSH_EXPLODING = 0xfffe;  // "damage" of a component that is about to explode

// Types of components. Weapons have the numbers from SDSH_LIGHT_CANNON to SDSH_FLAME - 1.
enum : uint32_t {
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
    SDSH_ROTOR = 20,          // a blade of a rotor
    SDSH_COUNTER_BLADE = 21,  // of a second rotor, which turns in the opposite direction
    SDSH_CROSSED_BLADE = 22,  // of a second rotor, which turns a quarter turn ahead of the first
    // The right and the left flapping wing. A second pair has these types exchanged, so that it goes up while
    // the first pair goes down.
    SDSH_FLAPPING_WING = 23,
    SDSH_LEFT_FLAPPING_WING = 24,
    SDSH_RIGHT_WING_TIP = 25,  // hinged on the end of the right flapping wing
    SDSH_LEFT_WING_TIP = 26,
    SDSH_LAST_FLAPPING_WING = SDSH_LEFT_WING_TIP,  // the highest of these types
    SDSH_ENGINE = 100,
    SDSH_BOOSTER = 101,
    SDSH_RETRO = 102,
    SDSH_LIGHT_CANNON = 120,  // 120 to 128, one for each size class
    SDSH_HEAVY_CANNON = 130,  // 130 to 138, one for each size class
    SDSH_FLAME = 140,
    SDSH_BOOSTER_FLAME = 141,
    SDSH_RETRO_FLAME = 142,
};

constexpr bool sdsh_is_weapon(uint32_t type) {
    return type >= SDSH_LIGHT_CANNON && type < SDSH_FLAME;
}

// The kind of a weapon mount is its size class (0 for C-1, 1 for C-2 and so on) plus one of these: 0 for a
// fixed gun, SDSH_TURRET_MOUNT or SDSH_HEAVY_MOUNT.
constexpr int16_t SDSH_TURRET_MOUNT = 10, SDSH_HEAVY_MOUNT = 20;
struct SDSHWPT_weapon_pos {  // a weapon mount
    int16_t kind;            // -1: the record is free
    int16_t weapon;  // row of the gun table; in heavy mounts row of the beam table; -1: the mount is empty
    MTT_vector position;
    int16_t hull_comp;    // component on which the weapon stands, -1 none
    int16_t weapon_comp;  // component that is the weapon itself, -1 none
};
static_assert(sizeof(SDSHWPT_weapon_pos) == 20);

constexpr int sdsh_det_mount_class(int16_t kind) {
    return kind % 10;
}

struct SDSHT_ship_comp {
    MTT_vector position;
    MTT_vector world_position;  // set by the renderer
    int32_t x_angle, y_angle, z_angle;
    int32_t mesh = INT_NO_MODEL;  // its model, a row of the Poly Table
    float radius;
    uint8_t unused[164];
    uint32_t type;    // SDSH_COWLING and so on
    float scale;      // only for flames: half the flame's width
    uint32_t damage;  // at damage_limit the component is destroyed; may be SDSH_REMOVED or SDSH_EXPLODING
    uint32_t damage_limit;
};
static_assert(sizeof(SDSHT_ship_comp) == 224 && offsetof(SDSHT_ship_comp, type) == 208);

struct SDSHT_leg_state {  // how a pair of landing legs is folded
    int32_t present;      // 1 if the ship has this pair
    // Angles of the folded legs about the ship's x axis: always 5 and 190 degrees. At 0 degrees a leg would
    // point to the rear.
    int32_t upper_angle, lower_angle;
    float upper_length, lower_length;
    // `angle` says how far the legs are out: 0 retracted, angle_limit fully out. It is subtracted from
    // upper_angle and added to lower_angle.
    int32_t angle, angle_limit;
};
static_assert(sizeof(SDSHT_leg_state) == 28);

struct SDSHT_ship {
    uint8_t type;  // type of hull; 0 in a template, SDSH_FREE_DESIGN if this record is free
    char name[31];
    float max_speed, max_acceleration, max_deceleration;
    int32_t turn_rate;       // thousandths of a degree a tick
    int32_t cargo_capacity;  // tons
    // The point of the ship that is placed in the docking bay: in the cockpit, or at the front end of the
    // fuselage if the ship has no cockpit.
    MTT_vector dock_point;
    float size;             // radius of the ship
    int32_t flame_rows[3];  // models of the flames: of main engines, of retro engines; nothing uses the third
    SDSHWPT_weapon_pos mounts[SDSH_MAX_MOUNTS];
    uint32_t comp_count;
    SDSHT_ship_comp comps[SDSH_MAX_COMPS];
    int32_t skins[50];  // texture slots of all skins that the ship can have, the rest -1
    int32_t skin;       // texture slot of the ship's present skin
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
// False for -1, which means "none".
inline bool sdsh_has_comp(const SDSHT_ship& ship, int comp) {
    return comp >= 0 && uint32_t(comp) < ship.comp_count;
}

enum : int32_t { SDSH_DEFAULT_CANOPY = 0, SDSH_CANOPY = 1, SDSH_BRIDGE_CANOPY = 2 };
struct SDSHT_canopy {
    int32_t kind;  // SDSH_DEFAULT_CANOPY and so on; the default ignores the fields below
    float x, y, z;
    float length;
    float middle_length;  // sets how far back the front slope of a glass canopy reaches
    float width, height;
    int32_t layout;  // row of sdsh_tex_layouts
};

struct SDSHENT_engine {
    int32_t kind;  // -1 if the ship has no such engines. Only stored in ship files: nothing reads it
    float width;   // half of the engine's width
    float length;
    float radius;  // greatest distance of a vertex from the engine's position
    int32_t mesh;
    uint32_t damage_limit;
};

constexpr int SDSH_CLUSTERS = 5, SDSH_CLUSTER_ENGINES = 10;
struct SDSHENT_engine_cluster {
    // How the engines are arranged. 0 to 3: behind the fuselage. 10 or 20: in a pod at the left or right side
    // of the hull. 50 and more: under a wing. -1: the ship doesn't have this cluster.
    int32_t layout;
    uint32_t engine_count, booster_count;
    float half_width, up_height, down_height;  // size of the cluster, computed from its layout
    float x, y, z;
    float strut_z;  // where the cluster's mounting meets the hull
    uint8_t unused[200];
    SDT_cyl_comp cowling, mounting;
    // Component indices of the normal engines and of the boosters. The component after each engine is its
    // flame.
    int32_t engines[SDSH_CLUSTER_ENGINES], boosters[SDSH_CLUSTER_ENGINES];
};
static_assert(sizeof(SDSHENT_engine_cluster) == 1'056);

struct SDSHENT_retro_engine {
    int32_t kind;                 // nothing reads it
    float width, length, radius;  // as in SDSHENT_engine
    uint8_t unused[52];
    int32_t mesh;
    MTT_vector position, offset;  // `offset` moves the engine away from its usual position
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
    float z;       // shift along the hull
    int32_t kind;  // chooses between two models: 1 is the second, any other number the first
};
struct SDSHT_leg {
    int32_t absent;  // 0 if the ship has this leg
    SDT_cyl_comp upper, lower;
    SDSHT_foot foot;
    float x, y, z;  // shift from the usual position at the side of the fuselage
    uint8_t unused[144];
};
static_assert(sizeof(SDSHT_leg) == 940);

// A ship template: the parameters of all parts of a ship, and the design that was built from them.
struct SDSHT_ship_temp {
    uint32_t unused1;
    int32_t type;  // type of hull, 0 to 44
    SDSHT_ship ship;
    // Texture slot that the models of the hull store. Ships are drawn with ship.skin instead.
    uint32_t hull_texture;
    float hull_radius;  // radius of the hull, before the ship is scaled to its final size
    int32_t segments;   // how many segments hulls and engine cowlings have around their axis
    float base_z;       // z of the rear end of the hull
    uint8_t tail_flip;  // 0: the tails bend down and lie under the ship, 1: over it
    uint8_t unused3[3];
    int32_t flame_rows[3];
    SDSHT_canopy canopy;
    uint8_t unused4[12];
    int32_t style;
    uint8_t unused5[148];
    SDSHENT_engine engine, booster;
    SDSHENT_engine_cluster clusters[SDSH_CLUSTERS];
    SDSHENT_retro_engine retros[4];  // right and left; the other two are unused
    SDT_cyl_comp fuselage, upper_tail, lower_tail, neck, cockpit, bridge;
    SDSHT_leg front_right_leg, front_left_leg, rear_right_leg, rear_left_leg;
    SDT_cyl_comp fuselage2, fuselage3, fuselage4, unused6[2];
    SDT_wing_comp top_wings[2], bottom_wings[2], fin_wings[2];  // right, left
    SDT_wing_comp rotors[2], rotors2[2];                        // two pairs of rotor blades or flapping wings
    SDT_wing_comp unused7[2], fin, unused8[2];
};
static_assert(sizeof(SDSHT_ship_temp) == 41'520 && offsetof(SDSHT_ship_temp, engine) == 24'128 &&
              offsetof(SDSHT_ship_temp, style) == 23'976 && offsetof(SDSHT_ship_temp, fuselage) == 29'872 &&
              offsetof(SDSHT_ship_temp, fuselage2) == 35'840 && offsetof(SDSHT_ship_temp, fin) == 40'752);
