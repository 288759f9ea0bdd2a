#include "starmap/galaxy_win.h"

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "screens/message_win.h"
#include "screens/mission_win.h"
#include "screens/scanner/scanner.h"
#include "ships/hw_ship.h"
#include "starmap/galactic_map.h"
#include "starmap/life_pages.h"
#include "starmap/star_labels.h"
#include "starmap/star_panels.h"
#include "starmap/system_preview.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

WNT_win *glwn_system_win, *glwn_planet_win, *glwn_option_win, *glwn_error_win, *glwn_ship_win, *glwn_msg_win,
    *glwn_mission_win, *glwn_menubar_win;
static WNT_win* glwn_windows[8];  // these eight windows; drawing sorts them from back to front

// ---- the system and its bodies

static char glwn_system_text[GLIN_BLOCK], glwn_details_text[GLIN_PANEL];
static int hovered_body = -1;  // the body whose small picture is under the mouse pointer, -1 none
// true: the player has clicked on a window in this frame. The function that draws the small pictures of all
// bodies then opens the details of the body under the mouse pointer.
static bool clicked;

// A trading computer knows only the current system, an enhanced trading computer all human systems.
static bool shows_market(int star) {
    const int32_t* equipment = hwsh_player().equipment;
    return sl_det_system_race(star) == SL_HUMAN &&
           (equipment[HWSH_ENHANCED_TRADING_COMPUTER] > 0 ||
            (equipment[HWSH_TRADING_COMPUTER] > 0 && star == sl_cur_star_id));
}

void glwn_load_planet_system(int star) {
    gled_show_system(GLED_MAP_SYSTEM);  // keeps unsaved changes in the system editor
    gl_load_preview(star);
    glin_draw_star_identity(star, glwn_system_text);
    glwn_system_win->hidden = 0;
    glwn_planet_win->hidden = 1;
}

enum { VIEW = 2, PAGE = 3, BUTTONS = 4 };       // panes of the window with a body's details
enum { DETAILS = 10, FLORA = 40, FAUNA = 50 };  // slots of the buttons in this window, which open the pages
constexpr WNT_box PAGE_PLACE = {20, 60, 350, 250};
static GLT_page gledwn_page_mode = GL_PAGE_BODY;  // what the window's picture shows: body, plant or animal

static void choose_tab(int chosen, GLT_page picture) {
    gledwn_page_mode = picture;
    for (const int tab : {DETAILS, FLORA, FAUNA})
        glwn_planet_win->panes[BUTTONS].components[tab].lit = tab == chosen;
}

static void glwn_show_details_page() {
    wn_add_text(*glwn_planet_win, PAGE, PAGE_PLACE, WN_FRAMED, glwn_details_text);
    choose_tab(DETAILS, GL_PAGE_BODY);
}

// The window has two panes with buttons: BUTTONS opens pages, PAGE is the page with plants or animals.
static void glwn_planet_win_cb(int pane, int component) {
    // The star's number in the Hipparcos catalogue. Plants and animals are generated from this number.
    const int32_t hip = gl_galaxy_db[gl_planets[gl_sel_body].star_index].hip;
    const auto new_list = []() -> WNT_pane& {  // replaces the page by an empty list
        return wn_add_components(*glwn_planet_win, PAGE, PAGE_PLACE, WN_FRAMED, glwn_planet_win_cb);
    };
    if (pane == PAGE) {
        if (gledwn_page_mode == GL_PAGE_FLORA)
            gl_choose_plant(glwn_planet_win->panes[PAGE], component, hip, gl_sel_body);
        if (gledwn_page_mode == GL_PAGE_FAUNA)
            gl_choose_animal(glwn_planet_win->panes[PAGE], component, hip, gl_sel_body);
    } else if (component == DETAILS) {
        glwn_show_details_page();
    } else if (component == FLORA) {
        gl_show_flora_page(new_list(), hip, gl_sel_body);
        choose_tab(FLORA, GL_PAGE_FLORA);
    } else if (component == FAUNA) {
        gl_show_fauna_page(new_list(), hip, gl_sel_body);
        choose_tab(FAUNA, GL_PAGE_FAUNA);
    }
}

static void show_body(int n) {
    gl_choose_preview_body(n);  // paints the enlarged picture of the body
    PLT_planet& body = gl_planets[n];
    // Only the stations of the current system exist. If the window shows this system, note the slot of the
    // body's station: then the list of goods shows what the station has in stock now.
    const PLT_planet* present = gled_find_present_body(n);
    body.station_slot = present ? present->station_slot : -1;
    const auto write_page = n == 0 ? glin_draw_star_physics : glin_draw_planet_physics;
    write_page(body.star_index, body, shows_market(body.star_index), glwn_details_text);
    WNT_pane& buttons =
        wn_add_components(*glwn_planet_win, BUTTONS, {10, 20, 350, 40}, WN_BARE, glwn_planet_win_cb);
    // The numbers are x, y and width of each button, in pixels.
    wn_add_push_button(buttons, DETAILS, "Details", 10, 10, 60);
    if (body.type == PL_LIFE && gldb_det_planet_explored(body.star_index, n)) {
        wn_add_push_button(buttons, FLORA, "Flora", 80, 10, 60);
        wn_add_push_button(buttons, FAUNA, "Fauna", 150, 10, 60);
    }
    glwn_show_details_page();
    wnut_show_beside(*glwn_planet_win, *glwn_system_win);
}

static void glwn_sys_win_da_cb(WNT_pane&, int x, int y) {
    const int body = gl_draw_preview_strip(x, y);
    // Another window may cover the row of bodies.
    if (body == -1 || wnut_det_top_window(*glwn_system_win, ct_cursor_x, ct_cursor_y) != glwn_system_win)
        return;
    hovered_body = body;
    if (clicked) show_body(body);
}

static void glwn_planet_win_da_cb(WNT_pane&, int x, int y) {
    gl_draw_preview_body(x, y, gledwn_page_mode);
}

// ---- the options

static char gl_find_text[31];  // the star that the player is searching for
constexpr int FIND = 30;       // slot of the button that searches

static void glwn_option_cb(int, int component) {
    if (component != FIND) return;
    ut_lower_case(gl_find_text);
    const int star = gldb_find_star_name(gl_find_text);
    if (star != -1) gl_show_found_star(star);
}

void glwn_create_option_win(WNT_win& win, int height) {
    wn_set_window(win, "OPTIONS", {20, 60, 360, height});
    WNT_pane& p = wn_add_components(win, 0, {20, 20, 320, 220}, WN_FRAMED, glwn_option_cb);
    // Each control: its index in the pane, caption, x, y, for some the width, and the variable that the
    // player changes. Spins and sliders also have a least value, a greatest value and a step.
    wn_add_check_box(p, 10, "LOCK TO SELECTED SYSTEM", 10, 10, &gl_lock_system);
    wn_add_check_box(p, 11, "DISPLAY LABELS         ", 10, 30, &gl_show_labels);
    wn_add_check_box(p, 12, "SNAP TO SELECTED STAR  ", 10, 50, &gl_snap_to_star);
    wn_add_text_field(p, 31, "FIND SYSTEM", 10, 90, gl_find_text, sizeof gl_find_text - 1);
    wn_add_button(p, FIND, "FIND", 248, 90, WN_FIT_CAPTION);
    wn_add_spin(p, 40, "Vertical Offset", 10, 130, 250, &gl_v_offset, -400, 400, 1);
    wn_add_slider(p, 20, "STAR SCAN RADIUS", 10, 170, 250, &gl_scan_radius, 1, 8, 0.1);
}

// ---- all windows

static void glwn_msg_win_cb(int pane, int component) {
    mg_msg_win_cb(*glwn_msg_win, pane, component);
}

static void glwn_mission_win_cb(int pane, int component) {
    miwn_win_get_user_input(*glwn_mission_win, pane, component);
}

static void build_system() {
    wn_set_window(*glwn_system_win, "SELECTED SYSTEM", {20, 40, 760, 240});
    wn_add_text(*glwn_system_win, 0, {20, 16, 750, 62}, WN_BARE, glwn_system_text);
    wn_add_draw_area(*glwn_system_win, 1, {20, 75, 750, 150}, WN_BARE, glwn_sys_win_da_cb, nullptr);
}

static void build_planet() {
    wn_set_window(*glwn_planet_win, "SELECTED PLANETARY BODY", {30, 60, 700, 285});
    wn_add_draw_area(*glwn_planet_win, VIEW, {390, 15, 270, 270}, WN_BARE, glwn_planet_win_da_cb, nullptr);
}

void glwn_window_init() {
    const struct {
        WNT_win*& win;
        const char* log_name;
    } made[] = {{glwn_system_win, "glwn_system_win"},   {glwn_planet_win, "glwn_planet_win"},
                {glwn_option_win, "glwn_option_win"},   {glwn_error_win, "glwn_error_win"},
                {glwn_ship_win, "glwn_ship_win"},       {glwn_msg_win, "glwn_msg_win"},
                {glwn_mission_win, "glwn_mission_win"}, {glwn_menubar_win, "glwn_menubar_win"}};
    int count = 0;
    for (const auto& m : made) glwn_windows[count++] = m.win = wn_new_window(m.log_name);
    build_system();
    build_planet();
    constexpr int OPTIONS_HEIGHT = 280;  // pixels
    glwn_create_option_win(*glwn_option_win, OPTIONS_HEIGHT);
    wn_set_error_window(*glwn_error_win);
    lr_create_scanner_page(*glwn_ship_win);
    mg_create_msg_win(*glwn_msg_win, glwn_msg_win_cb);
    miwn_create_contracts_win(*glwn_mission_win, glwn_mission_win_cb);
    wn_set_closable(
        {glwn_system_win, glwn_planet_win, glwn_option_win, glwn_ship_win, glwn_msg_win, glwn_mission_win});
    glwn_system_win->hidden = 0;  // open from the start, though wn_set_closable has just hidden it
    // The menu bar opens the windows. A letter in angle brackets is a key that also opens the window, and the
    // numbers are the x of each menu.
    wn_set_menu_bar(*glwn_menubar_win, kb_galaxy_keys);
    wn_add_menu(*glwn_menubar_win, 20, "MAIN");
    wn_add_menu_item(*glwn_menubar_win, "OPTIONS     <O>", glwn_option_win);
    wn_add_menu(*glwn_menubar_win, 120, "CONTACTS");
    wn_add_menu_item(*glwn_menubar_win, "LONG RANGE SCANNERS    <L>", glwn_ship_win);
    wn_add_menu_item(*glwn_menubar_win, "MESSAGES               <M>", glwn_msg_win);
    wn_add_menu_item(*glwn_menubar_win, "CONTRACTS              <C>", glwn_mission_win);
    wn_link_windows(glwn_windows, count);
}

void glwn_draw_galaxy_win() {
    if (op_options_active) return;  // the options menu of the game is open
    hovered_body = -1;
    wn_draw_window_table(glwn_windows, int(std::size(glwn_windows)));
    lr_select_object(*glwn_ship_win);  // brings the scanner up to date
    if (hovered_body > 0)              // body 0, the sun, gets no label
        gl_draw_planet_label(gl_planets[hovered_body], ct_cursor_x, ct_cursor_y);
    clicked = false;
}

bool glwn_win_get_user_input() {
    UT_TRACE("Start Get Galactic User Input");
    const bool taken = wn_table_get_user_input(glwn_windows, int(std::size(glwn_windows)));
    clicked = taken && di_button_pressed(DI_LEFT);
    return taken;
}

void glwn_show_error(const char* message) {
    wn_show_error(*glwn_error_win, ln_text(message));
}
