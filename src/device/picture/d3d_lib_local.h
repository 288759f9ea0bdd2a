// d3d_lib_local.h: declarations that only the files in device/picture/ share. Only the d3d_lib files call
// OpenGL.
//
// If there is a d3d_gl_* function below for one of OpenGL's states, always set the state with this function.
// These functions remember the states, and call OpenGL only if a state really changes.
#pragma once
#include <epoxy/gl.h>

#include <string>

#include "device/picture/d3d_lib.h"

// In the records below, `name` is the number that OpenGL gave the object.
struct D3DT_shader {
    bool vertex;  // true: vertex shader, false: pixel shader
    GLuint name;
};

struct D3DT_texture {
    GLuint name;
    int width, height;
    int usage;                  // D3D_TEXTURE_*
    GLuint framebuffer, depth;  // 0 until the game draws into the texture for the first time
    uint32_t draws = 0;         // how many draws have used the texture in texture stage 0
};

struct D3DT_buffer {
    GLuint name = 0;
    GLuint vertex_array = 0;  // 0 for index buffers
    // Unique for each index buffer, unlike `name`: OpenGL gives the names of deleted buffers to new ones.
    uint32_t number = 0;
    uint32_t indices = 0;  // `number` of the index buffer that this vertex buffer was last drawn with
    uint32_t format = 0;   // format of the vertices; 0 for index buffers
    uint32_t bytes = 0;
    uint32_t sent = 0;         // how many of its bytes have been sent to OpenGL
    uint8_t* copy = nullptr;   // the memory that d3d_lock_buffer returns; null until the first call
    GLuint instance_name = 0;  // OpenGL's name of the buffer from which vertex_array reads instances; 0: none
};

// OpenGL's texture units. Units 0 to 3 belong to the texture stages. Unit 4 holds the cube map for
// reflections, and unit 5 is used for filling textures.
constexpr int D3D_CUBE_UNIT = D3D_STAGES, D3D_UPLOAD_UNIT = D3D_STAGES + 1;

// False if there is no window (d3d_no_window). OpenGL must not be called then; everything else works as
// usual.
extern bool d3d_drawing;

// ---- OpenGL's states (d3d_lib_gl.cpp). Most functions are named after the OpenGL function that they call.
enum D3DT_gl_switch { D3D_GL_BLEND, D3D_GL_DEPTH_TEST, D3D_GL_CULL_FACE, D3D_GL_SCISSOR, D3D_GL_SWITCHES };
// Forgets everything that is known about OpenGL's states. Call this function after creating an OpenGL
// context.
void d3d_gl_start();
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
// Call d3d_gl_forget_* before deleting a texture or vertex array: OpenGL may give the same number to a new
// texture or vertex array.
void d3d_gl_forget_texture(GLuint texture);
void d3d_gl_forget_vertex_array(GLuint array);

// ---- shaders (d3d_lib_program.cpp)
// Compiles the text of a shader. If it has an error, returns null and writes the compiler's messages to
// `log`.
D3DT_shader* d3d_compile_shader(bool vertex, const char* text, std::string& log);
void d3d_release_shader(D3DT_shader*& shader);
void d3d_make_programs();  // compiles the standard shaders, which are used when no other shader is set
void d3d_release_programs();
// Input of the standard shaders, computed from the drawing states (d3d_lib_states.h). The table UNIFORMS in
// d3d_lib_program.cpp has a row for each field.
struct D3DT_uniforms {
    D3DT_matrix world_view0, world_view1, view, projection;
    int32_t blend_worlds, lighting, specular_on;
    D3DT_material material;
    float from_vertex[3];  // diffuse, ambient, specular: 1 uses the vertex's colour, 0 the material's
    float ambient[4];      // light that falls everywhere
    // Where the light is, seen from the camera: its position if light_place[3] is 1, the direction to the
    // light if light_place[3] is 0.
    float light_place[4];
    float light_diffuse[4], light_specular[4], light_ambient[4];
    float light_reach[4];  // range, then the constant, linear and square attenuation
    float fog_range[2];    // distances where fog starts and where it hides everything; equal: no fog
    float fog_colour[4];
    float alpha_ref;   // pixels with less alpha aren't drawn
    float reflection;  // 0 to 1: how much of the colour comes from reflected surroundings
    // States of each texture stage. The second index is a D3DT_stage_state; the last number is unused.
    int32_t stages[D3D_STAGES][4];
};
// Makes OpenGL use a pair of shaders; null stands for the standard shader. Sends the two shaders all uniforms
// and constants that have changed since the pair was last used. Returns false if they don't fit together, or
// if there are too many pairs.
bool d3d_use_program(const D3DT_shader* vertex, const D3DT_shader* pixel, const D3DT_uniforms& uniforms,
                     const float* vertex_constants, const float* pixel_constants);

// ---- states (d3d_lib_states.cpp)
void d3d_release_samplers();
void d3d_forget_texture(const D3DT_texture* texture);  // removes the texture from all texture stages
// Sends all changed states to OpenGL before vertices of this format are drawn. Returns false if nothing can
// be drawn, because the current shaders don't fit together.
bool d3d_send_states(uint32_t format);
extern GLuint d3d_target_framebuffer;           // the framebuffer that is drawn into and cleared
void d3d_set_surroundings(D3DT_texture* cube);  // sets the cube map that ships reflect; null for none

// ---- the 2D layer (d3d_lib_layer.cpp) and the screen (d3d_lib_screen.cpp)
void d3d_make_layer();
void d3d_release_layer();
extern GLuint d3d_picture_framebuffer;  // the game's picture; row 0 is its top row
GLuint d3d_make_picture_texture();      // creates an empty texture of the picture's size

// ---- draws (d3d_lib_draw.cpp)
int d3d_det_vertex_size(uint32_t format);  // returns the size in bytes
void d3d_release_stream();                 // deletes the buffers that hold the data of a single draw
