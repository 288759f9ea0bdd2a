#include "scenes/dock.h"

#include <algorithm>
#include <span>

#include "device/picture/bmp_list.h"
#include "dock/dock.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "render/advert.h"
#include "render/hw_ship_mirror_text.h"
#include "scenes/controls.h"
#include "scenes/game.h"
#include "ships/hw_ship_dock.h"
#include "ui/help.h"

bool scene_enter_dock(int star, int body, int city) {
    if (star != sl_cur_star_id) sl_jump_to_solar_system(star, SL_VISIT, 0);
    // Body 0 is the sun.
    if (body < 1 || body >= pl_planet_count || city >= pl_planets[body].city_count) return false;
    HWSHT_ship& player = hwsh_player();
    hwshdk_release_bay(player);
    if (city < 0) return hwshdk_dock_player(pl_planets[body].station_slot) == SC_SUCCESS;
    player.mode = HWSH_LANDED_AT_CITY;
    player.land_planet = body;
    player.land_settlement = city;
    sc_screen_mode = SC_LANDED_AT_CITY;
    hwsh_enter_dock();  // opens the dock's screen
    return true;
}

bool scene_enter_earth_dock() {
    constexpr int EARTH = 3;
    return scene_enter_dock(gl_sol_index, EARTH);
}

WNT_win* scene_open_dock_window(const std::string& name) {
    const struct {
        const char* name;
        WNT_win* win;
    } windows[] = {{"menu", dc_main_win},        {"stock", dc_stock_win},     {"equipment", dc_eqp_win},
                   {"ordnance", dc_ord_win},     {"light", dc_gun_win},       {"heavy", dc_beam_win},
                   {"yard", dc_yard_win},        {"workshop", dc_work_win},   {"fitters", dc_fit_win},
                   {"loaders", dc_load_win},     {"police", dc_pol_miss_win}, {"navy", dc_navy_miss_win},
                   {"contracts", dc_mission_win}};
    for (const auto& window : windows) {
        if (name != window.name) continue;
        if (!window.win->menu_bar) wn_show_window(*window.win);  // the menu bar is always open
        return window.win;
    }
    return nullptr;
}

bool scene_open_help_topic(const std::string& title, int row) {
    hl_help_shown = 1;
    const WNT_component& topics = hl_help_win->panes[HL_TOPICS_PANE].components[0];
    for (int i = 0; i < topics.row_count; ++i)
        if (title == topics.rows[i].text)
            return scene_set_control(*hl_help_win, HL_TOPICS_PANE, 0, i) &&
                   scene_set_control(*hl_help_win, HL_LIST_PANE, 0, row);
    return false;
}

bool scene_order_goods(int item, int32_t change) {
    constexpr int LIST = 1;  // pane with the goods
    WNT_win* const shops[EC_GROUPS] = {dc_stock_win, dc_gun_win, dc_beam_win, dc_ord_win, dc_eqp_win};
    // Each shop sells one group of items. The groups follow each other in the market's list of items.
    int group = EC_GROUPS - 1;
    while (group > 0 && item < EC_GROUP[group].first) --group;
    const WNT_pane& pane = shops[group]->panes[LIST];
    for (int slot = 0; slot < WN_MAX_COMPONENTS; ++slot) {
        const WNT_component& spin = pane.components[slot];
        if (spin.kind != WN_SPIN || spin.item != item - EC_GROUP[group].first) continue;
        wn_set_value(spin.value, wn_get_value(spin.value) + change);
        pane.callback(LIST, slot);
        return true;
    }
    return false;
}

void scene_damage_ship(HWSHT_ship& ship, int percent) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship))
        if (comp.type < SDSH_FLAME && comp.damage != SDSH_REMOVED)
            comp.damage = uint32_t(uint64_t(comp.damage_limit) * uint32_t(percent) / 100);
}

void scene_show_advert() {
    hwshmt_draw_flat(bm_textures[BM_ADVERT_SLOT].texture, {0, 0, d3d_screen_width, d3d_screen_height});
}
