// ship_designer.cpp: the main windows and the scene of the ship designer.
#include "designers/ship/ship_designer.h"

#include <cmath>
#include <string>

#include "base/utility.h"
#include "designers/designers.h"
#include "designers/ship/part_wins_local.h"
#include "device/input/di_lib.h"
#include "device/picture/bmp_list.h"
#include "device/picture/init_screen.h"
#include "render/render_ship.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_part_design.h"

WNT_win* sdshwn_windows[SDSHWN_WINDOWS];
WNT_win *sdshwn_main_win, *sdshwn_ship_win, *sdshwn_view_win;
DCT_ship_view sdshwn_view;
int32_t sdshwn_animate_rotors;
static int32_t sdshwn_gear_angle;  // how far the landing gear is extended, in thousandths of a degree

static constexpr SDSHT_ship_temp& design = sdsh_ship_temp;

// ---- creating the ship

static void generate() {
    sdsh_create_ship();
    sdshpt_fit_canopy(design);
    // A random ship has no speeds yet, and couldn't fly if the player saved it. So it gets the speeds of the
    // player's first ship, the Tern.
    SDSHT_ship& ship = design.ship;
    ship.max_speed = 10;
    ship.max_acceleration = ship.max_deceleration = 0.6f;
    ship.turn_rate = 2'500;
    sdshwn_note_profiles();
}

void sdshwn_enter() {
    if (design.ship.comp_count == 0) generate();
}

static void regenerate() {
    sdsh_create_ship_from_temp(design);
    sdshwn_note_profiles();
}

// ---- "MAIN OPTIONS" and "SHIP DETAILS"

enum { TYPE_LIST = 2, REGENERATE = 6, GENERATE, SAVE, LOAD };  // slots of controls in "MAIN OPTIONS"
// Slots of the sliders that "MAIN OPTIONS" and "SHIP DETAILS" both have.
enum { VELOCITY = 15, ACCELERATION, DECELERATION, ROTATION = 21 };

// The name of the ship that SAVE may replace without a warning, because the player has loaded this ship, or
// has been warned already.
static std::string name_without_warning;

// Other pilots and every new game use the ships that came with the game. So the player is warned before SAVE
// replaces one of them.
static void save() {
    const char* name = design.ship.name;
    if (name_without_warning != name && sdsh_comes_with_game(name)) {
        name_without_warning = name;
        return ds_show_error("A ship of the game has this name.\nSAVE again replaces it in all games.");
    }
    ds_check_result(sdsh_save_ship(name));
}

static void load() {
    if (!ds_check_result(sdsh_read_ship(design.ship.name))) return;
    name_without_warning = design.ship.name;
    regenerate();
}

static void sdshwn_main_win_cb(int pane, int slot) {
    switch (slot) {
        case TYPE_LIST: sdshwn_ship_type = sdshwn_main_win->panes[pane].components[slot].selected; break;
        case REGENERATE: regenerate(); break;
        case GENERATE: generate(); break;
        case SAVE: save(); break;
        case LOAD: load(); break;
    }
}

// Called when the player changes a speed: rounds it up to tenths. Cuts off the digits after the hundredths
// first: they may be rounding errors, which would raise the speed by a tenth.
static void sdshwn_ship_win_cb(int pane, int slot) {
    if (slot < VELOCITY || slot > DECELERATION) return;
    const WNT_value& speed = sdshwn_ship_win->panes[pane].components[slot].value;
    wn_set_value(speed, ceil(trunc(wn_get_value(speed) * 100) / 10) / 10);
}

namespace {
struct Place {  // position in a pane
    int x, y;
};
}  // namespace
// Speeds are in units a tick, the turning rate in thousandths of a degree a tick.
static void add_speeds(WNT_pane& p, int width, Place velocity, Place acceleration, Place deceleration,
                       Place rotation) {
    SDSHT_ship& ship = design.ship;
    const auto add = [&](int slot, const char* caption, Place at, float& speed) {
        wn_add_slider(p, slot, caption, at.x, at.y, width, &speed, 0, 100, 0.1);
    };
    add(VELOCITY, "MAX VELOCITY", velocity, ship.max_speed);
    add(ACCELERATION, "MAX ACCELERATION", acceleration, ship.max_acceleration);
    add(DECELERATION, "MAX DECELERATION", deceleration, ship.max_deceleration);
    wn_add_slider(p, ROTATION, "MAX ANGLE ROTATION", rotation.x, rotation.y, width, &ship.turn_rate, 1,
                  20'000, 100);
}

constexpr int NAME_LENGTH = sizeof design.ship.name - 1;

// The window stays hidden until the player opens it.
static void make_closable(WNT_win& win, int rolled_up_x, int rolled_up_y) {
    wn_set_closable({&win});
    win.rolled_up_x = rolled_up_x;
    win.rolled_up_y = rolled_up_y;
}

static void sdshwn_create_main_win(WNT_win& win) {
    static WNT_row types[SDSH_TYPES];
    for (int i = 0; i < SDSH_TYPES; ++i) {
        ut_copy_text(types[i].text, sizeof types[i].text, sdshwn_ship_types[i].name);
        types[i].value = i;
    }
    // Position and size, then the smallest and the largest size that the player can give the window.
    wn_set_window(win, "MAIN OPTIONS", {20, 40, 470, 470}, WN_LEAST_SIZE, {470, 500});
    make_closable(win, 10, 30);
    win.hidden = 0;  // unlike the others, this window is open from the start
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 425, 275}, WN_FRAMED, sdshwn_main_win_cb);
    // Controls: slot, caption, x, y, width. Sliders also: variable, minimum, maximum, step. The list: slot,
    // x, y, width in characters, number of rows that can be seen.
    wn_add_label(p, 0, "SHIP NAME", 8, 10);
    wn_add_text_field(p, 1, "", 84, 10, design.ship.name, NAME_LENGTH);
    wn_add_list(p, TYPE_LIST, 10, 40, 40, 10, types, SDSH_TYPES, sdshwn_ship_type);
    wn_add_button(p, GENERATE, "GENERATE", 320, 40, 80).each_press_counts = 1;
    wn_add_button(p, REGENERATE, "REGENERATE", 320, 60, 80);
    wn_add_button(p, SAVE, "SAVE", 320, 80, 80);
    wn_add_button(p, LOAD, "LOAD", 320, 100, 80);
    wn_add_slider(p, 4, "TEXTURE MAP", 200, 170, 100, &sdshwn_texture_map, 0, BM_SHIP_SKINS - 1, 1);
    wn_add_spin(p, 5, "Z OFFSET", 25, 170, 150, &design.base_z, -300, 300, 0.1);
    wn_add_slider(p, 10, "ENGINE TYPE", 200, 210, 100, &design.clusters[0].layout, 0, 19, 1);
    wn_add_check_box(p, 11, "Animate Rotors    ", 10, 210, &sdshwn_animate_rotors);
    wn_add_slider(p, 12, "STYLE", 200, 250, 100, &design.style, 0, 2, 1);
    add_speeds(p, 170, {10, 300}, {200, 300}, {200, 340}, {10, 340});

    static constexpr uint32_t WHITE = 0xffffff;
    wn_add_text(win, 1, {20, 310, 425, 210}, WN_FRAMED, sdshwn_ship_info).text_colour = &WHITE;
}

static void sdshwn_create_ship_win(WNT_win& win) {
    wn_set_window(win, "SHIP DETAILS", {20, 40, 350, 320}, WN_LEAST_SIZE, {350, 400});
    make_closable(win, 20, 50);
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 305, 500}, WN_FRAMED, sdshwn_ship_win_cb);
    wn_add_text_field(p, 0, "SHIP NAME", 10, 20, design.ship.name, NAME_LENGTH);
    // The three damage limits are saved, but don't change the ship: an engine's size decides its limit.
    wn_add_slider(p, 10, "NORMAL ENGINE MAX DAMAGE", 10, 70, 200, &design.engine.damage_limit, 0, 10'000, 1);
    wn_add_slider(p, 11, "LARGE ENGINE MAX DAMAGE", 10, 110, 200, &design.booster.damage_limit, 0, 10'000, 1);
    wn_add_slider(p, 12, "RETRO ENGINE MAX DAMAGE", 10, 150, 200, &design.retros[0].damage_limit, 0, 10'000,
                  1);
    wn_add_slider(p, 30, "CARGO CAPACITY", 10, 250, 200, &design.ship.cargo_capacity, 1, 10'000, 1);
    add_speeds(p, 200, {10, 300}, {10, 340}, {10, 380}, {10, 420});
}

// ---- "VIEW"

static void sdshwn_view_win_cb(int pane, int slot) {
    dc_use_view_control(sdshwn_view_win->panes[pane], slot, sdshwn_view);
}

static void sdshwn_create_view_win(WNT_win& win) {
    wn_set_window(win, "VIEW", {20, 30, 430, 280});
    make_closable(win, 10, 70);
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 390, 280}, WN_FRAMED, sdshwn_view_win_cb);
    wn_add_label(p, 10, "View Type", 10, 20);
    dc_add_view_controls(p, sdshwn_view, 90, 280, 180);
    wn_add_check_box(p, DC_LANDING_GEAR_BOX, "Retract Landing Gear ", 10, 180, &sdshwn_view.retract_gear);
}

// ---- the screen

void sdshwn_window_init() {
    sdshwn_view = {};
    sdshwn_ship_type = sdshwn_texture_map = sdshwn_animate_rotors = sdshwn_gear_angle = 0;
    sdshwn_create_main_win(*(sdshwn_windows[0] = sdshwn_main_win = wn_new_window("sdshwn_main_win")));
    sdshwn_create_ship_win(*(sdshwn_windows[1] = sdshwn_ship_win = wn_new_window("sdshwn_ship_win")));
    sdshwn_create_view_win(*(sdshwn_windows[2] = sdshwn_view_win = wn_new_window("sdshwn_view_win")));
    const auto parts = std::span(sdshwn_windows).subspan<3, SDSHWN_PART_WINDOWS>();
    sdshwn_create_part_wins(parts);

    WNT_win& bar = *(sdshwn_windows[SDSHWN_WINDOWS - 1] = wn_new_window("sdshwn_menubar_win"));
    wn_set_menu_bar(bar);
    wn_add_menu(bar, 20, "MAIN");
    wn_add_menu_item(bar, "MAIN OPTIONS        <M>", sdshwn_main_win);
    wn_add_menu_item(bar, "SPACECRAFT DETAILS  <S>", sdshwn_ship_win);
    wn_add_menu_item(bar, "VIEW OPTIONS        <V>", sdshwn_view_win);
    sdshwn_add_part_menus(bar, parts);
    wn_link_windows(sdshwn_windows, SDSHWN_WINDOWS);
}

// When the player switches the rotors off, they turn more and more slowly, until they stop at the angle 0.
static int32_t turn_rotors(int32_t angle) {
    if (sdshwn_animate_rotors) return mt_wrap_angle(int64_t(angle) + 5'000);
    static constexpr struct {
        int32_t below, step;  // at angles less than `below`, the rotors turn by `step`
    } SLOWING[] = {{90'000, 5'000}, {180'000, 4'000}, {270'000, 3'000}, {320'000, 2'000}, {358'000, 1'000}};
    for (const auto& [below, step] : SLOWING)
        if (angle > 0 && angle < below) return angle + step;
    return 0;
}

// The length of the flames depends on this speed, 1.3 to 2. In spite of its name, sdst_view_y_angle only
// serves to vary the speed. It grows while the station designer is open, up to 65,535.
static float det_flame_speed() {
    return float(2 - sdst_view_y_angle / 90'000.0);
}

void sdsh_draw_ship() {
    UT_TRACE("Drawing Ship");
    ds_start_scene();
    d3d_set_light(d3d_make_point_light({}, 1, 1));  // at the camera, instead of the sun's position

    SDSHT_ship& ship = design.ship;
    dc_turn_view(sdshwn_view);                           // only if the player has chosen "rotate"
    dc_move_gear(ship, sdshwn_view, sdshwn_gear_angle);  // changes the angle by a step
    ship.front_legs.angle = ship.rear_legs.angle = sdshwn_gear_angle;
    ship.rotor_angle = turn_rotors(ship.rotor_angle);
    const float flame_speed = det_flame_speed();
    constexpr float ACCELERATION_NOW = 0;
    // At this distance the ship fills the picture, because hull_radius is half its radius.
    rnsh_render_comp_ship(ship, {0, 0, 2 * design.hull_radius / in_view_tangent}, sdshwn_view.x_angle,
                          sdshwn_view.y_angle, sdshwn_view.z_angle, ACCELERATION_NOW, flame_speed);
    ds_draw_radius(design.hull_radius, 19);  // 19 pixels from the top: between the menu bar and the windows
}

void sdshwn_draw_design_win() {
    UT_TRACE("Start Drawing Options");
    ds_draw_window_table(sdshwn_windows);
}

bool sdshwn_win_get_user_input() {
    const bool used = wn_table_get_user_input(sdshwn_windows, SDSHWN_WINDOWS);
    if (wn_busy_win) return used;  // the player may be typing
    if (di_key_pressed(DI_KEY_RETURN)) regenerate();
    if (di_key_pressed(DI_KEY_V)) wn_toggle_window(*sdshwn_view_win);
    if (di_key_pressed(DI_KEY_M)) wn_toggle_window(*sdshwn_main_win);
    if (di_key_pressed(DI_KEY_S)) wn_toggle_window(*sdshwn_ship_win);
    return used;
}
