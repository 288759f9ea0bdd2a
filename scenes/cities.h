// cities.h: views and measurements of the cities and towns on the surface that scene_enter_ground (ground.h)
// has loaded.
#pragma once
#include "device/picture/d3d_lib.h"
#include "structures/cities/city.h"

// Runs the steps in which the game builds the ground around the player's ship, up to the one that completes
// all buildings. The ground isn't shown yet.
void scene_lay_out_cities();

// Returns the world position of a point in a settlement's own frame: x and y on the ground, `height` above
// it.
MTT_vector scene_det_city_point(const SDT_component& frame, float x, float y, float height);
// Holds the player's ship level and at rest at this world position, and builds the ground around it.
void scene_hover_at(const MTT_vector& point);

// Puts the player's ship at this distance from the middle of the settlement's buildings. The ship looks at
// the buildings: to the north and 25 degrees down. The sun stands `sun` degrees above the horizon, to the
// right.
void scene_view_city(const FRBDT_city& city, double distance, double sun);
// Draws the 3D scene and returns how many draw calls and triangles the settlements took.
D3DT_counts scene_count_city_draws();

struct Model_size {
    int triangles;
    double area;
};
// Returns zeros if this row of the Poly Table is free.
Model_size scene_measure_model(uint16_t row);
