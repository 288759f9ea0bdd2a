#include "device/picture/shader_lib.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/system.h"
#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

static const struct {
    bool vertex;  // true: vertex shader, false: pixel shader
    const char* path;
} FILES[SH_COUNT] = {
    /* SH_COLOUR_KEY_PS  */ {false, "shaders/pixel/colour_key_ps.txt"},
    /* SH_CUT_OUT_PS     */ {false, "shaders/pixel/cut_out_ps.txt"},
    /* SH_INSTANCE_VS    */ {true, "shaders/vertex/instance_vs.txt"},
    /* SH_ALPHA_BLEND_PS */ {false, "shaders/pixel/alpha_blend_ps.txt"},
    /* SH_STAR_VS        */ {true, "shaders/vertex/star_vs.txt"},
    /* SH_PLANET_VS      */ {true, "shaders/vertex/planet_vs.txt"},
    /* SH_PLANET_PS      */ {false, "shaders/pixel/planet_ps.txt"},
    /* SH_TERRAIN_VS     */ {true, "shaders/vertex/terrain_vs.txt"},
    /* SH_TERRAIN_PS     */ {false, "shaders/pixel/terrain_ps.txt"},
    /* SH_TERRAIN_FAR_PS */ {false, "shaders/pixel/terrain_far_ps.txt"},
    /* SH_WATER_VS       */ {true, "shaders/vertex/water_vs.txt"},
    /* SH_RIPPLE_PS      */ {false, "shaders/pixel/ripple_ps.txt"},
    /* SH_SHORE_PS       */ {false, "shaders/pixel/shore_ps.txt"},
    /* SH_LETTER_VS      */ {true, "shaders/vertex/letter_vs.txt"},
    /* SH_LETTER_PS      */ {false, "shaders/pixel/letter_ps.txt"},
    /* SH_SKY_VS         */ {true, "shaders/vertex/sky_vs.txt"},
    /* SH_SKY_PS         */ {false, "shaders/pixel/sky_ps.txt"},
    /* SH_CLOUD_VS       */ {true, "shaders/vertex/cloud_vs.txt"},
    /* SH_CLOUD_PS       */ {false, "shaders/pixel/cloud_ps.txt"},
    /* SH_GRASS_VS       */ {true, "shaders/vertex/grass_vs.txt"},
    /* SH_GRASS_PS       */ {false, "shaders/pixel/grass_ps.txt"},
    /* SH_AIR_PS         */ {false, "shaders/pixel/air_ps.txt"},
    /* SH_SUN_GLOW_PS    */ {false, "shaders/pixel/sun_glow_ps.txt"},
    /* SH_GLOW_PS        */ {false, "shaders/pixel/glow_ps.txt"},
    /* SH_STATION_PS     */ {false, "shaders/pixel/station_ps.txt"},
    /* SH_HULL_VS        */ {true, "shaders/vertex/hull_vs.txt"},
};
static D3DT_shader* shaders[SH_COUNT];

static std::string read_text(const std::string& path) {
    std::vector<uint8_t> file;
    if (!sy_read_file(path.c_str(), file)) UT_FATAL("Failed to read shader %s", path.c_str());
    return {file.begin(), file.end()};
}

static std::string read_shader(const char* path) {
    constexpr std::string_view INCLUDE = "\n#include \"";
    std::string text = read_text(path);
    const size_t line = text.find(INCLUDE);
    if (line == text.npos) return text;
    const size_t name = line + INCLUDE.size(), end = text.find('"', name);
    const auto lines_before = std::count(text.begin(), text.begin() + ptrdiff_t(line), '\n') + 1;
    const auto include_line = lines_before + 1, next_line = include_line + 1;
    // "#line" makes the compiler's messages use the line numbers of the shader file again.
    return text.substr(0, line + 1) + read_text("shaders/" + text.substr(name, end - name)) + "\n#line " +
           std::to_string(next_line) + text.substr(end + 1);
}

void sh_load_shaders() {
    sh_release_shaders();
    for (int i = 0; i < SH_COUNT; ++i) {
        const std::string text = read_shader(FILES[i].path);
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
