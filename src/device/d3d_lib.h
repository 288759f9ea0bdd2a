// d3d_lib.h: the picture. One record of states, 3D draws with it, and a software 2D layer over them.
//
// Callers write states; a draw sends only what differs from what the graphics card last got, so setting a
// state to what it already is costs nothing. Nothing outside device/ calls OpenGL.
//
// Conventions: x right, -y up, +z ahead; row vectors (p * world * view * projection); the picture's row 0 is
// its top row; colours are 0xAARRGGBB. Clockwise culling is the usual one: it drops the backs of our models.
#pragma once
#include <cstdint>
#include <vector>

#include "frame/maths.h"

struct D3DT_matrix {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};  // [row][column]
};
D3DT_matrix operator*(const D3DT_matrix& a, const D3DT_matrix& b);  // a is applied first

struct D3DT_vertex {  // of every model
    float x, y, z, nx, ny, nz, u, v;
};
static_assert(sizeof(D3DT_vertex) == 32);

struct D3DT_material {
    float diffuse[4], ambient[4], specular[4], emissive[4];  // red, green, blue, alpha
    float power;
};

enum { D3D_POINT_LIGHT = 1, D3D_DIRECTIONAL_LIGHT = 3 };
struct D3DT_light {
    uint32_t type;
    float diffuse[4], specular[4], ambient[4];
    MTT_vector position, direction;
    float range, falloff, attenuation[3];  // constant, linear, square
    float theta, phi;
};

struct D3DT_view_port {
    int32_t x, y, width, height;  // pixels
};

struct D3DT_rect {
    int32_t left, top, right, bottom;  // right and bottom lie outside
};

// ---- the picture's size
struct D3DT_mode {
    int32_t width, height, bits;
};
extern uint16_t d3d_screen_width, d3d_screen_height;
extern double d3d_half_fov_x, d3d_half_fov_y;                 // radians
constexpr int d3d_pixel_depth = 32, d3d_bytes_per_pixel = 4;  // only 32-bit modes are offered

// Opens the window, or changes picture and window to another mode. Returns 0, or 1 after logging.
int d3d_open(const D3DT_mode& mode, bool windowed);
int d3d_change_mode(const D3DT_mode& mode, bool windowed);
void d3d_close();
// Modes of the usual sizes up to the desktop's, smallest first; never empty.
const std::vector<D3DT_mode>& d3d_list_modes();
// Pixel of the picture that lies at these coordinates of the window, as events give them; at the edge when
// they lie outside of the picture.
void d3d_window_to_picture(int window_x, int window_y, int& x, int& y);

// ---- states
enum D3DT_state : uint32_t {
    D3D_CULL = 22,           // one of D3D_CULL_*
    D3D_BLEND = 27,          // 0 or 1
    D3D_SPECULAR = 29,       // 0 or 1
    D3D_LIGHTING = 137,      // 0 or 1
    D3D_AMBIENT = 139,       // 0x00RRGGBB, of the whole scene
    D3D_SOURCE_BLEND = 200,  // one of D3D_BLEND_*
    D3D_DESTINATION_BLEND,
    D3D_DEPTH_TEST,      // 0 or 1: nearer or as near
    D3D_DEPTH_WRITE,     // 0 or 1
    D3D_ALPHA_REF,       // pixels with less alpha (0 to 255) are dropped; 0 keeps all
    D3D_DIFFUSE_SOURCE,  // 0 the material, 1 the vertex's colour
    D3D_AMBIENT_SOURCE,
    D3D_SPECULAR_SOURCE,
    D3D_FOG,         // 0 or 1, linear
    D3D_FOG_COLOUR,  // 0x00RRGGBB
    D3D_FOG_START,   // the bits of a float; start = end means no fog
    D3D_FOG_END,
    D3D_BLEND_WORLDS,  // 0 or 1: two world matrices, mixed by the vertex's weight
    D3D_WIREFRAME,     // 0 or 1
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
int d3d_set_render_state(uint32_t state, uint32_t value);

enum D3DT_transform { D3D_WORLD, D3D_WORLD1, D3D_VIEW, D3D_PROJECTION, D3D_TRANSFORMS };
void d3d_set_transform(D3DT_transform which, const D3DT_matrix& m);
void d3d_set_view_port(const D3DT_view_port& port);
void d3d_set_material(const D3DT_material& material);
void d3d_set_light(const D3DT_light& light);  // light 0, the only one
void d3d_enable_light(bool on);

// How a stage combines its texture with the colour so far (stage 0: the vertex's lit colour).
enum D3DT_stage_state {
    D3D_COLOUR_OPERATION,  // one of D3D_OP_*
    D3D_ALPHA_OPERATION,   // D3D_OP_DISABLE: the vertex's alpha passes through
    D3D_COORDINATES,       // which texture coordinates, 0 or 1
};
enum { D3D_OP_DISABLE, D3D_OP_TEXTURE, D3D_OP_DIFFUSE, D3D_OP_MODULATE };
enum D3DT_sampler_state {
    D3D_FILTER,   // one of D3D_FILTER_*
    D3D_ADDRESS,  // one of D3D_ADDRESS_*, for u and v
};
enum { D3D_FILTER_POINT, D3D_FILTER_LINEAR };
enum { D3D_ADDRESS_WRAP = 1, D3D_ADDRESS_MIRROR = 2, D3D_ADDRESS_CLAMP = 3 };
void d3d_set_stage_state(int stage, D3DT_stage_state state, uint32_t value);
void d3d_set_sampler_state(int stage, D3DT_sampler_state state, uint32_t value);

struct D3DT_shader;                                     // a vertex or pixel shader, from shader_lib.h
void d3d_set_vertex_shader(const D3DT_shader* shader);  // null: the fixed states above
void d3d_set_pixel_shader(const D3DT_shader* shader);
constexpr int D3D_VERTEX_CONSTANTS = 64, D3D_PIXEL_CONSTANTS = 32;         // of four floats each
void d3d_set_vertex_constants(int first, const float* values, int count);  // count of four floats each
void d3d_set_pixel_constants(int first, const float* values, int count);

// ---- transforms as cameras and objects have them
void d3d_create_world_matrix(const MTT_vector& position, float scale, int32_t x, int32_t y, int32_t z,
                             D3DT_matrix& out);
void d3d_create_view_matrix(const MTT_vector& camera, int32_t x, int32_t y, int32_t z, D3DT_matrix& out);
void d3d_create_proj_matrix(D3DT_matrix& out);  // from the half fields of view
void d3d_set_view_transform(const MTT_vector& camera, int32_t x, int32_t y, int32_t z);
void d3d_set_proj_transform();
void d3d_create_light(float out[10][4], const D3DT_light& light, uint32_t ambient, const MTT_vector& origin,
                      int32_t x, int32_t y, int32_t z);  // a light as ten shader constants

// ---- textures
struct D3DT_texture;
enum { D3D_TEXTURE_MIPMAPS = 1, D3D_TEXTURE_TARGET = 2 };            // usage flags
D3DT_texture* d3d_create_texture(int width, int height, int usage);  // null after logging
// Sends width x height pixels, 0xAARRGGBB, top row first; mipmaps are made anew.
int d3d_fill_texture(D3DT_texture* texture, const uint32_t* pixels);
void d3d_release_texture(D3DT_texture*& texture);        // null does nothing; leaves null
void d3d_set_texture(int stage, D3DT_texture* texture);  // null for none

// ---- buffers. They keep a copy in memory: a lock returns it, an unlock sends it.
struct D3DT_buffer;
D3DT_buffer* d3d_create_vertex_buffer(uint32_t bytes, uint32_t format);  // null after logging
D3DT_buffer* d3d_create_index_buffer(uint32_t bytes);                    // 16-bit indices
void d3d_release_buffer(D3DT_buffer*& buffer);
void* d3d_lock_buffer(D3DT_buffer* buffer);
int d3d_unlock_buffer(D3DT_buffer* buffer, uint32_t bytes_used);
int d3d_copy_vert_to_vb(D3DT_buffer* buffer, uint32_t count, const D3DT_vertex* vertices);  // 0, or 1 logged
int d3d_copy_index_to_ib(D3DT_buffer* buffer, uint32_t count, const uint16_t* indices);

// ---- draws. Formats are made of these; the numbers are stored in records.
enum : uint32_t {
    D3D_POSITION = 0x002,
    D3D_POSITION_WEIGHT = 0x006,
    D3D_NORMAL = 0x010,
    D3D_POINT_SIZE = 0x020,
    D3D_DIFFUSE = 0x040,
    D3D_SPECULAR_COLOUR = 0x080,
    D3D_MODEL_FORMAT = 0x112,   // D3DT_vertex
    D3D_LINE_FORMAT = 0x1e2,    // the maps' lines: position, point size, diffuse, specular, u v
    D3D_GROUND_FORMAT = 0x252,  // 44 bytes: position, normal, diffuse, two pairs of u v
    D3D_WATER_FORMAT = 0x156,   // 40 bytes: position, weight, normal, diffuse, u v
};
enum D3DT_primitive {
    D3D_POINTS = 1,
    D3D_LINES,
    D3D_LINE_STRIP,
    D3D_TRIANGLES,
    D3D_TRIANGLE_STRIP,
    D3D_TRIANGLE_FAN
};
int d3d_draw_primitive(D3DT_primitive type, uint32_t format, const void* vertices, int count);
int d3d_draw_primitive_vb(D3DT_primitive type, D3DT_buffer* vertices, int first, int count);
int d3d_draw_index_primitive_vb(D3DT_primitive type, D3DT_buffer* vertices, D3DT_buffer* indices,
                                int first_index, int index_count);
// Fills the view port, whatever the write masks say; z = 1 is farthest.
int d3d_clear(bool picture, bool depth, uint32_t rgb, float z);

// ---- the 2D layer: what is written here lies over everything drawn in 3D so far, and under what comes later
constexpr uint32_t D3D_CLEAR_PIXEL = 0xff00'0000;
// A pixel is 0xTTRRGGBB; TT says how much of the picture below still shows: 0 none, 255 all. So opaque
// colours are masked with 0xffffff, and darkening scales all four bytes alike. Returns the layer's first
// pixel; rows lie d3d_back_buffer_pitch pixels apart. The area is what the caller will touch, cut to the
// screen; null for all of it.
uint32_t* d3d_lock_surface(const D3DT_rect* area);
extern int d3d_back_buffer_pitch;
void d3d_flush_2d();  // draws, clears, read-backs and presents call it by themselves

int d3d_flip_back_buffer();                           // presents the picture; it survives
int d3d_read_picture(std::vector<uint32_t>& pixels);  // 0x00RRGGBB, top row first

// ---- for tests and the diagnostics window
struct D3DT_counts {
    uint32_t draws, clears, state_changes, layer_flushes,
        gl_errors;  // since the start; gl_errors in debug builds
};
extern D3DT_counts d3d_counts;
extern bool
    d3d_check_calls;  // has OpenGL report wrong calls; set before d3d_open. On in debug builds and tests
// Where a picture lies in a window of that size: enlarged in whole steps when they fill at least four fifths
// of the height, else as far as it goes, always in its own shape.
D3DT_rect d3d_fit_picture(int width, int height);
