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

// Returns a random position about halfway between the orbits of two neighbouring planets.
static MTT_vector det_position_between_planets() {
    const int inner = 1 + mt_random() % (sl_planet_count_nomoons - 2);  // the inner one of the two planets
    const MTT_vector &sun = pl_planets[0].object->position, &planet = pl_planets[inner].object->position;
    const double middle =
        (mt_det_distance(sun, planet) + mt_det_distance(sun, pl_planets[inner + 1].object->position)) / 2;
    return mt_add_vector(sun, hwmv_det_direction(sun, planet), middle + mt_random() % 65'000);
}

// Returns a random position 7,000 to 10,000 units from `reference`. If `reference` is null, the position lies
// between two planets, or near the player if there is only one planet.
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

// Lets the ship jump into the system at its present position.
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
// An order is a place or ship that a ship remembers, like one end of a trader's route. Each ship has two:
// order A and order B.
struct Order {
    int32_t kind, id;  // for a station HWSH_TO_STATION and the station's slot, for example
};
}  // namespace

// Sets the ship's purpose, and the two places or ships that belong to it. For a trader they are the two ends
// of its route. For an armed ship `a` is its target, and `b` later becomes the debris or wreck that it
// fetches.
static void set_purpose(HWSHT_ship& ship, int32_t purpose, Order a, Order b) {
    ship.purpose = ship.first_purpose = purpose;
    ship.leg = 0;
    ship.order_a_kind = a.kind;
    ship.order_a_id = a.id;
    ship.order_b_kind = b.kind;
    ship.order_b_id = b.id;
}

void hwshin_set_armed_purpose(HWSHT_ship& ship, int32_t purpose) {
    set_purpose(ship, purpose, {HWSH_TO_SHIP, 0}, {HWSH_NOWHERE, -1});  // ship 0 is the player's
}

// Moves an escort to its place in the formation. The first pair of places lies obliquely ahead of the leader
// (at 45 degrees), the second pair beside it, and the third pair behind it.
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
    uint32_t formats;  // lists from which the designs of the ships are chosen, one bit for each list
    int32_t skin;      // texture slot, or OWN_SKIN
};
}  // namespace

// Creates one ship of an armed group that comes into the system, at this position. Its first target is the
// player's ship. Returns null if the pool of ships is full.
static HWSHT_ship* create_member(const ShipKind& kind, const MTT_vector& position) {
    uint32_t format;  // one of kind.formats, chosen at random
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

// Creates an armed group that arrives near the position `reference`, or between two planets if it is null: a
// leader, and 2 to 5 escorts in formation around it. Returns the number of ships, which is smaller if the
// pool of ships gets full.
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

// Returns the purpose, formats (kinds of ships) and skin of human navy ships in this system. In human space
// their purpose is to patrol, anywhere else it is a raid.
static ShipKind det_navy() {
    return {sl_system_race == SL_HUMAN ? HWSH_NAVY : HWSH_NAVY_RAID, HUMAN, BM_NAVY_SKIN_SLOT};
}
// Returns the purpose, formats (kinds of ships) and skin of alien navy ships in this system. In alien space
// their purpose is to patrol, anywhere else it is a raid.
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
    // when the system has its full number of navy ships, and even a system that should have no navy ships
    // gets a group.
    return count > sl_det_navy_count() ? 0 : create_group(reference, det_navy());
}

int hwshin_create_alien_navy(const MTT_vector* reference) {
    const uint32_t count = count_ships(
        {HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY_RAID, HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID});
    return count >= sl_det_alien_navy_count() ? 0 : create_group(reference, det_alien_navy());
}

// Creates a human warship with smaller escorts, which arrive near the position `reference`. If the system
// already has a human warship, creates a normal navy group. Returns the number of new ships.
int hwshin_create_navy_warships(const MTT_vector* reference) {
    if (sl_system_race == SL_UNOWNED) return 0;
    if (count_ships({HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID})) return hwshin_create_navy(reference);
    const int32_t purpose = sl_system_race == SL_HUMAN ? HWSH_NAVY_WARSHIP : HWSH_NAVY_WARSHIP_RAID;
    return create_group(reference, {purpose, HWSH_HUMAN_WARSHIP, BM_NAVY_SKIN_SLOT}, det_navy());
}

// Creates an alien warship with smaller escorts, which arrive near the position `reference`. If the system
// already has an alien warship, creates a normal group of the alien navy. Returns the number of new ships.
int hwshin_create_alien_warships(const MTT_vector* reference) {
    if (sl_system_race == SL_UNOWNED) return 0;
    if (count_ships({HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID}))
        return hwshin_create_alien_navy(reference);
    const int32_t purpose =
        sl_system_race == SL_ALIEN ? HWSH_ALIEN_NAVY_WARSHIP : HWSH_ALIEN_NAVY_WARSHIP_RAID;
    return create_group(reference, {purpose, HWSH_ALIEN_WARSHIP, BM_ALIEN_NAVY_SKIN_SLOT}, det_alien_navy());
}

// ---- traders

// Returns a random station other than this one, or -1 if it finds none in 100 tries.
static int draw_other_station(int station) {
    for (int tries = 0; tries < 100; ++tries) {
        const int other = pl_planets[mt_random() % pl_planet_count].station_slot;
        if (other != -1 && other != station) return other;
    }
    return -1;
}

static Order det_city_order(int body, int city) {  // returns an order to fly to this city
    return {HWSH_TO_SETTLEMENT, body + (city << 16)};
}

// Creates a trader with a design from the list `format`. It flies between a station and `other_end`, which
// has the market `other_market`. The ship arrives near the position `reference`, or between two planets if
// `reference` is null.
static void create_trader(const MTT_vector* reference, int32_t purpose, uint32_t format, int station,
                          Order other_end, const ECT_market& other_market) {
    const MTT_vector position = hwshin_det_spawn_position(reference);
    const uint8_t grade = purpose == HWSH_SYSTEM_TRADE ? WELL_ARMED : ARMED;
    HWSHT_ship* const target = nullptr;  // traders attack nobody
    const int slot = hwsh_generate_ship(&position, format, HWSH_ANY_DESIGN, grade, target);
    if (slot < 0) return;  // no room for the ship, or no design in the list `format`
    HWSHT_ship& ship = hwsh_ships[slot];
    set_purpose(ship, purpose, {HWSH_TO_STATION, station}, other_end);
    hwsh_fit_equipment(ship);
    // Fills the hold with goods from the station's market that the ship can sell at `other_market`. The
    // station's stock stays as it is.
    hwsh_load_cargo(ship, &hwst_stations[station].market, &other_market, HWSH_KEEP_STOCK);
    hwshcr_init_crime_record(ship);
    hwsh_generate_ship_history(ship);
    hwshin_start_arrival(ship);
}

// Creates a trader that flies between the station and a random city of its planet. Does nothing if the planet
// has no cities, or if the system belongs to no race.
void hwshin_create_local_traders(const MTT_vector* reference, int station) {
    const PLT_planet& body = pl_planets[hwst_stations[station].planet];
    if (sl_system_race == SL_UNOWNED || body.city_count == 0) return;
    const int city = mt_random() % body.city_count;
    create_trader(reference, HWSH_LOCAL_TRADE,
                  sl_system_race == SL_HUMAN ? HWSH_HUMAN_FREIGHTER : HWSH_ALIEN_FREIGHTER, station,
                  det_city_order(body.body_id, city), body.cities[city].market);
}

// Creates a trader that flies between this station and another one, which is chosen at random. Does nothing
// if there is no other station.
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

// Returns how many ships of this role the system has lost since the player came.
static int64_t count_lost_ships(int role) {
    return int64_t(sl_sys_ship_counts[role]) - hwshmv_role_counts[role];
}

// Creates new traders for stations that have lost some: at most one local trader (station to city) and one
// system trader (station to station) for each.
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

// Creates an incident: an event of a contract, or the arrival of a random armed group. With the group come
// new traders for stations that have lost some.
void hwshin_create_incident() {
    UT_TRACE("About to create incident");
    if (mi_activate_waiting_mission()) return;  // the incident was an event of a contract
    replace_lost_traders();
    const int kind = mt_rand() % 5;  // mt_rand is like mt_random, but returns at most 32,767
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

// Counts one tick towards the next incident, and creates the incident when it is due.
void hwshin_tick_incident_clock() {
    if (hwshin_incidents_off) return;
    ++sc_incident_ticks;
    UT_TRACE("Determining if creating incident %d -> %d", sc_incident_ticks, sc_incident_interval);
    if (sc_incident_ticks <= sc_incident_interval) return;
    hwshin_restart_incident_clock();
    hwshin_create_incident();
}

// ---- new work for docked ships

// Clears what belongs to the ship's former work: its targets, leader and contract, and the skin of the police
// or a navy.
static void clear_former_work(HWSHT_ship& ship) {
    int32_t& skin = ship.ship.skin;
    if (skin == BM_POLICE_SKIN_SLOT || skin == BM_ALIEN_NAVY_SKIN_SLOT || skin == BM_NAVY_SKIN_SLOT)
        skin = ship.ship.skins[mt_random() % BM_SHIP_SKINS];
    ship.mission_id = ship.leader = ship.lights_angle = -1;
    ship.target = ship.second_target = nullptr;
    hwshsql_remove_squadron_ship(int(ship.index));
}

static constexpr uint32_t RANDOM_STAY = 0;  // the ship stays docked for a random time

// Gives a docked ship a new purpose, with weapons, equipment and a criminal record that suit it. `a` and `b`
// are the two ends of a trader's route; a pirate's `a` is its target. The ship stays docked for `stay` more
// ticks.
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

// Turns a docked ship into a pirate, which leaves after `stay` ticks.
static void become_pirate(HWSHT_ship& ship, uint32_t stay) {
    start_new_work(ship, det_pirate_purpose(), {HWSH_TO_SHIP, 0}, {HWSH_NOWHERE, -1}, stay);
}

void hwshpr_create_pirate(HWSHT_ship& ship) {
    clear_former_work(ship);
    become_pirate(ship, 100);
}

// Writes to the diagnostics log what is known about a docked ship before it gets new work. `traffic` counts
// the ships of its station. `formats` says for which kinds of ship (fighter, freighter…) its hull is used.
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

// Gives a docked ship new work, for example after it was repaired from a wreck: trade, mining or being for
// sale. Chooses what suits its hull and what its station has too little of. If there is no such work, or if
// the station is crowded, the ship becomes a pirate.
void hwshin_reassign_purpose(HWSHT_ship& ship) {
    constexpr int CROWDED = 25;  // with more ships than this, a station is crowded
    constexpr int ENOUGH = 8;    // a station needs no more ships of one kind than this
    UT_TRACE("Reassigning Ship %d - %x at Station %x", ship.index, unsigned(ship.purpose),
             unsigned(ship.station));
    const Traffic traffic = count_traffic(ship.station);
    // The kinds of ship (fighter, freighter…) that are built with the same type of hull as this ship.
    const uint32_t formats = hwsh_det_design_formats(ship);
    report_reassignment(ship, traffic, formats);  // to the diagnostics log
    clear_former_work(ship);
    std::ranges::fill(ship.hit_list, HWSHT_hit{-1, 0, 0, {}});

    const Order home = {HWSH_TO_STATION, ship.station};
    const PLT_planet& body = pl_planets[hwst_stations[ship.station].planet];
    const bool can_work_at_planets = formats & (HWSH_HUMAN_FREIGHTER | HWSH_ALIEN_FREIGHTER),
               can_trade_between_stations =
                   formats & (HWSH_LARGE_FREIGHTER | HWSH_HUMAN_FIGHTER | HWSH_ALIEN_FIGHTER);
    if (traffic.all > CROWDED) return become_pirate(ship, 10);  // the pirate leaves after 10 ticks
    if (traffic.local < ENOUGH && can_work_at_planets && body.city_count > 0)
        return start_new_work(ship, HWSH_LOCAL_TRADE, home,
                              det_city_order(body.body_id, mt_random() % body.city_count), RANDOM_STAY);
    if (traffic.system < ENOUGH && can_trade_between_stations)
        if (const int other = draw_other_station(ship.station); other != -1)
            return start_new_work(ship, HWSH_SYSTEM_TRADE, home, {HWSH_TO_STATION, other}, RANDOM_STAY);
    if (traffic.mining < ENOUGH && can_work_at_planets && body.ring)
        return start_new_work(ship, HWSH_MINING, home, {HWSH_TO_PLANET, body.body_id}, RANDOM_STAY);
    if (traffic.sale >= ENOUGH) return become_pirate(ship, 100);
    start_new_work(ship, HWSH_FOR_SALE, home, home, 100);  // stays for 100 ticks at a time, until it is sold
    if (hwsh_is_in_port(hwsh_player().mode)) hwsh_refresh_shipyard();  // lists this ship, too
}
