// preferences_win.cpp: the window USER PREFERENCES. Most settings need no code here: the game reads them when
// it needs them.
#include <algorithm>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/painted_slots.h"
#include "options/options_local.h"
#include "planets/texture/texture_utility.h"
#include "render/render.h"
#include "surface/fractal.h"
#include "ui/language.h"

enum { SAVE = 0, AMBIENT_LEVEL = 33, HI_RES_TEXTURE = 56 };

int32_t op_lang_selected;
// Check mark of "Hi-Res Texture". surface_detail can't be used for it: -1 (the player has never chosen) would
// be shown as on.
static bool hi_res_texture;

// Creates the finer textures of the ground (BM_GROUND_CLOSE_UPS) if the player wants them, otherwise deletes
// them. Then builds the ground around the player again.
static void op_set_surface_detail_texts() {
    const int edge = op_video_options.surface_edge;
    for (const int slot : {BM_GROUND_CLOSE_UPS.first, BM_GROUND_CLOSE_UPS.last}) {
        BMT_texture& texture = bm_textures[slot];
        const bool wanted = op_user_options.surface_detail == 1;
        // `wanted` appears twice in the call: for the pixels in main memory and for the texture on the
        // graphics device.
        if (wanted != (texture.pixels != nullptr))
            txut_create_texture_map(edge, edge, wanted, wanted, texture);
    }
    fr_execute_fractal_state(FR_PHASE_CYCLE_START);
}

static void op_pref_win_cb(int, int component) {
    switch (component) {
        case AMBIENT_LEVEL: std::fill_n(rn_ambient_colour, 3, uint8_t(op_user_options.ambient_level)); break;
        case HI_RES_TEXTURE:
            op_user_options.surface_detail = hi_res_texture;
            op_set_surface_detail_texts();
            break;
        case SAVE:
            op_check_save(ut_save_file("user/user.sav", &op_user_options, sizeof op_user_options));
            break;
    }
}

void op_create_pref_window() {
    OPT_user_options& o = op_user_options;
    hi_res_texture = o.surface_detail == 1;
    op_lang_selected = 0;
    for (int i = 0; i < ln_pack_count; ++i)
        if (!strcmp(ln_pack_names[i], o.language)) op_lang_selected = i;

    wn_set_window(*op_pref_win, "USER PREFERENCES", {100, 150, 555, 535});
    WNT_pane& p = wn_add_components(*op_pref_win, 0, {20, 20, 500, 535}, WN_FRAMED, op_pref_win_cb);
    wn_add_button(p, SAVE, "SAVE", 250, 306, 100);

    wn_add_slider(p, AMBIENT_LEVEL, "Ambient Light Level", 30, 245, 178, &o.ambient_level, 0, 255, 1);
    wn_add_slider(p, 35, "Nebula Lighting", 30, 285, 178, &o.nebula_lighting, 0, 1, 0.05);
    wn_add_frame(p, 39, "LIGHTING", 33, 35);

    wn_add_spin(p, 50, "Min Vegetation Size", 250, 40, WN_AUTO, &o.min_vegetation_size, 7, 50, 1);
    wn_add_spin(p, 51, "Min Animal Size", 250, 76, WN_AUTO, &o.min_animal_size, 7, 50, 1);
    wn_add_spin(p, 52, "Vegetation Create", 250, 105, WN_AUTO, &o.vegetation_create, 600, 20'000, 10);
    wn_add_spin(p, 53, "Asteroid Create", 250, 141, WN_AUTO, &o.asteroid_create, 500, 20'000, 10);
    wn_add_spin(p, 54, "Fractal Texture Create", 250, 177, WN_AUTO, &o.fractal_texture_create, 5'000, 60'000,
                100);
    wn_add_check_box(p, 55, "Hi Altitude Detail   ", 250, 220, &o.high_altitude_detail);
    wn_add_check_box(p, HI_RES_TEXTURE, "Hi-Res Texture       ", 250, 240, &hi_res_texture);
    wn_add_check_box(p, 57, "Render Clouds        ", 250, 260, &o.render_clouds);
    wn_add_frame(p, 59, "FRACTAL CREATION", 50, 57);

    wn_add_check_box(p, 72, "Animated Adverts    ", 30, 50, &o.animated_adverts);
    wn_add_check_box(p, 78, "Passive Aliens      ", 30, 70, &o.passive_aliens);
    wn_add_check_box(p, 77, "Passive Pirates     ", 30, 90, &o.passive_pirates);
    wn_add_slider(p, 75, "Global Speed Multiplier", 30, 130, 170, &o.speed_multiplier, 0.5, 3, 0.1);
    wn_add_frame(p, 79, "GENERAL OPTIONS", 72, 76);

    wn_add_check_box(p, 100, "Arcade Mode         ", 30, 350, &o.arcade_mode);
    wn_add_slider(p, 101, "Height", 30, 390, 170, &o.arcade_height, 1, 100, 1);
    wn_add_slider(p, 102, "Distance", 30, 430, 170, &o.arcade_distance, 1, 100, 1);
    wn_add_frame(p, 109, "ARCADE MODE OPTIONS", 100, 108);
}
