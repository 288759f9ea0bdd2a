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

// Copies a sphere into pl_temp_planet_mesh (the model that is being built), scales it to this radius, and
// returns the copy. The original stays as it is, for other planets.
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

// Gives all faces the texture in this slot.
void pl_set_texture(SDT_work_poly& mesh, int slot) {
    for (int i = 0; i < mesh.face_count; ++i) {
        SDT_face& face = mesh.faces[i];
        face.type = 0;
        face.texture_a = face.texture_b = uint16_t(slot);
    }
}

// ---- poles
//
// The texture is a map of the whole sphere, so at a pole a whole row of texels meets in one point. On the
// four large triangles around a pole this distortion would be visible. So each of these triangles is cut into
// narrow ones that meet at the pole. The neighbouring face at the base of the large triangle is cut at the
// same points, or gaps would open between the two.

constexpr int POLE_PARTS = 8;  // number of narrow triangles that one large triangle is cut into

// Divides the line between the vertices `from` and `to` into POLE_PARTS equal parts, and adds a vertex at the
// end of part number `part`, counted from `from`.
static void add_point(SDT_work_poly& mesh, uint32_t from, uint32_t to, int part) {
    const double share = double(part) / POLE_PARTS;
    const auto between = [share](const MTT_vector& a, const MTT_vector& b) {
        return MTT_vector{float(a.x + share * (b.x - a.x)), float(a.y + share * (b.y - a.y)),
                          float(a.z + share * (b.z - a.z))};
    };
    mesh.vertices[mesh.vertex_count] = between(mesh.vertices[from], mesh.vertices[to]);
    mesh.normals[mesh.vertex_count++] = between(mesh.normals[from], mesh.normals[to]);
}

// Whether the new vertices on an edge are numbered in the order of the face's corners or in the opposite
// order
enum : bool { FORWARDS = false, BACKWARDS = true };
enum : bool { BESIDE_POLE = false, AT_POLE = true };  // whether the face touches the pole

// Cuts a triangle into POLE_PARTS narrow triangles, as a cake is cut: all of them meet in the corner `apex`
// (0 to 2), and their bases lie side by side on the opposite edge. The caller has already added the vertices
// that separate the bases. first_point is the number of the first new vertex. This vertex lies next to the
// start of the edge or, if `backwards` is true, next to the end of the edge. at_pole says whether the apex
// lies at a pole of the planet.
static void split_face(SDT_work_poly& mesh, int face_number, int apex, int first_point, bool backwards,
                       bool at_pole) {
    const SDT_face face = mesh.faces[face_number];
    // The corners at the start and at the end of the opposite edge
    const int from = (apex + 1) % 3, to = (apex + 2) % 3;
    // These two functions return the vertex and the texel of a point on the opposite edge: point 0 is the
    // edge's start, POLE_PARTS its end.
    const auto corner = [&](int part) {
        if (part == 0) return face.corners[from];
        if (part == POLE_PARTS) return face.corners[to];
        return uint32_t(first_point + (backwards ? POLE_PARTS - part : part) - 1);
    };
    const auto texel = [&](int part) {
        const SDT_texel a = face.texels[from], b = face.texels[to];
        return SDT_texel{uint16_t(a.u + (b.u - a.u) * part / POLE_PARTS),
                         uint16_t(a.v + (b.v - a.v) * part / POLE_PARTS)};
    };
    for (int part = 0; part < POLE_PARTS; ++part) {
        SDT_face& narrow = part == 0 ? mesh.faces[face_number] : mesh.faces[mesh.face_count++];
        narrow = face;
        narrow.corners[from] = corner(part);
        narrow.corners[to] = corner(part + 1);
        narrow.texels[from] = texel(part);
        narrow.texels[to] = texel(part + 1);
        if (!at_pole) continue;
        // Give each narrow triangle its own texel at the pole, above the middle of its base: one texel for
        // all would distort the texture.
        SDT_texel& pole = narrow.texels[apex];
        pole.u = uint16_t((narrow.texels[from].u + narrow.texels[to].u) / 2);
        // Keep off the edge of the texture: there, the texture filter would mix in the opposite pole.
        pole.v = uint16_t(std::clamp(int(pole.v), 1, SDPG_TEXTURE_SIZE - 2));
    }
}

// Cuts the faces at both poles of a planet into narrow triangles, so that the texture isn't distorted there.
// Each of these faces has a neighbour on the side away from the pole. The neighbour is cut at the same
// vertices, or there would be gaps. A corner lies at a pole if its texel is in the first or last row of the
// texture.
static void split_poles(SDT_work_poly& mesh) {
    const int faces = mesh.face_count;
    for (int i = 0; i < faces; ++i) {
        const SDT_face& face = mesh.faces[i];
        const auto at_pole = [](const SDT_texel& t) { return t.v == 0 || t.v == SDPG_TEXTURE_SIZE - 1; };
        const int apex = int(std::find_if(face.texels, face.texels + 3, at_pole) - face.texels);
        if (apex == 3) continue;  // no corner at a pole
        const uint32_t a = face.corners[(apex + 1) % 3], b = face.corners[(apex + 2) % 3];
        const int first_point = mesh.vertex_count;
        // Add the new vertices on the edge opposite the pole.
        for (int part = 1; part < POLE_PARTS; ++part) add_point(mesh, a, b, part);
        // Find the neighbour on the other side of the edge, and cut it at the same vertices. Neighbours run
        // through their common edge in opposite directions: in the neighbour, the edge leads from b to a.
        for (int n = 0; n < faces; ++n)
            for (int k = 0; k < 3; ++k)
                if (mesh.faces[n].corners[(k + 1) % 3] == b && mesh.faces[n].corners[(k + 2) % 3] == a)
                    split_face(mesh, n, k, first_point, BACKWARDS, BESIDE_POLE);
        split_face(mesh, i, apex, first_point, FORWARDS, AT_POLE);
    }
}

// Converts a sphere into a finished model, which can be drawn. `row` is the model's row in the Poly Table
// (the table of all models).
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

// Splits the faces at the poles, and converts the sphere into a finished model.
void pl_convert_body(SDT_work_poly& mesh, uint16_t& row) {
    split_poles(mesh);
    pl_convert_sphere(mesh, row);
}

// Paints the texture of a sun, planet or moon, builds its model in pl_temp_planet_mesh and returns it. With
// `coarse`, bodies with solid ground get fewer faces.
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

// ---- the models of a body

bool pl_has_air(const PLT_planet& body) {
    constexpr float LARGEST_AIRLESS = 29'000;  // radius up to which rock planets have no air
    return body.type == PL_LIFE || pl_is_desert(body.type) ||
           (pl_is_rock(body.type) && body.radius > LARGEST_AIRLESS);
}

// Builds the models of a sun, planet or moon, of its air and of its ring, and sets the angles at which they
// are drawn. If there is no room for a model, the body, its air or its ring isn't drawn.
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

// Creates a sun, planet or moon: sets its properties and builds its models. Without a `position` (null), the
// body lies at the origin. Returns 1 if there is no room for another object or model, otherwise 0.
int pl_generate_planet(PLT_planet& body, const MTT_vector* position) {
    pl_generate_details(body, position);
    RNT_poly_object* object = rn_take_polygon();
    if (!object) return 1;
    object->position = body.position;
    object->type = RN_BODY;
    object->colour = PL_OBJECT_COLOUR;
    body.object = object;
    body.atmos_object = nullptr;
    // Build the models. If there is no room for the body's own model, object->model stays INT_NO_MODEL.
    pl_generate_planet_structure(body);
    if (object->model != INT_NO_MODEL) return 0;
    pl_delete_planet(body);
    return 1;
}

// Frees a drawable and its model, and sets the pointer to null.
static void free_drawable(RNT_poly_object*& object) {
    if (!object) return;
    sp_release_model(object->model);
    object->in_use = 0;
    object = nullptr;
}

// Frees the models and drawables of a sun, planet or moon. If the player has targeted it, clears the target.
// Returns 1 if the body had no drawable, otherwise 0.
int pl_delete_planet(PLT_planet& body) {
    if (!body.object) return 1;
    free_drawable(body.object);
    free_drawable(body.atmos_object);
    sp_release_model(body.model_slot);  // frees the model of the body's ring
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
