#include "designers/designers.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>
#include <utility>

#include "base/last_error.h"
#include "base/options.h"
#include "designers/animal_designer.h"
#include "designers/building_designer.h"
#include "designers/design_win.h"
#include "designers/ship/ship_designer.h"
#include "designers/station_designer.h"
#include "designers/texture/texture_designer.h"
#include "designers/tree_designer.h"
#include "device/input/di_lib.h"
#include "device/picture/init_screen.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "render/sys_design_alphabet_words.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "world/world.h"

// This key isn't among the player's key settings, so it can't be changed.
static constexpr KBT_key_map STATION_KEY = {0, DI_KEY_F7, KB_NO_MARK};

// clang-format off
static const DST_designer DESIGNERS[] = {
    // The animal designer has no key of its own: the key for fauna opens the design screen, whose menu leads
    // there.
    {.mode = SC_DESIGN_MAIN, .key = &kb_main_keys[KB_MAIN_FAUNA_EDITOR], .key_closes = true,
     .windows = sdwn_windows, .enter = sdwn_window_init, .draw_scene = sdwn_draw_design,
     .draw_windows = sdwn_draw_design_win, .get_user_input = sdwn_win_get_user_input},

    {.mode = SC_ALPHABET_DESIGNER, .menu_item = "ALPHABET", .draw_scene = [] { sdal_draw_letter(); }},

    {.mode = SC_SHIP_DESIGNER, .key = &kb_main_keys[KB_MAIN_SHIP_EDITOR], .key_closes = true,
     .windows = sdshwn_windows, .init = sdshwn_window_init, .enter = sdshwn_enter,
     .draw_scene = sdsh_draw_ship, .draw_windows = sdshwn_draw_design_win,
     .get_user_input = sdshwn_win_get_user_input},

    {.mode = SC_TEXTURE_DESIGNER, .key = &kb_main_keys[KB_MAIN_TEXTURE_DESIGN], .windows = txwn_windows,
     .init = txwn_window_init, .draw_scene = txwn_draw_design, .draw_windows = txwn_draw_design_win,
     .get_user_input = txwn_get_user_input},

    {.mode = SC_STATION_DESIGNER, .key = &STATION_KEY, .key_closes = true, .windows = sdst_windows,
     .init = sdst_create_main_win, .enter = sdst_enter_designer, .draw_scene = sd_draw_station,
     .draw_windows = sdst_draw_design_win, .get_user_input = sdst_win_get_user_input},

    {.mode = SC_BUILDING_DESIGNER, .menu_item = "BUILDINGS", .windows = sdbd_windows,
     .init = sdbd_create_main_win, .draw_scene = sdbd_draw_building,
     .draw_windows = sdbd_draw_design_win, .get_user_input = sdbd_win_get_user_input},

    {.mode = SC_VEGETATION_DESIGNER, .key = &kb_main_keys[KB_MAIN_FLORA_EDITOR], .windows = vewn_windows,
     .init = vewn_create_windows, .enter = vewn_create_tree, .draw_scene = ve_draw_vegetation,
     .draw_windows = vewn_draw_design_win, .get_user_input = vewn_get_user_input},

    {.mode = SC_ANIMAL_DESIGNER, .menu_item = "ANIMALS", .windows = sdanwn_windows,
     .init = sdan_create_windows, .enter = sdan_update_designer, .draw_scene = sdan_draw_animal,
     .draw_windows = sdan_draw_design_win, .get_user_input = sdan_get_user_input},
};
// clang-format on

WNT_win* ds_error_win;
int32_t in_designer_restricted;
uint16_t sdst_view_y_angle;

std::span<const DST_designer> ds_designers() {
    return DESIGNERS;
}

const DST_designer* ds_find_designer(uint32_t mode) {
    for (const DST_designer& designer : DESIGNERS)
        if (designer.mode == mode) return &designer;
    return nullptr;
}

bool ds_owns_window(const WNT_win& win) {
    return std::ranges::any_of(DESIGNERS, [&win](const DST_designer& designer) {
        return std::ranges::count(designer.windows, &win) > 0;
    });
}

// ---- DST_own_state

// While code of a designer screen runs, this is the random state of the world. At all other times, it is the
// random state of the designer screens.
static MTT_random_state stored_random_state;
// How many DST_own_state objects exist: two while one designer screen opens another.
static int own_state_count;

static void swap_random_states() {
    const MTT_random_state current = mt_save_random_state();
    mt_restore_random_state(stored_random_state);
    stored_random_state = current;
}

DST_own_state::DST_own_state() {
    if (own_state_count++ == 0) swap_random_states();
}

DST_own_state::~DST_own_state() {
    if (--own_state_count == 0) swap_random_states();
    rn_lights_on = lights_on;
    // `keep` restores only the render states.
    d3d_set_light(keep.before.light);
    d3d_set_material(keep.before.material);
}

// sc_tick_seed counts the ticks since the program started. Without it, the designs would be the same after
// each start of the game.
static void stir_random_state() {
    mt_reseed(mt_random_state + sc_tick_seed);
}

static void run(void (*function)()) {
    const DST_own_state own;
    if (function) function();
}

void ds_init() {
    ds_error_win = wn_new_window("ds_error_win");
    wn_set_error_window(*ds_error_win);
    for (const DST_designer& designer : DESIGNERS) run(designer.init);
}

// ---- opening and closing a designer

void ds_enter(uint32_t mode) {
    const DST_designer* designer = ds_find_designer(mode);
    if (!designer) return;
    sc_screen_mode = mode;
    ds_error_win->hidden = 1;
    run(stir_random_state);
    run(designer->enter);
}

void ds_get_hot_keys() {
    for (const DST_designer& designer : DESIGNERS) {
        if (!designer.key || !di_key_pressed(*designer.key)) continue;
        ct_command_lock = 1;  // for some frames, blocks the keys that work on almost every screen
        if (sc_screen_mode == designer.mode && designer.key_closes)
            sc_screen_mode = sc_det_docked_screen_mode();
        else
            ds_enter(designer.mode);
    }
}

// ---- called in each frame

void ds_draw_scene() {
    const DST_designer* designer = ds_find_designer(sc_screen_mode);
    if (!designer) return;
    run(stir_random_state);  // so that a random design also depends on when the player asks for it
    run(designer->draw_scene);
}

void ds_draw_window_table(std::span<WNT_win*> windows) {
    if (!op_options_active) wn_draw_window_table(windows.data(), int(windows.size()));
}

void ds_draw_windows() {
    const DST_designer* designer = ds_find_designer(sc_screen_mode);
    if (!designer) return;
    run(designer->draw_windows);
    ds_draw_window_table({&ds_error_win, 1});
}

bool ds_get_user_input() {
    const DST_designer* designer = ds_find_designer(sc_screen_mode);
    if (!designer || op_options_active) return false;
    const DST_own_state own;
    return wn_table_get_user_input(&ds_error_win, 1) ||
           (designer->get_user_input && designer->get_user_input());
}

void ds_show_error(const char* message) {
    wn_show_error(*ds_error_win, ln_text(message));
}

static void break_lines(std::string& text) {
    constexpr size_t COLUMNS = 44;                          // characters in a line of the error window
    for (size_t line = 0; text.size() > line + COLUMNS;) {  // index at which the line begins
        size_t end = text.rfind(' ', line + COLUMNS);       // the last space that fits
        if (end != std::string::npos && end > line) {
            text[end] = '\n';
        } else {  // a word that is longer than the line is cut
            end = line + COLUMNS;
            text.insert(end, 1, '\n');
        }
        line = end + 1;
    }
}

bool ds_check_result(int result) {
    if (result == 0) return true;
    std::string text = ut_last_error();
    break_lines(text);
    wn_show_error(*ds_error_win, text.c_str());
    return false;
}

void ds_start_scene() {
    rndd_clip_to_screen();
    rndd_focal_length = int32_t(in_focal_length);  // at present nothing reads this variable
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_clear_picture(0);
    d3d_set_view_transform({}, 0, 0, 0);
    d3d_set_proj_transform();
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_render_state(D3D_SPECULAR, 1);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, 0x808080);
    d3d_set_light(d3d_make_point_light(rn_sun_position, 1, 1));
    d3d_enable_light(true);
    rn_set_plain_material();
}

MTT_vector ds_place_model(const MTT_vector& middle, double radius, int32_t x, int32_t y, int32_t z) {
    MTT_vector turned = middle;
    mt_rotate_point(turned, x, y, z);
    // At this distance, the edges of the picture touch the sphere.
    return MTT_vector{0, 0, float(radius / sin(atan(double(in_view_tangent))))} - turned;
}

void ds_draw_radius(float radius, int y) {
    char text[80];
    snprintf(text, sizeof text, ln_text("Radius : %f "), double(radius));
    rndd_draw_text(text, 0xffff00, 10, y);
}
