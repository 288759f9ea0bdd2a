// city.h: the cities and towns of the planet whose surface is loaded.
//
// cities/ places them, lays out their buildings (structures/buildings/ makes the types), draws them and keeps
// ships out of them. Begin here. All positions are in the world; angles turn z to point down.
#pragma once
#include <cmath>
#include <cstdint>

#include "galaxy/star_system.h"
#include "structures/buildings/building.h"

struct FRBDT_landing_pad {
    float width;          // its radius
    float height;         // of its top above its position
    float distance;       // of its position from the planet's centre
    MTT_vector position;  // its middle
    int32_t x_angle, y_angle, z_angle;
    MTT_vector obstacle;  // on the axis of the spire
    bool port;            // of a spaceport, whose spire rises past the pads: ships have to fly around it
};
constexpr int FRBD_MAX_PADS = 4;

// Of its four components, world_position, angles, mesh and radius are used.
struct FRBDT_city {
    int32_t site_face;         // as in the planet's PLT_city
    MTT_vector site_centroid;  // from the planet's centre, before it turns
    float radius;              // of its ground
    MTT_vector up;
    SDT_component base;  // its centre; the radius is the one that it is culled by
    int32_t pad_count;   // towns have none
    FRBDT_landing_pad pads[FRBD_MAX_PADS];

    // human cities
    float base_height;
    SDT_component landing_base;
    float landing_radius, landing_height;  // the cylinder that ships meet
    SDT_component dome, dome_frame;
    float dome_radius, dome_height;
    float dome_scale;  // of the models, once the city is laid out

    // alien settlements
    bool port;             // its spire reaches up to the planet's station
    int32_t spire_height;  // in pieces

    // from its layout
    int32_t first_building, building_count;
    int32_t footing_count;  // the last of those: they carry its rim where the ground falls away
    int32_t first_train, end_train;
    float reach;  // from the centre: holds all its buildings

    // as the last view saw it
    bool visible, landing_base_visible;
    float camera_distance;
    float landing_base_size;  // pixels
    float detail_scale;       // its size on the screen counts so much for the next
    int32_t detail_level;     // 0 finest to 3
};

struct FRBDT_city_db {
    int32_t planet = -1;  // body that they stand on, -1 none
    int32_t city_count, town_count;
    bool alien;                             // their style
    bool domes;                             // human cities have them where there is no air to breathe
    FRBDT_city cities[PL_MAX_SETTLEMENTS];  // the towns follow the cities

    int count() const { return city_count + town_count; }
};
extern FRBDT_city_db frbd_city_db;

// Of the ground of a human city, from the mean area of the planet's base faces. Other settlements have half.
inline float frbd_det_city_radius(double face_area) {
    return float(sqrt(face_area) / 3);
}
constexpr bool frbd_needs_domes(int planet_type) {  // a human city there
    return planet_type != PL_LIFE && !pl_is_desert(planet_type);
}
// The radius of a dome, in those of its city; and how much larger it may grow to hold the towers.
constexpr float FRBD_DOME_SIZE = 1.35f, FRBD_DOME_GROWTH = 1.2f;

enum : uint8_t { FRBD_FACES_CORNER, FRBD_FACES_EDGE, FRBD_FACES_ALL = 255 };  // the sides it is seen from
struct FRBDT_building {
    MTT_vector position;
    int32_t x_angle, y_angle, z_angle;
    SDBDT_type type;
    uint8_t facing;
};
constexpr int FRBD_MAX_BUILDINGS = 10'000;
// Those that are drawn and hit: none until the last settlement is laid out.
extern FRBDT_building* frbd_act_buildings;
extern int frbd_act_building_count;

// Shuttles along one track.
struct FRBDT_train {
    MTT_vector start;
    MTT_vector velocity;  // a tick, on the way out
    int32_t x_angle, y_angle, z_angle;
    int32_t counter;    // ticks since it last turned back
    int32_t run_ticks;  // that one run takes
    int32_t travelled;  // steps from the start
    bool backwards;
};
// Not summed up step by step: far from the origin the rounding would take it off its track.
inline MTT_vector frbd_det_train_position(const FRBDT_train& train) {
    return mt_add_vector(train.start, train.velocity, train.travelled);
}
constexpr int FRBD_MAX_TRAINS = 1'000;
extern FRBDT_train* frbd_trains;
extern int frbd_train_count;

void frbd_create_pools();   // start-up
void frbd_forget_cities();  // none is left to be seen, hit or landed at
void frbd_reposition(const MTT_vector& offset);

// ---- while a surface is loaded
// Fills the table. The planet's drawable tells where they stand, the mean area of its faces how large they
// are.
void frbd_place_settlements(const PLT_planet& planet, float face_area);
// Where the landing base of a human city stood in older saved games: its place and angles.
SDT_component frbd_det_former_landing_base(int city);
// Lays out whole settlements until 500 buildings are added, and seeds the random generator for each. True
// when all are done.
bool frbd_create_city();
