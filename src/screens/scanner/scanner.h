// scanner.h: the LONG RANGE SCANNERS window: spacecraft, debris or asteroids in a list, the chosen one beside
// it. What is chosen there is the player's target.
//
// Every screen has such a window of its own; all show the same page, rows and selection.
#pragma once
#include <cstdint>

#include "screens/ship_view.h"

// Makes the window, closed, with a close box. Its screen links, draws and toggles it like its others.
void lr_create_scanner_page(WNT_win& win);
// Each frame, after the screen's windows are drawn: while that one is open the rows follow the world.
void lr_select_object(WNT_win& win);
void lr_clear_selection();  // the world is another one

enum : int32_t { LR_SPACECRAFT, LR_DEBRIS, LR_ASTEROIDS };
extern int32_t lr_scanner_type;  // the page; the last two need their analysers

extern DCT_ship_view lr_view_state;  // of the chosen ship
void lr_save_scanner_state(DCT_ship_view& state);
void lr_load_scanner_state(const DCT_ship_view& state);  // the windows' buttons follow
