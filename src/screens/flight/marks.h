// marks.h: what is drawn on and around things in the view: brackets, arrows and sights.
#pragma once
#include <cstdint>

// After the 3D pass, while its camera stands: where squadron ships and aggressors are seen.
void scwn_locate_marks();
// Corner brackets around those, and around the nearest ship and piece of debris under the mouse.
void scwn_draw_marks();
extern int32_t scwn_hover_ship, scwn_hover_debris;  // slots of the last two, -1 none
void scwn_select_target();                          // makes them the target, the debris last

// The brackets that lock on the target while it is in view, the lead sight, and arrows towards it and the
// aggressors.
void tg_draw_target();
void sc_draw_sight();  // where the ship flies to, also while the player looks aside
