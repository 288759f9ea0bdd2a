// planet_solid.h: the ground of rock, desert and life-bearing planets: heights, kinds of terrain, craters,
// volcanoes, and the faces that cities and towns stand on.
#pragma once
#include "galaxy/star_system.h"
#include "mesh/sys_design.h"

// What a face of a solid planet's model is.
enum PLT_terrain : uint8_t {
    PL_SEA = 1,
    PL_CLIFF = 2,  // this and PL_COAST are on no planet's model today
    PL_GRASS = 3,
    PL_TUNDRA = 4,
    PL_ROCK = 5,
    PL_SNOW = 6,
    PL_COAST = 7,
    PL_SETTLEMENT = 8,
    PL_SHORE = 16,  // plus 1, 2, 4 for the corners on a beach when the others lie in the sea
    PL_CRATER = 32,
    PL_VOLCANO = 33,
};

// How far from the centre ground with that height value lies. At 0.5, the sea's level, it is the radius.
double plsl_det_ground_radius(const PLT_planet& body, float height);
float plsl_det_terrain_height(const PLT_planet& body, double radius);  // the other way round, from 0.5 up
PLT_terrain plsl_det_face_terrain(const PLT_planet& body, const float heights[3]);  // of its corners

// Turns the sphere of the body's radius into its ground, and paints its texture.
void plsl_create_solid_planet(PLT_planet& body, SDT_work_poly& mesh);
