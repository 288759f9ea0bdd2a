// vertices.h: moves, turns, scales and textures vertices and faces. The functions work on the arrays of a
// part (SDT_poly_def) or of a working model (SDT_work_poly).
//
// Angles are thousandths of a degree.
#pragma once
#include "mesh/sys_design.h"

struct SDT_box {
    float min_x, max_x, min_y, max_y, min_z, max_z;
};

void sd_rotate_vertices(int count, MTT_vector* vertices, int32_t x_angle, int32_t y_angle, int32_t z_angle);
void sd_translate_vertices(int count, MTT_vector* vertices, float x, float y, float z);
// Moves vertices that lie outside the box to its surface. Sets `flat` in the faces whose corners then all lie
// on the surface.
void sd_clamp_vertices_to_box(int count, MTT_vector* vertices, int face_count, SDT_face* faces,
                              const SDT_box& box);
// Moves vertices outwards until x, y and z are at least half_x, half_y and half_z away from 0. Coordinates
// that are exactly 0 stay 0.
void sd_push_vertices_to_half_size(int count, MTT_vector* vertices, float half_x, float half_y, float half_z);
// Multiplies the coordinates of the vertices in the box by x, y and z.
void sd_scale_vertices_in_box(int count, MTT_vector* vertices, const SDT_box& box, float x, float y, float z);
// Scales the vertices so that the greatest |x|, |y| and |z| become these sizes. A model that reaches less
// than 1 along an axis is scaled as if it reached 1.
void sd_fit_vertices_to_size(int count, MTT_vector* vertices, float x, float y, float z);
// Returns the box around the vertices and the origin.
SDT_box sd_det_vertex_bounds(int count, const MTT_vector* vertices);

// Deletes all faces that have no corner inside the box. Corners on the box's surface count as outside.
// Changes the order of the remaining faces.
void sd_delete_faces_outside_box(const MTT_vector* vertices, int32_t& face_count, SDT_face* faces,
                                 const SDT_box& box);
// Deletes all faces whose corners are all inside the box. Corners on the box's surface count as inside.
// Changes the order of the remaining faces.
void sd_delete_faces_inside_box(const MTT_vector* vertices, int32_t& face_count, SDT_face* faces,
                                const SDT_box& box);

struct SDT_texel_rect {
    uint16_t left, top, right, bottom;  // in pixels; right and bottom belong to the rectangle
};
struct SDT_texel_remap {
    SDT_texel_rect from, to;
};
void sd_shift_face_tex_coords(int face_count, SDT_face* faces, int u, int v);
void sd_set_face_tex_rect(int face_count, SDT_face* faces, uint16_t texture, const SDT_texel_rect& rect);
// Faces whose texture coordinates lie in remap.from get the corresponding coordinates in remap.to.
void sd_remap_face_tex_coords(int face_count, SDT_face* faces, const SDT_texel_remap& remap);

// Returns the smallest box that contains a finished model and the origin. Stores the greatest distance of a
// vertex from the origin in `radius`, unless it is null.
SDT_box sd_det_poly_def_bounds(const INT_d3d_poly_def& poly_def, float* radius = nullptr);
// Sets the collision shape of a component. Its box and radius are those of the model in this row of the Poly
// Table.
void sd_init_comp_bounds(uint16_t row, SDT_comp_bounds& bounds, int32_t kind, int32_t x_angle,
                         int32_t y_angle, int32_t z_angle, float first_size, float second_size);
