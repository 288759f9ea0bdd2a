#include "ships/hw_station.h"

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"
#include "structures/buildings/building_parts.h"
#include "structures/station/station_design.h"

HWSTT_station* hwst_stations;

// ---- moving stations

// Height of an alien station above its city. The city has a tall spire, built of 60 equal pieces, and the
// station floats one such piece above the top. (In names a spire is called an elevator.)
constexpr double HEIGHT_OVER_CITY = 61 * sdbd_elevator_height;

double hwst_det_station_distance(const PLT_planet& body) {
    // Body 0, the sun, has no city: its city_count is the number of all cities in the system.
    const bool over_city = body.system_race == SL_ALIEN && body.body_id && body.city_count;
    return over_city ? body.radius + HEIGHT_OVER_CITY : mt_det_distance(body.station_position, body.position);
}

// Puts an alien station above its planet's first city, with its foot towards the ground.
static void hwst_position_station(HWSTT_station& station) {
    const PLT_planet& planet = pl_planets[station.planet];
    if (planet.city_count == 0 || !planet.object) return;
    const RNT_poly_object& o = *planet.object;
    MTT_vector city = planet.cities[0].site_position;
    mt_rotate_point(city, o.x_angle, o.y_angle, o.z_angle);
    const double distance = mt_vector_length(city);
    if (distance == 0) return;  // the planet is the sun, which has no city
    MTT_vector down = city;
    mt_divide_vector(down, -distance);
    mt_det_vector_angles(down, nullptr, station.x_angle, station.y_angle, station.z_angle);
    // Now the station's z axis points down. A quarter turn makes its y axis point down instead, because the
    // station's foot lies in the direction of y.
    mt_combine_rotations(270'000, 0, 0, station.x_angle, station.y_angle, station.z_angle);
    station.position = mt_add_vector(o.position, city, 1 + HEIGHT_OVER_CITY / distance);
}

static void place(HWSTT_station& station, const MTT_vector& position) {
    station.position = position;
    if (sl_system_race == SL_ALIEN) hwst_position_station(station);
    station.up = {0, 1, 0};
    mt_rotate_point(station.up, station.x_angle, station.y_angle, station.z_angle);
}

void hwst_move_station(HWSTT_station& station, const MTT_vector& position) {
    place(station, position);
    sdst_set_station_dock_pos(station);
}

void hwst_rotate_station(HWSTT_station& station) {
    constexpr int32_t STEP = 100;
    station.rotation = (station.rotation + STEP) % MT_TURN;
    for (uint32_t r = 0; r < station.ring_count; ++r) {
        const HWSTT_ring& ring = station.rings[r];
        const int32_t turn = r % 2 ? MT_TURN - station.rotation : station.rotation;
        for (uint32_t i = 0; i < ring.count; ++i) {
            const int32_t angle = station.parts[ring.parts[i]].y_angle + turn;
            station.world_parts[ring.parts[i]].y_angle = angle < MT_TURN ? angle : angle - MT_TURN;
        }
    }
}

void hwst_rotate_stations() {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (hwst_stations[i].in_use) hwst_rotate_station(hwst_stations[i]);
}

// ---- creating stations

int hwst_create_station(const MTT_vector& position, int32_t type, int32_t& slot, int32_t seed, int32_t body) {
    int free = 0;
    while (free < HWST_MAX_STATIONS && hwst_stations[free].in_use) ++free;
    if (free == HWST_MAX_STATIONS) return 1;
    slot = free;
    mt_seed_random(seed + body * SL_BODY_SEED_STEP);
    HWSTT_station& station = hwst_stations[slot];
    station = {};
    station.in_use = 1;
    station.type = type;
    station.planet = body;
    place(station, position);
    mt_random();  // not used; but without this call the next random numbers would give another station
    station.texture = uint16_t(BM_STATION_SKIN_SLOT + mt_random() % BM_STATION_SKINS);
    sdst_create_station(station);
    return 0;
}

void hwst_generate_sys_station(PLT_planet* bodies, int count) {
    UT_TRACE("Creating Space Stations");
    // sl_cur_hip_id is the star's catalogue number, and the seed of everything random in its system.
    sdst_create_station_trees(sl_cur_hip_id);
    sdst_assign_station_textures();
    for (int i = 0; i < count; ++i) {
        PLT_planet& body = bodies[i];
        if (body.station_type == -1) continue;
        if (hwst_create_station(body.station_position, body.station_type, body.station_slot, sl_cur_hip_id,
                                i))
            body.station_type = -1;
        else
            ec_det_station_economy(body.station_slot, bodies);
    }
    ec_sum_system_markets(bodies, count);  // the sun's market holds the sums of all others
}

void hwst_clear_station(HWSTT_station& station) {
    station.in_use = 0;
    station.part_count = 0;
}

void hwst_clear_stations() {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) hwst_clear_station(hwst_stations[i]);
}

int hwst_count_stations() {
    int count = 0;
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) count += hwst_stations[i].in_use != 0;
    return count;
}

// ---- the ships that belong to a station

int hwst_count_ships_at_station(int slot, int32_t& sale, int32_t& system, int32_t& local, int32_t& galactic,
                                int32_t& mining) {
    sale = system = local = galactic = mining = 0;
    for (const HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || hwsh_is_player(ship)) continue;
        // Traders belong to the stations at both ends of their route, other ships only to that of order A.
        const int a = ship.order_a_kind == HWSH_TO_STATION && ship.order_a_id == slot;
        const int b = ship.order_b_kind == HWSH_TO_STATION && ship.order_b_id == slot;
        switch (ship.purpose) {
            case HWSH_SYSTEM_TRADE: system += a + b; break;
            case HWSH_GALACTIC_TRADE: galactic += a + b; break;
            case HWSH_LOCAL_TRADE: local += a + b; break;
            case HWSH_FOR_SALE: sale += a; break;
            case HWSH_MINING: mining += a; break;
        }
    }
    return sale + system + local + galactic + mining;
}

void hwst_count_station_ships() {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (HWSTT_station& s = hwst_stations[i]; s.in_use)
            hwst_count_ships_at_station(i, s.sale_ships, s.system_traders, s.local_traders,
                                        s.galactic_traders, s.miners);
}
