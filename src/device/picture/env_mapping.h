// env_mapping.h: the cube map for reflections on ships: six pictures of what surrounds a point.
//
// There is only one cube map. Without the setting op_video_options.cube_map there is none: then these
// functions do nothing, and D3D_REFLECTION has no effect.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int EM_EDGE = 512;  // width and height of each of the cube map's six faces, in pixels

void em_create_env_map();
void em_release_env_map();

// Draws the scene for a camera at `centre` with these angles and a z angle of 0. em_render_cube_map has
// already set view port and field of view.
typedef void EMT_draw_face(const MTT_vector& centre, int32_t x_angle, int32_t y_angle);
// Draws the surroundings of `centre` into the cube map: calls `draw` for each of the six faces.
void em_render_cube_map(const MTT_vector& centre, EMT_draw_face* draw);
