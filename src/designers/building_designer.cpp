#include "designers/building_designer.h"

#include "base/utility.h"
#include "designers/designers.h"
#include "render/projection.h"
#include "render/render.h"
#include "structures/buildings/render_building.h"

int32_t sdbd_design_type;
DCT_ship_view sdbd_view;
WNT_win* sdbd_windows[1];

enum { CHOICE, VIEW };  // panes: the list of building types, and the view buttons

// clang-format off
static const DCT_view_angles VIEW_ANGLES = {
    // x, y, z
    { 70'000, DC_KEEP,       0},  // rotate
    {DC_KEEP, DC_KEEP, DC_KEEP},  // 3D
    {      0,       0,       0},  // top
    {      0, 180'000,       0},  // bottom
    { 90'000, 270'000,       0},  // side
    { 90'000, 180'000,       0},  // front
    { 90'000,       0,       0},  // rear
};
// clang-format on

static void sdbd_main_win_cb(int pane, int component) {
    if (pane == VIEW) dc_use_view_control(sdbd_windows[0]->panes[VIEW], component, sdbd_view, VIEW_ANGLES);
}

void sdbd_create_main_win() {
    sdbd_design_type = 0;
    sdbd_view = {.x_angle = 70'000};  // thousandths of a degree: the building is seen from above

    WNT_win& win = *(sdbd_windows[0] = wn_new_window("sdbd_main_win"));
    wn_set_window(win, "MAIN", {20, 20, 350, 350}, WN_LEAST_SIZE);
    WNT_pane& p = wn_add_components(win, CHOICE, {20, 20, 290, 100}, WN_FRAMED, sdbd_main_win_cb);
    // in_designer_restricted is 1 from start-up on. So the slider always ends at SDBD_GROUND_DISK, and the
    // types after it, most of them parts of alien buildings, are left out.
    wn_add_slider(p, 0, "BUILDING TYPE", 10, 20, 200, &sdbd_design_type, 0,
                  in_designer_restricted ? SDBD_GROUND_DISK : SDBD_TYPES - 1, 1);
    dc_create_ship_view_pane(win, VIEW, sdbd_view, DC_WITHOUT_LANDING_GEAR, 20, 150, sdbd_main_win_cb);
    wn_link_windows(sdbd_windows, 1);
}

void sdbd_draw_design_win() {
    UT_TRACE("Start Drawing Options");
    ds_draw_window_table(sdbd_windows);
}

bool sdbd_win_get_user_input() {
    return wn_table_get_user_input(sdbd_windows, 1);
}

void sdbd_draw_building() {
    const SDBDT_building& building = sdbd_build_db[sdbd_design_type];
    rn_lights_on = 1;  // windows and lamps glow, as at night
    ds_start_scene();
    dc_turn_view(sdbd_view);  // only if the player has chosen "rotate"
    const int32_t x = sdbd_view.x_angle, y = sdbd_view.y_angle, z = sdbd_view.z_angle;
    const SDT_comp_bounds& box = building.whole.bounds;
    const MTT_vector position = ds_place_model(mt_scale_vector(box.low + box.high, 0.5),
                                               mt_det_distance(box.low, box.high) / 2, x, y, z);
    rnbd_render_building(building, position, RN_FINEST, x, y, z);
    ds_draw_radius(building.whole.radius);
}
