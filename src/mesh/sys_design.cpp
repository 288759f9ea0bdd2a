#include "mesh/sys_design.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"

SDT_work_poly sd_work_poly;
SDT_poly_def sd_part_poly_def;

void sd_init_component(SDT_component& component, int32_t type, int32_t value, int32_t& out,
                       const MTT_vector& position, float radius) {
    out = value;
    component.position = position;
    component.radius = radius;
    component.type = type;
    component.x_angle = component.y_angle = component.z_angle = component.joint = 0;
    component.pass = 0;
}

void sd_empty_work_poly(SDT_work_poly& work, const char* name) {
    ut_copy_text(work.name, sizeof work.name, name);
    work.vertex_count = work.face_count = work.sphere_count = work.size_count = 0;
    work.radius = 0;
}

void sd_det_face_normal(const MTT_vector* vertices, SDT_face& face) {
    const int last = face.vertex_count == 4 ? 3 : 2;
    mt_det_triangle_normal(vertices[face.corners[0]], vertices[face.corners[1]], vertices[face.corners[last]],
                           face.normal);
}

void sd_det_vertex_normals(SDT_work_poly& work) {
    std::fill_n(work.normals, work.vertex_count, MTT_vector{});
    for (int i = 0; i < work.face_count; ++i) {
        const SDT_face& face = work.faces[i];
        for (int k = 0; k < face.vertex_count; ++k) {
            MTT_vector& normal = work.normals[face.corners[k]];
            normal = normal + face.normal;
        }
    }
    for (int i = 0; i < work.vertex_count; ++i) {
        const double length = sqrt(mt_dot_product(work.normals[i], work.normals[i]));
        if (length > 0) mt_divide_vector(work.normals[i], length);
    }
}

int32_t sd_count_indices(const SDT_work_poly& work) {
    int32_t count = 0;
    for (int i = 0; i < work.face_count; ++i)
        count += (work.faces[i].vertex_count == 4 ? 6 : 3) * (work.faces[i].two_sided ? 2 : 1);
    return count;
}

float sd_det_radius(int count, const MTT_vector* vertices) {
    double greatest = 0;  // squared
    for (int i = 0; i < count; ++i) greatest = std::max(greatest, mt_dot_product(vertices[i], vertices[i]));
    return float(sqrt(greatest));
}

// `first_vertex` is where the part's vertices begin in the model that gets these faces.
static void append_faces(const SDT_poly_def& part, int32_t first_vertex, SDT_face* to) {
    for (int i = 0; i < part.face_count; ++i) {
        to[i] = part.faces[i];
        for (uint32_t& corner : to[i].corners) corner += uint32_t(first_vertex);
        to[i].texture_a = to[i].texture_b = part.texture;
    }
}

int sd_add_poly_def_to_work_poly(const SDT_poly_def& part, SDT_work_poly& work) {
    if (work.vertex_count + part.vertex_count > SD_MAX_WORK_VERTICES ||
        work.face_count + part.face_count > SD_MAX_WORK_FACES) {
        UT_ERROR("No room for a part of %d vertices and %d faces in %s (%d, %d)", part.vertex_count,
                 part.face_count, work.name, work.vertex_count, work.face_count);
        return 1;
    }
    std::copy_n(part.vertices, part.vertex_count, work.vertices + work.vertex_count);
    append_faces(part, work.vertex_count, work.faces + work.face_count);
    work.type = uint8_t(part.type);
    work.vertex_count += part.vertex_count;
    work.face_count += part.face_count;
    work.sphere_count = 0;  // the old bounding spheres don't cover the part
    work.texture = part.texture;

    for (int i = 0; i < work.face_count; ++i) {
        SDT_face& face = work.faces[i];
        if (face.flat)  // a flat face must not influence the shading of its vertices
            face.normal = {};
        else
            sd_det_face_normal(work.vertices, face);
    }
    work.size_count = sd_count_indices(work);
    work.radius = sd_det_radius(work.vertex_count, work.vertices);
    sd_det_vertex_normals(work);
    return 0;
}

void sd_merge_poly_defs(SDT_poly_def& to, const SDT_poly_def& from) {
    if (to.vertex_count + from.vertex_count >= SD_MAX_PART || to.face_count + from.face_count >= SD_MAX_PART)
        return;
    std::copy_n(from.vertices, from.vertex_count, to.vertices + to.vertex_count);
    append_faces(from, to.vertex_count, to.faces + to.face_count);
    to.vertex_count += from.vertex_count;
    to.face_count += from.face_count;
    to.radius = sd_det_radius(to.vertex_count, to.vertices);
}
