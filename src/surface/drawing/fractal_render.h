// fractal_render.h: the picture of the loaded surface, layer by layer.
//
// drawing/ shows the surface. Begin here; fractal_light.h gives its light to all that stands on it.
#pragma once
#include "base/maths.h"

// Of the pass under way. The viewer's altitude counts a tenth more than it is.
extern float frrn_atmos_height, frrn_view_altitude;
bool frrn_is_in_atmosphere();  // low enough for water, plants and animals

// Whether this pass draws the loaded planet as a surface. Until the relief grows it is a ball like any other.
bool frrn_shows_land();
// The planet, all that stands on it, the scene's objects, and the clouds. In a secondary view nothing moves
// on.
void frrn_render_fractal_planet(bool secondary_view);
void frrn_render_env_map();  // for reflections: no more than land and sky

void frrn_set_mesh_transform();  // the world matrix, for what lies in the mesh's frame
// The same for a model at a place that counts from the planet's centre along the world's axes.
void frrn_set_centre_transform(const MTT_vector& place, int32_t x_angle = 0, int32_t y_angle = 0,
                               int32_t z_angle = 0);
