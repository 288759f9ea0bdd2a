#include "structures/earthwork_mesh.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "device/picture/bmp_list.h"
#include "mesh/vertices.h"
#include "structures/buildings/building.h"
#include "surface/fractal.h"
#include "surface/fractal_subdivide.h"

// The mesh of the mound or lawn that is being made, and tables for splitting its triangles. The planet's
// surface has tables of its own, which mustn't change.
static FRT_fractal_poly* mesh;
static FRT_fractal_db* db;

FRT_fractal_poly& sdbd_begin_earthwork(const SDT_poly_def& part, uint8_t face_type) {
    if (!mesh) {
        mesh = in_malloc_array<FRT_fractal_poly>(1, "Earthwork Poly");
        db = in_malloc_array<FRT_fractal_db>(1, "Earthwork DB");
    }
    mesh->vertex_count = part.vertex_count;
    mesh->face_count = part.face_count;
    std::copy_n(part.vertices, part.vertex_count, mesh->positions);
    for (int i = 0; i < part.face_count; ++i) {
        FRT_face& face = mesh->faces[i];
        face = {};
        face.type = face_type;
        face.path = uint16_t(i);  // nothing reads the paths of mounds and lawns
        std::copy_n(part.faces[i].corners, 3, face.vertices);
    }
    return *mesh;
}

static void split_triangles(int passes, float roughness) {
    constexpr int TILE = 256;  // each triangle shows this many texels of the grass texture along its edge
    // In spite of its name, frtssm_cull_fractal_poly_faces splits triangles. It computes the bumps from a
    // random seed for each vertex, and halves their height with each level. It also numbers the triangles
    // (`lineage`), but nothing reads these numbers here.
    for (int i = 0; i < mesh->face_count; ++i) db->lineage[i] = fr_det_base_lineage(i);
    std::fill_n(db->seed, mesh->vertex_count, 0);
    frts_clear_midpoints(*db);
    for (int pass = 0; pass < passes; ++pass)
        frtssm_cull_fractal_poly_faces(*mesh, *db, FR_BASE_LEVEL + pass, roughness, TILE);
}

static SDT_face make_grass_face(const FRT_face& triangle) {
    SDT_face face = {};
    face.vertex_count = 3;
    face.kind = triangle.type;
    face.texture_a = face.texture_b = BM_GRASS_SLOT;
    for (int k = 0; k < 3; ++k) {
        face.texels[k] = {triangle.tex[k][0], triangle.tex[k][1]};
        face.corners[k] = uint32_t(triangle.vertices[k]);
    }
    return face;
}

void sdbd_subdivide_earthwork(int passes, float radius, float roughness, float storeys) {
    split_triangles(passes, roughness);
    SDT_work_poly& work = sd_work_poly;
    work.vertex_count = mesh->vertex_count;
    work.face_count = mesh->face_count;
    work.sphere_count = 0;
    work.radius = sdbd_unit_width * radius;
    work.texture = BM_GRASS_SLOT;
    std::copy_n(mesh->positions, work.vertex_count, work.vertices);
    // Turn the mesh over: z points up in `mesh`, but down in sd_work_poly.
    sd_rotate_vertices(work.vertex_count, work.vertices, 180'000, 0, 0);
    const float sunk = (storeys - 1) * sdbd_unit_height;
    sd_translate_vertices(work.vertex_count, work.vertices, 0, 0, sunk);
    for (int i = 0; i < work.face_count; ++i) {
        work.faces[i] = make_grass_face(mesh->faces[i]);
        sd_det_face_normal(work.vertices, work.faces[i]);
    }
    work.size_count = 3 * work.face_count;  // the number of indices, as in all unfinished models
    sd_det_vertex_normals(work);
}

void sdbd_round_earthwork(double beyond, double radius) {
    for (int i = 0; i < sd_work_poly.vertex_count; ++i) {
        MTT_vector& v = sd_work_poly.vertices[i];
        const double distance = sqrt(double(v.x) * v.x + double(v.y) * v.y);
        if (distance > beyond) v = {float(v.x * radius / distance), float(v.y * radius / distance), v.z};
    }
}
