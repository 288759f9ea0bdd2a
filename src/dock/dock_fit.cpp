// dock_fit.cpp: the weapon fitters, a shop that moves guns between the hold and the ship's mounts.
#include "base/utility.h"
#include "dock/dock_local.h"
#include "player/command_results.h"
#include "screens/weapon_view.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_value.h"

enum { FOCUS_SLIDER = 5, FOCUS_LABEL = 6 };                                   // controls of the list pane
enum { REMOVE = 1, REMOVE_AND_REPAIR = 2, HINT = 8, CHOICES = 9, FIT = 10 };  // controls of the action pane

static int selected_mount = -1;  // index in the ship's mounts, -1 for none
// Weapons in the hold that fit the selected mount. `value` is the weapon's number.
static WNT_row choices[HWGN_GUN_COUNT];
static int choice_count;
static int32_t inset_angle;  // how far the chosen weapon has turned in its small picture

// EC_GUNS are light cannons, EC_BEAMS are heavy cannons.
static int det_group(const SDSHWPT_weapon_pos& mount) {
    return mount.kind < SDSH_HEAVY_MOUNT ? EC_GUNS : EC_BEAMS;
}

static int find_chosen_weapon() {
    return choices[dc_fit_win->panes[DC_ACTION_PANE].components[CHOICES].selected].value;
}

// ---- the work

static void stow_weapon(SDSHWPT_weapon_pos& mount) {
    if (mount.weapon >= 0) dc_move_to_hold(det_group(mount), mount.weapon, 1);
    hwsh_take_off_weapon(hwsh_player().ship, mount);
}

static void repair_and_stow(HWSHT_ship& player, SDSHWPT_weapon_pos& mount) {
    hwsh_det_ship_cost(player, *dc_market);  // sets component_costs
    const int64_t cost = player.component_costs[mount.weapon_comp].repair_cost;
    if (!dc_can_afford(cost, scwn_error_texts[SC_CANNOT_AFFORD_REMOVAL])) return;
    hwsh_pay(player, -cost);
    stow_weapon(mount);
}

// If the mount still has a destroyed weapon, that weapon is lost.
static void fit_weapon(SDSHT_ship& ship, SDSHWPT_weapon_pos& mount, int weapon) {
    dc_move_to_hold(det_group(mount), weapon, -1);
    mount.weapon = int16_t(weapon);
    ship.comps[mount.weapon_comp].mesh = dcwp_find_weapon_model(det_group(mount), weapon);
    ship.comps[mount.weapon_comp].damage = 0;
    sdshwp_set_weapon_strengths(ship);
}

// ---- the lists

static void list_choices(const HWSHT_ship& player, const SDSHWPT_weapon_pos& mount) {
    if (mount.weapon_comp < 0)
        return;  // a ship with too many components has mounts that can't carry a weapon
    const int group = det_group(mount);
    // The weapons before `first_sold` are in no shop, so the player never has them.
    for (int i = EC_GROUP[group].first_sold; i < EC_GROUP[group].used; ++i) {
        const int size_class =
            group == EC_GUNS ? hwgn_gun_defs[i].size_class : hwgnbm_beam_defs[i].size_class;
        if (hwsh_find_goods(player, group)[i] <= 0 || size_class > sdsh_det_mount_class(mount.kind)) continue;
        WNT_row& row = choices[choice_count++];
        ut_copy_text(row.text, sizeof row.text, ec_find_good_name(group, i));
        row.value = i;
    }
}

static void create_actions(WNT_pane& pane, const HWSHT_ship& player, const SDSHWPT_weapon_pos& mount) {
    if (mount.weapon >= 0 && !hwshdm_is_destroyed(player.ship.comps[mount.weapon_comp])) {
        if (player.ship.comps[mount.weapon_comp].damage == 0)
            wn_add_push_button(pane, REMOVE, "Remove Weapon", 20, 10, WN_FIT_CAPTION);
        else
            wn_add_push_button(pane, REMOVE_AND_REPAIR, "Remove & Repair Weapon", 20, 10, WN_FIT_CAPTION);
        return;
    }
    // If the component that carries the mount is destroyed, a new weapon would be lost at the next hit on any
    // component of the ship.
    if (mount.hull_comp >= 0 && hwshdm_is_destroyed(player.ship.comps[mount.hull_comp])) {
        wn_add_label(pane, HINT, "Mount Destroyed : Repair it in the Workshop", 20, 10);
        return;
    }
    list_choices(player, mount);
    if (choice_count == 0) {
        wn_add_label(pane, HINT, "No Weapon Available", 20, 10);
        return;
    }
    wn_add_label(pane, HINT, "Select Weapon", 18, 2);
    wn_add_list(pane, CHOICES, 20, 20, 24, std::min(choice_count, 5), choices, choice_count, 0);
    wn_add_push_button(pane, FIT, "FIT WEAPON", 20, 98, WN_FIT_CAPTION);
}

static void create_mount_list(WNT_pane& list, HWSHT_ship& player) {
    constexpr int KIND_LENGTH = 18;  // characters for the kind of a mount, such as "Class 2 Turret"
    wn_clear_components(list);
    wn_add_label(list, FOCUS_LABEL, "Weapon Focus Range", 10, 20);
    // The distance ahead at which the shots of all fixed guns meet.
    wn_add_slider(list, FOCUS_SLIDER, "", 10, 40, 240, &player.aim_distance, 1'000, 10'000, 1);
    for (int mount = 0, row = 0; mount < SDSH_MAX_MOUNTS; ++mount) {
        if (!sdshwp_is_usable_mount(player.ship, mount)) continue;
        const int stored_in_button = mount;  // read by choose_mount when the player clicks the button
        dc_add_mount_row(list, row++, mount, KIND_LENGTH, stored_in_button, mount == selected_mount);
    }
}

void dc_create_fit_lists() {
    HWSHT_ship& player = hwsh_player();
    WNT_pane &list = dc_fit_win->panes[DC_LIST_PANE], &actions = dc_fit_win->panes[DC_ACTION_PANE];
    create_mount_list(list, player);
    wn_clear_components(actions);
    choice_count = 0;  // create_actions lists the choices again
    dc_fitters.marked = -1;
    if (selected_mount < 0) return;
    dc_fitters.marked = dc_det_mount_comp(player.ship.mounts[selected_mount]);
    create_actions(actions, player, player.ship.mounts[selected_mount]);
}

void dc_reset_fitters() {
    selected_mount = -1;
    dc_reset_ship_shop(dc_fitters);
    dc_create_fit_lists();
}

// ---- the window

static void choose_mount(int component) {
    if (dc_det_slot_row(component) < 0) return;  // the slider for the focus range
    const int mount = dc_fit_win->panes[DC_LIST_PANE].components[component].item;
    selected_mount = mount == selected_mount ? -1 : mount;
    dc_create_fit_lists();
}

static void use_action_button(int component) {
    HWSHT_ship& player = hwsh_player();
    if (selected_mount < 0) return;
    SDSHWPT_weapon_pos& mount = player.ship.mounts[selected_mount];
    switch (component) {
        case REMOVE: stow_weapon(mount); break;
        case REMOVE_AND_REPAIR: repair_and_stow(player, mount); break;
        case FIT: fit_weapon(player.ship, mount, find_chosen_weapon()); break;
        default: return;
    }
    dc_create_fit_lists();
    dc_create_work_list(DC_CLEAR_CHECK_MARKS);
    dcwp_create_gun_list();
    dcwp_create_beam_list();
    dc_update_cash_text();
}

static void dc_fit_win_cb(int pane, int component) {
    if (pane == DC_LIST_PANE) choose_mount(component);
    if (pane == DC_ACTION_PANE) use_action_button(component);
}

static void dc_fit_win_da_cb(WNT_pane&, int x, int y) {
    SDSHT_ship& ship = hwsh_player().ship;
    dc_draw_shop_ship(dc_fitters, x, y, ship);
    if (choice_count > 0)
        dcwp_draw_weapon_inset(x + 198, y + 280, det_group(ship.mounts[selected_mount]), find_chosen_weapon(),
                               inset_angle);
}

void dc_create_fit_win() {
    dc_set_ship_shop(dc_fitters, *dc_fit_win, "WEAPON FITTERS SHOP", 500, 462, dc_fit_win_cb,
                     dc_fit_win_da_cb);
    wn_add_components(*dc_fit_win, DC_ACTION_PANE, {330, 350, 400, 130}, WN_BARE, dc_fit_win_cb);
}
