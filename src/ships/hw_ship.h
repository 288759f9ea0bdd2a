// hw_ship.h: every spacecraft of the current system, and the designs that they are built from.
//
// ships/ is what the ships of a system do: fly, dock, fight, break. Begin here, then hw_ship_move.h.
//
// Slot 0 is the player's ship. A slot is in use while it has an object. Distances are world units, times
// ticks (one a frame), angles thousandths of a degree.
#pragma once
#include <cstdint>

#include "career/economy.h"
#include "render/poly_object.h"
#include "shipgen/ship_records.h"
#include "weapons/weapon_tables.h"

constexpr int HWSH_MAX_SHIPS = 500;
constexpr float HWSH_FAR = 5'000'000;        // from the player: ships beyond it move in turn, not every tick
constexpr float HWSH_NO_ALTITUDE = 100'000;  // of a ship under which no ground was measured
constexpr float HWSH_ATMOSPHERE = 10'000;    // altitude below which a ship needs its wings

enum : int32_t {      // what a ship is for; saved games hold the number: a new one is the last
    HWSH_NO_PURPOSE,  // the player's
    HWSH_SYSTEM_TRADE,
    HWSH_GALACTIC_TRADE,
    HWSH_LOCAL_TRADE,
    HWSH_FOR_SALE,
    HWSH_PIRATE,
    HWSH_WRECK,
    HWSH_POLICE,
    HWSH_POLICE_SQUADRON,
    HWSH_SQUADRON_RESCUE,
    HWSH_RAIDER,
    HWSH_NAVY,
    HWSH_ALIEN_NAVY,
    HWSH_NAVY_SQUADRON,
    HWSH_NAVY_RAID,
    HWSH_ALIEN_NAVY_RAID,
    HWSH_PIRATE2,
    HWSH_NAVY_WARSHIP,
    HWSH_NAVY_WARSHIP_RAID,
    HWSH_ALIEN_NAVY_WARSHIP,
    HWSH_ALIEN_NAVY_WARSHIP_RAID,
    HWSH_INTRODUCTION,
    HWSH_MINING,
    HWSH_SCAVENGER,
    HWSH_BOUNTY_HUNTER,
    HWSH_PURPOSES
};

enum {  // roles: the groups of purposes by which ships are counted
    HWSH_ROLE_FOR_SALE,
    HWSH_ROLE_LOCAL_TRADE,
    HWSH_ROLE_SYSTEM_TRADE,
    HWSH_ROLE_GALACTIC_TRADE,
    HWSH_ROLE_PIRATE,
    HWSH_ROLE_RAIDER,
    HWSH_ROLE_POLICE,
    HWSH_ROLE_NAVY,
    HWSH_ROLE_ALIEN_NAVY,
    HWSH_ROLE_MINING,
    HWSH_ROLE_SCAVENGER,
    HWSH_ROLE_BOUNTY_HUNTER,
    HWSH_ROLES
};

constexpr bool hwsh_is_pirate(int32_t purpose) {
    return purpose == HWSH_PIRATE || purpose == HWSH_PIRATE2;
}
constexpr bool hwsh_is_police(int32_t purpose) {
    return purpose == HWSH_POLICE || purpose == HWSH_POLICE_SQUADRON;
}
constexpr bool hwsh_is_navy(int32_t purpose) {  // without the squadron that it lends to the player
    return purpose == HWSH_NAVY || purpose == HWSH_NAVY_RAID || purpose == HWSH_NAVY_WARSHIP ||
           purpose == HWSH_NAVY_WARSHIP_RAID;
}
constexpr bool hwsh_is_law(int32_t purpose) {
    return hwsh_is_police(purpose) || hwsh_is_navy(purpose) || purpose == HWSH_NAVY_SQUADRON;
}
constexpr bool hwsh_is_alien_navy(int32_t purpose) {
    return purpose == HWSH_ALIEN_NAVY || purpose == HWSH_ALIEN_NAVY_RAID ||
           purpose == HWSH_ALIEN_NAVY_WARSHIP || purpose == HWSH_ALIEN_NAVY_WARSHIP_RAID;
}
constexpr bool hwsh_is_alien(int32_t purpose) {
    return purpose == HWSH_RAIDER || hwsh_is_alien_navy(purpose);
}
constexpr bool hwsh_is_fighting(int32_t purpose) {
    return hwsh_is_pirate(purpose) || purpose == HWSH_POLICE || hwsh_is_navy(purpose) ||
           hwsh_is_alien(purpose);
}

enum : uint8_t {  // modes: which manoeuvre it flies
    HWSH_BY_HAND = 0,
    HWSH_ARRIVING = 3,  // from light speed
    HWSH_COASTING = 6,  // the player's, after that
    HWSH_DESTROYED = 12,
    HWSH_FLYING_TO = 13,  // its destination
    HWSH_ATTACKING = 14,
    HWSH_FIGHTING_BACK = 15,
    HWSH_CLIMBING = 16,  // out of an atmosphere
    HWSH_AVOIDING_STATION = 17,
    HWSH_EVADING = 18,  // a ship close by

    HWSH_DOCKING = 32,       // flies to the station and asks for a bay
    HWSH_DOCK_TURNING = 33,  // has one
    HWSH_DOCK_LINING_UP = 34,
    HWSH_DOCK_ENTERING = 35,
    HWSH_DOCKED = 36,
    HWSH_LAUNCHING = 37,
    HWSH_DEPARTING = 38,
    HWSH_DEPARTING_FAST = 39,
    HWSH_DOCK_WAITING = 40,  // a distant ship, in place of the way in
    HWSH_DOCK_ASKING = 41,   // for a moment, while it avoids the station

    HWSH_LANDING = 48,  // stops and levels
    HWSH_LAND_LOWERING_GEAR = 49,
    HWSH_LAND_CHOOSING = 50,  // open ground or a city
    HWSH_LAND_DESCENDING = 51,
    HWSH_LAND_TOUCHING_DOWN = 52,
    HWSH_LAND_SETTLING = 53,
    HWSH_LANDED = 54,
    HWSH_LANDED_AT_CITY = 55,
    HWSH_CITY_WAITING = 56,  // a distant ship, in place of the way down
    HWSH_CITY_FLYING_TO = 58,
    HWSH_CITY_CLIMBING = 59,     // to the height of the approach
    HWSH_CITY_FLYING_OVER = 60,  // to the point above its spot
    HWSH_CITY_DESCENDING = 61,
    HWSH_CITY_ON_PAD = 62,
    HWSH_TAKING_OFF = 64,
    HWSH_TAKE_OFF_LIFTING = 65,
    HWSH_TAKE_OFF_CLIMBING = 66,
    HWSH_TAKE_OFF_LEAVING = 67,

    HWSH_JUMPING_OUT = 80,
    HWSH_JUMPING_IN = 81,

    HWSH_INTRO_WAITING = 88,  // the ships of the title
    HWSH_INTRO_SHOWING = 89,
    HWSH_INTRO_HOLDING = 90,
    HWSH_INTRO_GLIDING = 91,

    HWSH_TUMBLING_PITCH = 96,  // wrecks
    HWSH_TUMBLING_YAW = 97,
    HWSH_TUMBLING_YAW2 = 98,
    HWSH_DRIFTING = 99,
    HWSH_TOWED = 100,  // in a tractor beam

    HWSH_SALVAGING = 112,        // plans its way to the wreck
    HWSH_SALVAGE_OPENING = 113,  // the distance
    HWSH_SALVAGE_APPROACHING = 114,
    HWSH_SALVAGE_LOCKING = 115,
    HWSH_SALVAGE_TOWING = 116,
    HWSH_SALVAGE_FLYING_TO = 117,  // the station
    HWSH_SALVAGE_TURNING = 118,    // for it
    HWSH_SALVAGE_LAST = 120,       // nothing happens in the last two

    HWSH_PATROLLING = 128,  // chooses a point
    HWSH_PATROL_FLYING_TO = 129,
    HWSH_PATROL_CRUISING = 130,
    HWSH_PATROL_WAITING = 135,  // a distant ship

    HWSH_FORMATION_CLOSING = 144,  // squadrons
    HWSH_FORMATION_HOLDING = 145,
    HWSH_FORMATION_CATCHING_UP = 146,
    HWSH_FORMATION_IDLE = 147,
    HWSH_FORMATION_HOVERING = 152,  // while the leader lands

    HWSH_COLLECTING = 160,  // debris
    HWSH_MINE_APPROACHING = 164,
    HWSH_MINE_WORKING = 165,
    HWSH_MINE_PROSPECTING = 167,

    HWSH_ENDED = 255,  // its purpose chooses the next one
};
constexpr bool hwsh_mode_within(uint8_t mode, uint8_t first, uint8_t last) {
    return mode >= first && mode <= last;
}
constexpr bool hwsh_is_in_port(uint8_t mode) {  // where its weapons rest, and the player can trade
    return mode == HWSH_DOCKED || mode == HWSH_LANDED_AT_CITY;
}

enum : int32_t {  // kinds of destinations and orders
    HWSH_NOWHERE = -1,
    HWSH_TO_SHIP = 1,
    HWSH_TO_STATION = 2,
    HWSH_TO_PLANET = 4,
    HWSH_TO_SETTLEMENT = 8192,     // id: planet + 65,536 x settlement
    HWSH_TO_PLANET_POINT = 65536,  // of the surface
};

enum {  // equipment items, in the order of ec_equipment_defs; a new one is the last, as above
    HWSH_SHIELD_UNITS,
    HWSH_SHORT_RANGE_SCANNERS,
    HWSH_LONG_RANGE_SCANNERS,
    HWSH_SIGNAL_INTERPRETER,
    HWSH_TRACKING_COMPUTER,
    HWSH_TRADING_COMPUTER,
    HWSH_ENHANCED_TRADING_COMPUTER,
    HWSH_AFTERBURNER,
    HWSH_TRAJECTORY_COMPUTER,
    HWSH_OBSERVATION_CAMERA,
    HWSH_DEBRIS_ANALYSER,
    HWSH_ASTEROID_ANALYSER,
    HWSH_EQUIPMENT
};

enum {  // words of the service history; the first ten are two employment records, police and navy
    HWSH_SHIPS_DESTROYED = 10,
    HWSH_SHIPS_SALVAGED,
    HWSH_TONS_DESTROYED,
    HWSH_TONS_SALVAGED,
    HWSH_PIRATES_DESTROYED,
    HWSH_PIRATES_SALVAGED,
    HWSH_ALIENS_DESTROYED,
    HWSH_ALIENS_SALVAGED,
    HWSH_POLICE_DESTROYED,
    HWSH_POLICE_SALVAGED,
    HWSH_NAVY_DESTROYED,
    HWSH_NAVY_SALVAGED,
    HWSH_PLANETS_EXPLORED,
    HWSH_SYSTEMS_EXPLORED,
    HWSH_HISTORY
};

enum { HWSH_EXPLOSION_SFX, HWSH_RAIL_GUN_SFX, HWSH_PLASMA_SFX, HWSH_LASER_SFX, HWSH_SFX_TIMERS };

constexpr int HWSH_MAX_RACKS = 5;
struct HWSHT_missile_rack {
    uint32_t capacity, loaded;
    int32_t mount;  // -1 none
    uint32_t missile_class;
    int32_t missiles[10];  // rows of the missile table, -1 none
};

struct HWSHT_debris_contact {
    int32_t debris;  // -1 none
    float distance, ratio;
};

struct HWSHT_tractor {
    int32_t state, locked, wreck;
    float distance, ratio;
    int32_t ticks;
};

struct HWSHT_hit {
    int32_t attacker;  // -1 none
    uint32_t damage;
    uint32_t last_hit;  // second
    uint32_t unused[3];
};

struct HWSHT_comp_cost {
    uint32_t damage, damage_limit, value, repair_cost;
};

struct HWSHT_ship {
    RNT_poly_object* object;  // null: the slot is free
    uint32_t index;           // its own slot
    uint32_t format, design;  // bit of the list that its design is from, and index in there
    char registration[40];
    uint32_t move_tick, elapsed_ticks;  // when it last moved; ticks that this move stands for, 1 to 20

    // flight
    float last_speed, speed;  // units a tick along its heading
    float acceleration;       // of the last tick
    float max_speed, max_acceleration;
    float altitude;  // above the loaded surface
    int32_t surface_face;
    float land_height, land_gear_reach;
    MTT_vector land_normal;
    int32_t land_settlement, land_planet, land_stage;
    MTT_vector land_point;
    int32_t land_flag;

    // guns, shield, hold
    uint8_t weapon_grade;  // 0 to 5
    int16_t gun_heat;
    int32_t heat_step;
    uint32_t fire_delays[5];
    uint32_t shield;       // 10,000 for each unit when full
    int32_t surface_area;  // that the shield covers
    int32_t cash;          // pounds
    int32_t cargo_mass;    // tons
    int32_t commodities[EC_COMMODITY_COUNT];
    int32_t light_cannons[HWGN_GUN_COUNT], heavy_cannons[HWGNBM_BEAM_COUNT], ordnance[HWMS_MISSILE_COUNT];
    int32_t equipment[HWSH_EQUIPMENT];
    uint32_t missile_rack_count;
    HWSHT_missile_rack missile_racks[HWSH_MAX_RACKS];
    struct {
        int16_t kind, ship;  // 0 a ship, -1 nothing
    } turret_targets[SDSH_MAX_MOUNTS];

    // what it does
    uint8_t user;  // 1: the player flies it
    uint8_t mode;
    uint32_t mode_ticks, mode_limit;
    uint8_t nav_stage, nav_stop;
    int32_t dest_kind, dest_id;
    MTT_vector dest_point, waypoint;
    float arrival_radius;
    uint8_t attack_phase;
    HWSHT_ship *target, *second_target;
    uint64_t asteroid;   // a miner's, by its identity (surface/ring/fractal_ring.h); 0 none
    float aim_distance;  // ahead, where its guns converge
    int32_t purpose, first_purpose;
    int32_t leg;  // which of the two orders it follows
    int32_t order_a_kind, order_a_id, order_b_kind, order_b_id;
    int32_t wreck_timer;
    float player_distance;
    int32_t far;  // 1 when that was HWSH_FAR or more before this tick
    uint32_t attacker_count;
    uint32_t missile_timer, missile_interval;
    int32_t station, bay;                // whose bay it has, -1 none
    int32_t mission_id, mission_target;  // the contract that it is a target of, -1 none
    int32_t near_ship;                   // -1 none; a ratio is a distance in combined radii
    float near_ship_distance, near_ship_ratio;
    int32_t near_station;
    float near_station_distance, near_station_ratio;
    HWSHT_debris_contact near_debris[4];
    uint32_t debris_scan_ticks;
    HWSHT_tractor tractor;
    HWSHT_hit hit_list[10];
    int32_t trade_ticks;
    uint32_t offences, common_assault, police_assault, piracy, murder, police_murder;
    uint32_t crime_status;  // 0 to 6
    int32_t lights_angle;   // police lights, -1 off
    int32_t leader;         // of its squadron, -1 none
    MTT_vector formation_offset;
    int32_t trail_slots[SDSH_MAX_COMPS], trail_slots2[SDSH_MAX_COMPS];
    struct {
        uint32_t count, length;
    } sfx_timers[HWSH_SFX_TIMERS];  // while one counts, the ship makes no further sound of its kind
    int32_t engine_sfx, siren_sfx;  // sound slots, -1 none

    // what it is
    float radius;
    SDSHT_ship ship;            // its own copy of the design
    uint8_t wrecked, disabled;  // its fuselage is gone; its cockpit, or most of its engines
    uint8_t end_stated;         // the player has been told of its end, and paid for it
    uint8_t purged;             // a purge has counted it
    uint8_t legs_ok, wings_ok, has_legs, has_wings;
    uint32_t retro_percent, engine_percent, booster_percent;  // that still work
    uint32_t damage_total, damage_limit;
    HWSHT_comp_cost cost_totals, component_costs[SDSH_MAX_COMPS];
    uint32_t weapons_value;
    int32_t history[HWSH_HISTORY];
};
extern HWSHT_ship* hwsh_ships;  // HWSH_MAX_SHIPS of them; `= {}` clears one

// ---- designs. Each has a format, a bit that names its list.
enum : uint32_t {
    HWSH_LARGE_FREIGHTER = 1,
    HWSH_HUMAN_FREIGHTER = 2,
    HWSH_HUMAN_FIGHTER = 4,
    HWSH_HUMAN_WARSHIP = 8,
    HWSH_ALIEN_FREIGHTER = 16,
    HWSH_ALIEN_FIGHTER = 32,
    HWSH_ALIEN_WARSHIP = 64,
};
constexpr int HWSH_FORMATS = 7, HWSH_DESIGNS = 20;

struct HWSHT_ship_database {
    uint32_t counts[HWSH_FORMATS];  // 0: no templates for that list
    SDSHT_ship user;                // the player's design
    SDSHT_ship second;              // the one that a jump names: a towed wreck's
    SDSHT_ship lists[HWSH_FORMATS][HWSH_DESIGNS];
};
extern HWSHT_ship_database* hwsh_ship_database;

void hwsh_create_pools();  // start-up

// ---- ships
// Puts a ship into the world: a free slot, a design of one of those formats (0: the player's) from the ship
// database, a random one for design -1. It arrives from light speed. Returns its slot, -1 when there is no
// room.
int hwsh_generate_ship(const MTT_vector* position, uint32_t formats, int design, uint8_t weapon_grade,
                       HWSHT_ship* target);
extern uint32_t hwsh_ships_created;  // since the last jump into a system
extern uint32_t hwshmv_ship_tick;    // ticks that ships have moved
// The player's, in slot 0, from the database's design `user`. For a new game.
void hwsh_create_player_ship();
void hw_delete_ship(HWSHT_ship& ship);
int hwsh_count_ships_by_purpose(int32_t purpose);
const char* hwsh_det_ship_type_name(uint32_t format);  // like "Fighter", in the player's language
void hwsh_pay(HWSHT_ship& ship, int64_t pounds);       // into its account, which holds only so much
MTT_vector hwsh_det_world_point(const HWSHT_ship& ship, MTT_vector point);  // from its own frame
double hwsh_det_top_speed(const HWSHT_ship& ship);                          // without the afterburner
int32_t hwsh_det_turn_rate(const HWSHT_ship& ship);  // thousandths of a degree a tick; 1 at least
