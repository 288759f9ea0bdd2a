// d3d_lib_draw.h: textures, vertex and index buffers, drawing and clearing.
#pragma once
#include <cstdint>

#include "base/maths.h"

// ---- textures
struct D3DT_texture;
enum {  // flags for the usage of a texture
    D3D_TEXTURE_MIPMAPS = 1,
    D3D_TEXTURE_TARGET = 2,   // the game can draw into it (d3d_set_target)
    D3D_TEXTURE_CUBE = 4,     // a cube map, of six square faces; only for D3D_REFLECTION
    D3D_TEXTURE_CUT_OUT = 8,  // black pixels are transparent, for SH_CUT_OUT_PS
};
// Creates an empty texture. Logs an error and returns null if OpenGL doesn't support its size.
D3DT_texture* d3d_create_texture(int width, int height, int usage);
// Copies pixels (0xAARRGGBB, top row first) to the whole texture. If the texture has mipmaps, makes them
// again. Fails if `texture` is null.
int d3d_fill_texture(D3DT_texture* texture, const uint32_t* pixels);
// Sets the pointer to null; it may be null already. If the game is drawing into this texture, later draws go
// to the picture again.
void d3d_release_texture(D3DT_texture*& texture);
uint32_t d3d_count_draws(const D3DT_texture* texture);  // how many draws have used the texture in stage 0
// From now on, draws into this texture instead of the picture; null: into the picture again. If the texture
// is a cube map, `face` is the face to draw into, 0 to 5. Doesn't change the view port. The mipmaps of a
// texture are made when the game stops drawing into it.
void d3d_set_target(D3DT_texture* texture, int face = 0);

// ---- vertex formats
// A format says which fields a vertex has. It is the sum of their flags (D3D_POSITION to
// D3D_SPECULAR_COLOUR), and of 0x100 for each pair of texture coordinates (u, v).
enum : uint32_t {
    // Fields
    D3D_POSITION = 0x002,
    // A position and a weight: a number whose meaning depends on the vertex shader
    D3D_POSITION_WEIGHT = 0x006,
    D3D_NORMAL = 0x010,
    D3D_POINT_SIZE = 0x020,
    D3D_DIFFUSE = 0x040,  // a colour
    D3D_SPECULAR_COLOUR = 0x080,

    // Formats. The game doesn't use D3D_GROUND_FORMAT and D3D_WATER_FORMAT.
    D3D_MODEL_FORMAT = 0x112,     // D3DT_vertex
    D3D_LINE_FORMAT = 0x042,      // D3DT_line_vertex
    D3D_GROUND_FORMAT = 0x252,    // 44 bytes: position, normal, diffuse, two pairs of u v
    D3D_WATER_FORMAT = 0x156,     // 40 bytes: position, weight, normal, diffuse, u v
    D3D_TINTED_FORMAT = 0x152,    // position, normal, diffuse, u v: asteroids, clouds
    D3D_PARTICLE_FORMAT = 0x142,  // position, diffuse, u v
    D3D_LAND_FORMAT = 0x2d6,      // position, weight, normal, diffuse, specular, two pairs of u v
    D3D_SEA_FORMAT = 0x2c6,       // position, weight, diffuse, specular, two pairs of u v
};
struct D3DT_vertex {                  // a vertex of a model
    float x, y, z, nx, ny, nz, u, v;  // position, normal, texture coordinates
};
static_assert(sizeof(D3DT_vertex) == 32);
struct D3DT_line_vertex {  // a vertex of a line, or of a face without a texture
    MTT_vector position;
    uint32_t colour;
};

// ---- buffers of vertices or indices
// To change a buffer, lock it, write to the memory that is returned, and unlock it.
struct D3DT_buffer;
D3DT_buffer* d3d_create_vertex_buffer(uint32_t bytes, uint32_t format);
D3DT_buffer* d3d_create_index_buffer(uint32_t bytes);  // for indices of 16 bits
// Sets the pointer to null; it may be null already.
void d3d_release_buffer(D3DT_buffer*& buffer);
// Returns a copy of the buffer in the program's memory. The copy keeps its contents until the buffer is
// released.
void* d3d_lock_buffer(D3DT_buffer* buffer);
// Call this after changing the copy that d3d_lock_buffer has returned: sends its first `bytes_used` bytes to
// the graphics card. Logs an error and fails if the buffer has fewer bytes or was never locked.
int d3d_unlock_buffer(D3DT_buffer* buffer, uint32_t bytes_used);
// These two functions replace the buffer's contents. If there isn't enough room, they log an error and fail.
int d3d_copy_vert_to_vb(D3DT_buffer* buffer, uint32_t count, const D3DT_vertex* vertices);
int d3d_copy_index_to_ib(D3DT_buffer* buffer, uint32_t count, const uint16_t* indices);

// ---- drawing
// These functions draw with the states of d3d_lib_states.h. If a buffer holds fewer vertices or indices than
// the call asks for, they log an error, draw nothing and fail. But nothing checks that the indices refer to
// vertices that the buffer holds: the caller must make sure of that, because reading beyond the buffer's end
// could crash the graphics driver. Nothing is drawn without a window, or if the current shaders don't fit
// together. That isn't reported as a failure.
enum D3DT_primitive {
    D3D_POINTS = 1,
    D3D_LINES,
    D3D_LINE_STRIP,
    D3D_TRIANGLES,
    D3D_TRIANGLE_STRIP,
    D3D_TRIANGLE_FAN
};
// Draws vertices that are in the program's own memory. Logs an error and fails if the program draws more than
// 16 formats in this way.
int d3d_draw_primitive(D3DT_primitive type, uint32_t format, const void* vertices, int count);
int d3d_draw_primitive_vb(D3DT_primitive type, D3DT_buffer* vertices, int first, int count);
int d3d_draw_index_primitive_vb(D3DT_primitive type, D3DT_buffer* vertices, D3DT_buffer* indices,
                                int first_index, int index_count);

// ---- instances: the same model drawn at many positions with one call, using the shader SH_INSTANCE_VS
struct D3DT_matrix;
struct D3DT_instance {
    float columns[3][4];  // the matrix from the model's coordinates to those of the camera
};
D3DT_instance d3d_det_instance(const D3DT_matrix& world);  // for the current camera
// Draws a model made of triangles `count` times. `corners` is the number of its indices or, if `indices` is
// null, of its vertices.
int d3d_draw_instances(D3DT_buffer* vertices, D3DT_buffer* indices, int corners,
                       const D3DT_instance* instances, int count);

// ---- clearing. These functions fill the view port, even if depth writes are switched off.
// If `picture` is true, fills the picture with a colour. If `depth` is true, sets the depth of all pixels to
// z, from 0 (nearest) to 1 (farthest).
void d3d_clear(bool picture, bool depth, uint32_t rgb, float z);
inline void d3d_clear_picture(uint32_t rgb) {
    d3d_clear(true, true, rgb, 1);
}
// Clears the depth buffer, so that whatever is drawn next covers everything that has been drawn before.
inline void d3d_clear_depth() {
    d3d_clear(false, true, 0, 1);
}
inline void d3d_clear_colours(uint32_t rgb) {
    d3d_clear(true, false, rgb, 1);
}
