// d3d_lib_states.cpp: keeps the drawing states (transforms, light, textures…) that callers set, and sends
// them to OpenGL before each draw.
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstring>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

static D3DT_states states;
static double view_move[3];     // last row of the view transform, not yet rounded to single precision
static D3DT_uniforms uniforms;  // input of the standard shaders, computed from `states`
static bool changed;            // `states` has changed since `uniforms` was computed

GLuint d3d_target_framebuffer;
static D3DT_texture* surroundings;  // the cube map for reflections; null for none

static GLuint samplers[4][4];  // OpenGL's samplers: [filter][address mode]; 0 until first used

const D3DT_states& d3d_states() {
    return states;
}

template <typename T>
static void set(T& field, const T& value) {
    if (!memcmp(&field, &value, sizeof value)) return;
    field = value;
    changed = true;
}

uint32_t d3d_float_bits(float f) {
    uint32_t bits;
    memcpy(&bits, &f, sizeof bits);
    return bits;
}

void d3d_reset_states() {
    states = {};
    for (double& move : view_move) move = 0;
    changed = true;
    uint32_t* r = states.render;
    r[D3D_CULL] = D3D_CULL_CLOCKWISE;
    r[D3D_LIGHTING] = r[D3D_DEPTH_TEST] = r[D3D_DEPTH_WRITE] = 1;
    r[D3D_SOURCE_BLEND] = D3D_BLEND_ONE;
    r[D3D_DESTINATION_BLEND] = D3D_BLEND_ZERO;
    r[D3D_FOG_END] = d3d_float_bits(1);
    states.view_port = {0, 0, d3d_screen_width, d3d_screen_height};
    states.material = {
        .diffuse = {1, 1, 1, 1}, .ambient = {1, 1, 1, 1}, .specular = {}, .emissive = {}, .power = 50};
    states.light = {.type = D3D_DIRECTIONAL_LIGHT,
                    .diffuse = {1, 1, 1, 1},
                    .specular = {},
                    .ambient = {},
                    .position = {0, 0, 0},
                    .direction = {0, 0, 1},
                    .range = 1e19f,  // the light reaches everywhere
                    .falloff = 1,
                    .attenuation = {1, 0, 0},  // the light is equally strong at any distance
                    .theta = 0,
                    .phi = 0};
    for (auto& s : states.stages) {
        s.samplers[D3D_FILTER] = D3D_FILTER_LINEAR;
        s.samplers[D3D_ADDRESS] = D3D_ADDRESS_WRAP;
    }
    states.stages[0].states[D3D_COLOUR_OPERATION] = D3D_OP_MODULATE;
}

int d3d_set_render_state(uint32_t state, uint32_t value) {
    if (state == D3D_NO_STATE) return 0;
    if (state >= D3D_STATE_LIMIT) {
        UT_ERROR("Failed to set Render State %x to %x", state, value);
        return 1;
    }
    set(states.render[state], value);
    return 0;
}

void d3d_set_transform(D3DT_transform which, const D3DT_matrix& m) {
    set(states.transforms[which], m);
    if (which == D3D_VIEW)
        for (int j = 0; j < 3; ++j) set(view_move[j], double(m.m[3][j]));
}

void d3d_set_view_transform(const MTT_vector& camera, int32_t x, int32_t y, int32_t z) {
    D3DT_matrix m;
    d3d_create_view_matrix(camera, x, y, z, m);
    set(states.transforms[D3D_VIEW], m);
    for (int j = 0; j < 3; ++j)
        set(view_move[j],
            -(double(camera.x) * m.m[0][j] + double(camera.y) * m.m[1][j] + double(camera.z) * m.m[2][j]));
}

// The last row, the position, is computed from the unrounded view_move: if the camera is far from the origin,
// rounding the view matrix would make near objects tremble.
static D3DT_matrix det_world_view(const D3DT_matrix& world) {
    D3DT_matrix out = world * states.transforms[D3D_VIEW];
    const D3DT_matrix& view = states.transforms[D3D_VIEW];
    for (int j = 0; j < 3; ++j) {
        double sum = view_move[j];
        for (int k = 0; k < 3; ++k) sum += double(world.m[3][k]) * view.m[k][j];
        out.m[3][j] = float(sum);
    }
    return out;
}

D3DT_instance d3d_det_instance(const D3DT_matrix& world) {
    const D3DT_matrix seen = det_world_view(world);
    D3DT_instance instance;
    for (int j = 0; j < 3; ++j)
        for (int i = 0; i < 4; ++i) instance.columns[j][i] = seen.m[i][j];
    return instance;
}

void d3d_set_view_port(const D3DT_view_port& port) {
    set(states.view_port, port);
}

void d3d_set_material(const D3DT_material& material) {
    set(states.material, material);
}

void d3d_set_light(const D3DT_light& light) {
    set(states.light, light);
}

void d3d_enable_light(bool on) {
    set(states.light_on, on);
}

D3DT_light d3d_make_point_light(const MTT_vector& position, float diffuse, float specular) {
    D3DT_light light = {};
    light.type = D3D_POINT_LIGHT;
    for (int i = 0; i < 4; ++i) {
        light.diffuse[i] = diffuse;
        light.specular[i] = specular;
    }
    light.position = position;
    light.range = sqrtf(FLT_MAX);              // as good as endless, and its square is still a valid float
    light.falloff = light.attenuation[0] = 1;  // attenuation {1, 0, 0}: equally strong at any distance
    return light;
}

void d3d_set_stage_state(int stage, D3DT_stage_state state, uint32_t value) {
    set(states.stages[stage].states[state], value);
}

void d3d_set_sampler_state(int stage, D3DT_sampler_state state, uint32_t value) {
    set(states.stages[stage].samplers[state], value);
}

void d3d_set_texture(int stage, D3DT_texture* texture) {
    set(states.stages[stage].texture, texture);
}

void d3d_set_surroundings(D3DT_texture* cube) {
    set(surroundings, cube);
}

void d3d_forget_texture(const D3DT_texture* texture) {
    if (surroundings == texture) d3d_set_surroundings(nullptr);
    for (auto& s : states.stages)
        if (s.texture == texture) set(s.texture, static_cast<D3DT_texture*>(nullptr));
}

void d3d_set_vertex_shader(const D3DT_shader* shader) {
    set(states.vertex_shader, shader);
}

void d3d_set_pixel_shader(const D3DT_shader* shader) {
    set(states.pixel_shader, shader);
}

// The functions for constants don't set `changed`, because constants aren't a part of `uniforms`.
void d3d_set_vertex_constants(int first, const float* values, int count) {
    memcpy(states.vertex_constants[first], values, size_t(count) * sizeof *states.vertex_constants);
}

void d3d_set_pixel_constants(int first, const float* values, int count) {
    memcpy(states.pixel_constants[first], values, size_t(count) * sizeof *states.pixel_constants);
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

// The shaders get the light in camera coordinates.
static void det_light() {
    const D3DT_light& l = states.light;
    const bool point = l.type != D3D_DIRECTIONAL_LIGHT;
    // The light's position or, for a directional light, the direction towards it
    const double from[3] = {point ? l.position.x : -l.direction.x, point ? l.position.y : -l.direction.y,
                            point ? l.position.z : -l.direction.z};
    // Turn `from` to the camera's axes. A position must also be moved, because the camera isn't at the
    // world's origin. view_move is this movement, more exact than in the view matrix.
    for (int j = 0; j < 3; ++j) {
        double sum = point ? view_move[j] : 0;
        for (int i = 0; i < 3; ++i) sum += from[i] * states.transforms[D3D_VIEW].m[i][j];
        uniforms.light_place[j] = float(sum);
    }
    uniforms.light_place[3] = point;
    for (int i = 0; i < 4; ++i) {
        uniforms.light_diffuse[i] = states.light_on ? l.diffuse[i] : 0;
        uniforms.light_specular[i] = states.light_on ? l.specular[i] : 0;
        uniforms.light_ambient[i] = states.light_on ? l.ambient[i] : 0;
    }
    uniforms.light_reach[0] = l.range;
    for (int i = 0; i < 3; ++i) uniforms.light_reach[i + 1] = l.attenuation[i];
}

static void det_uniforms() {
    const uint32_t* r = states.render;
    const D3DT_matrix* t = states.transforms;
    uniforms.world_view0 = det_world_view(t[D3D_WORLD]);
    if (r[D3D_BLEND_WORLDS]) uniforms.world_view1 = det_world_view(t[D3D_WORLD1]);
    uniforms.view = t[D3D_VIEW];
    uniforms.projection = t[D3D_PROJECTION];
    uniforms.blend_worlds = int32_t(r[D3D_BLEND_WORLDS]);
    uniforms.lighting = int32_t(r[D3D_LIGHTING]);
    uniforms.specular_on = int32_t(r[D3D_SPECULAR]);
    uniforms.material = states.material;
    set_colour(uniforms.ambient, r[D3D_AMBIENT]);
    det_light();
    // Without fog, both distances are 0: the shader makes no fog if they are equal.
    uniforms.fog_range[0] = r[D3D_FOG] ? to_float(r[D3D_FOG_START]) : 0;
    uniforms.fog_range[1] = r[D3D_FOG] ? to_float(r[D3D_FOG_END]) : 0;
    set_colour(uniforms.fog_colour, r[D3D_FOG_COLOUR]);
    uniforms.alpha_ref = float(r[D3D_ALPHA_REF]) / 255;
    uniforms.reflection = surroundings ? float(r[D3D_REFLECTION]) / 255 : 0;
    // Set all states of a texture stage to 0 if it has no texture. This switches the stage off.
    for (int i = 0; i < D3D_STAGES; ++i)
        for (int k = 0; k < D3D_STAGE_STATES; ++k)
            uniforms.stages[i][k] = states.stages[i].texture ? int32_t(states.stages[i].states[k]) : 0;
}

void d3d_release_samplers() {
    for (auto& by_address : samplers)
        for (GLuint& sampler : by_address) {
            if (sampler) glDeleteSamplers(1, &sampler);
            sampler = 0;
        }
}

// A sampler says how OpenGL reads a texture.
static GLuint find_sampler(bool mipmaps, const uint32_t wanted[D3D_SAMPLER_STATES]) {
    static const GLint filters[4] = {GL_NEAREST, GL_LINEAR, GL_LINEAR_MIPMAP_LINEAR,
                                     GL_LINEAR_MIPMAP_NEAREST};
    // The index is one of D3D_ADDRESS_* (1 to 3), or 0 if none has been set: then the texture is repeated.
    static const GLint addresses[4] = {GL_REPEAT, GL_REPEAT, GL_MIRRORED_REPEAT, GL_CLAMP_TO_EDGE};
    // Index in `filters`. Point sampling never uses mipmaps: it is for textures in which single pixels have a
    // meaning, and mipmaps would blend these pixels with their neighbours.
    const int filter = wanted[D3D_FILTER] == D3D_FILTER_POINT    ? 0
                       : !mipmaps                                ? 1
                       : wanted[D3D_FILTER] == D3D_FILTER_LINEAR ? 2
                                                                 : 3;  // D3D_FILTER_NEAREST_MIPMAP
    const uint32_t address = wanted[D3D_ADDRESS] & 3;
    GLuint& sampler = samplers[filter][address];
    if (sampler) return sampler;
    glGenSamplers(1, &sampler);
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, filters[filter]);
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, filter ? GL_LINEAR : GL_NEAREST);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, addresses[address]);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, addresses[address]);
    return sampler;
}

bool d3d_send_states(uint32_t format) {
    if (changed) det_uniforms();
    changed = false;
    const uint32_t* r = states.render;
    const bool coloured = format & D3D_DIFFUSE;
    uniforms.from_vertex[0] = coloured && r[D3D_DIFFUSE_SOURCE];
    uniforms.from_vertex[1] = coloured && r[D3D_AMBIENT_SOURCE];
    uniforms.from_vertex[2] = coloured && r[D3D_SPECULAR_SOURCE];
    d3d_gl_framebuffer(d3d_target_framebuffer);
    d3d_gl_view_port(states.view_port);
    d3d_gl_scissor(states.view_port);  // wide lines and points would reach beyond the view port
    d3d_gl_enable(D3D_GL_CULL_FACE, r[D3D_CULL] != D3D_CULL_NONE);
    // For OpenGL the picture is upside down, so faces that are clockwise in the picture are its front faces.
    if (r[D3D_CULL] != D3D_CULL_NONE)
        d3d_gl_cull_face(r[D3D_CULL] == D3D_CULL_CLOCKWISE ? GL_FRONT : GL_BACK);
    d3d_gl_enable(D3D_GL_DEPTH_TEST, r[D3D_DEPTH_TEST]);
    d3d_gl_depth_write(r[D3D_DEPTH_WRITE]);
    d3d_gl_wireframe(r[D3D_WIREFRAME]);
    d3d_gl_enable(D3D_GL_BLEND, r[D3D_BLEND]);
    if (r[D3D_BLEND]) {
        // The index is one of D3D_BLEND_*.
        static const GLenum factors[] = {GL_ZERO,      GL_ONE,
                                         GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
                                         GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
                                         GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR};
        d3d_gl_blend(factors[r[D3D_SOURCE_BLEND] & 7], factors[r[D3D_DESTINATION_BLEND] & 7]);
    }
    for (int i = 0; i < D3D_STAGES; ++i) {
        const D3DT_texture* texture = states.stages[i].texture;
        if (!texture) {
            // This stage has no texture, so shaders read black. If an old texture stayed bound, the driver
            // might compile the shader again for that texture.
            d3d_gl_texture(i, 0);
            d3d_gl_sampler(i, 0);
            continue;
        }
        d3d_gl_texture(i, texture->name);
        d3d_gl_sampler(i, find_sampler(texture->usage & D3D_TEXTURE_MIPMAPS, states.stages[i].samplers));
    }
    if (uniforms.reflection > 0) d3d_gl_texture(D3D_CUBE_UNIT, surroundings->name, GL_TEXTURE_CUBE_MAP);
    return d3d_use_program(states.vertex_shader, states.pixel_shader, uniforms, states.vertex_constants[0],
                           states.pixel_constants[0]);
}

void d3d_clear(bool picture, bool depth, uint32_t rgb, float z) {
    d3d_flush_2d();  // first, because this call must also cover windows and texts written before
    ++d3d_counts.clears;
    if (!d3d_drawing) return;
    d3d_gl_framebuffer(d3d_target_framebuffer);
    d3d_gl_scissor(states.view_port);
    d3d_gl_depth_write(true);
    float colour[4];
    set_colour(colour, rgb);
    glClearColor(colour[0], colour[1], colour[2], colour[3]);
    glClearDepth(1 - z);  // the shaders write depths in reverse: 1 is nearest, and 0 is infinitely far
    glClear((picture ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
}
