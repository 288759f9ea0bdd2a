// fractal_render.h: draws the loaded surface, with everything on it and above it.
//
// This is the main file of the folder drawing/. fractal_light.h sets the light for everything on the surface.
#pragma once
#include "base/maths.h"

// Heights of the top of the air and of the camera above sea level, which frrn_is_in_atmosphere compares. The
// camera's is 10 % too great, so that it counts as above the air a little early.
extern float frrn_atmos_height, frrn_view_altitude;
// Returns whether the camera is low enough for water, plants and animals to be drawn.
bool frrn_is_in_atmosphere();

// Returns whether the loaded planet is drawn with its mountains. From far away it is drawn as a smooth
// sphere, like all other planets.
bool frrn_shows_land();
// Draws the planet, everything that stands on it, the other objects of the scene, and the clouds.
// `secondary_view` is true for additional views in the same frame: waves and lightning don't move on in them.
void frrn_render_fractal_planet(bool secondary_view);
void frrn_render_env_map();  // draws less, for reflections: land, sky and the landing bases of cities

void frrn_set_mesh_transform();  // sets the world matrix for positions in the mesh of the ground
// Sets the world matrix for a model with these angles. Its position is relative to the planet's centre, along
// the world's axes.
void frrn_set_centre_transform(const MTT_vector& position, int32_t x_angle = 0, int32_t y_angle = 0,
                               int32_t z_angle = 0);
