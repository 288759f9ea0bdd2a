// load_check.cpp: checks that a saved game can't harm the running game, whatever the file contains.
//
// Undamaged files also hold outdated numbers: a ship's last destination may be a station of another system.
// So for most indices it is enough that they aren't beyond the end of their pool. Only an index that the game
// is going to use must also name something that exists in the saved system.
#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/utility.h"
#include "career/contracts/employment.h"
#include "device/picture/bmp_list.h"
#include "options/saves/saves_local.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "structures/cities/city.h"
#include "weapons/collectors.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

PLT_planet* ld_preview_planets;

// ---- requirements. If a number breaks a requirement, the fault is noted for the error log, and the file is
// refused in the end. The checks go on, but only the first fault is kept. Functions that return a bool return
// false then.

static char first_fault[120];  // like "ship 3, its speed"; empty while no fault has been found
// The record that is being checked now: what it is, and its index.
static const char* subject;
static int subject_index;

static void set_subject(const char* kind, int64_t index = 0) {
    subject = kind;
    subject_index = int(index);
}

// `holds` is a condition that every undamaged file meets. `what` names the part of the record that is wrong
// otherwise.
static bool require(bool holds, const char* what) {
    if (!holds && !first_fault[0])
        snprintf(first_fault, sizeof first_fault, "%s %d, %s", subject, subject_index, what);
    return holds;
}

constexpr int NONE = -1;

static bool require_range(int64_t value, int64_t least, int64_t most, const char* what) {
    return require(value >= least && value <= most, what);
}

static bool require_index(int64_t index, int64_t count, const char* what) {
    return require_range(index, 0, count - 1, what);
}

static bool require_index_or_none(int64_t index, int64_t count, const char* what) {
    return require_range(index, NONE, count - 1, what);
}

// Limits for numbers in a file. They are far beyond all that occurs in the game, but so small that their
// squares still fit in a float.
constexpr float FARTHEST = 1e11f;  // coordinates
constexpr float LONGEST = 1e12f;   // distances
constexpr float FASTEST = 2e6f;    // speeds, in world units a tick
constexpr float LARGEST = 1e6f;    // sizes
constexpr float UNIT = 10;         // coordinates of directions: a generous limit, as they are about 1 at most

static void require_floats(std::initializer_list<float> values, float most, const char* what) {
    for (const float value : values) require(fabsf(value) <= most, what);  // also fails for NaN
}

static void require_vectors(std::initializer_list<MTT_vector> vectors, float most, const char* what) {
    for (const MTT_vector& v : vectors) require_floats({v.x, v.y, v.z}, most, what);
}

// ---- faults in a saved game that are corrected, so that the game can still be loaded

static void wrap_angle(int32_t& angle) {
    angle = mt_wrap_angle(angle);
}

// Makes sure that a text ends within its field, after at most `length` characters.
template <size_t SIZE>
static void end_text(char (&text)[SIZE], size_t length = SIZE - 1) {
    std::fill(text + length, text + SIZE, 0);
}
constexpr size_t REGISTRATION_LENGTH = 36;  // most characters of a ship's registration in a saved game

// ---- the star system as it is today. The player may have changed it in the system editor since the game was
// saved. Then the saved world doesn't fit the star system any more, and the button LOAD refuses the file.

namespace {
struct System_size {
    int bodies, stations;
};
}  // namespace

// Generates the bodies of the star's system in ld_preview_planets. Leaves the current system and the random
// generator as they were.
static System_size preview_system(int star) {
    const MTT_random_state random = mt_save_random_state();
    System_size system = {};
    SLT_sun sun = {};
    int first_moon;
    constexpr uint32_t ANY_TIME = 0;  // the time only decides where the bodies stand
    sl_generate_solar_system(star, ld_preview_planets, sun, first_moon, system.bodies, ANY_TIME, SL_PREVIEW);
    mt_restore_random_state(random);
    for (int i = 0; i < system.bodies; ++i) system.stations += ld_preview_planets[i].station_type != NONE;
    return system;
}

// The records of unused slots have a market without prices.
static bool has_station(const SVT_saved_station& saved) {
    return std::ranges::any_of(saved.market.items, [](const ECT_market_item& item) { return item.price; });
}

// Compares how far the saved stations are from their bodies with how far they would be if the star system
// were created now. Stations are saved in the order of their bodies.
static bool are_stations_in_place(const SVT_save_image& image, const System_size& system) {
    // From time to time the game moves all positions, so that the player is near the origin, and rounds them.
    // The errors can add up to this many world units.
    constexpr double DRIFT = 20'000;
    int slot = 0;
    for (int i = 0; i < system.bodies; ++i) {
        if (ld_preview_planets[i].station_type == NONE) continue;
        const double distance = hwst_det_station_distance(ld_preview_planets[i]);
        const double saved = mt_det_distance(image.stations[slot++].position, image.planets[i].position);
        // Alien stations stand above a city. So their distance from the body's middle depends on the ground
        // there.
        const double highest_ground = distance / 4;
        if (fabs(saved - distance) > highest_ground + DRIFT) return false;
    }
    return true;
}

// The player can make a body larger in the system editor. Then the saved ship may be inside it.
static bool has_grown_around_player(const SVT_save_image& image, const System_size& system) {
    // By rounding, a ship on the ground can be a little nearer to the body's middle than the radius.
    constexpr double ALMOST = 0.99;
    const SVT_saved_ship& player = image.ships[0];
    const bool was_inside_before = player.altitude < 0;  // the saved ship was already below the ground
    if (player.mode == HWSH_DESTROYED || was_inside_before) return false;
    for (int i = 0; i < system.bodies; ++i)
        if (mt_det_distance(player.object.position, image.planets[i].position) <
            ALMOST * ld_preview_planets[i].radius)
            return true;
    return false;
}

static bool fits_system(const SVT_save_image& image, const System_size& system) {
    return image.state.planet_count == system.bodies &&
           std::ranges::count_if(image.stations, has_station) == system.stations &&
           are_stations_in_place(image, system) && !has_grown_around_player(image, system);
}

// ---- ships

// The name becomes part of a file's path, so it mustn't lead into other folders.
static void check_design(SVT_saved_design& design) {
    end_text(design.name);
    require(!strpbrk(design.name, "/\\"), "its name");
}

static void check_object(SVT_saved_object& object) {
    require_vectors({object.position}, FARTHEST, "its position");
    require_floats({object.scale}, LARGEST, "its scale");
    require_vectors({object.world_z, object.world_yz, object.heading}, UNIT, "its axes");
    wrap_angle(object.x_angle), wrap_angle(object.y_angle), wrap_angle(object.z_angle);
}

static void check_numbers(SVT_saved_ship& s) {
    constexpr int MOST_ELAPSED_TICKS = 20, WORST_CRIME_STATUS = 6;  // the greatest valid values
    require_floats({s.last_speed, s.speed, s.acceleration}, FASTEST, "its speed");
    for (const float size : {s.max_speed, s.max_acceleration, s.radius})
        require(size >= 0 && size <= LARGEST, "its limits or radius");
    require_floats({s.altitude, s.land_height, s.land_gear_reach, s.arrival_radius, s.aim_distance,
                    s.player_distance, s.tractor.distance, s.tractor.ratio},
                   LONGEST, "a distance");
    require_vectors({s.land_normal, s.land_point, s.dest_point, s.waypoint, s.formation_offset}, FARTHEST,
                    "a point");
    require(s.surface_area > 0, "the area of its shield");
    // Distant ships move only now and then, but each time for several ticks: elapsed_ticks.
    require_range(s.elapsed_ticks, 0, MOST_ELAPSED_TICKS, "its ticks");
    require_range(s.wreck_timer, -1'000'000, 1'000'000, "its timer");
    require_range(s.crime_status, 0, WORST_CRIME_STATUS, "its crimes");
    require(s.cargo_mass >= 0, "its cargo");
    for (const ECT_group& group : EC_GROUP)
        for (int i = 0; i < group.used; ++i) require(s.goods[group.first + i] >= 0, "its hold");
    // `history` has MI_EMPLOYMENT_WORDS numbers for each employer. Negative points aren't a fault: they are
    // only corrected to 0.
    for (uint32_t employer = 0; employer < MI_EMPLOYERS; ++employer) {
        int32_t& points = s.history[employer * MI_EMPLOYMENT_WORDS + MI_POINTS];
        points = std::max(points, 0);
    }
    if (s.lights_angle != NONE) wrap_angle(s.lights_angle);  // NONE: the police lights are off
}

static void check_weapons(const SVT_saved_ship& s) {
    constexpr int BEST_GRADE = 5, HIGHEST_MISSILE_CLASS = 5;
    require_range(s.weapon_grade, 0, BEST_GRADE, "its grade of weapons");
    for (const SDSHWPT_weapon_pos& mount : s.mounts) {
        require_index_or_none(mount.kind, SDSH_MOUNT_KINDS, "a kind of mount");
        // mount.weapon is a row in one of two tables: for heavy mounts that of the plasma cannons and debris
        // collectors, for other mounts that of the guns.
        require_index_or_none(mount.weapon,
                              mount.kind < SDSH_HEAVY_MOUNT ? HWGN_GUN_COUNT : HWGNBM_BEAM_COUNT, "a weapon");
        // Indices in the ship's list of components: the part of the hull that carries the weapon, and the
        // weapon itself
        require_index_or_none(mount.hull_comp, SDSH_MAX_COMPS, "a mount's component");
        require_range(mount.weapon_comp, mount.weapon == NONE ? NONE : 0, SDSH_MAX_COMPS - 1,
                      "a weapon's component");
        require_vectors({mount.position}, LARGEST, "a mount's place");
    }
    for (const auto& lock : s.turret_targets)
        require_index_or_none(lock.ship, HWSH_MAX_SHIPS, "a turret's target");
    if (!require_range(s.missile_rack_count, 0, HWSH_MAX_RACKS, "its count of racks")) return;
    for (const HWSHT_missile_rack& rack : sv_first_records(s.missile_racks, s.missile_rack_count)) {
        require(rack.capacity <= std::size(rack.missiles) && rack.loaded <= rack.capacity, "a rack's count");
        if (require_index(rack.mount, SDSH_MAX_MOUNTS, "a rack's mount"))
            require(s.mounts[rack.mount].kind >= SDSH_HEAVY_MOUNT, "a rack's mount");
        require_range(rack.missile_class, 0, HIGHEST_MISSILE_CLASS, "a rack's class");
        // The loaded missiles come first. The places after them can be empty (-1).
        for (uint32_t i = 0; i < std::size(rack.missiles); ++i)
            require_range(rack.missiles[i], i < rack.loaded ? 0 : NONE, HWMS_MISSILE_COUNT - 1, "a missile");
    }
}

// The low 16 bits of a settlement's id are the body number, the high 16 bits its index on this body.
static bool is_settlement(int32_t id, int bodies) {
    return id >= 0 && (id & 0xffff) < bodies && id >> 16 < PL_MAX_SETTLEMENTS;
}

// Checks the id in a destination or an order that a ship remembers.
static void check_destination(int32_t kind, int32_t id, const char* what) {
    switch (kind) {
        case HWSH_TO_STATION: require_index_or_none(id, HWST_MAX_STATIONS, what); break;
        case HWSH_TO_PLANET:
        case HWSH_TO_PLANET_POINT: require_index_or_none(id, SL_MAX_BODIES, what); break;
        case HWSH_TO_SETTLEMENT: require(id == NONE || is_settlement(id, SL_MAX_BODIES), what); break;
        case HWSH_TO_DEBRIS: require_index_or_none(id, HWEX_MAX_DEBRIS, what); break;
        // HWSH_TO_SHIP. For HWSH_NOWHERE and unknown kinds, too, parts of the game may use the id as the slot
        // of a ship.
        default: require_index_or_none(id, HWSH_MAX_SHIPS, what);
    }
}

static void check_orders(const SVT_saved_ship& s, const System_size& system) {
    require_index(s.purpose, HWSH_PURPOSES, "its purpose");
    require_index(s.first_purpose, HWSH_PURPOSES, "its first purpose");
    check_destination(s.dest_kind, s.dest_id, "its destination");
    require(s.dest_kind != HWSH_TO_SHIP || s.dest_id != NONE, "the ship that it flies to");
    check_destination(s.order_a_kind, s.order_a_id, "its order A");
    check_destination(s.order_b_kind, s.order_b_id, "its order B");

    // The orders of wrecks and tugs always refer to ships, whatever order_a_kind and order_b_kind say.
    if (s.purpose == HWSH_WRECK || hwsh_mode_within(s.mode, HWSH_TUMBLING_PITCH, HWSH_SALVAGE_LAST))
        for (const int32_t id : {s.order_a_id, s.order_b_id})
            require_index_or_none(id, HWSH_MAX_SHIPS, "its part in a salvage");
    if (s.mode == HWSH_DESTROYED) return;  // it doesn't fly its route any more
    // The orders of traders and miners are the two ends of their route. Order A is always a station. Order B
    // is another station, a city, or the body whose ring is mined.
    if (s.purpose == HWSH_SYSTEM_TRADE || s.purpose == HWSH_LOCAL_TRADE || s.purpose == HWSH_MINING)
        require_index(s.order_a_id, HWST_MAX_STATIONS, "its home");
    if (s.purpose == HWSH_SYSTEM_TRADE) require_index(s.order_b_id, HWST_MAX_STATIONS, "its route");
    if (s.purpose == HWSH_LOCAL_TRADE) require(is_settlement(s.order_b_id, system.bodies), "its city");
    if (s.purpose == HWSH_MINING) require_index(s.order_b_id, system.bodies, "its ring");
}

// If the player's ship (s.user) is docked, its station must still exist. Other ships can look for a new bay.
static void check_dock(const SVT_saved_ship& s, const System_size& system) {
    require_index_or_none(s.station, HWST_MAX_STATIONS, "its station");
    require_index_or_none(s.bay, HWST_BAYS, "its bay");
    // A ship that is flying into a bay (HWSH_DOCK_TURNING to HWSH_DOCK_ENTERING) needs a station and a bay.
    // Once docked (HWSH_DOCKED, the next mode), only the player's ship still needs them: distant ships can be
    // docked without a bay.
    if (hwsh_mode_within(s.mode, HWSH_DOCK_TURNING, s.user ? HWSH_DOCKED : HWSH_DOCK_ENTERING))
        require(s.station != NONE && s.bay != NONE && (!s.user || s.station < system.stations), "its dock");
}

// If the player's ship (s.user) is at a city, the city's planet must still exist.
static void check_landing_site(const SVT_saved_ship& s, const System_size& system) {
    // land_planet holds the lower 16 bits of a destination's id. The id -1, for no destination, becomes
    // 0xffff.
    constexpr int32_t NO_DESTINATION = 0xffff;
    if (s.land_planet != NO_DESTINATION)
        require_index_or_none(s.land_planet, SL_MAX_BODIES, "the planet of its landing");
    require_index_or_none(s.land_settlement, PL_MAX_SETTLEMENTS, "the city of its landing");
    require_index(s.land_stage, FRBD_MAX_PADS, "its pad");  // land_stage is the index of the landing pad
    if (s.user && hwsh_mode_within(s.mode, HWSH_LANDED_AT_CITY, HWSH_CITY_ON_PAD))
        require(s.land_planet >= 0 && s.land_planet < system.bodies && s.land_settlement != NONE,
                "the city where it is");
}

static void check_links(const SVT_saved_ship& s) {
    if (sv_has_target(s.attack_phase)) require_index(s.target, HWSH_MAX_SHIPS, "its target");
    require_index_or_none(s.leader, HWSH_MAX_SHIPS, "its leader");
    require_index_or_none(s.mission_target, MI_MAX_TARGETS, "its place in a contract");
    require_range(s.tractor.wreck, s.tractor.state == HWSHSV_OFF ? NONE : 0, HWSH_MAX_SHIPS - 1, "its tow");
    require_range(s.tractor.ticks, 0, 2 * HWSHSV_FULL_STRENGTH, "the strength of its beam");
}

// `design` is an index in the list of designs for the ship's format, or negative: HWSH_NO_DESIGN (-1) or
// HWSH_SECOND_DESIGN (-2).
static void check_design_number(const SVT_saved_ship& s, const SVT_system_ships& designs) {
    // The design of the player's ship, or of a ship with an unknown format, is in none of these lists. Its
    // number only has to be below HWSH_DESIGNS.
    const bool is_listed = s.index != 0 && std::has_single_bit(s.format) && s.format <= HWSH_ALIEN_WARSHIP;
    const int64_t count = is_listed ? designs.counts[hwsh_det_design_list(s.format)] : HWSH_DESIGNS;
    require_range(int32_t(s.design), int32_t(HWSH_SECOND_DESIGN), count - 1, "its design");
}

// `system` is empty for the button JUMP, which loads nothing of the saved star system.
static void check_ship(SVT_saved_ship& s, const SVT_system_ships& designs, const System_size& system) {
    const bool player = s.index == 0;
    require(s.user == player, "who flies it");
    check_design_number(s, designs);
    // The skin of the player's ship lies in one of the BM_SHIP_SKINS texture slots from BM_SHIP_SKIN_SLOT on.
    // Other ships can have any texture.
    if (player)
        require_index(s.skin - int64_t(BM_SHIP_SKIN_SLOT), BM_SHIP_SKINS, "its skin");
    else
        require_index(s.skin, BM_MAX_TEXTURES, "its skin");
    end_text(s.registration, REGISTRATION_LENGTH);
    check_object(s.object);
    check_numbers(s);
    check_weapons(s);
    check_orders(s, system);
    check_dock(s, system);
    check_landing_site(s, system);
    check_links(s);
}

static void forget_saved_world(SVT_saved_ship& s) {
    s.object.position = s.land_normal = s.land_point = s.dest_point = s.waypoint = {};
    s.altitude = HWSH_NO_ALTITUDE;
    s.land_height = s.arrival_radius = s.player_distance = 0;
    s.land_planet = s.land_stage = s.front_legs_angle = s.rear_legs_angle = 0;
    s.land_settlement = s.station = s.bay = s.leader = s.mission_id = s.mission_target = NONE;
    // HWSH_NOWHERE is -1, which as an id means "none".
    s.dest_kind = s.dest_id = s.order_a_kind = s.order_a_id = s.order_b_kind = s.order_b_id = HWSH_NOWHERE;
    s.mode = HWSH_BY_HAND;
    s.attack_phase = HWSHCB_AT_PEACE;
    s.tractor = {};
    for (auto& lock : s.turret_targets) lock = {NONE, NONE};
}

// ---- missiles, markets, bodies, debris, views

static void check_missile(SVT_saved_missile& m) {
    require_index(m.slot, HWMS_MAX_MISSILES, "its slot");
    check_object(m.object);
    require_floats({m.speed, m.age}, FASTEST, "its speed or age");
    require_index(m.row, HWMS_MISSILE_COUNT, "its kind");
    require_index(m.shooter, HWSH_MAX_SHIPS, "its ship");
    if (m.target_type == HWMS_AT_SHIP) require_index_or_none(m.target, HWSH_MAX_SHIPS, "its target");
    if (m.target_type == HWMS_AT_MISSILE) require_index_or_none(m.target, HWMS_MAX_MISSILES, "its target");
}

// The bitwise `or` of several numbers is negative if one of them is.
static void check_market(const ECT_market& market) {
    require(
        std::ranges::all_of(market.items,
                            [](const ECT_market_item& i) { return (i.price | i.base_stock | i.stock) >= 0; }),
        "a price or a stock");
}

static void check_planet(SVT_saved_planet& body) {
    require_vectors({body.position, body.atmos_position}, FARTHEST, "its position");
    wrap_angle(body.spin_angle), wrap_angle(body.orbit_angle);
    check_market(body.market);
    for (const SVT_saved_city& city : body.cities) check_market(city.market);
}

static void check_debris(SVT_saved_debris& d) {
    if (d.type == HWEX_FREE) return;
    const bool has_no_cargo = d.group == 0 && d.item == 0 && d.units == 0;  // the game makes no such debris
    // `group` says which sort of goods the cargo is. The numbers of the groups begin at HWEX_COMMODITY.
    if (!has_no_cargo && require_index(d.group - int(HWEX_COMMODITY), EC_GROUPS, "its cargo"))
        require_index(d.item, EC_GROUP[d.group - HWEX_COMMODITY].used, "its cargo");
    constexpr int LARGEST_LOAD = 40'000;  // tons, or units
    for (const int32_t count : {d.tons_per_unit, d.units, d.capacity})
        require_range(count, 0, LARGEST_LOAD, "its load");
    require_vectors({d.position}, FARTHEST, "its position");
    require_vectors({d.directions[0], d.directions[1], d.pull_direction}, UNIT, "its direction");
    for (int i = 0; i < 2; ++i)
        require_floats({d.start_speeds[i], d.speeds[i], d.top_speeds[i], d.changes[i]}, FASTEST, "its speed");
    require(d.radius >= 0 && d.radius <= LARGEST, "its radius");
    require_floats({d.travelled, d.altitude, d.pull_distance}, LONGEST, "a distance");
    require_index_or_none(d.planet, SL_MAX_BODIES, "its planet");
    require_index_or_none(d.collector, HWSH_MAX_SHIPS, "its collector");
    require_index_or_none(d.collector_mount, SDSH_MAX_MOUNTS, "its collector's mount");
    // pull_state is 1 while a collector pulls the piece in, for pull_time ticks, and otherwise 0.
    require(d.pull_state == 0 || (d.pull_state == 1 && d.pull_time > 0 && d.pull_tick <= d.pull_time),
            "its pull");
    for (int32_t& angle : d.pull_angles) wrap_angle(angle);
}

// Angles that are out of range aren't a fault: they are only corrected.
static void check_views(SVT_game_state& state, SVT_view_states& views) {
    constexpr int32_t STEEPEST = 80'000;  // the tactical view can be turned this far up or down
    set_subject("views");
    // Any number is valid, but not infinity or NaN.
    require_floats({state.tactical_distance, views.galactic_map.scan_radius, views.galactic_map.reserved},
                   std::numeric_limits<float>::max(), "no number");
    wrap_angle(state.tactical_pitch), wrap_angle(state.tactical_yaw);
    // Angles go from 0 to a full turn, MT_TURN. So a downward pitch lies just below MT_TURN.
    int32_t& pitch = state.tactical_pitch;
    pitch = pitch < MT_TURN / 2 ? std::min(pitch, STEEPEST) : std::max(pitch, MT_TURN - STEEPEST);
    for (auto& [view, unused] : views.ships) {
        view.kind = std::clamp<int32_t>(view.kind, 0, DC_VIEWS - 1);
        wrap_angle(view.x_angle), wrap_angle(view.y_angle), wrap_angle(view.z_angle);
        view.retract_gear = view.retract_gear != 0;
    }
}

// Checks the first `count` records, until a fault has been found. `kind` says what they are, such as
// "missile".
template <typename Record, size_t ROOM, typename Check>
static void check_each(const char* kind, Record (&records)[ROOM], int count, Check check) {
    for (int i = 0; i < count && !first_fault[0]; ++i) {
        set_subject(kind, i);
        check(records[i]);
    }
}

static void check_world(SVT_save_image& image, const System_size& system) {
    SVT_game_state& state = image.state;
    set_subject("game state");
    require_index(state.planet, system.bodies, "the current planet");
    require_range(state.ship_count, 1, HWSH_MAX_SHIPS, "the count of ships");
    require_range(state.missile_count, 0, HWMS_MAX_MISSILES, "the count of missiles");
    require_range(state.squadron_count, 0, SV_MAX_SQUADRON, "the count of the squadron");
    require_range(state.window_count, 0, SV_MAX_WINDOWS, "the count of windows");
    for (const uint32_t cursor : {state.far_cursor, state.altitude_cursor})
        require_index(cursor, HWSH_MAX_SHIPS, "a cursor");
    for (const uint32_t count : state.ship_counts)
        require_range(count, 0, HWSH_MAX_SHIPS, "the ships of a role");
    require_vectors({state.origin_offset, state.origin_reference}, FARTHEST, "the origin");

    SVT_system_ships& designs = image.designs;
    set_subject("design", 1);
    check_design(designs.second);
    for (int list = 0; list < HWSH_FORMATS; ++list) {
        set_subject("list of designs", list);
        require_range(designs.counts[list], 0, HWSH_DESIGNS, "its count");
        check_each("listed design", designs.lists[list], int(designs.counts[list]), check_design);
    }
    // The first ship must have slot 0, which is the slot of the player's ship. Each following ship must have
    // a higher slot than the ship before, so that no two ships share a slot.
    int32_t last_slot = NONE;
    check_each("ship", image.ships, state.ship_count, [&](SVT_saved_ship& ship) {
        require_range(ship.index, last_slot + 1, last_slot == NONE ? 0 : HWSH_MAX_SHIPS - 1, "its slot");
        last_slot = ship.index;
        check_ship(ship, designs, system);
    });
    check_each("missile", image.missiles, state.missile_count, check_missile);
    check_each("station", image.stations, system.stations, [](const SVT_saved_station& station) {
        require_vectors({station.position}, FARTHEST, "its position");
        check_market(station.market);
    });
    check_each("body", image.planets, system.bodies, check_planet);
    check_each("debris", image.debris, HWEX_MAX_DEBRIS, check_debris);
    check_each("squadron entry", image.squadron, state.squadron_count,
               [](const SVT_saved_squadron_ship& entry) {
                   require_range(entry.ship_index, 1, HWSH_MAX_SHIPS - 1, "its ship");
                   require_index(entry.status, MI_STATES, "its status");
                   require_index(entry.saved_purpose, HWSH_PURPOSES, "its purpose");
               });
    check_each("window", image.windows, state.window_count, [](SVT_saved_window& w) { end_text(w.name); });
    check_views(state, image.views);
}

// ---- messages and contracts

static void check_message(MGT_message& m) {
    end_text(m.subject), end_text(m.sender), end_text(m.date), end_text(m.body);
}

static void check_contract(MIT_mission& m) {
    end_text(m.title), end_text(m.sender), end_text(m.text, MI_TEXT_LENGTH);
    require_index(m.type, MI_TYPES, "its type");
    require_index(m.employer, MI_EMPLOYERS, "its employer");
    require_index(m.required_rank, MI_RANKS, "its rank");
    require_range(m.points, 0, 1'000'000, "its points");
    require_index(m.origin_star, gl_star_count, "its origin");
    require_index(m.dest_star, gl_star_count, "its destination");
    require_index_or_none(m.origin_planet, SL_MAX_BODIES, "its planet of origin");
    if (m.type == MI_RECONNOITRE_PLANET)  // low byte: the planet; other bytes: which cities were visited
        require_index(m.dest_planet & 0xff, SL_MAX_BODIES, "its planet");
    else if (m.type != MI_RECONNOITRE_SYSTEM)
        require_index_or_none(m.dest_planet, SL_MAX_BODIES, "its planet");
    // For MI_RECONNOITRE_SYSTEM, any dest_planet is valid: it has a bit for each body that was visited.

    // These contracts are about a certain ship, so they have at least one target.
    const bool needs_target = m.type == MI_DESTROY_SHIP || m.type == MI_RESCUE;
    if (!require_range(m.target_count, needs_target, MI_MAX_TARGETS, "its count of targets")) return;
    for (MIT_mission_target& target : sv_first_records(m.targets, m.target_count)) {
        end_text(target.registration, REGISTRATION_LENGTH);
        require_index_or_none(target.ship_index, HWSH_MAX_SHIPS, "a target's ship");
        require_index(target.format, 1 << HWSH_FORMATS, "a target's format");  // a format is a single bit
        require_range(target.design, int32_t(HWSH_SECOND_DESIGN), HWSH_DESIGNS - 1, "a target's design");
        require_index_or_none(target.skin, BM_MAX_TEXTURES, "a target's skin");
        require_index(target.state, MI_STATES, "a target's state");
    }
}

// Checks the counters of a circular buffer: `count` records are in use, and the next record goes into slot
// `next`. Until the buffer is full, its slots are filled from 0 on, so `count` and `next` are equal.
static void check_circular_buffer(int32_t count, int32_t next, int32_t size, const char* what) {
    require(count >= 0 && count <= size && (count < size ? next == count : next >= 0 && next < size), what);
}

static void check_messages_and_contracts(SVT_save_image& image) {
    const SVT_game_state& state = image.state;
    set_subject("game state");
    check_circular_buffer(state.message_count, state.next_message, MG_MAX_MESSAGES, "the count of messages");
    check_circular_buffer(state.contract_count, state.next_contract, MI_MAX_ACCEPTED,
                          "the count of contracts");
    require_range(state.offer_count, 0, MI_MAX_OFFERS, "the count of offers");
    check_each("message", image.messages, state.message_count, check_message);
    check_each("contract", image.contracts, state.contract_count, check_contract);
    check_each("offer", image.offers, state.offer_count, check_contract);
}

// ---- checking the whole saved game

const char* const ld_lost_ship = "The ship explodes in this save.\nThere is none to jump with.";
const char* const ld_edited_system = "The system has been edited since.\nJUMP will take you there.";

static void check_ship_for_jump(SVT_save_image& image) {
    set_subject("ship", 0);
    require(image.ships[0].index == 0, "its slot");
    forget_saved_world(image.ships[0]);  // position, dock, orders and targets
    check_ship(image.ships[0], image.designs, {});
}

const char* ld_check_image(SVT_save_image& image, LDT_button button) {
    first_fault[0] = 0;
    set_subject("game state");
    if (!require_index(image.state.star, gl_star_count, "the star")) return first_fault;
    const System_size system = button == LD_LOAD ? preview_system(image.state.star) : System_size{};
    const bool is_edited = button == LD_LOAD && !fits_system(image, system);
    // If the player has edited the star system since the game was saved, the saved world doesn't fit any
    // more. Then the button LOAD advises the player to use JUMP. So also check here whether JUMP would accept
    // the file: it needs a ship that isn't destroyed.
    const bool must_jump = is_edited || button == LD_JUMP;
    // Must come before check_ship_for_jump, which changes the ship's mode.
    const bool is_ship_lost = image.ships[0].mode == HWSH_DESTROYED && must_jump;
    set_subject("design", 0);
    check_design(image.designs.user);
    check_messages_and_contracts(image);
    if (must_jump)
        check_ship_for_jump(image);
    else
        check_world(image, system);
    return first_fault[0] ? first_fault
           : is_ship_lost ? ld_lost_ship
           : is_edited    ? ld_edited_system
                          : nullptr;
}
