// weapons_win.cpp: the window WEAPON MANAGEMENT. It has pages for the missiles in a magazine (a missile
// rack), for the cannons that may fire, and for the targets of the turrets.
#include <cstdio>

#include "player/target.h"
#include "player/weapon_settings.h"
#include "screens/flight/flight_local.h"
#include "screens/magazine_view.h"
#include "screens/readings.h"
#include "screens/screen_win.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "weapons/guns/guns.h"
#include "weapons/guns/turrets.h"

// The page ORDNANCE has two panes: in CHOICE_PANE the player selects a magazine, and MAGAZINE_PANE shows the
// missiles in the selected magazine.
enum { TABS_PANE, TURRETS_PANE, MAGAZINE_PANE, CHOICE_PANE, CANNONS_PANE };
constexpr int FIRST_TAB = 10;  // slot of the button that opens the first page
enum {                         // slots of the other controls in their panes
    MAGAZINE_CHOICE = 20,
    NEVER_POLICE = 21,
    NEVER_NAVY = 22,
    TURRET_MODE = 60,
    FIRST_CANNON_BOX = 60,
    // A button for each turret, and beside it the registration of the ship at which the turret aims.
    FIRST_TURRET = 100,
    FIRST_TURRET_TARGET = FIRST_TURRET + SDSH_MAX_MOUNTS,
};

int32_t scwn_weapons_page, scwn_selected_magazine;

// ---- ordnance

static void scwn_magazine_da_cb(WNT_pane& pane, int x, int y) {
    constexpr SCT_magazine_look LOOK = {
        .row_height = 15, .width = 150, .model_size = 36, .label = {"Breach"}};
    const HWSHT_ship& player = hwsh_player();
    if (uint32_t(scwn_selected_magazine) < player.missile_rack_count)
        sc_draw_magazine(player.missile_racks[scwn_selected_magazine], LOOK, x + 10, y, y + pane.height);
}

static void scwn_ordnance_page(WNT_pane& pane) {
    static WNT_row rows[HWSH_MAX_RACKS];
    const int count = int(hwsh_player().missile_rack_count);
    if (scwn_selected_magazine >= count) scwn_selected_magazine = 0;
    for (int i = 0; i < count; ++i) {
        snprintf(rows[i].text, sizeof rows[i].text, ln_text("Magazine %d"), i + 1);
        rows[i].value = i;
    }
    // The drop-down list is only built again if it must change: otherwise it would close while the player
    // uses it.
    const WNT_component& choice = pane.components[MAGAZINE_CHOICE];
    if (choice.kind != WN_CHOICE || choice.row_count != count)
        wn_add_choice(pane, MAGAZINE_CHOICE, "Magazine", 0, 2, rows, count, &scwn_selected_magazine);
}

// ---- turrets

constexpr int16_t AIMS_AT_SHIP = 0, AIMS_AT_NOTHING = -1;  // values of ship.turret_targets[i].kind

// Rows of the drop-down list "Turrets". Their values are SCWN_TURRETS_DISABLED and so on.
static WNT_row turret_modes[4];

static void name_turret_modes() {
    constexpr const char* NAMES[] = {"Turrets DISABLED", "Defensive Targetting", "Selected Targetting",
                                     "Independent Targetting"};
    for (int32_t mode = SCWN_TURRETS_DISABLED; mode <= SCWN_TURRETS_INDEPENDENT; ++mode) {
        snprintf(turret_modes[mode].text, sizeof turret_modes[mode].text, "%s", ln_text(NAMES[mode]));
        turret_modes[mode].value = mode;
    }
}

// Returns a format string. `position` is the turret's position on the ship: x to the right, y down.
static const char* det_turret_caption(const MTT_vector& position) {
    if (position.x != 0) return position.x > 0 ? "Class %d Right" : "Class %d Left";
    return position.y >= 0 ? "Class %d Lower" : "Class %d Upper";
}

static void scwn_turret_page(WNT_pane& pane) {
    const HWSHT_ship& player = hwsh_player();
    name_turret_modes();  // the player may have changed the language
    for (int i = FIRST_TURRET; i < FIRST_TURRET_TARGET + SDSH_MAX_MOUNTS; ++i)
        pane.components[i].kind = WN_FREE;  // removes the buttons and labels of the previous call
    constexpr int FIRST_Y = 80, STEP = 20;  // the buttons begin below the check boxes
    int row = 0;
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        const SDSHWPT_weapon_pos& mount = player.ship.mounts[i];
        if (!hwgn_is_turret(mount) || mount.weapon == -1) continue;  // -1: no gun on this mount
        const int y = FIRST_Y + STEP * row;
        // The kinds of turret mounts have successive numbers, one for each size class.
        const int size_class = mount.kind - SDSH_TURRET_MOUNT + 1;
        const SCT_text caption = sc_write(ln_text(det_turret_caption(mount.position)), size_class);
        wn_add_button(pane, FIRST_TURRET + row, caption.text, 0, y, 120).item = i;
        const auto [kind, slot] = player.turret_targets[i];
        if (kind == AIMS_AT_SHIP && slot >= 0 && slot < HWSH_MAX_SHIPS && hwsh_ships[slot].object)
            wn_add_label(pane, FIRST_TURRET_TARGET + row, hwsh_ships[slot].registration, 130, y);
        ++row;
    }
}

// If turrets must not fire at the player's target, for example because it belongs to the squadron, nothing
// changes.
static void assign_turret(int mount) {
    auto& assigned = hwsh_player().turret_targets[mount];
    const HWSHT_ship& target = hwsh_ships[tg_target_ship];
    if (tg_target_type != TG_SHIP || tg_target_ship == 0 || !target.object) {
        assigned = {AIMS_AT_NOTHING, -1};
        return;
    }
    if (!hwgn_player_turrets_spare(target)) assigned = {AIMS_AT_SHIP, int16_t(tg_target_ship)};
}

// ---- the window

// Only turrets that aim independently have targets of their own.
static void scwn_weapons_win_cb(int pane, int component) {
    if (pane == TABS_PANE) scwn_weapons_page = component - FIRST_TAB;
    if (pane == TURRETS_PANE && component >= FIRST_TURRET && scwn_turret_mode == SCWN_TURRETS_INDEPENDENT)
        assign_turret(scwn_weapons_win->panes[pane].components[component].item);
}

void scwn_update_weapons_win() {
    WNT_pane* panes = scwn_weapons_win->panes;
    const int32_t page = scwn_weapons_page;
    for (int32_t tab = SCWN_ORDNANCE; tab <= SCWN_TURRETS; ++tab)
        panes[TABS_PANE].components[FIRST_TAB + tab].lit = tab == page;
    panes[MAGAZINE_PANE].kind = page == SCWN_ORDNANCE ? WN_DRAW_AREA : WN_NO_PANE;
    panes[CHOICE_PANE].kind = page == SCWN_ORDNANCE ? WN_COMPONENTS : WN_NO_PANE;
    panes[CANNONS_PANE].kind = page == SCWN_CANNONS ? WN_COMPONENTS : WN_NO_PANE;
    panes[TURRETS_PANE].kind = page == SCWN_TURRETS ? WN_COMPONENTS : WN_NO_PANE;
    // The player may have bought another ship or other weapons: list the magazines or turrets again.
    if (page == SCWN_ORDNANCE) scwn_ordnance_page(panes[CHOICE_PANE]);
    if (page == SCWN_TURRETS) scwn_turret_page(panes[TURRETS_PANE]);
}

void scwn_create_weapons_win() {
    WNT_win& win = *scwn_weapons_win;
    wn_set_window(win, "WEAPON MANAGEMENT", {d3d_screen_width - 280, d3d_screen_height - 270, 260, 250});
    win.rolled_up_x = 10, win.rolled_up_y = 60;
    WNT_pane& tabs = wn_add_components(win, TABS_PANE, {15, 14, 210, 26}, WN_BARE, scwn_weapons_win_cb);
    wn_add_button(tabs, FIRST_TAB + SCWN_ORDNANCE, "ORDNANCE", 0, 10, 70);
    wn_add_button(tabs, FIRST_TAB + SCWN_CANNONS, "CANNONS", 75, 10, 60);
    wn_add_button(tabs, FIRST_TAB + SCWN_TURRETS, "TURRETS", 140, 10, 60);

    // scwn_ordnance_page adds the drop-down list of the magazines.
    wn_add_components(win, CHOICE_PANE, {15, 45, 210, 18}, WN_BARE, nullptr);
    wn_add_draw_area(win, MAGAZINE_PANE, {6, 68, 250, 180}, WN_BARE, scwn_magazine_da_cb, nullptr);

    // The player can click a check box or its caption. Spaces make the captions equally long, and so all
    // boxes react to clicks over the same width.
    WNT_pane& cannons = wn_add_components(win, CANNONS_PANE, {15, 50, 210, 182}, WN_BARE, nullptr);
    wn_add_check_box(cannons, FIRST_CANNON_BOX, "Disable Lasers        ", 10, 10, &scwn_disable_lasers);
    wn_add_check_box(cannons, FIRST_CANNON_BOX + 1, "Disable Railguns      ", 10, 30, &scwn_disable_railguns);
    wn_add_check_box(cannons, FIRST_CANNON_BOX + 2, "Disable Plasma Cannons", 10, 50,
                     &scwn_disable_plasma_cannons);

    WNT_pane& turrets =
        wn_add_components(win, TURRETS_PANE, {11, 50, 210, 182}, WN_BARE, scwn_weapons_win_cb);
    name_turret_modes();
    wn_add_choice(turrets, TURRET_MODE, "Turrets", 0, 10, turret_modes, std::size(turret_modes),
                  &scwn_turret_mode);
    wn_add_check_box(turrets, NEVER_POLICE, "Never Target Police ", 0, 30, &scwn_never_target_police);
    wn_add_check_box(turrets, NEVER_NAVY, "Never Target Navy   ", 0, 50, &scwn_never_target_navy);
    scwn_update_weapons_win();
}
