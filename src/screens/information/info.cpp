#include "screens/information/info.h"

#include <algorithm>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/picture/init_screen.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "render/ship_status.h"
#include "screens/information/info_texts.h"
#include "screens/magazine_view.h"
#include "screens/message_win.h"
#include "screens/mission_win.h"
#include "screens/readings.h"
#include "screens/scanner/scanner.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship.h"
#include "ui/language.h"

WNT_win *in_option_win, *in_comp_win, *in_mag_win, *in_owner_win, *in_cargo_win, *in_error_win, *in_ship_win,
    *in_msg_win, *in_mission_win, *in_menubar;

DCT_ship_view in_view_state;
static int32_t gear_angle;              // how far the landing gear is extended, thousandths of a degree
static int in_shown_ship;               // slot of the ship that the windows show
static int in_selected_component = -1;  // index of the component that glows, -1 none
static int in_selected_rack = -1;       // index of the missile rack that is shown, -1 none

static constexpr int FIRST_ROW = 10;  // the control for the first component or missile rack has this slot

// ---- the window OPTIONS: from which side the ship is shown

static void in_option_win_cb(int pane, int component) {
    dc_use_view_control(in_option_win->panes[pane], component, in_view_state);
}

static void in_create_option_win() {
    wn_set_window(*in_option_win, "OPTIONS", {10, 50, 350, 230});
    dc_create_ship_view_pane(*in_option_win, 0, in_view_state, DC_WITH_LANDING_GEAR, 20, 20,
                             in_option_win_cb);
}

void in_save_win_state(DCT_ship_view& state) {
    state = in_view_state;
}

void in_load_win_state(const DCT_ship_view& state) {
    in_view_state = state;
    dc_select_ship_view(in_option_win->panes[0], state.kind);
}

// ---- components

static constexpr int COMPONENTS_PANE = 1;

// The component that the player has clicked glows in the view. A second click ends that.
static void in_comp_row_cb(int pane, int component) {
    WNT_component* controls = in_comp_win->panes[pane].components;
    const bool chosen = !controls[component].lit;
    for (int i = FIRST_ROW; i < WN_MAX_COMPONENTS; ++i) controls[i].lit = chosen && i == component;
    in_selected_component = chosen ? controls[component].item : -1;
}

static void in_create_component_list(HWSHT_ship& ship) {
    in_selected_component = -1;
    WNT_pane& pane =
        wn_add_components(*in_comp_win, COMPONENTS_PANE, {20, 146, 390, 580}, WN_FRAMED, in_comp_row_cb);
    constexpr int NAME_X = 10, DAMAGE_X = 150, LIMIT_X = 300;  // the three columns of the list
    constexpr int HEADING = 5;                                 // slot of the first column's heading
    wn_add_label(pane, HEADING, "COMPONENT", NAME_X, 20);
    wn_add_label(pane, HEADING + 1, "DAMAGE", DAMAGE_X, 20);
    wn_add_label(pane, HEADING + 2, "MAX DAMAGE", LIMIT_X, 20);
    if (!in_det_data_available(ship)) return;  // another ship, and the player has no "Signal Interpreter"
    int slot = FIRST_ROW, y = 40;
    for (int i = 0; i < int(ship.ship.comp_count); ++i) {
        SDSHT_ship_comp& component = ship.ship.comps[i];
        // Leave out the flames of engines, which count as components, and weapons that were taken off the
        // ship.
        if (component.type >= SDSH_FLAME ||
            (sdsh_is_weapon(component.type) && component.damage == SDSH_REMOVED))
            continue;
        wn_add_button(pane, slot++, sdsh_find_comp_type_name(component.type), NAME_X, y, 134).item = i;
        wn_add_bar(pane, slot++, "", DAMAGE_X, y, 144, &component.damage, component.damage_limit);
        wn_add_label(pane, slot++, sc_write("%u", component.damage_limit).text, LIMIT_X, y);
        y += 20;
    }
}

static void in_comp_win_status_cb(WNT_pane&, int x, int y) {
    constexpr int BAR_WIDTH = 64;  // pixels
    rnsh_draw_ship_status(hwsh_ships[in_shown_ship], op_window_options.text, x + 262, y + 14, BAR_WIDTH);
}

static void in_create_comp_win() {
    WNT_win& win = *in_comp_win;
    wn_set_window(win, "COMPONENTS", {50, 120, 440, 450}, {50, 50}, {440, 600});
    win.rolled_up = 1;
    wn_add_text(win, 0, {20, 20, 390, 116}, WN_FRAMED, in_status_text);
    wn_add_draw_area(win, 2, {20, 20, 390, 80}, WN_BARE, nullptr, in_comp_win_status_cb);
}

// ---- missile racks ("magazines" on the screen)

static constexpr int RACKS_PANE = 0, MISSILES_PANE = 1;  // the racks, and the missiles in the selected rack

static void in_mag_row_cb(int pane, int component) {
    in_selected_rack = component - FIRST_ROW;
    for (int rack = 0; rack < HWSH_MAX_RACKS; ++rack)
        in_mag_win->panes[pane].components[FIRST_ROW + rack].lit = rack == in_selected_rack;
}

// Selects the first rack, even if it hangs on no mount and so has no row.
static void in_create_magazine_list(const HWSHT_ship& ship) {
    WNT_pane& pane = wn_add_components(*in_mag_win, RACKS_PANE, {20, 20, 290, 90}, WN_FRAMED, in_mag_row_cb);
    for (int rack = 0; rack < int(ship.missile_rack_count); ++rack) {
        if (ship.missile_racks[rack].mount < 0) continue;
        const SDSHWPT_weapon_pos& mount = ship.ship.mounts[ship.missile_racks[rack].mount];
        // If the component that carries the mount isn't known (-1), the first component is named.
        const char* carrier =
            sdsh_find_comp_type_name(ship.ship.comps[std::max<int>(mount.hull_comp, 0)].type);
        const SCT_text caption =
            sc_write("%-11.11s -> %-7.7s", ln_text(carrier), ln_text(sdsh_find_mount_kind_name(mount.kind)));
        wn_add_button(pane, FIRST_ROW + rack, caption.text, 10, 10 + 20 * rack, 180).lit = rack == 0;
    }
    in_selected_rack = ship.missile_rack_count ? 0 : -1;
}

static void in_mag_win_da_cb(WNT_pane& pane, int x, int y) {
    constexpr SCT_magazine_look LOOK = {
        .row_height = 25, .width = 200, .model_size = 60, .label = {"Firing", "Position"}};
    const HWSHT_ship& ship = hwsh_ships[in_shown_ship];
    if (in_selected_rack < 0 || in_selected_rack >= int(ship.missile_rack_count)) return;
    if (in_det_data_available(ship))
        sc_draw_magazine(ship.missile_racks[in_selected_rack], LOOK, x + 10, y + 15, y + pane.height);
    else
        rndd_draw_text(ln_text("DATA UNAVAILABLE"), op_window_options.text, x + 10, y + 20);
}

static void in_create_mag_win() {
    wn_set_window(*in_mag_win, "MISSILE MAGAZINES", {40, 100, 330, 420}, {120, 60});
    wn_add_draw_area(*in_mag_win, MISSILES_PANE, {10, 120, 310, 280}, WN_BARE, in_mag_win_da_cb, nullptr);
}

// ---- the windows for cargo, owner, errors, scanner, messages and contracts

static void create_text_win(WNT_win& win, const char* caption, int y, const char* text) {
    wn_set_window(win, caption, {30, y, 320, 250}, {50, 50}, {320, 600});
    wn_add_text(win, 0, {20, 20, 270, 600}, WN_FRAMED, text);
}
static void in_create_cargo_win() {
    create_text_win(*in_cargo_win, "CARGO MANIFEST", 80, in_cargo_text);
}
static void in_create_owner_win() {
    create_text_win(*in_owner_win, "OWNER STATISTICS", 140, in_owner_text);
}
static void in_create_error_win() {
    wn_set_error_window(*in_error_win);
}
static void in_create_ship_win() {
    lr_create_scanner_page(*in_ship_win);
}
static void in_create_msg_win() {
    mg_create_msg_win(*in_msg_win, [](int pane, int slot) { mg_msg_win_cb(*in_msg_win, pane, slot); });
}
static void in_create_mission_win() {
    miwn_create_contracts_win(
        *in_mission_win, [](int pane, int slot) { miwn_win_get_user_input(*in_mission_win, pane, slot); });
}

// The keys in the captions are defaults: the player sees the keys that they have set.
static void in_create_menubar() {
    WNT_win& bar = *in_menubar;
    wn_set_menu_bar(bar, kb_info_keys);
    wn_add_menu(bar, 20, "OPTIONS");
    wn_add_menu_item(bar, "VIEW OPTIONS     <V>", in_option_win);
    wn_add_menu(bar, 130, "SPACECRAFT DETAILS");
    wn_add_menu_item(bar, "COMPONENTS          <S>", in_comp_win);
    wn_add_menu_item(bar, "MISSILE MAGAZINE    <W>", in_mag_win);
    wn_add_menu_item(bar, "CARGO MANIFEST      <K>", in_cargo_win);
    wn_add_menu_item(bar, "OWNER DETAILS       <O>", in_owner_win);
    wn_add_menu(bar, 310, "CONTACTS");
    wn_add_menu_item(bar, "LONG RANGE SCANNERS    <L>", in_ship_win);
    wn_add_menu_item(bar, "MESSAGES               <M>", in_msg_win);
    wn_add_menu_item(bar, "CONTRACTS              <C>", in_mission_win);
}

// ---- the screen

static constexpr int NO_KEY = -1;
// clang-format off
static const struct {
    WNT_win*& win;
    const char* label;
    void (*create)();
    int key;  // index in kb_info_keys of the key that opens and closes the window, or NO_KEY
} WINDOWS[] = {
    {in_option_win,  "in_option_win",  in_create_option_win,  KB_INFO_VIEW_OPTIONS},
    {in_comp_win,    "in_comp_win",    in_create_comp_win,    KB_INFO_COMPONENTS},
    {in_mag_win,     "in_mag_win",     in_create_mag_win,     KB_INFO_MISSILES},
    {in_owner_win,   "in_owner_win",   in_create_owner_win,   KB_INFO_OWNER},
    {in_cargo_win,   "in_cargo_win",   in_create_cargo_win,   KB_INFO_CARGO},
    {in_error_win,   "in_error_win",   in_create_error_win,   NO_KEY},
    {in_ship_win,    "in_ship_win",    in_create_ship_win,    KB_INFO_SCANNER},
    {in_msg_win,     "in_msg_win",     in_create_msg_win,     KB_INFO_MESSAGES},
    {in_mission_win, "in_mission_win", in_create_mission_win, KB_INFO_CONTRACTS},
    {in_menubar,     "in_menubar",     in_create_menubar,     NO_KEY},
};
// clang-format on
static constexpr int WINDOW_COUNT = int(std::size(WINDOWS));
static WNT_win* in_windows[WINDOW_COUNT];  // the screen's windows, in the order in which they are drawn

void in_window_init() {
    for (int i = 0; i < WINDOW_COUNT; ++i) {
        in_windows[i] = WINDOWS[i].win = wn_new_window(WINDOWS[i].label);
        WINDOWS[i].create();
    }
    wn_set_closable({in_option_win, in_comp_win, in_mag_win, in_owner_win, in_cargo_win, in_ship_win,
                     in_msg_win, in_mission_win});
    wn_link_windows(in_windows, WINDOW_COUNT);
}

void in_show_ship(int slot) {
    HWSHT_ship& ship = hwsh_ships[slot];
    if (!ship.object) return;
    in_shown_ship = slot;
    in_create_component_list(ship);
    in_create_cargo_text(ship);
    in_create_owner_text(ship);
    in_create_magazine_list(ship);
}

void in_draw_ship_stats(int slot) {
    if (slot != in_shown_ship) in_show_ship(slot);
    const RNT_restore_states at_end;
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear_picture(0);
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    d3d_set_proj_transform();
    rn_reset_scene_values();
    rnsl_render_nebula();
    rnsl_render_distant_stars({0, 0, 0}, 0xffffff);

    HWSHT_ship& ship = hwsh_ships[slot];
    if (!ship.object) return;
    // The ship is drawn near the origin of the world, which is never far from the player. So the sun shines
    // on the ship from about the same side as in flight.
    d3d_set_light(d3d_make_point_light(rn_sun_position, 1, 1));
    d3d_enable_light(true);
    d3d_set_render_state(D3D_AMBIENT, 0x808080);
    dc_turn_view(in_view_state);
    // At the distance size / in_view_tangent, the ship fills the screen.
    dc_draw_viewed_ship(ship.ship, in_view_state, gear_angle, ship.ship.size / in_view_tangent,
                        in_selected_component);
}

void in_draw_info_win() {
    if (op_options_active) return;
    if (const HWSHT_ship& ship = hwsh_ships[in_shown_ship]; ship.object) in_create_status_text(ship);
    wn_draw_window_table(in_windows, WINDOW_COUNT);
    lr_select_object(*in_ship_win);  // brings the scanner's list and its selection up to date
}

bool in_get_user_input() {
    if (op_options_active) return false;
    if (wn_table_get_user_input(in_windows, WINDOW_COUNT)) return true;
    for (const auto& window : WINDOWS)
        if (window.key != NO_KEY && di_key_pressed(kb_info_keys[window.key])) wn_toggle_window(*window.win);
    return false;
}

void in_show_error(const char* message) {
    wn_show_error(*in_error_win, ln_text(message));
}
