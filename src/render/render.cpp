// render.cpp: the pools of drawables (models with a position and angles) and of lines, the light, and how one
// drawable is drawn.
#include "render/render.h"

#include <algorithm>
#include <cfloat>
#include <cstring>

#include "base/memory.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/shader_lib.h"
#include "render/projection.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"
#include "weapons/trails.h"

// ---- pools

RNT_poly_object* in_polygons;
RNT_line* in_lines;

namespace {
struct RNT_sprite {  // a textured rectangle
    D3DT_vertex corners[4];
};
}  // namespace
static RNT_sprite* sprites;
static int sprite_count;

void rn_init() {
    in_polygons = in_malloc_array<RNT_poly_object>(RN_MAX_POLYGONS + 1, "Polygons");  // the last isn't used
    in_lines = in_malloc_array<RNT_line>(RN_MAX_LINES, "Lines");
    sprites = in_malloc_array<RNT_sprite>(RN_MAX_SPRITES, "D3D Vertices");
    scpj_init();
    hwgn_init_sparks();
    hwgn_init_shots();
    hwms_init_missiles();
    hwvp_init_poly_defs();
    pt_init();
    hwex_init_debris();
}

void rn_clear_pools() {
    for (int i = 0; i <= RN_MAX_POLYGONS; ++i) in_polygons[i].in_use = 0;
    for (int i = 0; i < RN_MAX_LINES; ++i) in_lines[i].in_use = 0;
}

void rn_reposition(const MTT_vector& offset) {
    const auto shift = [&offset](MTT_vector& position) { position = position + offset; };
    for (int i = 0; i < RN_MAX_POLYGONS; ++i)
        if (in_polygons[i].in_use) shift(in_polygons[i].position);
    for (int i = 0; i < RN_MAX_LINES; ++i) {
        if (!in_lines[i].in_use) continue;
        shift(in_lines[i].from);
        shift(in_lines[i].to);
    }
    shift(rn_sun_position);
}

// Begins to search behind the drawable that was taken last, because the next free one is probably there.
RNT_poly_object* rn_take_polygon() {
    static int last = RN_MAX_POLYGONS - 1;
    static bool was_full;
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) {
        last = (last + 1) % RN_MAX_POLYGONS;
        if (in_polygons[last].in_use) continue;
        was_full = false;
        in_polygons[last] = {};
        in_polygons[last].in_use = 1;
        return &in_polygons[last];
    }
    if (!was_full) UT_ERROR("No free Polygons");  // logged once, not for every fragment of an explosion
    was_full = true;
    return nullptr;
}

// ---- light and colours of the scene

MTT_vector rn_sun_position;
float rn_sun_colour[3] = {1, 1, 1}, rn_sun_specular[3] = {1, 1, 1};
float rn_sky_light_colour[3], rn_ambient_from_sky[3];
uint8_t rn_ambient_colour[3] = {64, 64, 64};
uint32_t rn_ambient_value = 0xffffff;
float rn_nebula_brightness[3] = {1, 1, 1};
uint32_t rn_star_colour = 0xffffff, rn_clear_colour;
int32_t rn_fog_enable;
uint32_t rn_fog_colour;
float rn_fog_start = FLT_MAX, rn_fog_end = FLT_MAX, rn_haze_dist1 = FLT_MAX, rn_haze_dist2 = FLT_MAX;
int32_t rn_lights_on;

void rn_reset_scene_values() {
    for (int i = 0; i < 3; ++i) rn_sun_colour[i] = rn_sun_specular[i] = rn_nebula_brightness[i] = 1;
    std::fill_n(rn_ambient_from_sky, 3, 0.0f);
    rn_ambient_value = rn_star_colour = 0xffffff;
    rn_clear_colour = 0;
    rn_fog_enable = 0;
    rn_fog_colour = 0;
    rn_fog_start = rn_fog_end = rn_haze_dist1 = rn_haze_dist2 = FLT_MAX;
}

static void set_coloured_light(D3DT_light light, const float diffuse[3], const float specular[3]) {
    for (int i = 0; i < 3; ++i) {
        light.diffuse[i] *= diffuse[i];
        light.specular[i] *= specular[i];
    }
    d3d_set_light(light);
}

void rn_set_sun_light(float diffuse, float specular) {
    set_coloured_light(d3d_make_point_light(rn_sun_position, diffuse, specular), rn_sun_colour,
                       rn_sun_specular);
}

void rn_set_sky_light() {
    set_coloured_light(d3d_make_point_light(rn_sun_position, 1, 1), rn_sky_light_colour, rn_sky_light_colour);
}

void rn_set_plain_material() {
    d3d_set_material({.diffuse = {1, 1, 1, 1},
                      .ambient = {1, 1, 1, 1},
                      .specular = {1, 1, 1, 1},
                      .emissive = {},
                      .power = 50});
}

uint32_t rn_packed_ambient() {
    uint32_t rgb = 0;
    for (int i = 0; i < 3; ++i)
        rgb = rgb << 8 | std::min(rn_ambient_colour[i] + uint32_t(255 * rn_ambient_from_sky[i]), 255u);
    return rgb;
}

// ---- states

RNT_restore_states::RNT_restore_states() : before(d3d_states()) {}

RNT_restore_states::~RNT_restore_states() {
    const D3DT_states& now = d3d_states();
    for (uint32_t i = 0; i < D3D_STATE_LIMIT; ++i)  // there are many, so set only those that have changed
        if (now.render[i] != before.render[i]) d3d_set_render_state(i, before.render[i]);
    d3d_set_transform(D3D_WORLD1, before.transforms[D3D_WORLD1]);  // the second world matrix
    d3d_enable_light(before.light_on);
    for (int i = 0; i < D3D_STAGES; ++i) {
        const auto& stage = before.stages[i];
        if (i > 0) d3d_set_texture(i, stage.texture);
        for (int k = 0; k < D3D_STAGE_STATES; ++k)
            d3d_set_stage_state(i, D3DT_stage_state(k), stage.states[k]);
        for (int k = 0; k < D3D_SAMPLER_STATES; ++k)
            d3d_set_sampler_state(i, D3DT_sampler_state(k), stage.samplers[k]);
    }
    d3d_set_vertex_shader(before.vertex_shader);
    d3d_set_pixel_shader(before.pixel_shader);
}

// The last row of the view matrix is the way from the camera to the world's origin, along the camera's axes.
// The loop reverses this way, and turns it to the world's axes.
MTT_vector rn_det_eye() {
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    double eye[3] = {};
    for (int i = 0; i < 3; ++i)
        for (int k = 0; k < 3; ++k) eye[i] -= double(m[3][k]) * m[i][k];
    return {float(eye[0]), float(eye[1]), float(eye[2])};
}

MTT_vector rn_det_view_place(const MTT_vector& p) {
    const auto& m = d3d_states().transforms[D3D_VIEW].m;
    float v[3];
    for (int j = 0; j < 3; ++j)
        v[j] = float(double(p.x) * m[0][j] + double(p.y) * m[1][j] + double(p.z) * m[2][j] + m[3][j]);
    return {v[0], v[1], v[2]};
}

void rn_set_blending(uint32_t source, uint32_t destination) {
    d3d_set_render_state(D3D_BLEND, source != D3D_BLEND_ONE || destination != D3D_BLEND_ZERO);
    d3d_set_render_state(D3D_SOURCE_BLEND, source);
    d3d_set_render_state(D3D_DESTINATION_BLEND, destination);
}

// ---- drawing one drawable

void rn_set_poly_world_transform(const RNT_poly_object& object) {
    D3DT_matrix world;
    d3d_create_world_matrix(object.position, object.scale, object.x_angle, object.y_angle, object.z_angle,
                            world);
    d3d_set_transform(D3D_WORLD, world);
}

MTT_vector rn_det_place(const RNT_poly_object& object, MTT_vector point) {
    point = {point.x * object.scale, point.y * object.scale, point.z * object.scale};
    mt_rotate_point(point, object.x_angle, object.y_angle, object.z_angle);
    return object.position + point;
}

// In a model without indices, every three vertices are a triangle.
void rn_render_poly_def(const INT_d3d_poly_def& model) {
    if (!model.index_count) {
        if (model.own_buffers)
            d3d_draw_primitive_vb(D3D_TRIANGLES, model.vertex_buffer, 0, model.vertex_count);
        else
            d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, model.vertices, model.vertex_count);
        return;
    }
    D3DT_buffer *vertices, *indices;
    if (sp_det_buffers(model, vertices, indices)) return;  // an error was logged
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, 0, model.index_count);
}

// Returns the slot of the drawable's texture, 0 for none.
static uint16_t det_texture(const RNT_poly_object& object, const INT_d3d_poly_def& model) {
    return object.no_texture ? 0 : object.texture ? object.texture : model.texture;
}

// Sets texture and world matrix for the drawable. Returns its model, or null if it has none.
static const INT_d3d_poly_def* set_object(const RNT_poly_object& object) {
    const INT_d3d_poly_def* model = sp_find_model(object.model);
    if (!model) return nullptr;
    const uint16_t slot = det_texture(object, *model);
    d3d_set_texture(0, slot ? bm_textures[slot].texture : nullptr);
    d3d_set_sampler_state(0, D3D_ADDRESS, object.address);
    rn_set_poly_world_transform(object);
    return model;
}

// Some pixel shaders turn the black pixels of the texture into holes or lamps. To find exactly these pixels,
// they get the same texture a second time (as texture 1), without the filtering that mixes neighbouring
// pixels.
static void render_through(SHT_shader shader, const RNT_poly_object& object) {
    const RNT_restore_states at_end;
    const INT_d3d_poly_def* model = set_object(object);
    if (!model) return;
    d3d_set_texture(1, d3d_states().stages[0].texture);
    d3d_set_sampler_state(1, D3D_FILTER, D3D_FILTER_POINT);
    d3d_set_sampler_state(1, D3D_ADDRESS, object.address);
    // For some textures with transparent parts there is a better shader, which doesn't flicker at a distance.
    if (shader == SH_COLOUR_KEY_PS && bm_textures[det_texture(object, *model)].flags & D3D_TEXTURE_CUT_OUT)
        shader = SH_CUT_OUT_PS;
    d3d_set_pixel_shader(sh_shader(shader));
    rn_render_poly_def(*model);
}

void rn_render_poly_alpha_blend(const RNT_poly_object& object) {
    render_through(SH_ALPHA_BLEND_PS, object);
}

void rn_render_poly_colour_key(const RNT_poly_object& object) {
    render_through(SH_COLOUR_KEY_PS, object);
}

static void render_glowing(const RNT_poly_object& object) {
    const RNT_restore_states at_end;
    static const float LAMP_COLOUR[4] = {1, 1, 0.7f, 1};  // a warm white
    d3d_set_pixel_constants(0, LAMP_COLOUR, 1);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);
    render_through(SH_GLOW_PS, object);
}

// The caller restores blending and culling afterwards.
static void set_mode(const RNT_poly_object& object) {
    const int mode = object.mode;
    if (mode == RN_KEEP) return;
    if (mode == RN_TWO_SIDED || mode == RN_ALPHA_TWO_SIDED) d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    if (mode == RN_ALPHA || mode == RN_ALPHA_TWO_SIDED || mode == RN_ALPHA_PERCENT)
        rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA);
    else
        rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);
    if (mode != RN_ALPHA_PERCENT) return;
    D3DT_material material = d3d_states().material;
    material.diffuse[3] = float(object.alpha_percent) / 100;
    d3d_set_material(material);
}

void rn_render_poly(const RNT_poly_object& object) {
    if (object.mode == RN_SELF_LIT && rn_lights_on) return render_glowing(object);
    const uint32_t* before = d3d_states().render;
    const uint32_t cull = before[D3D_CULL], blend = before[D3D_BLEND], source = before[D3D_SOURCE_BLEND],
                   destination = before[D3D_DESTINATION_BLEND];
    const uint32_t address = d3d_states().stages[0].samplers[D3D_ADDRESS];
    const INT_d3d_poly_def* model = set_object(object);
    if (!model) return;
    set_mode(object);
    rn_render_poly_def(*model);
    d3d_set_sampler_state(0, D3D_ADDRESS, address);
    d3d_set_render_state(D3D_CULL, cull);
    d3d_set_render_state(D3D_BLEND, blend);
    d3d_set_render_state(D3D_SOURCE_BLEND, source);
    d3d_set_render_state(D3D_DESTINATION_BLEND, destination);
}

// ---- sprites

void rn_add_sprite_vertices(float width, float height, const MTT_vector& position, int32_t x_angle,
                            int32_t y_angle, int32_t z_angle) {
    if (sprite_count == RN_MAX_SPRITES) return;
    // The three directions are kept for the next call, because most sprites have the same angles as the
    // previous sprite.
    static int32_t angles[3] = {-1};  // -1: there was no sprite yet
    static MTT_vector right, down, back;
    if (x_angle != angles[0] || y_angle != angles[1] || z_angle != angles[2]) {
        angles[0] = x_angle, angles[1] = y_angle, angles[2] = z_angle;
        right = {1, 0, 0}, down = {0, 1, 0}, back = {0, 0, -1};
        for (MTT_vector* axis : {&right, &down, &back}) mt_rotate_point(*axis, x_angle, y_angle, z_angle);
    }
    const auto corner = [&](float u, float v) {
        const float across = (u - 0.5f) * width, below = (v - 0.5f) * height;  // distance from the middle
        return D3DT_vertex{position.x + across * right.x + below * down.x,
                           position.y + across * right.y + below * down.y,
                           position.z + across * right.z + below * down.z,
                           back.x,
                           back.y,
                           back.z,
                           u,
                           v};
    };
    sprites[sprite_count++] = {{corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)}};
}

static D3DT_buffer* make_sprite_indices() {
    static uint16_t indices[RN_MAX_SPRITES * 6];
    for (int i = 0; i < RN_MAX_SPRITES; ++i)
        for (int k = 0; k < 6; ++k) {
            constexpr int CORNERS[6] = {0, 1, 3, 2, 3, 1};  // two triangles
            indices[i * 6 + k] = uint16_t(i * 4 + CORNERS[k]);
        }
    D3DT_buffer* buffer = d3d_create_index_buffer(sizeof indices);
    d3d_copy_index_to_ib(buffer, RN_MAX_SPRITES * 6, indices);
    return buffer;
}

void rn_render_sprites() {
    if (!sprite_count) return;
    static D3DT_buffer* vertices =
        d3d_create_vertex_buffer(RN_MAX_SPRITES * sizeof(RNT_sprite), D3D_MODEL_FORMAT);
    static D3DT_buffer* indices = make_sprite_indices();
    d3d_copy_vert_to_vb(vertices, uint32_t(sprite_count) * 4, sprites[0].corners);
    D3DT_matrix world;  // changes nothing: the sprites' corners are positions in the world
    d3d_set_transform(D3D_WORLD, world);
    d3d_draw_index_primitive_vb(D3D_TRIANGLES, vertices, indices, 0, sprite_count * 6);
    sprite_count = 0;
}
