// message_win.h: the MESSAGES window. Several screens have such a window. All of them show the same list and
// the same message.
#pragma once
#include "ui/win.h"

// Builds a MESSAGES window. `callback` is called with the pane and the control that the player has used. It
// must call mg_msg_win_cb with the window and these two numbers.
void mg_create_msg_win(WNT_win& win, WNT_callback callback);
void mg_msg_win_cb(WNT_win& win, int pane, int component);  // selects or deletes a message
void mg_update_msg_wins();  // brings the lists in all MESSAGES windows up to date
