// d3d_lib_layer.cpp: software 2D over the 3D picture, without ever reading that picture back.
#include <algorithm>
#include <vector>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

int d3d_back_buffer_pitch;

constexpr int LAYER_TEXTURES = 8;  // in turn, so that sending one needn't wait for the last

static std::vector<uint32_t> layer;
static D3DT_rect touched;                // since the last flush
static GLuint textures[LAYER_TEXTURES];  // each made when its turn first comes
static int turn;
static GLuint no_vertices;  // the shader makes them up
static D3DT_shader *vertex_shader, *pixel_shader;

static const char* const VERTEX_TEXT =
    "void main() { out_position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, "
    "1.0); }";
static const char* const PIXEL_TEXT = "void main() { colour = texelFetch(tex0, ivec2(gl_FragCoord.xy), 0); }";

void d3d_make_layer() {
    const int width = d3d_screen_width, height = d3d_screen_height;
    d3d_back_buffer_pitch = width;
    layer.assign(size_t(width) * size_t(height), D3D_CLEAR_PIXEL);
    touched = {width, height, 0, 0};
    if (!d3d_drawing) return;
    glGenVertexArrays(1, &no_vertices);
    std::string log;
    vertex_shader = d3d_compile_shader(true, VERTEX_TEXT, log);
    pixel_shader = d3d_compile_shader(false, PIXEL_TEXT, log);
    if (!vertex_shader || !pixel_shader)
        UT_FATAL("The graphics driver refuses the layer's shader: %s", log.c_str());
}

void d3d_release_layer() {
    for (GLuint texture : textures) d3d_gl_forget_texture(texture);
    glDeleteTextures(LAYER_TEXTURES, textures);
    std::fill_n(textures, LAYER_TEXTURES, 0);
    d3d_gl_forget_vertex_array(no_vertices);
    glDeleteVertexArrays(1, &no_vertices);
    d3d_release_shader(vertex_shader);
    d3d_release_shader(pixel_shader);
}

uint32_t* d3d_lock_surface(const D3DT_rect* area) {
    const D3DT_rect all = {0, 0, d3d_screen_width, d3d_screen_height};
    const D3DT_rect r = area ? *area : all;
    const D3DT_rect cut = {std::max(r.left, 0), std::max(r.top, 0), std::min(r.right, all.right),
                           std::min(r.bottom, all.bottom)};
    if (cut.left < cut.right && cut.top < cut.bottom)
        touched = {std::min(touched.left, cut.left), std::min(touched.top, cut.top),
                   std::max(touched.right, cut.right), std::max(touched.bottom, cut.bottom)};
    return layer.data();
}

static void put_over_picture(const uint32_t* first, const D3DT_view_port& area) {
    turn = (turn + 1) % LAYER_TEXTURES;
    if (!textures[turn]) textures[turn] = d3d_make_picture_texture();
    d3d_gl_texture(D3D_UPLOAD_UNIT, textures[turn]);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, d3d_back_buffer_pitch);
    glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_BGRA,
                    GL_UNSIGNED_INT_8_8_8_8_REV, first);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);

    // All through the record of what OpenGL was told, so that the next draw puts its own states back.
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    d3d_gl_texture(0, textures[turn]);
    d3d_gl_sampler(0, 0);
    d3d_gl_enable(D3D_GL_DEPTH_TEST, false);
    d3d_gl_enable(D3D_GL_CULL_FACE, false);
    d3d_gl_wireframe(false);
    d3d_gl_enable(D3D_GL_BLEND, true);
    d3d_gl_blend(GL_ONE, GL_SRC_ALPHA);
    d3d_gl_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_gl_scissor(area);
    static const float no_constants[D3D_VERTEX_CONSTANTS][4] = {};
    static const D3DT_uniforms no_uniforms = {};
    d3d_use_program(vertex_shader, pixel_shader, no_uniforms, no_constants[0], no_constants[0]);
    d3d_gl_vertex_array(no_vertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void d3d_flush_2d() {
    const int width = touched.right - touched.left, height = touched.bottom - touched.top;
    if (width <= 0 || height <= 0) return;
    const int pitch = d3d_back_buffer_pitch;
    uint32_t* first = &layer[size_t(touched.top) * size_t(pitch) + size_t(touched.left)];
    if (d3d_drawing) put_over_picture(first, {touched.left, touched.top, width, height});
    ++d3d_counts.layer_flushes;
    for (int y = 0; y < height; ++y) std::fill_n(first + size_t(y) * size_t(pitch), width, D3D_CLEAR_PIXEL);
    touched = {d3d_screen_width, d3d_screen_height, 0, 0};
}
