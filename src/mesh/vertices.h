// vertices.h: moves, turns, scales, clamps and textures any run of vertices or faces, of a part or a working
// model. Angles are thousandths of a degree.
#pragma once
#include "mesh/sys_design.h"

struct SDT_box {
    float min_x, max_x, min_y, max_y, min_z, max_z;
};

void sd_rotate_vertices(int count, MTT_vector* vertices, int32_t x_angle, int32_t y_angle, int32_t z_angle);
void sd_translate_vertices(int count, MTT_vector* vertices, float x, float y, float z);
// Brings every coordinate into the box; faces that then lie on its surface with all corners become flat.
void sd_clamp_vertices_to_box(int count, MTT_vector* vertices, int face_count, SDT_face* faces,
                              const SDT_box& box);
// Pushes coordinates that are nearer to 0 than the half size, but not 0, out to it.
void sd_push_vertices_to_half_size(int count, MTT_vector* vertices, float half_x, float half_y, float half_z);
void sd_scale_vertices_in_box(int count, MTT_vector* vertices, const SDT_box& box, float x, float y, float z);
// Scales each axis so that its greatest distance from 0, taken as 1 at least, becomes the size.
void sd_fit_vertices_to_size(int count, MTT_vector* vertices, float x, float y, float z);
SDT_box sd_det_vertex_bounds(int count, const MTT_vector* vertices);  // the origin lies in it, too

// Deleted faces are replaced by the last ones. Outside: no corner strictly inside the box. Inside: all
// corners in it or on its surface.
void sd_delete_faces_outside_box(const MTT_vector* vertices, int32_t& face_count, SDT_face* faces,
                                 const SDT_box& box);
void sd_delete_faces_inside_box(const MTT_vector* vertices, int32_t& face_count, SDT_face* faces,
                                const SDT_box& box);

struct SDT_texel_rect {
    uint16_t left, top, right, bottom;  // right and bottom lie inside
};
struct SDT_texel_remap {
    SDT_texel_rect from, to;
};
void sd_shift_face_tex_coords(int face_count, SDT_face* faces, int u, int v);
void sd_set_face_tex_rect(int face_count, SDT_face* faces, uint16_t texture, const SDT_texel_rect& rect);
// Moves the faces that lie wholly in the first rectangle into the second.
void sd_remap_face_tex_coords(int face_count, SDT_face* faces, const SDT_texel_remap& remap);

// Bounds of a drawn model, its origin included.
SDT_box sd_det_poly_def_bounds(const INT_d3d_poly_def& poly_def, float* radius = nullptr);
// Fills the collision shape of a part from the model of that row.
void sd_init_comp_bounds(uint16_t row, SDT_comp_bounds& bounds, int32_t kind, int32_t x_angle,
                         int32_t y_angle, int32_t z_angle, float first_size, float second_size);
