// rehearsal.h: avoids stutters in the game by drawing something in every possible way once, at start-up.
//
// Graphics drivers compile code when something is drawn in a new way: with another shader, and in software
// OpenGL also with another mix of blending, depth test and texture. That takes 30 to 100 ms, so the picture
// would stand still at the first shot, the first explosion and the first tree. If you add a new way of
// drawing, add it to the table in rehearsal.cpp. Otherwise the game stutters once, when it first draws in
// this way.
#pragma once

// Draws an invisible triangle in each way that the game uses. Call this after the shaders are loaded. The
// picture and all states stay as they are.
void rn_rehearse_draws();
