// load_check.cpp: what a file must be like, so that the game can't be harmed by it.
//
// Good files hold stale numbers: the player's last destination may be a body of another system. So a number
// is held to its pool, and to what the system really has only where it will be used.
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
#include "ships/roles/hw_ship_salvage.h"
#include "structures/cities/city.h"
#include "weapons/collectors.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

PLT_planet* ld_preview_planets;

// ---- findings. The first one counts.

static char fault[120];
static const char* subject;  // the kind of record at hand,
static int number;           // and which one

static void look_at(const char* kind, int64_t which = 0) {
    subject = kind;
    number = int(which);
}

static bool need(bool holds, const char* what) {
    if (!holds && !fault[0]) snprintf(fault, sizeof fault, "%s %d, %s", subject, number, what);
    return holds;
}

constexpr int NONE = -1;

static bool need_range(int64_t value, int64_t least, int64_t most, const char* what) {
    return need(value >= least && value <= most, what);
}

static bool need_index(int64_t index, int64_t count, const char* what) {
    return need_range(index, 0, count - 1, what);
}

static bool need_index_or_none(int64_t index, int64_t count, const char* what) {
    return need_range(index, NONE, count - 1, what);
}

// Far beyond all that the game reaches, and small enough for what is worked out from them.
constexpr float FARTHEST = 1e11f, LONGEST = 1e12f, FASTEST = 2e6f, LARGEST = 1e6f, UNIT = 10;

static void need_floats(std::initializer_list<float> values, float most, const char* what) {
    for (const float value : values) need(fabsf(value) <= most, what);  // no number fails too
}

static void need_vectors(std::initializer_list<MTT_vector> vectors, float most, const char* what) {
    for (const MTT_vector& v : vectors) need_floats({v.x, v.y, v.z}, most, what);
}

// ---- what is mended in place of refusing the file

static void wrap(int32_t& angle) {
    angle = mt_wrap_angle(angle);
}

template <size_t SIZE>
static void close_text(char (&text)[SIZE], size_t length = SIZE - 1) {
    std::fill(text + length, text + SIZE, 0);
}
constexpr size_t REGISTRATION_LENGTH = 36;

// ---- the system as it is generated today. The editor may have changed it since the file was written.

namespace {
struct System {
    int bodies, stations;
};
}  // namespace

static System preview_system(int star) {
    const MTT_random_state random = mt_save_random_state();
    System system = {};
    SLT_sun sun = {};
    int first_moon;
    sl_generate_solar_system(star, ld_preview_planets, sun, first_moon, system.bodies, 0, SL_PREVIEW);
    mt_restore_random_state(random);
    for (int i = 0; i < system.bodies; ++i) system.stations += ld_preview_planets[i].station_type != NONE;
    return system;
}

static bool has_station(const SVT_saved_station& saved) {
    return std::ranges::any_of(saved.market.items, [](const ECT_market_item& item) { return item.price; });
}

// Whether each stands as far from the saved place of the body that has its slot now as that one's station
// would. Saved places drift with the origin.
static bool are_stations_in_place(const SVT_save_image& image, const System& system) {
    constexpr double DRIFT = 20'000;
    int slot = 0;
    for (int i = 0; i < system.bodies; ++i) {
        if (ld_preview_planets[i].station_type == NONE) continue;
        const double distance = hwst_det_station_distance(ld_preview_planets[i]);
        const double saved = mt_det_distance(image.stations[slot++].position, image.planets[i].position);
        if (fabs(saved - distance) > distance / 4 + DRIFT) return false;
    }
    return true;
}

// Only if the body has grown. Else his altitude tells it: he can fly into one.
static bool has_grown_around_player(const SVT_save_image& image, const System& system) {
    const SVT_saved_ship& player = image.ships[0];
    if (player.mode == HWSH_DESTROYED || player.altitude < 0) return false;
    for (int i = 0; i < system.bodies; ++i)
        if (mt_det_distance(player.object.position, image.planets[i].position) <
            0.99 * ld_preview_planets[i].radius)
            return true;
    return false;
}

static bool fits_system(const SVT_save_image& image, const System& system) {
    return image.state.planet_count == system.bodies &&
           std::ranges::count_if(image.stations, has_station) == system.stations &&
           are_stations_in_place(image, system) && !has_grown_around_player(image, system);
}

// ---- ships

static void check_design(SVT_saved_design& design) {
    close_text(design.name);
    need(!strpbrk(design.name, "/\\"), "its name");
}

static void check_object(SVT_saved_object& object) {
    need_vectors({object.position}, FARTHEST, "its position");
    need_floats({object.scale}, LARGEST, "its scale");
    need_vectors({object.forward, object.up, object.heading}, UNIT, "its axes");
    wrap(object.x_angle), wrap(object.y_angle), wrap(object.z_angle);
}

static void check_numbers(SVT_saved_ship& s) {
    need_floats({s.last_speed, s.speed, s.acceleration}, FASTEST, "its speed");
    for (const float size : {s.max_speed, s.max_acceleration, s.radius})
        need(size >= 0 && size <= LARGEST, "its limits or radius");
    need_floats({s.altitude, s.land_height, s.land_gear_reach, s.arrival_radius, s.aim_distance,
                 s.player_distance, s.tractor.distance, s.tractor.ratio},
                LONGEST, "a distance");
    need_vectors({s.land_normal, s.land_point, s.dest_point, s.waypoint, s.formation_offset}, FARTHEST,
                 "a point");
    need(s.surface_area > 0, "the area of its shield");
    need_range(s.elapsed_ticks, 0, 20, "its ticks");
    need_range(s.wreck_timer, -1'000'000, 1'000'000, "its timer");
    need_range(s.crime_status, 0, 6, "its crimes");
    need(s.cargo_mass >= 0, "its cargo");
    for (const ECT_group& group : EC_GROUP)
        for (int i = 0; i < group.used; ++i) need(s.goods[group.first + i] >= 0, "its hold");
    for (uint32_t employer = 0; employer < MI_EMPLOYERS; ++employer) {
        int32_t& points = s.history[employer * MI_EMPLOYMENT_WORDS + MI_POINTS];
        points = std::max(points, 0);
    }
    if (s.lights_angle != NONE) wrap(s.lights_angle);
}

static void check_weapons(const SVT_saved_ship& s) {
    need_range(s.weapon_grade, 0, 5, "its grade of weapons");
    for (const SDSHWPT_weapon_pos& mount : s.mounts) {
        need_index_or_none(mount.kind, SDSH_MOUNT_KINDS, "a kind of mount");
        need_index_or_none(mount.weapon, mount.kind < SDSH_HEAVY_MOUNT ? HWGN_GUN_COUNT : HWGNBM_BEAM_COUNT,
                           "a weapon");
        need_index_or_none(mount.hull_comp, SDSH_MAX_COMPS, "a mount's component");
        need_range(mount.weapon_comp, mount.weapon == NONE ? NONE : 0, SDSH_MAX_COMPS - 1,
                   "a weapon's component");
        need_vectors({mount.position}, LARGEST, "a mount's place");
    }
    for (const auto& lock : s.turret_targets)
        need_index_or_none(lock.ship, HWSH_MAX_SHIPS, "a turret's target");
    if (!need_range(s.missile_rack_count, 0, HWSH_MAX_RACKS, "its count of racks")) return;
    for (const HWSHT_missile_rack& rack : sv_used(s.missile_racks, s.missile_rack_count)) {
        need(rack.capacity <= std::size(rack.missiles) && rack.loaded <= rack.capacity, "a rack's count");
        if (need_index(rack.mount, SDSH_MAX_MOUNTS, "a rack's mount"))
            need(s.mounts[rack.mount].kind >= SDSH_HEAVY_MOUNT, "a rack's mount");
        need_range(rack.missile_class, 0, 5, "a rack's class");
        for (uint32_t i = 0; i < std::size(rack.missiles); ++i)
            need_range(rack.missiles[i], i < rack.loaded ? 0 : NONE, HWMS_MISSILE_COUNT - 1, "a missile");
    }
}

static bool is_settlement(int32_t id, int bodies) {
    return id >= 0 && (id & 0xffff) < bodies && id >> 16 < PL_MAX_SETTLEMENTS;
}

// A destination or an order. Without a kind, an id may still be taken for a ship's.
static void check_goal(int32_t kind, int32_t id, const char* what) {
    switch (kind) {
        case HWSH_TO_STATION: need_index_or_none(id, HWST_MAX_STATIONS, what); break;
        case HWSH_TO_PLANET:
        case HWSH_TO_PLANET_POINT: need_index_or_none(id, SL_MAX_BODIES, what); break;
        case HWSH_TO_SETTLEMENT: need(id == NONE || is_settlement(id, SL_MAX_BODIES), what); break;
        case HWSH_TO_DEBRIS: need_index_or_none(id, HWEX_MAX_DEBRIS, what); break;
        default: need_index_or_none(id, HWSH_MAX_SHIPS, what);
    }
}

static void check_orders(const SVT_saved_ship& s, const System& system) {
    need_index(s.purpose, HWSH_PURPOSES, "its purpose");
    need_index(s.first_purpose, HWSH_PURPOSES, "its first purpose");
    check_goal(s.dest_kind, s.dest_id, "its destination");
    need(s.dest_kind != HWSH_TO_SHIP || s.dest_id != NONE, "the ship that it flies to");
    check_goal(s.order_a_kind, s.order_a_id, "its order A");
    check_goal(s.order_b_kind, s.order_b_id, "its order B");

    // These take their orders for what they expect, whatever the kinds say.
    if (s.purpose == HWSH_WRECK || hwsh_mode_within(s.mode, HWSH_TUMBLING_PITCH, HWSH_SALVAGE_LAST))
        for (const int32_t id : {s.order_a_id, s.order_b_id})
            need_index_or_none(id, HWSH_MAX_SHIPS, "its part in a salvage");
    if (s.mode == HWSH_DESTROYED) return;
    if (s.purpose == HWSH_SYSTEM_TRADE || s.purpose == HWSH_LOCAL_TRADE || s.purpose == HWSH_MINING)
        need_index(s.order_a_id, HWST_MAX_STATIONS, "its home");
    if (s.purpose == HWSH_SYSTEM_TRADE) need_index(s.order_b_id, HWST_MAX_STATIONS, "its route");
    if (s.purpose == HWSH_LOCAL_TRADE) need(is_settlement(s.order_b_id, system.bodies), "its city");
    if (s.purpose == HWSH_MINING) need_index(s.order_b_id, system.bodies, "its ring");
}

static void check_berth(const SVT_saved_ship& s, const System& system) {
    constexpr int32_t NO_CITY = 0xffff;  // the planet of one that was sent down without a destination
    need_index_or_none(s.station, HWST_MAX_STATIONS, "its station");
    need_index_or_none(s.bay, HWST_BAYS, "its bay");
    if (hwsh_mode_within(s.mode, HWSH_DOCK_TURNING, s.user ? HWSH_DOCKED : HWSH_DOCK_ENTERING))
        need(s.station != NONE && s.bay != NONE && (!s.user || s.station < system.stations), "its dock");

    if (s.land_planet != NO_CITY)
        need_index_or_none(s.land_planet, SL_MAX_BODIES, "the planet of its landing");
    need_index_or_none(s.land_settlement, PL_MAX_SETTLEMENTS, "the city of its landing");
    need_index(s.land_stage, FRBD_MAX_PADS, "its pad");
    if (s.user && hwsh_mode_within(s.mode, HWSH_LANDED_AT_CITY, HWSH_CITY_ON_PAD))
        need(s.land_planet >= 0 && s.land_planet < system.bodies && s.land_settlement != NONE, "his city");
}

static void check_ties(const SVT_saved_ship& s) {
    if (sv_has_target(s.attack_phase)) need_index(s.target, HWSH_MAX_SHIPS, "its target");
    need_index_or_none(s.leader, HWSH_MAX_SHIPS, "its leader");
    need_index_or_none(s.mission_target, MI_MAX_TARGETS, "its place in a contract");
    need_range(s.tractor.wreck, s.tractor.state == HWSHSV_OFF ? NONE : 0, HWSH_MAX_SHIPS - 1, "its tow");
    need_range(s.tractor.ticks, 0, 2 * HWSHSV_FULL_STRENGTH, "the strength of its beam");
}

static void check_ship(SVT_saved_ship& s, const SVT_system_ships& designs, const System& system) {
    const bool player = s.index == 0;
    need(s.user == player, "who flies it");
    const bool listed = !player && std::has_single_bit(s.format) && s.format <= HWSH_ALIEN_WARSHIP;
    const int64_t count = listed ? designs.counts[hwsh_det_design_list(s.format)] : HWSH_DESIGNS;
    need_range(int32_t(s.design), int32_t(HWSH_SECOND_DESIGN), count - 1, "its design");
    if (player)  // the skin of his settings is loaded into that slot
        need_index(s.skin - int64_t(BM_SHIP_SKIN_SLOT), BM_SHIP_SKINS, "its skin");
    else
        need_index(s.skin, BM_MAX_TEXTURES, "its skin");
    close_text(s.registration, REGISTRATION_LENGTH);
    check_object(s.object);
    check_numbers(s);
    check_weapons(s);
    check_orders(s, system);
    check_berth(s, system);
    check_ties(s);
}

// JUMP takes nothing that ties the player to the saved world.
static void leave_world_behind(SVT_saved_ship& s) {
    s.object.position = s.land_normal = s.land_point = s.dest_point = s.waypoint = {};
    s.altitude = HWSH_NO_ALTITUDE;
    s.land_height = s.arrival_radius = s.player_distance = 0;
    s.land_planet = s.land_stage = s.front_legs_angle = s.rear_legs_angle = 0;
    s.land_settlement = s.station = s.bay = s.leader = s.mission_id = s.mission_target = NONE;
    s.dest_kind = s.dest_id = s.order_a_kind = s.order_a_id = s.order_b_kind = s.order_b_id = HWSH_NOWHERE;
    s.mode = HWSH_BY_HAND;
    s.attack_phase = 0;
    s.tractor = {};
    for (auto& lock : s.turret_targets) lock = {NONE, NONE};
}

// ---- other things in the world

static void check_missile(SVT_saved_missile& m) {
    need_index(m.slot, HWMS_MAX_MISSILES, "its slot");
    check_object(m.object);
    need_floats({m.speed, m.age}, FASTEST, "its speed or age");
    need_index(m.row, HWMS_MISSILE_COUNT, "its kind");
    need_index(m.shooter, HWSH_MAX_SHIPS, "its ship");
    if (m.target_type == HWMS_AT_SHIP) need_index_or_none(m.target, HWSH_MAX_SHIPS, "its target");
    if (m.target_type == HWMS_AT_MISSILE) need_index_or_none(m.target, HWMS_MAX_MISSILES, "its target");
}

static void check_market(const ECT_market& market) {
    need(std::ranges::all_of(
             market.items, [](const ECT_market_item& i) { return (i.price | i.base_stock | i.stock) >= 0; }),
         "a price or a stock");
}

static void check_planet(SVT_saved_planet& body) {
    need_vectors({body.position, body.atmos_position}, FARTHEST, "its position");
    wrap(body.spin_angle), wrap(body.orbit_angle);
    check_market(body.market);
    for (const SVT_saved_city& city : body.cities) check_market(city.market);
}

static void check_debris(SVT_saved_debris& d) {
    if (d.type == HWEX_FREE) return;
    const bool empty = d.group == 0 && d.item == 0 && d.units == 0;
    if (!empty && need_index(d.group - int(HWEX_COMMODITY), EC_GROUPS, "its cargo"))
        need_index(d.item, EC_GROUP[d.group - HWEX_COMMODITY].used, "its cargo");
    for (const int32_t count : {d.tons_per_unit, d.units, d.capacity})
        need_range(count, 0, 40'000, "its load");
    need_vectors({d.position}, FARTHEST, "its position");
    need_vectors({d.directions[0], d.directions[1], d.pull_direction}, UNIT, "its direction");
    for (int i = 0; i < 2; ++i)
        need_floats({d.start_speeds[i], d.speeds[i], d.top_speeds[i], d.changes[i]}, FASTEST, "its speed");
    need(d.radius >= 0 && d.radius <= LARGEST, "its radius");
    need_floats({d.travelled, d.altitude, d.pull_distance}, LONGEST, "a distance");
    need_index_or_none(d.planet, SL_MAX_BODIES, "its planet");
    need_index_or_none(d.collector, HWSH_MAX_SHIPS, "its collector");
    need_index_or_none(d.collector_mount, SDSH_MAX_MOUNTS, "its collector's mount");
    need(d.pull_state == 0 || (d.pull_state == 1 && d.pull_time > 0 && d.pull_tick <= d.pull_time),
         "its pull");
    for (int32_t& angle : d.pull_angles) wrap(angle);
}

static void check_views(SVT_game_state& state, SVT_view_states& views) {
    constexpr int32_t STEEPEST = 80'000;
    look_at("views");
    need_floats({state.tactical_distance, views.galactic_map.scan_radius, views.galactic_map.reserved},
                std::numeric_limits<float>::max(), "no number");
    wrap(state.tactical_pitch), wrap(state.tactical_yaw);
    int32_t& pitch = state.tactical_pitch;
    pitch = pitch < MT_TURN / 2 ? std::min(pitch, STEEPEST) : std::max(pitch, MT_TURN - STEEPEST);
    for (auto& [view, unused] : views.ships) {
        view.kind = std::clamp<int32_t>(view.kind, 0, DC_VIEWS - 1);
        wrap(view.x_angle), wrap(view.y_angle), wrap(view.z_angle);
        view.retract_gear = view.retract_gear != 0;
    }
}

// Calls it for each of the first so many.
template <typename Record, size_t ROOM, typename Check>
static void check_each(const char* kind, Record (&records)[ROOM], int count, Check check) {
    for (int i = 0; i < count && !fault[0]; ++i) {
        look_at(kind, i);
        check(records[i]);
    }
}

static void check_world(SVT_save_image& image, const System& system) {
    SVT_game_state& state = image.state;
    look_at("game state");
    need_index(state.planet, system.bodies, "the current planet");
    need_range(state.ship_count, 1, HWSH_MAX_SHIPS, "the count of ships");
    need_range(state.missile_count, 0, HWMS_MAX_MISSILES, "the count of missiles");
    need_range(state.squadron_count, 0, SV_MAX_SQUADRON, "the count of the squadron");
    need_range(state.window_count, 0, SV_MAX_WINDOWS, "the count of windows");
    for (const uint32_t cursor : {state.far_cursor, state.altitude_cursor})
        need_index(cursor, HWSH_MAX_SHIPS, "a cursor");
    for (const uint32_t count : state.ship_counts)
        need_range(count, 0, HWSH_MAX_SHIPS, "the ships of a role");
    need_vectors({state.origin_offset, state.origin_reference}, FARTHEST, "the origin");

    SVT_system_ships& designs = image.designs;
    look_at("design", 1);
    check_design(designs.second);
    for (int list = 0; list < HWSH_FORMATS; ++list) {
        look_at("list of designs", list);
        need_range(designs.counts[list], 0, HWSH_DESIGNS, "its count");
        check_each("listed design", designs.lists[list], int(designs.counts[list]), check_design);
    }
    int32_t last_slot = NONE;
    check_each("ship", image.ships, state.ship_count, [&](SVT_saved_ship& ship) {
        need_range(ship.index, last_slot + 1, last_slot == NONE ? 0 : HWSH_MAX_SHIPS - 1, "its slot");
        last_slot = ship.index;
        check_ship(ship, designs, system);
    });
    check_each("missile", image.missiles, state.missile_count, check_missile);
    check_each("station", image.stations, system.stations, [](const SVT_saved_station& station) {
        need_vectors({station.position}, FARTHEST, "its position");
        check_market(station.market);
    });
    check_each("body", image.planets, system.bodies, check_planet);
    check_each("debris", image.debris, HWEX_MAX_DEBRIS, check_debris);
    check_each("squadron entry", image.squadron, state.squadron_count,
               [](const SVT_saved_squadron_ship& entry) {
                   need_range(entry.ship_index, 1, HWSH_MAX_SHIPS - 1, "its ship");
                   need_index(entry.status, MI_STATES, "its status");
                   need_index(entry.saved_purpose, HWSH_PURPOSES, "its purpose");
               });
    check_each("window", image.windows, state.window_count, [](SVT_saved_window& w) { close_text(w.name); });
    check_views(state, image.views);
}

// ---- messages and contracts

static void check_message(MGT_message& m) {
    close_text(m.subject), close_text(m.sender), close_text(m.date), close_text(m.body);
}

static void check_contract(MIT_mission& m) {
    close_text(m.title), close_text(m.sender), close_text(m.text, MI_TEXT_LENGTH);
    need_index(m.type, MI_TYPES, "its type");
    need_index(m.employer, MI_EMPLOYERS, "its employer");
    need_index(m.required_rank, MI_RANKS, "its rank");
    need_range(m.points, 0, 1'000'000, "its points");
    need_index(m.origin_star, gl_star_count, "its origin");
    need_index(m.dest_star, gl_star_count, "its destination");
    need_index_or_none(m.origin_planet, SL_MAX_BODIES, "its planet of origin");
    if (m.type == MI_RECONNOITRE_PLANET)
        need_index(m.dest_planet & 0xff, SL_MAX_BODIES, "its planet");
    else if (m.type != MI_RECONNOITRE_SYSTEM)
        need_index_or_none(m.dest_planet, SL_MAX_BODIES, "its planet");

    const bool one_ship = m.type == MI_DESTROY_SHIP || m.type == MI_RESCUE;
    if (!need_range(m.target_count, one_ship, MI_MAX_TARGETS, "its count of targets")) return;
    for (MIT_mission_target& target : sv_used(m.targets, m.target_count)) {
        close_text(target.registration, REGISTRATION_LENGTH);
        need_index_or_none(target.ship_index, HWSH_MAX_SHIPS, "a target's ship");
        need_index(target.format, 1 << HWSH_FORMATS, "a target's format");
        need_range(target.design, int32_t(HWSH_SECOND_DESIGN), HWSH_DESIGNS - 1, "a target's design");
        need_index_or_none(target.skin, BM_MAX_TEXTURES, "a target's skin");
        need_index(target.state, MI_STATES, "a target's state");
    }
}

// One that isn't full fills its slots from 0 on.
static void check_ring(int32_t count, int32_t next, int32_t size, const char* what) {
    need(count >= 0 && count <= size && (count < size ? next == count : next >= 0 && next < size), what);
}

static void check_papers(SVT_save_image& image) {
    const SVT_game_state& state = image.state;
    look_at("game state");
    check_ring(state.message_count, state.next_message, MG_MAX_MESSAGES, "the count of messages");
    check_ring(state.contract_count, state.next_contract, MI_MAX_ACCEPTED, "the count of contracts");
    need_range(state.offer_count, 0, MI_MAX_OFFERS, "the count of offers");
    check_each("message", image.messages, state.message_count, check_message);
    check_each("contract", image.contracts, state.contract_count, check_contract);
    check_each("offer", image.offers, state.offer_count, check_contract);
}

// ---- all of it

const char* const ld_lost_ship = "The ship explodes in this save.\nThere is none to jump with.";
const char* const ld_edited_system = "The system has been edited since.\nJUMP will take you there.";

const char* ld_check_image(SVT_save_image& image, LDT_reader reader) {
    fault[0] = 0;
    look_at("game state");
    if (!need_index(image.state.star, gl_star_count, "the star")) return fault;
    const System system = reader == LD_LOAD ? preview_system(image.state.star) : System{};
    const bool edited = reader == LD_LOAD && !fits_system(image, system);
    const bool lost = image.ships[0].mode == HWSH_DESTROYED && (edited || reader == LD_JUMP);
    look_at("design", 0);
    check_design(image.designs.user);
    check_papers(image);
    if (reader == LD_LOAD && !edited) {
        check_world(image, system);
    } else {
        look_at("ship", 0);
        need(image.ships[0].index == 0, "its slot");
        leave_world_behind(image.ships[0]);
        check_ship(image.ships[0], image.designs, {});
    }
    return fault[0] ? fault : lost ? ld_lost_ship : edited ? ld_edited_system : nullptr;
}
