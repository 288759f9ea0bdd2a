// radar.h: the RADAR window. Each object near the player's ship stands on the radar as a vertical line: one
// end shows its position in a flat plane through the ship, the other how far above or below this plane the
// object is. If the ship has short-range scanners ("Enhanced SR Scanners"), a list beside the radar names the
// aggressors: the ships that attack the player.
#pragma once
#include <cstdint>

#include "ui/win.h"

extern uint32_t rd_radar_range;  // how far the radar reaches: 2,000 to 10,000 world units

extern WNT_row rd_aggressor_rows[];  // list of the aggressors; the value of a row is the slot of the ship
extern int32_t rd_aggressor_count;

void rd_create_radar_win();
// Call this once a frame: lists the aggressors. If the player's ship has no scanners for this list, makes the
// RADAR window narrower instead, so that it has no room for the list.
void rd_create_aggressor_list();
void rd_clear_aggressors();

void rd_draw_radar(int x, int y);  // x and y are the middle of the radar on the screen
