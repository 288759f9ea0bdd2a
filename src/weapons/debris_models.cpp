#include "weapons/debris_models.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/cylinder.h"
#include "mesh/model_file.h"
#include "mesh/topology.h"
#include "mesh/vertices.h"
#include "planets/planet_sphere.h"

uint16_t hwex_debris_models[HWEX_DEBRIS_TYPES];
uint16_t hwex_fragment_models[HWEX_FRAGMENT_KINDS][2];

// Returns the model's row in the Poly Table, or INT_NO_MODEL if there is no room.
static uint16_t finish_model(SDT_work_poly& work, const char* name) {
    ut_copy_text(work.name, sizeof work.name, name);
    uint16_t row = INT_NO_MODEL;
    sd_prepare_d3d_structure(row, work);
    return row;
}

// ---- containers

namespace {
struct Container {
    float size;              // length and width
    int sides;               // number of sides, not counting the two ends
    SDT_texel side_picture;  // where the picture of the container's sides begins in the texture
    SDT_texel edge_picture;  // where the picture of the edges and straps begins
};
}  // namespace
// clang-format off
static constexpr Container CONTAINERS[] = {
    // human containers
    { 4, 4, {  0,   0}, {200, 0}},
    { 6, 4, {  0,   0}, {200, 0}},
    { 8, 4, {100,   0}, {200, 0}},
    {14, 4, {100,   0}, {200, 0}},
    // alien containers
    { 4, 6, {  0, 100}, {220, 0}},
    { 6, 6, {  0, 100}, {220, 0}},
    { 8, 6, {100, 100}, {220, 0}},
    {14, 6, {100, 100}, {220, 0}},
};
// clang-format on

// All containers share one texture. A container shows two pictures from it: one on its sides, one on its
// edges and straps.
static void choose_pictures(SDT_poly_def& part, const Container& container) {
    // In the file of the part, each face shows one of two pictures. The picture of a container's sides begins
    // at u = 0, the picture of its edges at 220.
    constexpr int SIDE_PICTURE_END = 100, EDGE_PICTURE_START = 220;
    const SDT_texel &side = container.side_picture, &edge = container.edge_picture;
    for (int i = 0; i < part.face_count; ++i) {
        SDT_face& face = part.faces[i];
        if (face.texels[0].u < SIDE_PICTURE_END)
            sd_shift_face_tex_coords(1, &face, side.u, side.v);
        else if (face.texels[0].u >= EDGE_PICTURE_START)
            sd_shift_face_tex_coords(1, &face, edge.u - EDGE_PICTURE_START, edge.v);
    }
}

// Reads a profile from this file and turns it around the z axis.
static void make_solid(const char* path, const Container& container, int sides, float radius, float length,
                       SDT_poly_def& part) {
    static SDT_poly_def profile;
    sd_read_part_file(path, 0, profile);
    profile.texture = in_load_poly_texture("cargo_debris.bmp");
    sd_lathe_profile(profile, part, sides, radius, length);
    part.texture = profile.texture;
    choose_pictures(part, container);
}

// A strap is a thin rod along one of the container's edges, and a little shorter. `edge_radius` is the
// distance of the edge from the container's axis.
static void make_strap(const Container& container, float edge_radius, SDT_poly_def& strap) {
    const float size = container.size;
    make_solid("objects/cargo_debris2.txt", container, 4, 0.03f * size, 0.9f * size, strap);
    // Delete the faces at both ends, which nobody sees.
    const float side = 0.04f * size;
    for (const float end : {-0.9f * size, 0.0f})
        sd_delete_faces_inside_box(strap.vertices, strap.face_count, strap.faces,
                                   {-side, side, -side, side, end - 0.05f * size, end + 0.05f * size});
    sd_translate_vertices(strap.vertex_count, strap.vertices, 0, -0.9f * edge_radius, 0.45f * size);
}

static void add_straps(SDT_poly_def& strap, int edges, SDT_work_poly& work) {
    for (int i = 0; i < edges; ++i) {
        sd_rotate_vertices(strap.vertex_count, strap.vertices, 0, 0, MT_TURN / edges);
        sd_add_poly_def_to_work_poly(strap, work);
    }
}

// The container is a prism with a strap along each edge.
static uint16_t hwex_create_cargo_debris_poly_def(const Container& container) {
    // The sides are size / 2 from the axis, and the edges between them a little farther.
    const float size = container.size, edge_radius = float(size / 2 / cos(MT_PI / container.sides));
    SDT_poly_def& body = sd_part_poly_def;
    make_solid("objects/cargo_debris.txt", container, container.sides, edge_radius, size, body);
    sd_translate_vertices(body.vertex_count, body.vertices, 0, 0, size / 2);
    static SDT_poly_def strap;
    // Make the strap before the working model is filled: make_strap overwrites this model.
    make_strap(container, edge_radius, strap);

    SDT_work_poly& work = sd_work_poly;
    sd_empty_work_poly(work, "");
    sd_add_poly_def_to_work_poly(body, work);
    add_straps(strap, container.sides, work);
    sd_delete_unused_vertices(work);
    const uint16_t row = finish_model(work, "CARGO_DEBRIS");
    // Nothing uses these spheres at present: in collisions, each piece of debris counts as a single sphere.
    constexpr int SPHERES = 8;
    if (row != INT_NO_MODEL) sd_create_bounding_spheres(row, SPHERES);
    return row;
}

// ---- rocks and shards

// Builds an uneven lump: a coarse sphere with the radius `size`, whose vertices are pushed out at random, by
// at most 9 / `divisor` of this radius. All faces show the same triangle of the texture, `texels`.
//
// `radius_in_record` can be larger than `size`: then the lump is still drawn when it is farther away.
static uint16_t create_lump(const char* name, double size, double radius_in_record, int divisor,
                            const SDT_texel (&texels)[3]) {
    SDT_work_poly& work = *pl_temp_planet_mesh;
    work = *pl_tiny_planet_mesh;
    work.radius = float(radius_in_record);
    for (int i = 0; i < work.vertex_count; ++i) {
        const double stretch = 1 + double(mt_rand() % 10) / divisor;
        work.vertices[i] = mt_scale_vector(work.vertices[i], size / PL_SPHERE_RADIUS * stretch);
        work.radius = std::max(work.radius, float(radius_in_record * stretch));
    }
    for (int i = 0; i < work.face_count; ++i) {
        SDT_face& face = work.faces[i];
        face.type = face.flat = face.layout = face.two_sided = 0;  // an ordinary face with a texture
        face.texture_a = face.texture_b = BM_STONE_SLOT;
        std::copy_n(texels, 3, face.texels);
        sd_det_face_normal(work.vertices, face);
    }
    sd_det_vertex_normals(work);
    return finish_model(work, name);
}

static uint16_t hwex_create_asteroid_debris_poly_def(double size) {
    return create_lump("ASTEROID_DEBRIS", size, size, 70, {{1, 1}, {120, 1}, {60, 120}});
}

// Builds a shard of an exploding ship, in spite of this function's name. The smaller the divisor, the rougher
// the shard.
static uint16_t hwex_create_rock_debris_poly_def(int divisor) {
    // All faces show the same piece of the ship's skin, with which the explosion replaces the texture of
    // stone. This piece, on a wing, is plain: with a mark on every face the shard would look like a football.
    constexpr SDT_texel PLAIN[3] = {{60, 160}, {100, 160}, {100, 209}};
    return create_lump("DEBRIS", 10, pl_tiny_planet_mesh->radius, divisor, PLAIN);
}

// Builds a splinter of a tree that is destroyed.
static uint16_t hwex_create_veg_debris_poly_def(float size) {
    SDT_work_poly& work = sd_work_poly;
    int32_t indices;
    in_read_polygon_file("objects/cylinder8.txt", work, indices);
    // In the file the cylinder is 1 long and 0.5 wide.
    for (int i = 0; i < work.vertex_count; ++i) {
        MTT_vector& v = work.vertices[i];
        v = {v.x * (size / 4), v.y * (size / 2), v.z * (size / 4)};
    }
    work.radius = size;  // more than enough: the splinter is size / 2 long
    return finish_model(work, "VEG DEBRIS");
}

// ---- all models

static void hwex_create_debris_poly_defs() {
    uint16_t* row = hwex_debris_models;
    for (const Container& container : CONTAINERS) *row++ = hwex_create_cargo_debris_poly_def(container);
    for (const double size : {4, 4, 6, 6, 8, 8, 10, 10}) *row++ = hwex_create_asteroid_debris_poly_def(size);
    hwex_altitude_index = 0;  // has no effect, because it is 0 at start-up
}

void hwex_create_models() {
    hwex_create_debris_poly_defs();
    // Keep this order. All shapes come from one sequence of random numbers, so in another order each model
    // would get another shape.
    for (uint16_t& row : hwex_fragment_models[HWEX_ROUGH_SHARDS]) row = hwex_create_rock_debris_poly_def(10);
    for (uint16_t& row : hwex_fragment_models[HWEX_SMOOTH_SHARDS]) row = hwex_create_rock_debris_poly_def(50);
    hwex_fragment_models[HWEX_SPLINTERS][0] = hwex_create_veg_debris_poly_def(40);
    hwex_fragment_models[HWEX_SPLINTERS][1] = hwex_create_veg_debris_poly_def(80);
}
