// star_system.h: the bodies of a star system, their settlements, and the state of the current system.
//
// A system is an array of SL_MAX_BODIES records: the sun, then the planets from the innermost out, then the
// moons in the order of their planets. Distances are world units, angles thousandths of a degree, times
// seconds, colours 0x00RRGGBB. Nothing here goes into a file as a whole: a saved game writes field by field.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "career/economy.h"

struct GLT_galaxy_db;
struct RNT_poly_object;

constexpr int SL_MAX_BODIES = 31;  // each has a bit in gl_explore_db, and slots in painted_slots.h
constexpr int PL_MAX_SETTLEMENTS = 20;
constexpr int PL_MAX_VOLCANOES = 50;
constexpr int PL_MAX_VERTICES = 13'000;  // of a body's model
constexpr int PL_MAX_DESCRIPTION = 5'000;
// Seeds of a system's bodies are its star's Hipparcos number plus so much for each body.
constexpr int SL_BODY_SEED_STEP = 8'192;

// Types of bodies: 0 to 2 gas giant; 3 red, 4 brown, 5 grey rock; 6 life-bearing; 7 red, 8 brown desert;
// 20 to 26 suns; 255 marks an empty record.
constexpr int PL_LIFE = 6, PL_FIRST_SUN = 20, PL_LAST_SUN = 26, PL_EMPTY = 255;
constexpr bool pl_is_gas_giant(int type) {
    return type >= 0 && type <= 2;
}
constexpr bool pl_is_rock(int type) {
    return type >= 3 && type <= 5;
}
constexpr bool pl_is_desert(int type) {
    return type == 7 || type == 8;
}
constexpr bool pl_is_sun(int type) {
    return type >= PL_FIRST_SUN && type <= PL_LAST_SUN;
}

// Who owns a system, a body or a settlement.
constexpr int SL_HUMAN = 0, SL_ALIEN = 1, SL_UNOWNED = -1;

// One city or town. Its site is chosen when the body's model is built; points are relative to the body's
// centre, before it turns.
struct PLT_city {
    uint32_t alien;       // 1 when it belongs to the aliens
    uint32_t population;  // towns have none
    char name[32];
    int32_t site_face;     // face of the body's model that it stands on
    int32_t surface_face;  // face of the loaded surface, -1 none
    MTT_vector site_centroid, site_position, site_corner;
    MTT_vector site_up, site_dir;  // unit vectors: to the centroid, to the position
    float site_outer_radius, site_ground_radius;
    float site_corner_heights[3], site_top_height, site_rise, site_height;  // terrain heights
    ECT_market market;
};

struct PLT_volcano_site {
    int32_t site_face, surface_face;  // as in PLT_city
    float corner_heights[3], lava_level;
};

// Air and fog as they are drawn. What a system file asks for stands in PLT_planet, atmos_sky_colour to
// fog_density.
struct PLT_atmosphere {
    float shell_colour[3], cloud_colour[3];  // of the shell's haze and clouds: red, green, blue, 0 to 1
    uint8_t sky_colour[3];                   // red, green, blue, as seen from the ground
    uint32_t fog_colour, night_fog_colour;
    float fog_density;  // scales the distances of the fog
};

struct PLT_planet {
    // who it is
    int32_t star_index, hip_id;  // its star: index in gl_galaxy_db and Hipparcos number
    int32_t body_id;             // its index in the array, 0 the sun, -1 in an empty record
    uint8_t type;
    char name[32];
    int32_t system_race;  // owner of the whole system, the same in all its bodies
    int32_t nebula_temp;  // on the sun: nebula template that the system file names, -1 none
    int32_t seed, seed2, gas_seed, gas_seed2;  // kept by pl_det_planet_seed and its like; -1 not yet

    // where it is
    int32_t parent;       // body that a moon circles, 0 for the others
    int32_t parent_type;  // type and radius of what it circles
    float parent_radius;
    int32_t moon_count, moon_no;  // moons that it has; which moon of its parent it is, from 1 (0: none)
    int32_t gas_giant_no;         // 0 to 5, counts the system's gas giants
    float orbit_radius;
    uint32_t orbit_angle, orbit_period;
    uint32_t spin_angle, day_length;
    MTT_vector position;
    RNT_poly_object *object, *atmos_object;  // null while there is no model

    // what it is like
    float radius, outer_radius;    // the second takes in the ring, or is a fifth larger
    float terrain_height;          // how high the ground rises, 0 for gas giants and suns
    int32_t texture_slot;          // in the texture table
    int32_t text_temp, text_seed;  // texture template of its type's list, and seed; -1 not yet chosen
    int32_t continent_count, island_count, volcano_count;
    char description[PL_MAX_DESCRIPTION];

    uint8_t ring;  // 1 when it has one
    float ring_inner, ring_outer;
    uint32_t ring_colour[3];         // primary, secondary, tertiary; 0 not yet chosen
    int32_t ring_palette;            // -1 none
    int32_t ring_row;                // its first row in the ring texture
    int32_t ring_vertex, ring_face;  // where the ring begins in its model: 0, unless that is the body's own
    uint16_t model_slot;             // Poly Table row of the ring's model, INT_NO_MODEL none

    int32_t atmos_type;      // texture slot of the shell, -1 none
    int32_t atmos_type_req;  // what the system file asks for, -1 nothing
    PLT_atmosphere atmos;
    uint32_t atmos_sky_colour, atmos_cloud_colour;  // asked for by the file, 0 nothing; so are the next three
    uint32_t sky_colour, fog_colour;
    float fog_density;

    // who lives there
    int32_t race;  // owner of its settlements
    uint32_t population;
    int32_t city_count, base_count;  // cities and, after them in the array, towns
    int32_t space_station;           // 0 never a station, 1 always, -1 as it comes out
    int32_t station_type;            // -1 none
    int32_t station_slot;            // index of the station, -1 none
    MTT_vector station_position;
    ECT_market market;

    // terrain heights and sites, written when its model is built
    float level_start[6];  // where sea bed, beach, grass, tundra, rock and snow start
    float plant_level_low, plant_level_high, animal_level_low, rock_level, snow_level;
    PLT_volcano_site volcano_sites[PL_MAX_VOLCANOES];

    // The large parts: pl_clear_planet leaves the heights alone and clears the settlements that were used.
    int32_t used_settlements;
    PLT_city cities[PL_MAX_SETTLEMENTS];
    float vertex_heights[PL_MAX_VERTICES];  // one a vertex of its model
};

struct SLT_sun {
    MTT_vector position;
    uint8_t sun_type;  // 20 to 26
    uint32_t colour;
};

struct SLT_system_levels {
    float home_distance;  // parsecs to the home star of the owner, to Sol when there is none
    int32_t navy_level, crime_level, raider_level, police_level;  // 0 to 5
};

// ---- the current system
extern PLT_planet* pl_planets;       // SL_MAX_BODIES of them
extern int pl_planet_count;          // bodies in use, the sun included
extern int sl_planet_count_nomoons;  // the sun and its planets: index of the first moon
extern SLT_sun* sl_suns;             // one
extern SLT_system_levels sl_system_levels;
extern int sl_system_race;  // its owner
extern int sl_nebula_temp;  // nebula template that its file names, -1 none
extern int sl_cur_star_id, sl_cur_hip_id;

// ---- the system shown on the galactic map or changed in the editor
extern PLT_planet* gl_planets;  // SL_MAX_BODIES of them
extern int gl_planet_count, gl_first_moon;
extern SLT_sun gl_preview_sun;

// Which system sl_generate_solar_system makes: the one that the player enters, or one that is only looked at.
enum : bool { SL_CURRENT_SYSTEM = false, SL_PREVIEW = true };

// Makes the star's system, from its system file or else at random: bodies, names and the sun. `count` becomes
// the number of bodies, `first_moon` that of the sun and its planets. Where bodies stand on their orbits
// follows from the time, in seconds; all else is the same on every visit. The owner and the nebula template
// stand in the sun's body record. A preview leaves the state of the current system alone.
void sl_generate_solar_system(int star, PLT_planet* bodies, SLT_sun& sun, int& first_moon, int& count,
                              uint32_t time, bool preview);

constexpr int SL_PARENT_SUN_TYPE = 20;       // what every planet has for the type
constexpr float SL_SUN_RADIUS = 18'100'000;  // and the radius of its sun

void sl_det_sun_type(SLT_sun& sun, const GLT_galaxy_db& star, const MTT_vector* position);
// Sets a body's orbit. `inner` is the body inside a planet's orbit, `parent` what a moon circles; the other
// is null.
void sl_det_planet_orbit(PLT_planet& body, const PLT_planet* inner, const PLT_planet* parent, uint32_t time);
