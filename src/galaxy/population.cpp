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

// Returns how many ships of one kind (pirates, police, raiders or a navy) a system should have if their level
// is `level`, from 0 to 5. If `halved` is true, returns half of this number.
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
// A kind of ship that belongs to a station: system traders, local traders, miners, and ships for sale.
struct DockedRole {
    int role;                               // index in sl_sys_ship_counts, which counts these ships
    int32_t purpose;                        // what the ships do in the system, such as HWSH_MINING
    uint32_t human_formats, other_formats;  // bits: the lists of ship designs for human and for other systems
    uint8_t weapon_grade;                   // how well the ships are armed, 0 to 5
    int32_t first_stop;  // where a ship flies first; 0: home station, 1: the other end of its route
    const char* status;  // text of the progress bar while the ships are made
};
}  // namespace
static constexpr uint32_t HUMAN_FOR_SALE = HWSH_LARGE_FREIGHTER | HWSH_HUMAN_FREIGHTER | HWSH_HUMAN_FIGHTER;
static constexpr uint32_t ALIEN_FOR_SALE = HWSH_LARGE_FREIGHTER | HWSH_ALIEN_FREIGHTER | HWSH_ALIEN_FIGHTER;
// clang-format off
static constexpr DockedRole
    //                role                    purpose            designs (human)       designs (others)     weapon grade, first stop (0: home station, 1: the other end of the route)
    SYSTEM_TRADERS = {HWSH_ROLE_SYSTEM_TRADE, HWSH_SYSTEM_TRADE, HWSH_LARGE_FREIGHTER, HWSH_LARGE_FREIGHTER, 4, 0, "CREATING : System Trade Spacecraft"},
    LOCAL_TRADERS  = {HWSH_ROLE_LOCAL_TRADE,  HWSH_LOCAL_TRADE,  HWSH_HUMAN_FREIGHTER, HWSH_ALIEN_FREIGHTER, 3, 1, "CREATING : Local Trade Spacecraft"},
    SALE_SHIPS     = {HWSH_ROLE_FOR_SALE,     HWSH_FOR_SALE,     HUMAN_FOR_SALE,       ALIEN_FOR_SALE,       0, 0, "CREATING : For Sale Spacecraft"},
    MINERS         = {HWSH_ROLE_MINING,       HWSH_MINING,       HWSH_HUMAN_FREIGHTER, HWSH_ALIEN_FREIGHTER, 4, 1, "CREATING : Asteroid Mining Spacecraft"};
// clang-format on

uint32_t sl_det_sale_formats() {
    return sl_system_race == SL_HUMAN ? HUMAN_FOR_SALE : ALIEN_FOR_SALE;
}

static bool has_station(const PLT_planet& body) {
    return body.station_type != -1 && body.station_slot != -1;
}

// Returns whether ships with this purpose can belong to the body's station. Local traders need cities on the
// body, miners need a ring.
static bool can_be_home(const PLT_planet& body, int32_t purpose) {
    return has_station(body) && (purpose != HWSH_LOCAL_TRADE || body.city_count > 0) &&
           (purpose != HWSH_MINING || body.ring);
}

// Chooses at random how many ships with this purpose a station should have.
static int draw_ship_count(const PLT_planet& home, int32_t purpose) {
    if (purpose == HWSH_FOR_SALE) return 1 + mt_random() % 8;
    if (purpose == HWSH_MINING) return 1 + mt_random() % 6;
    if (purpose == HWSH_SYSTEM_TRADE) return 1 + mt_random() % 6 + home.city_count;
    // Local traders: up to 6 for each city of the planet, and some more if there are fewer than 3 cities.
    int count = 0;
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

// Chooses at random the station of another planet or moon. If it finds none, returns HWSH_NOWHERE.
static Route_end draw_other_station(const PLT_planet& home) {
    constexpr int MOST_TRIES = 100;
    for (int tries = 0; tries <= MOST_TRIES; ++tries) {
        const PLT_planet& other = pl_planets[mt_random() % pl_planet_count];
        if (&other != &home && has_station(other))
            return {HWSH_TO_STATION, other.station_slot, &hwst_stations[other.station_slot].market};
    }
    return {HWSH_NOWHERE, -1, NO_MARKET};
}

// Returns the destination of a ship that belongs to the station of the planet `home`. Ships for sale stay at
// the station, miners work at the planet, and traders fly to a city of the planet or to another station.
static Route_end draw_destination(const PLT_planet& home, int32_t purpose) {
    if (purpose == HWSH_FOR_SALE) return {HWSH_TO_STATION, home.station_slot, NO_MARKET};
    if (purpose == HWSH_MINING) return {HWSH_TO_PLANET, home.body_id, NO_MARKET};
    if (purpose == HWSH_LOCAL_TRADE) {
        const int city = mt_random() % home.city_count;  // can_be_home has checked that there is a city
        return {HWSH_TO_SETTLEMENT, home.body_id + (city << 16), &home.cities[city].market};
    }
    return draw_other_station(home);
}

// Makes a ship with its purpose and the two ends of its route (order A is its home, order B its destination),
// but without equipment and cargo. Returns null if the pool is full.
static HWSHT_ship* generate_ship(const DockedRole& role, const Route_end& home,
                                 const Route_end& destination) {
    // Formats are the lists of designs from which the ship's design is chosen.
    const uint32_t formats = sl_system_race == SL_HUMAN ? role.human_formats : role.other_formats;
    constexpr MTT_vector* NO_POSITION = nullptr;  // the caller places the ship
    constexpr HWSHT_ship* NO_TARGET = nullptr;
    const int slot = hwsh_generate_ship(NO_POSITION, formats, HWSH_ANY_DESIGN, role.weapon_grade, NO_TARGET);
    if (slot < 0) return nullptr;
    HWSHT_ship& ship = hwsh_ships[slot];
    ship.purpose = ship.first_purpose = role.purpose;
    ship.leg = role.first_stop;  // where the ship is heading: 0 home (order A), 1 destination (order B)
    ship.order_a_kind = home.kind;
    ship.order_a_id = home.id;
    ship.order_b_kind = destination.kind;
    ship.order_b_id = destination.id;
    ship.mode_limit = 100;  // ticks for which the ship stays docked, unless the caller changes this
    return &ship;
}

// Makes a ship of this role, with equipment, cargo, a criminal record and a service history. Ships for sale
// only get equipment. Returns null if the pool is full or the ship has nowhere to go.
static HWSHT_ship* create_ship(const DockedRole& role, const PLT_planet& home) {
    const Route_end destination = draw_destination(home, role.purpose);
    if (destination.kind == HWSH_NOWHERE) return nullptr;
    HWSHT_ship* bare = generate_ship(role, {HWSH_TO_STATION, home.station_slot, NO_MARKET}, destination);
    if (!bare) return nullptr;
    HWSHT_ship& ship = *bare;
    hwsh_fit_equipment(ship);
    if (role.purpose == HWSH_FOR_SALE) return &ship;
    // Traders begin with cargo from their home station, whose stock doesn't change. Miners don't trade: both
    // markets are null, and the ship gets no cargo.
    hwsh_load_cargo(ship, destination.market ? &hwst_stations[home.station_slot].market : nullptr,
                    destination.market, HWSH_KEEP_STOCK);
    hwshcr_init_crime_record(ship);
    hwsh_generate_ship_history(ship);
    ship.mode_limit = hwshdk_draw_stay();  // how long the ship stays docked, in ticks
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

// Makes `count` ships of a role that have their home at the station of this body, and subtracts them from
// `remaining`. Returns false if the game can't make any more ships of this role.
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

// Makes all ships of a role, such as miners, for the stations of the system: up to 8 for each suitable
// station, and 100 for the whole system.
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
        const int count = std::min({draw_ship_count(home, role.purpose), share, MOST_AT_A_STATION});
        if (!create_ships_at(role, home, count, remaining)) return;
    }
}

// ---- armed groups

// Makes a group of armed ships near a position (null: anywhere) and returns their number.
using Creator = int (*)(const MTT_vector* position);

// Makes a group of armed ships near each station, until the system has at least `quota` ships of this role.
static void create_groups(int role, Creator create, uint32_t quota, const char* status) {
    uint32_t& count = sl_sys_ship_counts[role];
    for (int i = 0; i < pl_planet_count; ++i) {
        show_progress(status, i);
        if (has_station(pl_planets[i]))
            count += uint32_t(create(&hwst_stations[pl_planets[i].station_slot].position));
        if (count >= quota) return;
    }
}

// Makes the groups of a navy. Where alien raiders are strong, the navy may also get warships.
static void create_navy(int role, Creator create_warships, Creator create, uint32_t quota) {
    // How strong raiders are, from 0 to 5. A contract may have raised the level in sl_system_levels, so ask
    // gldb_det_raider_level for the system's own level.
    const int level = sl_system_levels.raider_level >= 4 ? gldb_det_raider_level(sl_cur_star_id) : 0;
    // The stronger raiders are, the more systems have warships: one in 5 at level 4, one in 2 at level 5.
    if ((level == 4 && mt_random() % 5 == 0) || (level == 5 && mt_random() % 2 == 0))
        sl_sys_ship_counts[role] += uint32_t(create_warships(nullptr));
    create_groups(role, create, quota, "CREATING : Navy Spacecraft");
}

// Makes pirates, police, alien raiders, and the human and the alien navy, as many as the system's levels of
// crime, police, raiders and navy ask for. Only human systems have police and alien raiders. A navy consists
// of groups of ordinary ships and, in dangerous systems, of a few warships.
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

// Makes all ships of a star system after a jump. The ships of contracts come before miners and armed ships:
// the pool of ships still has room for them then.
void sl_create_sys_ships() {
    std::ranges::fill(sl_sys_ship_counts, 0);
    sl_set_system_levels();  // how much crime, police, navy and raiders the system has
    create_docked_ships(SYSTEM_TRADERS);
    create_docked_ships(LOCAL_TRADERS);
    create_docked_ships(SALE_SHIPS);
    sl_activate_system_missions();  // contracts add their ships
    create_docked_ships(MINERS);
    create_armed_ships();
    hwst_count_station_ships();  // stores in each station's record how many ships belong to it
}

// ---- ships for sale in cities

// Returns the number of cities in the system. Leaves out pl_planets[0], the sun: its city_count is the sum of
// all others.
int sl_det_system_city_count() {
    int count = 0;
    for (int i = 1; i < pl_planet_count; ++i) count += pl_planets[i].city_count;
    return count;
}

// Puts up to three ships for sale on the landing pads of each city, but no more than 100 in the system.
void sl_create_city_sale_ships() {
    constexpr int MOST_IN_SYSTEM = 100, MOST_IN_CITY = 3;
    const int cities = sl_det_system_city_count();
    for (int body = 1; body < pl_planet_count; ++body)
        for (int city = 0; city < pl_planets[body].city_count; ++city) {
            // The id of a settlement has the body's number in its low 16 bits, and the settlement's index in
            // the high 16 bits.
            const Route_end home = {HWSH_TO_SETTLEMENT, body + (city << 16), NO_MARKET};
            for (int missing = std::min(mt_random() % (MOST_IN_CITY + 1), MOST_IN_SYSTEM / cities);
                 missing > 0; --missing) {
                // The ship stays in the city, so its home is also its destination.
                HWSHT_ship* ship = generate_ship(SALE_SHIPS, home, home);
                if (!ship) return;  // the pool of ships is full
                ship->speed = ship->acceleration = 0;
                ship->mode = HWSH_LANDED_AT_CITY;
                ship->land_planet = body;
                ship->land_settlement = city;
                ++sl_sys_ship_counts[SALE_SHIPS.role];
            }
        }
}
