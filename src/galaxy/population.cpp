#include "galaxy/population.h"

#include <algorithm>
#include <iterator>

#include "career/contracts/mission_events.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ui/win.h"

uint32_t sl_sys_ship_counts[HWSH_ROLES];

// ---- quotas
//
// Pirates and the human navy are weaker outside human space, and the alien navy is weaker inside it. The
// alien navy has no level of its own, so the level of the raiders counts.

static uint32_t det_quota(int32_t level, bool halved) {
    constexpr uint32_t SHIPS[] = {0, 10, 20, 30, 40, 60};
    return level >= 0 && level < std::ssize(SHIPS) ? SHIPS[level] / (halved ? 2 : 1) : 0;
}

uint32_t sl_det_pirate_count() {
    return det_quota(sl_system_levels.crime_level, sl_system_race != SL_HUMAN);
}
uint32_t sl_det_alien_raider_count() {
    return det_quota(sl_system_levels.raider_level, false);
}
uint32_t sl_det_navy_count() {
    return det_quota(sl_system_levels.navy_level, sl_system_race != SL_HUMAN);
}
uint32_t sl_det_alien_navy_count() {
    return det_quota(sl_system_levels.raider_level, sl_system_race == SL_HUMAN);
}
uint32_t sl_det_police_count() {
    return det_quota(sl_system_levels.police_level, false);
}

// ---- ships that belong to a station

namespace {
enum First_stop : int32_t { HOME, DESTINATION };  // where a ship flies first: the values of its `leg`

// A kind of ship that belongs to a station: system traders, local traders, miners, and ships for sale.
struct DockedRole {
    int role;                               // index in sl_sys_ship_counts, which counts these ships
    int32_t purpose;                        // what the ships do in the system, such as HWSH_MINING
    uint32_t human_formats, other_formats;  // bits: the lists of ship designs for human and for other systems
    uint8_t weapon_grade;                   // how well the ships are armed, 0 to 5
    First_stop first_stop;
    const char* status;  // text of the progress bar
};
}  // namespace
static constexpr uint32_t HUMAN_FOR_SALE = HWSH_LARGE_FREIGHTER | HWSH_HUMAN_FREIGHTER | HWSH_HUMAN_FIGHTER;
static constexpr uint32_t ALIEN_FOR_SALE = HWSH_LARGE_FREIGHTER | HWSH_ALIEN_FREIGHTER | HWSH_ALIEN_FIGHTER;
// clang-format off
static constexpr DockedRole
    //                role                    purpose            designs (human)       designs (others)     weapon grade, first stop
    SYSTEM_TRADERS = {HWSH_ROLE_SYSTEM_TRADE, HWSH_SYSTEM_TRADE, HWSH_LARGE_FREIGHTER, HWSH_LARGE_FREIGHTER, 4, HOME,        "CREATING : System Trade Spacecraft"},
    LOCAL_TRADERS  = {HWSH_ROLE_LOCAL_TRADE,  HWSH_LOCAL_TRADE,  HWSH_HUMAN_FREIGHTER, HWSH_ALIEN_FREIGHTER, 3, DESTINATION, "CREATING : Local Trade Spacecraft"},
    SALE_SHIPS     = {HWSH_ROLE_FOR_SALE,     HWSH_FOR_SALE,     HUMAN_FOR_SALE,       ALIEN_FOR_SALE,       0, HOME,        "CREATING : For Sale Spacecraft"},
    MINERS         = {HWSH_ROLE_MINING,       HWSH_MINING,       HWSH_HUMAN_FREIGHTER, HWSH_ALIEN_FREIGHTER, 4, DESTINATION, "CREATING : Asteroid Mining Spacecraft"};
// clang-format on

uint32_t sl_det_sale_formats() {
    return sl_system_race == SL_HUMAN ? HUMAN_FOR_SALE : ALIEN_FOR_SALE;
}

static bool has_station(const PLT_planet& body) {
    return body.station_type != -1 && body.station_slot != -1;
}

static bool can_be_home(const PLT_planet& body, int32_t purpose) {
    return has_station(body) && (purpose != HWSH_LOCAL_TRADE || body.city_count > 0) &&
           (purpose != HWSH_MINING || body.ring);
}

static int choose_ship_count(const PLT_planet& home, int32_t purpose) {
    if (purpose == HWSH_FOR_SALE) return 1 + mt_random() % 8;
    if (purpose == HWSH_MINING) return 1 + mt_random() % 6;
    if (purpose == HWSH_SYSTEM_TRADE) return 1 + mt_random() % 6 + home.city_count;
    int count = 0;  // local traders
    for (int city = 0; city < home.city_count; ++city) count += 1 + mt_random() % 6;
    return home.city_count < 3 ? count + 3 + mt_random() % 4 : count;
}

namespace {
// One end of a ship's route: a station, planet or settlement.
struct Route_end {
    int32_t kind;  // what stands at this end: HWSH_TO_STATION, HWSH_TO_PLANET, HWSH_TO_SETTLEMENT
    // The station's slot, or the planet's body number. For a settlement, the low 16 bits are the body number,
    // and the high 16 bits are the settlement's index on this body.
    int32_t id;
    // The market, if a trader will sell its cargo at this end of the route; otherwise NO_MARKET.
    const ECT_market* market;
};
constexpr const ECT_market* NO_MARKET = nullptr;
}  // namespace

static Route_end choose_other_station(const PLT_planet& home) {
    constexpr int MOST_TRIES = 100;
    for (int tries = 0; tries <= MOST_TRIES; ++tries) {
        const PLT_planet& other = pl_planets[mt_random() % pl_planet_count];
        if (&other != &home && has_station(other))
            return {HWSH_TO_STATION, other.station_slot, &hwst_stations[other.station_slot].market};
    }
    return {HWSH_NOWHERE, -1, NO_MARKET};
}

static Route_end choose_destination(const PLT_planet& home, int32_t purpose) {
    if (purpose == HWSH_FOR_SALE) return {HWSH_TO_STATION, home.station_slot, NO_MARKET};
    if (purpose == HWSH_MINING) return {HWSH_TO_PLANET, home.body_id, NO_MARKET};  // works in its ring
    if (purpose == HWSH_LOCAL_TRADE) {
        const int city = mt_random() % home.city_count;  // can_be_home has checked that there is a city
        return {HWSH_TO_SETTLEMENT, home.body_id + (city << 16), &home.cities[city].market};
    }
    return choose_other_station(home);
}

// Makes a ship with weapons and shield units, but without other equipment and cargo. Returns null if the pool
// is full.
static HWSHT_ship* generate_ship(const DockedRole& role, const Route_end& home,
                                 const Route_end& destination) {
    const uint32_t formats = sl_system_race == SL_HUMAN ? role.human_formats : role.other_formats;
    constexpr MTT_vector* NO_POSITION = nullptr;  // the caller places the ship
    constexpr HWSHT_ship* NO_TARGET = nullptr;
    const int slot = hwsh_generate_ship(NO_POSITION, formats, HWSH_ANY_DESIGN, role.weapon_grade, NO_TARGET);
    if (slot < 0) return nullptr;
    HWSHT_ship& ship = hwsh_ships[slot];
    ship.purpose = ship.first_purpose = role.purpose;
    ship.leg = role.first_stop;
    ship.order_a_kind = home.kind;
    ship.order_a_id = home.id;
    ship.order_b_kind = destination.kind;
    ship.order_b_id = destination.id;
    ship.mode_limit = 100;  // ticks for which the ship stays docked, unless the caller changes this
    return &ship;
}

// Ships for sale get no equipment, cargo, criminal record or service history. Returns null if the pool is
// full or the ship has nowhere to go.
static HWSHT_ship* create_ship(const DockedRole& role, const PLT_planet& home) {
    const Route_end destination = choose_destination(home, role.purpose);
    if (destination.kind == HWSH_NOWHERE) return nullptr;
    HWSHT_ship* bare = generate_ship(role, {HWSH_TO_STATION, home.station_slot, NO_MARKET}, destination);
    if (!bare) return nullptr;
    HWSHT_ship& ship = *bare;
    hwsh_fit_equipment(ship);  // takes the shield units out of ships for sale
    if (role.purpose == HWSH_FOR_SALE) return &ship;
    // Traders begin with cargo from their home station, whose stock doesn't change. Miners don't trade: both
    // markets are null, and the ship gets no cargo.
    hwsh_load_cargo(ship, destination.market ? &hwst_stations[home.station_slot].market : nullptr,
                    destination.market, HWSH_KEEP_STOCK);
    hwshcr_init_crime_record(ship);
    hwsh_generate_ship_history(ship);
    ship.mode_limit = hwshdk_draw_stay();
    return &ship;
}

// Docks the ship at its home station. Half of the ships that aren't for sale leave again immediately and are
// put into space, so that the player meets some traffic. Without a free bay, deletes the ship and returns
// false.
static bool place_ship(HWSHT_ship& ship) {
    if (hwshdk_dock_at_station(ship, ship.order_a_id) != SC_SUCCESS) {
        hw_delete_ship(ship);
        return false;
    }
    if (ship.purpose != HWSH_FOR_SALE && mt_random() % 2 == 0) {
        hwshdk_release_bay(ship);
        ship.object->position = hwshin_det_spawn_position(nullptr);  // null: anywhere between two planets
        hwshin_start_arrival(ship);  // the ship appears as if it had just jumped into the system
    }
    return true;
}

static void show_progress(const char* status, int body) {
    wn_draw_status(status, body * 100 / pl_planet_count, WN_STATUS_BOTTOM);
}

// Subtracts the ships from `remaining`. Returns false if the game can't make any more ships of this role.
static bool create_ships_at(const DockedRole& role, const PLT_planet& home, int count, int& remaining) {
    for (; count > 0; --count) {
        HWSHT_ship* ship = create_ship(role, home);
        if (!ship) return false;           // the pool is full, or there is no other station to go to
        if (!place_ship(*ship)) continue;  // the station has no free bay
        ++sl_sys_ship_counts[role.role];
        --remaining;
    }
    return true;
}

static void create_docked_ships(const DockedRole& role) {
    constexpr int MOST_AT_A_STATION = 8;
    int remaining = 100;  // ships of this role that the system can still have
    // Stations that still get a share of the remaining ships. This includes stations that can't have ships of
    // this role: their shares remain unused.
    int stations = hwst_count_stations();
    for (int i = 0; i < pl_planet_count && stations > 0; ++i) {
        show_progress(role.status, i);
        const PLT_planet& home = pl_planets[i];
        if (!can_be_home(home, role.purpose)) continue;
        const int share = remaining / stations--;
        const int count = std::min({choose_ship_count(home, role.purpose), share, MOST_AT_A_STATION});
        if (!create_ships_at(role, home, count, remaining)) return;
    }
}

// ---- armed groups

// Makes a group of armed ships near a position (null: anywhere) and returns their number.
using Creator = int (*)(const MTT_vector* position);

static void create_groups(int role, Creator create, uint32_t quota, const char* status) {
    uint32_t& count = sl_sys_ship_counts[role];
    for (int i = 0; i < pl_planet_count; ++i) {
        show_progress(status, i);
        if (has_station(pl_planets[i]))
            count += uint32_t(create(&hwst_stations[pl_planets[i].station_slot].position));
        if (count >= quota) return;
    }
}

static void create_navy(int role, Creator create_warships, Creator create, uint32_t quota) {
    // The system's own level of raiders decides. The test of sl_system_levels has no effect: contracts can
    // only raise the level there.
    const int level = sl_system_levels.raider_level >= 4 ? gldb_det_raider_level(sl_cur_star_id) : 0;
    // The stronger raiders are, the more systems have warships.
    if ((level == 4 && mt_random() % 5 == 0) || (level == 5 && mt_random() % 2 == 0))
        sl_sys_ship_counts[role] += uint32_t(create_warships(nullptr));
    create_groups(role, create, quota, "CREATING : Navy Spacecraft");
}

static void create_armed_ships() {
    create_groups(HWSH_ROLE_PIRATE, hwshin_create_pirates, sl_det_pirate_count(),
                  "CREATING : Pirate Spacecraft");
    if (sl_system_race == SL_HUMAN) {
        create_groups(HWSH_ROLE_POLICE, hwshin_create_police, sl_det_police_count(),
                      "CREATING : Police Spacecraft");
        create_groups(HWSH_ROLE_RAIDER, hwshin_create_alien_raider, sl_det_alien_raider_count(),
                      "CREATING : Alien Spacecraft");
    }
    create_navy(HWSH_ROLE_NAVY, hwshin_create_navy_warships, hwshin_create_navy, sl_det_navy_count());
    create_navy(HWSH_ROLE_ALIEN_NAVY, hwshin_create_alien_warships, hwshin_create_alien_navy,
                sl_det_alien_navy_count());
}

void sl_set_system_levels() {
    sl_system_levels.raider_level = gldb_det_raider_level(sl_cur_star_id);
    sl_system_levels.navy_level = gldb_det_navy_level(sl_cur_star_id);
    sl_system_levels.crime_level = gldb_det_crime_level(sl_cur_star_id);
    sl_system_levels.police_level = gldb_det_police_level(sl_cur_star_id);
}

void sl_create_sys_ships() {
    std::ranges::fill(sl_sys_ship_counts, 0);
    sl_set_system_levels();
    create_docked_ships(SYSTEM_TRADERS);
    create_docked_ships(LOCAL_TRADERS);
    create_docked_ships(SALE_SHIPS);
    sl_activate_system_missions();  // contracts add their ships while the pool still has room for them
    create_docked_ships(MINERS);
    create_armed_ships();
    hwst_count_station_ships();  // stores in each station's record how many ships belong to it
}

// ---- ships for sale in cities

int sl_det_system_city_count() {
    int count = 0;
    // The sun's city_count is the sum of all others.
    for (int i = 1; i < pl_planet_count; ++i) count += pl_planets[i].city_count;
    return count;
}

void sl_create_city_sale_ships() {
    constexpr int MOST_IN_SYSTEM = 100, MOST_IN_CITY = 3;
    const int cities = sl_det_system_city_count();
    for (int body = 1; body < pl_planet_count; ++body)
        for (int city = 0; city < pl_planets[body].city_count; ++city) {
            const Route_end home = {HWSH_TO_SETTLEMENT, body + (city << 16), NO_MARKET};
            for (int missing = std::min(mt_random() % (MOST_IN_CITY + 1), MOST_IN_SYSTEM / cities);
                 missing > 0; --missing) {
                // The ship stays in the city.
                HWSHT_ship* ship = generate_ship(SALE_SHIPS, home, home);
                if (!ship) return;
                ship->speed = ship->acceleration = 0;
                ship->mode = HWSH_LANDED_AT_CITY;
                ship->land_planet = body;
                ship->land_settlement = city;
                ++sl_sys_ship_counts[SALE_SHIPS.role];
            }
        }
}
