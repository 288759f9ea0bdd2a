// hw_station.h: the space stations of the current system, at most one for each body, and their docking bays.
//
// A station is drawn component by component. The components are built by structures/station/station_design.h.
// The station itself stands still, but its rings turn about its y axis.
//
// Stations have no names. Windows name the body instead, as in "Space Station Orbiting Sol 3 ( Earth)", and
// the solar map writes nothing beside a station.
#pragma once
#include <cstdint>

#include "career/economy.h"
#include "mesh/sys_design.h"

constexpr int HWST_MAX_STATIONS = 30;
constexpr int HWST_MAX_PARTS = 500;  // components of a station
constexpr int HWST_MAX_RINGS = 4;
constexpr int HWST_BAYS = 36;  // docking bays in a circle around the axis; they don't turn with the rings

struct PLT_planet;

struct HWSTT_bay {
    MTT_vector local_point;  // centre of the bay, in the station's frame
    MTT_vector point;        // centre of the bay, in the world
    MTT_vector direction;    // unit vector from the bay towards the axis, in the world
    int32_t ship;            // slot of the ship that has this bay, -1 if it is free
};

struct HWSTT_ring {  // a ring of the station: components that turn together
    uint32_t count;
    uint32_t parts[HWST_MAX_PARTS];  // index of each component in HWSTT_station::parts
};

struct HWSTT_station {
    uint8_t in_use;  // 0: the slot is free
    int32_t type;    // how the station is built: SDST_THREE_RINGS and so on
    MTT_vector position;
    MTT_vector up;  // in spite of its name, this unit vector points down, to the station's lower end
    int32_t x_angle, y_angle, z_angle;  // thousandths of a degree; 0 in human stations
    int32_t planet;                     // body that the station belongs to

    // How many ships of each kind belonged to the station when the player entered the system. If local or
    // system traders are lost, new ones arrive until there are as many again.
    int32_t sale_ships, system_traders, local_traders, galactic_traders, miners;
    float player_distance;  // distance from the player when the player's lists of targets were last made
    ECT_market market;

    // ---- its components
    int32_t part_count;
    SDT_component parts[HWST_MAX_PARTS];        // in the station's frame, as if its rings hadn't turned
    SDT_component world_parts[HWST_MAX_PARTS];  // the same components, with the rings as they stand now
    float radius;
    uint16_t texture;  // skin of all components that have no texture of their own
    int32_t rotation;  // angle by which the rings have turned, 0 to 359,999 thousandths of a degree
    uint32_t ring_count;
    HWSTT_ring rings[HWST_MAX_RINGS];

    // ---- where ships dock
    MTT_vector bay_offset;      // position of bay 0 in the station's frame, but with -z in place of z
    MTT_vector entrance_local;  // centre of the circle of bays, in the station's frame
    MTT_vector entrance;        // centre of the circle of bays, in the world
    HWSTT_bay bays[HWST_BAYS];
};
extern HWSTT_station* hwst_stations;  // pool of HWST_MAX_STATIONS records

// ---- creating stations
// Creates a station for each body of the current system that has a station_type, while there are free slots.
// If no slot is free, a body's station_type becomes -1. Also creates the markets of the stations, their skins
// and the trees that grow inside.
void hwst_generate_sys_station(PLT_planet* bodies, int count);
// Creates a station of this type (SDST_THREE_RINGS and so on) for a body, in the first free slot, and writes
// this slot to `slot`. Returns 0, or 1 if no slot is free. Restarts the random generator with the seed.
int hwst_create_station(const MTT_vector& position, int32_t type, int32_t& slot, int32_t seed, int32_t body);
void hwst_clear_station(HWSTT_station& station);
void hwst_clear_stations();
int hwst_count_stations();

// ---- moving stations
// Moves a station with its entrance and bays. An alien station ignores the position and stands above the
// first city of its planet, if there is one.
void hwst_move_station(HWSTT_station& station, const MTT_vector& position);
// Returns the distance of a body's station from the centre of the body, even if the station isn't created
// yet. For a station above a city, this is the body's radius plus a fixed height, whether the ground is high
// or low.
double hwst_det_station_distance(const PLT_planet& body);
// Turns the station's rings by one tick. Neighbouring rings turn in opposite directions.
void hwst_rotate_station(HWSTT_station& station);
void hwst_rotate_stations();

// ---- ships of a station

// Counts the ships that belong to a station: ships for sale there, traders between stations (`system`),
// traders between the station and a city (`local`), traders between star systems (`galactic`), and miners. A
// trader whose route begins and ends at this station counts twice. Returns the sum.
int hwst_count_ships_at_station(int slot, int32_t& sale, int32_t& system, int32_t& local, int32_t& galactic,
                                int32_t& mining);
void hwst_count_station_ships();  // counts the ships of all stations, and stores the counts in their records
