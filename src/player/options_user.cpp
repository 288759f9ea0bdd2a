#include "player/options_user.h"

#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "ships/hw_ship_designs.h"

void opus_load_ship_skin(const char* path) {
    const std::vector<std::string> skins = hwsh_list_ship_textures();
    if (skins.empty()) return;
    const bool known = std::find(skins.begin(), skins.end(), path) != skins.end();
    const std::string skin = known ? path : skins[0];
    ut_copy_text(op_user_options.ship_skin, sizeof op_user_options.ship_skin, skin.c_str());
    bm_read_skin(skin.c_str(), BM_NO_PIXELS, BM_MAKE_TEXTURE, bm_textures[hwsh_player().ship.skin]);
}
