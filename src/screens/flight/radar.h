// radar.h: the RADAR window. What is near stands on its dish as a stalk, from the plane of the player's ship
// up or down to where it is. With "Enhanced SR Scanners" the ships that attack him are listed beside it.
#pragma once
#include <cstdint>

#include "ui/win.h"

extern uint32_t rd_radar_range;  // world units, 2,000 to 10,000

extern WNT_row rd_aggressor_rows[];  // their values are the ships' slots
extern int32_t rd_aggressor_count;

void rd_create_radar_win();
void rd_create_aggressor_list();  // each frame; the window is as wide as it needs
void rd_clear_aggressors();

void rd_draw_radar(int x, int y);  // around that point
