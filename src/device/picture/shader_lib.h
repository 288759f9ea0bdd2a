// shader_lib.h: the game's shaders. They are files in shaders/, compiled at start-up.
//
// Names ending in VS are vertex shaders, names ending in PS pixel shaders. A shader file can contain one line
// #include "common/NAME.txt", which is replaced by the text of that file.
#pragma once
#include "device/picture/d3d_lib.h"

enum SHT_shader {
    SH_COLOUR_KEY_PS,   // black parts of the texture are transparent
    SH_CUT_OUT_PS,      // for leaves of plants, whose texture needs D3D_TEXTURE_CUT_OUT
    SH_INSTANCE_VS,     // models that d3d_draw_instances draws many times
    SH_ALPHA_BLEND_PS,  // rings of planets, whose texture is partly transparent
    SH_STAR_VS,         // the bright stars of the sky
    SH_PLANET_VS,       // a planet seen from space
    SH_PLANET_PS,
    SH_TERRAIN_VS,      // the land of the local planet
    SH_TERRAIN_PS,      // near land, with a fine pattern on the ground
    SH_TERRAIN_FAR_PS,  // distant land, without the pattern
    SH_WATER_VS,        // the water of the local planet
    SH_RIPPLE_PS,
    SH_SHORE_PS,
    SH_LETTER_VS,  // a title of three-dimensional letters
    SH_LETTER_PS,
    SH_SKY_VS,  // the sky of the local planet
    SH_SKY_PS,
    SH_CLOUD_VS,  // clouds of the local planet
    SH_CLOUD_PS,
    SH_GRASS_VS,  // grass on the local planet
    SH_GRASS_PS,
    SH_AIR_PS,       // haze and clouds of a planet seen from space
    SH_SUN_GLOW_PS,  // the light around a sun
    SH_GLOW_PS,      // shows black parts of the texture as lit windows, in the colour of constant pc[0]
    SH_STATION_PS,   // stations: where the texture's alpha is 0, there is a lit window
    SH_HULL_VS,      // ships, stations, missiles and debris in the world, not a ship's picture in a window
    SH_COUNT
};
void sh_load_shaders();  // ends the program if a shader doesn't compile
void sh_release_shaders();
const D3DT_shader* sh_shader(SHT_shader which);
