// inspect_windows.cpp: a command that draws a sheet with every kind of control, an open menu, or a page of
// the help.
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "device/picture/d3d_lib.h"
#include "inspect.h"
#include "player/messages.h"
#include "screens/message_win.h"
#include "ui/help.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

// ---- a sphere, shown behind the windows and inside one of them

// Draws a sphere straight ahead. The colour values are 0 to 1.
static void draw_sphere(float distance, float radius, float red, float green, float blue) {
    // The sphere's surface is divided into bands from pole to pole, and each band into quads.
    constexpr int BANDS = 32, SIDES = 48;
    std::vector<D3DT_vertex> vertices;
    const auto add_corner = [&](int band, int side) {
        const double up = MT_PI * band / BANDS, around = 2 * MT_PI * side / SIDES;
        const float x = float(sin(up) * cos(around)), y = float(cos(up)), z = float(sin(up) * sin(around));
        // Position, normal and texture coordinates
        vertices.push_back({x * radius, y * radius, z * radius, x, y, z, 0, 0});
    };
    for (int band = 0; band < BANDS; ++band)
        for (int side = 0; side < SIDES; ++side) {
            // The two triangles of a quad
            const int corners[6][2] = {{0, 0}, {1, 0}, {1, 1}, {0, 0}, {1, 1}, {0, 1}};
            for (const auto& c : corners) add_corner(band + c[0], side + c[1]);
        }
    D3DT_matrix world;
    d3d_create_world_matrix({0, 0, distance}, 1, 0, 0, 0, world);
    d3d_set_transform(D3D_WORLD, world);
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    D3DT_light light = {};
    light.type = D3D_DIRECTIONAL_LIGHT;
    light.diffuse[0] = light.diffuse[1] = light.diffuse[2] = 1;
    light.direction = {0.6f, 0.5f, 0.7f};
    d3d_set_light(light);
    d3d_enable_light(true);
    D3DT_material material = {{red, green, blue, 1}, {red, green, blue, 1}, {}, {}, 0};
    d3d_set_material(material);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, 0x101018);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_DEPTH_TEST, 1);
    d3d_set_render_state(D3D_DEPTH_WRITE, 1);
    d3d_set_texture(0, nullptr);
    d3d_set_stage_state(0, D3D_COLOUR_OPERATION, D3D_OP_DISABLE);
    d3d_draw_primitive(D3D_TRIANGLES, D3D_MODEL_FORMAT, vertices.data(), int(vertices.size()));
}

// The content of the window "SELECTED PLANETARY BODY"
static void draw_view(WNT_pane& pane, int x, int y) {
    const WNT_view view = wnut_set_d3d_clipped_view_port(x, y, pane.width);
    d3d_clear_picture(0x000810);
    draw_sphere(100 / view.tangent, 80, 0.8f, 0.45f, 0.2f);  // a brown planet that fills 80 % of the view
}

// A control that the window toolkit doesn't know: two lines about a ship
static void draw_ship_row(int x, int y, int width, int height, int item) {
    const uint32_t colour = item ? 0x00dfdf : 0x0000df;
    rndd_draw_text(item ? "ABC-123  :OK" : "XYZ-987  :ATTACK", colour, x + 3, y + 3);
    rndd_draw_text("RANGE", colour, x + 3, y + 14);
    rndd_draw_number(4'210 + item, colour, x + 63, y + 14);
    rndd_draw_clipped_box(x, y, width, height, colour);
}

// ---- the windows, and the variables that their controls show

static int32_t angle = 183'000, cities = 4, box_on = 1, box_off, method = 2, key = DI_KEY_W, speed = 61,
               hold = 128;
static float radius = 3.4f, height = 12.5f;
static uint32_t swatch = 0xda5d26;
static char name[31] = "Firefly";
static char description[5'000] = "A quiet world of low hills.\nSettled in 2241.\n\nMind the volcanoes.";
static WNT_row rows[40];
static const WNT_row methods[4] = {
    {"Mouse    : Pitch+Roll", 0},
    {"Mouse    : Pitch+Yaw", 1},
    {"Mouse    : Fly to Pointer", 2},
    {"Mouse    : Scrolling", 3},
};

// The arguments of most controls are number, caption, x, y, width, the variable whose value the control
// shows, least and greatest value, and step. The arguments of a frame are its number and caption, and the
// numbers of the first and last control that it encloses.
static void build_controls(WNT_win& win) {
    // x, y, width and height; then the smallest width and height to which the player can shrink the window
    wn_set_window(win, "CONTROLS", {20, 40, 640, 440}, {200, 100});
    win.close_box = 1;
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 600, 396}, WN_FRAMED, nullptr);
    wn_add_slider(p, 0, "Ambient Light Level", 20, 50, 178, &speed, 0, 255, 1);
    wn_add_slider(p, 1, "STAR SCAN RADIUS", 20, 90, 178, &radius, 1, 8, 0.1);
    wn_add_slider(p, 2, "Y Rotation Angle", 20, 130, 178, &angle, 0, 360'000, 1'000);
    wn_add_frame(p, 3, "SLIDERS", 0, 2);
    wn_add_spin(p, 10, "Max Velocity", 230, 50, 150, &height, 0, 200, 0.1);
    wn_add_spin(p, 11, "Number Cities", 230, 90, 150, &cities, 0, 6, 1);
    wn_add_spin(p, 12, "HOLD", 230, 130, 150, &hold, -100'000, 100'000, 1);
    wn_add_frame(p, 13, "VALUES", 10, 12);
    wn_add_check_box(p, 20, "LOCK TO SELECTED SYSTEM", 405, 38, &box_on);
    wn_add_check_box(p, 21, "DISPLAY LABELS         ", 405, 58, &box_off);
    wn_add_option(p, 22, "ROTATE ", 405, 86, true);
    wn_add_option(p, 23, "3D     ", 405, 108, false);
    wn_add_option(p, 24, "TOP    ", 405, 130, false);
    wn_add_frame(p, 25, "CHOICES", 20, 24);
    wn_add_text_field(p, 30, "SHIP NAME", 20, 190, name, 30);
    wn_add_button(p, 31, "FIND", 250, 190, 70);
    wn_add_button(p, 32, "COMPONENTS", 330, 190, 90).lit = 1;
    wn_add_push_button(p, 33, "RESUME", 430, 190, 90);
    wn_add_choice(p, 34, "Method", 20, 220, methods, 4, &method);
    wn_add_key_field(p, 35, 330, 220, &key);
    wn_add_swatch(p, 36, 440, 218, 40, 16, &swatch);
    wn_add_label(p, 37, "Cash \243 12,500", 490, 220);
    wn_add_label(p, 38, "SHIP         ACTIVITY     RANGE", 20, 250);
    wn_add_list(p, 39, 20, 262, 37, 9, rows, 40, 2);
    wn_add_bar(p, 40, "Velocity", 330, 272, 120, &speed, 100);
    wn_add_bar(p, 41, "Altitude", 330, 310, 120, &height, 100).colour = 0x00a48e;
    wn_add_label(p, 42, "SQUADRON", 470, 256).kind = WN_HEADING;
    wn_add_drawn_row(p, 43, {470, 272, 118, 40}, 0, draw_ship_row);
    wn_add_drawn_row(p, 44, {470, 316, 118, 40}, 1, draw_ship_row);
    wn_add_spin(p, 45, "Missiles", 330, 348, 110, &hold, 0, 500, 1);
    wn_add_slider(p, 46, "Heading", 458, 374, 130, &angle, 0, 360'000, 1'000);
}

// In the game's font, \7 is a horizontal line, \10 a vertical line, \14 a crossing and \243 the pound sign.
static const char* const TEXT =
    "GENERAL STOCK\n"
    "\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\14\7\7\7\7\7\7\7\7\7\7\7\7\n"
    "Deuterium           \10     120 Tons\n"
    "Ferrous Metals      \10      35 Tons\n"
    "Pharmaceuticals     \10       4 Tons\n"
    "\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\7\14\7\7\7\7\7\7\7\7\7\7\7\7\n"
    "Cash                \10 \243 12500\n"
    "Police Rank         \10 Constable\n"
    "Royal Navy Rank     \10 Midshipman\n"
    "\n"
    "The quick brown fox jumps over the lazy dog.\n"
    "0123456789 !\"#$%&'()*+,-./:;<=>?@[]^_{|}~";

static void build_texts(WNT_win& win) {
    wn_set_window(win, "CARGO MANIFEST", {690, 60, 330, 270});
    win.close_box = 1;
    wn_add_text(win, 0, {20, 20, 280, 150}, WN_FRAMED, TEXT);
    wn_add_editable_text(win, 1, {20, 196, 280, 48}, description, 4'999);
}

static void build_view(WNT_win& win) {
    wn_set_window(win, "SELECTED PLANETARY BODY", {560, 470, 330, 300});
    win.close_box = 1;
    wn_add_draw_area(win, 0, {15, 24, 300, 248}, WN_FRAMED, draw_view, nullptr);
}

// The anchor says that the x positions are the middles of the buttons.
static void build_options(WNT_win& win) {
    wn_set_window(win, "OPTIONS", {780, 600, 390, 330}, {80, 50});
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 330, 270}, WN_FRAMED, nullptr);
    const char* const left[] = {"VIDEO",         "WINDOWS", "DIAGNOSTICS",       "MUSIC",
                                "SOUND EFFECTS", "INPUT",   "KEYBOARD MAPPINGS", "SPACECRAFT SKIN",
                                "PREFERENCES"};
    for (int i = 0; i < 9; ++i) wn_add_button(p, i, left[i], 90, 40 + 20 * i, 140).anchor = WN_CENTRE;
    wn_add_button(p, 9, "LOAD GAME", 240, 40, 140).anchor = WN_CENTRE;
    wn_add_button(p, 10, "RECYCLE BIN", 240, 60, 140).anchor = WN_CENTRE;
    wn_add_button(p, 11, "RESTART GAME", 240, 180, 140).anchor = WN_CENTRE;
    wn_add_push_button(p, 12, "QUIT", 240, 200, 140).anchor = WN_CENTRE;
    wn_add_push_button(p, 13, "RESUME", 90, 240, 140).anchor = WN_CENTRE;
}

static void click(WNT_win** windows, int count, int x, int y) {
    for (int pressed : {1, 0}) {
        di_prev_mouse_state = di_mouse_state;
        di_mouse_state.buttons[DI_LEFT] = uint8_t(pressed);
        ct_prev_cursor_x = ct_cursor_x = x;
        ct_prev_cursor_y = ct_cursor_y = y;
        wn_take_keys();
        wn_table_get_user_input(windows, count);
    }
}

static int finish(const std::string& file) {
    wn_draw_mouse_pointer();
    save_picture(file);
    d3d_close();
    return 0;
}

static void draw_background() {
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_set_proj_transform();
    d3d_clear_picture(0);
    draw_sphere(400, 300, 0.5f, 0.65f, 0.9f);
}

static int draw_help(const std::string& file, int page) {
    mg_init();
    hl_init();
    mg_add_message("Promotion", "Police",
                   "Congratulations ! Your recent outstanding record has\nearned your promotion.");
    mg_add_message("System Explored", "Royal Society", "System Sol explored");
    mg_set_current_message(1);
    WNT_win* messages = wn_new_window("inspect");
    mg_create_msg_win(*messages, nullptr);
    hl_help_win->panes[0].components[0].selected = page;
    hl_help_win->panes[0].callback(0, 0);  // as if the player had clicked on this page in the list of topics
    draw_background();
    wn_draw_windows(*messages);
    hl_draw_help_win();
    return finish(file);
}

// windows FILE.png [menu | HELP PAGE]: draws windows with every kind of control. One of the controls shows
// its drop-down list; with "menu", a menu is open instead. With the number of a page, draws this page of the
// help and a window with messages.
int inspect_windows(const Arguments& arguments) {
    constexpr bool WINDOWED = true;
    if (d3d_change_mode({1280, 1024, 32}, WINDOWED)) return 1;
    bm_load_bmp_files();
    ln_init();
    wn_init();
    const std::string extra = arguments.size() > 1 ? arguments[1] : "";
    if (!extra.empty() && extra != "menu") return draw_help(arguments[0], atoi(extra.c_str()));
    for (int i = 0; i < 40; ++i)
        snprintf(rows[i].text, sizeof rows[i].text, "%-12.12s %-12.12s %d",
                 i % 3 ? "Hawk 12" : "Trader Mk II", i % 2 ? "TRADING" : "POLICE", 1'200 + i * i * 377);

    WNT_win* windows[8];
    for (WNT_win*& win : windows) win = wn_new_window("inspect");
    build_view(*windows[0]);
    build_options(*windows[1]);
    build_texts(*windows[2]);
    build_controls(*windows[3]);
    wn_set_window(*windows[4], "FUSELAGE 1 ( MAIN)", {0, 0, 300, 200});
    windows[4]->rolled_up = 1;
    windows[4]->rolled_up_x = 690;
    wn_set_window(*windows[5], "NECK", {0, 0, 300, 200});
    windows[5]->rolled_up = windows[5]->close_box = 1;
    windows[5]->rolled_up_x = 870;
    wn_set_error_window(*windows[6]);
    wn_set_menu_bar(*windows[7]);
    WNT_win& bar = *windows[7];
    wn_add_menu(bar, 20, "MAIN");
    wn_add_menu_item(bar, "OPTIONS     <O>", windows[1]);
    wn_add_menu(bar, 120, "CONTACTS");
    wn_add_menu_item(bar, "LONG RANGE SCANNERS    <L>", windows[0]);
    wn_add_menu_item(bar, "MESSAGES               <M>", windows[0]);
    wn_add_menu_item(bar, "CONTRACTS              <C>", windows[0]);
    WNT_win* table[8];  // a copy, because input and drawing sort the table by depth
    std::copy(windows, windows + 8, table);
    wn_link_windows(table, 8);
    wn_show_error(*windows[6], "Destination out of range \n\nMax distance 8 Parsecs");
    windows[6]->x = 90;
    windows[6]->y = 700;

    // Opens the menu CONTACTS, or the drop-down list of the choice "Method", and points at one of its rows.
    const bool menu = extra == "menu";
    if (menu)
        click(table, 8, 130, 8);
    else
        click(table, 8, 150, 284);
    ct_cursor_x = menu ? 150 : 180;
    ct_cursor_y = menu ? 42 : 300;

    draw_background();
    wn_draw_window_table(table, 8);
    return finish(arguments[0]);
}
