// save_image.h: a saved game as it lies on the disk.
//
// options/saves/ writes and reads saved games. Begin here, then save.h and load.h. What goes from the world
// into which field stands once, for both ways, in save_fields.cpp; what a file must be like in
// load_check.cpp.
//
// Numbers are little-endian, angles thousandths of a degree. Room that no record fills is zero.
#pragma once
#include <bit>
#include <cstddef>
#include <cstdint>

#include "career/contracts/mission.h"
#include "device/picture/snap.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "screens/ship_view.h"
#include "ships/hw_ship.h"
#include "starmap/galactic_map.h"
#include "starmap/solar_map.h"

static_assert(std::endian::native == std::endian::little);
// What the asserts below say. Files of the old layout are refused once both versions are others.
#define SV_MOVED                                                                                           \
    "the layout of saved games has changed: raise SV_VERSION, set SV_JUMP_VERSION to the same, and write " \
    "the new number here"

constexpr int32_t SV_VERSION = 4;
constexpr int32_t SV_JUMP_VERSION = 2;          // JUMP takes these too, as their careers lie where ours do
constexpr int32_t SV_FIRST_CAREER_VERSION = 2;  // from here on the header tells assets and career

struct SVT_time {  // local
    int32_t second, minute, hour, day, month, year;
};

struct SVT_save_header {
    int32_t version;
    int32_t screen_width, screen_height;
    SVT_time time;
    int32_t star;       // index in gl_galaxy_db
    int32_t directory;  // its offset
    int32_t assets;     // pounds
    int32_t police_points, navy_points;
    uint8_t unused1[12];
    int32_t statistics[HWSH_HISTORY - HWSH_SHIPS_DESTROYED];  // the end of a ship's history
    uint8_t unused2[40];
};
static_assert(sizeof(SVT_save_header) == 164, SV_MOVED);

struct SVT_game_state {
    int32_t star, planet;
    int32_t surface;  // 1: the ground or the ring of that planet is loaded
    int32_t ship_count, missile_count, station_count, planet_count;
    uint32_t screen_mode;
    char skin_path[200];  // not read back: the player's settings name his skin
    MTT_vector origin_offset, origin_reference;
    uint32_t ship_tick, far_cursor, altitude_cursor;
    int32_t tactical_pitch, tactical_yaw;
    float tactical_distance;
    int32_t tactical_steering, hover_ship;
    int32_t turret_row;  // spare; a loaded game writes it as it was
    int32_t message_count, next_message, contract_count, next_contract, offer_count;
    int32_t squadron_count, window_count;
    uint32_t entry_seconds;
    uint32_t ship_counts[9];  // of sl_sys_ship_counts, in an order of their own
    uint8_t unused[12];
};
static_assert(sizeof(SVT_game_state) == 372, SV_MOVED);

struct SVT_saved_design {  // it is built anew from the template of that name
    uint8_t type;
    char name[31];
};

struct SVT_system_ships {
    uint32_t counts[HWSH_FORMATS];
    uint8_t unused1[28];
    SVT_saved_design user, second, lists[HWSH_FORMATS][HWSH_DESIGNS];
    uint8_t unused2[3'840];
};
static_assert(sizeof(SVT_system_ships) == 8'440, SV_MOVED);

struct SVT_saved_object {
    MTT_vector position;
    float scale;
    int32_t x_angle, y_angle, z_angle;
    MTT_vector forward, up, heading;
};

struct SVT_saved_ship {  // the names are those of HWSHT_ship
    int32_t index;
    uint32_t format, design;
    char registration[40];
    int32_t skin;
    uint32_t move_tick, elapsed_ticks;
    float last_speed, speed, acceleration, altitude;
    int32_t surface_face;
    float land_height;
    MTT_vector land_normal;
    float land_gear_reach;
    int32_t land_settlement, land_planet, land_stage;
    MTT_vector land_point;
    int32_t land_flag;
    float max_speed, max_acceleration;
    uint8_t weapon_grade, end_stated;
    int16_t gun_heat;
    uint32_t shield;
    int32_t surface_area, cash, cargo_mass;
    int32_t goods[EC_MARKET_ITEMS];  // in the order of a market
    uint32_t missile_rack_count;
    HWSHT_missile_rack missile_racks[HWSH_MAX_RACKS];
    SDSHWPT_weapon_pos mounts[SDSH_MAX_MOUNTS];
    struct {
        int16_t kind, ship;
    } turret_targets[SDSH_MAX_MOUNTS];
    uint32_t user, mode_ticks, mode_limit;
    uint8_t mode, nav_stage, nav_stop, unused2;
    int32_t dest_kind, dest_id;
    MTT_vector dest_point, waypoint;
    float arrival_radius;
    uint8_t attack_phase, unused3[3];
    int32_t target, second_target;  // both the target's slot, in the phases that have one
    float aim_distance;
    int32_t unused4;
    int32_t purpose, first_purpose, leg;
    int32_t order_a_kind, order_a_id, order_b_kind, order_b_id;
    int32_t wreck_timer;
    float player_distance;
    int32_t far;
    uint32_t attacker_count, missile_timer;
    int32_t mission_id, mission_target;
    uint32_t offences, common_assault, police_assault, piracy, murder, police_murder, crime_status;
    HWSHT_tractor tractor;
    int32_t lights_angle, leader;
    MTT_vector formation_offset;
    float radius;
    int32_t station, bay;
    int32_t front_legs_angle, rear_legs_angle;
    SVT_saved_object object;
    struct {
        uint32_t damage, damage_limit;
    } comps[SDSH_MAX_COMPS];
    uint8_t unused5[800];
    int32_t history[HWSH_HISTORY];
};
static_assert(sizeof(SVT_saved_ship) == 4'336 && offsetof(SVT_saved_ship, goods) == 160 &&
                  offsetof(SVT_saved_ship, user) == 2'356 && offsetof(SVT_saved_ship, purpose) == 2'428 &&
                  offsetof(SVT_saved_ship, object) == 2'576,
              SV_MOVED);
static_assert(EC_GROUP[EC_GUNS].first == 18 && EC_GROUP[EC_BEAMS].first == 78 &&
                  EC_GROUP[EC_MISSILES].first == 98 && EC_GROUP[EC_EQUIPMENT].first == 148,
              SV_MOVED);

struct SVT_saved_missile {
    int32_t slot;
    SVT_saved_object object;
    float speed;
    float launch_tenth;  // this and the next five words are the same for all missiles, and not read back
    int32_t unused1[2], launch_twenty, unused2[2];
    uint8_t state, target_type, at_outlaw, unused3;
    int32_t target;
    float age;
    int32_t row, shooter;
};
static_assert(sizeof(SVT_saved_missile) == 116, SV_MOVED);

struct SVT_saved_station {
    MTT_vector position;
    uint8_t unused[16];
    ECT_market market;
};
static_assert(sizeof(SVT_saved_station) == 4'300, SV_MOVED);

struct SVT_saved_city {
    ECT_market market;
};

struct SVT_saved_planet {
    MTT_vector position, atmos_position;  // of its drawables
    int32_t spin_angle, orbit_angle;
    uint8_t unused[8];
    ECT_market market;
    SVT_saved_city cities[PL_MAX_SETTLEMENTS];
};
static_assert(sizeof(SVT_saved_planet) == 89'752, SV_MOVED);

struct SVT_saved_squadron_ship {
    int32_t ship_index, status, saved_purpose, selected;
};

struct SVT_saved_window {
    int32_t list;  // its screen: sv_find_window_list
    char name[80];
    int32_t x, y, tab_x, tab_y, width, height, depth, rolled_up, hidden;
};
static_assert(sizeof(SVT_saved_window) == 120, SV_MOVED);

struct SVT_saved_debris {  // all zero for a free slot
    uint32_t slot, type, pull_state;
    uint8_t item, unused1, group, unused2;
    int32_t tons_per_unit, units, capacity;
    uint32_t model;  // not read back
    float radius;
    MTT_vector position;
    float start_speeds[2], speeds[2], top_speeds[2], changes[2];  // thrown, and drifting
    MTT_vector directions[2];
    uint32_t strength, age, pull_tick, pull_time;
    float travelled, altitude;
    int32_t planet;
    int32_t collector, collector_mount;  // a ship's slot, -1 none
    MTT_vector pull_direction;
    int32_t pull_angles[3];
    float pull_distance;
};
static_assert(sizeof(SVT_saved_debris) == 168, SV_MOVED);

enum {
    SV_INFORMATION_VIEW,
    SV_SCANNER_VIEW,
    SV_YARD_VIEW,
    SV_WORK_VIEW,
    SV_FIT_VIEW,
    SV_LOAD_VIEW,
    SV_VIEWS
};
struct SVT_view_states {
    GLT_map_view galactic_map;
    uint8_t unused1[32];
    SLMPT_map_view solar_map;
    uint8_t unused2[32];
    struct {
        DCT_ship_view view;
        uint8_t unused[32];
    } ships[SV_VIEWS];
};
static_assert(sizeof(SVT_view_states) == 412, SV_MOVED);

// ---- the whole file. Its directory tells where the sections lie; the loaders bring them to these places.
enum {
    SV_THUMBNAIL,
    SV_GAME_STATE,
    SV_SYSTEM_SHIPS,
    SV_SHIPS,
    SV_MISSILES,
    SV_STATIONS,
    SV_PLANETS,
    SV_MESSAGES,
    SV_CONTRACTS,
    SV_OFFERS,
    SV_SQUADRON,
    SV_WINDOWS,
    SV_EXPLORED,
    SV_DEBRIS,
    SV_VIEW_STATES,
    SV_SECTIONS
};
constexpr int SV_MAX_SQUADRON = 100, SV_MAX_WINDOWS = 200;

struct SVT_save_image {
    SVT_save_header header;
    int32_t directory[SV_SECTIONS];
    uint8_t unused[12];
    uint8_t thumbnail[SN_THUMBNAIL_SIZE];
    SVT_game_state state;
    SVT_system_ships designs;
    SVT_saved_ship ships[1'000];  // those in use, the player's first
    SVT_saved_missile missiles[200];
    SVT_saved_station stations[100];  // by slot
    SVT_saved_planet planets[100];
    MGT_message messages[MG_MAX_MESSAGES];
    MIT_mission contracts[300], offers[300];
    SVT_saved_squadron_ship squadron[SV_MAX_SQUADRON];
    SVT_saved_window windows[SV_MAX_WINDOWS];
    uint32_t explored[GL_MAX_STARS];  // by Hipparcos number
    SVT_saved_debris debris[1'000];   // by slot
    SVT_view_states views;
};
static_assert(sizeof(SVT_save_image) == 17'012'260, SV_MOVED);

// Where each section begins, and the last one ends.
constexpr int32_t SV_SECTION_OFFSETS[SV_SECTIONS + 1] = {
    offsetof(SVT_save_image, thumbnail), offsetof(SVT_save_image, state),
    offsetof(SVT_save_image, designs),   offsetof(SVT_save_image, ships),
    offsetof(SVT_save_image, missiles),  offsetof(SVT_save_image, stations),
    offsetof(SVT_save_image, planets),   offsetof(SVT_save_image, messages),
    offsetof(SVT_save_image, contracts), offsetof(SVT_save_image, offers),
    offsetof(SVT_save_image, squadron),  offsetof(SVT_save_image, windows),
    offsetof(SVT_save_image, explored),  offsetof(SVT_save_image, debris),
    offsetof(SVT_save_image, views),     sizeof(SVT_save_image)};
static_assert(SV_SECTION_OFFSETS[SV_THUMBNAIL] == 236 && SV_SECTION_OFFSETS[SV_EXPLORED] == 16'323'848,
              SV_MOVED);
