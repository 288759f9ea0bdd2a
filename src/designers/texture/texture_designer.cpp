// texture_designer.cpp: the scene and the menu of the texture designer, and its window for template files.
#include "designers/texture/texture_designer.h"

#include <algorithm>
#include <cstdio>

#include "base/system.h"
#include "base/utility.h"
#include "designers/designers.h"
#include "designers/texture/layer_wins_local.h"
#include "device/input/di_lib.h"
#include "device/picture/init_screen.h"
#include "mesh/poly_def.h"
#include "planets/planet_sphere.h"
#include "planets/texture/texture_utility.h"
#include "render/render.h"
#include "ui/language.h"

WNT_win* txwn_windows[TXWN_WINDOWS];
DCT_ship_view txwn_view;

// Indices in `windows`. 0 to 3 are the windows of the layers.
enum { BLEND_WIN = TX_LAYERS, FILES_WIN, OPTION_WIN, MENU_BAR };
static WNT_win* windows[TXWN_WINDOWS];  // all windows in a fixed order; txwn_windows is sorted by depth

// Generator 0 belongs to the finished texture, the others to the four layers.
static BMT_texture& find_result() {
    return *tx_text_generators[0].image;
}

static TXT_generator* find_layers() {
    return &tx_text_generators[1];
}

// ---- "TEMPLATE FILES"

enum { NAME = 101, SAVE, LOAD, GENERATE, GENERATE_SMALL, TIME = 108, FILE_LIST, LOAD_TEMPLATE };  // slots

static std::vector<std::string> file_names;
static uint32_t txwn_generate_ms;  // milliseconds that painting the last texture took

static void list_files(WNT_pane& p) {
    static WNT_row rows[TX_MAX_TEMP_FILES];
    file_names = txut_list_temp_files();
    const int count = int(file_names.size());
    for (int i = 0; i < count; ++i) {
        snprintf(rows[i].text, sizeof rows[i].text, "temp_%s.tmp", file_names[i].c_str());
        rows[i].value = i;
    }
    const int selected = std::clamp(p.components[FILE_LIST].selected, 0, std::max(count - 1, 0));
    // x, y, width in characters, and how many rows can be seen without scrolling
    wn_add_list(p, FILE_LIST, 596, 70, 25, std::min(count, 30), rows, count, selected).scroll = 0;
}

static void show_time(WNT_pane& p) {
    char text[WN_CAPTION];
    snprintf(text, sizeof text, ln_text("Time to Generate %d ms"), int(txwn_generate_ms));
    wn_add_label(p, TIME, text, 600, 20);
}

static void generate(int size) {
    const int64_t start = sy_counter();
    txut_clear_overwritten_images();  // the game paints its own textures in the designer's images, too
    const uint32_t* picture =
        txut_generate_temp(tx_work_temp, size, mt_random(), &tx_text_generators[1], tx_blend_steps);
    // The pictures of the layers have size x size pixels. Their windows show whole images, so stretch
    // each picture until it fills its image.
    txut_scale_overwritten_images(size);
    txwn_show_result(picture);
    txwn_generate_ms = uint32_t((sy_counter() - start) * 1'000 / sy_counter_frequency());
}

static void load() {
    if (ds_check_result(txut_load_temp(tx_work_temp, find_layers(), tx_blend_steps)))
        txwn_refill_layer_wins();
}

static void txwn_files_callback(int pane, int slot) {
    constexpr int SMALL_SIZE = 128;  // texels
    WNT_pane& p = windows[FILES_WIN]->panes[pane];
    switch (slot) {
        case SAVE:
            ds_check_result(txut_save_temp(find_layers(), tx_blend_steps));
            list_files(p);
            break;
        case LOAD: load(); break;  // the template whose name the player has typed
        case LOAD_TEMPLATE:        // the template that is selected in the list
            if (file_names.empty()) {
                ds_show_error("There is no template yet: SAVE makes one.");
                break;
            }
            ut_copy_text(tx_work_temp.name, sizeof tx_work_temp.name,
                         file_names[p.components[FILE_LIST].selected].c_str());
            load();
            break;
        case GENERATE: generate(find_result().width); break;
        case GENERATE_SMALL: generate(SMALL_SIZE); break;
    }
    show_time(p);
}

// These controls say how much a layer of a random texture may differ from the template.
static void add_variation_sliders(WNT_pane& p, int number) {
    TXT_layer& layer = tx_work_temp.layers[number];
    // First slot of this layer's group of controls, and position of the group's upper left corner
    const int slot = 20 * number, x = 20 + 290 * (number / 2), y = number % 2 ? 300 : 60;
    const auto add = [&](int row, const char* caption, WNT_value value, double most, double step) {
        wn_add_slider(p, slot + row, caption, x, y + 40 + 40 * row, 250, value, 0, most, step);
    };
    add(0, "Negative Frequency Variation", &layer.less_frequency, 0.1, 0.00001);
    add(1, "Positive Frequency Variation", &layer.more_frequency, 0.1, 0.00001);
    add(2, "Amplitude Variation", &layer.vary_amplitude, 2, 0.00001);
    add(3, "No Lines Variation", &layer.more_lines, 5, 1);
    wn_add_check_box(p, slot + 4, "Vary Colour Palette", x, y + 190, &layer.vary_palette);
    wn_add_frame(p, slot + 5, windows[number]->name, slot, slot + 19);  // around the whole group
}

static WNT_win* create_files_win() {
    WNT_win& win = *wn_new_window("txwn_main_win");
    wn_set_window(win, "TEMPLATE FILES", {160, 160, 855, 610}, WN_LEAST_SIZE);
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 800, 550}, WN_FRAMED, txwn_files_callback);
    wn_add_label(p, 100, "NAME", 10, 20);
    wn_add_text_field(p, NAME, "", 60, 20, tx_work_temp.name, 28);
    wn_add_button(p, SAVE, "SAVE", 60, 40, 80);
    wn_add_button(p, LOAD, "LOAD", 150, 40, 80);
    wn_add_button(p, GENERATE, "GENERATE", 280, 20, 140);
    wn_add_button(p, GENERATE_SMALL, "GENERATE -VE FREQ", 430, 20, 140);  // paints a small texture
    wn_add_button(p, 106, "GENERATE +VE FREQ", 430, 40, 140);  // this button and the next do nothing
    wn_add_button(p, 107, "GENERATE MAX LINES", 280, 40, 140);
    wn_add_button(p, LOAD_TEMPLATE, "LOAD TEMPLATE", 601, 40, 140);
    show_time(p);
    list_files(p);
    for (int i = 0; i < TX_LAYERS; ++i) add_variation_sliders(p, i);
    return &win;
}

// ---- "OPTIONS" and the menu bar

static void txwn_options_callback(int pane, int slot) {
    dc_use_view_control(windows[OPTION_WIN]->panes[pane], slot, txwn_view);
}

static WNT_win* create_option_win() {
    WNT_win& win = *wn_new_window("txwn_option_win");
    wn_set_window(win, "OPTIONS", {180, 180, 350, 250}, WN_LEAST_SIZE);
    dc_create_ship_view_pane(win, 0, txwn_view, DC_WITHOUT_LANDING_GEAR, 20, 20, txwn_options_callback);
    return &win;
}

// The numbers are the x positions of the menus.
static WNT_win* create_menu_bar() {
    WNT_win& bar = *wn_new_window("txwn_menubar");
    wn_set_menu_bar(bar);
    wn_add_menu(bar, 20, "MAIN");
    wn_add_menu_item(bar, "VIEW OPTIONS        <V>", windows[OPTION_WIN]);
    wn_add_menu_item(bar, "TEMPLATE FILES      <F>", windows[FILES_WIN]);
    wn_add_menu_item(bar, "BLENDING WINDOW     <B>", windows[BLEND_WIN]);
    wn_add_menu(bar, 120, "TEXTURES");
    wn_add_menu_item(bar, "TEXTURE MAPPING 1   <1>", windows[0]);
    wn_add_menu_item(bar, "TEXTURE MAPPING 2   <2>", windows[1]);
    wn_add_menu_item(bar, "TEXTURE MAPPING 3   <3>", windows[2]);
    wn_add_menu_item(bar, "TEXTURE MAPPING 4   <4>", windows[3]);
    return &bar;
}

// ---- the sphere

static uint16_t txwn_sphere_poly_def;
static float txwn_sphere_radius;

// The sphere gets a random radius, in the range of gas giants.
static void txwn_create_planet() {
    txwn_sphere_radius = float(725'000 + mt_random() % 1'015'000);
    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, txwn_sphere_radius, "TEXT SPHERE");
    pl_set_texture(mesh, int(&find_result() - bm_textures));
    txwn_sphere_poly_def = INT_NO_MODEL;
    pl_convert_sphere(mesh, txwn_sphere_poly_def);
}

static void draw_wires(RNT_poly_object& sphere) {
    d3d_set_pixel_shader(nullptr);
    d3d_set_render_state(D3D_WIREFRAME, 1);
    // Yellow
    d3d_set_material({{1, 1, 0, 0}, {1, 1, 0, 0}, {0.2f, 0.2f, 0.2f, 0.2f}, {1, 1, 0, 0}, 50});
    sphere.no_texture = 1;
    sphere.scale = 1.004f;  // slightly above the surface, because wires at the same depth would flicker
    rn_render_poly(sphere);
    d3d_set_render_state(D3D_WIREFRAME, 0);
}

void txwn_draw_design() {
    txut_clear_overwritten_images();
    BMT_texture& result = find_result();
    // At first nothing has been painted: send the image while it is still black, so that the sphere has a
    // texture.
    if (!result.texture) txut_send_picture(result.pixels, result);

    ds_start_scene();
    d3d_set_render_state(D3D_AMBIENT, 0x505050);
    d3d_set_light(d3d_make_point_light({}, 1, 0.3f));  // at the camera; 0.3: faint highlights
    dc_turn_view(txwn_view);                           // only if the player has chosen "rotate"
    RNT_poly_object sphere;
    // Twice as far away as a sphere that would fill the picture
    sphere.position = {0, 0, 2 * txwn_sphere_radius / in_view_tangent};
    sphere.x_angle = txwn_view.x_angle;
    sphere.y_angle = txwn_view.y_angle;
    sphere.z_angle = txwn_view.z_angle;
    sphere.model = txwn_sphere_poly_def;
    rn_render_poly(sphere);
    draw_wires(sphere);
}

// ---- the screen

void txwn_window_init() {
    txwn_view = {};
    txwn_generate_ms = 0;
    for (int i = 0; i < TX_LAYERS; ++i) windows[i] = txwn_create_layer_win(i);
    windows[BLEND_WIN] = txwn_create_blend_win();
    windows[FILES_WIN] = create_files_win();
    windows[OPTION_WIN] = create_option_win();
    windows[MENU_BAR] = create_menu_bar();
    wn_set_closable({windows[0], windows[1], windows[2], windows[3], windows[BLEND_WIN], windows[FILES_WIN],
                     windows[OPTION_WIN]});
    windows[FILES_WIN]->hidden = 0;  // wn_set_closable hides all windows, but this one is open at first
    std::ranges::copy(windows, txwn_windows);  // `windows` keeps its order when txwn_windows is sorted
    wn_link_windows(txwn_windows, TXWN_WINDOWS);
    txwn_create_planet();
}

void txwn_draw_design_win() {
    ds_draw_window_table(txwn_windows);
}

static void use_window_keys() {
    constexpr int COUNT = MENU_BAR;  // all windows but the menu bar, which is the last in `windows`
    static constexpr int KEYS[COUNT] = {DI_KEY_1, DI_KEY_2, DI_KEY_3, DI_KEY_4, DI_KEY_B, DI_KEY_F, DI_KEY_V};
    const std::span<WNT_win*> all(windows, COUNT);
    for (int i = 0; i < COUNT; ++i) {
        if (!di_key_pressed(KEYS[i])) continue;
        for (WNT_win* win : all) win->hidden = 1;
        wn_show_window(*windows[i]);
    }
    if (di_key_pressed(DI_KEY_A))
        for (WNT_win* win : all) wn_show_window(*win);
    if (di_key_pressed(DI_KEY_N))
        for (WNT_win* win : all) win->hidden = 1;
}

bool txwn_get_user_input() {
    // txwn_windows is sorted by depth, so that the frontmost window gets the input first.
    if (wn_table_get_user_input(txwn_windows, TXWN_WINDOWS)) return true;
    if (!wn_busy_win) use_window_keys();  // not while the player is typing
    return false;
}
