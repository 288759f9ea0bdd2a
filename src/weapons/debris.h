// debris.h: containers and rocks that float in space or fall to the ground, each with cargo for a collector.
#pragma once
#include <cstdint>

#include "render/poly_object.h"

struct HWSHT_ship;

enum : uint32_t {  // types
    HWEX_FREE = 0,
    HWEX_HUMAN_CONTAINER = 10,  // to 13: one for each size class
    HWEX_ALIEN_CONTAINER = 14,  // to 17
    HWEX_ROCK = 18,             // to 25: two for each size class
    HWEX_DEBRIS_TYPES = 16,
};

enum : uint32_t {  // cargo groups: those of a market, EC_COMMODITIES and so on, counted from 16
    HWEX_COMMODITY = 16,
    HWEX_LIGHT_CANNON,
    HWEX_HEAVY_CANNON,
    HWEX_ORDNANCE,
    HWEX_EQUIPMENT,
};
struct HWEXT_cargo {
    uint8_t group, item;
    uint32_t tons_per_unit, units;
    uint32_t capacity;  // tons
};

// A piece moves by two of these: it is thrown, and it drifts or falls.
struct HWEXT_motion {
    MTT_vector direction;  // a unit vector
    float speed;           // units a tick, held between 0 and the top speed
    float top_speed;
    float change;  // of the speed, a tick
};

struct HWEXT_debris {
    uint32_t slot;
    uint32_t type;
    RNT_poly_object object;  // its place, angles and model; none of the pool's drawables
    float radius;
    HWEXT_cargo cargo;
    HWEXT_motion thrown, drift;
    float start_speeds[2];  // of the two
    uint32_t spin_axes;     // bit 0: about x, 1: y, 2: z
    int32_t spin_rate;      // a tick, at the start speeds
    uint32_t phases[3];     // 0 to 3 at first; the first counts the ticks to its next test against a station
    uint32_t damage, strength;
    uint32_t age;  // ticks
    float travelled;
    int32_t planet;  // to whose loaded surface it falls, -1 none
    float altitude;  // above that
    float player_distance;

    // in a collector's beam
    uint8_t pull_state;  // 0 loose, 1 held
    uint32_t pull_tick, pull_time;
    HWSHT_ship* collector;
    int32_t collector_mount;
    MTT_vector pull_direction;  // from the mount, in the ship's frame
    int32_t pull_angles[3];     // of that
    float pull_distance;        // when the pull began
};
constexpr int HWEX_MAX_DEBRIS = 500;
extern HWEXT_debris* hwex_debris;
extern int32_t hwex_altitude_index;  // the piece whose altitude is measured next

void hwex_init_debris();  // makes the pool at start-up, and frees all pieces
void hwex_reposition(const MTT_vector& offset);
void hwex_update_debris();  // a tick of all

// An empty piece. A full pool gives up pieces far from the player for it. Returns its slot; -1 when there is
// still no room, or no such type.
int hwex_create_debris(uint32_t type, const MTT_vector& position, const HWEXT_motion& thrown,
                       const HWEXT_motion& drift);
void hwex_draw_spin(HWEXT_debris& debris);  // its axes, rate and angles, by mt_random
void hwex_delete_debris(int slot);
void hwex_explode_debris(int slot);               // it bursts into sparks
bool hwex_is_target(const HWEXT_debris& debris);  // the player's
uint32_t hwex_det_capacity(uint32_t type);        // tons
// The count in that ship's hold; null when there is no such item.
int32_t* hwex_find_hold_count(HWSHT_ship& ship, uint32_t group, uint32_t item);

// ---- where pieces come from (debris_spill.cpp)
void hwex_create_cargo_debris(HWSHT_ship& ship);  // spills the hold of one that is destroyed

constexpr int32_t HWEX_WRECKED = -1;  // in place of a damage: the whole asteroid breaks up
// Throws rocks out of a hit on an asteroid, or without a hit point out of its centre. Bytes 1 to 3 of the
// composition are the per cent of commodities 1 to 3; the rest is commodity 4.
void hwex_create_hit_debris(const MTT_vector& centre, const uint8_t composition[4],
                            const MTT_vector* hit_point, const MTT_vector* drift_direction, float drift_speed,
                            int32_t damage);
