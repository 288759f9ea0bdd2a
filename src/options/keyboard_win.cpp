// keyboard_win.cpp: the window KEYBOARD MAPPING OPTIONS: a page of key fields for each screen.
#include "device/input/key_maps.h"
#include "options/keyboard.h"
#include "options/options_local.h"

enum { TAB_PANE, KEY_PANE, BUTTON_PANE };
enum { FIRST_TAB = 10, SAVE = 20, LOAD_DEFAULTS };
constexpr int LOCKED_MODE_TEXT = 450, UNLOCKED_MODE_TEXT = 451;  // indices in ln_general_texts

static constexpr struct {
    const char* tab;
    KBT_key_map* keys;
} PAGES[] = {
    {"MAIN CONTROLS", kb_main_keys},         {"MAIN/ TACTICAL", kb_tactical_keys},
    {"INFO SCREEN", kb_info_keys},           {"DOCK SCREEN", kb_dock_keys},
    {"SOLAR SYSTEM MAP", kb_solar_map_keys}, {"GALACTIC MAP", kb_galaxy_keys},
};
static int op_key_page;

// ---- a page. Each row has three controls: the name of the action, its key, and a warning if the key is used
// twice.
static void op_key_map_cb(int, int);  // the player has changed a key

static int det_row_y(int row) {
    return 10 + 20 * row;
}

// In these two functions, `row` is the next free row. They increase it.
static void add_keys(WNT_pane& pane, int& row, KBT_key_map* keys) {
    for (KBT_key_map* entry = keys; entry->action != -1; ++entry, ++row) {
        const int y = det_row_y(row);
        wn_add_label(pane, 3 * row, kb_english_text(entry->action), 10, y);
        WNT_component& field = wn_add_key_field(pane, 3 * row + 1, 250, y, &entry->key);
        wn_set_caption(field, "             ");  // has no effect: a key field is never narrower
        field.callback = op_key_map_cb;
        wn_add_label(pane, 3 * row + 2, kb_english_text(entry->mark), 370, y);
    }
}

static void add_section(WNT_pane& pane, int& row, int heading, KBT_key_map* keys) {
    ++row;  // leave one row empty
    wn_add_label(pane, 3 * row, kb_english_text(heading), 10, det_row_y(row));
    add_keys(pane, ++row, keys);
}

static void op_create_key_page() {
    WNT_pane& pane = op_keyboard_win->panes[KEY_PANE];
    wn_clear_components(pane);
    int row = 0;
    add_keys(pane, row, PAGES[op_key_page].keys);
    // The galactic map has two more sets of keys: for a camera that is locked to a star, and for a free
    // camera.
    if (PAGES[op_key_page].keys == kb_galaxy_keys) {
        add_section(pane, row, LOCKED_MODE_TEXT, kb_galaxy_view_keys);
        add_section(pane, row, UNLOCKED_MODE_TEXT, kb_galaxy_move_keys);
    }
    for (int i = 0; i < int(std::size(PAGES)); ++i)
        op_keyboard_win->panes[TAB_PANE].components[FIRST_TAB + i].lit = i == op_key_page;
}

static void show_keys() {
    op_mark_all_key_clashes();
    op_create_key_page();
}

static void op_key_map_cb(int, int) {
    show_keys();
}

static void op_keyboard_win_cb(int pane, int component) {
    if (pane == TAB_PANE) {
        op_key_page = component - FIRST_TAB;
        op_keyboard_win->panes[KEY_PANE].scroll_y = 0;
        op_create_key_page();
    }
    if (pane == BUTTON_PANE && component == SAVE) op_check_save(op_save_keyboard_map());
    if (pane == BUTTON_PANE && component == LOAD_DEFAULTS) {
        kb_load_default_key_maps();
        show_keys();
    }
}

void op_create_keyboard_window() {
    WNT_win& win = *op_keyboard_win;
    wn_set_window(win, "KEYBOARD MAPPING OPTIONS", {20, 20, 546, 470}, WN_LEAST_SIZE);
    WNT_pane& tabs = wn_add_components(win, TAB_PANE, {15, 10, 527, 50}, WN_BARE, op_keyboard_win_cb);
    for (int i = 0; i < int(std::size(PAGES)); ++i)
        wn_add_push_button(tabs, FIRST_TAB + i, PAGES[i].tab, 125 * (i % 4), 10 + 20 * (i / 4), 120);
    wn_add_components(win, KEY_PANE, {15, 70, 496, 340}, WN_FRAMED, op_keyboard_win_cb);
    WNT_pane& buttons = wn_add_components(win, BUTTON_PANE, {15, 390, 496, 50}, WN_BARE, op_keyboard_win_cb);
    wn_add_push_button(buttons, SAVE, "SAVE", 0, 30, 120);
    wn_add_push_button(buttons, LOAD_DEFAULTS, "LOAD DEFAULTS", 125, 30, 120);
    op_key_page = 0;
    show_keys();
}
