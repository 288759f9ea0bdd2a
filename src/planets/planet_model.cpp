// planet_model.cpp: builds and frees the models of planets, moons and suns.
#include <algorithm>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"
#include "planets/atmosphere.h"
#include "planets/planet.h"
#include "planets/planet_local.h"
#include "planets/planet_solid.h"
#include "planets/planet_sphere.h"
#include "planets/planet_texture.h"
#include "planets/ring.h"
#include "player/target.h"
#include "render/poly_object.h"

// ---- working models

SDT_work_poly& pl_copy_sphere(const SDT_work_poly& sphere, double radius, const char* name) {
    SDT_work_poly& mesh = *pl_temp_planet_mesh;
    mesh = sphere;
    ut_copy_text(mesh.name, sizeof mesh.name, name);
    const double scale = radius / PL_SPHERE_RADIUS;
    for (int i = 0; i < mesh.vertex_count; ++i) {
        MTT_vector& v = mesh.vertices[i];
        v = {float(v.x * scale), float(v.y * scale), float(v.z * scale)};
    }
    mesh.radius = float(radius);
    return mesh;
}

void pl_set_texture(SDT_work_poly& mesh, int slot) {
    for (int i = 0; i < mesh.face_count; ++i) {
        SDT_face& face = mesh.faces[i];
        face.type = 0;  // 0: the face has a texture
        face.texture_a = face.texture_b = uint16_t(slot);
    }
}

// ---- poles
//
// The texture is a map of the whole sphere, so a whole row of texels meets at a pole. To hide this
// distortion, the four large triangles around each pole are cut into narrow ones. Their neighbours are cut at
// the same points, or gaps would open.

constexpr int POLE_PARTS = 8;  // number of narrow triangles that one large triangle is cut into

namespace {
// The vertices between the parts of a divided edge, and at both its ends
struct Divided_edge {
    uint32_t vertices[POLE_PARTS + 1];
};
}  // namespace

static Divided_edge divide_edge(SDT_work_poly& mesh, uint32_t a, uint32_t b) {
    Divided_edge edge;
    edge.vertices[0] = a;
    edge.vertices[POLE_PARTS] = b;
    for (int part = 1; part < POLE_PARTS; ++part) {
        const double share = double(part) / POLE_PARTS;
        const auto between = [share](const MTT_vector& from, const MTT_vector& to) {
            return MTT_vector{float(from.x + share * (to.x - from.x)),
                              float(from.y + share * (to.y - from.y)),
                              float(from.z + share * (to.z - from.z))};
        };
        const uint32_t vertex = edge.vertices[part] = uint32_t(mesh.vertex_count++);
        mesh.vertices[vertex] = between(mesh.vertices[a], mesh.vertices[b]);
        mesh.normals[vertex] = between(mesh.normals[a], mesh.normals[b]);
    }
    return edge;
}

static SDT_texel det_edge_texel(SDT_texel from, SDT_texel to, int part) {
    return {uint16_t(from.u + (to.u - from.u) * part / POLE_PARTS),
            uint16_t(from.v + (to.v - from.v) * part / POLE_PARTS)};
}

// Cuts a triangle into narrow triangles, as a cake is cut: all of them meet in the corner `apex` (0 to 2).
// `base` is the opposite edge, in the order of the triangle's corners.
static void split_face(SDT_work_poly& mesh, int face_number, int apex, const Divided_edge& base) {
    const SDT_face face = mesh.faces[face_number];
    const int from = (apex + 1) % 3, to = (apex + 2) % 3;  // the corners at the ends of the base
    for (int part = 0; part < POLE_PARTS; ++part) {
        SDT_face& narrow = part == 0 ? mesh.faces[face_number] : mesh.faces[mesh.face_count++];
        narrow = face;
        narrow.corners[from] = base.vertices[part];
        narrow.corners[to] = base.vertices[part + 1];
        narrow.texels[from] = det_edge_texel(face.texels[from], face.texels[to], part);
        narrow.texels[to] = det_edge_texel(face.texels[from], face.texels[to], part + 1);
    }
}

// Keeps the texture undistorted in a narrow triangle at a pole: gives the corner at the pole a texel whose
// column lies halfway between those of the other two corners. `apex` is the corner at the pole, 0 to 2.
static void set_pole_texel(SDT_face& narrow, int apex) {
    SDT_texel& pole = narrow.texels[apex];
    pole.u = uint16_t((narrow.texels[(apex + 1) % 3].u + narrow.texels[(apex + 2) % 3].u) / 2);
    // Keep off the edge of the texture: there, the texture filter would mix in the opposite pole.
    pole.v = uint16_t(std::clamp(int(pole.v), 1, SDPG_TEXTURE_SIZE - 2));
}

static void split_pole_face(SDT_work_poly& mesh, int face_number, int apex, const Divided_edge& base) {
    const int first_new = mesh.face_count;
    split_face(mesh, face_number, apex, base);
    set_pole_texel(mesh.faces[face_number], apex);
    for (int i = first_new; i < mesh.face_count; ++i) set_pole_texel(mesh.faces[i], apex);
}

// Cuts the triangle on the other side of an edge. `edge` has the new vertices of this edge, which leads from
// vertex a to vertex b. Only the first `faces` faces can be this triangle: all others are narrow triangles.
static void split_neighbour(SDT_work_poly& mesh, int faces, uint32_t a, uint32_t b,
                            const Divided_edge& edge) {
    Divided_edge reversed;  // in the neighbour, the edge leads from b to a
    std::ranges::reverse_copy(edge.vertices, reversed.vertices);
    for (int n = 0; n < faces; ++n)
        for (int k = 0; k < 3; ++k)
            if (mesh.faces[n].corners[(k + 1) % 3] == b && mesh.faces[n].corners[(k + 2) % 3] == a)
                split_face(mesh, n, k, reversed);
}

static void split_poles(SDT_work_poly& mesh) {
    const int faces = mesh.face_count;
    for (int i = 0; i < faces; ++i) {
        const SDT_face& face = mesh.faces[i];
        // The poles are in the first and the last row of the texture.
        const auto at_pole = [](const SDT_texel& t) { return t.v == 0 || t.v == SDPG_TEXTURE_SIZE - 1; };
        const int apex = int(std::find_if(face.texels, face.texels + 3, at_pole) - face.texels);
        if (apex == 3) continue;  // no corner at a pole
        const uint32_t a = face.corners[(apex + 1) % 3], b = face.corners[(apex + 2) % 3];
        const Divided_edge base = divide_edge(mesh, a, b);
        split_neighbour(mesh, faces, a, b, base);
        split_pole_face(mesh, i, apex, base);
    }
}

void pl_convert_sphere(SDT_work_poly& mesh, uint16_t& row) {
    BMT_texture& texture = bm_textures[mesh.faces[0].texture_a];
    // sd_prepare_d3d_structure divides the texture coordinates by the size of the texture. The coordinates
    // were computed for a texture of SDPG_TEXTURE_SIZE, so give it this size for a moment.
    const uint16_t width = texture.width, height = texture.height;
    texture.width = texture.height = SDPG_TEXTURE_SIZE;
    sd_prepare_d3d_structure(row, mesh);
    texture.width = width;
    texture.height = height;
}

void pl_convert_body(SDT_work_poly& mesh, uint16_t& row) {
    split_poles(mesh);
    pl_convert_sphere(mesh, row);
}

SDT_work_poly& pl_generate_planet_poly_def(PLT_planet& body, bool coarse) {
    const bool solid = !pl_is_gas_giant(body.type) && !pl_is_sun(body.type);
    const SDT_work_poly& sphere = solid && !coarse ? *pl_large_planet_mesh : *pl_medium_planet_mesh;
    SDT_work_poly& mesh = pl_copy_sphere(sphere, body.radius, "PLANET");
    pl_set_texture(mesh, body.texture_slot);
    if (solid) {
        plsl_create_solid_planet(body, mesh);
    } else if (pl_is_sun(body.type)) {
        pltx_create_sun_text(body, bm_textures[body.texture_slot]);
    } else {
        UT_PERF("pl_create_gas_planet");
        pltx_create_gas_planet_text(body, bm_textures[body.texture_slot]);
    }
    return mesh;
}

// ---- the models of a body, its air and its ring

bool pl_has_air(const PLT_planet& body) {
    constexpr float LARGEST_AIRLESS = 29'000;  // radius up to which rock planets have no air
    return body.type == PL_LIFE || pl_is_desert(body.type) ||
           (pl_is_rock(body.type) && body.radius > LARGEST_AIRLESS);
}

void pl_generate_planet_structure(PLT_planet& body) {
    pl_convert_body(pl_generate_planet_poly_def(body), body.object->model);
    if (pl_has_air(body)) plat_create_planet_atmos(body);
    if (body.ring) plrg_create_planet_ring(body);
    // The ring, or else the mountains and the air, must lie within the outer radius.
    body.outer_radius = body.ring ? body.ring_outer : float(1.2 * body.radius);

    constexpr int MOST_TILT = 45'000;  // 45 degrees
    body.object->x_angle = pl_is_sun(body.type) ? 0 : mt_random() % MOST_TILT;
    body.object->y_angle = int32_t(body.spin_angle);
    body.object->z_angle = 0;
    if (!body.atmos_object) return;
    body.atmos_object->x_angle = body.object->x_angle;
    body.atmos_object->y_angle = body.object->y_angle;
    body.atmos_object->z_angle = 0;
}

int pl_generate_planet(PLT_planet& body, const MTT_vector* position) {
    pl_generate_details(body, position);
    RNT_poly_object* object = rn_take_polygon();
    if (!object) return 1;
    object->position = body.position;
    object->type = RN_BODY;
    object->colour = PL_OBJECT_COLOUR;
    body.object = object;
    body.atmos_object = nullptr;
    pl_generate_planet_structure(body);
    // If there was no room for the body's own model, object->model is still INT_NO_MODEL.
    if (object->model != INT_NO_MODEL) return 0;
    pl_delete_planet(body);
    return 1;
}

static void free_drawable(RNT_poly_object*& object) {
    if (!object) return;
    sp_release_model(object->model);
    object->in_use = 0;
    object = nullptr;
}

int pl_delete_planet(PLT_planet& body) {
    if (!body.object) return 1;
    free_drawable(body.object);
    free_drawable(body.atmos_object);
    sp_release_model(body.model_slot);  // the model of the body's ring
    // tg_target_planet always holds a body, even while the player has targeted none (see tg_target_type).
    if (&body == &pl_planets[tg_target_planet]) {
        tg_target_planet = 1;  // the innermost planet
        if (tg_target_type == TG_PLANET) {
            tg_target_type = TG_NONE;
            tg_target_object = nullptr;
        }
    }
    return 0;
}
