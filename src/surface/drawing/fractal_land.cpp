#include "surface/drawing/fractal_land.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/picture/shader_lib.h"
#include "render/projection.h"
#include "render/render.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/drawing/fractal_light.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal_local.h"
#include "surface/fractal_sites.h"

// ---- groups

namespace {
struct Seen_group {
    float distance;  // to its nearest place
    int number;
};
}  // namespace
static Seen_group seen[FR_GROUPS];
static int seen_count;

// The nearest first: what they hide costs little.
static void cull_groups() {
    seen_count = 0;
    for (int i = 0; i < FR_GROUPS; ++i) {
        const FRT_vb_group& group = fr_vb_groups_drawn[i];
        if (!group.land_corners) continue;
        const MTT_vector place = rn_det_view_place(fr_det_world_point(*fr_fractal_poly, group.centre));
        if (group.always_drawn)
            seen[seen_count++] = {0, i};
        else if (scpj_is_in_view(place, group.radius))
            seen[seen_count++] = {mt_vector_length(place) - group.radius, i};
    }
    std::sort(seen, seen + seen_count, [](const Seen_group& a, const Seen_group& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.number < b.number;
    });
}

static void draw_group(const FRT_buffers& buffers, int corners, int first = 0) {
    if (corners > 0)
        d3d_draw_index_primitive_vb(D3D_TRIANGLES, buffers.vertices, buffers.indices, first, corners);
    fr_drawn_buffer_count += corners > 0;
}

static void set_texture(int stage, int slot, uint32_t address) {
    d3d_set_texture(stage, bm_textures[slot].texture);
    d3d_set_sampler_state(stage, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    d3d_set_sampler_state(stage, D3D_ADDRESS, address);
}

static void set_split(int constant) {
    const float grown[4] = {fr_viewer.split_growth};
    d3d_set_vertex_constants(constant, grown, 1);
}

// ---- land

static bool shows_grain() {
    if (op_user_options.high_altitude_detail) return true;
    return fr_planet->atmos_object ? frrn_is_in_atmosphere() : frrn_view_altitude <= 0.3 * fr_planet->radius;
}

void frrn_draw_d3d_fractal_poly(bool under_water) {
    UT_PERF("fr_render_land");
    const RNT_keep_states keep;
    cull_groups();
    frrn_set_mesh_transform();
    frrn_set_air_constants();
    // A window that the player's settings have taken away is missed for one cycle.
    set_texture(0,
                bm_textures[fr_shown_texture_slot].texture ? fr_shown_texture_slot : FR_PLANET_TEXTURE_SLOT,
                D3D_ADDRESS_WRAP);
    set_texture(1, BM_FINE_GRAIN_SLOT, D3D_ADDRESS_MIRROR);
    set_texture(2, BM_COARSE_GRAIN_SLOT, D3D_ADDRESS_WRAP);
    d3d_set_vertex_shader(sh_shader(SH_TERRAIN_VS));
    const auto beach = [](int shift) { return float(fr_beach_colour >> shift & 255) / 255; };
    // As long as it shines through the water, the floor keeps the colour of the sea. Rock worlds have none.
    const bool sea = under_water && !pl_is_rock(fr_planet->type);
    const double covered = sea ? mt_smooth_step(0.55, 1, frrn_det_water_strength()) : 0;
    const float ground[2][4] = {{fr_viewer.near_ground * fr_viewer.relief_growth},
                                {beach(16), beach(8), beach(0), float(covered)}};
    d3d_set_pixel_constants(0, ground[0], 2);
    set_split(40);
    const float grain_ends = 0.225f * fr_planet->radius;  // as terrain_vs has it
    const bool grain = shows_grain() && fr_viewer.altitude - fr_planet->terrain_height < grain_ends;
    fr_drawn_buffer_count = 0;
    for (const Seen_group* group = seen; group < seen + seen_count; ++group) {
        d3d_set_pixel_shader(
            sh_shader(grain && group->distance < grain_ends ? SH_TERRAIN_PS : SH_TERRAIN_FAR_PS));
        draw_group(fr_land_buffers[group->number], fr_vb_groups_drawn[group->number].land_corners);
    }
}

// ---- water

float frrn_det_water_strength() {
    if (!fr_planet_water || !frrn_is_in_atmosphere()) return 0;
    return float(mt_smooth_step(frrn_atmos_height, 0.55 * frrn_atmos_height, frrn_view_altitude)) *
           fr_viewer.relief_growth;
}

// Lava shows from higher up than the sea, whose colour the planet's picture has too.
static float det_lava_strength() {
    if (!fr_planet_water || !fr_volcano_done_count) return 0;
    return float(mt_smooth_step(0.2, 0.12, fr_viewer.altitude / fr_planet->radius)) * fr_viewer.relief_growth;
}

void frrn_draw_d3d_fractal_w_poly() {
    if (frrn_det_water_strength() <= 0 && det_lava_strength() <= 0) return;
    UT_PERF("fr_render_land");
    const RNT_keep_states keep;
    frrn_set_mesh_transform();
    frrn_set_air_constants();
    const uint32_t beat = main_frame_count % 20;
    const float swing = float(beat >= 10 ? beat : 20 - beat) * 0.0001f / 2;
    const float scales[4] = {1 + swing, 1.0005f - swing, frrn_det_water_strength(), det_lava_strength()};
    const MTT_vector to_sun = frrn_det_view_direction_to_sun(),
                     middle = rn_det_view_place(fr_planet->object->position);
    const float water[4][4] = {{138.230072f, 0.01f, float(main_frame_count % 264) / 264},
                               {119.380516f, 0.01f, float(main_frame_count % 362) / 362},
                               {to_sun.x, to_sun.y, to_sun.z},
                               {middle.x, middle.y, middle.z}};
    d3d_set_vertex_constants(40, scales, 1);
    set_split(41);
    d3d_set_pixel_constants(0, water[0], 4);
    d3d_set_vertex_shader(sh_shader(SH_WATER_VS));
    d3d_set_pixel_shader(sh_shader(SH_RIPPLE_PS));
    set_texture(0, BM_WATER_SLOT, D3D_ADDRESS_WRAP);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    fr_drawn_buffer_count = 0;
    for (const Seen_group* group = seen; group < seen + seen_count; ++group)
        draw_group(fr_water_buffers[group->number], fr_vb_groups_drawn[group->number].water_corners);
    d3d_set_pixel_shader(sh_shader(SH_SHORE_PS));
    for (const Seen_group* group = seen; group < seen + seen_count; ++group) {
        const FRT_vb_group& drawn = fr_vb_groups_drawn[group->number];
        draw_group(fr_water_buffers[group->number], drawn.shore_corners, drawn.water_corners);
    }
}

// ---- sky

constexpr int SECTORS = 48, RINGS = 32, DOME_CORNERS = SECTORS * (RINGS - 1) * 6;

// As sky_vs wants it. The first ring lies well below the horizon; the others are densest just above it.
static FRT_buffers make_dome() {
    D3DT_vertex vertices[RINGS * SECTORS] = {};
    uint16_t indices[DOME_CORNERS], *index = indices;
    for (int ring = 0; ring < RINGS; ++ring)
        for (int sector = 0; sector < SECTORS; ++sector) {
            const int here = ring * SECTORS + sector, next = ring * SECTORS + (sector + 1) % SECTORS;
            const float rise = float(ring - 1) / (RINGS - 2);
            vertices[here].x = in_cos_table[sector * MT_TURN / SECTORS];
            vertices[here].y = in_sin_table[sector * MT_TURN / SECTORS];
            vertices[here].z = ring == 0 ? -1 : rise * rise;
            if (ring == 0) continue;
            for (int corner : {here, next, next - SECTORS, here, next - SECTORS, here - SECTORS})
                *index++ = uint16_t(corner);
        }
    const FRT_buffers dome = {d3d_create_vertex_buffer(sizeof vertices, D3D_MODEL_FORMAT),
                              d3d_create_index_buffer(sizeof indices)};
    d3d_copy_vert_to_vb(dome.vertices, RINGS * SECTORS, vertices);
    d3d_copy_index_to_ib(dome.indices, DOME_CORNERS, indices);
    return dome;
}

void frrn_draw_sky() {
    static const FRT_buffers dome = make_dome();
    const RNT_keep_states keep;
    RNT_poly_object upright;
    mt_det_vector_angles(rn_det_eye() - fr_planet->object->position, nullptr, upright.x_angle,
                         upright.y_angle, upright.z_angle);
    upright.position = rn_det_eye();
    rn_set_poly_world_transform(upright);
    frrn_set_air_constants();
    d3d_set_vertex_shader(sh_shader(SH_SKY_VS));
    d3d_set_pixel_shader(sh_shader(SH_SKY_PS));
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, dome.vertices, dome.indices, 0, DOME_CORNERS);
}
