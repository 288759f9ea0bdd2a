// help.h: the help screen, which can be raised over every other one.
#pragma once
#include "ui/win_util.h"

extern uint8_t hl_help_shown;  // whoever opens the help sets it
extern WNT_win* hl_help_win;

void hl_init();
void hl_draw_help_win();
bool hl_get_user_input();  // whether the help took the mouse; asked first while it is shown

// A 3D view in a pane with its own light and a white material: what previews of ships and weapons start with.
WNT_view hl_prepare_view_port(const WNT_pane& pane, int x, int y);
