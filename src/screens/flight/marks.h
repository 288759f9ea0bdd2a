// marks.h: the marks over the 3D view: brackets around ships and debris, arrows towards them, and sights.
#pragma once
#include <cstdint>

// Finds out where on the screen the player's squadron and the ships that attack the player are. Only
// short-range scanners know the attackers. Call it after the 3D scene, before another camera is set.
void scwn_locate_marks();
// Draws brackets around the ships that scwn_locate_marks has found, and around the nearest ship and the
// nearest piece of debris under the mouse.
void scwn_draw_marks();
// Slot of the ship under the mouse, and slot of the piece of debris under the mouse; -1 none.
extern int32_t scwn_hover_ship, scwn_hover_debris;
// Targets the debris under the mouse or, if there is none, the ship under the mouse.
void scwn_select_target();

// Draws the brackets that close in on the target, the trajectory computer's sight, which shows where to aim,
// and arrows towards the target and the ships that attack the player. Does nothing if the player has no
// target.
void tg_draw_target();
// Draws the sight at the point towards which the ship flies. This isn't the middle of the picture if the
// player looks to the side.
void sc_draw_sight();
