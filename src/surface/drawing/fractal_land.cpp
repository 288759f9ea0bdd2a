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
    float distance;  // from the camera to the sphere around the group
    int number;      // index in fr_vb_groups_drawn
};
}  // namespace
static Seen_group seen[FR_GROUPS];
static int seen_count;

// Lists the groups in view, the nearest first: the graphics card spends little time on ground that is hidden
// by ground which has already been drawn.
static void cull_groups() {
    seen_count = 0;
    for (int i = 0; i < FR_GROUPS; ++i) {
        const FRT_vb_group& group = fr_vb_groups_drawn[i];
        if (!group.land_corners) continue;
        const MTT_vector place = rn_det_view_place(fr_det_world_point(*fr_fractal_poly, group.centre));
        if (group.always_drawn)  // some of its faces may lie outside the sphere, near the camera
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

static void set_texture(int stage, int slot) {
    d3d_set_texture(stage, bm_textures[slot].texture);
    d3d_set_sampler_state(stage, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    d3d_set_sampler_state(stage, D3D_ADDRESS, D3D_ADDRESS_WRAP);
}

// When the ground gets finer, its new hills begin flat: split_growth says how far they have risen, 0 to 1.
// The shaders terrain_vs and water_vs read this value from different constants.
static void send_rise_of_new_hills(int constant) {
    const float grown[4] = {fr_viewer.split_growth};
    d3d_set_vertex_constants(constant, grown, 1);
}

// ---- land

// The grain is the fine structure of the ground. The player's settings choose whether the ground always has
// it, or only while the camera is low.
static bool shows_grain() {
    if (op_user_options.high_altitude_detail) return true;
    return fr_planet->atmos_object ? frrn_is_in_atmosphere() : frrn_view_altitude <= 0.3 * fr_planet->radius;
}

static void set_land_textures() {
    // If the ground was shown with a sharper texture of the surroundings (a close-up), and the player has
    // just switched close-ups off, this texture is missing, and that of the whole planet takes its place.
    const bool has_close_up = bm_textures[fr_shown_texture_slot].texture;
    set_texture(0, has_close_up ? fr_shown_texture_slot : FR_PLANET_TEXTURE_SLOT);
    set_texture(1, BM_FINE_GRAIN_SLOT);
    set_texture(2, BM_COARSE_GRAIN_SLOT);
}

// The planet's texture also shows the sea, and is so coarse that the colour of the sea reaches onto dry land.
// So the colour of the beach replaces it when water is drawn over the land.
static void set_ground_constants(bool under_water) {
    const auto beach = [](int shift) { return float(fr_beach_colour >> shift & 255) / 255; };
    const bool sea = under_water && !pl_is_rock(fr_planet->type);  // rock planets have no sea
    // How much of the sea's colour is replaced, 0 to 1
    const double covered = sea ? mt_smooth_step(0.55, 1, frrn_det_water_strength()) : 0;
    // The first value says how near the ground the camera is. There, snow gets its own brightness.
    const float ground[2][4] = {{fr_viewer.near_ground * fr_viewer.relief_growth},
                                {beach(16), beach(8), beach(0), float(covered)}};
    d3d_set_pixel_constants(0, ground[0], 2);
}

void frrn_draw_d3d_fractal_poly(bool under_water) {
    UT_PERF("fr_render_land");
    const RNT_restore_states at_end;
    cull_groups();
    frrn_set_mesh_transform();
    frrn_set_air_constants();
    set_land_textures();
    d3d_set_vertex_shader(sh_shader(SH_TERRAIN_VS));
    set_ground_constants(under_water);
    send_rise_of_new_hills(40);  // vc[40] in the shader terrain_vs

    const float grain_ends = 0.225f * fr_planet->radius;  // from this distance on, terrain_vs shows no grain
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
    // So near the planet, relief_growth is below 1 only in the first frames after the surface was loaded.
    // Water and lava fade in during these frames.
    return float(mt_smooth_step(frrn_atmos_height, 0.55 * frrn_atmos_height, frrn_view_altitude)) *
           fr_viewer.relief_growth;
}

// While the camera comes down, lava appears before the water, because the planet's texture already shows the
// sea, but no lava. (fr_viewer.altitude is the true altitude, frrn_view_altitude is a tenth greater.)
static float det_lava_strength() {
    if (!fr_planet_water || !fr_volcano_done_count) return 0;
    return float(mt_smooth_step(0.2, 0.12, fr_viewer.altitude / fr_planet->radius)) * fr_viewer.relief_growth;
}

// Returns a number that goes from 0.0005 to 0.001 and back within 20 frames.
static float det_swing() {
    const uint32_t beat = main_frame_count % 20;
    return float(beat >= 10 ? beat : 20 - beat) * 0.0001f / 2;
}

static void set_water_level() {
    // `rising` and `falling` are factors for the water's distance from the planet's centre, but the shader
    // water_vs moves the water by only a tenth of what they say.
    // While some corners of the water's faces rise, others fall. Water_vertex::variation
    // (fractal_buffers.cpp) says which.
    const float swing = det_swing(), rising = 1 + swing, falling = 1.0005f - swing;
    const float constants[4] = {rising, falling, frrn_det_water_strength(), det_lava_strength()};
    d3d_set_vertex_constants(40, constants, 1);  // vc[40] in the shader water_vs
}

static void set_water_constants() {
    set_water_level();
    send_rise_of_new_hills(41);  // vc[41] in the shader water_vs
    const MTT_vector to_sun = frrn_det_view_direction_to_sun(),
                     middle = rn_det_view_place(fr_planet->object->position);
    // Waves along both axes make the texture of the ripples sway.
    constexpr float WAVES_U = 138.230072f, WAVES_V = 119.380516f;  // 22 and 19 waves, times 2 pi
    constexpr float SWAY = 0.01f;                       // how far the texture moves, as a share of its width
    constexpr uint32_t FRAMES_U = 264, FRAMES_V = 362;  // time in which a wave runs across the texture
    const float water[4][4] = {{WAVES_U, SWAY, float(main_frame_count % FRAMES_U) / FRAMES_U},
                               {WAVES_V, SWAY, float(main_frame_count % FRAMES_V) / FRAMES_V},
                               {to_sun.x, to_sun.y, to_sun.z},
                               {middle.x, middle.y, middle.z}};
    d3d_set_pixel_constants(0, water[0], 4);
}

void frrn_draw_d3d_fractal_w_poly() {
    if (frrn_det_water_strength() <= 0 && det_lava_strength() <= 0) return;
    UT_PERF("fr_render_land");
    const RNT_restore_states at_end;
    frrn_set_mesh_transform();
    frrn_set_air_constants();
    set_water_constants();
    d3d_set_vertex_shader(sh_shader(SH_WATER_VS));
    d3d_set_pixel_shader(sh_shader(SH_RIPPLE_PS));
    set_texture(0, BM_WATER_SLOT);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    fr_drawn_buffer_count = 0;
    for (const Seen_group* group = seen; group < seen + seen_count; ++group)
        draw_group(fr_water_buffers[group->number], fr_vb_groups_drawn[group->number].water_corners);
    // The water at shores needs a slower shader.
    d3d_set_pixel_shader(sh_shader(SH_SHORE_PS));
    for (const Seen_group* group = seen; group < seen + seen_count; ++group) {
        const FRT_vb_group& drawn = fr_vb_groups_drawn[group->number];
        const int first = drawn.water_corners;  // in the buffer, the shore follows the open water
        draw_group(fr_water_buffers[group->number], drawn.shore_corners, first);
    }
}

// ---- sky

// The sky is a dome of circles at different heights, each divided into sectors.
constexpr int SECTORS = 48, CIRCLES = 32, DOME_CORNERS = SECTORS * (CIRCLES - 1) * 6;

// x and y of a vertex are a direction along the ground. z is its height: 0 at the horizon, 1 overhead. The
// shader sky_vs bends the vertices into a dome.
static FRT_buffers create_dome() {
    D3DT_vertex vertices[CIRCLES * SECTORS] = {};
    uint16_t indices[DOME_CORNERS], *index = indices;
    for (int circle = 0; circle < CIRCLES; ++circle)
        for (int sector = 0; sector < SECTORS; ++sector) {
            const int here = circle * SECTORS + sector, next = circle * SECTORS + (sector + 1) % SECTORS;
            const float rise = float(circle - 1) / (CIRCLES - 2);
            vertices[here].x = in_cos_table[sector * MT_TURN / SECTORS];
            vertices[here].y = in_sin_table[sector * MT_TURN / SECTORS];
            // Circle 0 lies far below the horizon. Most of the others lie close above the horizon.
            vertices[here].z = circle == 0 ? -1 : rise * rise;
            if (circle == 0) continue;
            // Two triangles between this circle and the one below
            for (int corner : {here, next, next - SECTORS, here, next - SECTORS, here - SECTORS})
                *index++ = uint16_t(corner);
        }
    const FRT_buffers dome = {d3d_create_vertex_buffer(sizeof vertices, D3D_MODEL_FORMAT),
                              d3d_create_index_buffer(sizeof indices)};
    d3d_copy_vert_to_vb(dome.vertices, CIRCLES * SECTORS, vertices);
    d3d_copy_index_to_ib(dome.indices, DOME_CORNERS, indices);
    return dome;
}

void frrn_draw_sky() {
    static const FRT_buffers dome = create_dome();
    const RNT_restore_states at_end;
    RNT_poly_object upright;
    // Turns the z axis of the sky's dome away from the planet
    mt_det_vector_angles(rn_det_eye() - fr_planet->object->position, nullptr, upright.x_angle,
                         upright.y_angle, upright.z_angle);
    upright.position = rn_det_eye();
    rn_set_poly_world_transform(upright);
    frrn_set_air_constants();
    d3d_set_vertex_shader(sh_shader(SH_SKY_VS));  // moves the dome far away, so that the land hides it
    d3d_set_pixel_shader(sh_shader(SH_SKY_PS));
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    // The colour of the sky is the light that the air adds. Its alpha says how much the air hides of what
    // lies behind it.
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, dome.vertices, dome.indices, 0, DOME_CORNERS);
}
