// mission_win.h: the CONTRACTS window, of which five screens have one each. All show the same list and the
// same contract.
#pragma once
#include "ui/win.h"

// The screen links it and makes it closable. Its callback passes on to miwn_win_get_user_input.
void miwn_create_contracts_win(WNT_win& win, WNT_callback callback);
void miwn_win_get_user_input(WNT_win& win, int pane, int component);

// ---- what the dock's windows of offers share with it: a list beside a text
constexpr int MIWN_LIST = 10;  // component of pane 0
WNT_pane& miwn_create_list_win(WNT_win& win, const char* caption, const WNT_row* rows, const char* text,
                               WNT_callback callback);
void miwn_fill_list(WNT_win& win, int count, int most_shown, int selected);
