// save_image.h: the format of a saved game: one SVT_save_image of 17,012,260 bytes, written as it is.
//
// The folder options/saves/ writes and reads saved games. Begin here, then read save.h and load.h.
// save_fields.cpp says which variable of the game belongs to which field of the file. load_check.cpp says
// which files the game refuses.
//
// Numbers are little-endian, distances world units, angles thousandths of a degree. -1 stands for "none"
// wherever a field holds a slot or an index. Unused bytes are 0. Most sections have room for more objects
// than the game's pools, so that a pool can grow without a new format.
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
// Message of the assertions below. They fail if a change of a record moves fields in the file. The game would
// then misread older saved games. So both version numbers must be raised: the game refuses files of other
// versions.
#define SV_LAYOUT_CHANGED                                                                                  \
    "the layout of saved games has changed: raise SV_VERSION, set SV_JUMP_VERSION to the same, and write " \
    "the new number here"

constexpr int32_t SV_VERSION = 4;  // version of the files that the game writes. LOAD reads only these
// The button JUMP, which brings the saved ship into a newly created star system, also reads files of this
// older version. It needs only the player's ship, messages, contracts and explored stars, and these parts
// lie at the same positions in both versions.
constexpr int32_t SV_JUMP_VERSION = 2;
// Only files of this version and later ones have assets, points and statistics in their headers.
constexpr int32_t SV_FIRST_CAREER_VERSION = 2;

struct SVT_time {  // in the player's time zone; month 1 to 12, year with four digits
    int32_t second, minute, hour, day, month, year;
};

// What the game can tell about a file without reading all of it. The window LOAD GAME also reads the
// thumbnail.
struct SVT_save_header {
    int32_t version;                      // SV_VERSION
    int32_t screen_width, screen_height;  // pixels, when the game was saved
    SVT_time time;                        // when the game was saved
    int32_t star;                         // index in gl_galaxy_db
    int32_t directory;                    // offset of SVT_save_image::directory in the file
    int32_t assets;                       // the player's cash and the value of ship and cargo, in pounds
    int32_t police_points, navy_points;   // earned with contracts; they decide the player's ranks
    uint8_t unused1[12];
    // Ships destroyed, ships salvaged and so on: HWSHT_ship::history, from HWSH_SHIPS_DESTROYED to its end.
    int32_t statistics[HWSH_HISTORY - HWSH_SHIPS_DESTROYED];
    uint8_t unused2[40];
};
static_assert(sizeof(SVT_save_header) == 164, SV_LAYOUT_CHANGED);

// The state of the game that belongs to no ship, planet or other object, and how many records of each section
// are in use.
struct SVT_game_state {
    int32_t star, planet;  // index in gl_galaxy_db, and the local planet
    int32_t surface;       // 1: the ground or the asteroid ring of the local planet is loaded
    int32_t ship_count, missile_count, station_count, planet_count;
    uint32_t screen_mode;         // SC_SOLAR_MAP and so on (player/screen_mode.h)
    char skin_path[200];          // written, but never read: the settings name the skin
    MTT_vector origin_offset;     // how far the origin of the world has moved since the last jump
    MTT_vector origin_reference;  // the player's position when the origin last moved
    uint32_t ship_tick;           // counts the ticks in which ships have moved
    // In each tick only some distant ships move, and only some altitudes are measured. far_cursor and
    // altitude_cursor are the ships with which the next tick continues.
    uint32_t far_cursor, altitude_cursor;
    int32_t tactical_pitch, tactical_yaw;  // how the view of the tactical screen is turned
    float tactical_distance;               // from the camera of this view to the ship
    int32_t tactical_steering;             // 1: the player was steering the ship when the game was saved
    int32_t hover_ship;  // slot of the ship under the mouse pointer, -1 none; written, but never read
    int32_t turret_row;  // the game only copies this value from a loaded file to the next saved game
    int32_t message_count, next_message;                 // next_*: slot for the next new message or contract
    int32_t contract_count, next_contract, offer_count;  // accepted contracts, and offers in this system
    int32_t squadron_count, window_count;
    uint32_t entry_seconds;  // time at which the player entered the system; decides where its bodies stand
    // How many ships of each role the system had when the player arrived, in the order of ROLES in
    // sv_copy_game_state
    uint32_t ship_counts[9];
    uint8_t unused[12];
};
static_assert(sizeof(SVT_game_state) == 372, SV_LAYOUT_CHANGED);

// A ship design. Loading builds it again from its ship template, so only the type and the template's name are
// saved.
struct SVT_saved_design {
    uint8_t type;
    char name[31];
};

struct SVT_system_ships {  // the system's ship designs; HWSHT_ship_database explains the fields
    uint32_t counts[HWSH_FORMATS];
    uint8_t unused1[28];
    // The designs of the player's ship and of a wreck that it has towed into the system, and the seven lists
    SVT_saved_design user, second, lists[HWSH_FORMATS][HWSH_DESIGNS];
    uint8_t unused2[3'840];
};
static_assert(sizeof(SVT_system_ships) == 8'440, SV_LAYOUT_CHANGED);

struct SVT_saved_object {  // a drawable; RNT_poly_object explains the fields
    MTT_vector position;
    float scale;
    int32_t x_angle, y_angle, z_angle;
    MTT_vector world_z, world_yz, heading;
};

// HWSHT_ship (ships/hw_ship.h) explains the fields, which have the same names there.
struct SVT_saved_ship {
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
    int32_t goods[EC_MARKET_ITEMS];  // units in the hold, in the order of a market's items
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
    // `target` and `second_target` always hold the same slot: that of the ship which this ship attacks. In
    // attack phases without such a ship (sv_has_target returns false), the slot is 0.
    int32_t target, second_target;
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
              SV_LAYOUT_CHANGED);
static_assert(EC_GROUP[EC_GUNS].first == 18 && EC_GROUP[EC_BEAMS].first == 78 &&
                  EC_GROUP[EC_MISSILES].first == 98 && EC_GROUP[EC_EQUIPMENT].first == 148,
              SV_LAYOUT_CHANGED);

struct SVT_saved_missile {  // a missile in flight; HWMST_missile explains the fields
    int32_t slot;           // index in hwms_missiles
    SVT_saved_object object;
    float speed;
    float launch_tenth;  // always 0.1, and never read
    int32_t unused1[2];
    int32_t launch_twenty;  // always 20, and never read
    int32_t unused2[2];
    uint8_t state, target_type, at_outlaw, unused3;
    int32_t target;
    float age;
    int32_t row, shooter;  // row of the missile table, and slot of the ship that launched it
};
static_assert(sizeof(SVT_saved_missile) == 116, SV_LAYOUT_CHANGED);

struct SVT_saved_station {
    MTT_vector position;
    uint8_t unused[16];
    ECT_market market;
};
static_assert(sizeof(SVT_saved_station) == 4'300, SV_LAYOUT_CHANGED);

struct SVT_saved_city {
    ECT_market market;
};

struct SVT_saved_planet {
    // Positions of PLT_planet::object and atmos_object, which draw the body and its air.
    MTT_vector position, atmos_position;
    int32_t spin_angle, orbit_angle;
    uint8_t unused[8];
    ECT_market market;
    SVT_saved_city cities[PL_MAX_SETTLEMENTS];
};
static_assert(sizeof(SVT_saved_planet) == 89'752, SV_LAYOUT_CHANGED);

struct SVT_saved_squadron_ship {  // HWSHSQLT_squadron_ship explains the fields
    int32_t ship_index, status, saved_purpose, selected;
};

struct SVT_saved_window {
    int32_t list;   // screen that the window belongs to, 0 to 4: see sv_find_window_list
    char name[80];  // caption of the window, by which loading finds the window
    int32_t x, y, rolled_up_x, rolled_up_y, width, height, depth, rolled_up, hidden;
};
static_assert(sizeof(SVT_saved_window) == 120, SV_LAYOUT_CHANGED);

struct SVT_saved_debris {  // a piece of debris; the fields are those of HWEXT_debris, all 0 for a free slot
    uint32_t slot, type, pull_state;
    uint8_t item, unused1, group, unused2;
    int32_t tons_per_unit, units, capacity;
    uint32_t model;  // written, but never read: `type` decides the model
    float radius;
    MTT_vector position;
    // The piece has two motions. Index 0: how an explosion or collision has thrown the piece; index 1: its
    // drift. `changes` are accelerations.
    float start_speeds[2], speeds[2], top_speeds[2], changes[2];
    MTT_vector directions[2];
    uint32_t strength, age, pull_tick, pull_time;
    float travelled, altitude;
    int32_t planet;
    int32_t collector, collector_mount;  // slot of the ship that pulls the piece in, and the mount it uses
    MTT_vector pull_direction;
    int32_t pull_angles[3];
    float pull_distance;
};
static_assert(sizeof(SVT_saved_debris) == 168, SV_LAYOUT_CHANGED);

// Windows that show a ship which the player can turn. Their views are saved in this order.
enum {
    SV_INFORMATION_VIEW,
    SV_SCANNER_VIEW,
    SV_YARD_VIEW,  // shipyard
    SV_WORK_VIEW,  // workshop
    SV_FIT_VIEW,   // weapon fitters
    SV_LOAD_VIEW,  // missile loaders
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
static_assert(sizeof(SVT_view_states) == 412, SV_LAYOUT_CHANGED);

// ---- the whole file: header, directory and 15 sections. The directory holds the offset of each section.
enum {  // sections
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
constexpr int SV_MAX_SQUADRON = 100, SV_MAX_WINDOWS = 200;  // most records that a file has room for

struct SVT_save_image {
    SVT_save_header header;
    // Offset of each section in the file. New files have SV_SECTION_OFFSETS, but files with other offsets can
    // be loaded, too.
    int32_t directory[SV_SECTIONS];
    uint8_t unused[12];
    uint8_t thumbnail[SN_THUMBNAIL_SIZE];  // small picture of the screen (device/picture/snap.h)
    SVT_game_state state;
    SVT_system_ships designs;
    SVT_saved_ship ships[1'000];  // the ships in use, without gaps; the first is the player's
    SVT_saved_missile missiles[200];
    SVT_saved_station stations[100];  // index: slot of the station
    SVT_saved_planet planets[100];    // index: number of the body
    MGT_message messages[MG_MAX_MESSAGES];
    MIT_mission contracts[300], offers[300];
    SVT_saved_squadron_ship squadron[SV_MAX_SQUADRON];
    SVT_saved_window windows[SV_MAX_WINDOWS];
    uint32_t explored[GL_MAX_STARS];  // index: Hipparcos number of the star; see gl_explore_db
    SVT_saved_debris debris[1'000];   // index: slot of the debris
    SVT_view_states views;
};
static_assert(sizeof(SVT_save_image) == 17'012'260, SV_LAYOUT_CHANGED);

// Offset in the file at which each section begins, and after them the end of the last section.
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
              SV_LAYOUT_CHANGED);
