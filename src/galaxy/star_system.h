// star_system.h: the bodies of a star system with their settlements, and the state of the current system.
//
// A system is an array of SL_MAX_BODIES records. Record 0 is the sun. After it come the planets, from the
// innermost outwards, and then the moons, in the order of their planets. Unless a comment says otherwise,
// distances are world units, angles thousandths of a degree, times seconds, and colours 0x00RRGGBB. In names,
// `temp` means a texture template: bodies have no temperature.
//
// You can change these records freely: saved games don't contain them as a whole, but field by field.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "career/economy.h"

struct GLT_galaxy_db;
struct RNT_poly_object;

constexpr int SL_MAX_BODIES = 31;  // more would need more bits in gl_explore_db and more texture slots
constexpr int PL_MAX_SETTLEMENTS = 20;
constexpr int PL_MAX_VOLCANOES = 50;
constexpr int PL_MAX_VERTICES = 13'000;  // vertices in the model of a body
constexpr int PL_MAX_DESCRIPTION = 5'000;
// The random seed of a system's body n is the star's Hipparcos number + n * SL_BODY_SEED_STEP.
constexpr int SL_BODY_SEED_STEP = 8'192;

// Types of bodies. 0 to 2 are gas giants, which differ in their colours. 20 to 26 are suns.
constexpr int PL_RED_ROCK = 3, PL_BROWN_ROCK = 4, PL_GREY_ROCK = 5, PL_LIFE = 6, PL_RED_DESERT = 7,
              PL_BROWN_DESERT = 8;
constexpr int PL_LAST_PLANET = 8;  // the highest type that a planet or moon can have
constexpr int PL_FIRST_SUN = 20, PL_LAST_SUN = 26;
constexpr int PL_EMPTY = 255;  // type of an unused record
constexpr bool pl_is_gas_giant(int type) {
    return type >= 0 && type <= 2;
}
constexpr bool pl_is_rock(int type) {
    return type >= PL_RED_ROCK && type <= PL_GREY_ROCK;
}
constexpr bool pl_is_desert(int type) {
    return type == PL_RED_DESERT || type == PL_BROWN_DESERT;
}
constexpr bool pl_is_sun(int type) {
    return type >= PL_FIRST_SUN && type <= PL_LAST_SUN;
}

// Races that can own a system, a body or a settlement.
constexpr int SL_HUMAN = 0, SL_ALIEN = 1, SL_UNOWNED = -1;

// In these records, the terrain height 0.5 is the level of the sea, and the highest mountains usually reach a
// little more than 1. plsl_det_ground_radius converts terrain heights into distances from the body's centre.

// A city or a town. It stands on one triangle of the body's model, its site, which is chosen when that model
// is built. Points are relative to the centre of the body, as if the body had never turned (spin_angle is 0).
struct PLT_city {
    uint32_t alien;       // 1 if the settlement belongs to the aliens, otherwise 0
    uint32_t population;  // always 0 in towns
    char name[32];
    int32_t site_face;             // the site: the face of the body's model on which the settlement stands
    int32_t surface_face;          // the same face in the loaded ground, -1 if it lies beyond the horizon
    MTT_vector site_centroid;      // middle of the site; the buildings of a city stand around it
    MTT_vector site_position;      // where ships land; a town also stands here
    MTT_vector site_corner;        // position of the first corner of site_face
    MTT_vector site_up, site_dir;  // unit vectors from the body's centre to site_centroid and site_position
    float site_outer_radius;       // distance of ships from the body's centre when they begin to land
    float site_ground_radius;      // distance from the body's centre to 400 above the ground
    // Terrain heights: the site's three corners; the highest corner; how far the ground is raised above the
    // highest corner; the levelled ground under the buildings.
    float site_corner_heights[3], site_top_height, site_rise, site_height;
    ECT_market market;
};

struct PLT_volcano_site {
    int32_t site_face, surface_face;      // where the volcano stands: see PLT_city
    float corner_heights[3], lava_level;  // terrain heights
};

// Air and fog of a body, as they are drawn.
struct PLT_atmosphere {
    float shell_colour[3], cloud_colour[3];  // haze and clouds seen from space: red, green, blue, from 0 to 1
    uint8_t sky_colour[3];                   // sky seen from the ground: red, green, blue
    uint32_t fog_colour, night_fog_colour;
    float visibility;  // how far one sees through the fog, as a factor: 1 in clear air
};

struct PLT_planet {
    // ---- identity
    int32_t star_index, hip_id;  // index of the body's star in gl_galaxy_db, and its Hipparcos number
    int32_t body_id;             // the index of this record in its system, -1 if the record is unused
    uint8_t type;                // type of body, such as PL_LIFE
    char name[32];
    int32_t system_race;  // owner of the whole system: the same in all its bodies
    int32_t nebula_temp;  // only for the sun: the nebula's texture template, -1 if the file names none
    // Random seeds from which the body is built, -1 until the functions of planets/planet.h compute them.
    int32_t seed, seed2, gas_seed, gas_seed2;

    // ---- place in the system
    int32_t parent;       // body number of the planet that a moon circles, 0 for planets
    int32_t parent_type;  // type and radius of the sun or planet that this body circles
    float parent_radius;
    int32_t moon_count;
    int32_t moon_no;       // which of its planet's moons this body is, from 1; 0 for a planet
    int32_t gas_giant_no;  // which of the system's gas giants this body is, from 0 to 5
    float orbit_radius;
    uint32_t orbit_angle, orbit_period;  // where the body stands on its orbit; duration of one orbit
    uint32_t spin_angle, day_length;     // how far the body has turned; duration of one turn
    MTT_vector position;  // relative to the sun; object->position is relative to the floating origin
    RNT_poly_object *object, *atmos_object;  // drawables of the body and its air, null if there is none now

    // ---- shape and texture
    float radius;
    float outer_radius;    // radius with the ring; without a ring 1.2 times the radius, to leave a margin
    float terrain_height;  // how far the terrain height 1 is above the sea; 0 for gas giants and suns
    int32_t texture_slot;
    int32_t text_temp, text_seed;  // texture template and random seed of the texture; -1: not chosen yet
    int32_t continent_count, island_count, volcano_count;
    char description[PL_MAX_DESCRIPTION];

    uint8_t ring;                    // 1 if the body has a ring, otherwise 0
    float ring_inner, ring_outer;    // radii of the ring's edges
    uint32_t ring_colour[3];         // primary, secondary and tertiary colour, 0 if not chosen yet
    int32_t ring_palette;            // palette for colours that the system file doesn't name, -1 for none
    int32_t ring_row;                // all rings share one texture: the first row of pixels of this ring
    int32_t ring_vertex, ring_face;  // first vertex and face of the ring in its model
    uint16_t model_slot;  // the ring's model: row in the table of all models, INT_NO_MODEL for none

    int32_t atmos_type;      // texture slot of the air as seen from space, -1 for none
    int32_t atmos_type_req;  // atmos_type as the system file asks for it, -1 if it doesn't
    PLT_atmosphere atmos;
    // Colours and fog from the star system's file; 0: the game chooses. The drawn colours are in `atmos`.
    uint32_t atmos_sky_colour, atmos_cloud_colour;  // haze and clouds seen from space
    uint32_t sky_colour, fog_colour;                // seen from the ground
    float fog_density;  // becomes atmos.visibility, so a greater value means thinner fog

    // ---- inhabitants
    int32_t race;  // owner of the body's settlements
    uint32_t population;
    int32_t city_count, base_count;  // numbers of cities and of towns
    int32_t space_station;           // whether the body has a station: 1 always, 0 never, -1 the game decides
    int32_t station_type;            // type of the body's station, -1 if there is none
    int32_t station_slot;            // index of the station in hwst_stations, -1 if there is none
    MTT_vector station_position;
    ECT_market market;

    // ---- terrain heights and sites, set when the body's model is built
    float level_start[6];  // where sea bed, beach, grass, tundra, rock and snow begin
    // Plants grow from plant_level_low to plant_level_high. Animals that can't fly live from animal_level_low
    // to rock_level.
    float plant_level_low, plant_level_high, animal_level_low, rock_level, snow_level;
    PLT_volcano_site volcano_sites[PL_MAX_VOLCANOES];

    // ---- large arrays. To save time, pl_clear_planet clears only the settlements in use, and leaves old
    // heights in vertex_heights.
    int32_t used_settlements;               // all records of `cities` from this index on are empty
    PLT_city cities[PL_MAX_SETTLEMENTS];    // first the cities, then the towns
    float vertex_heights[PL_MAX_VERTICES];  // terrain height of each vertex of the body's model
};

struct SLT_sun {
    MTT_vector position;
    uint8_t sun_type;  // PL_FIRST_SUN to PL_LAST_SUN
    uint32_t colour;
};

struct SLT_system_levels {
    float home_distance;  // parsecs to the home star of the system's owner, or to Sol if nobody owns it
    int32_t navy_level, crime_level, raider_level, police_level;  // from 0 (none) to 5
};

// ---- the current system
extern PLT_planet* pl_planets;       // array of SL_MAX_BODIES bodies
extern int pl_planet_count;          // number of bodies, with the sun and all moons
extern int sl_planet_count_nomoons;  // number of bodies without the moons, and so the index of the first moon
extern SLT_sun* sl_suns;             // the sun (there is only one)
extern SLT_system_levels sl_system_levels;
extern int sl_system_race;                 // owner of the system
extern int sl_nebula_temp;                 // texture template of the nebula, -1 if the system file names none
extern int sl_cur_star_id, sl_cur_hip_id;  // the system's star: index in gl_galaxy_db, and Hipparcos number

// ---- the system that the galactic map or the system editor shows (see galaxy_edit.h)
extern PLT_planet* gl_planets;  // array of SL_MAX_BODIES bodies
extern int gl_planet_count, gl_first_moon;
extern SLT_sun gl_preview_sun;

// Which system sl_generate_solar_system makes: the system that the player enters, or a preview for maps and
// contracts.
enum : bool { SL_CURRENT_SYSTEM = false, SL_PREVIEW = true };

// Makes a star's system from its system file, or at random if it has none. Fills `bodies` and `sun`, and sets
// `count` to the number of bodies and `first_moon` to the index of the first moon. A system is the same on
// every visit: only the positions of the bodies depend on `time`, in seconds. A preview leaves the current
// system alone.
void sl_generate_solar_system(int star, PLT_planet* bodies, SLT_sun& sun, int& first_moon, int& count,
                              uint32_t time, bool preview);

// The records of all planets have these values in parent_type and parent_radius, whatever the type of the
// real sun. All suns have this radius.
constexpr int SL_PARENT_SUN_TYPE = 20;
constexpr float SL_SUN_RADIUS = 18'100'000;

// Sets the type and colour of a star's sun. Also sets the sun's position, unless `position` is null.
void sl_det_sun_type(SLT_sun& sun, const GLT_galaxy_db& star, const MTT_vector* position);
// Chooses the radius and period of a body's orbit, and computes where on it the body stands. For a planet,
// `inner` is the next planet inwards (or the sun), `parent` is null, and body.orbit_radius must be the radius
// of the orbit of `inner` before the call. For a moon, `parent` is its planet and `inner` is null.
void sl_det_planet_orbit(PLT_planet& body, const PLT_planet* inner, const PLT_planet* parent, uint32_t time);
