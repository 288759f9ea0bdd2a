#include "ships/hw_ship_incident.h"

#include <algorithm>
#include <initializer_list>

#include "base/utility.h"
#include "career/contracts/mission_events.h"
#include "device/picture/bmp_list.h"
#include "galaxy/population.h"
#include "galaxy/star_system.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_squadron.h"
#include "surface/fractal.h"

static constexpr uint8_t UNARMED = 0, ARMED = 3, WELL_ARMED = 4;  // weapon grades

// ---- steps of making a ship

static MTT_vector det_position_between_planets() {
    // The inner one of the two planets. Body 0 is the sun.
    const int inner = 1 + mt_random() % (sl_planet_count_nomoons - 2);
    const MTT_vector &sun = pl_planets[0].object->position, &planet = pl_planets[inner].object->position;
    const double middle =
        (mt_det_distance(sun, planet) + mt_det_distance(sun, pl_planets[inner + 1].object->position)) / 2;
    return mt_add_vector(sun, hwmv_det_direction(sun, planet), middle + mt_random() % 65'000);
}

MTT_vector hwshin_det_spawn_position(const MTT_vector* reference) {
    if (!reference && sl_planet_count_nomoons > 2) return det_position_between_planets();
    MTT_vector offset = {0, 0, float(7'000 + mt_random() % 3'000)};
    mt_rotate_point(offset, 0, mt_random() % MT_TURN, 0);
    const MTT_vector place = (reference ? *reference : hwsh_player().object->position) + offset;
    if (frrg_ring_active || !fr_surface_active) return place;
    const MTT_vector& centre = fr_planet->object->position;
    const double too_low = HWSH_ATMOSPHERE - (mt_det_distance(centre, place) - fr_planet->radius);
    return too_low > 0 ? mt_add_vector(place, hwmv_det_direction(centre, place), too_low) : place;
}

void hwshin_start_arrival(HWSHT_ship& ship) {
    // A hunter that finds prey immediately has no destination yet. After the fight it comes back to this
    // point.
    ship.dest_point = ship.object->position;
    ship.mode = HWSH_JUMPING_IN;
    ship.mode_ticks = 0;
    ship.speed = float(hwsh_det_top_speed(ship));
    ship.acceleration = 0;
}

namespace {
struct Order {
    int32_t kind, id;  // HWSH_TO_STATION and the station's slot, for example
};
}  // namespace
static constexpr Order PLAYERS_SHIP = {HWSH_TO_SHIP, 0}, NO_ORDER = {HWSH_NOWHERE, -1};

static void set_purpose(HWSHT_ship& ship, int32_t purpose, Order a, Order b) {
    ship.purpose = ship.first_purpose = purpose;
    ship.leg = 0;
    ship.order_a_kind = a.kind;
    ship.order_a_id = a.id;
    ship.order_b_kind = b.kind;
    ship.order_b_id = b.id;
}

void hwshin_set_armed_purpose(HWSHT_ship& ship, int32_t purpose) {
    set_purpose(ship, purpose, PLAYERS_SHIP, NO_ORDER);
}

void hwshin_place_in_formation(const HWSHT_ship& leader, HWSHT_ship& escort, int place, int spacing) {
    const int pair = place / 2;
    const int32_t aside = 45'000 * (pair + 1);
    escort.formation_offset = {0, float(10 - 10 * pair), leader.ship.size + float(35 * spacing)};
    mt_rotate_point(escort.formation_offset, 0, mt_wrap_angle(place % 2 ? aside : -aside), 0);
    escort.object->position = hwsh_det_world_point(leader, escort.formation_offset);
}

// ---- armed groups

static constexpr uint32_t HUMAN = HWSH_HUMAN_FREIGHTER | HWSH_HUMAN_FIGHTER,
                          ALIEN = HWSH_ALIEN_FREIGHTER | HWSH_ALIEN_FIGHTER;
static constexpr int32_t OWN_SKIN = -1;  // each ship keeps the random skin that it got when it was created

namespace {
struct ShipKind {  // what the ships of an armed group have in common
    int32_t purpose;
    uint32_t formats;  // lists from which their designs are chosen
    int32_t skin;      // texture slot, or OWN_SKIN
};
}  // namespace

// Returns null if the pool of ships is full.
static HWSHT_ship* create_member(const ShipKind& kind, const MTT_vector& position) {
    // hwsh_generate_ship could choose among kind.formats, too. But without this choice, all later random
    // numbers would be different.
    uint32_t format;
    do format = 1u << mt_random() % HWSH_FORMATS;
    while (!(format & kind.formats));
    const int slot = hwsh_generate_ship(&position, format, HWSH_ANY_DESIGN, ARMED, &hwsh_player());
    if (slot < 0) return nullptr;
    HWSHT_ship& ship = hwsh_ships[slot];
    if (kind.skin != OWN_SKIN) ship.ship.skin = kind.skin;
    hwshin_set_armed_purpose(ship, kind.purpose);
    hwsh_fit_equipment(ship);
    if (hwsh_is_pirate(ship.purpose) || ship.purpose == HWSH_RAIDER) {
        hwsh_load_cargo(ship, nullptr, nullptr, HWSH_KEEP_STOCK);  // no markets (null): random loot
        hwshcr_init_crime_record(ship);
    }
    hwsh_generate_ship_history(ship);
    hwshin_start_arrival(ship);
    return &ship;
}

static int create_group(const MTT_vector* reference, const ShipKind& leader_kind,
                        const ShipKind& escort_kind) {
    constexpr int SPACING = 10;  // distance between leader and escorts, in steps of 35 units
    const HWSHT_ship* leader = create_member(leader_kind, hwshin_det_spawn_position(reference));
    if (!leader) return 0;
    const int escorts = 2 + mt_random() % 4;
    for (int place = 0; place < escorts; ++place) {
        HWSHT_ship* escort = create_member(escort_kind, leader->object->position);
        if (!escort) return 1 + place;
        hwshin_place_in_formation(*leader, *escort, place, SPACING);
    }
    return 1 + escorts;
}

static int create_group(const MTT_vector* reference, const ShipKind& all) {
    return create_group(reference, all, all);
}

static uint32_t count_ships(std::initializer_list<int32_t> purposes) {
    uint32_t count = 0;
    for (const int32_t purpose : purposes) count += uint32_t(hwsh_count_ships_by_purpose(purpose));
    return count;
}

static ShipKind det_navy() {
    return {sl_system_race == SL_HUMAN ? HWSH_NAVY : HWSH_NAVY_RAID, HUMAN, BM_NAVY_SKIN_SLOT};
}
static ShipKind det_alien_navy() {
    return {sl_system_race == SL_ALIEN ? HWSH_ALIEN_NAVY : HWSH_ALIEN_NAVY_RAID, ALIEN,
            BM_ALIEN_NAVY_SKIN_SLOT};
}
static int32_t det_pirate_purpose() {
    return sl_system_race == SL_HUMAN ? HWSH_PIRATE : HWSH_PIRATE2;
}

int hwshin_create_pirates(const MTT_vector* reference) {
    if (count_ships({HWSH_PIRATE, HWSH_PIRATE2}) >= sl_det_pirate_count()) return 0;
    return create_group(reference, {det_pirate_purpose(), HUMAN, OWN_SKIN});
}

int hwshin_create_alien_raider(const MTT_vector* reference) {
    if (sl_system_race != SL_HUMAN) return hwshin_create_pirates(reference);
    if (count_ships({HWSH_RAIDER}) >= sl_det_alien_raider_count()) return 0;
    return create_group(reference, {HWSH_RAIDER, ALIEN, OWN_SKIN});
}

int hwshin_create_police(const MTT_vector* reference) {
    if (sl_system_race == SL_ALIEN) return hwshin_create_alien_navy(reference);
    if (sl_system_race == SL_UNOWNED || count_ships({HWSH_POLICE}) >= sl_det_police_count()) return 0;
    return create_group(reference, {HWSH_POLICE, HUMAN, BM_POLICE_SKIN_SLOT});
}

int hwshin_create_navy(const MTT_vector* reference) {
    const uint32_t count =
        count_ships({HWSH_NAVY, HWSH_NAVY_RAID, HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID});
    // Compares with >, while the functions for other kinds of ships compare with >=. So one more group comes
    // when the system has its full number of navy ships, and a system that should have no navy ships gets a
    // group.
    return count > sl_det_navy_count() ? 0 : create_group(reference, det_navy());
}

int hwshin_create_alien_navy(const MTT_vector* reference) {
    const uint32_t count = count_ships(
        {HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY_RAID, HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID});
    return count >= sl_det_alien_navy_count() ? 0 : create_group(reference, det_alien_navy());
}

int hwshin_create_navy_warships(const MTT_vector* reference) {
    if (sl_system_race == SL_UNOWNED) return 0;
    if (count_ships({HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID})) return hwshin_create_navy(reference);
    const int32_t purpose = sl_system_race == SL_HUMAN ? HWSH_NAVY_WARSHIP : HWSH_NAVY_WARSHIP_RAID;
    return create_group(reference, {purpose, HWSH_HUMAN_WARSHIP, BM_NAVY_SKIN_SLOT}, det_navy());
}

int hwshin_create_alien_warships(const MTT_vector* reference) {
    if (sl_system_race == SL_UNOWNED) return 0;
    if (count_ships({HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID}))
        return hwshin_create_alien_navy(reference);
    const int32_t purpose =
        sl_system_race == SL_ALIEN ? HWSH_ALIEN_NAVY_WARSHIP : HWSH_ALIEN_NAVY_WARSHIP_RAID;
    return create_group(reference, {purpose, HWSH_ALIEN_WARSHIP, BM_ALIEN_NAVY_SKIN_SLOT}, det_alien_navy());
}

// ---- traders

static int draw_other_station(int station) {
    for (int tries = 0; tries < 100; ++tries) {
        const int other = pl_planets[mt_random() % pl_planet_count].station_slot;
        if (other != -1 && other != station) return other;
    }
    return -1;
}

static Order det_city_order(int body, int city) {
    return {HWSH_TO_SETTLEMENT, body + (city << 16)};
}

// `other_end` is the end of the route that isn't the station, and `other_market` the market there.
static void create_trader(const MTT_vector* reference, int32_t purpose, uint32_t format, int station,
                          Order other_end, const ECT_market& other_market) {
    const MTT_vector position = hwshin_det_spawn_position(reference);
    const uint8_t grade = purpose == HWSH_SYSTEM_TRADE ? WELL_ARMED : ARMED;
    HWSHT_ship* const target = nullptr;  // traders attack nobody
    const int slot = hwsh_generate_ship(&position, format, HWSH_ANY_DESIGN, grade, target);
    if (slot < 0) return;
    HWSHT_ship& ship = hwsh_ships[slot];
    set_purpose(ship, purpose, {HWSH_TO_STATION, station}, other_end);
    hwsh_fit_equipment(ship);
    hwsh_load_cargo(ship, &hwst_stations[station].market, &other_market, HWSH_KEEP_STOCK);
    hwshcr_init_crime_record(ship);
    hwsh_generate_ship_history(ship);
    hwshin_start_arrival(ship);
}

void hwshin_create_local_traders(const MTT_vector* reference, int station) {
    const PLT_planet& body = pl_planets[hwst_stations[station].planet];
    if (sl_system_race == SL_UNOWNED || body.city_count == 0) return;
    const int city = mt_random() % body.city_count;
    create_trader(reference, HWSH_LOCAL_TRADE,
                  sl_system_race == SL_HUMAN ? HWSH_HUMAN_FREIGHTER : HWSH_ALIEN_FREIGHTER, station,
                  det_city_order(body.body_id, city), body.cities[city].market);
}

void hwshin_create_system_traders(const MTT_vector* reference, int station) {
    if (const int other = draw_other_station(station); other != -1)
        create_trader(reference, HWSH_SYSTEM_TRADE, HWSH_LARGE_FREIGHTER, station, {HWSH_TO_STATION, other},
                      hwst_stations[other].market);
}

namespace {
struct Traffic {  // number of ships that belong to a station: all ships, and those of each kind
    int32_t all, sale, system, local, galactic, mining;
};
}  // namespace

static Traffic count_traffic(int station) {
    Traffic t;
    t.all = hwst_count_ships_at_station(station, t.sale, t.system, t.local, t.galactic, t.mining);
    return t;
}

// Counts the ships that the system has lost since the player came.
static int64_t count_lost_ships(int role) {
    return int64_t(sl_sys_ship_counts[role]) - hwshmv_role_counts[role];
}

static void replace_lost_traders() {
    constexpr int ENOUGH = 6;  // new traders; more would crowd the system
    if (count_lost_ships(HWSH_ROLE_LOCAL_TRADE) + count_lost_ships(HWSH_ROLE_SYSTEM_TRADE) <= 0) return;
    for (int slot = 0, created = 0; slot < HWST_MAX_STATIONS && created < ENOUGH; ++slot) {
        const HWSTT_station& station = hwst_stations[slot];
        if (!station.in_use) continue;
        const Traffic now = count_traffic(slot);
        const bool needs_local = now.local < station.local_traders,
                   needs_system = now.system < station.system_traders;
        // A null position: the traders arrive between two planets, and not near the player.
        if (needs_local) hwshin_create_local_traders(nullptr, slot);
        if (needs_system) hwshin_create_system_traders(nullptr, slot);
        created += needs_local + needs_system;
    }
}

// ---- incidents

uint32_t sc_incident_ticks, sc_incident_interval;
bool hwshin_incidents_off;

void hwshin_create_incident() {
    UT_TRACE("About to create incident");
    if (mi_activate_waiting_mission()) return;  // the incident was an event of a contract
    replace_lost_traders();
    const int kind = mt_rand() % 5;
    UT_TRACE("Creating incident %d", kind);
    const MTT_vector player = hwsh_player().object->position;
    const auto with_warship = [] { return mt_random() % 10 == 0; };
    switch (kind) {
        case 0: hwshin_create_pirates(&player); break;
        case 1: hwshin_create_police(&player); break;
        case 2: hwshin_create_alien_raider(&player); break;
        case 3: with_warship() ? hwshin_create_navy_warships(&player) : hwshin_create_navy(&player); break;
        case 4:
            with_warship() ? hwshin_create_alien_warships(&player) : hwshin_create_alien_navy(&player);
            break;
    }
}

void hwshin_restart_incident_clock() {
    sc_incident_ticks = 0;
    sc_incident_interval = uint32_t(1'000 + mt_rand() % 500);
}

void hwshin_tick_incident_clock() {
    if (hwshin_incidents_off) return;
    ++sc_incident_ticks;
    UT_TRACE("Determining if creating incident %d -> %d", sc_incident_ticks, sc_incident_interval);
    if (sc_incident_ticks <= sc_incident_interval) return;
    hwshin_restart_incident_clock();
    hwshin_create_incident();
}

// ---- new work for docked ships

static void clear_former_work(HWSHT_ship& ship) {
    int32_t& skin = ship.ship.skin;
    if (skin == BM_POLICE_SKIN_SLOT || skin == BM_ALIEN_NAVY_SKIN_SLOT || skin == BM_NAVY_SKIN_SLOT)
        skin = ship.ship.skins[mt_random() % BM_SHIP_SKINS];
    ship.mission_id = ship.leader = ship.lights_angle = -1;
    ship.target = ship.second_target = nullptr;
    hwshsql_remove_squadron_ship(int(ship.index));
}

// How long the ship stays docked before it begins its new work, in ticks.
static constexpr uint32_t RANDOM_STAY = 0, SHORTEST_STAY = 10, SHORT_STAY = 100;

static void start_new_work(HWSHT_ship& ship, int32_t purpose, Order a, Order b, uint32_t stay) {
    ship.weapon_grade = purpose == HWSH_FOR_SALE ? UNARMED : ARMED;
    hwsh_load_missile_racks(ship, ship.weapon_grade, sl_system_race);
    sdshwp_fit_ship_weapons(ship.ship, ship.weapon_grade, sl_system_race == SL_ALIEN);
    hwshdm_assess_components(ship);
    set_purpose(ship, purpose, a, b);
    // Leg 0: a trader begins at order A, the first end of its route. Leg 1: a miner flies to order B, its
    // ring of asteroids, even if a fight interrupts its departure.
    ship.leg = purpose == HWSH_MINING;
    ship.mode = HWSH_DOCKED;
    ship.mode_ticks = 0;
    ship.mode_limit = stay == RANDOM_STAY ? hwshdk_draw_stay() : stay;
    hwsh_fit_equipment(ship);
    hwshcr_init_crime_record(ship);
}

static void become_pirate(HWSHT_ship& ship, uint32_t stay) {
    start_new_work(ship, det_pirate_purpose(), PLAYERS_SHIP, NO_ORDER, stay);
}

void hwshpr_create_pirate(HWSHT_ship& ship) {
    clear_former_work(ship);
    become_pirate(ship, SHORT_STAY);
}

static void report_reassignment(const HWSHT_ship& ship, const Traffic& traffic, uint32_t formats) {
    ut_diag("\n\nREASSIGN SHIP %d - type %x", ship.index, ship.ship.type);
    ut_diag("\nNo Ships       %d\nNo Sale Ships  %d\nNo Sys Ships   %d", traffic.all, traffic.sale,
            traffic.system);
    ut_diag("\nNo Loc Ships   %d\nNo Gal Ships   %d\nNo Miner Ships %d", traffic.local, traffic.galactic,
            traffic.mining);
    ut_diag("\nFORMAT         %x -> %x\nNumber of Poly %x", ship.format, formats, ship.ship.comp_count);
    ut_diag("\nDock           %x %d", unsigned(ship.station), ship.bay);
    if (const HWSHSQLT_squadron_ship* entry = hwshsql_find_entry(int(ship.index)))
        ut_diag("\nSquadron Ship  %d %x", int(entry - hwshsql_squadron_ships), unsigned(entry->status));
}

void hwshin_reassign_purpose(HWSHT_ship& ship) {
    constexpr int CROWDED = 25;  // ships of all kinds at a station
    constexpr int ENOUGH = 8;    // ships of one kind at a station
    UT_TRACE("Reassigning Ship %d - %x at Station %x", ship.index, unsigned(ship.purpose),
             unsigned(ship.station));
    const Traffic traffic = count_traffic(ship.station);
    // The kinds of ship that are built with the same type of hull as this ship.
    const uint32_t formats = hwsh_det_design_formats(ship);
    report_reassignment(ship, traffic, formats);
    clear_former_work(ship);
    std::ranges::fill(ship.hit_list, HWSHT_hit{-1, 0, 0, {}});

    const Order home = {HWSH_TO_STATION, ship.station};
    const PLT_planet& body = pl_planets[hwst_stations[ship.station].planet];
    const bool can_work_at_planets = formats & (HWSH_HUMAN_FREIGHTER | HWSH_ALIEN_FREIGHTER),
               can_trade_between_stations =
                   formats & (HWSH_LARGE_FREIGHTER | HWSH_HUMAN_FIGHTER | HWSH_ALIEN_FIGHTER);
    if (traffic.all > CROWDED) return become_pirate(ship, SHORTEST_STAY);
    if (traffic.local < ENOUGH && can_work_at_planets && body.city_count > 0)
        return start_new_work(ship, HWSH_LOCAL_TRADE, home,
                              det_city_order(body.body_id, mt_random() % body.city_count), RANDOM_STAY);
    if (traffic.system < ENOUGH && can_trade_between_stations)
        if (const int other = draw_other_station(ship.station); other != -1)
            return start_new_work(ship, HWSH_SYSTEM_TRADE, home, {HWSH_TO_STATION, other}, RANDOM_STAY);
    if (traffic.mining < ENOUGH && can_work_at_planets && body.ring)
        return start_new_work(ship, HWSH_MINING, home, {HWSH_TO_PLANET, body.body_id}, RANDOM_STAY);
    if (traffic.sale >= ENOUGH) return become_pirate(ship, SHORT_STAY);
    // The stay begins again and again, until the ship is sold.
    start_new_work(ship, HWSH_FOR_SALE, home, home, SHORT_STAY);
    if (hwsh_is_in_port(hwsh_player().mode)) hwsh_refresh_shipyard();  // lists this ship, too
}
