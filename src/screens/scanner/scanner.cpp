#include "screens/scanner/scanner.h"

#include <algorithm>
#include <span>

#include "base/utility.h"
#include "player/command_results.h"
#include "player/target.h"
#include "screens/scanner/scanner_lists.h"
#include "screens/scanner/scanner_local.h"
#include "screens/screen.h"
#include "ships/hw_ship.h"
#include "weapons/debris.h"

enum { LIST_PANE, VIEW_PANE, CONTROLS_PANE, SPARE_PANE };
// Slots of the controls in LIST_PANE.
enum { HEADING = 5, LIST = 10, FIRST_SORT = 21, FIND_LABEL = 30, FIND_FIELD, FIND, FIRST_TAB = 40 };

static constexpr int SORTS = 3;  // a page has up to this many buttons that sort its list

namespace {
struct Page {
    const char* tab;      // caption of the button that opens the page
    int analyser;         // equipment that the player's ship needs for the page, -1 none
    const char* heading;  // over the columns of the list
    struct {
        const char* caption;
        int32_t key;  // LR_BY_RANGE and so on
    } sorts[SORTS];   // the buttons that sort the list
    void (*list)();   // writes the rows of the list
    WNT_draw view;    // draws the selected ship, debris or asteroid
};
}  // namespace
// clang-format off
static constexpr Page PAGES[] = {
    {"SPACECRAFT", -1,                     "SHIP         ACTIVITY     RANGE",
     {{"RANGE", LR_BY_RANGE}, {"ACTIVITY", LR_BY_ACTIVITY}, {"SHIP TYPE", LR_BY_SHIP_TYPE}},
     lr_list_ships,     lr_ship_win_da_cb},
    {"DEBRIS",     HWSH_DEBRIS_ANALYSER,   "CONTENTS                MASS RANGE",
     {{"RANGE", LR_BY_RANGE}, {"MASS", LR_BY_MASS}, {"CONTENTS", LR_BY_CONTENTS}},
     lr_list_debris,    lr_debris_win_da_cb},
    {"ASTEROIDS",  HWSH_ASTEROID_ANALYSER, "PRIMARY COMPOSITION          RANGE",
     {{"RANGE", LR_BY_RANGE}, {"COMPOSITION", LR_BY_CONTENTS}, {}},
     lr_list_asteroids, lr_asteroid_win_da_cb},
};
// clang-format on

int32_t lr_scanner_type;
static unsigned offered_pages = 1 << LR_SPACECRAFT;  // bit n: the windows have a tab for page n
static char lr_find_text[8];                         // the registration that the player is looking for

static WNT_win* window_table[8];  // the scanner windows of all screens
static size_t window_count;
static std::span<WNT_win*> windows() {
    return {window_table, window_count};
}

static bool has_tabs() {  // the windows have no tabs if there is only the page of spacecraft
    return offered_pages != 1 << LR_SPACECRAFT;
}

// ---- selection and target

static void make_selection_the_target() {
    if (lr_scanner_type == LR_SPACECRAFT && hwsh_ships[lr_selected].object) tg_choose_ship(lr_selected);
    if (lr_scanner_type == LR_DEBRIS && hwex_debris[lr_selected].type) tg_choose_debris(lr_selected);
    if (lr_scanner_type != LR_ASTEROIDS || size_t(lr_selected) >= frrg_scan_asteroids.size()) return;
    const FRRGT_asteroid& asteroid = *frrg_scan_asteroids[size_t(lr_selected)].asteroid;
    lr_selected_asteroid = frrg_det_identity(asteroid);
    tg_set_target_asteroid(asteroid);
}

// While the page of asteroids is open, the selected asteroid is always the player's target. If the player has
// targeted another asteroid, selects it. If the player has targeted no asteroid, targets the selected one.
static void select_an_asteroid() {
    const FRRGT_asteroid* asteroid = tg_find_target_asteroid();
    if (!asteroid) asteroid = frrg_find_asteroid(lr_selected_asteroid);
    lr_selected = asteroid ? frrg_find_scan_asteroid(*asteroid) : -1;
    make_selection_the_target();
}

// The player may have chosen the target outside of the scanner.
static void select_the_target() {
    if (lr_scanner_type == LR_SPACECRAFT && tg_target_type == TG_SHIP) lr_selected = tg_target_ship;
    if (lr_scanner_type == LR_DEBRIS && tg_target_type == TG_DEBRIS) lr_selected = tg_target_debris;
    if (lr_scanner_type == LR_ASTEROIDS) select_an_asteroid();
}

// Returns the selected row.
static int update_selection() {
    select_the_target();
    for (int row = 0; row < lr_row_count; ++row)
        if (lr_rows[row].value == lr_selected) return row;
    if (!lr_row_count) return -1;
    // The selected object has disappeared from the list. Select the first row, and make its object the
    // target. On the page of spacecraft, this row is the player's own ship, which isn't made the target.
    lr_selected = lr_rows[0].value;
    if (lr_scanner_type != LR_SPACECRAFT) make_selection_the_target();
    return 0;
}

// ---- the page

static int det_rows_that_fit() {
    if (lr_scanner_type != LR_SPACECRAFT) return 33;
    // The page of spacecraft has more controls than the others, so its list is shorter. If there are tabs
    // above the list, they take the room of three rows.
    return has_tabs() ? 17 : 20;
}

// As objects move, their rows change places all the time. So the list only scrolls to the selected row when
// another object has been selected. `list.item` remembers the selected object from call to call.
static void fill_list(WNT_pane& pane, int selected_row) {
    WNT_component& list = pane.components[LIST];
    list.row_count = lr_row_count;
    list.rows_shown = std::min(lr_row_count, det_rows_that_fit());
    list.selected = selected_row;
    // The index of an asteroid changes from frame to frame. So list.item holds the asteroid's identity
    // instead, shortened to 32 bits.
    const bool by_identity = lr_scanner_type == LR_ASTEROIDS && lr_selected >= 0;
    const int32_t item = by_identity ? int32_t(lr_selected_asteroid % INT32_MAX) : lr_selected;
    if (list.item != item) wn_show_list_selection(list);
    list.item = item;
    wn_clamp_list_scroll(list);
    for (int i = 0; i < SORTS; ++i)
        pane.components[FIRST_SORT + i].lit = PAGES[lr_scanner_type].sorts[i].key == lr_sort_key;
}

static void refresh_lists() {
    PAGES[lr_scanner_type].list();
    // Log the selected asteroid before and after update_selection, which may select another asteroid.
    const bool lists_asteroids = lr_scanner_type == LR_ASTEROIDS && lr_row_count;
    const int in_range = int(frrg_scan_asteroids.size());
    if (lists_asteroids)
        UT_TRACE("Asteroid %x %d : %d %d", unsigned(lr_selected_asteroid), lr_row_count, in_range,
                 lr_row_count);
    const int row = update_selection();
    if (lists_asteroids)
        UT_TRACE("Found Asteroid %x %d : %d %d", unsigned(lr_selected_asteroid), lr_row_count, in_range,
                 lr_row_count);
    for (WNT_win* window : windows()) fill_list(window->panes[LIST_PANE], row);
}

static void use_control(int pane, int component);

static void build_list_pane(WNT_win& win) {
    constexpr int BUTTON = 90, GAP = 5;  // width of a button, and distance to the next one, in pixels
    constexpr int LEFT = 6;              // x at which most controls begin
    const Page& page = PAGES[lr_scanner_type];
    const bool ships = lr_scanner_type == LR_SPACECRAFT;
    WNT_pane& pane =
        wn_add_components(win, LIST_PANE, {20, 20, 300, ships ? 305 : 462}, WN_FRAMED, use_control);
    for (int type = 0, x = LEFT; has_tabs() && type < int(std::size(PAGES)); ++type) {
        if (!(offered_pages >> type & 1)) continue;  // the player's ship has no analyser for this page
        wn_add_button(pane, FIRST_TAB + type, PAGES[type].tab, x, 10, BUTTON).lit = type == lr_scanner_type;
        x += BUTTON + GAP;
    }
    const int list_y = has_tabs() ? 50 : 20;
    wn_add_label(pane, HEADING, page.heading, 9, list_y - 12);
    // fill_list fills the list, and remembers the selected object in `item`: -1 for none yet.
    wn_add_list(pane, LIST, LEFT, list_y, LR_ROW_CHARACTERS, 0, lr_rows, 0, -1).item = -1;
    // The sort buttons stand below the list, which is shorter on the page of spacecraft.
    for (int i = 0; i < SORTS && page.sorts[i].caption; ++i)
        wn_add_button(pane, FIRST_SORT + i, page.sorts[i].caption, LEFT + (BUTTON + GAP) * i,
                      ships ? 254 : 424, BUTTON);
    if (!ships) return;
    constexpr int FIND_Y = 278;
    wn_add_label(pane, FIND_LABEL, "FIND REGISTRATION", LEFT, FIND_Y);
    wn_add_text_field(pane, FIND_FIELD, "", 146, FIND_Y, lr_find_text, sizeof lr_find_text - 1);
    wn_add_button(pane, FIND, "FIND", 216, FIND_Y, 70);
}

// There is less room for these controls than in other windows.
static void build_view_controls(WNT_win& win) {
    WNT_pane& controls = dc_create_ship_view_pane(win, CONTROLS_PANE, lr_view_state, DC_WITH_LANDING_GEAR, 20,
                                                  335, use_control);
    controls.max_width = 300;
    controls.max_height = 147;
    // Move the buttons up, but not the sliders, which need the room above them for their captions.
    controls.components[DC_LANDING_GEAR_BOX].y -= 15;
    for (int i = 0; i < DC_VIEWS; ++i) controls.components[DC_FIRST_VIEW_BUTTON + i].y -= 15;
}

static void build_page(WNT_win& win) {
    build_list_pane(win);
    wn_add_draw_area(win, VIEW_PANE, {330, 20, 400, 462}, WN_FRAMED, PAGES[lr_scanner_type].view, nullptr);
    wn_add_components(win, SPARE_PANE, {320, 350, 100, 40}, WN_BARE, nullptr);  // empty, and not used
    win.panes[CONTROLS_PANE].kind = WN_NO_PANE;
    if (lr_scanner_type == LR_SPACECRAFT) build_view_controls(win);
}

static void open_page(int32_t type) {
    lr_scanner_type = type;
    lr_sort_key = LR_BY_RANGE;
    lr_find_text[0] = 0;
    lr_reset_views();
    for (WNT_win* window : windows()) build_page(*window);
    lr_clear_selection();
}

static void select_and_target(int32_t slot) {
    lr_selected = slot;
    make_selection_the_target();
}

static void find_ship() {
    const int slot = lr_find_registration(lr_find_text);
    if (slot < 0) return sc_show_error_everywhere(scwn_error_texts[SC_NO_SUCH_SHIP]);
    select_and_target(slot);
}

static void select_clicked_row() {
    // All windows showed the same selection before the click. So the clicked window is the one whose selected
    // row isn't lr_selected.
    for (const WNT_win* window : windows()) {
        const WNT_component& list = window->panes[LIST_PANE].components[LIST];
        if (list.selected < 0 || list.selected >= lr_row_count || lr_rows[list.selected].value == lr_selected)
            continue;
        lr_selected = lr_rows[list.selected].value;
        break;
    }
    if (lr_row_count) select_and_target(lr_selected);
}

static void use_control(int pane, int component) {
    if (pane == CONTROLS_PANE) {  // the windows of all screens show the ship from the same side
        for (WNT_win* window : windows()) dc_use_view_control(window->panes[pane], component, lr_view_state);
    } else if (component == LIST) {
        select_clicked_row();
    } else if (component >= FIRST_TAB) {  // the tabs have the last slots
        if (component - FIRST_TAB != lr_scanner_type) open_page(component - FIRST_TAB);
    } else if (component == FIND) {
        find_ship();
    } else if (component >= FIRST_SORT && component < FIRST_SORT + SORTS) {
        lr_sort_key = PAGES[lr_scanner_type].sorts[component - FIRST_SORT].key;
    }
    refresh_lists();
}

// ---- for the screens

void lr_create_scanner_page(WNT_win& win) {
    wn_set_window(win, "LONG RANGE SCANNERS", {100, 150, 750, 517});
    win.close_box = win.hidden = 1;
    build_page(win);
    if (std::ranges::count(windows(), &win)) return;  // the window is being built again
    if (window_count == std::size(window_table))
        UT_ERROR("Scanner window overflow %zu", window_count);
    else
        window_table[window_count++] = &win;
}

static void update_tabs() {
    unsigned offered = 0;
    for (size_t type = 0; type < std::size(PAGES); ++type)
        if (PAGES[type].analyser < 0 || hwsh_player().equipment[PAGES[type].analyser] > 0)
            offered |= 1u << type;
    if (offered != offered_pages) {
        offered_pages = offered;
        open_page(offered >> lr_scanner_type & 1 ? lr_scanner_type : LR_SPACECRAFT);
    }
}

void lr_select_object(WNT_win& win) {
    UT_TRACE("Enter Select Object : Scanner Type %d", lr_scanner_type);
    update_tabs();
    UT_TRACE("Select Object : Scanner Type %d", lr_scanner_type);
    if (!win.hidden) refresh_lists();
    UT_TRACE("Exit Select Object : Scanner Type %d", lr_scanner_type);
}

void lr_clear_selection() {
    lr_selected = -1;
    lr_selected_asteroid = 0;
    lr_row_count = 0;
    for (WNT_win* window : windows()) fill_list(window->panes[LIST_PANE], -1);
}

void lr_save_scanner_state(DCT_ship_view& state) {
    state = lr_view_state;
}

void lr_load_scanner_state(const DCT_ship_view& state) {
    lr_view_state = state;
    if (lr_scanner_type != LR_SPACECRAFT) return;  // the other pages have no buttons for views
    for (WNT_win* window : windows()) dc_select_ship_view(window->panes[CONTROLS_PANE], state.kind);
}
