// screen_win.h: the windows over the flight view and the tactical screen.
//
// Each window has a file in flight/, beside the target's marker and the tactical camera.
#pragma once
#include <cstdint>

#include "ui/win.h"

extern WNT_win *scwn_rem_view_win, *scwn_target_win, *scwn_radar_win, *scwn_status_win, *scwn_cmd_win,
    *scwn_salvage_win, *scwn_weapons_win;
extern WNT_win *scwn_ship_win, *scwn_msg_win, *scwn_mission_win;  // hot keys show and hide them

void scwn_window_init();      // start-up, by sc_init
void scwn_lay_out_windows();  // after the picture's size has changed
void scwn_draw_screen_win();  // each frame: marks, then windows
// Whether a window took the mouse. If none did, its button targets what is marked under it.
bool scwn_win_get_user_input();
bool scwn_det_mouse_over_win();

// What a station has paid for that wreck, beside its picture, for as long as the settings say.
void scwn_show_salvage_statement(int wreck, const char* text);

// ---- weapon management. What it tells the guns is in player/weapon_settings.h.
enum : int32_t { SCWN_ORDNANCE, SCWN_CANNONS, SCWN_TURRETS };
extern int32_t scwn_weapons_page, scwn_selected_magazine;
