// sphere.h: closed solids around the origin, split finer and wrapped with one picture of the whole globe.
//
// All faces are triangles. What would outgrow the working model is refused: an entry, 1, and the model as it
// was.
#pragma once
#include "mesh/sys_design.h"

constexpr int SDPG_TEXTURE_SIZE = 512;  // texels across and down; u follows the longitude, v the latitude

// Twelve pentagonal caps (60 faces), an octahedron split once (32), or a cube split once (48). Round caps
// make the first rounder.
void sdpg_create_base_sphere(SDT_work_poly& work, float radius, bool round_caps);
void sdpg_create_planet_sphere(SDT_work_poly& work, float radius);
void sdpg_create_cube_sphere(SDT_work_poly& work, float radius);
int sdpg_subdivide_sphere(SDT_work_poly& work);  // splits each face into four
// The middle of an edge, pushed out to the radius unless that is 0. Returns the radius less how far out it
// lay.
float sdpg_det_edge_midpoint(const MTT_vector& a, const MTT_vector& b, MTT_vector& middle, float radius);

// Thousandths of a degree, 0 to 359,999.
void sdpg_det_vector_angles(const MTT_vector& direction, int32_t& longitude, int32_t& latitude);
// Where a direction lies on a picture that spans those angles; last_texel is its size less 1. The turns
// move the picture's start.
SDT_texel sdpg_det_sphere_tex_coord(int last_texel, int32_t longitude_range, int32_t latitude_range,
                                    const MTT_vector& point, int32_t turn_y, int32_t turn_z);
// The same without rounding: 0 to 1 across and down within the picture.
void sdpg_det_sphere_coords(const MTT_vector& point, int32_t longitude_range, int32_t latitude_range,
                            int32_t turn_y, int32_t turn_z, float coords[2]);
// Textures one face, across the seam and at the poles too.
void sdpg_map_face_sphere_tex(int size, int32_t longitude_range, int32_t latitude_range, SDT_work_poly& work,
                              SDT_face& face);
// Gives a triangle three of a square picture's corners, by its layout: neighbours join.
void sdpg_set_face_tex_layout(SDT_face& face, SDT_texel a, SDT_texel b, SDT_texel c, SDT_texel d);

// Keeps the lower half (y > 0 goes, the cut is flat at y = 0); the second insets the faces first.
void sdpg_cut_upper_half(SDT_work_poly& work);
int sdpg_cut_upper_half_inset(SDT_work_poly& work, float fraction, uint8_t two_sided);
// Leaves of each triangle a two-sided strip along its first edge, that share of the way to its third corner.
// The old vertices move outwards.
int sdpg_clip_triangles_to_quads(SDT_work_poly& work, float fraction);

// Spreads a band value from a vertex to random neighbours, at most 30 at a time. Marks: one for each vertex;
// 255 isn't grown yet, 1 is lifted into the upper half of the levels, others are final. Both counts are the
// caller's; it clears the calls before each growth.
void sdpg_grow_random_band(int& grown, int limit, uint32_t vertex, bool first, int levels, int& calls,
                           uint8_t* marks, const SDT_work_poly& work);
