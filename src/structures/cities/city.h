// city.h: the cities and towns of the planet whose surface is loaded.
//
// The folder cities/ places them on the planet, lays out their buildings, draws them and keeps ships out of
// them. Begin here. structures/buildings/ makes the building types of which they consist.
//
// Positions are in the world, unless a comment says otherwise. Angles are thousandths of a degree.
// Settlements and buildings are turned so that their own z axis points down, towards the planet's centre.
#pragma once
#include <cmath>
#include <cstdint>

#include "galaxy/star_system.h"
#include "structures/buildings/building.h"

struct FRBDT_landing_pad {
    float width;          // radius of the pad
    float height;         // height of the pad's surface above `position`
    float distance;       // distance of `position` from the planet's centre
    MTT_vector position;  // `height` below the centre of the pad's surface
    int32_t x_angle, y_angle, z_angle;
    // In an alien city: a point on the axis of the spire that carries the pad. If `port` is true, ships fly
    // around this axis. In a human city: the centre of the pad.
    MTT_vector obstacle;
    bool port;  // whether the pad belongs to an alien spire that rises up to a space station
};
constexpr int FRBD_MAX_PADS = 4;

// A city or a town. Of its components (`base`, `landing_base`, `dome` and `dome_frame`), only the position,
// the angles, the model and the radius are used.
struct FRBDT_city {
    int32_t site_face;  // the face of the planet's model on which it stands, as in PLT_city
    // The centre of the face `site_face`, relative to the planet's centre, in the planet's own frame (which
    // turns with the planet).
    MTT_vector site_centroid;
    float radius;        // radius of the levelled ground on which buildings stand
    MTT_vector up;       // direction upwards, a unit vector
    SDT_component base;  // the centre of the settlement; its radius decides whether the settlement is in view
    int32_t pad_count;   // 0 for towns
    FRBDT_landing_pad pads[FRBD_MAX_PADS];

    // Human cities only
    float base_height;  // height of the round slab under the city, which decides how high the dome lies
    SDT_component landing_base;            // the column with the landing pads
    float landing_radius, landing_height;  // cylinder that keeps ships out of the landing base
    SDT_component dome, dome_frame;        // the glass dome over the city
    float dome_radius, dome_height;
    float dome_scale;  // factor by which the models of the dome are enlarged; set when the city is laid out

    // Alien settlements only
    bool port;             // its spire reaches up to the planet's station
    int32_t spire_height;  // number of pieces, each sdbd_elevator_height high

    // Set when the settlement is laid out
    int32_t first_building, building_count;  // its buildings in frbd_act_buildings
    // Number of extra foundations, which lie below the foundations at the settlement's rim. They are the last
    // of the settlement's buildings in frbd_act_buildings.
    int32_t footing_count;
    int32_t first_train, end_train;  // its trains in frbd_trains: from first_train to end_train - 1
    float reach;                     // radius of the sphere that holds all its buildings

    // Set each time that a view is drawn
    bool visible, landing_base_visible;
    float camera_distance;
    float landing_base_size;  // radius of the landing base on the screen, in pixels
    float detail_scale;       // constant; the size on the screen times this factor decides detail_level
    int32_t detail_level;     // 0 finest to 3 coarsest
};

struct FRBDT_city_db {
    int32_t planet = -1;  // body number of the planet on which the settlements stand, -1 if none is loaded
    int32_t city_count, town_count;
    bool alien;                             // built by aliens: spires with disks in place of blocks
    bool domes;                             // human cities are under domes: see frbd_needs_domes
    FRBDT_city cities[PL_MAX_SETTLEMENTS];  // first all cities, then all towns

    int count() const { return city_count + town_count; }
};
extern FRBDT_city_db frbd_city_db;

// For human cities: towns and alien settlements have half this radius. `face_area` is the mean area of a face
// of the planet's model.
inline float frbd_det_city_radius(double face_area) {
    return float(sqrt(face_area) / 3);
}
// Human cities need a dome where there is no air to breathe.
constexpr bool frbd_needs_domes(int planet_type) {
    return planet_type != PL_LIFE && !pl_is_desert(planet_type);
}
constexpr float FRBD_DOME_SIZE = 1.35f;  // radius of a dome, compared with the radius of its city
// Greatest factor by which a dome is enlarged to hold high towers. Landing bases stand farther outside.
constexpr float FRBD_DOME_GROWTH = 1.2f;

// Which sides of a building can be seen; the buildings beside it hide its other sides. If all sides that can
// be seen face away from the camera, the building isn't drawn.
enum : uint8_t {
    FRBD_FACES_CORNER,    // only the sides towards +x and +y can be seen
    FRBD_FACES_EDGE,      // only the side towards +y can be seen
    FRBD_FACES_ALL = 255  // all sides can be seen
};
struct FRBDT_building {
    MTT_vector position;
    int32_t x_angle, y_angle, z_angle;
    SDBDT_type type;
    uint8_t facing;  // FRBD_FACES_CORNER and so on
};
constexpr int FRBD_MAX_BUILDINGS = 10'000;
// The buildings that are drawn and that ships collide with. There are none until all settlements are laid
// out.
extern FRBDT_building* frbd_act_buildings;
extern int frbd_act_building_count;

// A train, which runs back and forth between the two ends of a track.
struct FRBDT_train {
    MTT_vector start;     // one end of the track
    MTT_vector velocity;  // from the start to the other end, in world units a tick
    int32_t x_angle, y_angle, z_angle;
    int32_t counter;    // ticks since the train last left an end of the track
    int32_t run_ticks;  // how long the train takes from one end to the other
    int32_t travelled;  // distance from the start, in ticks of travel
    bool backwards;     // true while the train runs towards the start
};
// The position is always computed from the start of the track: adding up small steps would lead the train off
// its track, because of rounding errors.
inline MTT_vector frbd_det_train_position(const FRBDT_train& train) {
    return mt_add_vector(train.start, train.velocity, train.travelled);
}
constexpr int FRBD_MAX_TRAINS = 1'000;
extern FRBDT_train* frbd_trains;
extern int frbd_train_count;

void frbd_create_pools();   // called at start-up: allocates the buildings and trains
void frbd_forget_cities();  // removes all settlements with their buildings and trains
// Adds `offset` to all positions in the settlements. Call this when the floating origin has moved, the point
// near the player from which positions are measured.
void frbd_reposition(const MTT_vector& offset);

// ---- while a surface is being loaded
// Replaces all settlements by those of this planet. frbd_create_city adds their buildings later. `face_area`
// is the mean area of a face of the planet's model.
void frbd_place_settlements(const PLT_planet& planet, float face_area);
// Returns the position and angles that the landing base of a human city had in older versions of the game.
// Saved games of these versions need them.
SDT_component frbd_det_former_landing_base(int city);
// Lays out the next settlements, until at least 500 buildings have been added. Call it once a frame until it
// returns true: then all settlements are complete, and frbd_act_buildings is filled. Restarts the random
// generator for each settlement.
bool frbd_create_city();
