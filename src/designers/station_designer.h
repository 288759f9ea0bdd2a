// station_designer.h: the station designer: shows a station of any human type, with any station skin.
#pragma once
#include "screens/ship_view.h"
#include "ships/hw_station.h"

extern HWSTT_station sdst_design_station;  // the station that is shown; it isn't part of the world
extern int32_t sdst_design_type;  // the chosen type. The station gets it when the player clicks APPLY
extern DCT_ship_view sdst_view;
extern WNT_win* sdst_windows[1];

void sdst_create_main_win();  // creates the window at start-up
// Creates the station again when the player opens the station designer. If the player has come to another
// star system since the last time, the station gets the first skin of that system.
void sdst_enter_designer();
void sd_draw_station();
void sdst_draw_design_win();
bool sdst_win_get_user_input();
