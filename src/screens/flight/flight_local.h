// flight_local.h: functions that build and update the windows of the flight screen, for screen_win.cpp. Three
// small windows share a file, small_wins.cpp.
//
// The functions with "create" can be called again at any time, for example when the picture has another size.
#pragma once
#include <cstdint>

#include "ui/win.h"

// Colour of the ships of the player's squadron, and colour of those that the player has selected: for their
// boxes in the command console and for the brackets around them in the view.
constexpr uint32_t SCWN_SQUADRON_COLOUR = 0x6c8cff, SCWN_SELECTED_COLOUR = 0x00dfdf;

void scwn_create_rem_view_win();
// Call this once a frame before the windows are drawn: opens or closes the remote view, and sets its caption.
void scwn_update_rem_view_win();

void scwn_create_target_win();

void scwn_create_status_win();
void scwn_update_status_win();

void scwn_create_salvage_win();

void scwn_create_weapons_win();
void scwn_update_weapons_win();

void scwn_create_cmd_win();  // the command console
void tccmwn_update_win();    // lists the squadron's ships and the commands that are possible now

// Draws a word and its value, which begins 60 pixels right of the word's start. A value that would end beyond
// `right` begins nearer to the word.
void scwn_draw_reading(const char* word, const char* value, uint32_t colour, int x, int y, int right);
