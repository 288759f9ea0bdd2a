#include "planets/nebula.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/maths.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"
#include "planets/planet.h"
#include "planets/planet_local.h"
#include "planets/planet_sphere.h"
#include "planets/texture/texture_utility.h"

uint16_t nb_dnebula_poly_def = INT_NO_MODEL, nb_bnebula_poly_def = INT_NO_MODEL;
uint32_t nb_colour;
int32_t nb_size;
NBT_blob nb_blobs[NB_MAX_BLOBS];
int nb_blob_count;

// ---- functions for spheres of which only some patches remain

void nb_remove_empty_faces(SDT_work_poly& mesh, const uint8_t* marks) {
    const auto is_empty = [marks](const SDT_face& face) {
        return std::all_of(face.corners, face.corners + 3,
                           [marks](uint32_t c) { return marks[c] == PL_NO_BAND; });
    };
    mesh.face_count =
        int32_t(std::remove_if(mesh.faces, mesh.faces + mesh.face_count, is_empty) - mesh.faces);
}

void nb_compact_vertices(SDT_work_poly& mesh) {
    std::vector<bool> used(size_t(mesh.vertex_count));
    for (int i = 0; i < mesh.face_count; ++i)
        for (int k = 0; k < 3; ++k) used[mesh.faces[i].corners[k]] = true;
    std::vector<uint32_t> new_numbers(used.size());
    uint32_t kept = 0;
    for (size_t i = 0; i < used.size(); ++i) {
        if (!used[i]) continue;
        mesh.vertices[kept] = mesh.vertices[i];
        mesh.normals[kept] = mesh.normals[i];
        new_numbers[i] = kept++;
    }
    mesh.vertex_count = int32_t(kept);
    for (int i = 0; i < mesh.face_count; ++i)
        for (int k = 0; k < 3; ++k) mesh.faces[i].corners[k] = new_numbers[mesh.faces[i].corners[k]];
}

void nb_jitter_vertices(SDT_work_poly& mesh, int divisor, int first) {
    for (MTT_vector* v = mesh.vertices + first; v < mesh.vertices + mesh.vertex_count; ++v)
        for (float* c : {&v->x, &v->y, &v->z}) *c = float(*c + double(mt_random() % 100 - 50) / divisor);
}

void nb_scale_vertices(SDT_work_poly& mesh, double factor, int first) {
    for (int i = first; i < mesh.vertex_count; ++i)
        mesh.vertices[i] = mt_scale_vector(mesh.vertices[i], factor);
    mesh.radius = sd_det_radius(mesh.vertex_count, mesh.vertices);
}

// ---- the dim nebula

constexpr int LEVELS = 32;            // how many shades the gas has
constexpr int LARGEST_SIZE = 15'000;  // greatest value of nb_size
// The patches of gas are first laid out on a small sphere with this radius. Then the sphere is enlarged.
constexpr float GROWING_RADIUS = 10;
// Colours of dim nebulae. Don't add colours: the random choice depends on their number.
constexpr uint32_t nb_colour_table[] = {0x108888, 0xc06008, 0x930068, 0x382088, 0x882010, 0x98083c,
                                        0x109656, 0x800032, 0x208810, 0x7300ff, 0x890000};

namespace {
struct Gas {  // the gas that has been laid on a sphere so far
    const SDT_work_poly& sphere;
    std::vector<uint8_t> shades;  // the shade of the gas at each vertex, PL_NO_BAND for no gas
    int covered = 0;              // counts a vertex each time it gets gas
};
}  // namespace

// Adds gas at a vertex and at some random vertices around it. Stops early if gas.covered exceeds `limit`.
static void spread_gas(Gas& gas, int vertex, int limit) {
    constexpr bool BRIGHT_START = false;
    int calls = 0;  // a counter of sdpg_grow_random_band, which must start at 0
    sdpg_grow_random_band(gas.covered, limit, uint32_t(vertex), BRIGHT_START, LEVELS, calls,
                          gas.shades.data(), gas.sphere);
}

static void add_patch(Gas& gas, int32_t y_angle, int32_t z_angle, float radius) {
    MTT_vector middle = {GROWING_RADIUS, 0, 0};
    mt_rotate_point(middle, 0, y_angle, z_angle);
    for (int i = 0; i < gas.sphere.vertex_count; ++i) {
        if (mt_det_distance(middle, gas.sphere.vertices[i]) >= radius) continue;
        gas.shades[size_t(i)] = PL_BAND_SEED;  // a vertex that has gas already gets a new shade
        spread_gas(gas, i, gas.covered + mt_random() % 5 + 1);  // to a few neighbours
    }
}

// The blobs lie 10 to 70 degrees above or below the equator.
static void add_blobs(Gas& gas) {
    constexpr float RADIUS = 1;
    nb_blob_count = mt_random() % NB_MAX_BLOBS;
    for (int i = 0; i < nb_blob_count; ++i) {
        const int32_t y = mt_random() % 340'000 + 10'000, z = mt_random() % 60'000 + 10'000;
        nb_blobs[i] = {y, mt_random() % 2 ? z : MT_TURN - z};
        add_patch(gas, y, nb_blobs[i].z_angle, RADIUS);
    }
}

static std::vector<uint8_t> grow_gas(const SDT_work_poly& sphere) {
    Gas gas = {.sphere = sphere, .shades = std::vector<uint8_t>(size_t(sphere.vertex_count), PL_NO_BAND)};
    // How far the belt of gas around the equator reaches to the north and to the south, on a sphere with
    // GROWING_RADIUS
    const float belt_reach = float(nb_size) / LARGEST_SIZE * 2 + 1;
    constexpr int32_t PATCHES_APART = 8'000;  // 8 degrees, so near that the patches merge into a belt
    for (int32_t angle = 0; angle < MT_TURN; angle += PATCHES_APART) add_patch(gas, angle, 0, belt_reach);
    add_blobs(gas);
    const int enough = sphere.vertex_count / 5;
    while (gas.covered < enough) spread_gas(gas, mt_random() % sphere.vertex_count, enough);
    return std::move(gas.shades);
}

static void colour_gas(SDT_work_poly& mesh, const std::vector<uint8_t>& shades) {
    constexpr uint8_t NEBULA_FACE = 1;  // SDT_face::kind; nothing reads it
    // Each row of the texture is a shade. The three corners of a face get different columns. In the same
    // column, they would show only a thin line of the texture.
    constexpr int COLUMNS_APART = 25;
    pl_set_texture(mesh, BM_VAPOUR_SLOT);
    for (SDT_face* face = mesh.faces; face < mesh.faces + mesh.face_count; ++face) {
        face->kind = NEBULA_FACE;
        face->normal = mt_scale_vector(face->normal, -1);  // inwards, because the player is inside the nebula
        for (int k = 0; k < 3; ++k) {
            const int column = COLUMNS_APART * k, row = shades[face->corners[k]] * 255 / LEVELS;
            face->texels[k] = {uint16_t(column), uint16_t(row)};
        }
    }
}

SDT_work_poly& nb_create_dim_mesh(int32_t hip) {
    mt_seed_random(hip);
    nb_colour = nb_colour_table[mt_random() / 16 % int(std::size(nb_colour_table))];
    nb_size = mt_random() % LARGEST_SIZE + 1;
    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, GROWING_RADIUS, "NEBULA");
    const std::vector<uint8_t> shades = grow_gas(mesh);
    nb_remove_empty_faces(mesh, shades.data());
    colour_gas(mesh, shades);
    nb_compact_vertices(mesh);
    // Makes the gas uneven: moves each vertex by up to 50 / JITTER_DIVISOR units along each axis.
    constexpr int JITTER_DIVISOR = 80;
    nb_jitter_vertices(mesh, JITTER_DIVISOR);
    nb_scale_vertices(mesh, 500'000);  // enlarges the sphere to its size in the world
    return mesh;
}

// ---- both nebulae

static void nb_generate_dnebula() {
    UT_TRACE("Generating Dim Nebula");
    sd_prepare_d3d_structure(nb_dnebula_poly_def, nb_create_dim_mesh(sl_cur_hip_id));
}

static void nb_generate_bnebula() {
    constexpr double RADIUS = 8'000'000;
    UT_TRACE("Generating Bright Nebula");
    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, RADIUS, "NEBULA");
    pl_set_texture(mesh, NB_TEXTURE);
    pl_convert_body(mesh, nb_bnebula_poly_def);
}

int nb_choose_template() {
    const bool named = sl_nebula_temp >= 0 && sl_nebula_temp < tx_nebula_temp.count;
    return named ? sl_nebula_temp : mt_random() % tx_nebula_temp.random_choices;
}

void nb_generate_nebulae() {
    nb_generate_dnebula();
    nb_generate_bnebula();
    txut_create_text_map(tx_nebula_temp.templates[nb_choose_template()], bm_textures[NB_TEXTURE],
                         sl_cur_hip_id);
}

void nb_delete_nebulae() {
    sp_release_model(nb_dnebula_poly_def);
    sp_release_model(nb_bnebula_poly_def);
}
