#include "render/render_solar_sys.h"

#include <algorithm>
#include <cmath>

#include "device/bmp.h"
#include "device/shader_lib.h"
#include "options/options.h"
#include "planets/near_planet.h"
#include "planets/nebula.h"
#include "planets/planet_sphere.h"
#include "render/render.h"
#include "starmap/sky.h"

// ---- the backdrop

// The texture in these colours, whatever light there is.
static void set_unlit(float red, float green, float blue, float alpha = 1) {
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_SPECULAR, 0);
    d3d_set_render_state(D3D_FOG, 0);
    d3d_set_material({{0, 0, 0, alpha}, {}, {}, {red, green, blue, 1}, 50});
}

static void set_unlit(uint32_t colour) {
    set_unlit(float(colour >> 16 & 255) / 255, float(colour >> 8 & 255) / 255, float(colour & 255) / 255);
}

static void set_backdrop() {
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);  // seen from within
}

// Where a point of the world lies for the camera: z ahead.
static MTT_vector det_view_place(const MTT_vector& p) {
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    float v[3];
    for (int j = 0; j < 3; ++j)
        v[j] = float(double(p.x) * m[0][j] + double(p.y) * m[1][j] + double(p.z) * m[2][j] + m[3][j]);
    return {v[0], v[1], v[2]};
}

static MTT_vector det_camera() {
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    float p[3];
    for (int i = 0; i < 3; ++i)
        p[i] = float(-(double(m[3][0]) * m[i][0] + double(m[3][1]) * m[i][1] + double(m[3][2]) * m[i][2]));
    return {p[0], p[1], p[2]};
}

void rnsl_render_nebula() {
    const float* brightness = rn_nebula_brightness;
    if (std::max({brightness[0], brightness[1], brightness[2]}) < 0.05f) return;
    const RNT_keep_states keep;
    set_backdrop();
    const float factor = op_user_options.nebula_lighting;
    set_unlit(brightness[0] * factor, brightness[1] * factor, brightness[2] * factor);
    RNT_poly_object nebula;
    nebula.position = det_camera();
    nebula.model = nb_bnebula_poly_def;
    rn_render_poly(nebula);
}

void rnsl_render_distant_stars(const MTT_vector& centre, uint32_t colour) {
    const RNT_keep_states keep;
    set_backdrop();
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ONE);
    set_unlit(colour);
    RNT_poly_object sky;
    sky.position = centre;
    sky.model = gl_bright_sky_row;
    rn_render_poly(sky);
    const INT_d3d_poly_def* faint = sp_find_model(gl_faint_sky_row);
    if (!faint) return;
    d3d_set_texture(0, bm_textures[faint->texture].texture);
    if (faint->own_buffers)
        d3d_draw_primitive_vb(D3D_POINTS, faint->vertex_buffer, 0, faint->vertex_count);
    else
        d3d_draw_primitive(D3D_POINTS, D3D_MODEL_FORMAT, faint->vertices, faint->vertex_count);
}

// ---- the sun

void rnsl_render_sun(const PLT_planet& sun, uint32_t colour) {
    if (!sun.object) return;
    const INT_d3d_poly_def* model = sp_find_model(sun.object->model);
    if (!model) return;
    const RNT_keep_states keep;
    set_unlit(0xffffff);
    rn_render_poly(*sun.object);

    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_TEST, 0);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_ONE);
    set_unlit(float(colour >> 16 & 255) / 255, float(colour >> 8 & 255) / 255, float(colour & 255) / 255,
              0.15f);
    constexpr float CORONA_SIZE = 2.5f;  // sun radii
    RNT_poly_object corona = *sun.object;
    corona.model = pl_sun_corona;
    corona.scale = sun.object->scale * model->radius * CORONA_SIZE;
    rn_render_poly(corona);
}

// ---- planets

static void render_ring(const PLT_planet& body) {
    const RNT_keep_states keep;
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    constexpr float OPACITY = 0.7f;
    set_unlit(1, 1, 1, OPACITY);
    RNT_poly_object ring = *body.object;
    ring.model = uint16_t(body.model_slot);
    ring.texture = 0;
    rn_render_poly_alpha_blend(ring);
}

void rnsl_render_planet(const PLT_planet& body) {
    if (!body.object) return;
    d3d_clear(false, true, 0, 1);
    RNT_poly_object ground = *body.object;
    ground.texture = uint16_t(pltx_select_planet_text(body, body.texture_slot));
    rn_render_poly(ground);
    if (body.atmos_object) {
        const RNT_keep_states keep;
        d3d_set_render_state(D3D_DEPTH_WRITE, 0);
        rn_set_blending(D3D_BLEND_SOURCE_COLOUR, D3D_BLEND_ONE);
        rnsl_render_planet_atmos(body);
    }
    if (body.ring && body.model_slot >= 0) render_ring(body);
}

void rnsl_render_planet_atmos(const PLT_planet& body) {
    const INT_d3d_poly_def* shell = body.atmos_object ? sp_find_model(body.atmos_object->model) : nullptr;
    const INT_d3d_poly_def* ground = body.object ? sp_find_model(body.object->model) : nullptr;
    if (!shell || !ground) return;
    const D3DT_states& states = d3d_states();
    const D3DT_shader* const before = states.pixel_shader;
    const float radius = shell->radius * body.atmos_object->scale;
    const auto& projection = states.transforms[D3D_PROJECTION].m;
    const D3DT_view_port& port = states.view_port;
    const float width = float(port.width), height = float(port.height);
    const MTT_vector middle = det_view_place(body.atmos_object->position);
    const float constants[4][4] = {
        {2 / width / projection[0][0], -2 / height / projection[1][1],
         (-2 * float(port.x) / width - 1 - projection[2][0]) / projection[0][0],
         (2 * float(port.y) / height + 1 - projection[2][1]) / projection[1][1]},
        {middle.x / radius, middle.y / radius, middle.z / radius, body.radius * body.object->scale / radius},
        {body.atmos.shell_colour[0], body.atmos.shell_colour[1], body.atmos.shell_colour[2], 1},
        {body.atmos.cloud_colour[0], body.atmos.cloud_colour[1], body.atmos.cloud_colour[2], 1},
    };
    d3d_set_pixel_constants(0, constants[0], 4);
    d3d_set_pixel_shader(sh_shader(SH_AIR_PS));
    rn_set_plain_material();
    RNT_poly_object air = *body.atmos_object;
    air.texture = uint16_t(body.atmos_type);
    rn_render_poly(air);
    d3d_set_pixel_shader(before);
}
