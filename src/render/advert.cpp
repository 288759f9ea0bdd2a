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

static SDSHT_ship* design;  // the advertised ship, in the ship database; null if this system sells no ships
static int32_t angle;       // how far the ship is turned, thousandths of a degree
static HWSHMT_picture picture;
// Advertising screens show the texture in BM_ADVERT_SLOT: a poster, or the picture of the advertised ship.
// While they show the ship, the poster is kept here; otherwise null.
static D3DT_texture* replaced_poster;
// How often the texture on the advertising screens had been drawn when ad_update_ship_advert was last called.
// If the number has grown since then, the player sees an advertisement.
static uint32_t draws_seen;

void ad_reset_ship_advert() {
    if (replaced_poster) bm_textures[BM_ADVERT_SLOT].texture = std::exchange(replaced_poster, nullptr);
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
    constexpr int32_t TURN_STEP = 3'000;                               // thousandths of a degree a frame
    const bool has_ship = design && design->type != SDSH_FREE_DESIGN;  // the database may be empty by now
    if (!op_user_options.animated_adverts || !has_ship) {
        if (replaced_poster) ad_reset_ship_advert();
        return;
    }
    D3DT_texture*& shown = bm_textures[BM_ADVERT_SLOT].texture;
    if (d3d_count_draws(shown) == draws_seen) return;  // no advertisement was drawn since the last call

    UT_PERF("ad_update_ship_advert");
    if (!replaced_poster) {
        if (!hwshmt_create_picture(picture, design->name)) return;
        replaced_poster = std::exchange(shown, picture.texture);
    }
    angle = mt_wrap_angle(angle + TURN_STEP);
    hwshmt_draw_picture(picture, replaced_poster, *design, angle);  // with the poster as the background
    draws_seen = d3d_count_draws(shown);
}
