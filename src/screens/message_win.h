// message_win.h: the MESSAGES window. Several screens have such a window. All of them show the same list and
// the same message.
#pragma once
#include "ui/win.h"

// Builds a MESSAGES window. When the player uses a control, the window calls `callback` with two indices: of
// the pane and of the control. The callback must pass the window and both indices on to mg_msg_win_cb.
void mg_create_msg_win(WNT_win& win, WNT_callback callback);
void mg_msg_win_cb(WNT_win& win, int pane, int component);  // selects or deletes a message
void mg_update_msg_wins();
