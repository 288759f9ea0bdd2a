// hw_ship.h: every spacecraft of the current star system, and the designs that ships are built from.
//
// ships/ is what the ships of a system do: fly, dock, fight, break. Begin here, then hw_ship_move.h.
//
// A ship is named by its slot in hwsh_ships; slot 0 is the player's ship. A slot is in use while its record
// has an `object`. Distances are world units, times are ticks, angles thousandths of a degree. -1 stands for
// "none" wherever a field holds a slot, a row or an index.
#pragma once
#include <cstdint>
#include <span>

#include "career/economy.h"
#include "render/poly_object.h"
#include "shipgen/ship_records.h"
#include "weapons/weapon_tables.h"

constexpr int HWSH_MAX_SHIPS = 500;
// A ship at least this far from the player's ship is "distant".
constexpr float HWSH_FAR = 5'000'000;
constexpr float HWSH_NO_ALTITUDE = 100'000;  // a ship's altitude while nobody measures the ground below it
constexpr float HWSH_ATMOSPHERE = 10'000;    // altitude below which ships need wings, with or without air

// Purposes: what a ship is in the system for. Most purposes have a handler, a function that moves the ship in
// each tick and chooses its next mode when the previous one has ended. Saved games hold these numbers, so a
// new purpose goes to the end.
enum : int32_t {
    HWSH_NO_PURPOSE,      // the player's ship
    HWSH_SYSTEM_TRADE,    // trades between two stations
    HWSH_GALACTIC_TRADE,  // trade with other systems: no ship does this at present
    HWSH_LOCAL_TRADE,     // trades between a station and a city
    HWSH_FOR_SALE,        // stands docked until somebody buys it
    HWSH_PIRATE,          // a pirate in human space
    HWSH_WRECK,           // disabled, and drifts
    HWSH_POLICE,
    HWSH_POLICE_SQUADRON,  // lent to the player by the police
    HWSH_SQUADRON_RESCUE,  // a wrecked squadron ship that was towed into a station; repaired, it serves again
    HWSH_RAIDER,           // an alien pirate
    HWSH_NAVY,
    HWSH_ALIEN_NAVY,
    HWSH_NAVY_SQUADRON,    // lent to the player by the navy
    HWSH_NAVY_RAID,        // the navy outside human space
    HWSH_ALIEN_NAVY_RAID,  // the alien navy outside alien space
    HWSH_PIRATE2,          // a pirate outside human space
    HWSH_NAVY_WARSHIP,
    HWSH_NAVY_WARSHIP_RAID,
    HWSH_ALIEN_NAVY_WARSHIP,
    HWSH_ALIEN_NAVY_WARSHIP_RAID,
    HWSH_INTRODUCTION,  // is shown on the title screen
    HWSH_MINING,
    HWSH_SCAVENGER,
    HWSH_BOUNTY_HUNTER,
    HWSH_PURPOSES
};

// Roles: purposes that are counted together, to replace lost traders, for example.
enum {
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
constexpr bool hwsh_is_navy(int32_t purpose) {  // the human navy, without ships that it lends to the player
    return purpose == HWSH_NAVY || purpose == HWSH_NAVY_RAID || purpose == HWSH_NAVY_WARSHIP ||
           purpose == HWSH_NAVY_WARSHIP_RAID;
}
constexpr bool hwsh_is_law(int32_t purpose) {  // police and human navy, including ships lent to the player
    return hwsh_is_police(purpose) || hwsh_is_navy(purpose) || purpose == HWSH_NAVY_SQUADRON;
}
constexpr bool hwsh_is_alien_navy(int32_t purpose) {
    return purpose == HWSH_ALIEN_NAVY || purpose == HWSH_ALIEN_NAVY_RAID ||
           purpose == HWSH_ALIEN_NAVY_WARSHIP || purpose == HWSH_ALIEN_NAVY_WARSHIP_RAID;
}
constexpr bool hwsh_is_alien(int32_t purpose) {
    return purpose == HWSH_RAIDER || hwsh_is_alien_navy(purpose);
}
constexpr bool hwsh_is_fighting(int32_t purpose) {  // ships that are here to attack others
    return hwsh_is_pirate(purpose) || purpose == HWSH_POLICE || hwsh_is_navy(purpose) ||
           hwsh_is_alien(purpose);
}

// Modes: the manoeuvre, or the step of a longer one, that a ship flies now. The steps of one manoeuvre have
// neighbouring numbers, so that hwsh_mode_within can ask for all of them.
enum : uint8_t {
    HWSH_BY_HAND = 0,   // the player steers
    HWSH_ARRIVING = 3,  // has just come from light speed, in streaks of light
    HWSH_COASTING = 6,  // the player's ship flies straight on for a moment after arriving
    HWSH_DESTROYED = 12,
    HWSH_FLYING_TO = 13,      // flies to its destination (dest_kind, dest_id)
    HWSH_ATTACKING = 14,      // attacks a target that it has chosen or been given
    HWSH_FIGHTING_BACK = 15,  // attacks a ship that has shot at it
    HWSH_CLIMBING = 16,       // has come too near the ground, and climbs
    HWSH_AVOIDING_STATION = 17,
    HWSH_EVADING = 18,  // turns away from a ship close by

    HWSH_DOCKING = 32,       // flies to a station and asks for a bay
    HWSH_DOCK_TURNING = 33,  // has a bay, and turns towards the station
    HWSH_DOCK_LINING_UP = 34,
    HWSH_DOCK_ENTERING = 35,
    HWSH_DOCKED = 36,
    HWSH_LAUNCHING = 37,
    HWSH_DEPARTING = 38,       // has left its bay, and flies to a point above the docking bays
    HWSH_DEPARTING_FAST = 39,  // like HWSH_DEPARTING, at a higher speed
    HWSH_DOCK_WAITING = 40,    // a distant ship waits for some time, instead of flying into a bay
    HWSH_DOCK_ASKING = 41,     // a ship inside a station asks for a bay. Lasts less than a tick

    HWSH_LANDING = 48,  // stops and levels out
    HWSH_LAND_LOWERING_GEAR = 49,
    HWSH_LAND_CHOOSING = 50,  // chooses between open ground and a city
    HWSH_LAND_DESCENDING = 51,
    HWSH_LAND_TOUCHING_DOWN = 52,
    HWSH_LAND_SETTLING = 53,
    HWSH_LANDED = 54,
    HWSH_LANDED_AT_CITY = 55,
    HWSH_CITY_WAITING = 56,      // a ship far from the player waits, instead of flying to the city
    HWSH_CITY_FLYING_TO = 58,    // flies towards the city where it wants to land
    HWSH_CITY_CLIMBING = 59,     // climbs to the height of the approach
    HWSH_CITY_FLYING_OVER = 60,  // flies to the point above its landing pad
    HWSH_CITY_DESCENDING = 61,
    HWSH_CITY_ON_PAD = 62,
    HWSH_TAKING_OFF = 64,
    HWSH_TAKE_OFF_LIFTING = 65,
    HWSH_TAKE_OFF_CLIMBING = 66,
    HWSH_TAKE_OFF_LEAVING = 67,

    HWSH_JUMPING_OUT = 80,  // leaves the system
    HWSH_JUMPING_IN = 81,

    HWSH_INTRO_WAITING = 88,  // this and the next three modes: ships behind the title screen
    HWSH_INTRO_SHOWING = 89,
    HWSH_INTRO_HOLDING = 90,
    HWSH_INTRO_GLIDING = 91,

    HWSH_TUMBLING_PITCH = 96,  // this and the next four are modes of wrecks
    HWSH_TUMBLING_YAW = 97,
    HWSH_TUMBLING_YAW2 = 98,
    HWSH_DRIFTING = 99,
    HWSH_TOWED = 100,  // a tug holds the wreck in its tractor beam

    HWSH_SALVAGING = 112,        // a tug plans its route to a wreck
    HWSH_SALVAGE_OPENING = 113,  // the tug is too close, and flies away from the wreck first
    HWSH_SALVAGE_APPROACHING = 114,
    HWSH_SALVAGE_LOCKING = 115,
    HWSH_SALVAGE_TOWING = 116,     // lines up with the station and lets the wreck drift in
    HWSH_SALVAGE_FLYING_TO = 117,  // flies to the station with the wreck, over a long distance
    HWSH_SALVAGE_TURNING = 118,    // too near the station to line up: the tug flies away from it first
    HWSH_SALVAGE_LAST = 120,       // last number of the range; 119 and 120 aren't used

    HWSH_PATROLLING = 128,  // chooses the next point of its patrol
    HWSH_PATROL_FLYING_TO = 129,
    HWSH_PATROL_CRUISING = 130,
    HWSH_PATROL_WAITING = 135,  // a distant ship waits instead of cruising

    HWSH_FORMATION_CLOSING = 144,  // this and the next four modes: ships of a squadron
    HWSH_FORMATION_HOLDING = 145,
    HWSH_FORMATION_CATCHING_UP = 146,
    HWSH_FORMATION_IDLE = 147,
    HWSH_FORMATION_HOVERING = 152,  // hovers while the leader lands

    HWSH_COLLECTING = 160,  // collects debris
    HWSH_MINE_APPROACHING = 164,
    HWSH_MINE_WORKING = 165,
    HWSH_MINE_PROSPECTING = 167,

    HWSH_ENDED = 255,  // the ship has finished its manoeuvre, and needs a next mode
};
constexpr bool hwsh_mode_within(uint8_t mode, uint8_t first, uint8_t last) {
    return mode >= first && mode <= last;
}
constexpr bool hwsh_is_in_port(uint8_t mode) {  // there ships can't fire, and the player can trade
    return mode == HWSH_DOCKED || mode == HWSH_LANDED_AT_CITY;
}

// Kinds of places and ships that a ship can fly to. Every destination and order has such a kind and an id,
// and the kind says what the id means.
enum : int32_t {
    HWSH_NOWHERE = -1,             // no destination, no order
    HWSH_TO_SHIP = 1,              // the id is the ship's slot
    HWSH_TO_STATION = 2,           // the id is the station's slot
    HWSH_TO_PLANET = 4,            // a planet or moon; the id is its body number
    HWSH_TO_SETTLEMENT = 8192,     // a city or town; the id is body + 65,536 x settlement
    HWSH_TO_PLANET_POINT = 65536,  // the ship's dest_point, above a planet; the id is its body number
};

// Equipment, in the order of ec_equipment_defs. Saved games hold a number for each item, in this order, so a
// new item goes to the end.
enum {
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

// Indices in `history`, the counters of a ship's service history. The first ten counters are two employment
// records, for the police and the navy (career/contracts/employment.h).
enum {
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

// Kinds of sounds that a ship doesn't repeat too soon (see sfx_timers).
enum { HWSH_EXPLOSION_SFX, HWSH_RAIL_GUN_SFX, HWSH_PLASMA_SFX, HWSH_LASER_SFX, HWSH_SFX_TIMERS };

constexpr int HWSH_MAX_RACKS = 5;
struct HWSHT_missile_rack {
    uint32_t capacity, loaded;
    int32_t mount;           // weapon mount that the rack hangs on
    uint32_t missile_class;  // largest class of missiles that fit
    int32_t missiles[10];    // the loaded missiles, as rows of the missile table
};

// A "ratio" is the distance of two objects divided by the sum of their radii: below 1 the objects overlap.
struct HWSHT_debris_contact {
    int32_t debris;  // slot of the debris
    float distance, ratio;
};

struct HWSHT_tractor {
    int32_t state;          // HWSHSV_OFF and so on (ships/roles/hw_ship_salvage.h)
    int32_t locked;         // 1: the beam has caught a wreck at least once
    int32_t wreck;          // slot of the wreck
    float distance, ratio;  // when the beam caught the wreck
    int32_t ticks;          // brightness of the beam: grows by 1 a tick; full from HWSHSV_FULL_STRENGTH on
};

struct HWSHT_hit {     // damage by one attacker
    int32_t attacker;  // ship slot, -1: this place of the list is free
    uint32_t damage;
    uint32_t last_hit;  // main_seconds at the latest hit
    uint32_t unused[3];
};

struct HWSHT_comp_cost {
    uint32_t damage, damage_limit;
    uint32_t value, repair_cost;  // pounds
};

struct HWSHT_ship {
    RNT_poly_object* object;  // position, angles and heading
    uint32_t index;           // its own slot
    uint32_t format;  // list that its design came from: HWSH_HUMAN_FIGHTER and so on; 0: the player's design
    uint32_t design;  // index of the design in this list
    char registration[40];
    uint32_t move_tick;      // hwshmv_ship_tick when the ship last moved
    uint32_t elapsed_ticks;  // ticks that this move stands for: 1 for a near ship, up to 20 for a distant one

    // ---- flight
    // Speeds are units a tick along the heading, and negative if the ship flies backwards.
    float last_speed, speed;
    float acceleration;                 // change of speed in the last tick
    float max_speed, max_acceleration;  // of the design: see hwsh_det_top_speed
    float altitude;                     // height above the ground, or HWSH_NO_ALTITUDE
    int32_t surface_face;               // face of the loaded surface below the ship
    float land_height;                // height above the landing ground or pad, during a landing or take-off
    float land_gear_reach;            // how far the landing legs reach below the ship's centre
    MTT_vector land_normal;           // unit vector that points down at the landing site
    int32_t land_settlement;          // settlement of the landing site, -1: open ground
    int32_t land_planet, land_stage;  // body of the landing site; index of the landing pad in the city
    MTT_vector land_point;            // spot on the landing pad, in the world
    int32_t land_flag;                // 1: the ship is too near the spire beside the pad, and backs away

    // ---- guns, shield, hold
    uint8_t weapon_grade;  // 0 to 5: how well the ship was armed when it was made
    int16_t gun_heat;      // grows with each shot and falls by 1 a tick; above 40 the guns stop firing
    int32_t heat_step;     // normally 1; -1: the guns are overheated, and can't fire until gun_heat is 0
    // Pauses between two shots: a counter of ticks for each sort of gun (HWGN_FIXED_LASER_DELAY and so on).
    // Guns of a sort can only fire while their counter is 0.
    uint32_t fire_delays[5];
    uint32_t shield;                          // strength; a full shield has 10,000 for each shield unit
    int32_t surface_area;                     // area that the shield covers: a larger ship needs more units
    int32_t cash;                             // pounds
    int32_t cargo_mass;                       // tons of all goods and equipment in the fields below
    int32_t commodities[EC_COMMODITY_COUNT];  // tons of each commodity
    // Number of weapons that the ship carries as cargo, for each row of the three weapon tables. Fitted
    // weapons aren't counted here.
    int32_t light_cannons[HWGN_GUN_COUNT], heavy_cannons[HWGNBM_BEAM_COUNT], ordnance[HWMS_MISSILE_COUNT];
    int32_t equipment[HWSH_EQUIPMENT];  // how many of each item are fitted
    uint32_t missile_rack_count;
    HWSHT_missile_rack missile_racks[HWSH_MAX_RACKS];
    struct {
        int16_t kind;                   // 0: the turret aims at a ship, -1: it has no target
        int16_t ship;                   // slot of the ship at which the turret aims
    } turret_targets[SDSH_MAX_MOUNTS];  // one for each weapon mount

    // ---- what the ship does
    uint8_t user;                // 1: the player's ship; see hwsh_is_player
    uint8_t mode;                // HWSH_FLYING_TO and so on
    uint32_t mode_ticks;         // ticks spent in this mode, or in this part of the mode
    uint32_t mode_limit;         // when mode_ticks reaches this limit, the mode (or its part) ends
    uint8_t nav_stage;           // how far the flight to the destination has come: HWSHNV_NEW and so on
    uint8_t nav_stop;            // 1: the ship must brake to a standstill, and then give up its destination
    int32_t dest_kind, dest_id;  // the destination: HWSH_TO_STATION and so on, with its id
    MTT_vector dest_point;
    MTT_vector waypoint;        // point to which the ship flies first if it must climb or avoid an obstacle
    float arrival_radius;       // size of the destination: the larger, the farther away the flight ends
    uint8_t attack_phase;       // step of an attack: HWSHCB_AT_PEACE and so on (ships/roles/hw_ship_combat.h)
    HWSHT_ship* target;         // ship that this ship attacks
    HWSHT_ship* second_target;  // an attacker close by: the turrets fire at attackers while this is set
    uint64_t asteroid;          // identity of the asteroid that a miner works on, 0 none
    float aim_distance;         // distance ahead at which the shots of all fixed guns meet
    int32_t purpose;            // HWSH_SYSTEM_TRADE and so on
    int32_t first_purpose;      // purpose that the ship had before it became a wreck
    // Order A and order B are two places or ships that the ship remembers, each with a kind (HWSH_TO_STATION
    // and so on) and an id.
    //   trader, miner: A and B are the two ends of its route     ship for sale: A is its station
    //   fighter: A is its target, B debris or a wreck that it fetches
    //   wreck: A is the tug that tows the wreck, B a ship that is on its way to fetch the wreck
    // `leg` is the end of the route that a trader or miner is heading for: 0 order A, 1 order B.
    int32_t leg;
    int32_t order_a_kind, order_a_id, order_b_kind, order_b_id;
    // Ticks since a drifting wreck last called a tug. A negative number makes the wreck wait longer.
    int32_t wreck_timer;
    float player_distance;                     // from the player's ship, measured in each move
    int32_t far;                               // 1: the ship was distant when its latest move began
    uint32_t attacker_count;                   // ships that attack this ship
    uint32_t missile_timer, missile_interval;  // ticks since its last missile; ticks between two missiles
    int32_t station, bay;                      // docking bay that the ship holds: station slot and bay
    // Contract that has this ship as one of its targets, and the index of this target.
    int32_t mission_id, mission_target;
    int32_t near_ship;  // slot of the nearest ship
    float near_ship_distance, near_ship_ratio;
    int32_t near_station;  // slot of the nearest station
    float near_station_distance, near_station_ratio;
    HWSHT_debris_contact near_debris[4];  // nearest first
    uint32_t debris_scan_ticks;           // ticks since near_debris was updated
    HWSHT_tractor tractor;
    HWSHT_hit hit_list[10];  // who has damaged the ship
    int32_t trade_ticks;     // for traders and miners: ticks since the ship last looked for attackers
    // The criminal record: number of crimes of each kind.
    uint32_t offences, common_assault, police_assault, piracy, murder, police_murder;
    uint32_t crime_status;        // from 0 (clean) to 6 (has killed police); from 3 on the ship is wanted
    int32_t lights_angle;         // angle of the turning police lights, -1 while they are off
    int32_t leader;               // slot of the ship that leads this ship's squadron
    MTT_vector formation_offset;  // position in the formation, as seen from the leader
    // Where the two newest segments of each component's trail are (weapons/trails.h).
    int32_t trail_slots[SDSH_MAX_COMPS], trail_slots2[SDSH_MAX_COMPS];
    // A sound of one of the kinds HWSH_EXPLOSION_SFX and so on sets `count` to 1. Then `count` grows by 1 a
    // tick up to `length` and returns to 0, and the ship can make this kind of sound again.
    struct {
        uint32_t count, length;
    } sfx_timers[HWSH_SFX_TIMERS];
    int32_t engine_sfx, siren_sfx;  // sound slots of the running engine and of the police siren

    // ---- what the ship is
    // When the player buys a ship, dcyd_buy_ship gives the player's record the hull of the new ship. If you
    // add a field that belongs to the hull, exchange it there, too.
    float radius;
    SDSHT_ship ship;     // the ship's own copy of its design: components, mounts, skin
    uint8_t wrecked;     // 1: the fuselage is destroyed
    uint8_t disabled;    // 1: the cockpit, the bridge or most of the engines are destroyed
    uint8_t end_stated;  // 1: the player has been told of the ship's loss, and has got any reward for it
    uint8_t purged;      // 1: counted already by a purge (a contract to rid the system of pirates or aliens)
    // has_legs, has_wings: the design has landing legs or wings. legs_ok, wings_ok: it has them, and none is
    // destroyed.
    uint8_t legs_ok, wings_ok, has_legs, has_wings;
    // Share of the engines that aren't destroyed. An engine that is only damaged counts in full.
    uint32_t retro_percent, engine_percent, booster_percent;
    uint32_t damage_total, damage_limit;  // sums over all components
    HWSHT_comp_cost cost_totals, component_costs[SDSH_MAX_COMPS];
    uint32_t weapons_value;  // of the fitted weapons, in pounds
    int32_t history[HWSH_HISTORY];
};
extern HWSHT_ship* hwsh_ships;  // pool of HWSH_MAX_SHIPS records; `= {}` clears one

// For loops over all ships. Slots without an object are free: skip them.
inline std::span<HWSHT_ship> hwsh_all_slots() {
    return {hwsh_ships, HWSH_MAX_SHIPS};
}
inline HWSHT_ship& hwsh_player() {
    return hwsh_ships[0];
}
inline bool hwsh_is_player(const HWSHT_ship& ship) {
    return ship.user;
}

// ---- designs. All designs of a star system are in seven lists. The "format" of a design is the list that it
// belongs to. Each format is one bit, so that a caller can ask for a ship from any of several lists.
enum : uint32_t {
    HWSH_LARGE_FREIGHTER = 1,  // large freighters of both races
    HWSH_HUMAN_FREIGHTER = 2,
    HWSH_HUMAN_FIGHTER = 4,
    HWSH_HUMAN_WARSHIP = 8,
    HWSH_ALIEN_FREIGHTER = 16,
    HWSH_ALIEN_FIGHTER = 32,
    HWSH_ALIEN_WARSHIP = 64,
};
constexpr int HWSH_FORMATS = 7;
constexpr int HWSH_DESIGNS = 20;  // most designs in one list

struct HWSHT_ship_database {
    uint32_t counts[HWSH_FORMATS];  // number of designs in each of `lists`
    SDSHT_ship user;                // design of the player's ship
    SDSHT_ship second;              // design of the wreck that the player has towed into this system
    SDSHT_ship lists[HWSH_FORMATS][HWSH_DESIGNS];
};
extern HWSHT_ship_database* hwsh_ship_database;

void hwsh_create_pools();  // at start-up; also the pools of the stations and of the player's squadron

// ---- ships
constexpr int HWSH_ANY_DESIGN = -1;
// Creates a ship, which arrives from light speed. Returns its slot, or -1 if there is no room or no design.
//   position: in the world; null: the caller must place the ship
//   formats: the lists (HWSH_HUMAN_FIGHTER and so on) from which its design may come; 0: the player's design
//   design: index in the chosen list, or HWSH_ANY_DESIGN for a random design
//   weapon_grade: how well the ship is armed, from 0 (not at all) to 5
//   target: ship that the new ship attacks after its arrival; null: none
int hwsh_generate_ship(const MTT_vector* position, uint32_t formats, int design, uint8_t weapon_grade,
                       HWSHT_ship* target);
extern uint32_t hwsh_ships_created;  // ships created since the last jump into a system
extern uint32_t hwshmv_ship_tick;    // counts the ticks in which ships have moved
// For a new game: creates the player's ship from the design `user` of the database, in slot 0. Deletes the
// ship that was there.
void hwsh_create_player_ship();
// Removes the ship from the world, with its shots, missiles, beams and sounds. Frees its docking bay and the
// wreck that it tows. Ships that had it as their target, leader, tug or attacker forget it.
void hw_delete_ship(HWSHT_ship& ship);
int hwsh_count_ships_by_purpose(int32_t purpose);
const char* hwsh_det_ship_type_name(uint32_t format);  // like "Fighter", in the player's language
void hwsh_pay(HWSHT_ship& ship, int64_t pounds);  // adds the sum to the ship's cash, which can't overflow
// Returns the position in the world of a point in the ship's own frame.
MTT_vector hwsh_det_world_point(const HWSHT_ship& ship, MTT_vector point);
double hwsh_det_top_speed(const HWSHT_ship& ship);   // units a tick, without the afterburner
int32_t hwsh_det_turn_rate(const HWSHT_ship& ship);  // thousandths of a degree a tick, at least 1
