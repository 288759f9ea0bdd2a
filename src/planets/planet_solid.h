// planet_solid.h: builds the ground of rock planets, deserts and planets with life: heights, types of
// terrain, craters, volcanoes, and the faces on which cities and towns stand.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// The terrain of a face in the model of a solid planet (SDT_face::kind).
enum PLT_terrain : uint8_t {
    PL_SEA = 1,    // on rock planets, low ground without water
    PL_CLIFF = 2,  // a steep coast; only older/ground_levels.h makes such faces
    PL_GRASS = 3,
    PL_TUNDRA = 4,
    PL_ROCK = 5,
    PL_SNOW = 6,
    PL_COAST = 7,  // between land and sea; only older/ground_levels.h makes such faces
    PL_SETTLEMENT = 8,
    // A face at the edge of the sea. If all its corners lie in the sea or on a beach, the value also tells
    // which corners lie on a beach: 1 is added for the first corner, 2 for the second, 4 for the third.
    PL_SHORE = 16,
    PL_CRATER = 32,
    PL_VOLCANO = 33,
};

// Converts a terrain height into a distance from the body's centre. Terrain heights have no unit: 0.5 is the
// level of the sea, which becomes the body's radius, and 1 is a high mountain.
double plsl_det_ground_radius(const PLT_planet& body, float height);
// Converts a distance from the body's centre into a terrain height. Returns 0.5 for everything below sea
// level.
float plsl_det_terrain_height(const PLT_planet& body, double radius);
// `heights` has the terrain heights of the three corners of a face.
PLT_terrain plsl_det_face_terrain(const PLT_planet& body, const float heights[3]);

// Turns a sphere into the model of a solid planet: paints the planet's texture, raises the ground, and
// chooses the sites of cities, towns and volcanoes. The sphere must have the body's radius.
void plsl_create_solid_planet(PLT_planet& body, SDT_work_poly& mesh);
