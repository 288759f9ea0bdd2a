#include "surface/fractal_grass.h"

#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/picture/shader_lib.h"
#include "planets/planet_solid.h"
#include "render/render.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/drawing/fractal_light.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal.h"
#include "surface/fractal_near.h"

// A tuft of grass is two triangles that cross each other and stand on their tips. The z axis points down.
// There are two kinds of tufts with different pictures, so each vertex has two values of u.
constexpr int TUFT_VERTICES = 5, TUFT_INDICES = 6;
constexpr int FACE_TUFTS = 39;  // tufts on one face
constexpr struct {
    MTT_vector position, normal;
    float u[2], v;
} TUFT[TUFT_VERTICES] = {
    {{-30, 0, -10}, {-0.707f, -0.707f, 0}, {0.391f, 0}, 0.047f},
    {{30, 0, -10}, {0.707f, -0.707f, 0}, {0.781f, 0.383f}, 0.047f},
    {{0, -30, -10}, {0, -0.707f, -0.707f}, {0.391f, 0}, 0.047f},
    {{0, 30, -10}, {0, -0.707f, 0.707f}, {0.781f, 0.383f}, 0.047f},
    {{0, 0, 4}, {0, 1, 0}, {0.586f, 0.195f}, 0.352f},
};
constexpr int MAX_VERTICES = 50'000, MAX_INDICES = 60'000;
// While the buffer has fewer vertices than this, the grass on one more face of the ground fits into it.
constexpr int VERTEX_LIMIT = 49'700;
constexpr int INDEX_LIMIT = 59'700;  // the same limit for indices; it is only logged, never tested

namespace {
// A field of grass. Positions are relative to the planet's centre, along the world's axes.
struct FRGRT_grass_buffer {
    FRT_buffers buffers;
    int tufts;
    D3DT_vertex* vertices;  // where to write the vertices of new tufts; null if no grass is being built
};
}  // namespace
static FRGRT_grass_buffer frgr_build_grass, frgr_shown_grass;
static int frgr_face_cursor;  // index in frnr_near_faces of the next face that gets grass
// True if the error "Grass overflow" has been logged since the planet was loaded. On open grassland it would
// otherwise be logged several times a second.
static bool overflow_logged;

void frgr_clear_grass() {
    frgr_build_grass.tufts = frgr_shown_grass.tufts = 0;
    overflow_logged = false;
}

void frgr_release_grass() {
    for (FRGRT_grass_buffer* grass : {&frgr_build_grass, &frgr_shown_grass}) {
        d3d_release_buffer(grass->buffers.vertices);
        d3d_release_buffer(grass->buffers.indices);
        *grass = {};
    }
}

// ---- building a field

// All fields of grass have the same indices. If there is no memory, logs an error and returns null.
static D3DT_buffer* create_indices() {
    D3DT_buffer* buffer = fr_reserve_buffer(d3d_create_index_buffer(MAX_INDICES * sizeof(uint16_t)),
                                            "Failed to Create D3D Grass Index Buffer");
    uint16_t* index = fr_lock_ib(buffer);
    if (!index) return nullptr;
    for (int tuft = 0; tuft < MAX_INDICES / TUFT_INDICES; ++tuft)
        for (const int corner : {0, 4, 1, 2, 4, 3}) *index++ = uint16_t(TUFT_VERTICES * tuft + corner);
    fr_unlock_ib(buffer, MAX_INDICES);
    return buffer;
}

void frgr_begin_grass() {
    FRGRT_grass_buffer& grass = frgr_build_grass;
    frgr_face_cursor = grass.tufts = 0;
    grass.vertices = nullptr;
    if (!op_user_options.grass || fr_planet_type != PL_LIFE) return;
    auto& [vertex_buffer, index_buffer] = grass.buffers;
    if (!vertex_buffer)
        vertex_buffer =
            fr_reserve_buffer(d3d_create_vertex_buffer(MAX_VERTICES * sizeof(D3DT_vertex), D3D_MODEL_FORMAT),
                              "Failed to Create D3D Grass Vertex Buffer");
    if (!index_buffer) index_buffer = create_indices();
    if (index_buffer) grass.vertices = static_cast<D3DT_vertex*>(fr_lock_vb(vertex_buffer));
}

// The tufts stand at the face's corners, and in the middles of the edges of twelve triangles: the face
// itself, and smaller ones inside it.
static void frgr_det_blade_positions(const FRNRT_near_face& face, MTT_vector points[FACE_TUFTS]) {
    // Corners of the triangles, as indices in `points`. The middles of their edges are appended to `points`.
    constexpr int TRIANGLES[12][3] = {
        {0, 1, 2},                           // the whole face; middles of its edges: 3 to 5
        {0, 3, 4},   {3, 1, 5},  {4, 5, 2},  // triangles at the corners of {0, 1, 2}; edges' middles: 6 to 14
        {0, 6, 7},   {6, 3, 8},  {7, 8, 4},  // triangles at the corners of {0, 3, 4}
        {3, 9, 10},  {9, 1, 11}, {10, 11, 5},  // triangles at the corners of {3, 1, 5}
        {4, 12, 13}, {12, 5, 14}};             // triangles at two corners of {4, 5, 2}
    MTT_vector* next = points;
    // Turn the corners to the world's axes, but don't move them: they stay relative to the planet's centre.
    for (const MTT_vector& corner : face.corners) *next++ = fr_det_world_direction(*fr_fractal_poly, corner);
    for (const auto& [a, b, c] : TRIANGLES) {
        *next++ = mt_mix_vectors(points[a], points[b], 0.5);
        *next++ = mt_mix_vectors(points[a], points[c], 0.5);
        *next++ = mt_mix_vectors(points[b], points[c], 0.5);
    }
}

static void turn_tuft(const MTT_vector& up, MTT_vector positions[TUFT_VERTICES],
                      MTT_vector normals[TUFT_VERTICES]) {
    int32_t x, y, z;
    mt_det_vector_angles(mt_scale_vector(up, -1), nullptr, x, y, z);  // the z axis of a tuft points down
    for (int k = 0; k < TUFT_VERTICES; ++k) {
        mt_rotate_point(positions[k] = TUFT[k].position, x, y, z);
        mt_rotate_point(normals[k] = TUFT[k].normal, x, y, z);
    }
}

static void frgr_create_face_grass(const FRNRT_near_face& face) {
    MTT_vector points[FACE_TUFTS], offsets[TUFT_VERTICES], normals[TUFT_VERTICES];
    frgr_det_blade_positions(face, points);
    // points[0] to points[2] are the corners of the face. Their sum points away from the planet's centre.
    turn_tuft(points[0] + points[1] + points[2], offsets, normals);
    D3DT_vertex* vertex = frgr_build_grass.vertices + TUFT_VERTICES * frgr_build_grass.tufts;
    for (int i = 0; i < FACE_TUFTS; ++i)
        for (int k = 0; k < TUFT_VERTICES; ++k) {
            const MTT_vector at = points[i] + offsets[k], &n = normals[k];
            // The two kinds of tufts follow each other in turn.
            *vertex++ = {at.x, at.y, at.z, n.x, n.y, n.z, TUFT[k].u[i % 2], TUFT[k].v};
        }
    frgr_build_grass.tufts += FACE_TUFTS;
}

static bool bears_grass(const FRNRT_near_face& face) {
    // plant_level_low lies a little above the lower end of the beach.
    return (face.type == PL_GRASS || face.type == PL_TUNDRA || face.type == PL_COAST) &&
           std::min({face.heights[0], face.heights[1], face.heights[2]}) >= fr_planet->plant_level_low;
}

bool frgr_create_grass() {
    UT_PERF("fr_fractal_near_veg");
    const FRGRT_grass_buffer& grass = frgr_build_grass;
    if (!grass.vertices || !op_user_options.grass) return true;
    // At least one face: with none, the field would never be complete.
    const int end =
        std::min(frgr_face_cursor + std::max(op_user_options.grass_faces, 1), frnr_near_face_count);
    for (; frgr_face_cursor < end; ++frgr_face_cursor) {
        if (bears_grass(frnr_near_faces[frgr_face_cursor]))
            frgr_create_face_grass(frnr_near_faces[frgr_face_cursor]);
        if (grass.tufts * TUFT_VERTICES < VERTEX_LIMIT) continue;
        if (!overflow_logged)
            UT_ERROR("Grass overflow %d out of %d ( %d out of %d)", grass.tufts * TUFT_VERTICES, VERTEX_LIMIT,
                     grass.tufts * TUFT_INDICES, INDEX_LIMIT);
        overflow_logged = true;
        return true;
    }
    return frgr_face_cursor == frnr_near_face_count;
}

void frgr_show_grass() {
    FRGRT_grass_buffer& grass = frgr_build_grass;
    if (grass.vertices)
        fr_unlock_vb(grass.buffers.vertices, size_t(grass.tufts * TUFT_VERTICES) * sizeof(D3DT_vertex));
    grass.vertices = nullptr;
    std::swap(frgr_build_grass, frgr_shown_grass);
}

void frgr_restore_grass() {
    frgr_begin_grass();
    while (!frgr_create_grass()) {
    }
    frgr_show_grass();
    // Perhaps the next field of grass was being built when the buffers were released: begin it again.
    frgr_begin_grass();
}

// ---- drawing

int frgr_count_tufts() {
    return frgr_shown_grass.tufts;
}

void frgr_render_grass() {
    const FRGRT_grass_buffer& grass = frgr_shown_grass;
    if (!op_user_options.grass || !grass.tufts) return;
    UT_PERF("frve_render_grass");
    UT_TRACE("Start Render Grass ");
    const RNT_restore_states at_end;
    frrn_set_centre_transform({});  // positions are relative to the planet's centre
    frrn_set_air_constants();
    d3d_set_vertex_shader(sh_shader(SH_GRASS_VS));
    d3d_set_pixel_shader(sh_shader(SH_GRASS_PS));
    d3d_set_texture(0, bm_textures[BM_GRASS_BLADES_SLOT].texture);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_CLAMP);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, grass.buffers.vertices, grass.buffers.indices, 0,
                                grass.tufts * TUFT_INDICES);
}
