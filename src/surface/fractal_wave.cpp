#include "surface/fractal_wave.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "planets/planet.h"
#include "planets/planet_solid.h"
#include "render/projection.h"
#include "surface/drawing/fractal_land.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal.h"

constexpr int STRIPS = 4, ROWS = 12, COLUMNS = 20;
constexpr int STRIP_VERTICES = ROWS * COLUMNS, STRIP_INDICES = (ROWS - 1) * (COLUMNS - 1) * 6;
constexpr int STAGE_STEPS = 40;

namespace {
enum Stage { RISE, LEAN, BREAK, COLLAPSE, STAGES };
}  // namespace

FRWVT_wave* frwv_waves;
int frwv_wave_count;
INT_d3d_poly_def frwv_model;

static float wave_size, scale;
static int steps;  // of the model since it began; a new strip joins after each stage

void frwv_init() {
    frwv_waves = in_malloc_array<FRWVT_wave>(FRWV_MAX_WAVES, "Active Fractal Waves");
    frwv_model.vertices = in_malloc_array<D3DT_vertex>(STRIPS * STRIP_VERTICES, "Fractal Waves");
    frwv_model.indices = in_malloc_array<uint16_t>(STRIPS * STRIP_INDICES, "Fractal Waves");
}

static bool has_waves() {
    return op_user_options.waves && !pl_is_rock(fr_planet_type);
}

// ---- the model. It runs towards +z; -y is up.

static void frwv_create_wave_strip(int strip) {
    uint16_t* index = frwv_model.indices + strip * STRIP_INDICES;
    for (int row = 0; row < ROWS; ++row)
        for (int column = 0; column < COLUMNS; ++column) {
            const int here = strip * STRIP_VERTICES + row * COLUMNS + column;
            const bool staggered = row % 2 && column > 0 && column < COLUMNS - 1;
            D3DT_vertex& v = frwv_model.vertices[here] = {};
            v.x = float(2 * column + staggered - 19) * scale;
            v.y = 0.2f * scale;
            v.z = float((0.87 * row - 31.32) * scale);
            v.ny = -1;
            v.u = float(12 * column) / 256;
            v.v = float(5 * row) / 256;
            if (row == ROWS - 1 || column == COLUMNS - 1) continue;
            for (const int offset : {0, 1, COLUMNS, 1, COLUMNS + 1, COLUMNS})
                *index++ = uint16_t(here + offset);
        }
}

static void move_vertex(D3DT_vertex& v, int row, bool at_end, int stage) {
    // By row: how it rises, how far it leans forward, and how it falls.
    constexpr double RISES[ROWS] = {0, -0.2, -0.4, -0.75, -0.9, -1, -1, -0.9, -0.75, -0.4, -0.2, 0};
    constexpr double LEANS[ROWS] = {0, 0.2, 0.4, 0.7, 0.7, 0.7, 0.6, 0.5, 0.4, 0.3, 0.1, 0};
    constexpr double FALLS[ROWS] = {0, 0.2, 0.2, 0.3, 0.3, 0.4, 0.8, 0.9, 0.9, 0.7, 0.5, 0};
    const double s = scale, pace = 0.23925 * s;
    const auto draw_fall = [&] { return s * (mt_rand() % 10 / 6.0) * (6 * FALLS[row] / 40); };
    switch (stage) {
        case RISE:
            v.z = float(v.z + pace);
            v.y = at_end ? 0 : float(v.y + 2 * s * RISES[row] / 40);
            v.v += 0.004f;
            break;
        case LEAN:
            v.z = float(v.z + pace + s * 7 * LEANS[row] / 40);
            v.y = at_end ? 0 : float(v.y + 2 * s * RISES[row] / 60);
            v.v += 0.008f;
            break;
        case BREAK:
            v.y = float(v.y + 2 * draw_fall());
            v.z = float(v.z + (v.y > 0 ? 1.5 : 1) * pace);
            v.y = std::min(v.y, 0.0f);
            break;
        case COLLAPSE:  // what has come down runs back
            v.y = float(v.y + draw_fall());
            v.z = float(v.z + (v.y >= 0 ? -0.5 : 0.5) * pace);
            if (v.y >= 0) v.y = 0.01f;
            break;
    }
}

void frwv_animate_waves() {
    if (!op_user_options.waves) return;
    ++steps;
    const int strips = std::min(steps / STAGE_STEPS, STRIPS);
    frwv_model.vertex_count = strips * STRIP_VERTICES;
    frwv_model.index_count = strips * STRIP_INDICES;
    for (int strip = 0; strip < strips; ++strip) {
        const int age = (steps - (strip + 1) * STAGE_STEPS) % (STAGES * STAGE_STEPS);
        if (age == 0) frwv_create_wave_strip(strip);
        for (int i = 0; i < STRIP_VERTICES; ++i)
            move_vertex(frwv_model.vertices[strip * STRIP_VERTICES + i], i / COLUMNS,
                        i % COLUMNS == 0 || i % COLUMNS == COLUMNS - 1, age / STAGE_STEPS);
    }
}

void frwv_reset_waves() {
    constexpr double OWN_SIZE = 38.1397;
    frwv_model.vertex_count = frwv_model.index_count = steps = 0;
    wave_size = sqrtf(fr_base_face_area) / 16;
    scale = float(wave_size / OWN_SIZE);
    for (int i = 0; i < STRIPS * STAGE_STEPS; ++i) frwv_animate_waves();
}

// ---- places

// All the faces of a base face have its type, also those far inland and out at sea.
static bool is_at_waters_edge(const FRT_face& face) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const auto dry = std::ranges::count_if(face.vertices, [&mesh](int32_t vertex) {
        return mt_vector_length(mesh.positions[vertex]) >= mt_vector_length(mesh.water_positions[vertex]);
    });
    return dry == 1 || dry == 2;
}

// It runs towards the corners that the face's type names as those on the beach, else towards the first.
static void frwv_create_wave(const FRT_face& face, float height) {
    if (!is_at_waters_edge(face)) return;
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const MTT_vector centre = fr_det_face_centre(mesh, face);
    const int named = face.type & 7, beaches = named == 0 || named == 7 ? 1 : named;
    MTT_vector to_beach = {};
    for (int k = 0; k < 3; ++k)
        if (beaches >> k & 1)
            to_beach = mt_add_vector(to_beach, mt_add_vector(mesh.positions[face.vertices[k]], centre, -1));
    const MTT_vector middle = fr_det_world_direction(mesh, centre),
                     heading = fr_det_world_direction(mesh, to_beach);
    FRWVT_wave& wave = frwv_waves[frwv_wave_count++];
    const MTT_vector down = mt_scale_vector(middle, -1);
    mt_det_vector_angles(heading, &down, wave.x_angle, wave.y_angle, wave.z_angle);
    wave.position = mt_add_vector(middle, mt_unit_vector(middle), 2.25 * height);
}

void frwv_create_waves(float height) {
    frwv_wave_count = 0;
    if (!has_waves()) return;
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    for (int i = 0; i < mesh.face_count && frwv_wave_count < FRWV_MAX_WAVES; ++i)
        if (mesh.faces[i].type & PL_SHORE) frwv_create_wave(mesh.faces[i], height);
}

// ---- drawing

static void begin_waves(float strength) {
    constexpr int FOAM_SLOT = 23;  // in the texture table
    d3d_set_material({{1, 1, 1, 0.8f * strength}, {1, 1, 1, 1}, {0.8f, 0.8f, 0.8f, 0.8f}, {}, 50});
    d3d_set_texture(0, bm_textures[FOAM_SLOT].texture);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
}

void rnwv_render_waves(bool secondary_view) {
    if (!has_waves() || frrn_det_water_strength() <= 0) return;
    UT_PERF("frwv_render_waves");
    if (!secondary_view) frwv_animate_waves();
    D3DT_buffer *vertices, *indices;
    if (fr_shown_level < FR_FINEST_LEVEL - 1 || !frwv_model.index_count) return;
    if (sp_det_buffers(frwv_model, vertices, indices)) return;
    const RNT_keep_states keep;
    begin_waves(frrn_det_water_strength());
    for (int i = 0; i < frwv_wave_count; ++i) {
        const FRWVT_wave& wave = frwv_waves[i];
        const MTT_vector place = rn_det_view_place(mt_add_vector(fr_fractal_poly->origin, wave.position));
        if (!scpj_is_in_view(place, wave_size)) continue;
        frrn_set_centre_transform(wave.position, wave.x_angle, wave.y_angle, wave.z_angle);
        d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, 0, frwv_model.index_count);
    }
}

void frwv_draw_wave(const RNT_view& view) {
    frwv_animate_waves();
    if (!frwv_model.index_count) return;
    const RNT_keep_states keep;
    const MTT_vector eye = {0, -0.5f * wave_size, 1.2f * wave_size};
    int32_t x, y, z;
    mt_det_vector_angles(mt_scale_vector(eye, -1), nullptr, x, y, z);
    d3d_set_view_port({view.left, view.top, view.right - view.left, view.bottom - view.top});
    d3d_set_proj_transform();
    d3d_set_view_transform(eye, x, y, z);
    d3d_set_transform(D3D_WORLD, {});
    d3d_clear(false, true, 0, 1);
    d3d_set_light(d3d_make_point_light(mt_scale_vector(eye, 10), 1, 1));
    d3d_enable_light(true);
    begin_waves(1);
    rn_render_poly_def(frwv_model);
    d3d_set_view_port(keep.before.view_port);
    for (const D3DT_transform which : {D3D_VIEW, D3D_PROJECTION})
        d3d_set_transform(which, keep.before.transforms[which]);
}
