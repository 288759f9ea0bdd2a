// scanner.h: the window LONG RANGE SCANNERS. Its pages list spacecraft, debris and asteroids, and show the
// selected object beside the list. The object that the player selects in the list becomes their target.
//
// Several screens have such a window. All of them show the same page, rows and selection.
#pragma once
#include <cstdint>

#include "screens/ship_view.h"

// Builds a scanner window, which is closed at first. The screen that owns this window adds it to the list of
// its windows (wn_link_windows), draws it and opens it.
void lr_create_scanner_page(WNT_win& win);
// Brings the window up to date. If it is open, writes its rows again, and selects the player's target in
// them. If the player's ship has got or lost an analyser, adds or removes the page that needs it. Call this
// once a frame, after the screen's windows have been drawn.
void lr_select_object(WNT_win& win);
void lr_clear_selection();  // empties the scanner's list, so that nothing is selected; every jump calls this

// The window's pages. Debris and asteroids can only be listed if the player's ship has an analyser for them.
enum : int32_t { LR_SPACECRAFT, LR_DEBRIS, LR_ASTEROIDS };
extern int32_t lr_scanner_type;  // the open page

extern DCT_ship_view lr_view_state;  // from which side the selected ship is shown
// These two functions copy lr_view_state to and from a saved game. Loading also marks the button of the
// loaded view (top, side and so on) in all scanner windows.
void lr_save_scanner_state(DCT_ship_view& state);
void lr_load_scanner_state(const DCT_ship_view& state);
