#include "mesh/vertices.h"

#include <algorithm>
#include <cmath>

void sd_rotate_vertices(int count, MTT_vector* vertices, int32_t x_angle, int32_t y_angle, int32_t z_angle) {
    for (int i = 0; i < count; ++i) mt_rotate_point(vertices[i], x_angle, y_angle, z_angle);
}

void sd_translate_vertices(int count, MTT_vector* vertices, float x, float y, float z) {
    for (int i = 0; i < count; ++i) {
        vertices[i].x += x;
        vertices[i].y += y;
        vertices[i].z += z;
    }
}

static bool is_outside_or_on_surface(const MTT_vector& v, const SDT_box& box) {
    return v.x <= box.min_x || v.x >= box.max_x || v.y <= box.min_y || v.y >= box.max_y || v.z <= box.min_z ||
           v.z >= box.max_z;
}

static bool is_inside_or_on_surface(const MTT_vector& v, const SDT_box& box) {
    return v.x >= box.min_x && v.x <= box.max_x && v.y >= box.min_y && v.y <= box.max_y && v.z >= box.min_z &&
           v.z <= box.max_z;
}

void sd_clamp_vertices_to_box(int count, MTT_vector* vertices, int face_count, SDT_face* faces,
                              const SDT_box& box) {
    for (int i = 0; i < count; ++i) {
        MTT_vector& v = vertices[i];
        v.x = std::min(std::max(v.x, box.min_x), box.max_x);
        v.y = std::min(std::max(v.y, box.min_y), box.max_y);
        v.z = std::min(std::max(v.z, box.min_z), box.max_z);
    }
    for (int i = 0; i < face_count; ++i) {
        const uint32_t* corners = faces[i].corners;
        const bool on_surface = std::all_of(corners, corners + faces[i].vertex_count, [&](uint32_t corner) {
            return is_outside_or_on_surface(vertices[corner], box);
        });
        if (on_surface) faces[i].flat = 1;
    }
}

static void push_out(float& coordinate, float half) {
    if (coordinate > 0 && coordinate < half) coordinate = half;
    if (coordinate < 0 && coordinate > -half) coordinate = -half;
}

void sd_push_vertices_to_half_size(int count, MTT_vector* vertices, float half_x, float half_y,
                                   float half_z) {
    for (int i = 0; i < count; ++i) {
        push_out(vertices[i].x, half_x);
        push_out(vertices[i].y, half_y);
        push_out(vertices[i].z, half_z);
    }
}

void sd_scale_vertices_in_box(int count, MTT_vector* vertices, const SDT_box& box, float x, float y,
                              float z) {
    for (int i = 0; i < count; ++i) {
        MTT_vector& v = vertices[i];
        if (is_inside_or_on_surface(v, box)) v = {v.x * x, v.y * y, v.z * z};
    }
}

void sd_fit_vertices_to_size(int count, MTT_vector* vertices, float x, float y, float z) {
    // Begin with 1, so that nothing is divided by 0.
    double greatest_x = 1, greatest_y = 1, greatest_z = 1;
    for (int i = 0; i < count; ++i) {
        greatest_x = std::max(greatest_x, fabs(vertices[i].x));
        greatest_y = std::max(greatest_y, fabs(vertices[i].y));
        greatest_z = std::max(greatest_z, fabs(vertices[i].z));
    }
    for (int i = 0; i < count; ++i) {
        MTT_vector& v = vertices[i];
        v = {float(double(v.x) * x / greatest_x), float(double(v.y) * y / greatest_y),
             float(double(v.z) * z / greatest_z)};
    }
}

static void widen(SDT_box& box, float x, float y, float z) {
    box = {std::min(box.min_x, x), std::max(box.max_x, x), std::min(box.min_y, y),
           std::max(box.max_y, y), std::min(box.min_z, z), std::max(box.max_z, z)};
}

SDT_box sd_det_vertex_bounds(int count, const MTT_vector* vertices) {
    SDT_box box = {};
    for (int i = 0; i < count; ++i) widen(box, vertices[i].x, vertices[i].y, vertices[i].z);
    return box;
}

// ---- faces

template <typename Function>
static void delete_faces(int32_t& face_count, SDT_face* faces, Function must_go) {
    for (int i = 0; i < face_count;) {
        if (must_go(faces[i]))
            faces[i] = faces[--face_count];
        else
            ++i;
    }
}

void sd_delete_faces_outside_box(const MTT_vector* vertices, int32_t& face_count, SDT_face* faces,
                                 const SDT_box& box) {
    delete_faces(face_count, faces, [&](const SDT_face& face) {
        for (int k = 0; k < face.vertex_count; ++k)
            if (!is_outside_or_on_surface(vertices[face.corners[k]], box)) return false;
        return true;
    });
}

void sd_delete_faces_inside_box(const MTT_vector* vertices, int32_t& face_count, SDT_face* faces,
                                const SDT_box& box) {
    delete_faces(face_count, faces, [&](const SDT_face& face) {
        for (int k = 0; k < face.vertex_count; ++k)
            if (!is_inside_or_on_surface(vertices[face.corners[k]], box)) return false;
        return true;
    });
}

void sd_shift_face_tex_coords(int face_count, SDT_face* faces, int u, int v) {
    for (int i = 0; i < face_count; ++i)
        for (SDT_texel& t : faces[i].texels) t = {uint16_t(t.u + u), uint16_t(t.v + v)};
}

void sd_set_face_tex_rect(int face_count, SDT_face* faces, uint16_t texture, const SDT_texel_rect& r) {
    for (int i = 0; i < face_count; ++i) {
        faces[i].texture_a = faces[i].texture_b = texture;
        const SDT_texel corners[4] = {
            {r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}};
        std::copy_n(corners, 4, faces[i].texels);
    }
}

// The coordinate of a triangle's unused fourth corner can lie outside the range `from`. The numbers are
// unsigned, so they may then overflow without harm.
static uint16_t remap(uint32_t at, uint32_t from, uint32_t from_end, uint32_t to, uint32_t to_end) {
    if (from == from_end) return uint16_t(to);
    return uint16_t((at - from) * (to_end - to) / (from_end - from) + to);
}

static bool shows_only(const SDT_face& face, const SDT_texel_rect& part) {
    return std::all_of(face.texels, face.texels + face.vertex_count, [&part](const SDT_texel& t) {
        return t.u >= part.left && t.u <= part.right && t.v >= part.top && t.v <= part.bottom;
    });
}

void sd_remap_face_tex_coords(int face_count, SDT_face* faces, const SDT_texel_remap& r) {
    for (int i = 0; i < face_count; ++i) {
        if (!shows_only(faces[i], r.from)) continue;
        for (SDT_texel& t : faces[i].texels)
            t = {remap(t.u, r.from.left, r.from.right, r.to.left, r.to.right),
                 remap(t.v, r.from.top, r.from.bottom, r.to.top, r.to.bottom)};
    }
}

// ---- finished models

SDT_box sd_det_poly_def_bounds(const INT_d3d_poly_def& poly_def, float* radius) {
    SDT_box box = {};     // at first only the origin
    double greatest = 0;  // squared
    for (int i = 0; i < poly_def.vertex_count; ++i) {
        const D3DT_vertex& v = poly_def.vertices[i];
        widen(box, v.x, v.y, v.z);
        greatest = std::max(greatest, double(v.x) * v.x + double(v.y) * v.y + double(v.z) * v.z);
    }
    if (radius) *radius = float(sqrt(greatest));
    return box;
}

void sd_init_comp_bounds(uint16_t row, SDT_comp_bounds& bounds, int32_t kind, int32_t x_angle,
                         int32_t y_angle, int32_t z_angle, float first_size, float second_size) {
    bounds = {kind, x_angle, y_angle, z_angle, {}, {}, 0, first_size, second_size};
    const INT_d3d_poly_def* poly_def = sp_find_model(row);
    if (!poly_def) return;
    const SDT_box box = sd_det_poly_def_bounds(*poly_def, &bounds.radius);
    bounds.low = {box.min_x, box.min_y, box.min_z};
    bounds.high = {box.max_x, box.max_y, box.max_z};
}
