// d3d_lib_texture.cpp: textures.
#include "device/d3d_lib_local.h"
#include "frame/utility.h"

D3DT_texture* d3d_create_texture(int width, int height, int usage) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    if (width < 1 || height < 1 || width > most || height > most) {
        UT_ERROR("Failed to create texture of %d x %d", width, height);
        return nullptr;
    }
    D3DT_texture* texture = new D3DT_texture{0, width, height, usage};
    glGenTextures(1, &texture->name);
    d3d_gl_texture(D3D_UPLOAD_UNIT, texture->name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, nullptr);
    if (usage & D3D_TEXTURE_MIPMAPS)
        glGenerateMipmap(GL_TEXTURE_2D);
    else
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    return texture;
}

int d3d_fill_texture(D3DT_texture* texture, const uint32_t* pixels) {
    if (!texture) return 1;
    d3d_gl_texture(D3D_UPLOAD_UNIT, texture->name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture->width, texture->height, GL_BGRA,
                    GL_UNSIGNED_INT_8_8_8_8_REV, pixels);
    if (texture->usage & D3D_TEXTURE_MIPMAPS) glGenerateMipmap(GL_TEXTURE_2D);
    return 0;
}

void d3d_release_texture(D3DT_texture*& texture) {
    if (!texture) return;
    d3d_forget_texture(texture);
    d3d_gl_forget_texture(texture->name);
    glDeleteTextures(1, &texture->name);
    delete texture;
    texture = nullptr;
}
