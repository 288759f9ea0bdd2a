// dock_ship_shop.cpp: what the shipyard, the workshop, the weapon fitters and the missile loaders have in
// common.
#include <cstdio>

#include "base/options.h"
#include "dock/dock_local.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ui/language.h"

DCT_ship_shop dc_yard, dc_workshop, dc_fitters, dc_loaders;

// ---- the window

// A callback isn't told in which window the player has used a control. So this template makes a callback for
// each shop.
template <DCT_ship_shop& shop>
static void use_view_control(int pane, int component) {
    dc_use_view_control(shop.win->panes[pane], component, shop.view);
}

static WNT_callback find_view_callback(const DCT_ship_shop& shop) {
    if (&shop == &dc_yard) return use_view_control<dc_yard>;
    if (&shop == &dc_workshop) return use_view_control<dc_workshop>;
    return &shop == &dc_fitters ? use_view_control<dc_fitters> : use_view_control<dc_loaders>;
}

void dc_set_ship_shop(DCT_ship_shop& shop, WNT_win& win, const char* caption, int height, int ship_height,
                      WNT_callback callback, WNT_draw draw) {
    shop = {&win, {}, 0, -1};
    wn_set_window(win, caption, {DC_SHOP_X, DC_SHOP_Y, 750, height});
    wn_add_components(win, DC_LIST_PANE, {20, 20, 290, 270}, WN_FRAMED, callback);
    wn_add_draw_area(win, DC_SHIP_PANE, {330, 20, 400, ship_height}, WN_FRAMED, draw, nullptr);
    dc_create_ship_view_pane(win, DC_VIEW_PANE, shop.view, DC_WITH_LANDING_GEAR, 20, 300,
                             find_view_callback(shop));
}

void dc_reset_ship_shop(DCT_ship_shop& shop, const DCT_ship_view& view) {
    shop = {shop.win, view, 0, -1};
    WNT_pane& list = shop.win->panes[DC_LIST_PANE];
    list.scroll_x = list.scroll_y = 0;
    dc_select_ship_view(shop.win->panes[DC_VIEW_PANE], view.kind);
}

void dc_draw_shop_ship(DCT_ship_shop& shop, int x, int y, SDSHT_ship& ship) {
    dc_draw_ship_view(shop.win->panes[DC_SHIP_PANE], x, y, ship, shop.view, shop.gear_angle, shop.marked);
}

// ---- mounts

int dc_det_mount_comp(const SDSHWPT_weapon_pos& mount) {
    return mount.weapon_comp >= 0 ? mount.weapon_comp : mount.hull_comp;
}

void dc_add_mount_row(WNT_pane& pane, int row, int mount, int kind_length, int item, bool chosen) {
    const SDSHT_ship& ship = hwsh_player().ship;
    const SDSHWPT_weapon_pos& place = ship.mounts[mount];
    const SDSHT_ship_comp& component = ship.comps[dc_det_mount_comp(place)];
    char caption[WN_CAPTION];
    // For example "Light Canno -> Class 2 Turret"
    snprintf(caption, sizeof caption, "%-11.11s -> %-*.*s", ln_text(sdsh_find_comp_type_name(component.type)),
             kind_length, kind_length, ln_text(sdsh_find_mount_kind_name(place.kind)));
    WNT_component& button = wn_add_button(pane, dc_det_row_slot(row), caption, 10, 70 + 20 * row, 240);
    button.item = item;
    button.lit = chosen;
}

// ---- money

void dc_draw_bill(int x, int y, int columns, std::initializer_list<DCT_bill_line> lines) {
    for (const DCT_bill_line& line : lines) {
        char text[100];
        snprintf(text, sizeof text, "%-*s : £%lld", columns, ln_text(line.english), (long long)line.pounds);
        rndd_draw_text(text, op_window_options.text, x + 10, y + 340 + line.row * wn_char_height);
    }
}

bool dc_can_afford(int64_t pounds, const char* refusal) {
    if (hwsh_player().cash > pounds) return true;
    dc_show_error(refusal);
    return false;
}
