// d3d_lib_gl.cpp: OpenGL's states, each told only when it differs from what was told last.
#include <cstring>

#include "device/picture/d3d_lib_local.h"

constexpr int UNITS = D3D_UPLOAD_UNIT + 1;
constexpr GLuint UNKNOWN = ~0u;  // matches nothing, so that the first call goes through

static struct {
    int8_t on[D3D_GL_SWITCHES];  // 0 or 1; -1 unknown
    struct {
        GLenum source, destination;
    } blend;
    GLuint cull_face, depth_write, wireframe;
    D3DT_view_port view_port, scissor;
    GLuint program, vertex_array, framebuffer;
    GLuint active_unit, textures[UNITS], samplers[UNITS];
} told;

void d3d_gl_start() {
    memset(&told, 0xff, sizeof told);
}

// True, and remembered, when the value is news.
template <typename T>
static bool news(T& told_value, const T& value) {
    if (!memcmp(&told_value, &value, sizeof value)) return false;
    told_value = value;
    ++d3d_counts.state_changes;
    return true;
}

void d3d_gl_enable(D3DT_gl_switch which, bool on) {
    static const GLenum names[D3D_GL_SWITCHES] = {GL_BLEND, GL_DEPTH_TEST, GL_CULL_FACE, GL_SCISSOR_TEST};
    if (!news(told.on[which], int8_t(on))) return;
    if (on)
        glEnable(names[which]);
    else
        glDisable(names[which]);
}

void d3d_gl_blend(GLenum source, GLenum destination) {
    if (news(told.blend, {source, destination})) glBlendFunc(source, destination);
}

void d3d_gl_cull_face(GLenum face) {
    if (news(told.cull_face, face)) glCullFace(face);
}

void d3d_gl_depth_write(bool on) {
    if (news(told.depth_write, GLuint(on))) glDepthMask(on);
}

void d3d_gl_wireframe(bool on) {
    if (news(told.wireframe, GLuint(on))) glPolygonMode(GL_FRONT_AND_BACK, on ? GL_LINE : GL_FILL);
}

void d3d_gl_view_port(const D3DT_view_port& port) {
    if (news(told.view_port, port)) glViewport(port.x, port.y, port.width, port.height);
}

void d3d_gl_scissor(const D3DT_view_port& area) {
    if (news(told.scissor, area)) glScissor(area.x, area.y, area.width, area.height);
}

void d3d_gl_program(GLuint program) {
    if (news(told.program, program)) glUseProgram(program);
}

void d3d_gl_texture(int unit, GLuint texture, GLenum target) {
    // Whoever fills a texture also needs its unit to be the active one.
    if (told.textures[unit] == texture && unit != D3D_UPLOAD_UNIT) return;
    if (told.active_unit != GLuint(unit)) {
        told.active_unit = GLuint(unit);
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    }
    if (news(told.textures[unit], texture)) glBindTexture(target, texture);
}

void d3d_gl_sampler(int unit, GLuint sampler) {
    if (news(told.samplers[unit], sampler)) glBindSampler(GLuint(unit), sampler);
}

void d3d_gl_vertex_array(GLuint array) {
    if (news(told.vertex_array, array)) glBindVertexArray(array);
}

void d3d_gl_framebuffer(GLuint framebuffer) {
    if (news(told.framebuffer, framebuffer)) glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

void d3d_gl_forget_texture(GLuint texture) {
    for (GLuint& bound : told.textures)
        if (bound == texture) bound = UNKNOWN;
}

void d3d_gl_forget_vertex_array(GLuint array) {
    if (told.vertex_array == array) told.vertex_array = UNKNOWN;
}
