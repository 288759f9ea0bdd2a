// d3d_lib_texture.cpp: creates, fills and deletes textures, and lets the game draw into them.
#include <algorithm>
#include <vector>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

static GLenum gl_target(const D3DT_texture& texture) {
    return texture.usage & D3D_TEXTURE_CUBE ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
}

D3DT_texture* d3d_create_texture(int width, int height, int usage) {
    GLint most = 16'384;  // greatest width or height; the graphics card may have another limit
    if (d3d_drawing) glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    if (width < 1 || height < 1 || width > most || height > most) {
        UT_ERROR("Failed to create texture of %d x %d", width, height);
        return nullptr;
    }
    D3DT_texture* texture = new D3DT_texture{0, width, height, usage, 0, 0};
    ++d3d_counts.textures;
    if (!d3d_drawing) return texture;
    glGenTextures(1, &texture->name);
    const GLenum target = gl_target(*texture);
    const bool cube = target == GL_TEXTURE_CUBE_MAP;
    d3d_gl_texture(D3D_UPLOAD_UNIT, texture->name, target);
    if (!(usage & D3D_TEXTURE_MIPMAPS)) glTexParameteri(target, GL_TEXTURE_MAX_LEVEL, 0);
    if (cube)  // for other textures, the samplers in d3d_lib_states.cpp set the wrap mode
        for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
            glTexParameteri(target, wrap, GL_CLAMP_TO_EDGE);
    for (int face = 0; face < (cube ? 6 : 1); ++face)
        glTexImage2D(cube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + GLenum(face) : target, 0, GL_RGBA8, width,
                     height, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, nullptr);
    return texture;
}

// Each pixel is the mean of four. To save operations, the four channels of a pixel are added in only two
// numbers: `odd` and `even` have two channels each, 16 bits apart.
static std::vector<uint32_t> halve(const uint32_t* pixels, int width, int height) {
    std::vector<uint32_t> half;
    half.reserve(size_t(width) * size_t(height) / 4 + 1);
    for (int y = 0; y < std::max(height / 2, 1); ++y) {
        const uint32_t* upper = pixels + size_t(2 * y) * size_t(width);
        const uint32_t* lower = height > 1 ? upper + width : upper;
        for (int x = 0; x < std::max(width / 2, 1); ++x) {
            const int left = 2 * x, right = width > 1 ? left + 1 : left;
            uint32_t even = 0x20002, odd = 0x20002;  // 2 for each channel: rounds the division by 4
            for (const uint32_t p : {upper[left], upper[right], lower[left], lower[right]}) {
                even += p & 0xff00ff;
                odd += p >> 8 & 0xff00ff;
            }
            half.push_back((even >> 2 & 0xff00ff) | (odd >> 2 & 0xff00ff) << 8);
        }
    }
    return half;
}

// OpenGL could compute the mipmaps, but without a graphics card that takes 6 ms a texture.
static void send_mipmaps(const uint32_t* pixels, int width, int height) {
    std::vector<uint32_t> half;
    for (int level = 1; width > 1 || height > 1; ++level) {
        half = halve(pixels, width, height);
        pixels = half.data();
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV,
                     pixels);
    }
}

int d3d_fill_texture(D3DT_texture* texture, const uint32_t* pixels) {
    if (!texture) return 1;
    if (!d3d_drawing) return 0;
    d3d_gl_texture(D3D_UPLOAD_UNIT, texture->name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture->width, texture->height, GL_BGRA,
                    GL_UNSIGNED_INT_8_8_8_8_REV, pixels);
    if (texture->usage & D3D_TEXTURE_MIPMAPS) send_mipmaps(pixels, texture->width, texture->height);
    return 0;
}

void d3d_release_texture(D3DT_texture*& texture) {
    if (!texture) return;
    d3d_forget_texture(texture);
    if (texture->framebuffer) {
        if (d3d_target_framebuffer == texture->framebuffer) d3d_set_target(nullptr);
        d3d_gl_framebuffer(d3d_target_framebuffer);  // so that OpenGL doesn't use the deleted framebuffer
        glDeleteFramebuffers(1, &texture->framebuffer);
        glDeleteRenderbuffers(1, &texture->depth);
    }
    if (texture->name) {
        d3d_gl_forget_texture(texture->name);
        glDeleteTextures(1, &texture->name);
    }
    delete texture;
    --d3d_counts.textures;
    texture = nullptr;
}

void d3d_set_target(D3DT_texture* texture, int face) {
    static D3DT_texture* last;  // the texture that was drawn into until now; null: the picture
    d3d_flush_2d();
    if (!d3d_drawing) return;
    if (last && last->usage & D3D_TEXTURE_MIPMAPS) {
        d3d_gl_texture(D3D_UPLOAD_UNIT, last->name, gl_target(*last));
        glGenerateMipmap(gl_target(*last));
    }
    last = texture;
    if (!texture) {
        d3d_target_framebuffer = d3d_picture_framebuffer;  // the next draw selects it
        return;
    }
    if (!texture->framebuffer) {
        glGenFramebuffers(1, &texture->framebuffer);
        glGenRenderbuffers(1, &texture->depth);
        glBindRenderbuffer(GL_RENDERBUFFER, texture->depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT32F, texture->width, texture->height);
        d3d_gl_framebuffer(texture->framebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, texture->depth);
    }
    d3d_target_framebuffer = texture->framebuffer;
    d3d_gl_framebuffer(texture->framebuffer);
    const bool cube = texture->usage & D3D_TEXTURE_CUBE;
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0,
                           cube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + GLenum(face) : GL_TEXTURE_2D,
                           texture->name, 0);
}
