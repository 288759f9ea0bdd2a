// hw_station.h: the space stations of the current system, at most one for each body, and their docking bays.
//
// A station has no drawable. Its axis is y in its own frame; what it is made of is told in
// structures/station/station_design.h.
#pragma once
#include <cstdint>

#include "career/economy.h"
#include "mesh/sys_design.h"

constexpr int HWST_MAX_STATIONS = 30;
constexpr int HWST_MAX_PARTS = 500;
constexpr int HWST_MAX_RINGS = 4;
constexpr int HWST_BAYS = 36;  // in a circle around the axis; they don't turn with the rings

struct PLT_planet;

struct HWSTT_bay {
    MTT_vector local_point;  // in the station's frame
    MTT_vector point;        // in the world
    MTT_vector direction;    // unit vector from the bay towards the axis, in the world
    int32_t ship;            // slot of the ship that holds it, -1 free
};

struct HWSTT_ring {  // the parts that turn together
    uint32_t count;
    uint32_t parts[HWST_MAX_PARTS];
};

struct HWSTT_station {
    uint8_t in_use;
    int32_t type;  // 0 to 9 human, 10 and 11 alien
    MTT_vector position;
    MTT_vector up;  // its y axis in the world: towards its foot, and for an alien one towards its city
    int32_t x_angle, y_angle, z_angle;  // thousandths of a degree; 0 for a human one
    int32_t planet;                     // index in pl_planets

    // Ships whose orders name it, counted once when the system is entered: what its traffic keeps up.
    int32_t sale_ships, system_traders, local_traders, galactic_traders, miners;
    float player_distance;  // as of the last target lists
    ECT_market market;

    // what it is made of
    int32_t part_count;                         // 0 in a free slot
    SDT_component parts[HWST_MAX_PARTS];        // as designed
    SDT_component world_parts[HWST_MAX_PARTS];  // as they stand now: the rings change their y angles
    float radius;
    uint16_t texture;  // slot in bm_textures, for the parts that have none of their own
    int32_t rotation;  // of its rings, 0 to 359,999
    uint32_t ring_count;
    HWSTT_ring rings[HWST_MAX_RINGS];

    // where ships dock
    MTT_vector bay_offset;      // in its frame: bay 0 lies at (x, y, -z)
    MTT_vector entrance_local;  // the centre of the circle of bays, on the axis
    MTT_vector entrance;        // the same in the world
    HWSTT_bay bays[HWST_BAYS];
};
extern HWSTT_station* hwst_stations;  // HWST_MAX_STATIONS of them, made by hwsh_create_pools

// ---- making them
// For the current system: its trees and skins, then a station with its market for each body that has a
// station_type. A body whose station finds no slot is left without one.
void hwst_generate_sys_station(PLT_planet* bodies, int count);
// In the first free slot, which is written to `slot`: 0, or 1 when there is none. Restarts the random
// generator.
int hwst_create_station(const MTT_vector& position, int32_t type, int32_t& slot, int32_t seed, int32_t body);
void hwst_clear_station(HWSTT_station& station);
void hwst_clear_stations();
int hwst_count_stations();

// ---- moving them
// With its entrance and bays. An alien one goes above the first city of its planet instead, if there is one.
void hwst_move_station(HWSTT_station& station, const MTT_vector& position);
// From the centre of its body, but for the height of the ground. A preview of the body will do.
double hwst_det_station_distance(const PLT_planet& body);
void hwst_rotate_station(HWSTT_station& station);  // one tick; neighbouring rings turn opposite ways
void hwst_rotate_stations();

// ---- their ships
// A trader counts once for each of its two orders that names the station. Returns the sum.
int hwst_count_ships_at_station(int slot, int32_t& sale, int32_t& system, int32_t& local, int32_t& galactic,
                                int32_t& mining);
void hwst_count_station_ships();  // for all stations, into their records
