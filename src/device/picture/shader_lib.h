// shader_lib.h: the shader files under shaders/, compiled at start-up. One that doesn't load ends the
// program. One line #include "common/NAME.txt" stands for the text of that file.
#pragma once
#include "device/picture/d3d_lib.h"

enum SHT_shader {       // one for each file
    SH_COLOUR_KEY_PS,   // drops black texels
    SH_CUT_OUT_PS,      // the same for a D3D_TEXTURE_CUT_OUT, which stays calm from afar
    SH_INSTANCE_VS,     // for d3d_draw_instances
    SH_ALPHA_BLEND_PS,  // texture alpha times colour alpha
    SH_STAR_VS,         // the bright stars of the sky
    SH_PLANET_VS,       // the ground of a planet from afar; both go together
    SH_PLANET_PS,
    SH_TERRAIN_VS,  // the loaded surface: its land, with grain and without
    SH_TERRAIN_PS,
    SH_TERRAIN_FAR_PS,
    SH_WATER_VS,  // its water
    SH_RIPPLE_PS,
    SH_SHORE_PS,
    SH_LETTER_VS,  // a title of solid letters
    SH_LETTER_PS,
    SH_SKY_VS,  // its sky
    SH_SKY_PS,
    SH_CLOUD_VS,  // its clouds
    SH_CLOUD_PS,
    SH_GRASS_VS,  // its grass
    SH_GRASS_PS,
    SH_AIR_PS,       // haze and clouds of a planet
    SH_SUN_GLOW_PS,  // the light around a sun
    SH_GLOW_PS,      // black texels take the colour of constant 0, unlit
    SH_STATION_PS,   // texels without alpha shine by themselves
    SH_HULL_VS,      // ships and stations in flight
    SH_COUNT
};
void sh_load_shaders();
void sh_release_shaders();
const D3DT_shader* sh_shader(SHT_shader which);
