#include "surface/ring/asteroid_models.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>

#include "base/memory.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "planets/atmosphere.h"
#include "planets/planet_sphere.h"
#include "planets/ring.h"
#include "render/render.h"
#include "surface/drawing/fractal_buffers.h"

uint32_t frrg_ring_colours[FRRG_SHADES][FRRG_COLUMNS];
FRRGT_asteroid_type* frrg_asteroid_db;

static constexpr float FULL_SIZE = 300;  // the four sizes of asteroids are 0.5 to 1.25 times this

namespace {
struct Rock_vertex {
    MTT_vector position, normal;
    uint32_t colour;
    float u, v;
};
}  // namespace

void frrg_init_models() {
    frrg_asteroid_db = in_malloc_array<FRRGT_asteroid_type>(FRRG_TYPES, "Fractal Asteroid DB");
    for (FRRGT_asteroid_type& type : std::span(frrg_asteroid_db, FRRG_TYPES)) type.model = INT_NO_MODEL;
}

void frrg_read_ring_colours(const PLT_planet& body) {
    memcpy(frrg_ring_colours, bm_textures[BM_PLANET_RINGS_SLOT].pixels + body.ring_row * FRRG_COLUMNS,
           sizeof frrg_ring_colours);
}

uint16_t frrg_draw_strength(float size) {
    return uint16_t((mt_random() % 10'000 + 50'000) * std::min(double(size) / FULL_SIZE, 1.0));
}

// ---- shapes

// Returns how pure a colour is, from 0 (grey or brown) to 1 (for example a full red). x is red, y green, z
// blue.
static double det_purity(const MTT_vector& colour) {
    // Brown is a natural colour of stone, so it counts as a grey, too.
    const MTT_vector brown_as_grey = {colour.x / 1.5f, colour.y, colour.z / 0.6f};
    return std::min(plat_det_purity(colour), plat_det_purity(brown_as_grey));
}

// Converts a colour of a planet's ring (0x00RRGGBB) into the colour of one of its rocks. A rock of a pure
// colour would look like paint, so the purer the colour is, the more grey is mixed in.
static uint32_t det_rock_colour(uint32_t ring_colour) {
    // The ring's colour, made twice as bright, as a grey texture will darken it: x red, y green, z blue
    MTT_vector bright;
    float* const channels[] = {&bright.z, &bright.y, &bright.x};  // in the order of the bytes of ring_colour
    for (int i = 0; i < 3; ++i) *channels[i] = float(std::min(2 * (ring_colour >> 8 * i & 255), 255u));
    // Brightness of the grey: halfway between the mean of the channels and the strongest channel
    const float light = (bright.x + bright.y + bright.z) / 6 + std::max({bright.x, bright.y, bright.z}) / 2;
    const MTT_vector grey = {1.05f * light, light, 0.95f * light};  // with a little brown
    const MTT_vector colour = mt_mix_vectors(bright, grey, 0.8 * sqrt(det_purity(bright)));
    uint32_t result = 0xff;  // alpha; the loop appends red, green and blue
    for (const float channel : {colour.x, colour.y, colour.z})
        result = result << 8 | uint32_t(std::min(channel, 255.0f));
    return result;
}

static uint32_t det_mean_colour(const FRRGT_variant& variant) {
    uint32_t mean = 0;
    for (const int shift : {0, 8, 16}) {  // blue, green, red
        uint32_t sum = 0;
        for (const uint32_t colour : variant.colours) sum += colour >> shift & 255;
        mean |= sum / FRRG_POINTS << shift;
    }
    return mean;
}

// `column` is the column of frrg_ring_colours from which the rock gets its colours. Adds the shape's vertices
// to `vertex_count`.
static void frrg_add_asteroid_variant(FRRGT_variant& variant, float size, int column, int32_t& vertex_count) {
    variant.first_vertex = vertex_count;
    variant.vertex_count = 3 * pl_small_planet_mesh->face_count;  // each face of the sphere has its own three
    vertex_count += variant.vertex_count;
    variant.size = size;
    for (float& radius : variant.radii) radius = float((1 + mt_random() % 10 / 50.0) * size);
    for (uint32_t& colour : variant.colours)
        colour = det_rock_colour(frrg_ring_colours[mt_random() % FRRG_SHADES][column]);
    variant.mean_colour = det_mean_colour(variant);
}

static MTT_vector det_corner(const FRRGT_variant& variant, uint32_t point) {
    return mt_scale_vector(pl_small_planet_mesh->vertices[point], variant.radii[point] / PL_SPHERE_RADIUS);
}

// All corners of a face have the normal of the face, so that the rock has edges.
static void write_variant(const FRRGT_variant& variant, Rock_vertex* buffer) {
    // Every face shows the same triangle, which takes up nearly half of the texture
    constexpr float EDGE = 127 / 128.0f, TEXTURE[3][2] = {{0, 0}, {EDGE, 0}, {0.5f, EDGE}};
    const SDT_work_poly& sphere = *pl_small_planet_mesh;
    Rock_vertex* corners = buffer + variant.first_vertex;
    for (int i = 0; i < sphere.face_count; ++i, corners += 3) {
        for (int k = 0; k < 3; ++k) {
            const uint32_t point = sphere.faces[i].corners[k];
            corners[k] = {
                det_corner(variant, point), {}, variant.colours[point], TEXTURE[k][0], TEXTURE[k][1]};
        }
        mt_det_triangle_normal(corners[0].position, corners[1].position, corners[2].position,
                               corners[0].normal);
        corners[1].normal = corners[2].normal = corners[0].normal;
    }
}

// Returns where a line enters a rock: the distance from `point` along `direction`, which is negative if the
// rock begins behind `point`. Returns INFINITY if the line misses the rock.
static double det_entry(const FRRGT_variant& variant, const MTT_vector& point, const MTT_vector& direction) {
    double entry = INFINITY;
    for (const SDT_face& face :
         std::span(pl_small_planet_mesh->faces, size_t(pl_small_planet_mesh->face_count))) {
        const MTT_vector a = det_corner(variant, face.corners[0]);
        const MTT_vector ab = det_corner(variant, face.corners[1]) - a,
                         ac = det_corner(variant, face.corners[2]) - a, from_a = point - a;
        // The line meets the plane of the face at a + b_share (b - a) + c_share (c - a). If neither share is
        // below 0 and their sum is at most 1, that point lies in the face.
        MTT_vector across, aside;
        mt_cross_product(direction, ac, across);
        mt_cross_product(from_a, ab, aside);
        const double scale = 1 / mt_dot_product(ab, across);
        const double b_share = mt_dot_product(from_a, across) * scale,
                     c_share = mt_dot_product(direction, aside) * scale;
        if (b_share >= 0 && c_share >= 0 && b_share + c_share <= 1)
            entry = std::min(entry, mt_dot_product(ac, aside) * scale);  // distance from `point` to the face
    }
    return entry;
}

MTT_vector frrg_det_surface_point(const FRRGT_variant& variant, const MTT_vector& position, int32_t x_angle,
                                  int32_t y_angle, int32_t z_angle, const MTT_vector& hit,
                                  const MTT_vector& direction) {
    MTT_vector point = hit - position, along = direction;
    mt_unrotate_point(point, x_angle, y_angle, z_angle);
    mt_unrotate_point(along, x_angle, y_angle, z_angle);
    double entry = det_entry(variant, point, along);
    if (entry == INFINITY) {  // the line misses the drawn rock: go from `hit` to the rock's middle instead
        along = mt_scale_vector(mt_unit_vector(point), -1);
        entry = det_entry(variant, point, along);
    }
    if (entry == INFINITY) return hit;
    // Distance from the surface, in sizes of the rock. Without it, nearby faces would hide a part of the
    // explosion.
    constexpr double CLEAR = 0.04;
    point = mt_add_vector(point, along, entry - CLEAR * variant.size);
    mt_rotate_point(point, x_angle, y_angle, z_angle);
    return position + point;
}

static void send_type(FRRGT_asteroid_type& type) {
    const FRRGT_variant& last = type.small[FRRG_VARIANTS - 1];  // its vertices are the last in the buffer
    const uint32_t bytes = uint32_t(last.first_vertex + last.vertex_count) * sizeof(Rock_vertex);
    if (!type.vertices) type.vertices = d3d_create_vertex_buffer(bytes, D3D_TINTED_FORMAT);
    Rock_vertex* buffer = static_cast<Rock_vertex*>(fr_lock_vb(type.vertices));
    if (!buffer) return;
    for (int i = 0; i < FRRG_VARIANTS; ++i) {
        write_variant(type.large[i], buffer);
        write_variant(type.small[i], buffer);
    }
    fr_unlock_vb(type.vertices, bytes);
}

void frrg_create_shaded_asteroid(int number) {
    FRRGT_asteroid_type& type = frrg_asteroid_db[number];
    // A type stands on 12 columns of the ring (frrg_create_face_asteroids), and gets its colours from their
    // middle. But these steps are 12.8 columns long, so the later types get theirs from a little farther out.
    const int column = number * FRRG_COLUMNS / FRRG_TYPES + 6;
    const auto det_size = [](int i) { return (float(i) / FRRG_VARIANTS + 0.5f) * FULL_SIZE; };
    int32_t vertex_count = 0;
    for (int i = 0; i < FRRG_VARIANTS; ++i)
        frrg_add_asteroid_variant(type.large[i], det_size(i), column, vertex_count);
    for (int i = 0; i < FRRG_VARIANTS; ++i)
        frrg_add_asteroid_variant(type.small[i], det_size(i) / 3, column, vertex_count);
    send_type(type);
}

void frrg_release_models() {
    for (int i = 0; frrg_asteroid_db && i < FRRG_TYPES; ++i) d3d_release_buffer(frrg_asteroid_db[i].vertices);
}

// ---- drawing

// The rocks' texture is multiplied by the colours of their vertices.
void frrg_set_rock_states() {
    d3d_set_texture(0, bm_textures[BM_ASTEROID_SLOT].texture);
    d3d_set_stage_state(0, D3D_COLOUR_OPERATION, D3D_OP_MODULATE);
    d3d_set_stage_state(0, D3D_ALPHA_OPERATION, D3D_OP_DISABLE);
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_SPECULAR, 0);  // stone doesn't shine
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    // 1: the colours come from the vertices instead of the material
    for (const uint32_t source : {D3D_DIFFUSE_SOURCE, D3D_AMBIENT_SOURCE}) d3d_set_render_state(source, 1);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);
    rn_set_plain_material();
}

void frrg_render_rock(int number, const FRRGT_variant& variant, const MTT_vector& position, int32_t x_angle,
                      int32_t y_angle, int32_t z_angle) {
    FRRGT_asteroid_type& type = frrg_asteroid_db[number];
    if (!type.vertices) send_type(type);  // the vertex buffers have been released
    D3DT_matrix world;
    d3d_create_world_matrix(position, 1, x_angle, y_angle, z_angle, world);
    d3d_set_transform(D3D_WORLD, world);
    d3d_draw_primitive_vb(D3D_TRIANGLES, type.vertices, variant.first_vertex, variant.vertex_count);
}
