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
enum { HEADING = 5, LIST = 10, FIRST_SORT = 21, FIND_LABEL = 30, FIND_FIELD, FIND, FIRST_TAB = 40 };  // slots

namespace {
struct Page {
    const char* tab;
    int analyser;  // the equipment that it needs, -1 none
    const char* heading;
    struct {
        const char* caption;
        int32_t key;
    } sorts[3];
    void (*list)();
    WNT_draw view;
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
static unsigned offered_pages = 1 << LR_SPACECRAFT;  // a bit for each that has a tab in the windows
static char lr_find_text[8];

static WNT_win* host_table[8];  // a window for each screen that has one
static size_t host_count;
static std::span<WNT_win*> hosts() {
    return {host_table, host_count};
}

static bool has_tabs() {
    return offered_pages != 1 << LR_SPACECRAFT;
}

// ---- selection and target

static void target_selection() {
    if (lr_scanner_type == LR_SPACECRAFT && hwsh_ships[lr_selected].object) tg_choose_ship(lr_selected);
    if (lr_scanner_type == LR_DEBRIS && hwex_debris[lr_selected].type) tg_choose_debris(lr_selected);
    if (lr_scanner_type != LR_ASTEROIDS || size_t(lr_selected) >= frrg_scan_asteroids.size()) return;
    const FRRGT_asteroid& asteroid = *frrg_scan_asteroids[size_t(lr_selected)].asteroid;
    lr_selected_asteroid = frrg_det_identity(asteroid);
    tg_set_target_asteroid(asteroid);
}

// While their page is open, the selected asteroid takes the place of a target of another kind.
static void follow_asteroid() {
    const FRRGT_asteroid* asteroid = tg_find_target_asteroid();
    if (!asteroid) asteroid = frrg_find_asteroid(lr_selected_asteroid);
    lr_selected = asteroid ? frrg_find_scan_asteroid(*asteroid) : -1;
    target_selection();
}

// A target of the page's kind is selected, wherever it was chosen.
static void select_target() {
    if (lr_scanner_type == LR_SPACECRAFT && tg_target_type == TG_SHIP) lr_selected = tg_target_ship;
    if (lr_scanner_type == LR_DEBRIS && tg_target_type == TG_DEBRIS) lr_selected = tg_target_debris;
    if (lr_scanner_type == LR_ASTEROIDS) follow_asteroid();
}

// The row of the selection. Without one the first is taken, and becomes the target unless it is the player.
static int follow_selection() {
    select_target();
    for (int row = 0; row < lr_row_count; ++row)
        if (lr_rows[row].value == lr_selected) return row;
    if (!lr_row_count) return -1;
    lr_selected = lr_rows[0].value;
    if (lr_scanner_type != LR_SPACECRAFT) target_selection();
    return 0;
}

// ---- the page

// Rows change places as things move. Only another selection scrolls a list, not another row of the same one.
static void fill_list(WNT_pane& pane, int selected_row) {
    const int room = lr_scanner_type != LR_SPACECRAFT ? 33 : has_tabs() ? 17 : 20;
    WNT_component& list = pane.components[LIST];
    list.row_count = lr_row_count;
    list.rows_shown = std::min(lr_row_count, room);
    list.selected = selected_row;
    const bool by_identity = lr_scanner_type == LR_ASTEROIDS && lr_selected >= 0;
    const int32_t item = by_identity ? int32_t(lr_selected_asteroid % INT32_MAX) : lr_selected;
    if (list.item != item) wn_show_list_selection(list);
    list.item = item;
    wn_clamp_list_scroll(list);
    for (int i = 0; i < 3; ++i)
        pane.components[FIRST_SORT + i].lit = PAGES[lr_scanner_type].sorts[i].key == lr_sort_key;
}

static void refresh_lists() {
    PAGES[lr_scanner_type].list();
    const bool rocks = lr_scanner_type == LR_ASTEROIDS && lr_row_count;
    const int in_range = int(frrg_scan_asteroids.size());
    if (rocks)
        UT_TRACE("Asteroid %x %d : %d %d", unsigned(lr_selected_asteroid), lr_row_count, in_range,
                 lr_row_count);
    const int row = follow_selection();
    if (rocks)
        UT_TRACE("Found Asteroid %x %d : %d %d", unsigned(lr_selected_asteroid), lr_row_count, in_range,
                 lr_row_count);
    for (WNT_win* host : hosts()) fill_list(host->panes[LIST_PANE], row);
}

static void lr_page_cb(int pane, int component);

static void build_list_pane(WNT_win& win) {
    constexpr int BUTTON = 90;
    const Page& page = PAGES[lr_scanner_type];
    const bool ships = lr_scanner_type == LR_SPACECRAFT;
    WNT_pane& pane =
        wn_add_components(win, LIST_PANE, {20, 20, 300, ships ? 305 : 462}, WN_FRAMED, lr_page_cb);
    for (int type = 0, x = 6; has_tabs() && type < int(std::size(PAGES)); ++type) {
        if (!(offered_pages >> type & 1)) continue;
        wn_add_button(pane, FIRST_TAB + type, PAGES[type].tab, x, 10, BUTTON).lit = type == lr_scanner_type;
        x += BUTTON + 5;
    }
    const int list_y = has_tabs() ? 50 : 20;
    wn_add_label(pane, HEADING, page.heading, 9, list_y - 12);
    wn_add_list(pane, LIST, 6, list_y, LR_ROW_CHARACTERS, 0, lr_rows, 0, -1).item = -1;
    for (int i = 0; i < 3 && page.sorts[i].caption; ++i)
        wn_add_button(pane, FIRST_SORT + i, page.sorts[i].caption, 6 + (BUTTON + 5) * i, ships ? 254 : 424,
                      BUTTON);
    if (!ships) return;
    wn_add_label(pane, FIND_LABEL, "FIND REGISTRATION", 6, 278);
    wn_add_text_field(pane, FIND_FIELD, "", 146, 278, lr_find_text, sizeof lr_find_text - 1);
    wn_add_button(pane, FIND, "FIND", 216, 278, 70);
}

static void build_page(WNT_win& win) {
    build_list_pane(win);
    wn_add_draw_area(win, VIEW_PANE, {330, 20, 400, 462}, WN_FRAMED, PAGES[lr_scanner_type].view, nullptr);
    wn_add_components(win, SPARE_PANE, {320, 350, 100, 40}, WN_BARE, nullptr);
    win.panes[CONTROLS_PANE].kind = WN_NO_PANE;
    if (lr_scanner_type != LR_SPACECRAFT) return;
    WNT_pane& controls =
        dc_create_ship_view_pane(win, CONTROLS_PANE, lr_view_state, DC_WITH_GEAR_BOX, 20, 335, lr_page_cb);
    // It ends where the view does; the sliders stay, for their captions.
    controls.max_width = 300;
    controls.max_height = 147;
    controls.components[DC_GEAR_BOX].y -= 15;
    for (int i = 0; i < DC_VIEWS; ++i) controls.components[DC_FIRST_VIEW_BUTTON + i].y -= 15;
}

static void open_page(int32_t type) {
    lr_scanner_type = type;
    lr_sort_key = LR_BY_RANGE;
    lr_find_text[0] = 0;
    lr_reset_views();
    for (WNT_win* host : hosts()) build_page(*host);
    lr_clear_selection();
}

static void select(int32_t slot) {
    lr_selected = slot;
    target_selection();
}

static void find_ship() {
    const int slot = lr_find_registration(lr_find_text);
    if (slot < 0) return sc_show_error_everywhere(scwn_error_texts[SC_NO_SUCH_SHIP]);
    select(slot);
}

static void lr_page_cb(int pane, int component) {
    if (pane == CONTROLS_PANE) {
        for (WNT_win* host : hosts()) dc_use_view_control(host->panes[pane], component, lr_view_state);
    } else if (component == LIST) {
        // All lists showed one row; the one that was used may show another now.
        for (const WNT_win* host : hosts()) {
            const WNT_component& list = host->panes[LIST_PANE].components[LIST];
            if (list.selected < 0 || list.selected >= lr_row_count ||
                lr_rows[list.selected].value == lr_selected)
                continue;
            lr_selected = lr_rows[list.selected].value;
            break;
        }
        if (lr_row_count) select(lr_selected);
    } else if (component >= FIRST_TAB) {
        if (component - FIRST_TAB != lr_scanner_type) open_page(component - FIRST_TAB);
    } else if (component == FIND) {
        find_ship();
    } else if (component >= FIRST_SORT && component < FIRST_SORT + 3) {
        lr_sort_key = PAGES[lr_scanner_type].sorts[component - FIRST_SORT].key;
    }
    refresh_lists();
}

// ---- for the screens

void lr_create_scanner_page(WNT_win& win) {
    wn_set_window(win, "LONG RANGE SCANNERS", {100, 150, 750, 517});
    win.close_box = win.hidden = 1;
    build_page(win);
    if (std::ranges::count(hosts(), &win)) return;  // built anew
    if (host_count == std::size(host_table))
        UT_ERROR("Scanner window overflow %zu", host_count);
    else
        host_table[host_count++] = &win;
}

void lr_select_object(WNT_win& win) {
    UT_TRACE("Enter Select Object : Scanner Type %d", lr_scanner_type);
    unsigned offered = 0;
    for (size_t type = 0; type < std::size(PAGES); ++type)
        if (PAGES[type].analyser < 0 || hwsh_player().equipment[PAGES[type].analyser] > 0)
            offered |= 1u << type;
    if (offered != offered_pages) {
        offered_pages = offered;
        open_page(offered >> lr_scanner_type & 1 ? lr_scanner_type : LR_SPACECRAFT);
    }
    UT_TRACE("Select Object : Scanner Type %d", lr_scanner_type);
    if (!win.hidden) refresh_lists();
    UT_TRACE("Exit Select Object : Scanner Type %d", lr_scanner_type);
}

void lr_clear_selection() {
    lr_selected = -1;
    lr_selected_asteroid = 0;
    lr_row_count = 0;
    for (WNT_win* host : hosts()) fill_list(host->panes[LIST_PANE], -1);
}

void lr_save_scanner_state(DCT_ship_view& state) {
    state = lr_view_state;
}

void lr_load_scanner_state(const DCT_ship_view& state) {
    lr_view_state = state;
    if (lr_scanner_type != LR_SPACECRAFT) return;
    for (WNT_win* host : hosts()) dc_select_ship_view(host->panes[CONTROLS_PANE], state.kind);
}
