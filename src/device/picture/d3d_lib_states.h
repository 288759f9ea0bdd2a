// d3d_lib_states.h: the states that draws go by, in one record. Each setter writes its field and no more.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct D3DT_texture;
struct D3DT_shader;  // a vertex or pixel shader, from shader_lib.h

// ---- by number
enum D3DT_state : uint32_t {
    D3D_CULL = 22,           // one of D3D_CULL_*
    D3D_BLEND = 27,          // 0 or 1
    D3D_SPECULAR = 29,       // 0 or 1: highlights are added after the texture
    D3D_LIGHTING = 137,      // 0 or 1; 0: the vertex's colour as it is, else white
    D3D_AMBIENT = 139,       // 0x00RRGGBB, of the whole scene
    D3D_SOURCE_BLEND = 200,  // one of D3D_BLEND_*
    D3D_DESTINATION_BLEND,
    D3D_DEPTH_TEST,      // 0 or 1: nearer or as near; 0 also stops depth writes
    D3D_DEPTH_WRITE,     // 0 or 1
    D3D_ALPHA_REF,       // pixels with less alpha (0 to 255) are dropped; 0 keeps all
    D3D_DIFFUSE_SOURCE,  // 0 the material, 1 the vertex's colour if it has one
    D3D_AMBIENT_SOURCE,
    D3D_SPECULAR_SOURCE,
    D3D_FOG,         // 0 or 1, linear
    D3D_FOG_COLOUR,  // 0x00RRGGBB
    D3D_FOG_START,   // distances ahead as the bits of a float (d3d_float_bits); start = end means no fog
    D3D_FOG_END,
    D3D_BLEND_WORLDS,  // 0 or 1: two world matrices, mixed by the vertex's weight
    D3D_WIREFRAME,     // 0 or 1
    D3D_REFLECTION,    // 0 to 255: share of the surroundings (env_mapping.h) in the colour
    D3D_STATE_LIMIT,
    D3D_NO_STATE = 0x7fff'ffff  // does nothing
};
enum { D3D_CULL_NONE = 1, D3D_CULL_CLOCKWISE = 2, D3D_CULL_COUNTER_CLOCKWISE = 3 };
enum {
    D3D_BLEND_ZERO,
    D3D_BLEND_ONE,
    D3D_BLEND_SOURCE_COLOUR,
    D3D_BLEND_INVERSE_SOURCE_COLOUR,
    D3D_BLEND_SOURCE_ALPHA,
    D3D_BLEND_INVERSE_SOURCE_ALPHA,
    D3D_BLEND_DESTINATION_COLOUR,
    D3D_BLEND_INVERSE_DESTINATION_COLOUR,
};
int d3d_set_render_state(uint32_t state, uint32_t value);  // 0, or 1 after logging an unknown state
uint32_t d3d_float_bits(float value);

// ---- view port and transforms
struct D3DT_view_port {
    int32_t x, y, width, height;  // pixels
};
void d3d_set_view_port(const D3DT_view_port& port);

struct D3DT_matrix {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};  // [row][column]
};
D3DT_matrix operator*(const D3DT_matrix& a, const D3DT_matrix& b);  // a is applied first

enum D3DT_transform { D3D_WORLD, D3D_WORLD1, D3D_VIEW, D3D_PROJECTION, D3D_TRANSFORMS };
void d3d_set_transform(D3DT_transform which, const D3DT_matrix& m);
void d3d_create_world_matrix(const MTT_vector& position, float scale, int32_t x, int32_t y, int32_t z,
                             D3DT_matrix& out);
void d3d_create_view_matrix(const MTT_vector& camera, int32_t x, int32_t y, int32_t z, D3DT_matrix& out);
void d3d_create_proj_matrix(D3DT_matrix& out);  // from the half fields of view
void d3d_set_view_transform(const MTT_vector& camera, int32_t x, int32_t y, int32_t z);
void d3d_set_proj_transform(float down = 0);   // with the picture moved down by so many pixels
extern double d3d_half_fov_x, d3d_half_fov_y;  // radians; in_set_screen_layout fits them to the picture

// ---- material and light
struct D3DT_material {
    float diffuse[4], ambient[4], specular[4], emissive[4];  // red, green, blue, alpha
    float power;
};
enum { D3D_POINT_LIGHT = 1, D3D_DIRECTIONAL_LIGHT = 3 };
struct D3DT_light {
    uint32_t type;  // one of the two above
    float diffuse[4], specular[4], ambient[4];
    MTT_vector position, direction;
    float range, falloff, attenuation[3];  // constant, linear, square
    float theta, phi;
};
void d3d_set_material(const D3DT_material& material);
void d3d_set_light(const D3DT_light& light);  // light 0, the only one
void d3d_enable_light(bool on);
// A white point light that reaches everywhere; both say how bright it is, 0 to 1.
D3DT_light d3d_make_point_light(const MTT_vector& position, float diffuse, float specular);
void d3d_create_light(float out[10][4], const D3DT_light& light, uint32_t ambient, const MTT_vector& origin,
                      int32_t x, int32_t y, int32_t z);  // a light as ten shader constants

// ---- texture stages. A stage without a texture passes the colour on.
constexpr int D3D_STAGES = 4;
enum D3DT_stage_state {
    D3D_COLOUR_OPERATION,  // one of D3D_OP_*: how the texture joins the colour so far (first the lit colour)
    D3D_ALPHA_OPERATION,   // D3D_OP_DISABLE: the vertex's alpha passes through
    D3D_COORDINATES,       // which texture coordinates, 0 or 1
    D3D_STAGE_STATES
};
enum { D3D_OP_DISABLE, D3D_OP_TEXTURE, D3D_OP_MODULATE };
enum D3DT_sampler_state {
    D3D_FILTER,   // one of D3D_FILTER_*
    D3D_ADDRESS,  // one of D3D_ADDRESS_*, for u and v
    D3D_SAMPLER_STATES
};
enum {
    D3D_FILTER_POINT,
    D3D_FILTER_LINEAR,
    D3D_FILTER_NEAREST_MIPMAP,  // linear within one mipmap, not between two: faster
};
enum { D3D_ADDRESS_WRAP = 1, D3D_ADDRESS_MIRROR = 2, D3D_ADDRESS_CLAMP = 3 };
void d3d_set_texture(int stage, D3DT_texture* texture);  // null for none
void d3d_set_stage_state(int stage, D3DT_stage_state state, uint32_t value);
void d3d_set_sampler_state(int stage, D3DT_sampler_state state, uint32_t value);

// ---- shaders; null: the fixed states above
void d3d_set_vertex_shader(const D3DT_shader* shader);
void d3d_set_pixel_shader(const D3DT_shader* shader);
constexpr int D3D_VERTEX_CONSTANTS = 64, D3D_PIXEL_CONSTANTS = 32;         // of four floats each
void d3d_set_vertex_constants(int first, const float* values, int count);  // count of four floats each
void d3d_set_pixel_constants(int first, const float* values, int count);

// ---- all that was set, for whoever puts states back and for tests
struct D3DT_states {
    uint32_t render[D3D_STATE_LIMIT];  // by D3DT_state
    D3DT_matrix transforms[D3D_TRANSFORMS];
    D3DT_view_port view_port;
    D3DT_material material;
    D3DT_light light;
    bool light_on;
    struct {
        D3DT_texture* texture;
        uint32_t states[D3D_STAGE_STATES];
        uint32_t samplers[D3D_SAMPLER_STATES];
    } stages[D3D_STAGES];
    const D3DT_shader *vertex_shader, *pixel_shader;
    float vertex_constants[D3D_VERTEX_CONSTANTS][4], pixel_constants[D3D_PIXEL_CONSTANTS][4];
};
const D3DT_states& d3d_states();
// To those of a new picture: the whole of it as view port, lighting on, nothing blended.
void d3d_reset_states();
