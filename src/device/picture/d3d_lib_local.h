// d3d_lib_local.h: what the files of the picture share. Only they call OpenGL.
//
// d3d_lib_gl.cpp remembers what OpenGL was last told: every state goes through the d3d_gl_* calls below,
// which pass on only what differs.
#pragma once
#include <epoxy/gl.h>

#include <string>

#include "device/picture/d3d_lib.h"

struct D3DT_shader {
    bool vertex;  // else a pixel shader
    GLuint name;
};

struct D3DT_texture {
    GLuint name;
    int width, height;
    int usage;                  // D3D_TEXTURE_*
    GLuint framebuffer, depth;  // made when it is first drawn into
    uint32_t draws = 0;         // that have had it in their first stage
};

struct D3DT_buffer {
    GLuint name;
    GLuint vertex_array;  // 0 for index buffers
    uint32_t number;      // of an index buffer: its own, as OpenGL gives a released one's name away again
    uint32_t indices;     // number of the index buffer that the vertex array last had
    uint32_t format;      // of the vertices; 0 for index buffers
    uint32_t bytes;
    uint32_t sent;             // bytes that OpenGL has
    uint8_t* copy;             // what a lock returns; null until the first one
    GLuint instance_name = 0;  // buffer of instances that the vertex array last had
};

// Units after those of the texture stages: the surroundings' cube map, and where textures are bound to be
// filled.
constexpr int D3D_CUBE_UNIT = D3D_STAGES, D3D_UPLOAD_UNIT = D3D_STAGES + 1;

// False: there is no window, so OpenGL can't be called. Everything else goes on as if there were one.
extern bool d3d_drawing;

// ---- OpenGL's states (d3d_lib_gl.cpp)
enum D3DT_gl_switch { D3D_GL_BLEND, D3D_GL_DEPTH_TEST, D3D_GL_CULL_FACE, D3D_GL_SCISSOR, D3D_GL_SWITCHES };
void d3d_gl_start();  // after a context was made; nothing is known of its states yet
void d3d_gl_enable(D3DT_gl_switch which, bool on);
void d3d_gl_blend(GLenum source, GLenum destination);
void d3d_gl_cull_face(GLenum face);
void d3d_gl_depth_write(bool on);
void d3d_gl_wireframe(bool on);
void d3d_gl_view_port(const D3DT_view_port& port);
void d3d_gl_scissor(const D3DT_view_port& area);
void d3d_gl_program(GLuint program);
void d3d_gl_texture(int unit, GLuint texture, GLenum target = GL_TEXTURE_2D);
void d3d_gl_sampler(int unit, GLuint sampler);
void d3d_gl_vertex_array(GLuint array);
void d3d_gl_framebuffer(GLuint framebuffer);
void d3d_gl_forget_texture(GLuint texture);  // before it is deleted
void d3d_gl_forget_vertex_array(GLuint array);

// ---- shaders (d3d_lib_program.cpp)
// Null when the text has a fault; the log then holds the compiler's messages, with the text's own line
// numbers.
D3DT_shader* d3d_compile_shader(bool vertex, const char* text, std::string& log);
void d3d_release_shader(D3DT_shader*& shader);
void d3d_make_programs();  // the one for the fixed states
void d3d_release_programs();
// Puts the program of these two in use and sends it what differs from what it last got; null is the half for
// the fixed states.
struct D3DT_uniforms {  // one row each in the table of d3d_lib_program.cpp
    D3DT_matrix world_view0, world_view1, view, projection;
    int32_t blend_worlds, lighting, specular_on;
    D3DT_material material;
    float from_vertex[3];  // diffuse, ambient, specular: 1 takes the vertex's colour
    float ambient[4];      // of the whole scene
    float light_place[4];  // in view space; w 1: a position, 0: the way to a light far off
    float light_diffuse[4], light_specular[4], light_ambient[4];
    float light_reach[4];  // range, then constant, linear and square attenuation
    float fog_range[2];    // start, end; equal means no fog
    float fog_colour[4];
    float alpha_ref;
    float reflection;  // share of the surroundings in the colour
    // Of each texture stage: colour operation, alpha operation, which coordinates.
    int32_t stages[D3D_STAGES][4];
};
bool d3d_use_program(const D3DT_shader* vertex, const D3DT_shader* pixel, const D3DT_uniforms& uniforms,
                     const float* vertex_constants, const float* pixel_constants);

// ---- states (d3d_lib_states.cpp)
void d3d_release_samplers();
void d3d_forget_texture(const D3DT_texture* texture);  // stages that hold it get none
// Before a draw of vertices in that format; false when there is no program for the states.
bool d3d_send_states(uint32_t format);
extern GLuint d3d_target_framebuffer;           // draws and clears go into it
void d3d_set_surroundings(D3DT_texture* cube);  // what D3D_REFLECTION shows; null for none

// ---- the 2D layer (d3d_lib_layer.cpp) and the screen (d3d_lib_screen.cpp)
void d3d_make_layer();
void d3d_release_layer();
extern GLuint d3d_picture_framebuffer;  // row 0 is the picture's top row
GLuint d3d_make_picture_texture();      // an empty one of the picture's size

// ---- draws (d3d_lib_draw.cpp)
int d3d_det_vertex_size(uint32_t format);  // bytes
void d3d_release_stream();                 // what draws from memory go through
