// dock_load.cpp: the missile loaders, a shop that moves missiles between the hold and the ship's racks.
#include "base/options.h"
#include "base/utility.h"
#include "dock/dock_local.h"
#include "screens/weapon_view.h"
#include "ui/language.h"

enum { REMOVE = 1, HINT = 8, CHOICES = 9, LOAD = 10 };  // controls of the action pane

static int selected_rack = -1;               // index in the ship's racks, -1 for none
static WNT_row choices[HWMS_MISSILE_COUNT];  // missiles in the hold that fit the selected rack
static int choice_count;
static int32_t inset_angle;  // how far the chosen missile has turned in its small picture

static WNT_component& find_choice_list() {
    return dc_load_win->panes[DC_ACTION_PANE].components[CHOICES];
}

static void stow_last_missile(HWSHT_missile_rack& rack) {
    if (!rack.loaded) return;
    int32_t& missile = rack.missiles[--rack.loaded];
    dc_move_to_hold(EC_MISSILES, missile, 1);
    missile = -1;
}

// ---- the lists

static void list_choices(const HWSHT_ship& player, const HWSHT_missile_rack& rack) {
    // The kind of a heavy mount is SDSH_HEAVY_MOUNT plus its size class. A missile with the class -1 fits no
    // rack.
    const int size_class = player.ship.mounts[rack.mount].kind - SDSH_HEAVY_MOUNT;
    for (int i = 0; i < HWMS_MISSILE_COUNT; ++i) {
        const HWMST_missile_def& missile = hwms_missile_defs[i];
        if (player.ordnance[i] <= 0 || missile.rack_class < 0 || missile.rack_class > size_class) continue;
        WNT_row& row = choices[choice_count++];
        ut_copy_text(row.text, sizeof row.text, missile.name);
        row.value = i;
    }
}

static void create_actions(WNT_pane& pane, const HWSHT_ship& player, const HWSHT_missile_rack& rack) {
    // Players click these buttons fast, once for each missile.
    if (rack.loaded > 0)
        wn_add_push_button(pane, REMOVE, "Remove Missile", 130, 93, WN_FIT_CAPTION).each_press_counts = 1;
    if (rack.loaded >= rack.capacity) return;
    list_choices(player, rack);
    if (choice_count == 0) {
        wn_add_label(pane, HINT, "No Missile Available", 20, 10);
        return;
    }
    wn_add_label(pane, HINT, "Select Missile", 18, 2);
    wn_add_list(pane, CHOICES, 20, 20, 20, std::min(choice_count, 5), choices, choice_count, 0);
    wn_add_push_button(pane, LOAD, "LOAD MISSILE", 20, 93, WN_FIT_CAPTION).each_press_counts = 1;
}

void dc_create_load_lists() {
    constexpr int KIND_LENGTH = 7;  // characters for the kind of a mount, such as "Class 2"
    const HWSHT_ship& player = hwsh_player();
    WNT_pane &list = dc_load_win->panes[DC_LIST_PANE], &actions = dc_load_win->panes[DC_ACTION_PANE];
    wn_clear_components(list);
    for (int rack = 0; rack < int(player.missile_rack_count); ++rack)
        dc_add_mount_row(list, rack, player.missile_racks[rack].mount, KIND_LENGTH, rack,
                         rack == selected_rack);

    wn_clear_components(actions);
    choice_count = 0;  // create_actions lists the choices again
    dc_loaders.marked = -1;
    if (selected_rack < 0) return;
    const HWSHT_missile_rack& rack = player.missile_racks[selected_rack];
    dc_loaders.marked = dc_det_mount_comp(player.ship.mounts[rack.mount]);
    create_actions(actions, player, rack);
}

void dc_reset_loaders() {
    selected_rack = -1;
    dc_reset_ship_shop(dc_loaders);
    dc_create_load_lists();
}

// ---- the window

static void choose_rack(int component) {
    const int rack = dc_det_slot_row(component);
    selected_rack = rack == selected_rack ? -1 : rack;
    dc_create_load_lists();
}

static void load_missile(HWSHT_missile_rack& rack) {
    const int missile = choices[find_choice_list().selected].value;
    dc_move_to_hold(EC_MISSILES, missile, -1);
    rack.missiles[rack.loaded++] = missile;
    dc_create_load_lists();
    if (choice_count == 0) return;
    // Choose another missile of the same type, if the hold has one.
    wn_set_list_selection(find_choice_list(), missile);
    wn_show_list_selection(find_choice_list());
}

static void use_action_button(int component) {
    if (selected_rack < 0 || (component != LOAD && component != REMOVE)) return;
    HWSHT_missile_rack& rack = hwsh_player().missile_racks[selected_rack];
    if (component == LOAD) {
        load_missile(rack);  // also builds this shop's lists again
    } else {
        stow_last_missile(rack);
        dc_create_load_lists();
    }
    dcwp_create_ord_list();  // the shop for missiles shows how many are in the hold
    dc_update_cash_text();   // also shows the free capacity of the hold
}

static void dc_load_win_cb(int pane, int component) {
    if (pane == DC_LIST_PANE) choose_rack(component);
    if (pane == DC_ACTION_PANE) use_action_button(component);
}

// Draws a box for each missile that the rack can hold, one above the other. x and y are the pane's position
// on the screen.
static void draw_rack(const HWSHT_missile_rack& rack, int x, int y) {
    constexpr int WIDTH = 200, HEIGHT = 25;  // size of a box in pixels
    constexpr int FIRST_TOP = 295;           // upper edge of the first box, from the top of the pane
    const auto det_top = [y](uint32_t box) { return y + FIRST_TOP - HEIGHT * int(box); };
    for (uint32_t i = 0; i < rack.capacity; ++i) {
        // Darkened, so that the text can be read in front of the picture of the ship.
        wnut_darken_area(x + 10, det_top(i), WIDTH, HEIGHT);
        rndd_draw_clipped_box(x + 10, det_top(i), WIDTH, HEIGHT, 0xffffff);
    }
    for (uint32_t i = 0; i < rack.loaded; ++i)
        dcwp_draw_missile_icon(x + 12, det_top(i) - 8, rack.missiles[i]);
    for (uint32_t i = 0; i < rack.loaded; ++i)
        rndd_draw_text(hwms_missile_defs[rack.missiles[i]].name, op_window_options.text, x + 80,
                       det_top(i) + 10);
    // The word "Breach" marks the first box: its missile is launched next.
    rndd_draw_text(ln_text("Breach"), op_window_options.text, x + 220, y + 305);
}

static void dc_load_win_da_cb(WNT_pane&, int x, int y) {
    HWSHT_ship& player = hwsh_player();
    dc_draw_shop_ship(dc_loaders, x, y, player.ship);
    if (choice_count > 0)
        dcwp_draw_weapon_inset(x + 198, y + 320, EC_MISSILES, choices[find_choice_list().selected].value,
                               inset_angle);
    if (selected_rack >= 0) draw_rack(player.missile_racks[selected_rack], x, y);
}

void dc_create_load_win() {
    dc_set_ship_shop(dc_loaders, *dc_load_win, "MISSILE MAGAZINE LOADERS SHOP", 500, 462, dc_load_win_cb,
                     dc_load_win_da_cb);
    wn_add_components(*dc_load_win, DC_ACTION_PANE, {330, 350, 400, 130}, WN_BARE, dc_load_win_cb);
}
