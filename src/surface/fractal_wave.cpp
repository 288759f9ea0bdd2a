#include "surface/fractal_wave.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "planets/planet.h"
#include "planets/planet_solid.h"
#include "render/projection.h"
#include "render/render.h"
#include "surface/drawing/fractal_land.h"
#include "surface/drawing/fractal_render.h"
#include "surface/drawing/shore.h"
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

// It breaks where the water ends on the way from the face's wet corners to the dry ones.
static void frwv_create_wave(const FRT_face& face, float sunk) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    struct {
        MTT_vector place;
        float depth, reach;
        int corners;
    } land = {}, sea = {};  // sums over their corners, then means
    for (const int32_t v : face.vertices) {
        const float depth = mt_vector_length(mesh.water_positions[v]) - mt_vector_length(mesh.positions[v]);
        auto& side = depth > 0 ? sea : land;
        side = {side.place + mesh.water_positions[v], side.depth + depth,
                side.reach + fr_det_water_reach(depth), side.corners + 1};
    }
    if (!land.corners || !sea.corners) return;  // a base face's type goes to all its faces, also far inland
    for (auto* side : {&land, &sea}) {
        side->place = mt_scale_vector(side->place, 1.0 / side->corners);
        side->depth /= float(side->corners);
        side->reach /= float(side->corners);
    }

    constexpr float DEEP = 100;
    if (sea.depth < DEEP) return;  // where the water has holes, one would see what lies below it

    constexpr int STEPS = 16;
    MTT_vector place;
    for (int step = 1;; ++step) {
        if (step > STEPS) return;  // too shallow
        const float share = float(step) / STEPS;
        place = mt_mix_vectors(land.place, sea.place, share);
        if (fr_shows_water(place, std::lerp(land.depth, sea.depth, share), share * sea.reach)) break;
    }

    const double run_out = 20 * double(scale);  // 12 beyond its own place, and room for small bays
    const MTT_vector heading = mt_unit_vector(fr_det_world_direction(mesh, land.place - sea.place));
    const MTT_vector at = mt_add_vector(fr_det_world_direction(mesh, place), heading, -run_out);
    const MTT_vector down = mt_scale_vector(mt_unit_vector(at), -1);
    FRWVT_wave& wave = frwv_waves[frwv_wave_count++];
    mt_det_vector_angles(heading, &down, wave.x_angle, wave.y_angle, wave.z_angle);
    wave.position = mt_add_vector(at, down, sunk);
}

void frwv_create_waves(float sunk) {
    frwv_wave_count = 0;
    if (!has_waves()) return;
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    for (int i = 0; i < mesh.face_count && frwv_wave_count < FRWV_MAX_WAVES; ++i)
        if (mesh.faces[i].type & PL_SHORE) frwv_create_wave(mesh.faces[i], sunk);
}

// ---- drawing

static void begin_waves(float strength) {
    d3d_set_material({{1, 1, 1, 0.8f * strength}, {1, 1, 1, 1}, {0.8f, 0.8f, 0.8f, 0.8f}, {}, 50});
    d3d_set_texture(0, bm_textures[BM_FOAM_SLOT].texture);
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
        const MTT_vector place = rn_det_view_place(fr_fractal_poly->origin + wave.position);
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
    d3d_clear_depth();
    d3d_set_light(d3d_make_point_light(mt_scale_vector(eye, 10), 1, 1));
    d3d_enable_light(true);
    begin_waves(1);
    rn_render_poly_def(frwv_model);
    d3d_set_view_port(keep.before.view_port);
    for (const D3DT_transform which : {D3D_VIEW, D3D_PROJECTION})
        d3d_set_transform(which, keep.before.transforms[which]);
}
