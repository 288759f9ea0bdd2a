// cities.h: the settlements of the surface that scene_enter_ground has loaded (ground.h).
#pragma once
#include "device/picture/d3d_lib.h"
#include "structures/cities/city.h"

void scene_lay_out_cities();  // steps the machine until all buildings stand; no surface is shown yet

// Of a settlement's frame, x and y across and so far up, in the world.
MTT_vector scene_det_city_point(const SDT_component& frame, float x, float y, float height);
// Holds the player still at that point, level, and builds the ground around him.
void scene_hover_at(const MTT_vector& point);

// He looks north and 25 degrees down at the middle of the settlement's buildings, from so far. The sun stands
// so many degrees high, to his right.
void scene_view_city(const FRBDT_city& city, double distance, double sun);
// Draws the 3D pass; the draws and triangles are those of the settlements in it.
D3DT_counts scene_count_city_draws();

struct Model_size {
    int triangles;
    double area;
};
Model_size scene_measure_model(uint16_t row);  // of the Poly Table
