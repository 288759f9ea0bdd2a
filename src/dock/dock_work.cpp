// dock_work.cpp: the workshop, which repairs the player's ship: all of it, or the components that the player
// checks.
#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "dock/dock_local.h"
#include "shipgen/ship_design.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_value.h"
#include "ui/language.h"
#include "ui/text_wrap.h"
#include "ui/win_build.h"

enum { FIX_SELECTED, FIX_ALL };  // buttons of the action pane

namespace {
struct Row {
    int comp;      // component of the player's ship
    bool checked;  // the player wants this component repaired
};
}  // namespace
static Row rows[SDSH_MAX_COMPS];
static int row_count;
static_assert(dc_det_row_slot(SDSH_MAX_COMPS) <= WN_MAX_COMPONENTS);

// ---- repairs. Call hwsh_det_ship_cost first: it computes component_costs and cost_totals.

static int64_t det_cost_of_marked(const HWSHT_ship& player) {
    int64_t pounds = 0;
    for (const Row& row : std::span(rows, size_t(row_count)))
        if (row.checked) pounds += player.component_costs[row.comp].repair_cost;
    return pounds;
}

// True for the component of a weapon that was shot off: there is nothing left to repair.
static bool is_lost_weapon(const SDSHT_ship& ship, int comp) {
    for (const SDSHWPT_weapon_pos& mount : ship.mounts)
        if (mount.weapon_comp == comp) return mount.weapon < 0;
    return false;
}

// `waiting` has the names of components that are still broken, because they are attached to a destroyed
// component.
static void report_what_stays_broken(const std::vector<std::string>& waiting, bool weapon_lost) {
    constexpr size_t COLUMNS = 44;  // characters that fit into a line of the error window
    std::string text;
    for (const std::string& name : waiting) text += (text.empty() ? ln_text("Still broken: ") : ", ") + name;
    if (!waiting.empty()) text += std::string("\n") + ln_text("They hang on lost parts: tick those, too.");
    if (weapon_lost) {
        if (!waiting.empty()) text += "\n\n";
        text += ln_text("Weapons that were shot off are still missing. Buy new ones and have them fitted.");
    }
    if (!text.empty()) wn_show_error(*dc_error_win, wn_wrap_long_lines(text, COLUMNS).c_str());
}

// If a component is attached to a destroyed component, the destroyed component must be repaired first. The
// caller has made sure that the player can pay for all marked components.
static void dc_fix_selected(HWSHT_ship& player) {
    // Components are attached to each other in chains, such as engine, cowling and wing. No chain is longer
    // than this. Each pass over the rows can repair the next component of every chain.
    constexpr int LONGEST_CHAIN = 5;
    bool weapon_lost = false;
    for (int pass = 0; pass < LONGEST_CHAIN; ++pass)
        for (Row& row : std::span(rows, size_t(row_count))) {
            if (!row.checked || hwshdm_det_parent_destroyed(player, row.comp)) continue;
            row.checked = false;
            if (is_lost_weapon(player.ship, row.comp)) {
                weapon_lost = true;
                continue;
            }
            hwsh_pay(player, -int64_t(player.component_costs[row.comp].repair_cost));
            player.ship.comps[row.comp].damage = 0;
        }
    hwshdm_assess_repairs(player);  // finds out what the repaired ship can do

    std::vector<std::string> waiting;
    for (const Row& row : std::span(rows, size_t(row_count))) {
        const std::string name = ln_text(sdsh_find_comp_type_name(player.ship.comps[row.comp].type));
        if (row.checked && !std::ranges::count(waiting, name)) waiting.push_back(name);
    }
    report_what_stays_broken(waiting, weapon_lost);
}

static void dc_fix_all(HWSHT_ship& ship) {
    hwsh_pay(ship, -int64_t(ship.cost_totals.repair_cost));
    hwshdm_repair_ship(ship);
    report_what_stays_broken({}, std::any_of(rows, rows + row_count, [&ship](const Row& row) {
                                 return is_lost_weapon(ship.ship, row.comp);
                             }));
}

// ---- the window

static void choose_row(int component) {
    const int chosen = dc_det_slot_row(component);
    if (chosen < 0) return;
    dc_workshop.marked = dc_workshop.marked == rows[chosen].comp ? -1 : rows[chosen].comp;
    for (int i = 0; i < row_count; ++i)
        dc_work_win->panes[DC_LIST_PANE].components[dc_det_row_slot(i)].lit =
            rows[i].comp == dc_workshop.marked;
}

static void add_row(WNT_pane& pane, HWSHT_ship& player, int row) {
    constexpr uint32_t TEAL = 0xa48e;
    const int slot = dc_det_row_slot(row), y = 40 + 20 * row, index = rows[row].comp;
    SDSHT_ship_comp& comp = player.ship.comps[index];
    wn_add_button(pane, slot, sdsh_find_comp_type_name(comp.type), 10, y, 120).item = index;
    WNT_component& bar = wn_add_bar(pane, slot + 1, "", 140, y, 60, &comp.damage, comp.damage_limit);
    bar.colour = TEAL;
    bar.callback = pane.callback;  // only bars with a callback of their own can be clicked
    char cost[16];
    snprintf(cost, sizeof cost, "£%-5u", player.component_costs[index].repair_cost);
    // box_last: the check box stands behind its text, which is the cost.
    wn_add_check_box(pane, slot + 2, cost, 210, y, &rows[row].checked).box_last = 1;
}

// Returns false for the flames of engines, which count as components, and for weapons that were taken off.
static bool can_be_repaired(const SDSHT_ship_comp& comp) {
    return comp.type < SDSH_FLAME && !(sdsh_is_weapon(comp.type) && comp.damage == SDSH_REMOVED);
}

void dc_create_work_list(DCT_check_marks marks) {
    HWSHT_ship& player = hwsh_player();
    WNT_pane& pane = dc_work_win->panes[DC_LIST_PANE];
    hwsh_det_ship_cost(player, *dc_market);
    wn_clear_components(pane);
    dc_workshop.marked = -1;
    row_count = 0;
    for (int i = 0; i < int(player.ship.comp_count); ++i) {
        if (!can_be_repaired(player.ship.comps[i])) continue;
        if (marks == DC_CLEAR_CHECK_MARKS) rows[row_count] = {i, false};
        add_row(pane, player, row_count++);
    }
    // The headings are the controls 5 to 7. The controls from 10 on belong to the rows.
    wn_add_label(pane, 5, "COMPONENT", 7, 20);
    wn_add_label(pane, 6, "DAMAGE", 137, 20);
    wn_add_label(pane, 7, "COST   FIX", 202, 20);
}

static void fix(int button) {
    HWSHT_ship& player = hwsh_player();
    hwsh_det_ship_cost(player, *dc_market);
    if (button == FIX_SELECTED) {
        if (!dc_can_afford(det_cost_of_marked(player), "Cannot afford Repair Selected Components")) return;
        dc_fix_selected(player);
        dc_create_work_list(DC_KEEP_CHECK_MARKS);
    } else {
        if (!dc_can_afford(player.cost_totals.repair_cost, "Cannot afford Repair Entire Ship")) return;
        dc_fix_all(player);
        dc_create_work_list(DC_CLEAR_CHECK_MARKS);
    }
    dc_create_fit_lists();  // weapon fitters must not offer "Remove & Repair Weapon" for a repaired weapon
    dc_update_cash_text();
}

static void dc_work_win_cb(int pane, int component) {
    if (pane == DC_LIST_PANE) choose_row(component);
    if (pane == DC_ACTION_PANE) fix(component);
}

static void dc_work_win_da_cb(WNT_pane&, int x, int y) {
    HWSHT_ship& player = hwsh_player();
    dc_draw_shop_ship(dc_workshop, x, y, player.ship);
    // Compute the costs again in each frame: saving a game replaces them by costs at the prices of another
    // market.
    hwsh_det_ship_cost(player, *dc_market);
    constexpr int TEXT_COLUMNS = 20;
    dc_draw_bill(x, y, TEXT_COLUMNS,
                 {{0, "Fix All", player.cost_totals.repair_cost},
                  {1, "Fix Selected", det_cost_of_marked(player)},
                  {3, "Cash", player.cash}});
}

void dc_create_work_win() {
    dc_set_ship_shop(dc_workshop, *dc_work_win, "WORKSHOP", 540, 432, dc_work_win_cb, dc_work_win_da_cb);
    WNT_pane& pane =
        wn_add_components(*dc_work_win, DC_ACTION_PANE, {330, 442, 400, 50}, WN_BARE, dc_work_win_cb);
    wn_add_push_button(pane, FIX_SELECTED, "     FIX SELECTED      ", 0, 23, WN_FIT_CAPTION);
    wn_add_push_button(pane, FIX_ALL, "       FIX ALL         ", 190, 23, WN_FIT_CAPTION);
}
