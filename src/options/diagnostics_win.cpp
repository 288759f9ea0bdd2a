// diagnostics_win.cpp: the window DIAGNOSTIC OPTIONS: a report on the game, and the switches of the logs.
#include "base/utility.h"
#include "options/diagnostics.h"
#include "options/options_local.h"

enum { REFRESH = 1, CLEAR_PROFILE, WRITE_DUMP };

static void op_diag_win_cb(int, int component) {
    if (component == CLEAR_PROFILE) ut_reset_perf_counters();
    if (component == REFRESH || component == CLEAR_PROFILE) op_det_diagnostics(OP_WITH_LISTS);
    if (component == WRITE_DUMP) op_write_diag_dump();
}

void op_create_diag_window() {
    WNT_win& win = *op_diag_win;
    wn_set_window(win, "DIAGNOSTIC OPTIONS", {20, 20, 560, 500}, WN_LEAST_SIZE);
    wn_add_text(win, 1, {20, 20, 500, 200}, WN_FRAMED, op_report);
    WNT_pane& p = wn_add_components(win, 0, {20, 250, 500, 370}, WN_FRAMED, op_diag_win_cb);
    wn_add_button(p, REFRESH, "REFRESH", 80, 40, 120).anchor = WN_CENTRE;
    wn_add_button(p, CLEAR_PROFILE, "CLEAR PROFILE", 220, 40, 120).anchor = WN_CENTRE;
    wn_add_button(p, WRITE_DUMP, "DUMP", 80, 60, 120).anchor = WN_CENTRE;
    wn_add_check_box(p, 10, "Enable Trace    ", 20, 100, &ut_trace_to_file);
    wn_add_check_box(p, 11, "Enable Trace Log", 20, 120, &ut_trace_to_ring);
    wn_add_check_box(p, 12, "Enable Warnings ", 20, 140, &ut_warnings_on);
}
