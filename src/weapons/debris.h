// debris.h: debris: containers and rocks that drift in space or fall to the ground. Each holds cargo that a
// ship with a debris collector can take on board.
#pragma once
#include <cstdint>

#include "render/poly_object.h"

struct HWSHT_ship;

enum : uint32_t {               // types of debris
    HWEX_FREE = 0,              // the record is free
    HWEX_HUMAN_CONTAINER = 10,  // 10 to 13: one type for each size class
    HWEX_ALIEN_CONTAINER = 14,  // 14 to 17: one type for each size class
    HWEX_ROCK = 18,             // 18 to 25: two types for each size class
    HWEX_DEBRIS_TYPES = 16,     // the types 10 to 25
};

// Groups of cargo. They are the groups of a market (EC_COMMODITIES and so on), but counted from 16 and not
// from 0.
enum : uint32_t {
    HWEX_COMMODITY = 16,
    HWEX_LIGHT_CANNON,
    HWEX_HEAVY_CANNON,
    HWEX_ORDNANCE,
    HWEX_EQUIPMENT,
};
struct HWEXT_cargo {
    uint8_t group, item;  // HWEX_COMMODITY and so on, and the index of the item in its group
    uint32_t tons_per_unit, units;
    uint32_t capacity;  // tons that the container or rock can hold
};

struct HWEXT_motion {
    MTT_vector direction;  // unit vector
    float speed;           // units a tick, from 0 to top_speed
    float top_speed;
    float acceleration;  // change of the speed in each tick
};

struct HWEXT_debris {
    uint32_t slot;  // index of this record in hwex_debris
    uint32_t type;  // HWEX_ROCK and so on
    RNT_poly_object object;
    float radius;
    HWEXT_cargo cargo;
    // The piece has two motions at the same time. `thrown`: an explosion or collision has thrown it. `drift`:
    // it drifts through space, or falls to a planet.
    HWEXT_motion thrown, drift;
    float start_speeds[2];  // the speeds of `thrown` and `drift` at the start
    uint32_t spin_axes;     // axes about which the piece tumbles; bit 0: x, bit 1: y, bit 2: z
    int32_t spin_rate;      // thousandths of a degree a tick at the start; falls with the piece's speed
    // phases[0]: ticks since the last test whether the piece has hit a station. phases[1] and phases[2]
    // aren't used.
    uint32_t phases[3];
    uint32_t damage, strength;  // the piece bursts when its damage reaches its strength
    uint32_t age;               // ticks
    float travelled;            // units
    int32_t planet;             // body to whose surface the piece falls, -1 none
    float altitude;             // height above this surface
    float player_distance;

    // ---- while a debris collector pulls the piece in
    uint8_t pull_state;             // 0: the piece is loose, 1: a collector holds it
    uint32_t pull_tick, pull_time;  // ticks since the pull began; ticks that the whole pull takes
    HWSHT_ship* collector;          // ship whose collector holds the piece
    int32_t collector_mount;        // index of the weapon mount with the collector
    MTT_vector pull_direction;      // from the mount to the piece, in the ship's frame
    int32_t pull_angles[3];         // pull_direction as angles; nothing but saved games uses them
    float pull_distance;            // distance from the mount when the pull began
};
constexpr int HWEX_MAX_DEBRIS = 500;
extern HWEXT_debris* hwex_debris;
extern int32_t hwex_altitude_index;  // slot of the piece whose altitude is measured next

void hwex_init_debris();  // allocates the pool at start-up; later calls delete all debris
void hwex_reposition(const MTT_vector& offset);  // moves all debris when the origin of the world moves
void hwex_update_debris();                       // moves all debris by one tick

// Creates a piece of debris without cargo. If the pool is full, deletes pieces far from the player to make
// room. Returns the slot of the new piece. Returns -1 if there is still no room, or if `type` isn't a type of
// debris.
int hwex_create_debris(uint32_t type, const MTT_vector& position, const HWEXT_motion& thrown,
                       const HWEXT_motion& drift);
// Chooses at random how the piece is turned and how it tumbles. Uses mt_random, so an extra call would change
// all later random numbers.
void hwex_randomise_spin(HWEXT_debris& debris);
void hwex_delete_debris(int slot);
void hwex_explode_debris(int slot);               // deletes the piece in a burst of sparks
bool hwex_is_target(const HWEXT_debris& debris);  // whether the player has targeted the piece
uint32_t hwex_det_capacity(uint32_t type);        // tons that a container or rock of this type holds
// Returns a pointer to the number of units of this item in the ship's hold, or null if there is no such item.
// `group` is a group of cargo, like HWEX_COMMODITY.
int32_t* hwex_find_hold_count(HWSHT_ship& ship, uint32_t group, uint32_t item);

// ---- what leaves debris behind (debris_spill.cpp)
void hwex_create_cargo_debris(HWSHT_ship& ship);  // spills the cargo of a ship that is being destroyed

// The parameter `damage` of hwex_create_hit_debris has this value if the whole asteroid breaks up.
constexpr int32_t HWEX_WRECKED = -1;
constexpr const MTT_vector *HWEX_AT_CENTRE = nullptr, *HWEX_NO_DRIFT = nullptr;
// Throws rocks with ore out of an asteroid that was hit. Greater damage makes more and larger rocks.
//   composition: [1], [2] and [3] are the shares of the commodities 1, 2 and 3 in per cent; the rest is
//     commodity 4, and [0] isn't read
//   hit_point: where the rocks start, or HWEX_AT_CENTRE
//   drift_direction, drift_speed: how the asteroid moves; HWEX_NO_DRIFT: it stands still
void hwex_create_hit_debris(const MTT_vector& centre, const uint8_t composition[4],
                            const MTT_vector* hit_point, const MTT_vector* drift_direction, float drift_speed,
                            int32_t damage);
