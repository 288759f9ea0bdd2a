#include "render/advert.h"

#include <utility>
#include <vector>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "galaxy/jump.h"
#include "galaxy/population.h"
#include "galaxy/star_system.h"
#include "render/hw_ship_mirror_text.h"
#include "ships/hw_ship.h"

static SDSHT_ship* design;  // in the ship database; null when the system sells none
static int32_t angle;
static HWSHMT_picture picture;
static D3DT_texture* poster;  // the slot's own texture, while the picture stands in for it
static uint32_t draws_seen;   // of what is in the slot

void ad_reset_ship_advert() {
    if (poster) bm_textures[BM_ADVERT_SLOT].texture = std::exchange(poster, nullptr);
    hwshmt_release_picture(picture);
    draws_seen = d3d_count_draws(bm_textures[BM_ADVERT_SLOT].texture);
}

void ad_init_ship_advert() {
    ad_reset_ship_advert();
    std::vector<SDSHT_ship*> sold;
    for (int list = 0; list < HWSH_FORMATS; ++list)
        if (sl_det_sale_formats() >> list & 1)
            for (uint32_t i = 0; i < hwsh_ship_database->counts[list]; ++i)
                sold.push_back(&hwsh_ship_database->lists[list][i]);
    design = sold.empty() ? nullptr : sold[uint32_t(sl_cur_hip_id) % sold.size()];
    angle = 0;
}

void ad_update_ship_advert() {
    constexpr int32_t TURN_STEP = 3'000;
    if (!op_user_options.animated_adverts || !design || design->type == SDSH_FREE_DESIGN) {
        if (poster) ad_reset_ship_advert();
        return;
    }
    D3DT_texture*& worn = bm_textures[BM_ADVERT_SLOT].texture;
    if (d3d_count_draws(worn) == draws_seen) return;

    UT_PERF("ad_update_ship_advert");
    if (!poster) {
        if (!hwshmt_create_picture(picture, design->name)) return;
        poster = std::exchange(worn, picture.texture);
    }
    angle = mt_wrap_angle(angle + TURN_STEP);
    hwshmt_draw_picture(picture, poster, *design, angle);
    draws_seen = d3d_count_draws(worn);
}
