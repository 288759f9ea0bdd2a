// skin_win.cpp: the window SPACECRAFT SKIN, where the player chooses a skin and sees the ship in it.
#include <algorithm>
#include <string>
#include <vector>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "options/options_local.h"
#include "player/options_user.h"
#include "screens/ship_view.h"
#include "ships/hw_ship_designs.h"

enum { SAVE_PANE = 1, SHIP_PANE, LIST_PANE, VIEW_PANE };
constexpr int SAVE = 0, SKIN_LIST = 0;

static std::vector<std::string> skins;  // paths of all skins
static std::vector<WNT_row> skin_rows;
static int current_skin;  // row of the ship's current skin
static DCT_ship_view op_skin_view;
static int32_t gear_angle;  // how far the landing gear is out now

// Selects the skin that the player's ship has, or else the first.
void opus_create_skin_list() {
    skins = hwsh_list_ship_textures();
    skin_rows.assign(skins.size(), {});
    const int count = int(skins.size());
    current_skin = 0;
    for (int i = 0; i < count; ++i) {
        const std::string& path = skins[size_t(i)];
        WNT_row& row = skin_rows[size_t(i)];
        ut_copy_text(row.text, sizeof row.text, path.c_str() + path.rfind('/') + 1);
        row.value = i;
        if (path == bm_textures[hwsh_player().ship.skin].path) current_skin = i;
    }
    wn_add_list(op_ship_win->panes[LIST_PANE], SKIN_LIST, 10, 20, 30, std::min(count, 9), skin_rows.data(),
                count, current_skin);
}

static void save() {
    OPT_user_options& o = op_user_options;
    if (!skins.empty()) ut_copy_text(o.ship_skin, sizeof o.ship_skin, skins[size_t(current_skin)].c_str());
    op_check_save(ut_save_file("user/user.sav", &o, sizeof o));
}

static void opus_ship_win_cb(int pane, int component) {
    WNT_pane& controls = op_ship_win->panes[pane];
    if (pane == SAVE_PANE) save();
    if (pane == VIEW_PANE) dc_use_view_control(controls, component, op_skin_view);
    if (pane == LIST_PANE && controls.components[SKIN_LIST].selected != current_skin) {
        current_skin = controls.components[SKIN_LIST].selected;
        opus_load_ship_skin(skins[size_t(current_skin)].c_str());
    }
}

static void opus_ship_win_da_cb(WNT_pane& pane, int x, int y) {
    dc_draw_ship_view(pane, x, y, hwsh_player().ship, op_skin_view, gear_angle);
}

void opus_create_ship_window() {
    op_skin_view = {};
    gear_angle = 0;
    WNT_win& win = *op_ship_win;
    wn_set_window(win, "SPACECRAFT SKIN", {100, 150, 775, 525});
    WNT_pane& buttons = wn_add_components(win, SAVE_PANE, {20, 215, 290, 40}, WN_BARE, opus_ship_win_cb);
    wn_add_button(buttons, SAVE, "SAVE", 17, 10, 100);
    wn_add_draw_area(win, SHIP_PANE, {340, 20, 400, 329}, WN_FRAMED, opus_ship_win_da_cb, nullptr);
    WNT_pane& list = wn_add_components(win, LIST_PANE, {340, 350, 400, 139}, WN_FRAMED, opus_ship_win_cb);
    wn_add_label(list, 1, "SHIP TEXTURES", 8, 8);
    WNT_pane& view = dc_create_ship_view_pane(win, VIEW_PANE, op_skin_view, DC_WITH_LANDING_GEAR, 20, 20,
                                              opus_ship_win_cb);
    view.max_height = 180;  // leaves room for the button SAVE below
}
