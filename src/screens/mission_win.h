// mission_win.h: the CONTRACTS window. Five screens have such a window. All five show the same list and the
// same selected contract.
#pragma once
#include "ui/win.h"

// Builds a CONTRACTS window. `callback` is called when the player uses a control, and must call
// miwn_win_get_user_input. The caller also makes the window closable, and links it to the other windows of
// its screen.
void miwn_create_contracts_win(WNT_win& win, WNT_callback callback);
void miwn_win_get_user_input(WNT_win& win, int pane, int component);  // selects the contract that was clicked

// ---- a window with a list of contracts on the left and a text on the right. The dock's windows with offers
// use these functions, too.
constexpr int MIWN_LIST = 10;  // slot of the list in pane 0
// Returns the pane with the list, which is empty until miwn_fill_list is called.
WNT_pane& miwn_create_list_win(WNT_win& win, const char* caption, const WNT_row* rows, const char* text,
                               WNT_callback callback);
// `most_shown`: how many rows fit into the list
void miwn_fill_list(WNT_win& win, int count, int most_shown, int selected);
