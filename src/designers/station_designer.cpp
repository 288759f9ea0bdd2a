#include "designers/station_designer.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <optional>
#include <string>

#include "base/system.h"
#include "base/utility.h"
#include "designers/designers.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "galaxy/star_system.h"
#include "render/projection.h"
#include "render/render_station.h"
#include "structures/station/station_design.h"

HWSTT_station sdst_design_station;
int32_t sdst_design_type;
DCT_ship_view sdst_view;
WNT_win* sdst_windows[1];

enum { CHOICE, VIEW };                         // panes: choice of type and skin, and the view buttons
enum { TYPE = 0, TEXTURES = 10, APPLY = 20 };  // slots of the controls in the pane CHOICE

// clang-format off
static const DCT_view_angles VIEW_ANGLES = {
    // x, y, z
    { 30'000, DC_KEEP,       0},  // rotate
    {DC_KEEP, DC_KEEP, DC_KEEP},  // 3D
    { 90'000, 180'000,       0},  // top
    { 90'000,       0,       0},  // bottom
    {      0,  90'000,       0},  // side
    {      0, 180'000,       0},  // front
    {      0,       0,       0},  // rear
};
// clang-format on

// ---- the skin of the station

static WNT_row sdst_texture_rows[SDST_MAX_TEXTURES];
// Hipparcos number of the star system in which the designer was last opened
static std::optional<int32_t> skin_system;

static void list_textures() {
    sdst_list_station_textures();  // the player may have put new files into the folder of the skins
    int selected = 0;
    for (int i = 0; i < sdst_texture_count; ++i) {
        snprintf(sdst_texture_rows[i].text, sizeof sdst_texture_rows[i].text, "%-29.29s",
                 sdst_texture_names[i]);
        if (!strcmp(sdst_texture_names[i], bm_textures[BM_DESIGNER_STATION_SLOT].path)) selected = i;
    }
    constexpr int X = 10, Y = 50, WIDTH = 30;  // the width is in characters
    const int visible_rows = std::min(sdst_texture_count, 10);
    WNT_component& list = wn_add_list(sdst_windows[0]->panes[CHOICE], TEXTURES, X, Y, WIDTH, visible_rows,
                                      sdst_texture_rows, sdst_texture_count, selected);
    wn_set_caption(list, "   ");  // the list has no title
}

static int load_skin(const std::string& path) {
    int result = 1;
    if (sy_file_exists(path.c_str()))
        result = sdst_load_station_texture(path.c_str(), BM_DESIGNER_STATION_SLOT);
    else
        UT_ERROR("Unable to open File %s", path.c_str());
    list_textures();  // selects the new skin
    return result;
}

// ---- the window

static void sdst_main_win_cb(int pane, int component) {
    WNT_pane& p = sdst_windows[0]->panes[pane];
    if (pane == VIEW)
        dc_use_view_control(p, component, sdst_view, VIEW_ANGLES);
    else if (component == APPLY)
        sdst_create_design_station(sdst_design_station, sdst_design_type);
    else if (component == TEXTURES && sdst_texture_count > 0)
        ds_check_result(load_skin(sdst_texture_names[p.components[TEXTURES].selected]));
}

void sdst_create_main_win() {
    sdst_design_type = 0;
    sdst_view = {};
    skin_system.reset();  // so that opening the designer loads the skin of the current system's stations
    // The skin of the designer's station has a texture slot of its own. Its textures are created with the
    // same options as the skin of real stations.
    bm_textures[BM_DESIGNER_STATION_SLOT].flags = bm_textures[BM_STATION_SKIN_SLOT].flags;

    WNT_win& win = *(sdst_windows[0] = wn_new_window("sdst_main_win"));
    wn_set_window(win, "MAIN", {20, 20, 380, 450}, WN_LEAST_SIZE);
    WNT_pane& p = wn_add_components(win, CHOICE, {20, 20, 320, 200}, WN_FRAMED, sdst_main_win_cb);
    // in_designer_restricted is 1 from start-up on. So the slider always ends at SDST_EARTHWORK, and the two
    // alien types after it are left out.
    wn_add_slider(p, TYPE, "STATION TYPE", 10, 20, 200, &sdst_design_type, 0,
                  in_designer_restricted ? SDST_EARTHWORK : SDST_TYPES - 1, 1);
    list_textures();
    wn_add_button(p, APPLY, "APPLY", 250, 50, 60);
    dc_create_ship_view_pane(win, VIEW, sdst_view, DC_WITHOUT_LANDING_GEAR, 20, 250, sdst_main_win_cb);
    wn_link_windows(sdst_windows, 1);
}

void sdst_draw_design_win() {
    UT_TRACE("Start Drawing Options");
    ds_draw_window_table(sdst_windows);
}

bool sdst_win_get_user_input() {
    return wn_table_get_user_input(sdst_windows, 1);
}

// ---- the station

void sdst_enter_designer() {
    if (skin_system != sl_cur_hip_id) load_skin(bm_textures[BM_STATION_SKIN_SLOT].path);
    skin_system = sl_cur_hip_id;
    sdst_create_design_station(sdst_design_station, sdst_design_type);
}

// How far the station turns in each frame, in thousandths of a degree. Other models turn ten times as fast,
// but a station is huge.
constexpr int32_t TURN_STEP = 300;

void sd_draw_station() {
    ds_start_scene();
    DCT_ship_view& view = sdst_view;
    if (view.kind == DC_VIEW_ROTATE) view.y_angle = (view.y_angle + TURN_STEP) % MT_TURN;
    // In spite of its name, this number only varies the length of flames in the ship designer.
    sdst_view_y_angle = uint16_t(sdst_view_y_angle + TURN_STEP);
    hwst_rotate_station(sdst_design_station);  // turns the station's rings
    const float radius = sdst_design_station.radius;
    const int32_t x = view.x_angle, y = view.y_angle, z = view.z_angle;
    constexpr float SCALE = 1;
    rnst_render_station(sdst_design_station, ds_place_model({}, radius, x, y, z), RN_FINEST, SCALE, x, y, z);
    ds_draw_radius(radius);
}
