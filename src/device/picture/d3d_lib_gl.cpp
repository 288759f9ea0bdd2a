// d3d_lib_gl.cpp: remembers OpenGL's states, and calls OpenGL only when one of them changes.
#include <cstring>

#include "device/picture/d3d_lib_local.h"

constexpr int UNITS = D3D_UPLOAD_UNIT + 1;
constexpr GLuint UNKNOWN = ~0u;  // differs from every value, so that the next call sets the state

// The states that OpenGL has now
static struct {
    int8_t on[D3D_GL_SWITCHES];  // 0 or 1; -1: unknown
    struct {
        GLenum source, destination;
    } blend;
    GLuint cull_face, depth_write, wireframe;
    D3DT_view_port view_port, scissor;
    GLuint program, vertex_array, framebuffer;
    GLuint active_unit, textures[UNITS], samplers[UNITS];
} current;

void d3d_gl_start() {
    memset(&current, 0xff, sizeof current);  // sets every field to -1 or UNKNOWN
}

// Returns false if the state has this value already: then OpenGL needn't be called.
template <typename T>
static bool update(T& known, const T& value) {
    if (!memcmp(&known, &value, sizeof value)) return false;
    known = value;
    ++d3d_counts.state_changes;
    return true;
}

void d3d_gl_enable(D3DT_gl_switch which, bool on) {
    static const GLenum names[D3D_GL_SWITCHES] = {GL_BLEND, GL_DEPTH_TEST, GL_CULL_FACE, GL_SCISSOR_TEST};
    if (!update(current.on[which], int8_t(on))) return;
    if (on)
        glEnable(names[which]);
    else
        glDisable(names[which]);
}

void d3d_gl_blend(GLenum source, GLenum destination) {
    if (update(current.blend, {source, destination})) glBlendFunc(source, destination);
}

void d3d_gl_cull_face(GLenum face) {
    if (update(current.cull_face, face)) glCullFace(face);
}

void d3d_gl_depth_write(bool on) {
    if (update(current.depth_write, GLuint(on))) glDepthMask(on);
}

void d3d_gl_wireframe(bool on) {
    if (update(current.wireframe, GLuint(on))) glPolygonMode(GL_FRONT_AND_BACK, on ? GL_LINE : GL_FILL);
}

void d3d_gl_view_port(const D3DT_view_port& port) {
    if (update(current.view_port, port)) glViewport(port.x, port.y, port.width, port.height);
}

void d3d_gl_scissor(const D3DT_view_port& area) {
    if (update(current.scissor, area)) glScissor(area.x, area.y, area.width, area.height);
}

void d3d_gl_program(GLuint program) {
    if (update(current.program, program)) glUseProgram(program);
}

void d3d_gl_texture(int unit, GLuint texture, GLenum target) {
    // If the texture is bound to this unit already, nothing is left to do. D3D_UPLOAD_UNIT is an exception:
    // it must also become the active unit, because functions that fill a texture use the active unit.
    if (current.textures[unit] == texture && unit != D3D_UPLOAD_UNIT) return;
    if (current.active_unit != GLuint(unit)) {
        current.active_unit = GLuint(unit);
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    }
    if (update(current.textures[unit], texture)) glBindTexture(target, texture);
}

void d3d_gl_sampler(int unit, GLuint sampler) {
    if (update(current.samplers[unit], sampler)) glBindSampler(GLuint(unit), sampler);
}

void d3d_gl_vertex_array(GLuint array) {
    if (update(current.vertex_array, array)) glBindVertexArray(array);
}

void d3d_gl_framebuffer(GLuint framebuffer) {
    if (update(current.framebuffer, framebuffer)) glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

void d3d_gl_forget_texture(GLuint texture) {
    for (GLuint& bound : current.textures)
        if (bound == texture) bound = UNKNOWN;
}

void d3d_gl_forget_vertex_array(GLuint array) {
    if (current.vertex_array == array) current.vertex_array = UNKNOWN;
}
