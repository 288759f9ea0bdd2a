// screen_win.h: the windows over the flight view and the tactical screen.
//
// Most of these windows are built in flight/, which also holds the marks in the view and the tactical camera.
#pragma once
#include <cstdint>

#include "ui/win.h"

extern WNT_win *scwn_rem_view_win, *scwn_target_win, *scwn_radar_win, *scwn_status_win, *scwn_cmd_win,
    *scwn_salvage_win, *scwn_weapons_win;
extern WNT_win *scwn_ship_win, *scwn_msg_win, *scwn_mission_win;  // opened and closed with keys

void scwn_window_init();      // start-up
void scwn_lay_out_windows();  // call it after the size of the picture has changed
void scwn_draw_screen_win();  // once a frame: draws the marks in the view, then the windows
// Passes the mouse to the windows. Returns true if one of them used it. Otherwise a click targets the ship or
// debris that is marked under the mouse.
bool scwn_win_get_user_input();
bool scwn_det_mouse_over_win();

// Opens the window SALVAGE STATEMENT, which shows a wreck and a text that says what a station has paid for
// the wreck. `wreck` is its slot in hwsh_ships. Does nothing if the player's settings hide messages.
void scwn_show_salvage_statement(int wreck, const char* text);

// ---- the window WEAPON MANAGEMENT. The settings that it changes are in player/weapon_settings.h.
enum : int32_t { SCWN_ORDNANCE, SCWN_CANNONS, SCWN_TURRETS };  // pages of the window
extern int32_t scwn_weapons_page;                              // the page that is open
extern int32_t scwn_selected_magazine;  // index of the missile rack that the page SCWN_ORDNANCE shows
