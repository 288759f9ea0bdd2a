#include "starmap/galaxy_edit_win.h"

#include <cstring>
#include <span>
#include <string>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "galaxy/galaxy_edit_load.h"
#include "planets/planet.h"
#include "starmap/galaxy_edit_pages.h"
#include "starmap/galaxy_win.h"
#include "starmap/star_panels.h"
#include "starmap/system_preview.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

WNT_win *gledwn_system_win, *gledwn_option_win, *gledwn_error_win, *gledwn_menubar_win;
static WNT_win* gledwn_windows[4];  // these four windows; drawing sorts them from back to front

static char identity_text[GLIN_BLOCK];  // names and figures of the star
// true: the player has clicked on a window in this frame. The function that draws the small pictures of all
// bodies then selects the body under the mouse pointer.
static bool clicked;
static bool gledwn_rotate = true;    // the selected body turns
static int32_t gledwn_rotate_angle;  // angle of a body that doesn't turn, thousandths of a degree
static int edited_body;  // selected again when the player returns from the galactic map to the editor

// ---- the pages

namespace {
static const struct Page {
    int button;  // slot of the button that opens the page
    const char* caption;
    bool has_settings;  // true: changes on the page only take effect with its button "APPLY SETTINGS"
    void (*show)();
    bool (*offered)(const PLT_planet& body);  // returns whether this body has the page
} PAGES[] = {
    // clang-format off
    {GLEDWN_DESCRIPTION, "Description", false, gledwn_show_description_page, [](auto&) { return true; }},
    {GLEDWN_NEBULA,      "Nebula",      false, gledwn_show_nebula_page,
     [](auto& b) { return b.body_id == 0; }},
    // gl_first_moon is also the number of planets + 1.
    {GLEDWN_ADD_PLANET,  "Add Planet",  false, gledwn_show_add_planet_page,
     [](auto& b) { return b.body_id == 0 && gl_first_moon <= GLED_MAX_PLANETS; }},
    {GLEDWN_DETAILS,     "Details",     true,  gledwn_show_details_page,
     [](auto& b) { return b.body_id > 0; }},
    {GLEDWN_TEXTURE,     "Texture",     true,  gledwn_show_texture_page,
     [](auto& b) { return b.body_id > 0; }},
    {GLEDWN_RING,        "Ring",        true,  gledwn_show_ring_page,
     [](auto& b) { return pl_is_gas_giant(b.type); }},
    {GLEDWN_ATMOSPHERE,  "Atmosphere",  true,  gledwn_show_atmos_page,       pl_has_air},
    {GLEDWN_ADD_MOON,    "Add Moon",    false, gledwn_show_add_moon_page,    gled_can_add_moon},
    // clang-format on
};
}  // namespace

static const Page* open_page = PAGES;
static std::string applied_settings;  // settings of the open page when it was opened or last applied

// Returns the values of all controls of the open page as one text, to find out whether the player has changed
// something.
static std::string list_settings() {
    std::string settings;
    for (const WNT_component& c :
         std::span(gledwn_system_win->panes[GLEDWN_PAGE_PANE].components, WN_MAX_COMPONENTS))
        if (wn_in_use(c))
            settings += std::to_string(wn_get_value(c.value)) + " " + std::to_string(c.selected) + " " +
                        (c.text ? c.text : "") + "\n";
    return settings;
}

static bool has_new_settings() {
    return open_page->has_settings && list_settings() != applied_settings;
}

static void show_page(int button) {
    WNT_component* buttons = gledwn_system_win->panes[GLEDWN_BUTTON_PANE].components;
    // The page "Nebula" shows a nebula in place of the selected body. When the player leaves this page, the
    // body is painted again.
    if (wn_in_use(buttons[GLEDWN_NEBULA]) && buttons[GLEDWN_NEBULA].lit) gl_choose_preview_body(gl_sel_body);
    for (const Page& page : PAGES) {
        buttons[page.button].lit = page.button == button;
        if (page.button != button) continue;
        page.show();
        open_page = &page;
        applied_settings = list_settings();
    }
}

// ---- the buttons

static void save() {
    // As if the player had pressed APPLY SETTINGS.
    if (has_new_settings())
        gledwn_system_win->panes[GLEDWN_PAGE_PANE].callback(GLEDWN_PAGE_PANE, GLEDWN_APPLY);
    if (const GLEDT_refusal refusal = gled_save_system()) gledwn_show_error(refusal);
}

static void show_angle_slider() {
    WNT_pane& p = gledwn_system_win->panes[GLEDWN_BUTTON_PANE];
    WNT_component& slider = wn_add_slider(p, GLEDWN_ANGLE, "Y Rotation Angle", 595, 18, 135,
                                          &gledwn_rotate_angle, 0, MT_TURN, 1'000);
    if (gledwn_rotate) slider.kind = WN_FREE;  // hides the slider
}

static void gledwn_buttons_cb(int, int component) {
    switch (component) {
        case GLEDWN_SAVE: save(); break;
        case GLEDWN_DELETE: gledwn_finish_change(gled_delete_body(gl_sel_body)); break;
        case GLEDWN_ROTATE: show_angle_slider(); break;
        case GLEDWN_ANGLE: break;  // the slider has changed its variable
        default: show_page(component);
    }
}

void gledwn_select_body(int n) {
    constexpr int Y = 18;  // pixels; each button has x, Y and a width
    gl_choose_preview_body(edited_body = n);
    WNT_pane& p = wn_add_components(*gledwn_system_win, GLEDWN_BUTTON_PANE, {15, 224, 700, 38}, WN_BARE,
                                    gledwn_buttons_cb);
    wn_add_button(p, GLEDWN_SAVE, "SAVE", 0, Y, 44);
    int x = 48;
    if (n > 0) {  // the player can neither delete the sun nor stop its turning
        wn_add_button(p, GLEDWN_DELETE, "DELETE", x, Y, 54);
        x += 58;
        wn_add_check_box(p, GLEDWN_ROTATE, "ROTATE ", 515, Y, &gledwn_rotate);
        show_angle_slider();
    }
    x += 10;
    for (const Page& page : PAGES) {
        if (!page.offered(gl_planets[n])) continue;
        const int width =
            int(strlen(ln_window_text(gledwn_system_win->name, page.caption))) * wn_char_width + 12;
        wn_add_push_button(p, page.button, page.caption, x, Y, width);
        x += width + 4;
    }
    show_page(n == 0 ? GLEDWN_DESCRIPTION : GLEDWN_DETAILS);
}

// ---- the system

int gledwn_det_changed_star() {
    gled_show_system(GLED_EDITED_SYSTEM);
    const bool changed = gled_has_been_opened && (has_new_settings() || gled_is_changed());
    return changed ? gl_planets[0].star_index : -1;
}

// Builds the models and textures of the system in gl_planets again, because the galactic map may have
// replaced them by those of another system.
static void show_changed_system() {
    gl_build_preview_models();
    gl_choose_preview_body(edited_body);
    // On this page the editor shows a nebula in place of the body.
    if (open_page->button == GLEDWN_NEBULA) gledwn_show_nebula_page();
}

void gledwn_load_planet_system(int star) {
    UT_TRACE("Generating Planetary System");
    gledwn_system_win->hidden = 0;
    if (star == gledwn_det_changed_star()) return show_changed_system();
    gl_load_preview(star);
    glin_draw_star_identity(star, identity_text);
    gledwn_select_body(0);  // the sun
    gled_note_system();     // from now on the editor notices changes
    if (gledld_file_failed)
        gledwn_show_error(
            "The file of this star can't be used.\nSAVE would replace it.\nerror_fl.txt tells why.");
}

void gled_apply_body() {
    gl_build_preview_models();
    gl_choose_preview_body(gl_sel_body);
    applied_settings = list_settings();
}

void gledwn_finish_change(GLEDT_refusal refusal) {
    if (refusal) return gledwn_show_error(refusal);
    gl_build_preview_models();
    gledwn_select_body(0);
}

static void gledwn_sys_win_da_cb(WNT_pane&, int x, int y) {
    const int body = gl_draw_preview_strip(x, y);
    if (body != -1 && clicked &&
        wnut_det_top_window(*gledwn_system_win, ct_cursor_x, ct_cursor_y) == gledwn_system_win)
        gledwn_select_body(body);
}

static void gledwn_preview_da_cb(WNT_pane&, int x, int y) {
    const bool is_still = !gledwn_rotate && gl_sel_body > 0;
    constexpr int SHIFT = 25;  // pixels to the left; the pane cuts off the left edge of the view
    gl_draw_preview_body(x - SHIFT, y, GL_PAGE_BODY, is_still ? &gledwn_rotate_angle : nullptr);
}

// ---- the windows

static void create_system_window(WNT_win& win) {
    // Each box is x, y, width and height, in pixels.
    wn_set_window(win, "SELECTED SYSTEM", {30, 60, 760, 500});
    wn_add_text(win, 0, {20, 16, 750, 62}, WN_BARE, identity_text);
    wn_add_draw_area(win, 1, {20, 75, 750, 150}, WN_BARE, gledwn_sys_win_da_cb, nullptr);
    wn_add_draw_area(win, 2, {518, 254, 290, 290}, WN_BARE, gledwn_preview_da_cb, nullptr);
}

void gledwn_window_init() {
    gledwn_windows[0] = gledwn_system_win = wn_new_window("gledwn_system_win");
    gledwn_windows[1] = gledwn_option_win = wn_new_window("gledwn_option_win");
    gledwn_windows[2] = gledwn_error_win = wn_new_window("gledwn_error_win");
    gledwn_windows[3] = gledwn_menubar_win = wn_new_window("gledwn_menubar_win");

    create_system_window(*gledwn_system_win);
    constexpr int OPTIONS_HEIGHT = 340;  // pixels
    glwn_create_option_win(*gledwn_option_win, OPTIONS_HEIGHT);
    wn_set_error_window(*gledwn_error_win);
    wn_set_closable({gledwn_system_win, gledwn_option_win});
    gledwn_system_win->hidden = 0;  // open from the start, though wn_set_closable has just hidden it
    // The menu bar opens the options. The letter in angle brackets is a key that also opens them.
    wn_set_menu_bar(*gledwn_menubar_win, kb_galaxy_keys);
    wn_add_menu(*gledwn_menubar_win, 20, "MAIN");
    wn_add_menu_item(*gledwn_menubar_win, "OPTIONS     <O>", gledwn_option_win);
    wn_link_windows(gledwn_windows, int(std::size(gledwn_windows)));
}

void gledwn_draw_edit_win() {
    // A jump sets this to false, but the editor stays open if the player is typing. So set it in each frame.
    gled_has_been_opened = true;
    if (op_options_active) return;  // the options menu of the game is open
    wn_draw_window_table(gledwn_windows, int(std::size(gledwn_windows)));
    clicked = false;
}

bool gledwn_win_get_user_input() {
    UT_TRACE("Start Get Galactic User Input");
    const bool taken = wn_table_get_user_input(gledwn_windows, int(std::size(gledwn_windows)));
    clicked = taken && di_button_pressed(DI_LEFT);
    return taken;
}

void gledwn_show_error(const char* message) {
    wn_show_error(*gledwn_error_win, ln_text(message));
}
