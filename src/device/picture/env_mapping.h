// env_mapping.h: the surroundings of a point as six pictures around it, for reflections on ships.
//
// There is only one such cube map, and only with the player's cube-map setting. Without it the functions do
// nothing, and D3D_REFLECTION has no effect.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int EM_EDGE = 512;  // of each face, pixels

void em_create_env_map();
void em_release_env_map();

// Draws what the camera at the centre sees with these angles, z being 0. View port and half fields of view
// are set for it; the rest is the function's to set.
typedef void EMT_draw_face(const MTT_vector& centre, int32_t x_angle, int32_t y_angle);
void em_render_cube_map(const MTT_vector& centre, EMT_draw_face* draw);
