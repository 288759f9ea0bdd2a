// building_designer.h: the building designer: shows the types of buildings that the current star system has.
#pragma once
#include "screens/ship_view.h"

extern int32_t sdbd_design_type;  // type of the building that is shown
extern DCT_ship_view sdbd_view;
extern WNT_win* sdbd_windows[1];

void sdbd_create_main_win();  // creates the window at start-up
void sdbd_draw_building();
void sdbd_draw_design_win();
bool sdbd_win_get_user_input();
