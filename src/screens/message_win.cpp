#include "screens/message_win.h"

#include <algorithm>

#include "base/utility.h"
#include "player/messages.h"
#include "ui/win_build.h"

constexpr int LIST = 10, HEADING = 11, DELETE_MESSAGE = 12;  // slots of the controls in pane 0
constexpr int ROWS = 35, CHARACTERS = 36;                    // size of the list

static WNT_win* windows[8];  // the MESSAGES windows of all screens
static int window_count;

static void fill_list(WNT_component& list) {
    list.row_count = mg_count;
    list.selected = mg_current;
    wn_clamp_list_scroll(list);
}

void mg_create_msg_win(WNT_win& win, WNT_callback callback) {
    wn_set_window(win, "MESSAGES", {120, 170, 765, 500});
    WNT_pane& pane = wn_add_components(win, 0, {20, 20, 290, 460}, WN_FRAMED, callback);
    fill_list(wn_add_list(pane, LIST, 10, 20, CHARACTERS, ROWS, mg_rows, 0, -1));
    wn_add_label(pane, HEADING, "MESSAGES", 8, 8);
    wn_add_push_button(pane, DELETE_MESSAGE, "DELETE MESSAGE", 10, 424, 120).each_press_counts = 1;
    wn_add_text(win, 1, {330, 20, 400, 460}, WN_FRAMED, mg_current_text);

    mg_list_changed = mg_update_msg_wins;
    WNT_win** end = windows + window_count;
    if (std::find(windows, end, &win) != end) return;  // the window is being built again
    if (window_count == int(std::size(windows)))
        UT_ERROR("Message window overflow %d", window_count);
    else
        windows[window_count++] = &win;
}

void mg_msg_win_cb(WNT_win& win, int pane, int component) {
    if (pane != 0) return;
    if (component == LIST) mg_set_current_message(win.panes[0].components[LIST].selected);
    if (component == DELETE_MESSAGE && mg_current >= 0) {
        const int row = mg_current;
        mg_delete_message(row);
        mg_set_current_message(std::min(row, mg_count - 1));  // selects the next message, or the last
    }
}

void mg_update_msg_wins() {
    for (int i = 0; i < window_count; ++i) fill_list(windows[i]->panes[0].components[LIST]);
}
