#include "device/picture/shader_lib.h"

#include <string>
#include <vector>

#include "base/system.h"
#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

static const struct {
    bool vertex;
    const char* path;
} FILES[SH_COUNT] = {
    /* SH_COLOUR_KEY_PS  */ {false, "shaders/pixel/colour_key_ps.txt"},
    /* SH_CUT_OUT_PS     */ {false, "shaders/pixel/cut_out_ps.txt"},
    /* SH_INSTANCE_VS    */ {true, "shaders/vertex/instance_vs.txt"},
    /* SH_ALPHA_BLEND_PS */ {false, "shaders/pixel/alpha_blend_ps.txt"},
    /* SH_STAR_VS        */ {true, "shaders/vertex/star_vs.txt"},
    /* SH_PLANET_VS      */ {true, "shaders/vertex/planet_vs.txt"},
    /* SH_PLANET_PS      */ {false, "shaders/pixel/planet_ps.txt"},
    /* SH_AIR_PS         */ {false, "shaders/pixel/air_ps.txt"},
    /* SH_SUN_GLOW_PS    */ {false, "shaders/pixel/sun_glow_ps.txt"},
    /* SH_GLOW_PS        */ {false, "shaders/pixel/glow_ps.txt"},
};
static D3DT_shader* shaders[SH_COUNT];

void sh_load_shaders() {
    sh_release_shaders();
    for (int i = 0; i < SH_COUNT; ++i) {
        std::vector<uint8_t> file;
        if (!sy_read_file(FILES[i].path, file)) UT_FATAL("Failed to read shader %s", FILES[i].path);
        const std::string text(file.begin(), file.end());
        std::string log;
        shaders[i] = d3d_compile_shader(FILES[i].vertex, text.c_str(), log);
        if (!shaders[i]) UT_FATAL("Failed to compile shader %s\n%s", FILES[i].path, log.c_str());
    }
}

void sh_release_shaders() {
    for (D3DT_shader*& shader : shaders) d3d_release_shader(shader);
}

const D3DT_shader* sh_shader(SHT_shader which) {
    return shaders[which];
}
