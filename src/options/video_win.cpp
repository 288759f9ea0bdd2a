// video_win.cpp: the window VIDEO OPTIONS, and the change of the display mode.
#include <cstdio>
#include <vector>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/init_screen.h"
#include "options/options_local.h"
#include "player/spawn.h"
#include "player/steering.h"
#include "render/advert.h"
#include "screens/screen_win.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/fractal.h"

enum { MODE_LIST = 60, MODE_NAME = 62, SAVE = 98, APPLY = 99 };

static std::vector<D3DT_mode> modes;
static std::vector<WNT_row> mode_rows;

// Textures, models and shaders survive the change of the display mode.
void op_change_video_mode() {
    UT_TRACE("Changing Video Mode");
    fr_release_vb();  // vertex buffers of the loaded surface
    fr_release_ib();  // and its index buffers
    UT_TRACE("Initialising Screen");
    in_screen_init({op_video_options.width, op_video_options.height, op_video_options.bits}, in_windowed);
    scwn_lay_out_windows();
    UT_TRACE("Creating Textures");
    rndd_clip_to_screen();
    ad_reset_ship_advert();  // the picture of the ship on the screens of stations is made again
    fr_restore_buffers();    // creates the buffers of the loaded surface again
    sp_create_stars();       // not stars: specks of dust around the ship, which show its speed
    ct_centre_steering();    // moves the mouse pointer to the middle of the new picture
}

static void apply(const D3DT_mode& mode) {
    wn_prepare_status();
    wn_draw_status("INITIALISING : Screen Dimensions", 1, WN_STATUS_BOTTOM);
    if (fr_fractal_state != FR_PHASE_CYCLE_START) fr_complete_fractal_state();
    op_video_options.width = mode.width;
    op_video_options.height = mode.height;
    op_video_options.bits = mode.bits;
    op_change_video_mode();
}

static void op_video_win_cb(int, int component) {
    WNT_component* controls = op_video_win->panes[0].components;
    const int selected = controls[MODE_LIST].selected;  // -1: the current mode isn't in the list
    if (selected >= 0) wn_set_caption(controls[MODE_NAME], mode_rows[size_t(selected)].text);
    if (component == SAVE)
        op_check_save(ut_save_file("user/video.sav", &op_video_options, sizeof op_video_options));
    // `apply` updates op_mode_index. So if `selected` is -1, op_mode_index is -1, too.
    if (component == APPLY && selected != op_mode_index) apply(modes[size_t(selected)]);
}

// Returns a row like "1024 x 768  x 32": width, height and bits of a pixel. Nothing reads the row's value.
static WNT_row det_mode_row(const D3DT_mode& mode) {
    WNT_row row = {"", mode.width << 16 | mode.height << 6 | mode.bits};
    snprintf(row.text, sizeof row.text, "%-4d x %-4d x %-2d", mode.width, mode.height, mode.bits);
    return row;
}

void op_create_video_window() {
    modes = d3d_list_modes();
    mode_rows.clear();
    for (const D3DT_mode& mode : modes) mode_rows.push_back(det_mode_row(mode));
    const int count = int(modes.size());

    WNT_win& win = *op_video_win;
    wn_set_window(win, "VIDEO OPTIONS", {20, 20, 460, 500}, WN_LEAST_SIZE);
    wn_add_text(win, 1, {20, 20, 390, 200}, WN_FRAMED, in_video_description);
    WNT_pane& p = wn_add_components(win, 0, {20, 250, 390, 290}, WN_FRAMED, op_video_win_cb);
    wn_add_label(p, 30, "Use W Buffer", 20, 160);
    wn_add_check_box(p, 31, "", 180, 160, &op_video_options.w_buffer);
    wn_add_list(p, MODE_LIST, 150, 18, 30, std::min(count, 8), mode_rows.data(), count, op_mode_index);
    wn_add_label(p, 61, "Resolution", 20, 18);
    wn_add_label(p, MODE_NAME, det_mode_row({d3d_screen_width, d3d_screen_height, d3d_pixel_depth}).text, 20,
                 44);
    wn_add_button(p, SAVE, "SAVE", 27, 94, 100);
    wn_add_button(p, APPLY, "APPLY", 27, 74, 100);
}
