// sphere.h: builds spheres and other closed solids around the origin, from triangles. Their texture is a map
// of the whole sphere, as of a globe.
//
// The functions that return an int return 0 on success. If the model would become too large, they log an
// error, leave it unchanged and return 1.
#pragma once
#include "mesh/sys_design.h"

constexpr int SDPG_TEXTURE_SIZE = 512;  // pixels; u follows the longitude, v the latitude

// These functions build coarse spheres, for planets, domes, eyes and other round things: from twelve
// pentagons, from an octahedron, and from a cube (only in tests). They don't set the normals of the vertices:
// call sd_det_vertex_normals when the solid is complete. With `round_caps`, the middle of each pentagon lies
// as far out as the sphere's radius.
void sdpg_create_base_sphere(SDT_work_poly& work, float radius, bool round_caps);
void sdpg_create_planet_sphere(SDT_work_poly& work, float radius);
void sdpg_create_cube_sphere(SDT_work_poly& work, float radius);
// Splits each face into four. Moves the new vertices to the distance work.radius from the origin.
int sdpg_subdivide_sphere(SDT_work_poly& work);
// Sets `middle` to the middle of an edge, moved to the distance `radius` from the origin. A radius of 0
// doesn't move it. Returns `radius` minus the distance that the middle had before it was moved.
float sdpg_det_edge_midpoint(const MTT_vector& a, const MTT_vector& b, MTT_vector& middle, float radius);

// Computes the angles of a direction, in thousandths of a degree from 0 to 359,999.
void sdpg_det_vector_angles(const MTT_vector& direction, int32_t& longitude, int32_t& latitude);
// Turns `point` about y and z, and returns the pixel of a texture that lies in its direction. The texture
// covers these ranges of longitude and latitude. `last_texel` is the texture's size less 1.
SDT_texel sdpg_det_sphere_tex_coord(int last_texel, int32_t longitude_range, int32_t latitude_range,
                                    const MTT_vector& point, int32_t turn_y, int32_t turn_z);
// Turns `point` about y and z, and returns where on a texture its direction lies: coords[0] is 0 at the left
// edge and 1 at the right edge, coords[1] is 0 at the top and 1 at the bottom. The texture covers these
// ranges of longitude and latitude.
void sdpg_det_sphere_coords(const MTT_vector& point, int32_t longitude_range, int32_t latitude_range,
                            int32_t turn_y, int32_t turn_z, float coords[2]);
// Sets the texture coordinates of one triangle. The texture is `size` pixels wide and high, and covers these
// ranges of longitude and latitude. Takes care of triangles at the poles, and of those that lie across the
// line where the left and the right edge of the map meet.
void sdpg_map_face_sphere_tex(int size, int32_t longitude_range, int32_t latitude_range, SDT_work_poly& work,
                              SDT_face& face);
// Gives a triangle three of the four corners of a square texture. face.layout says which, so that the texture
// continues on the neighbouring triangles. `a` and `d` are opposite corners of the texture, `b` and `c` the
// other two. Only tests call this.
void sdpg_set_face_tex_layout(SDT_face& face, SDT_texel a, SDT_texel b, SDT_texel c, SDT_texel d);

// Removes the half of the solid with y > 0, and makes the cut flat. ("Upper" means y > 0, although -y is up
// in most models.)
void sdpg_cut_upper_half(SDT_work_poly& work);
// First cuts openings into all faces (sd_inset_faces), then removes the half of the solid with y > 0.
int sdpg_cut_upper_half_inset(SDT_work_poly& work, float fraction, uint8_t two_sided);
// Turns each triangle into a quad by cutting off its third corner. `fraction` is the height of the quad as a
// share of the triangle's height. The quads can be seen from both sides, and are tilted a little. Only tests
// call this.
int sdpg_clip_triangles_to_quads(SDT_work_poly& work, float fraction);

// Colours an irregular patch on a solid: gives `vertex` a random colour, and then calls itself for some of
// the neighbours.
// - `marks` has a number for each vertex. Before the first call, it must be 255 where the patch begins, and 1
//   elsewhere. In the patch, these numbers are replaced by random colours below `colours`.
// - `high_start`: the patch begins with a high colour, at least colours * 3 / 4.
// - `grown` counts the coloured vertices. The patch stops growing when `grown` is above `limit`, or after 30
//   calls. `calls` counts the calls: it must be 0 before the first.
void sdpg_grow_random_band(int& grown, int limit, uint32_t vertex, bool high_start, int colours, int& calls,
                           uint8_t* marks, const SDT_work_poly& work);
