// station_designer.h: screen mode 7: a station of any human type, in any of the stations' skins.
#pragma once
#include "screens/ship_view.h"
#include "ships/hw_station.h"

extern HWSTT_station sdst_design_station;  // no part of the world
extern int32_t sdst_design_type;           // what APPLY and the next entry build
extern DCT_ship_view sdst_view;
extern WNT_win* sdst_windows[1];

void sdst_create_main_win();  // start-up
// Builds the station anew. In another star system than last time it takes that system's first skin.
void sdst_enter_designer();
void sd_draw_station();
void sdst_draw_design_win();
bool sdst_win_get_user_input();
