// d3d_lib_state.cpp: the record of states that callers write, and what a draw makes of it.
#include <algorithm>
#include <cstring>

#include "device/d3d_lib_local.h"
#include "frame/utility.h"

struct Stage {
    D3DT_texture* texture;
    uint32_t states[3];    // D3DT_stage_state
    uint32_t samplers[2];  // D3DT_sampler_state
};
static struct {
    uint32_t render[D3D_STATE_LIMIT];  // by D3DT_state
    D3DT_matrix transforms[D3D_TRANSFORMS];
    D3DT_view_port view_port;
    D3DT_material material;
    D3DT_light light;
    bool light_on;
    Stage stages[D3D_STAGES];
    const D3DT_shader *vertex_shader, *pixel_shader;
    float vertex_constants[D3D_VERTEX_CONSTANTS][4], pixel_constants[D3D_PIXEL_CONSTANTS][4];
} wanted;
static D3DT_uniforms uniforms;  // the same for the shaders
static bool changed;            // since they were worked out

static GLuint samplers[2][2][4];  // by mipmaps, filter and address: made when first used

template <typename T>
static void set(T& field, const T& value) {
    if (!memcmp(&field, &value, sizeof value)) return;
    field = value;
    changed = true;
}

static uint32_t float_bits(float f) {
    uint32_t bits;
    memcpy(&bits, &f, sizeof bits);
    return bits;
}

void d3d_reset_states() {
    wanted = {};
    changed = true;
    uint32_t* r = wanted.render;
    r[D3D_CULL] = D3D_CULL_CLOCKWISE;
    r[D3D_LIGHTING] = r[D3D_DEPTH_TEST] = r[D3D_DEPTH_WRITE] = 1;
    r[D3D_SOURCE_BLEND] = D3D_BLEND_ONE;
    r[D3D_DESTINATION_BLEND] = D3D_BLEND_ZERO;
    r[D3D_FOG_END] = float_bits(1);
    wanted.view_port = {0, 0, d3d_screen_width, d3d_screen_height};
    wanted.material = {{1, 1, 1, 1}, {1, 1, 1, 1}, {}, {}, 50};
    wanted.light = {
        D3D_DIRECTIONAL_LIGHT, {1, 1, 1, 1}, {}, {}, {0, 0, 0}, {0, 0, 1}, 1e19f, 1, {1, 0, 0}, 0, 0};
    for (Stage& s : wanted.stages) s = {nullptr, {}, {D3D_FILTER_LINEAR, D3D_ADDRESS_WRAP}};
    wanted.stages[0].states[D3D_COLOUR_OPERATION] = D3D_OP_MODULATE;
}

int d3d_set_render_state(uint32_t state, uint32_t value) {
    if (state == D3D_NO_STATE) return 0;
    if (state >= D3D_STATE_LIMIT) {
        UT_ERROR("Failed to set Render State %x to %x", state, value);
        return 1;
    }
    set(wanted.render[state], value);
    return 0;
}

void d3d_set_transform(D3DT_transform which, const D3DT_matrix& m) {
    set(wanted.transforms[which], m);
}

void d3d_set_view_port(const D3DT_view_port& port) {
    set(wanted.view_port, port);
}

void d3d_set_material(const D3DT_material& material) {
    set(wanted.material, material);
}

void d3d_set_light(const D3DT_light& light) {
    set(wanted.light, light);
}

void d3d_enable_light(bool on) {
    set(wanted.light_on, on);
}

void d3d_set_stage_state(int stage, D3DT_stage_state state, uint32_t value) {
    set(wanted.stages[stage].states[state], value);
}

void d3d_set_sampler_state(int stage, D3DT_sampler_state state, uint32_t value) {
    set(wanted.stages[stage].samplers[state], value);
}

void d3d_set_texture(int stage, D3DT_texture* texture) {
    set(wanted.stages[stage].texture, texture);
}

void d3d_forget_texture(const D3DT_texture* texture) {
    for (Stage& s : wanted.stages)
        if (s.texture == texture) set(s.texture, static_cast<D3DT_texture*>(nullptr));
}

void d3d_set_vertex_shader(const D3DT_shader* shader) {
    set(wanted.vertex_shader, shader);
}

void d3d_set_pixel_shader(const D3DT_shader* shader) {
    set(wanted.pixel_shader, shader);
}

void d3d_set_vertex_constants(int first, const float* values, int count) {
    memcpy(wanted.vertex_constants[first], values, size_t(count) * sizeof *wanted.vertex_constants);
}

void d3d_set_pixel_constants(int first, const float* values, int count) {
    memcpy(wanted.pixel_constants[first], values, size_t(count) * sizeof *wanted.pixel_constants);
}

static void set_colour(float out[4], uint32_t rgb) {
    for (int i = 0; i < 3; ++i) out[i] = float(rgb >> (16 - 8 * i) & 255) / 255;
    out[3] = 1;
}

static float to_float(uint32_t bits) {
    float f;
    memcpy(&f, &bits, sizeof f);
    return f;
}

static void det_light() {
    const D3DT_light& l = wanted.light;
    const bool point = l.type != D3D_DIRECTIONAL_LIGHT;
    const double from[4] = {point ? l.position.x : -l.direction.x, point ? l.position.y : -l.direction.y,
                            point ? l.position.z : -l.direction.z, point ? 1.0 : 0.0};
    const D3DT_matrix& view = wanted.transforms[D3D_VIEW];
    for (int j = 0; j < 4; ++j) {
        double sum = 0;
        for (int i = 0; i < 4; ++i) sum += from[i] * view.m[i][j];
        uniforms.light_place[j] = float(sum);
    }
    for (int i = 0; i < 4; ++i) {
        uniforms.light_diffuse[i] = wanted.light_on ? l.diffuse[i] : 0;
        uniforms.light_specular[i] = wanted.light_on ? l.specular[i] : 0;
        uniforms.light_ambient[i] = wanted.light_on ? l.ambient[i] : 0;
    }
    uniforms.light_reach[0] = l.range;
    for (int i = 0; i < 3; ++i) uniforms.light_reach[i + 1] = l.attenuation[i];
}

static void det_uniforms() {
    const uint32_t* r = wanted.render;
    const D3DT_matrix* t = wanted.transforms;
    uniforms.world_view0 = t[D3D_WORLD] * t[D3D_VIEW];
    uniforms.world_view1 = t[D3D_WORLD1] * t[D3D_VIEW];
    uniforms.projection = t[D3D_PROJECTION];
    uniforms.blend_worlds = int32_t(r[D3D_BLEND_WORLDS]);
    uniforms.lighting = int32_t(r[D3D_LIGHTING]);
    uniforms.specular_on = int32_t(r[D3D_SPECULAR]);
    uniforms.material = wanted.material;
    uniforms.from_vertex[0] = float(r[D3D_DIFFUSE_SOURCE]);
    uniforms.from_vertex[1] = float(r[D3D_AMBIENT_SOURCE]);
    uniforms.from_vertex[2] = float(r[D3D_SPECULAR_SOURCE]);
    set_colour(uniforms.ambient, r[D3D_AMBIENT]);
    det_light();
    uniforms.fog_range[0] = r[D3D_FOG] ? to_float(r[D3D_FOG_START]) : 0;
    uniforms.fog_range[1] = r[D3D_FOG] ? to_float(r[D3D_FOG_END]) : 0;
    set_colour(uniforms.fog_colour, r[D3D_FOG_COLOUR]);
    uniforms.alpha_ref = float(r[D3D_ALPHA_REF]) / 255;
    for (int i = 0; i < D3D_STAGES; ++i)
        for (int k = 0; k < 3; ++k)
            uniforms.stages[i][k] = wanted.stages[i].texture ? int32_t(wanted.stages[i].states[k]) : 0;
}

void d3d_release_samplers() {
    for (auto& by_filter : samplers)
        for (auto& by_address : by_filter)
            for (GLuint& sampler : by_address) {
                if (sampler) glDeleteSamplers(1, &sampler);
                sampler = 0;
            }
}

static GLuint find_sampler(const Stage& s) {
    const bool mipmaps = s.texture->usage & D3D_TEXTURE_MIPMAPS;
    const uint32_t filter = s.samplers[D3D_FILTER] == D3D_FILTER_LINEAR,
                   address = s.samplers[D3D_ADDRESS] & 3;
    GLuint& sampler = samplers[mipmaps][filter][address];
    if (sampler) return sampler;
    static const GLint addresses[4] = {GL_REPEAT, GL_REPEAT, GL_MIRRORED_REPEAT, GL_CLAMP_TO_EDGE};
    static const GLint smaller[2][2] = {{GL_NEAREST, GL_LINEAR},
                                        {GL_NEAREST_MIPMAP_NEAREST, GL_LINEAR_MIPMAP_LINEAR}};
    glGenSamplers(1, &sampler);
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, smaller[mipmaps][filter]);
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, filter ? GL_LINEAR : GL_NEAREST);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, addresses[address]);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, addresses[address]);
    return sampler;
}

bool d3d_send_states() {
    if (changed) det_uniforms();
    changed = false;
    const uint32_t* r = wanted.render;
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    d3d_gl_view_port(wanted.view_port);
    d3d_gl_enable(D3D_GL_SCISSOR, false);
    d3d_gl_enable(D3D_GL_CULL_FACE, r[D3D_CULL] != D3D_CULL_NONE);
    if (r[D3D_CULL] != D3D_CULL_NONE)
        d3d_gl_cull_face(r[D3D_CULL] == D3D_CULL_CLOCKWISE ? GL_FRONT : GL_BACK);
    d3d_gl_enable(D3D_GL_DEPTH_TEST, r[D3D_DEPTH_TEST]);
    d3d_gl_depth_write(r[D3D_DEPTH_WRITE]);
    d3d_gl_wireframe(r[D3D_WIREFRAME]);
    d3d_gl_enable(D3D_GL_BLEND, r[D3D_BLEND]);
    if (r[D3D_BLEND]) {
        static const GLenum factors[] = {GL_ZERO,      GL_ONE,
                                         GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
                                         GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
                                         GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR};
        d3d_gl_blend(factors[r[D3D_SOURCE_BLEND] & 7], factors[r[D3D_DESTINATION_BLEND] & 7]);
    }
    for (int i = 0; i < D3D_STAGES; ++i) {
        const Stage& s = wanted.stages[i];
        if (!s.texture) continue;
        d3d_gl_texture(i, s.texture->name);
        d3d_gl_sampler(i, find_sampler(s));
    }
    return d3d_use_program(wanted.vertex_shader, wanted.pixel_shader, uniforms, wanted.vertex_constants[0],
                           wanted.pixel_constants[0]);
}

int d3d_clear(bool picture, bool depth, uint32_t rgb, float z) {
    d3d_flush_2d();
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    d3d_gl_scissor(wanted.view_port);
    d3d_gl_enable(D3D_GL_SCISSOR, true);
    d3d_gl_depth_write(true);
    float colour[4];
    set_colour(colour, rgb);
    glClearColor(colour[0], colour[1], colour[2], colour[3]);
    glClearDepth(1 - z);
    glClear((picture ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
    ++d3d_counts.clears;
    return 0;
}
