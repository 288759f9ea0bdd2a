// solar_map_body_win.cpp: the window with the details of one body of the current system. Its pages are about
// the body, its cities, station, plants and animals. Beside the page the body turns, and buttons start the
// autopilot.
#include <cstdio>
#include <cstring>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "galaxy/exploration.h"
#include "galaxy/star_names.h"
#include "player/target.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "render/render_station.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "starmap/body_view.h"
#include "starmap/life_pages.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"
#include "starmap/solar_map_win.h"
#include "starmap/star_panels.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

int slmpwn_shown_body;
static GLT_page slmpwn_page = GL_PAGE_BODY;  // what the picture shows: the body, a station, plant or animal
static int slmpwn_sel_city = -1;             // index of the chosen city, -1 none
static int32_t slmpwn_rotate = 1;            // 1: the body turns; 0: the player turns it with a slider
static int32_t slmpwn_rotation;              // how far the body has turned, thousandths of a degree
static char slmpwn_details_text[GLIN_PANEL], slmpwn_city_text[GLIN_PANEL], slmpwn_stations_text[GLIN_PANEL];

static bool has_trading_computer() {
    const int32_t* equipment = hwsh_player().equipment;
    return equipment[HWSH_TRADING_COMPUTER] > 0 || equipment[HWSH_ENHANCED_TRADING_COMPUTER] > 0;
}

// `empty_lines` leave room below the text.
static void end_with_market(char text[GLIN_PANEL], const ECT_market& market, const char* empty_lines) {
    if (has_trading_computer()) glin_draw_market_list(market, text);
    strncat(text, empty_lines, GLIN_PANEL - 1 - strlen(text));
}

// ---- pages

enum { BUTTONS = 1, VIEW = 2, TEXT = 3, LIST = 4 };  // panes of the window
// Slots of the controls in the pane BUTTONS: the autopilot's button, a tab for each page, and a check box and
// a slider that turn the body.
enum {
    AUTOPILOT = 5,
    DETAILS = 10,
    CITIES = 20,
    STATIONS = 30,
    FLORA = 40,
    FAUNA = 50,
    ROTATE = 60,
    ROTATION = 61
};
// Slots of the controls in the pane LIST: up to six cities that can be chosen, the autopilot's buttons, and
// the names of further cities.
constexpr int FIRST_CITY = 10, CITY_BUTTONS = 6, CITY_AUTOPILOT = 19, STATION_AUTOPILOT = 20, FIRST_NAME = 25;

static void set_text(const char* text, int y, int height) {
    wn_add_text(*slmpwn_planet_win, TEXT, {20, y, 350, height}, WN_FRAMED, text);
}

static void choose_tab(int chosen, GLT_page picture) {
    slmpwn_page = picture;
    WNT_pane& pane = slmpwn_planet_win->panes[BUTTONS];
    for (const int tab : {DETAILS, CITIES, STATIONS, FLORA, FAUNA}) pane.components[tab].lit = tab == chosen;
}

static void slmpwn_show_details_page() {
    set_text(slmpwn_details_text, 80, 250);
    slmpwn_planet_win->panes[LIST].kind = WN_NO_PANE;
    choose_tab(DETAILS, GL_PAGE_BODY);
}

static void slmpwn_planet_win_cb(int pane, int component);

// The first six cities have buttons, and the player can fly to them by autopilot. Further cities are only
// named.
static void slmpwn_show_cities_page() {
    slmpwn_sel_city = -1;
    set_text(slmpwn_details_text, 80, 90);
    WNT_pane& list =
        wn_add_components(*slmpwn_planet_win, LIST, {20, 180, 350, 90}, WN_FRAMED, slmpwn_planet_win_cb);
    const PLT_planet& body = pl_planets[slmpwn_shown_body];
    for (int i = 0; i < body.city_count; ++i) {
        const int y = 10 + 20 * i;
        if (i < CITY_BUTTONS)
            wn_add_push_button(list, FIRST_CITY + i, body.cities[i].name, 10, y, 150);
        else
            wn_add_label(list, FIRST_NAME + i - CITY_BUTTONS, body.cities[i].name, 16, y);
    }
    choose_tab(CITIES, GL_PAGE_BODY);
}

static WNT_pane& show_long_list() {
    slmpwn_planet_win->panes[TEXT].kind = WN_NO_PANE;
    return wn_add_components(*slmpwn_planet_win, LIST, {20, 80, 350, 240}, WN_FRAMED, slmpwn_planet_win_cb);
}

static void slmpwn_show_flora_page() {
    gl_show_flora_page(show_long_list(), sl_cur_hip_id, slmpwn_shown_body);
    choose_tab(FLORA, GL_PAGE_FLORA);
}

static void slmpwn_show_fauna_page() {
    gl_show_fauna_page(show_long_list(), sl_cur_hip_id, slmpwn_shown_body);
    choose_tab(FAUNA, GL_PAGE_FAUNA);
}

static void choose_city(int city) {
    slmpwn_sel_city = city;
    const PLT_city& record = pl_planets[slmpwn_shown_body].cities[city];
    snprintf(slmpwn_city_text, sizeof slmpwn_city_text, "\n%s ", record.name);
    end_with_market(slmpwn_city_text, record.market, "\n\n\n\n\n\n\n\n");
    set_text(slmpwn_city_text, 80, 90);
    WNT_pane& list = slmpwn_planet_win->panes[LIST];
    for (int i = 0; i < CITY_BUTTONS; ++i) list.components[FIRST_CITY + i].lit = i == city;
    wn_add_button(list, CITY_AUTOPILOT, "AUTO PILOT TO CITY", 170, 10, WN_FIT_CAPTION);
}

static void slmpwn_show_stations_page() {
    const PLT_planet& body = pl_planets[slmpwn_shown_body];
    char name[GL_PLANET_NAME_SIZE];
    gldb_det_planet_name(sl_cur_star_id, body, name);
    char* const text = slmpwn_stations_text;
    snprintf(text, GLIN_PANEL, "\n%s %s", ln_text("Space Station Orbiting"), name);
    end_with_market(text, hwst_stations[body.station_slot].market, "\n\n");
    set_text(text, 80, 100);
    WNT_pane& list =
        wn_add_components(*slmpwn_planet_win, LIST, {20, 190, 350, 40}, WN_FRAMED, slmpwn_planet_win_cb);
    wn_add_button(list, STATION_AUTOPILOT, "AUTO PILOT TO SPACE STATION", 10, 10, WN_FIT_CAPTION);
    choose_tab(STATIONS, GL_PAGE_STATION);
}

static void show_rotation_slider() {
    WNT_pane& pane = slmpwn_planet_win->panes[BUTTONS];
    if (slmpwn_rotate)
        pane.components[ROTATION].kind = WN_FREE;  // hides the slider
    else
        wn_add_slider(pane, ROTATION, "", 300, 10, 60, &slmpwn_rotation, 0, MT_TURN, 1'000);
}

static void slmpwn_show_star() {
    glin_draw_star_physics(sl_cur_star_id, pl_planets[0], has_trading_computer(), slmpwn_details_text);
    wn_clear_components(slmpwn_planet_win->panes[BUTTONS]);
    set_text(slmpwn_details_text, 20, 250);
    slmpwn_planet_win->panes[LIST].kind = WN_NO_PANE;
}

static void slmpwn_show_planet(int n) {
    const PLT_planet& body = pl_planets[n];
    glin_draw_planet_physics(sl_cur_star_id, body, has_trading_computer(), slmpwn_details_text);
    WNT_pane& pane = slmpwn_planet_win->panes[BUTTONS];
    wn_clear_components(pane);
    wn_add_button(pane, AUTOPILOT, "AUTO PILOT TO PLANET", 10, 10, 200);  // x, y and width, in pixels
    int x = 10;
    const auto add_tab = [&pane, &x](int tab, const char* caption) {  // to the right of the previous tab
        constexpr int Y = 30, WIDTH = 60, GAP = 10;
        wn_add_push_button(pane, tab, caption, x, Y, WIDTH);
        x += WIDTH + GAP;
    };
    add_tab(DETAILS, "Details");
    if (gldb_det_planet_explored(sl_cur_star_id, n)) {
        if (body.city_count > 0) add_tab(CITIES, "Cities");
        if (body.station_slot != -1) add_tab(STATIONS, "Stations");
        if (body.type == PL_LIFE) {
            add_tab(FLORA, "Flora");
            add_tab(FAUNA, "Fauna");
        }
    }
    wn_add_check_box(pane, ROTATE, "ROTATE ", 220, 10, &slmpwn_rotate);
    show_rotation_slider();
    slmpwn_show_details_page();
}

void slmpwn_show_body(int n) {
    if (n < 0 || n >= pl_planet_count) return;
    slmpwn_shown_body = n;
    slmpwn_sel_city = -1;
    if (n == 0)
        slmpwn_show_star();
    else
        slmpwn_show_planet(n);
    slmp_request_picture(n);  // a finer texture of the body is painted in the next frames
    wnut_show_beside(*slmpwn_planet_win, *slmpwn_system_win);
}

// ---- the autopilot

static void request_autopilot() {
    slmpwn_show_result(hwshnv_auto_pilot_request(hwsh_player()));
}

// `type` is TG_PLANET or TG_CITY. Unlike tg_set_target, this function doesn't change tg_lock_counter.
static void fly_to(uint8_t type) {
    tg_target_type = type;
    tg_target_planet = slmpwn_shown_body;
    tg_target_object = pl_planets[slmpwn_shown_body].object;
    request_autopilot();
}

static void fly_to_station() {
    tg_target_station = pl_planets[slmpwn_shown_body].station_slot;
    tg_set_target(TG_STATION, nullptr);  // null: a target station is found by tg_target_station
    request_autopilot();
}

static void press_main_button(int button) {
    switch (button) {
        case AUTOPILOT:
            tg_lock_counter = 0;  // the weapon sight must lock on again
            fly_to(TG_PLANET);
            break;
        case DETAILS: slmpwn_show_details_page(); break;
        case CITIES: slmpwn_show_cities_page(); break;
        case STATIONS: slmpwn_show_stations_page(); break;
        case FLORA: slmpwn_show_flora_page(); break;
        case FAUNA: slmpwn_show_fauna_page(); break;
        case ROTATE: show_rotation_slider(); break;
    }
}

static void press_page_button(int component) {
    if (slmpwn_page == GL_PAGE_STATION && component == STATION_AUTOPILOT) fly_to_station();
    if (slmpwn_page == GL_PAGE_FLORA)
        gl_choose_plant(slmpwn_planet_win->panes[LIST], component, sl_cur_hip_id, slmpwn_shown_body);
    if (slmpwn_page == GL_PAGE_FAUNA)
        gl_choose_animal(slmpwn_planet_win->panes[LIST], component, sl_cur_hip_id, slmpwn_shown_body);
    // Only the page with the cities has buttons in these slots.
    if (component >= FIRST_CITY && component < FIRST_CITY + CITY_BUTTONS) choose_city(component - FIRST_CITY);
    if (component == CITY_AUTOPILOT && slmpwn_sel_city != -1) {
        tg_target_city = slmpwn_sel_city;
        fly_to(TG_CITY);
    }
}

static void slmpwn_planet_win_cb(int pane, int component) {
    if (pane == BUTTONS) press_main_button(component);
    if (pane == LIST) press_page_button(component);
}

// ---- the picture of the planet or moon, which turns

constexpr int32_t TILT = 30'000;     // how far the body is tilted, thousandths of a degree
constexpr uint32_t BLUE = 0x0000df;  // markers of cities and of the autopilot's destination

namespace {
struct View {  // the rectangle of the screen in which the body is drawn
    int left, top, width, height;
    float focal_length;  // pixels
};
struct Place {  // where a point of the body is seen on the screen
    int x, y;
    bool in_front;  // the point lies on the side of the body that can be seen
};
}  // namespace
static Place det_place(const RNT_poly_object& object, const View& view, MTT_vector point) {
    mt_rotate_point(point, object.x_angle, object.y_angle, object.z_angle);
    const float scale = view.focal_length / (object.position.z + point.z);
    // The camera looks along z, so points with a negative z lie on the side of the body that faces the
    // camera.
    return {view.left + view.width / 2 + int(point.x * scale),
            view.top + view.height / 2 + int(point.y * scale), point.z < 0};
}

// Draws a horizontal line from a place on the body to its name at `name_x`. Call this before and after
// drawing the body: so the body covers only lines to places on its far side.
static void draw_connection(const Place& place, int name_x, bool before_body) {
    if (before_body || place.in_front)
        rndd_draw_hline(std::min(name_x, place.x), std::max(name_x, place.x), place.y,
                        op_window_options.text);
}

// Where the vertical lines stand that lead to the name of the chosen city and to the text about the
// destination: pixels from the left edge of the view
constexpr int CITY_LINE = 10, DESTINATION_LINE = 5;
constexpr bool BEFORE_BODY = true, AFTER_BODY = false;

static void draw_city_name(const char* name, const View& view, const Place& city) {
    draw_connection(city, view.left + CITY_LINE, AFTER_BODY);
    rndd_draw_vline(view.left + CITY_LINE, view.top + 10, city.y, op_window_options.text);
    wn_draw_label({name}, view.left, view.top, op_window_options.fill);
}

static void draw_destination(const View& view, const Place& destination) {
    const uint32_t text = op_window_options.text;
    const int bottom = view.top + view.height;
    draw_connection(destination, view.left + DESTINATION_LINE, AFTER_BODY);
    if (destination.in_front) rndd_draw_marker(destination.x, destination.y, text, BLUE);
    rndd_draw_vline(view.left + DESTINATION_LINE, destination.y, bottom - 19, text);
    wn_draw_label({ln_text(SLMP_DESTINATION_TEXT), slmp_det_autopilot_hint()}, view.left - 4, bottom - 14,
                  op_window_options.fill);
}

static void mark_cities(const PLT_planet& body, const RNT_poly_object& object, const View& view) {
    for (int i = 0; i < body.city_count; ++i) {
        const Place p = det_place(object, view, body.cities[i].site_position);
        if (p.in_front) rndd_draw_marker(p.x, p.y, op_window_options.text, BLUE);
    }
}

static int find_pointed_vertex(const PLT_planet& body, const View& view) {
    const RNT_view area = {
        view.left, view.left + view.width, view.top, view.top + view.height, view.focal_length, false};
    return slmp_find_vertex(body, {}, 0, 0, area);  // the camera stands at the origin and isn't turned
}

// If `clicked` is true, returns the vertex of the body that is under the mouse pointer, or -1 if there is
// none.
static int draw_planet(PLT_planet& body, const View& view, bool clicked) {
    // Height of the view ÷ height of the body with its ring
    const double room = body.ring ? 1 : 1.38;
    RNT_poly_object object = gl_place_body_alone(body, *body.object, room, slmpwn_rotation, TILT), air;
    if (body.atmos_object) air = gl_place_body_alone(body, *body.atmos_object, room, slmpwn_rotation, TILT);
    const GLT_use_drawables drawables(body, &object, body.atmos_object ? &air : nullptr);

    const bool explored = gldb_det_planet_explored(sl_cur_star_id, body.body_id);
    const INT_d3d_poly_def* model = sp_find_model(object.model);
    const bool city = explored && slmpwn_sel_city != -1;
    const bool destination = model && body.body_id == slmp_sel_body && slmp_dest_vertex != -1;
    Place city_place = {}, destination_place = {};
    if (city) city_place = det_place(object, view, body.cities[slmpwn_sel_city].site_position);
    if (destination) {
        const D3DT_vertex& v = model->vertices[slmp_dest_vertex];
        destination_place = det_place(object, view, {v.x, v.y, v.z});
    }
    // Lines from the two places to their names. The body is drawn next, and covers lines to its far side.
    if (city) draw_connection(city_place, view.left + CITY_LINE, BEFORE_BODY);
    if (destination) draw_connection(destination_place, view.left + DESTINATION_LINE, BEFORE_BODY);
    rnsl_render_planet(body);
    if (explored) mark_cities(body, object, view);
    if (city) draw_city_name(body.cities[slmpwn_sel_city].name, view, city_place);
    if (destination) draw_destination(view, destination_place);
    // `drawables` still places the body where it has been drawn.
    return clicked ? find_pointed_vertex(body, view) : -1;
}

static void slmpwn_draw_station_view(const PLT_planet& body) {
    const HWSTT_station& station = hwst_stations[body.station_slot];
    constexpr int SCALE = 1;
    // At this distance the station fills the view.
    rnst_render_station(station, {0, 0, station.radius / WN_VIEW_TANGENT}, RN_FINEST, SCALE, 0,
                        slmpwn_rotation, TILT);
}

static bool is_clicked(const D3DT_view_port& port) {
    const auto [left, top, width, height] = port;
    // Another window may cover this one. The list of the screen's windows begins with slmpwn_system_win.
    return slmpwn_clicked && di_button_pressed(DI_LEFT) && ct_cursor_x > left && ct_cursor_x < left + width &&
           ct_cursor_y > top && ct_cursor_y < top + height &&
           wnut_det_top_window(*slmpwn_system_win, ct_cursor_x, ct_cursor_y) == slmpwn_planet_win;
}

static void draw_page_picture(PLT_planet& body, const WNT_view& view, bool station) {
    constexpr double ROOM = 0.7;  // less than 1: the planet is larger than the view
    gl_draw_backdrop_planet(body, ROOM);
    if (station) slmpwn_draw_station_view(body);
    if (slmpwn_page == GL_PAGE_FLORA) gl_draw_plant(slmpwn_rotation);
    if (slmpwn_page == GL_PAGE_FAUNA) gl_draw_animal(slmpwn_rotation);
    gl_frame_view(view);
}

static void draw_planet_to_click(PLT_planet& body, const WNT_view& view, int x, int y) {
    const bool clicked = is_clicked(view.port) && !pl_is_gas_giant(body.type);  // gas giants have no ground
    const int vertex = draw_planet(
        body, {x, y, GL_LARGE_VIEW, wnut_det_view_height(GL_LARGE_VIEW), view.focal_length}, clicked);
    if (!clicked) return;
    if (slmp_sel_body != slmpwn_shown_body) slmp_select_body(slmpwn_shown_body);
    if (vertex != -1) slmp_dest_vertex = vertex;
}

static void slmpwn_planet_win_da_cb(WNT_pane&, int x, int y) {
    constexpr int32_t STEP = 1'000;  // the body turns by one degree a frame
    PLT_planet& body = pl_planets[slmpwn_shown_body];
    const bool sun = pl_is_sun(body.type);
    const bool station = !sun && slmpwn_page == GL_PAGE_STATION && body.station_slot != -1;
    // The sun has no check box that stops it. A station stands still.
    if (sun || (slmpwn_rotate && !station)) slmpwn_rotation += STEP;
    if (slmpwn_rotation >= MT_TURN) slmpwn_rotation = 0;
    x += GL_LARGE_VIEW_GAP;
    y += GL_LARGE_VIEW_GAP;
    constexpr MTT_vector LIGHT = {};  // at the camera
    const WNT_view view = gl_start_body_view(x, y, GL_LARGE_VIEW, LIGHT);
    if (view.port.width == 0 || !body.object) return;
    if (sun) {
        constexpr double ROOM = 1.2;
        gl_draw_body_alone(body, sl_suns->colour, ROOM, slmpwn_rotation, TILT);
    } else if (slmpwn_page != GL_PAGE_BODY) {
        draw_page_picture(body, view, station);
    } else {
        draw_planet_to_click(body, view, x, y);
    }
}

void slmpwn_create_planet_win() {
    WNT_win& win = *slmpwn_planet_win;
    wn_set_window(win, "SELECTED PLANETARY BODY", {30, 60, 700, 285});
    wn_add_components(win, BUTTONS, {10, 20, 640, 60}, WN_BARE, slmpwn_planet_win_cb);
    wn_add_draw_area(win, VIEW, {390, 15, 270, 270}, WN_BARE, slmpwn_planet_win_da_cb, nullptr);
    set_text(slmpwn_details_text, 80, 250);
}
