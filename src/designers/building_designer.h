// building_designer.h: screen mode 9: a look at the building types of the current star system.
#pragma once
#include "screens/ship_view.h"

extern int32_t sdbd_design_type;  // the one that is shown
extern DCT_ship_view sdbd_view;
extern WNT_win* sdbd_windows[1];

void sdbd_create_main_win();  // start-up
void sdbd_draw_building();
void sdbd_draw_design_win();
bool sdbd_win_get_user_input();
