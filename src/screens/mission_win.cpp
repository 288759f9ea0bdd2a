#include "screens/mission_win.h"

#include <algorithm>

#include "base/utility.h"
#include "career/contracts/mission.h"
#include "ui/win_build.h"

static WNT_win* windows[5];  // the CONTRACTS windows of all screens
static int window_count;

WNT_pane& miwn_create_list_win(WNT_win& win, const char* caption, const WNT_row* rows, const char* text,
                               WNT_callback callback) {
    constexpr int CHARACTERS = 35;  // width of the list
    constexpr int HEADING = 11;     // slot of the label above the list
    wn_set_window(win, caption, {120, 170, 765, 500});
    WNT_pane& pane = wn_add_components(win, 0, {20, 20, 290, 460}, WN_FRAMED, callback);
    wn_add_list(pane, MIWN_LIST, 10, 20, CHARACTERS, 0, rows, 0, 0);
    wn_add_label(pane, HEADING, "CONTRACTS", 8, 8);
    wn_add_text(win, 1, {330, 20, 400, 460}, WN_FRAMED, text);
    return pane;
}

void miwn_fill_list(WNT_win& win, int count, int most_shown, int selected) {
    WNT_component& list = win.panes[0].components[MIWN_LIST];
    list.row_count = count;
    list.rows_shown = std::min(count, most_shown);
    list.selected = selected;
    wn_clamp_list_scroll(list);
}

static void miwn_refresh_mission_list(WNT_win& win) {
    constexpr int ROWS = 36;  // number of rows that fit into the list
    miwn_fill_list(win, miwn_user_mission_count, ROWS, miwn_selected_mission);
}

static void miwn_refresh_mission_lists() {
    for (int i = 0; i < window_count; ++i) miwn_refresh_mission_list(*windows[i]);
}

void miwn_create_contracts_win(WNT_win& win, WNT_callback callback) {
    miwn_create_list_win(win, "CONTRACTS", miwn_mission_lines, miwn_mission_text, callback);
    miwn_refresh_mission_list(win);

    miwn_list_changed = miwn_refresh_mission_lists;
    WNT_win** end = windows + window_count;
    if (std::find(windows, end, &win) != end) return;  // the window is being built again
    if (window_count == int(std::size(windows)))
        UT_ERROR("Contracts window overflow %d", window_count);
    else
        windows[window_count++] = &win;
}

void miwn_win_get_user_input(WNT_win& win, int pane, int component) {
    if (pane != 0 || component != MIWN_LIST) return;
    miwn_selected_mission = win.panes[0].components[MIWN_LIST].selected;
    miwn_create_mission_list();  // all CONTRACTS windows now show this contract
}
