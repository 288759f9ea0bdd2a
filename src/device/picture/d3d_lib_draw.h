// d3d_lib_draw.h: textures, buffers, draws and clears.
#pragma once
#include <cstdint>

#include "base/maths.h"

// ---- textures
struct D3DT_texture;
enum {  // usage flags
    D3D_TEXTURE_MIPMAPS = 1,
    D3D_TEXTURE_TARGET = 2,   // can be drawn into
    D3D_TEXTURE_CUBE = 4,     // six square faces; only for D3D_REFLECTION
    D3D_TEXTURE_CUT_OUT = 8,  // black texels have alpha 0, for SH_CUT_OUT_PS
};
D3DT_texture* d3d_create_texture(int width, int height, int usage);  // null after logging
// Sends width x height pixels, 0xAARRGGBB, top row first; mipmaps are made anew.
int d3d_fill_texture(D3DT_texture* texture, const uint32_t* pixels);
void d3d_release_texture(D3DT_texture*& texture);       // null does nothing; leaves null
uint32_t d3d_count_draws(const D3DT_texture* texture);  // that have shown it so far; 0 for null
// Draws and clears go into this texture (a cube's face 0 to 5) until the next call; null: the picture again.
// The view port is the caller's to set.
void d3d_set_target(D3DT_texture* texture, int face = 0);

// ---- vertices. Formats are made of these; the numbers are stored in records.
enum : uint32_t {
    D3D_POSITION = 0x002,
    D3D_POSITION_WEIGHT = 0x006,
    D3D_NORMAL = 0x010,
    D3D_POINT_SIZE = 0x020,
    D3D_DIFFUSE = 0x040,
    D3D_SPECULAR_COLOUR = 0x080,
    D3D_MODEL_FORMAT = 0x112,     // D3DT_vertex
    D3D_LINE_FORMAT = 0x042,      // D3DT_line_vertex
    D3D_GROUND_FORMAT = 0x252,    // 44 bytes: position, normal, diffuse, two pairs of u v
    D3D_WATER_FORMAT = 0x156,     // 40 bytes: position, weight, normal, diffuse, u v
    D3D_TINTED_FORMAT = 0x152,    // position, normal, diffuse, u v: asteroids, clouds
    D3D_PARTICLE_FORMAT = 0x142,  // position, diffuse, u v
    D3D_LAND_FORMAT = 0x2d6,      // position, weight, normal, diffuse, specular, two pairs of u v
    D3D_SEA_FORMAT = 0x2c6,       // position, weight, diffuse, specular, two pairs of u v
};
struct D3DT_vertex {  // of every model
    float x, y, z, nx, ny, nz, u, v;
};
static_assert(sizeof(D3DT_vertex) == 32);
struct D3DT_line_vertex {  // of lines, and of faces without a texture
    MTT_vector position;
    uint32_t colour;
};

// ---- buffers. A lock returns a copy in memory, which stays; an unlock sends its first bytes.
struct D3DT_buffer;
D3DT_buffer* d3d_create_vertex_buffer(uint32_t bytes, uint32_t format);
D3DT_buffer* d3d_create_index_buffer(uint32_t bytes);  // 16-bit indices
void d3d_release_buffer(D3DT_buffer*& buffer);         // null does nothing; leaves null
void* d3d_lock_buffer(D3DT_buffer* buffer);
int d3d_unlock_buffer(D3DT_buffer* buffer, uint32_t bytes_used);
int d3d_copy_vert_to_vb(D3DT_buffer* buffer, uint32_t count, const D3DT_vertex* vertices);  // 0, or 1 logged
int d3d_copy_index_to_ib(D3DT_buffer* buffer, uint32_t count, const uint16_t* indices);

// ---- draws: 0, or 1 after logging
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
// One model of triangles at many places, in one draw, for SH_INSTANCE_VS. Corners are indices, or without
// those vertices.
struct D3DT_matrix;
struct D3DT_instance {
    float columns[3][4];  // from the model to the camera's frame
};
D3DT_instance d3d_det_instance(const D3DT_matrix& world);  // by the view transform; rounded only after it
int d3d_draw_instances(D3DT_buffer* vertices, D3DT_buffer* indices, int corners,
                       const D3DT_instance* instances, int count);
// ---- clearing. These functions fill the view port, even if depth writes are switched off.
// Fills the picture with a colour (if `picture`) and its depths with z, 0 near to 1 farthest (if `depth`).
void d3d_clear(bool picture, bool depth, uint32_t rgb, float z);
// Fills the picture with a colour and forgets all depths: a new picture begins.
inline void d3d_clear_picture(uint32_t rgb) {
    d3d_clear(true, true, rgb, 1);
}
// Forgets all depths, so that whatever is drawn next covers what is there.
inline void d3d_clear_depth() {
    d3d_clear(false, true, 0, 1);
}
// Fills the picture with a colour and leaves the depths as they are.
inline void d3d_clear_colours(uint32_t rgb) {
    d3d_clear(true, false, rgb, 1);
}
