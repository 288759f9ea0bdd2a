// d3d_lib_states.h: the states that decide how things are drawn. All of them are kept in one record,
// D3DT_states; the d3d_set_* functions change its fields. They take effect with the next draw.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct D3DT_texture;
struct D3DT_shader;  // a vertex or pixel shader, from shader_lib.h

// ---- states for d3d_set_render_state. "0 or 1" means off or on.
enum D3DT_state : uint32_t {
    D3D_CULL = 22,           // one of D3D_CULL_*
    D3D_BLEND = 27,          // 0 or 1: mixes new colours with those that are already in the picture
    D3D_SPECULAR = 29,       // 0 or 1: adds the material's highlights, which textures don't darken
    D3D_LIGHTING = 137,      // 0 or 1; 0: vertices keep their own colour, or white if they have none
    D3D_AMBIENT = 139,       // 0x00RRGGBB, light that falls everywhere
    D3D_SOURCE_BLEND = 200,  // factor for the new colour when blending, one of D3D_BLEND_*
    D3D_DESTINATION_BLEND,   // factor for the colour that is already in the picture
    // 1: pixels behind what is already drawn are left out. 0: all pixels are drawn, but none writes its
    // depth.
    D3D_DEPTH_TEST,
    D3D_DEPTH_WRITE,  // 0 or 1: what is drawn can hide things that are drawn later
    D3D_ALPHA_REF,    // 0 to 255: pixels with less alpha than this aren't drawn
    // These three states choose between the material's colour (0) and the vertex's colour (1), if it has one.
    D3D_DIFFUSE_SOURCE,
    D3D_AMBIENT_SOURCE,
    D3D_SPECULAR_SOURCE,
    D3D_FOG,         // 0 or 1: colours fade to the fog's colour with distance
    D3D_FOG_COLOUR,  // 0x00RRGGBB
    D3D_FOG_START,   // distance where the fog starts, made with d3d_float_bits
    // Distance where the fog hides everything, made with d3d_float_bits. No fog if it equals D3D_FOG_START.
    D3D_FOG_END,
    // 0 or 1: uses two world transforms. Each vertex lies between the positions that D3D_WORLD and D3D_WORLD1
    // give it. The vertex's own weight, from 0 to 1, says how near it is to the position of D3D_WORLD.
    D3D_BLEND_WORLDS,
    D3D_WIREFRAME,   // 0 or 1: draws only the edges of faces
    D3D_REFLECTION,  // 0 to 255: how much of the colour comes from reflected surroundings (env_mapping.h)
    D3D_STATE_LIMIT,
    D3D_NO_STATE = 0x7fff'ffff  // not a state: setting it does nothing and is no error
};
enum { D3D_CULL_NONE = 1, D3D_CULL_CLOCKWISE = 2, D3D_CULL_COUNTER_CLOCKWISE = 3 };
enum {  // factors for blending
    D3D_BLEND_ZERO,
    D3D_BLEND_ONE,
    D3D_BLEND_SOURCE_COLOUR,
    D3D_BLEND_INVERSE_SOURCE_COLOUR,
    D3D_BLEND_SOURCE_ALPHA,
    D3D_BLEND_INVERSE_SOURCE_ALPHA,
    D3D_BLEND_DESTINATION_COLOUR,
    D3D_BLEND_INVERSE_DESTINATION_COLOUR,
};
// Logs an error and fails if there is no such state.
int d3d_set_render_state(uint32_t state, uint32_t value);
uint32_t d3d_float_bits(float value);  // returns a float's bits as a number, for states that are distances

// ---- view port and transforms
struct D3DT_view_port {           // the part of the picture that is drawn into
    int32_t x, y, width, height;  // pixels
};
void d3d_set_view_port(const D3DT_view_port& port);

struct D3DT_matrix {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};  // [row][column]
};
D3DT_matrix operator*(const D3DT_matrix& a, const D3DT_matrix& b);  // transforms by a, then by b

enum D3DT_transform { D3D_WORLD, D3D_WORLD1, D3D_VIEW, D3D_PROJECTION, D3D_TRANSFORMS };
void d3d_set_transform(D3DT_transform which, const D3DT_matrix& m);
// In the functions below, x, y and z are the angles of an object or of the camera, in thousandths of a
// degree.

// Computes the matrix that scales a model, turns it by the angles x, y and z, and moves it to its position.
void d3d_create_world_matrix(const MTT_vector& position, float scale, int32_t x, int32_t y, int32_t z,
                             D3DT_matrix& out);
// Computes the matrix from world coordinates to camera coordinates.
void d3d_create_view_matrix(const MTT_vector& camera, int32_t x, int32_t y, int32_t z, D3DT_matrix& out);
// Computes the matrix from camera coordinates to the picture, from d3d_half_fov_x and d3d_half_fov_y.
void d3d_create_proj_matrix(D3DT_matrix& out);
void d3d_set_view_transform(const MTT_vector& camera, int32_t x, int32_t y, int32_t z);
void d3d_set_proj_transform(float down = 0);  // moves everything down by this number of pixels
// Half of the angle that the camera sees, across and upwards, in radians. in_set_screen_layout sets them.
extern double d3d_half_fov_x, d3d_half_fov_y;

// ---- material and light
struct D3DT_material {
    float diffuse[4], ambient[4], specular[4], emissive[4];  // red, green, blue, alpha
    float power;                                             // higher: smaller highlights
};
enum { D3D_POINT_LIGHT = 1, D3D_DIRECTIONAL_LIGHT = 3 };
struct D3DT_light {
    uint32_t type;  // D3D_POINT_LIGHT or D3D_DIRECTIONAL_LIGHT
    float diffuse[4], specular[4], ambient[4];
    MTT_vector position, direction;
    float range;           // the light doesn't reach farther than this
    float falloff;         // `falloff`, `theta` and `phi` are for spotlights, which the game doesn't use
    float attenuation[3];  // strength at distance d is 1 / ([0] + [1] d + [2] d^2)
    float theta, phi;
};
void d3d_set_material(const D3DT_material& material);
void d3d_set_light(const D3DT_light& light);  // there is only one light
void d3d_enable_light(bool on);
// Returns a white point light that reaches everywhere. Its diffuse and specular brightness are 0 to 1.
D3DT_light d3d_make_point_light(const MTT_vector& position, float diffuse, float specular);
// Writes a light as ten shader constants, for an object at `origin` and a camera with the angles x, y and z.
// `ambient` is the colour of the light from all sides, 0xRRGGBB. At present nothing calls this, and no
// shader reads such constants.
void d3d_create_light(float out[10][4], const D3DT_light& light, uint32_t ambient, const MTT_vector& origin,
                      int32_t x, int32_t y, int32_t z);

// ---- texture stages
// The colour of a pixel begins as the lit colour of its face. Each stage with a texture then changes it in
// turn.
constexpr int D3D_STAGES = 4;
enum D3DT_stage_state {
    D3D_COLOUR_OPERATION,  // how the texture changes the colour, one of D3D_OP_*
    D3D_ALPHA_OPERATION,   // how the texture changes the alpha, one of D3D_OP_*
    D3D_COORDINATES,       // which of the vertex's texture coordinates to use, 0 or 1
    D3D_STAGE_STATES
};
enum {
    D3D_OP_DISABLE,   // keep the colour or alpha; as colour operation, this switches the whole stage off
    D3D_OP_TEXTURE,   // take the colour or alpha of the texture
    D3D_OP_MODULATE,  // multiply the colour or alpha by the texture's colour or alpha
};
enum D3DT_sampler_state {
    D3D_FILTER,   // one of D3D_FILTER_*
    D3D_ADDRESS,  // one of D3D_ADDRESS_*, for u and v
    D3D_SAMPLER_STATES
};
enum {
    D3D_FILTER_POINT,
    D3D_FILTER_LINEAR,
    D3D_FILTER_NEAREST_MIPMAP,  // blends pixels of one mipmap, but not of two mipmaps, which is faster
};
enum { D3D_ADDRESS_WRAP = 1, D3D_ADDRESS_MIRROR = 2, D3D_ADDRESS_CLAMP = 3 };
void d3d_set_texture(int stage, D3DT_texture* texture);  // null for none
void d3d_set_stage_state(int stage, D3DT_stage_state state, uint32_t value);
void d3d_set_sampler_state(int stage, D3DT_sampler_state state, uint32_t value);

// ---- shaders; null for the standard shader, which follows the states in this file
void d3d_set_vertex_shader(const D3DT_shader* shader);
void d3d_set_pixel_shader(const D3DT_shader* shader);
// Constants are input for a shader: vc[] in vertex shaders, pc[] in pixel shaders. Each has four floats, so
// `values` points to 4 x `count` floats.
constexpr int D3D_VERTEX_CONSTANTS = 64, D3D_PIXEL_CONSTANTS = 32;
void d3d_set_vertex_constants(int first, const float* values, int count);
void d3d_set_pixel_constants(int first, const float* values, int count);

// ---- all states, for code that restores them later and for tests
struct D3DT_states {
    uint32_t render[D3D_STATE_LIMIT];  // values of all states; the index is a D3DT_state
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
// Sets all states to their defaults: the view port is the whole picture, and lighting is on, but the light,
// fog and blending are off.
void d3d_reset_states();
