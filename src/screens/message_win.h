// message_win.h: the MESSAGES window. Every screen has one of its own; all show the same list and message.
#pragma once
#include "ui/win.h"

// The callback passes its two numbers on to mg_msg_win_cb.
void mg_create_msg_win(WNT_win& win, WNT_callback callback);
void mg_msg_win_cb(WNT_win& win, int pane, int component);  // selects a message, or deletes it
void mg_update_msg_wins();                                  // after the list or the selection has changed
