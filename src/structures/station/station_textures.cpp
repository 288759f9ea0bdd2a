// station_textures.cpp: loads the skins of stations. Each star system gets six random skins from the folder
// of skins.
#include <cstdio>
#include <cstring>
#include <numeric>
#include <utility>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "structures/station/station_design.h"

char sdst_texture_names[SDST_MAX_TEXTURES][100];
int sdst_texture_count;

void sdst_list_station_textures() {
    sdst_texture_count = 0;
    for (const std::string& file : bm_list_textures("stations", "")) {
        if (sdst_texture_count == SDST_MAX_TEXTURES) {
            UT_ERROR("More than %d station textures: %s and those after it are ignored", SDST_MAX_TEXTURES,
                     file.c_str());
            break;
        }
        auto& name = sdst_texture_names[sdst_texture_count];
        if (snprintf(name, sizeof name, "%s", file.c_str()) >= int(sizeof name)) {
            UT_ERROR("The name of the station texture %s is too long", file.c_str());
            continue;
        }
        ++sdst_texture_count;
    }
    bm_log_textures("STATION TEXTURES", {sdst_texture_names, sdst_texture_names + sdst_texture_count});
}

// Texels with a channel of 255 are lamps or lit windows: they keep an alpha of 0, and all others get an alpha
// of 255. The shader of stations needs the alpha, because the colour alone is lost when a texture is drawn
// from far away and its texels are averaged.
int sdst_load_station_texture(const char* path, int slot) {
    BMT_texture& skin = bm_textures[slot];
    if (!bm_read_skin(path, BM_KEEP_PIXELS, BM_NO_TEXTURE, skin)) return 1;
    for (int i = 0; i < skin.width * skin.height; ++i) {
        uint32_t& texel = skin.pixels[i];
        const bool lamp = texel >> 16 == 0xff || (texel >> 8 & 0xff) == 0xff || (texel & 0xff) == 0xff;
        if (!lamp) texel |= 0xff000000;
    }
    return bm_copy_text_image_to_surface(skin.pixels, skin);
}

// The slots are filled one after the other, so this slot and all later ones still hold skins of the previous
// star system. If one of these is the wanted skin, swaps the textures of the two slots, because loading is
// slow.
static void set_skin(const char* path, int slot) {
    for (int other = slot; other < BM_STATION_SKIN_SLOT + BM_STATION_SKINS; ++other)
        if (!strcmp(bm_textures[other].path, path)) return std::swap(bm_textures[slot], bm_textures[other]);
    sdst_load_station_texture(path, slot);
}

// No skin is used twice until all have been used.
void sdst_assign_station_textures() {
    sdst_list_station_textures();
    int unused[SDST_MAX_TEXTURES], left = 0;
    for (int i = 0; i < BM_STATION_SKINS; ++i) {
        // Draw a number even if there are no skins: all random numbers after it must stay the same.
        const int32_t draw = mt_random();
        if (!sdst_texture_count) continue;
        if (!left) {
            left = sdst_texture_count;
            std::iota(unused, unused + left, 0);
        }
        int& chosen = unused[draw % left];
        set_skin(sdst_texture_names[chosen], BM_STATION_SKIN_SLOT + i);
        ut_diag("\nAssign : %s", sdst_texture_names[chosen]);
        chosen = unused[--left];
    }
}
