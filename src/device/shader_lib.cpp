#include "device/shader_lib.h"

#include <string>

#include "device/d3d_lib_local.h"
#include "frame/utility.h"

static const struct {
    bool vertex;
    const char* path;
} FILES[SH_COUNT] = {
    /* SH_COLOUR_KEY_PS  */ {false, "shaders/pixel/colour_key_ps.txt"},
    /* SH_ALPHA_BLEND_PS */ {false, "shaders/pixel/alpha_blend_ps.txt"},
};
static D3DT_shader* shaders[SH_COUNT];

static std::string read_text(const char* path) {
    FILE* file = fopen(path, "rb");
    if (!file) UT_FATAL("Failed to open shader %s", path);
    std::string text;
    char part[4096];
    size_t read;
    while ((read = fread(part, 1, sizeof part, file)) > 0) text.append(part, read);
    fclose(file);
    return text;
}

void sh_load_shaders() {
    sh_release_shaders();
    for (int i = 0; i < SH_COUNT; ++i) {
        std::string log;
        shaders[i] = d3d_compile_shader(FILES[i].vertex, read_text(FILES[i].path).c_str(), log);
        if (!shaders[i]) UT_FATAL("Failed to compile shader %s\n%s", FILES[i].path, log.c_str());
    }
}

void sh_release_shaders() {
    for (D3DT_shader*& shader : shaders) d3d_release_shader(shader);
}

const D3DT_shader* sh_shader(SHT_shader which) {
    return shaders[which];
}
