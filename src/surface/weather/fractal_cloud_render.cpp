// fractal_cloud_render.cpp: draws clouds as squares that face the camera.
//
// A cloud that looks small on the screen is drawn as a single square with a picture of the whole cloud. A
// larger cloud has a square for each of its puffs. All small clouds together take one draw call, and so do
// all puffs.
#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/picture/shader_lib.h"
#include "planets/atmosphere.h"
#include "player/screen_camera.h"
#include "render/projection.h"
#include "render/render.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/drawing/fractal_light.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "surface/weather/fractal_cloud.h"
#include "surface/weather/fractal_lightning.h"

constexpr float FIRST_SEEN = 0.7f;  // least fr_atmos_factor (it falls with height) at which clouds are drawn

bool frcl_shows_clouds() {
    return op_user_options.render_clouds && fr_atmos_factor >= FIRST_SEEN;
}

bool frcl_is_behind_clouds(const MTT_vector& position) {
    constexpr double HALF_THICKNESS = 0.008;  // half the thickness of the clouds' layer, in planet radii
    if (!frcl_shown_cloud_count || !frrn_shows_land() || !frcl_shows_clouds()) return false;
    // Returns the height above the middle of the layer, in planet radii.
    const auto det_height = [](const MTT_vector& p) {
        return mt_det_distance(p, fr_planet->object->position) / fr_planet->radius - FRCL_HEIGHT;
    };
    const double here = det_height(sc_camera_pos), there = det_height(position);
    return std::min(here, there) < -HALF_THICKNESS && std::max(here, there) > HALF_THICKNESS;
}

// ---- clouds in view

namespace {
struct FRCLT_visible_cloud {
    int32_t cloud;        // index in frcl_shown_clouds
    float screen_radius;  // pixels
    MTT_vector place;     // position in the camera's frame
    MTT_vector up;        // direction away from the planet, in the camera's frame
    float strength;       // how opaque the cloud is, 0 to 1
};
}  // namespace
// Sorted by screen_radius, the smallest first, so that near clouds are drawn over distant ones
static FRCLT_visible_cloud* frcl_visible_clouds;
static int frcl_visible_cloud_count;

void frcl_init_drawing() {
    frcl_visible_clouds = in_malloc_array<FRCLT_visible_cloud>(FRCL_MAX_CLOUDS, "Fractal Visible Cloud");
}

void frcl_clear_visible_clouds() {
    frcl_visible_cloud_count = 0;
}

// Turns a direction from the world's axes into the camera's frame.
static MTT_vector det_view_direction(const MTT_vector& v) {
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    return {v.x * m[0][0] + v.y * m[1][0] + v.z * m[2][0], v.x * m[0][1] + v.y * m[1][1] + v.z * m[2][1],
            v.x * m[0][2] + v.y * m[1][2] + v.z * m[2][2]};
}

// Returns up to which horizontal distance from the camera clouds are visible. Clouds exist only over the
// ground that has been built, and must fade before its edge. `distance` is that between the camera and the
// planet's centre.
static double det_reach(double distance) {
    const double radius = fr_planet->radius;
    const double ground_reach = std::max(fr_det_horizon_radius(distance), fr_min_view_radius);
    // Seen from high up, the clouds end before the edge of the planet.
    return ground_reach - 0.13 * radius * mt_smooth_step(1.05, 1.2, distance / radius);
}

// Returns how opaque a cloud is. Clouds fade with their horizontal distance from the camera, and end at the
// distance `reach`. `from_centre` leads from the planet's centre to the cloud. `down` has length 1 and leads
// from the camera towards the planet's centre.
static double det_edge_fade(const MTT_vector& from_centre, const MTT_vector& down, double reach) {
    MTT_vector aside;  // its length is the cloud's horizontal distance from the camera
    mt_cross_product(from_centre, down, aside);
    return mt_smooth_step(reach, 0.65 * reach, mt_vector_length(aside));
}

static void sort_visible_clouds() {
    std::sort(frcl_visible_clouds, frcl_visible_clouds + frcl_visible_cloud_count,
              [](const FRCLT_visible_cloud& a, const FRCLT_visible_cloud& b) {
                  return a.screen_radius != b.screen_radius ? a.screen_radius < b.screen_radius
                                                            : a.cloud < b.cloud;
              });
}

static void frcl_cull_cloud() {
    UT_PERF("frcl_cull_cloud");
    UT_TRACE("Start Cull Clouds %d TICK %u", frcl_shown_cloud_count, main_frame_ms);
    constexpr float NEAREST = 5;   // least distance from the camera, in world units
    constexpr float SMALLEST = 5;  // least radius on the screen, in pixels
    const MTT_vector centre = rn_det_view_place(fr_fractal_poly->origin), down = mt_unit_vector(centre);
    const double reach = det_reach(mt_vector_length(centre));
    // All clouds appear slowly while the camera comes down to the planet (fr_atmos_factor rises from
    // FIRST_SEEN to 1), and after a planet was loaded.
    const double fade_in = mt_smooth_step(FIRST_SEEN, 1, fr_atmos_factor) * fr_viewer.relief_growth;
    frcl_visible_cloud_count = 0;
    for (int i = 0; i < frcl_shown_cloud_count; ++i) {
        const FRCLT_cloud& cloud = frcl_shown_clouds[i];
        const float radius = frcl_cloud_defs[cloud.def].radius;
        const MTT_vector from_centre = det_view_direction(cloud.position), place = centre + from_centre;
        if (place.z <= NEAREST || !scpj_is_in_view(place, radius)) continue;
        const float screen_radius = radius / place.z * rn_view.focal_length;
        const double strength = fade_in * det_edge_fade(from_centre, down, reach);
        if (screen_radius <= SMALLEST || strength <= 0) continue;
        frcl_visible_clouds[frcl_visible_cloud_count++] = {i, screen_radius, place,
                                                           mt_unit_vector(from_centre), float(strength)};
    }
    sort_visible_clouds();
    UT_TRACE("End Cull Cloud %d out of %d TICK %u", frcl_visible_cloud_count, frcl_shown_cloud_count,
             main_frame_ms);
}

bool frcl_find_lightning_pos(MTT_vector& position) {
    constexpr int FEW = 8;
    if (!frcl_shows_clouds() || !frcl_shown_cloud_count) return false;
    const int cloud = frcl_visible_cloud_count > FEW
                          ? frcl_visible_clouds[mt_random() % frcl_visible_cloud_count].cloud
                          : mt_random() % frcl_shown_cloud_count;
    position = frcl_shown_clouds[cloud].position;
    return true;
}

// ---- squares

namespace {
struct Cloud_vertex {
    MTT_vector position;  // in the camera's frame
    MTT_vector bulge;  // direction from the cloud's middle, which the shader uses as a normal for the light
    uint32_t colour;   // 0xAARRGGBB; only the alpha is used
    float u, v;
};
}  // namespace
constexpr int MAX_SQUARES = 16'384;  // with four vertices each, as many as an index of 16 bits can reach
constexpr int MAX_FAR_CLOUDS = 373;  // greatest number of clouds that are drawn as single squares

static FRT_buffers buffers;
static Cloud_vertex* vertices;  // memory of the vertex buffer while squares are added
static int square_count;

// Begins a new list of squares. Returns false if there is no memory for their vertices.
static bool begin_squares() {
    if (!buffers.vertices) {
        buffers = {d3d_create_vertex_buffer(4 * MAX_SQUARES * sizeof(Cloud_vertex), D3D_TINTED_FORMAT),
                   d3d_create_index_buffer(6 * MAX_SQUARES * sizeof(uint16_t))};
        // The indices never change.
        uint16_t* index = static_cast<uint16_t*>(d3d_lock_buffer(buffers.indices));
        for (int i = 0; index && i < MAX_SQUARES; ++i)
            for (const int corner : {0, 1, 3, 1, 2, 3})  // two triangles make a square
                *index++ = uint16_t(4 * i + corner);
        d3d_unlock_buffer(buffers.indices, 6 * MAX_SQUARES * sizeof(uint16_t));
    }
    square_count = 0;
    vertices = static_cast<Cloud_vertex*>(d3d_lock_buffer(buffers.vertices));
    return vertices;
}

// `radius` is that of the whole cloud. `opacity` (0 to 1) is how opaque the puff is compared with the cloud.
static void add_square(const FRCLT_visible_cloud& cloud, float radius, const FRCLT_cloud_puff& puff,
                       double opacity) {
    constexpr float CORNERS[4][2] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    // A puff shows a quarter of the texture. A little less than 0.5, so that the neighbouring quarter doesn't
    // show at the edge.
    constexpr float QUARTER = 0.4999f;
    // Clouds are flatter along the direction away from the planet.
    const auto flatten = [&up = cloud.up](const MTT_vector& v) {
        return mt_add_vector(v, up, -0.42 * mt_dot_product(v, up));
    };
    const MTT_vector offset = flatten(det_view_direction(puff.offset)), middle = cloud.place + offset;
    // A puff fades when the camera comes near, before it would fill the whole screen.
    const double strength =
        opacity * cloud.strength * mt_smooth_step(1.2 * puff.size, 3 * puff.size, middle.z);
    const uint32_t alpha = uint32_t(strength * 255);
    if (!alpha || !scpj_is_in_view(middle, puff.size)) return;
    Cloud_vertex* vertex = vertices + 4 * square_count++;
    for (const auto& [x, y] : CORNERS) {
        const MTT_vector corner = {(2 * x - 1) * puff.size, (2 * y - 1) * puff.size, 0};
        // The normal for the light points away from the middle of the cloud and of the puff, as if cloud and
        // puff were round.
        const MTT_vector normal =
            mt_add_vector(mt_scale_vector(offset, 0.6 / radius), corner, 0.7 / puff.size);
        *vertex++ = {middle + flatten(corner), normal, alpha << 24, puff.u + x * QUARTER,
                     puff.v + y * QUARTER};
    }
}

static void draw_squares(int slot) {
    d3d_unlock_buffer(buffers.vertices, uint32_t(4 * square_count) * sizeof(Cloud_vertex));
    d3d_set_texture(0, bm_textures[slot].texture);
    if (square_count)
        d3d_draw_index_primitive_vb(D3D_TRIANGLES, buffers.vertices, buffers.indices, 0, 6 * square_count);
}

// Returns up to which radius on the screen, in pixels, a cloud is drawn as a single square. To save time,
// this limit grows with the number of clouds in view.
static double det_far_limit() {
    const int count = frcl_visible_cloud_count;
    const double part = 0.03 * mt_smooth_step(49, 80, count) + 0.02 * mt_smooth_step(99, 130, count) +
                        0.05 * mt_smooth_step(149, 250, count);
    const double limit = part * (rn_view.right - rn_view.left);
    // The list is sorted: only MAX_FAR_CLOUDS clouds look smaller than the cloud with this index.
    return count > MAX_FAR_CLOUDS ? std::min<double>(limit, frcl_visible_clouds[MAX_FAR_CLOUDS].screen_radius)
                                  : limit;
}

static const FRCLT_cloud_def& det_def(const FRCLT_visible_cloud& cloud) {
    return frcl_cloud_defs[frcl_shown_clouds[cloud.cloud].def];
}

// Returns how opaque the puffs of a cloud are, 0 to 1. Below a radius of `limit` pixels, a single square
// slowly replaces them.
static double det_puff_share(const FRCLT_visible_cloud& cloud, double limit) {
    return limit > 0 ? mt_smooth_step(0.75 * limit, limit, cloud.screen_radius) : 1;
}

static void frcl_build_far_cloud_poly(double limit) {
    for (int i = 0; i < frcl_visible_cloud_count && frcl_visible_clouds[i].screen_radius < limit; ++i) {
        const FRCLT_visible_cloud& cloud = frcl_visible_clouds[i];
        const FRCLT_cloud_def& def = det_def(cloud);
        // The whole cloud is drawn like a single puff in its middle.
        add_square(cloud, def.radius, {{}, 0.8f * def.radius, def.u, def.v},
                   1 - det_puff_share(cloud, limit));
    }
}

// If there are too many puffs for the buffer, leaves out the smallest clouds.
static void frcl_build_cloud_def_polys(double limit) {
    const int first = std::max(frcl_visible_cloud_count - MAX_SQUARES / FRCL_PUFFS, 0);
    for (int i = first; i < frcl_visible_cloud_count; ++i) {
        const FRCLT_visible_cloud& cloud = frcl_visible_clouds[i];
        const FRCLT_cloud_def& def = det_def(cloud);
        if (const double share = det_puff_share(cloud, limit))
            for (const FRCLT_cloud_puff& puff : def.puffs) add_square(cloud, def.radius, puff, share);
    }
}

// Pure colours, which would look unnatural, become a white with a little of the sky's colour.
static MTT_vector det_colour() {
    const float* own = fr_planet->atmos.cloud_colour;
    const uint8_t* sky = fr_planet->atmos.sky_colour;
    const MTT_vector colour = {own[0], own[1], own[2]};
    const double sky_part = 0.27 / std::max({sky[0], sky[1], sky[2], uint8_t(1)});
    const MTT_vector pale =
        mt_add_vector({0.73f, 0.73f, 0.73f}, {float(sky[0]), float(sky[1]), float(sky[2])}, sky_part);
    return mt_mix_vectors(colour, pale, 0.82 * plat_det_purity(colour));
}

static void set_cloud_states() {
    frrn_set_air_constants();
    const MTT_vector colour = det_colour();
    const float constants[4] = {colour.x, colour.y, colour.z};
    constexpr int CLOUD_COLOUR = 40;  // number of the constant in the shader cloud_vs
    d3d_set_vertex_constants(CLOUD_COLOUR, constants, 1);
    d3d_set_vertex_shader(sh_shader(SH_CLOUD_VS));
    d3d_set_pixel_shader(sh_shader(SH_CLOUD_PS));
    d3d_set_sampler_state(0, D3D_FILTER, D3D_FILTER_NEAREST_MIPMAP);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
}

void frcl_render_clouds(bool secondary_view) {
    if (!frcl_shows_clouds()) return;
    UT_PERF("frcl_render_cloud");
    UT_TRACE("Start Rendering Clouds");
    frcl_cull_cloud();
    frli_render_lightning(secondary_view);

    const RNT_restore_states at_end;
    set_cloud_states();
    const double limit = det_far_limit();
    if (!begin_squares()) return;
    frcl_build_far_cloud_poly(limit);
    draw_squares(BM_FAR_CLOUD_SLOT);
    begin_squares();  // can't fail here, because the buffer has its memory already
    frcl_build_cloud_def_polys(limit);
    draw_squares(BM_CLOUD_PUFF_SLOT);
}
